import { Clip, seeded } from './clip.ts'
import type { Sounds } from './table.ts'

/** Frequency of a MIDI note; 69 is A4. */
const hz = (key: number) => 440 * 2 ** ((key - 69) / 12)

/**
 * A bar struck with a soft mallet. Its second mode lies two octaves up, its third ten times as high. The stroke is
 * stronger than what rings on: so the note is clear and yet not loud beside the music.
 */
function bar(clip: Clip, at: number, key: number, gain: number, tau = 0.35, bright = 1): Clip {
  const f = hz(key)
  const soft = 0.002 / bright
  clip
    .mode(at, f, 0.04, gain * 0.5, 0, soft)
    .mode(at, f, tau, gain * 0.4, 0, soft)
    .mode(at, f * 1.0018, tau * 0.9, gain * 0.14, 0, soft)
    .mode(at, f * 2, tau * 0.45, gain * 0.1 * bright, 0, soft)
    .mode(at, f * 3.98, tau * 0.22, gain * 0.2 * bright, 0, soft)
  if (f * 9.9 < 10_000) clip.mode(at, f * 9.9, tau * 0.06, gain * 0.07 * bright)
  return clip.noise(at, { f: 1800, q: 0.7, tau: 0.003, gain: 0.02 * gain * bright, seed: key })
}

/** One of a rising F major chord: pop-ups play the steps in a row. The music often rests in the same key. */
const score = (key: number) => () => bar(new Clip(0.9), 0.001, key, 1, 0.2, 1.1).room(0.03, 0.12)

