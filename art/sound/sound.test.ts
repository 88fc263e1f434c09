import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'

const POOL = 'public/pool'

function read(name: string) {
  const file = readFileSync(`${POOL}/${name}.wav`)
  const form = { kind: file.readUInt16LE(20), channels: file.readUInt16LE(22), rate: file.readUInt32LE(24) }
  const samples = Array.from(
    { length: (file.length - 44) / 2 },
    (_, i) => file.readInt16LE(44 + i * 2) / 32_768,
  )
  return { form, samples, seconds: samples.length / form.rate }
}

/** Every sound that the game plays, with its longest length in seconds. */
const scene =
  'cue_shoot_s cue_shoot_w ball_cld table_cld pocket rack wrong getturn clock master button3 eshot_1'
const app =
  'button2 button4 button6 click drag_small matching matched score1 score2 score3 score4 score_get ge_gem pushmsg cash mainui bomb'
const names = [...scene.split(' ').map(n => `ixo/Pool/audio/${n}`), ...app.split(' ').map(n => `audio/${n}`)]

describe('short sounds', () => {
  test.each(names)('%s can be played at double strength', name => {
    const { form, samples, seconds } = read(name)
    expect(form).toEqual({ kind: 1, channels: 1, rate: 22_050 })
    expect(seconds).toBeGreaterThan(0.02)
    expect(seconds).toBeLessThanOrEqual(2)
    expect(20 * Math.log10(Math.max(...samples.map(Math.abs)))).toBeCloseTo(-6, 1)
  })

  test.each([
    ['ixo/Pool/audio/clock', 1],
    ['audio/matching', 2],
  ])('%s goes on at its start', (name, length) => {
    const { samples, seconds } = read(name)
    expect(seconds).toBe(length)
    // The step from the last sample to the first is no larger than those beside it.
    const around = [...samples.slice(-200), ...samples.slice(0, 200)]
    const steps = around.slice(1).map((v, i) => Math.abs(v - around[i]))
    const seam = steps.splice(199, 1)[0]
    expect(seam).toBeLessThanOrEqual(Math.max(...steps) * 1.1)
  })

  test('a break is a rattle, not a roar: its clicks are gone within some milliseconds', () => {
    const { samples, form } = read('ixo/Pool/audio/ball_cld')
    const last = samples.findLastIndex(v => Math.abs(v) > 0.05)
    expect(last / form.rate).toBeLessThan(0.01)
  })
})
