/*
 * Describes one sitter as a `Person` record: plain numbers and colours shape the face and build,
 * while `onHead` and `onBody` return the parts laid over them. The locks are collected in one list
 * and become a single hair part. The skin colour is written in both `face` and `onBody`, so change
 * the two together.
 */
import { cloth } from '../parts/body.ts'
import { scoop } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bundle, fringe, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import type { Vec3 } from '../render/sdf.ts'

/**
 * The gathered hair runs to this point and the tail starts from it, so moving it keeps the two
 * joined.
 */
const root: Vec3 = [0, 0.84, -0.62]

/** Fair pony tail, freckles, always in a good mood. */
export const person: Person = {
  background: '#1c7a78',
  turn: -0.27,
  lean: 0.05,
  face: {
    skin: '#f6cbae',
    slim: 0.94,
    jaw: 0.92,
    eye: 0.225,
    iris: '#4a8ac0',
    lash: 0.5,
    brows: '#a87838',
    brow: [0.375, 0.43, 0.33, 0.03],
    nose: 0.85,
    noseLong: 0.85,
    open: 0.65,
    smile: 1.2,
    lips: 0.65,
    lipstick: '#c8585a',
    freckles: 0.7,
    neck: 0.23,
  },
  build: { wide: 0.84, bust: 0.6 },
  onHead() {
    const tail: Vec3[] = [
      root,
      [0.34, 0.92, -0.92],
      [0.72, 0.4, -0.86],
      [0.92, -0.2, -0.6],
      [0.94, -0.72, -0.3],
    ]
    // The two fringes stop at -8 and 8 and sweep opposite ways, which leaves a parting between
    // them.
    const locks = [
      ...gathered(root, { count: 26, front: 4 }),
      ...bundle(tail, 0.3, 9),
      ...fringe({ from: -50, to: -8, low: 28, sweep: -14, count: 4 }),
      ...fringe({ from: 8, to: 50, low: 28, sweep: 14, count: 4, seed: 7 }),
    ]
    return [new Hair(locks, crop(0.03, hairline(0.68, 0.26, -0.1))).part('#c9985a')]
  },
  onBody: ({ body }) => [body.skin('#f6cbae'), body.garment(0.03, cloth('#e8453a'), scoop(0.48))],
}