export const signals: Sounds = {
  'audio/score1': score(77),
  'audio/score2': score(81),
  'audio/score3': score(84),
  'audio/score4': score(89),
  // A bubble: a tone that rises as it dies, over a small click.
  'ixo/Pool/audio/pop': () => {
    const clip = new Clip(0.22).hit(0.001, 0.0005, 0.2)
    for (let i = 0; i < 5; i++) clip.mode(0.001 + i * 0.007, 560 * 1.2 ** i, 0.011, 0.6 - 0.07 * i)
    return clip.room(0.02, 0.04)
  },
  'audio/score_get': () => {
    const clip = new Clip(0.8)
    ;[77, 79, 81, 84, 86, 89].forEach((key, i) => {
      bar(clip, 0.001 + i * 0.05, key, 0.5 + 0.1 * i, i < 5 ? 0.06 : 0.16, 1.2)
    })
    return clip.room(0.03, 0.1)
  },
  'audio/ge_gem': () => {
    const clip = new Clip(1.3)
    const next = seeded(14)
    ;[89, 93, 96, 98, 101, 96, 103, 105, 101].forEach((key, i) => {
      bar(clip, 0.001 + i * 0.042 + 0.008 * Math.abs(next()), key, 0.75 - 0.05 * i, 0.13 + 0.012 * i, 0.8)
    })
    return bar(clip, 0.001, 77, 0.5, 0.3).room(0.05, 0.16, 0.3)
  },
  'audio/pushmsg': () =>
    bar(bar(new Clip(0.9), 0.001, 81, 0.8, 0.14, 0.7), 0.13, 88, 1, 0.2, 0.7).room(0.03, 0.12),
  'audio/matched': () => {
    const clip = new Clip(1.2)
    for (const [at, key, gain] of [
      [0.001, 77, 0.8],
      [0.001, 84, 0.4],
      [0.16, 84, 1],
      [0.16, 89, 0.6],
    ])
      bar(clip, at, key, gain, at > 0.1 ? 0.28 : 0.1, 1.4)
    return clip.room(0.04, 0.14)
  },
  // Four soft strokes without a third: nothing is decided yet.
  'audio/matching': () => {
    const clip = new Clip(2, true)
    ;[65, 72, 79, 72].forEach((key, i) => {
      bar(clip, 0.02 + i * 0.5, key, [1, 0.55, 0.45, 0.5][i], 0.3, 0.6)
    })
    return clip.room(0.04, 0.2)
  },
  'ixo/Pool/audio/getturn': () =>
    bar(bar(new Clip(1.1), 0.001, 84, 1, 0.26, 0.7), 0.001, 77, 0.4, 0.2, 0.6).room(0.03, 0.12),

  // A low reed speaks twice; its two tongues are a semitone apart.
  'ixo/Pool/audio/wrong': () => {
    const clip = new Clip(0.5)
    for (const at of [0.002, 0.17])
      for (const f of [174.6, 185])
        for (let n = 1; n * f < 3600; n++)
          clip.add(at, 0.15, x => {
            const edge = Math.min(1, x / 0.006, (0.15 - x) / 0.05) * (0.4 + 0.6 * Math.exp(-x / 0.03))
            const strength = (n === 1 ? 0.5 : n ** -0.6) / (1 + (n * f) ** 2 / 1500 ** 2)
            return edge * strength * Math.sin(2 * Math.PI * n * f * x + 0.9 * n * n)
          })
    return clip.room(0.02, 0.04)
  },

  // A clock of brass in a wooden case.
  'ixo/Pool/audio/clock': () => {
    const clip = new Clip(1, true)
    for (const [at, pitch, gain] of [
      [0.01, 1, 1],
      [0.51, 0.84, 0.8],
    ])
      clip
        .hit(at, 0.0004, 0.5 * gain)
        .mode(at, 2180 * pitch, 0.006, 0.5 * gain)
        .mode(at, 3460 * pitch, 0.004, 0.36 * gain)
        .mode(at, 5230 * pitch, 0.002, 0.18 * gain)
        .mode(at, 560 * pitch, 0.014, 0.22 * gain)
        .mode(at + 0.021, 3100 * pitch, 0.002, 0.09 * gain)
    return clip.room(0.02, 0.04)
  },

  // A rising breath of noise.
  'ixo/Pool/audio/master': () => {
    const clip = new Clip(1.7)
    for (const [key, gain] of [
      [41, 0.24],
      [53, 0.5],
      [60, 0.42],
      [65, 0.4],
      [72, 0.2],
    ])
      for (const off of [-0.6, 0.6])
        clip.add(0.02, 1.68, x => {
          const strength = Math.min(1, x / 0.22) ** 2 * Math.exp(-Math.max(0, x - 0.22) / 0.42)
          const f = hz(key) + off
          return gain * strength * (Math.sin(2 * Math.PI * f * x) + 0.25 * Math.sin(4 * Math.PI * f * x))
        })
    return clip
      .noise(0, {
        f: x => 700 + 2600 * Math.min(x, 0.5),
        q: 0.9,
        tau: 0.16,
        gain: 0.55,
        seed: 51,
        rise: 0.36,
      })
      .room(0.04, 0.2, 0.6)
  },

  'audio/bomb': () => {
    const clip = new Clip(1.5)
    const next = seeded(61)
    clip
      .hit(0.001, 0.002, 2)
      .mode(0.001, 66, 0.3, 1.5, 1.6)
      .mode(0.001, 131, 0.2, 1.4, 1.2)
      .noise(0.001, { f: 1700, q: 0.5, tau: 0.035, gain: 1.6, seed: 62 })
      .noise(0.004, {
        f: x => 420 + 900 * Math.exp(-x / 0.1),
        q: 0.6,
        tau: 0.26,
        gain: 2.1,
        seed: 63,
        rise: 0.006,
      })
    for (let i = 0; i < 26; i++) {
      const at = 0.16 + 0.8 * Math.abs(next()) ** 1.4
      const gain = 0.3 * Math.exp(-at / 0.4)
      clip.noise(at, { f: 1500 + 900 * next(), q: 1.5, tau: 0.006, gain, seed: 70 + i })
    }
    return clip.press(0.8).room(0.05, 0.22, 0.7)
  },

  'ixo/Pool/audio/eshot_1': () => {
    const clip = new Clip(0.4)
    const next = seeded(81)
    for (let i = 0, at = 0.001; at < 0.3; i++, at += 0.0055 + 0.004 * next()) {
      const gain = (0.6 + 0.4 * next()) * Math.exp(-at / 0.1)
      clip
        .hit(at, 0.00018, gain)
        .noise(at, { f: 4200 + 1500 * next(), q: 1.2, tau: 0.0016, gain: 0.5 * gain, seed: 90 + i })
        .mode(at, 1300 + 300 * next(), 0.002, 0.25 * gain)
    }
    return clip.noise(0.001, { f: 5200, q: 0.6, tau: 0.018, gain: 0.5, seed: 82 }).room(0.025, 0.05, 0.3)
  },
}
