/*
 * Defines a deer in club clothes, with a cream pattern on tan fur, ears and a pair of antlers.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { dull } from '../parts/body.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, type Part, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease, limb, type Vec3 } from '../render/sdf.ts'

const tan = rgb('#b8743a')
const cream = rgb('#f4e2c4')

const colour: Paint = (x, y, z) => {
  const q = Math.abs(x)
  // The edge of the chin patch rises outwards: y = -0.36 in the middle, -0.31 at `q` = 0.5.
  const chin = ease(0, 0.1, -0.36 - y + 0.1 * q) * ease(0.2, 0.5, z)
  const ring = ease(0.06, 0, Math.hypot(q - 0.36, y - 0.02) - 0.24) * ease(0.3, 0.5, z) * 0.7
  // Cells of 0.2 by 1/6 hold one dot each at their centre, for example at x = 0, y = 0.583. Adding
  // 50 keeps the left side of `%` positive, since a negative remainder would shift the dots.
  const dots =
    ease(0.045, 0.03, Math.hypot(((x * 5 + 50.5) % 1) / 5 - 0.1, ((y * 6 + 50) % 1) / 6 - 0.083)) *
    ease(0.45, 0.6, y)
  return blend(tan, cream, Math.max(chin, ring, dots))
}

const antlers = (): Part => {
  // Each row holds two ends and their radii. The second and third rows start where the first ends,
  // and the fourth starts at its middle, so moving the first means moving the others.
  const branches: [Vec3, Vec3, number, number][] = [
    [[0.24, 0.84, -0.05], [0.42, 1.24, -0.12], 0.07, 0.058],
    [[0.42, 1.24, -0.12], [0.5, 1.7, -0.08], 0.058, 0.025],
    [[0.42, 1.24, -0.12], [0.78, 1.46, -0.04], 0.05, 0.022],
    [[0.33, 1.04, -0.08], [0.2, 1.32, 0.08], 0.045, 0.02],
  ]
  const rods = branches.map(([a, b, r, s]) => limb(a, b, r, s))
  return {
    // Only the side with positive x is described; the absolute value gives the other antler, and
    // the minimum joins the rods into one shape.
    field: (x, y, z) => Math.min(...rods.map(rod => rod(Math.abs(x), y, z))),
    material: dull('#e2c79a'),
    around: [0.45, 1.26, -0.06, 0.62],
    isMirrored: true,
  }
}

export const person: Person = {
  background: '#3a6a2c',
  turn: -0.24,
  tall: -0.2,
  face: { ...animal, eye: 0.2, apart: 0.36, iris: '#3a2010', lid: 0.58, lash: 0.7 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.22, 0.2, 0.34],
      long: 0.88,
      low: -0.36,
      cheeks: 0.1,
      nose: { colour: '#1c120e', size: 1.15 },
    }),
  onHead: () => [
    ...ears(
      { base: [0.7, 0.42, -0.1], tip: [1.12, 0.62, -0.14], wide: 0.15, end: 0.04 },
      fur('#a86430'),
      fur('#f4d8c0'),
    ),
    antlers(),
  ],
  onBody: clubwear('#2c5a2a', '#e0b040', fur('#b8743a')),
}
