import { Clip } from './clip.ts'
import type { Sounds } from './table.ts'

/** A small piece of wood under a finger: a few modes, the higher ones shorter. */
const tap = (seconds: number, f: number, tau: number, gains: number[], contact = 0.0006): Clip =>
  [1, 2.01, 3, 4.2].reduce(
    (clip, ratio, i) => clip.mode(0.001, f * ratio, tau / (1 + 0.8 * i), gains[i] ?? 0, i ? 0 : 0.06),
    new Clip(seconds).hit(0.001, contact, gains[0] * 0.4),
  )

/** Buttons, tabs and sliders: heard hundreds of times, so they are soft, and differ by size. */
export const buttons: Sounds = {
  'audio/button2': () =>
    tap(0.12, 920, 0.01, [0.6, 0.3, 0.12]).mode(0.001, 230, 0.012, 0.18).room(0.012, 0.02),
  'ixo/Pool/audio/button3': () => tap(0.1, 1180, 0.007, [0.55, 0.32, 0.14], 0.0005).room(0.012, 0.015),
  'audio/button4': () => tap(0.07, 1560, 0.0045, [0.5, 0.34, 0.2, 0.08], 0.0004).room(0.01, 0.012),
  'audio/button6': () =>
    tap(0.3, 740, 0.015, [0.6, 0.34, 0.16])
      .mode(0.001, 185, 0.018, 0.2)
      .mode(0.001, 1396.9, 0.06, 0.09)
      .mode(0.001, 2093, 0.045, 0.05)
      .room(0.02, 0.04),
  'audio/click': () => tap(0.06, 1250, 0.0028, [0.5, 0.5, 0.26, 0.12], 0.0004).mode(0.001, 420, 0.004, 0.2),
  'audio/drag_small': () => tap(0.03, 2100, 0.0014, [0.5, 0.3, 0.15], 0.0003).mode(0.001, 900, 0.002, 0.2),
  'audio/mainui': () =>
    new Clip(0.42)
      .noise(0, { f: x => 500 + 5200 * x, q: 2.2, tau: 0.045, gain: 0.5, seed: 41, rise: 0.17 })
      .noise(0.03, { f: x => 1300 + 9000 * x, q: 2.5, tau: 0.035, gain: 0.16, seed: 42, rise: 0.16 })
      .room(0.03, 0.04),
}
