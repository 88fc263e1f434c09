import { expect, test } from 'vitest'
import { openPage } from './open.ts'

/** Difference of two moments that lie one round apart, as a share of their strength; 2 is what strangers have. */
async function joins(file: string): Promise<number> {
  const { page } = await openPage('screen')
  return page.evaluate(async url => {
    const rate = 16_000
    const bytes = await (await fetch(url)).arrayBuffer()
    const music = await new OfflineAudioContext(1, 1, rate).decodeAudioData(bytes)
    const samples = music.getChannelData(0)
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

test.each(['music', 'game'])('%s goes on where it ends', async name => {
  expect(await joins(`/pool/audio/${name}.mp3`)).toBeLessThan(0.2)
})
