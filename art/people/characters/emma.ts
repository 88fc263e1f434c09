/*
 * Defines a red-haired woman with long wavy hair, freckles, a cream shirt and a teal jacket.
 */
import { cloth } from '../parts/body.ts'
import { jacket, shirt } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fall, fringe } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#0f5560',
  turn: -0.26,
  face: {
    skin: '#f3c6a8',
    slim: 0.93,
    jaw: 0.9,
    eye: 0.23,
    lash: 0.6,
    iris: '#3d93b8',
    brows: '#8a2c0e',
    brow: [0.375, 0.43, 0.31, 0.028],
    nose: 0.78,
    noseLong: 0.8,
    open: 0.5,
    lips: 0.7,
    lipstick: '#c04a48',
    freckles: 0.9,
    blush: 0.6,
    neck: 0.235,
  },
  build: { wide: 0.84, bust: 0.7 },
  onHead() {
    // The fringe starts at -20, right beside the fall's `part` at -18; move the two together, or
    // the fringe no longer begins at the parting.
    const locks = [
      ...fall({ low: -1.32, full: 0.13, wave: 0.075, face: 60, part: -18, count: 13 }),
      ...fringe({ from: -20, to: 58, low: 26, sweep: 16, count: 7 }),
    ]
    // Fall and fringe go into one `Hair`, so a single colour covers both.
    return [new Hair(locks, crop(0.04, hairline(0.62, 0.1, -0.3))).part('#b0380c')]
  },
  onBody({ body }) {
    return [...shirt(body, '#f2ead8'), ...jacket(body, cloth('#153c46'), cloth('#1b4a56'))]
  },
}
