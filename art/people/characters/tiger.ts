/*
 * Describes a tiger: `colour` paints stripes and white patches on an `AnimalHead`, `onHead` joins
 * ears and whiskers in one list, and `clubwear` dresses the body. The paint works on the absolute
 * x, so both halves of the face match.
 */
import { AnimalHead, animal, ears, fur, whiskers } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const orange = rgb('#ee8a1e')
const black = rgb('#1c1310')
const white = rgb('#fdf3e2')

const colour: Paint = (x, y, z) => {
  const q = Math.abs(x)
  // Forehead stripes, one every 0.18 in y. The width term repeats at the same pace, so each stripe
  // narrows as it rises.
  const brow =
    ease(0.34, 0.42, y) *
    ease(0.5 - 0.25 * Math.abs(Math.sin(y * 17)), 0.3 - 0.25 * Math.abs(Math.sin(y * 17)), q) *
    ease(0.2, 0.55, Math.sin(y * 34))
  const side = ease(0.46, 0.66, q) * ease(0.2, 0.55, Math.sin(y * 24 + q * 6 + 1))
  // White below a line that climbs outwards, from about y = -0.36 in the middle to -0.03 at q =
  // 0.6.
  const cheek = ease(-0.02, 0.08, q * 0.55 - 0.22 - y - 0.14) * ease(0.0, 0.25, z)
  const lids = ease(0.05, 0, Math.hypot((q - 0.34) * 0.9, y - 0.27) - 0.11) * ease(0.4, 0.6, z)
  // `max` joins overlapping patches without exceeding either one. Black goes on last, so stripes
  // cross the white, and it fades out towards the back of the head.
  return blend(blend(orange, white, Math.max(cheek, lids)), black, Math.max(brow, side) * ease(-0.6, 0, z))
}

export const person: Person = {
  background: '#0f5a68',
  turn: -0.24,
  tall: -0.2,
  face: { ...animal, eye: 0.18, iris: '#c88a14', slant: 0.14, lid: 0.6 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.29, 0.18, 0.24],
      long: 0.8,
      low: -0.3,
      cheeks: 0.55,
      nose: { colour: '#c8645e', size: 0.9 },
    }),
  onHead: () => [
    ...ears(
      { base: [0.6, 0.7, -0.08], tip: [0.66, 0.82, -0.08], wide: 0.22, end: 0.2 },
      fur('#2a1a12'),
      fur('#fdf3e2'),
    ),
    ...whiskers(0.84, -0.3),
  ],
  onBody: clubwear('#12505e', '#e0b040', fur('#ee8a1e')),
}
