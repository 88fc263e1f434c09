/*
 * Decodes the music files in the browser and compares a passage near the start with the one a loop
 * later, which must be nearly equal.
 */
import { expect, test } from 'vitest'
import { openPage } from './open.ts'

/** Difference of two passages one loop apart, relative to their power; unrelated audio gives 2. */
async function loopMismatch(file: string): Promise<number> {
  const { page } = await openPage('screen')
  return page.evaluate(async url => {
    const rate = 16_000
    const bytes = await (await fetch(url)).arrayBuffer()
    const music = await new OfflineAudioContext(1, 1, rate).decodeAudioData(bytes)
    const samples = music.getChannelData(0)
    // The loop is the whole seconds of the file, and the remainder repeats its opening: 30.5 s
    // would give 30 × 16,000 = 480,000 samples. A remainder under 0.4 s makes the result NaN,
    // which fails the test.
    const round = Math.floor(music.duration) * rate
    let apart = 0
    let strength = 0
    for (let i = 0.15 * rate; i < 0.4 * rate; i++) {
      apart += (samples[i] - samples[i + round]) ** 2
      strength += samples[i] ** 2
    }
    return apart / strength
  }, file)
}

test.each(['music', 'game'])('%s loops seamlessly', async name => {
  expect(await loopMismatch(`/pool/audio/${name}.mp3`)).toBeLessThan(0.2)
})
