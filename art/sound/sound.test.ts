/*
 * Checks the finished WAV and MP3 files in the output folder, not the code that makes them, so the
 * art must have been built first. Short sounds are decoded to samples and tested for format,
 * length, peak and a smooth loop; music is judged only by its header and its size. Paths are
 * relative, so the tests have to run from the project's folder.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'

const POOL = 'public/pool'

/**
 * Relies on the plain 44-byte WAV header with 16-bit samples right behind it; an extra chunk in
 * between would be read as sound. Dividing by 32768 brings samples into the range from -1 to just
 * below 1.
 */
function read(name: string) {
  const file = readFileSync(`${POOL}/${name}.wav`)
  const form = { kind: file.readUInt16LE(20), channels: file.readUInt16LE(22), rate: file.readUInt32LE(24) }
  const samples = Array.from(
    { length: (file.length - 44) / 2 },
    (_, i) => file.readInt16LE(44 + i * 2) / 32_768,
  )
  return { form, samples, seconds: samples.length / form.rate }
}

/** Every sound that the game plays. */
const scene =
  'cue_shoot_s cue_shoot_w ball_cld table_cld pocket rack wrong getturn clock master button3 eshot_1'
const app =
  'button2 button4 button6 click drag_small matching matched score1 score2 score3 score4 score_get ge_gem pushmsg cash mainui bomb Game_win Game_fail Wendor_win Wendor_fail'
const names = [...scene.split(' ').map(n => `ixo/Pool/audio/${n}`), ...app.split(' ').map(n => `audio/${n}`)]

describe('short sounds', () => {
  test.each(names)('%s can be played at double strength', name => {
    const { form, samples, seconds } = read(name)
    expect(form).toEqual({ kind: 1, channels: 1, rate: 22_050 })
    expect(seconds).toBeGreaterThan(0.02)
    expect(seconds).toBeLessThanOrEqual(4)
    // A peak of -6 dB is about 0.5 of full scale, so doubling it just about reaches 1. The
    // tolerance is 0.05 dB.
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
    // Of the 400 samples, number 199 is the file's last and number 200 its first, so step 199 is
    // the seam. It is taken out so that it isn't compared with itself.
    const seam = steps.splice(199, 1)[0]
    expect(seam).toBeLessThanOrEqual(Math.max(...steps) * 1.1)
  })

  test('a break is a rattle, not a roar: its clicks are gone within some milliseconds', () => {
    const { samples, form } = read('ixo/Pool/audio/ball_cld')
    const last = samples.findLastIndex(v => Math.abs(v) > 0.05)
    expect(last / form.rate).toBeLessThan(0.01)
  })
})

/** Seconds of an MP3 file without the silence that the encoder adds: its first frame tells both. */
function length(name: string) {
  const file = readFileSync(`${POOL}/${name}.mp3`)
  const note = Math.max(file.indexOf('Xing'), file.indexOf('Info'))
  // These three bytes hold two 12-bit counts: the samples added in front, then those added at the
  // end.
  const silence = file.readUIntBE(note + 141, 3)
  const samples = file.readUInt32BE(note + 8) * 1152 - (silence >> 12) - (silence & 0xfff)
  return { seconds: samples / 32_000, bytes: file.length }
}

describe('music', () => {
  test.each([
    ['audio/music', 60],
    ['audio/game', 60],
    ['audio/pve', 30],
    ['audio/Wendor_ui', 30],
    ['res/music/111', 30],
  ])('%s lasts whole seconds and half a second of its neighbours', (name, least) => {
    const { seconds } = length(name)
    expect(seconds).toBeGreaterThan(least)
    expect(seconds % 1).toBeCloseTo(0.5, 2)
  })

  test('the first game loads less than one and a half megabytes of it', () => {
    expect(length('audio/music').bytes + length('audio/game').bytes).toBeLessThan(1.5e6)
  })
})
