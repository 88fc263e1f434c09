/*
 * Defines an orange fox with white cheeks and large pointed ears, in club clothes.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const orange = rgb('#e06a16')
const white = rgb('#fbf1e0')
const low = -0.34

const colour: Paint = (x, y, z) => {
  // Up to z = 0.7 the white begins near y = 0.62 * `q` - 0.22: at -0.22 in the middle and 0.09 at
  // `q` = 0.5. Further forward the last term lowers it near the middle, to -0.37 at z = 1, which
  // keeps the top of the snout orange.
  const q = Math.abs(x)
  // White cheeks that leave an orange blaze down to the nose.
  const cheek =
    ease(-0.02, 0.06, q * 0.62 - 0.1 - y - 0.12 - 0.5 * Math.max(0, z - 0.7) * (1 - q * 2)) *
    ease(0.0, 0.25, z)
  return blend(orange, white, cheek)
}

export const person: Person = {
  background: '#0d5a4a',
  turn: 0.24,
  tall: -0.2,
  lean: -0.04,
  face: { ...animal, iris: '#b8701c', slant: 0.16 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.21, 0.16, 0.38],
      long: 0.92,
      low,
      cheeks: 0.5,
      nose: { colour: '#17100d', size: 0.95 },
    }),
  onHead: () =>
    ears(
      { base: [0.44, 0.72, -0.06], tip: [0.68, 1.3, -0.1], wide: 0.3, end: 0.03 },
      fur('#c8500e'),
      fur('#fbeedd'),
    ),
  onBody: clubwear('#10604c', '#c8242c', fur('#3a1c10')),
}
