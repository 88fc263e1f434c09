/*
 * Defines a woman with a high bun, brass earrings, pearls and a red satin dress that leaves the
 * shoulders bare.
 */
import { earrings } from '../parts/accessories.ts'
import { brass, silk } from '../parts/body.ts'
import { pearls } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bun, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#7c1424',
  turn: -0.28,
  nod: -0.05,
  face: {
    skin: '#9a5c3a',
    slim: 0.92,
    jaw: 0.9,
    eye: 0.22,
    iris: '#3a2010',
    lid: 0.42,
    lash: 1,
    slant: 0.13,
    brows: '#160c08',
    brow: [0.3, 0.42, 0.38, 0.03],
    nose: 0.95,
    noseLong: 0.95,
    lips: 1.1,
    lipstick: '#a81226',
    smile: 0.9,
    blush: 0.3,
    neck: 0.22,
  },
  build: { wide: 0.84, bust: 0.9 },
  onHead() {
    // The gathered hair and the bun share x = 0 and nearly the same height and depth, so the locks
    // run to the bun; move them together.
    return [
      new Hair(
        [
          ...gathered([0, 1.02, -0.42], { count: 26, lift: 0.09, front: 4 }),
          ...bun([0, 1.16, -0.4], 0.42, 9),
        ],
        crop(0.04, hairline(0.7, 0.28, -0.1)),
      ).part('#1a0f0b'),
      ...earrings(brass, 0.16, false),
    ]
  },
  onBody({ body }) {
    const satin = silk('#b8122a', 1)
    return [
      body.skin('#9a5c3a'),
      body.garment(
        0.03,
        satin,
        (x, y, z) =>
          y +
          2.02 -
          0.22 * Math.min(1, Math.abs(x) * 1.6) ** 2 +
          0.1 * Math.exp(-x * x * 30) * (z > 0 ? 1 : 0),
      ),
      body.strip(
        0.06,
        satin,
        (x, y) => Math.abs(y + 2.06 - 0.22 * Math.min(1, Math.abs(x) * 1.6) ** 2) - 0.06,
      ),
      ...pearls(body, -1.56, 0.16, 0.048),
    ]
  },
}
