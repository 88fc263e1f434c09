import { Clip, seeded } from './clip.ts'

/** A sound is made when it is asked for. */
export type Sounds = Record<string, () => Clip>

/** Resin on resin: a contact of 0.22 ms, bright, gone within 10 ms. The slate below answers quietly. */
function click(clip: Clip, at: number, gain = 1, soft = 1): Clip {
  return clip
    .hit(at, 0.00022 * soft, gain)
    .hit(at + 0.00052, 0.0003 * soft, -0.3 * gain)
    .mode(at, 2850 / soft, 0.0016, 0.55 * gain)
    .mode(at, 4700 / soft, 0.0011, 0.42 * gain)
    .mode(at, 7300 / soft, 0.0007, 0.25 * gain)
    .mode(at, 640, 0.009, 0.06 * gain)
    .mode(at, 1240, 0.006, 0.05 * gain)
    .noise(at + 0.001, { f: 2600, q: 0.7, tau: 0.012, gain: 0.012 * gain, seed: 5 })
}

/** Something heavy on leather or rubber. Phones play little below 300 Hz, so the higher modes carry it. */
function thud(clip: Clip, at: number, f: number, gain = 1): Clip {
  return clip
    .mode(at, f, 0.026, 0.6 * gain, 0.3)
    .mode(at, f * 1.83, 0.017, 0.62 * gain)
    .mode(at, f * 2.9, 0.009, 0.4 * gain)
    .noise(at, { f: 1100, q: 0.8, tau: 0.006, gain: 0.34 * gain, seed: 9 })
}

/** A leather tip drives the ball; then the maple shaft rings in the hand. */
function stroke(clip: Clip, contact: number, pitch: number, gains: [number, number, number, number]): Clip {
  const [low, middle, high, top] = gains
  return clip
    .hit(0.001, contact, 0.9)
    .mode(0.001, 126, 0.03, 0.12)
    .mode(0.001, 410 * pitch, 0.016, low)
    .mode(0.001, 965 * pitch, 0.011, middle)
    .mode(0.001, 1730 * pitch, 0.007, high)
    .mode(0.001, 2790 * pitch, 0.004, top)
}

/** A round chip of pressed clay falls on others. */
function chip(clip: Clip, at: number, gain: number, pitch: number): Clip {
  return clip
    .hit(at, 0.00035, 0.6 * gain)
    .mode(at, 2250 * pitch, 0.0045, 0.5 * gain)
    .mode(at, 3720 * pitch, 0.0035, 0.42 * gain)
    .mode(at, 5900 * pitch, 0.002, 0.22 * gain)
    .mode(at, 870 * pitch, 0.005, 0.16 * gain)
}

/** What is heard from the table. A break plays many of them at once, so they are short and dry. */
export const table: Sounds = {
  'ixo/Pool/audio/ball_cld': () => click(new Clip(0.09), 0.001).room(0.02, 0.018),

  'ixo/Pool/audio/cue_shoot_s': () =>
    stroke(new Clip(0.28), 0.0011, 1, [0.3, 0.55, 0.52, 0.34])
      .hit(0.0013, 0.0003, 0.35)
      .noise(0.001, { f: 3200, q: 0.9, tau: 0.003, gain: 0.16, seed: 3 })
      .noise(0.004, { f: 1500, q: 0.6, tau: 0.03, gain: 0.01, seed: 4 })
      .room(0.025, 0.03),

  'ixo/Pool/audio/cue_shoot_w': () =>
    stroke(new Clip(0.22), 0.0017, 0.93, [0.34, 0.46, 0.26, 0.05])
      .noise(0.001, { f: 1900, q: 0.8, tau: 0.003, gain: 0.08, seed: 3 })
      .room(0.02, 0.03),

  // Rubber under cloth: no click at all.
  'ixo/Pool/audio/table_cld': () =>
    thud(new Clip(0.2), 0.002, 172)
      .noise(0.002, { f: 520, q: 0.7, tau: 0.014, gain: 0.26, seed: 12, rise: 0.002 })
      .room(0.015, 0.03, 0.7),

  // A leather cup, two knocks against the balls that lie there, a short roll.
  'ixo/Pool/audio/pocket': () => {
    const clip = thud(new Clip(0.8), 0.002, 205, 0.9)
    thud(click(clip, 0.085, 1.1, 1.6), 0.086, 260, 0.55)
    thud(click(clip, 0.158, 0.6, 1.8), 0.159, 240, 0.3)
    click(clip, 0.214, 0.22, 1.9)
    return clip
      .noise(0.16, { f: x => 470 - 260 * x, q: 1.2, tau: 0.11, gain: 0.11, seed: 21, rise: 0.03 })
      .noise(0.17, { f: x => 1040 - 500 * x, q: 1.5, tau: 0.08, gain: 0.055, seed: 22, rise: 0.03 })
      .room(0.02, 0.04, 0.6)
  },

  // Balls roll into the triangle, and it is pushed up to the spot.
  'ixo/Pool/audio/rack': () => {
    const clip = new Clip(0.95)
    const next = seeded(31)
    for (let i = 0; i < 30; i++) {
      const at = 0.01 + 0.6 * (i / 30) ** 0.85 + 0.012 * next()
      click(clip, Math.max(0.002, at), 0.22 + 0.16 * next(), 1.35 + 0.2 * next())
    }
    for (const [at, gain] of [
      [0.655, 0.75],
      [0.662, 0.5],
      [0.671, 0.95],
      [0.69, 0.3],
    ])
      click(clip, at, gain, 1.2)
    thud(clip, 0.67, 300, 0.45)
    return clip.noise(0.02, { f: 700, q: 0.8, tau: 0.3, gain: 0.05, seed: 33, rise: 0.2 }).room(0.02, 0.03)
  },

  'audio/cash': () => {
    const clip = new Clip(1.5)
    const next = seeded(8)
    for (let i = 0; i < 64; i++) {
      const share = i / 64
      const at = 0.003 + 1.15 * share ** 1.25 + 0.014 * Math.abs(next())
      chip(clip, at, (0.55 + 0.35 * next()) * (1 - 0.55 * share), 1 + 0.14 * next())
    }
    // The last one spins until it lies flat.
    for (let i = 0, at = 1.17, gap = 0.034; i < 9; i++, at += gap, gap *= 0.83)
      chip(clip, at, 0.3 * 0.84 ** i, 0.9)
    return clip.room(0.03, 0.05)
  },
}
