/*
 * Sets one person's face, build and pose by numbers, and adds hair gathered to a bun, a bow and a
 * dress on two straps.
 */
import { ribbon } from '../parts/accessories.ts'
import { silk } from '../parts/body.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bun, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#b03a74',
  turn: 0.26,
  nod: -0.04,
  lean: 0.06,
  tall: 0.06,
  face: {
    skin: '#f4c6aa',
    slim: 0.9,
    jaw: 0.88,
    eye: 0.23,
    iris: '#5a3a6a',
    lash: 0.8,
    slant: 0.1,
    brows: '#2a1814',
    brow: [0.395, 0.45, 0.33, 0.026],
    nose: 0.74,
    noseLong: 0.85,
    lips: 0.75,
    lipstick: '#d0506e',
    blush: 0.75,
    neck: 0.205,
  },
  build: { wide: 0.78, bust: 0.5 },
  // The bun sits 0.1 above the point where the hair is gathered, at the same x and z, so the two
  // have to be moved together.
  onHead() {
    return [
      new Hair(
        [...gathered([0, 1.06, -0.26], { count: 26, front: 4 }), ...bun([0, 1.16, -0.26], 0.27, 8)],
        crop(0.03, hairline(0.7, 0.3, -0.06)),
      ).part('#2e1712'),
      ...ribbon(silk('#f0508c', 0.5), [0.02, 1.02, 0.06], 0.5, [-0.35, 0, -0.08]),
    ]
  },
  // The dress's edge is at y = -1.98 behind and rises to -1.88 at the middle of the front. The
  // straps reach down to -2.1, below that edge, so that no gap shows.
  onBody({ body }) {
    const rose = silk('#e8608e', 0.6)
    return [
      body.skin('#f4c6aa'),
      body.garment(
        0.025,
        rose,
        // Region low at the front, without sleeves.
        (x, y, z) => Math.max(y + 1.98 - (z > 0 ? 0.1 * Math.cos(x * 5) : 0), (Math.abs(x) - 0.53) * 0.8),
      ),
      body.strip(
        0.03,
        rose,
        (x, y) => Math.max(Math.abs(Math.abs(x) - 0.43 + 0.16 * (y + 1.9)) - 0.04, -2.1 - y) * 0.9,
      ),
    ]
  },
}
