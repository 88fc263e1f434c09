/*
 * Describes a girl with a side pony tail, a knitted hair tie and a striped top. The face starts
 * from `girl` and overrides parts of it. The locks, tail and fringe form one hair part, and the
 * tie is a separate part around the start of the tail.
 */
import { cloth, knit, shade } from '../parts/body.ts'
import { scoop } from '../parts/clothes.ts'
import { girl } from '../parts/faces.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bundle, fringe, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import { limb, type Vec3 } from '../render/sdf.ts'

export const person: Person = {
  background: '#4f7d1e',
  turn: -0.24,
  face: {
    ...girl,
    skin: '#eeb98f',
    eye: 0.245,
    iris: '#3f7a36',
    brows: '#6a3c18',
    brow: [0.385, 0.45, 0.35, 0.03],
    lash: 0.35,
    open: 0.35,
    smile: 1.2,
    blush: 0.7,
    cheeks: 1.25,
    freckles: 0.4,
  },
  build: { wide: 0.72, bust: 0.2 },
  onHead() {
    // Gathered locks and tail both use this point, but the tie's coordinates are written out
    // separately, so move it by hand if this changes.
    const root: Vec3 = [0.42, 1.0, -0.3]
    const tail: Vec3[] = [
      root,
      [0.82, 1.16, -0.32],
      [1.14, 0.74, -0.26],
      [1.18, 0.14, -0.2],
      [1.02, -0.32, -0.12],
    ]
    const hair = new Hair(
      [
        ...gathered(root, { count: 24, front: 4 }),
        ...bundle(tail, 0.3, 9),
        ...fringe({ low: 30, sweep: -16, count: 7, from: -44, to: 30 }),
      ],
      crop(0.03, hairline(0.68, 0.26)),
    )
    return [
      hair.part('#8a5020'),
      {
        field: limb([0.46, 1.02, -0.31], [0.56, 1.08, -0.31], 0.15),
        material: knit('#f08a1c', 0.7),
        around: [0.5, 1.05, -0.3, 0.25],
      },
    ]
  },
  onBody({ body, skin }) {
    // Stripes repeat every 1 / 3.6 = 0.28 in y, half green and half white. At y = -1.8 the
    // remainder is 0.92, so green; at y = -2 it is 0.2, so white. Adding 4 keeps the value
    // positive down to y = -4, since `%` keeps the sign and a negative remainder would give plain
    // white.
    const [green, white] = [shade('#86b81e', 1), shade('#f2ecdc', 1)]
    return [
      body.skin('#eeb98f'),
      body.garment(
        0.035,
        cloth((_x, y) => (((y + 4) * 3.6) % 1 > 0.5 ? green : white)),
        scoop(0.46),
      ),
    ].concat(skin ? [] : [])
  },
}
