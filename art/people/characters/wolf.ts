/*
 * Describes a wolf: `colour` shades an `AnimalHead` from slate to a dark crown and white cheeks,
 * `onHead` adds pointed ears, and `clubwear` supplies the clothes.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const slate = rgb('#5c6675')
const dark = rgb('#2f3641')
const white = rgb('#eef0f2')

const colour: Paint = (x, y, z) => {
  const q = Math.abs(x)
  // White below y = 0.62q - 0.2. Beyond z = 0.7, on the snout, the last term lowers that line near
  // the middle: at q = 0 and z = 1 it drops from -0.2 to -0.35, so the top of the snout stays
  // slate.
  const cheek =
    ease(-0.03, 0.1, q * 0.62 - 0.12 - y - 0.08 - 0.5 * Math.max(0, z - 0.7) * (1 - q * 2)) *
    ease(0.0, 0.25, z)
  const brow = ease(0.05, 0, Math.hypot((q - 0.27) * 0.8, (y - 0.27) * 1.4) - 0.07) * ease(0.4, 0.6, z)
  // The dark reaches lowest in the middle, starting at y = 0.14 for q = 0 but 0.34 for q = 0.4,
  // which makes a peak on the forehead.
  const crown = ease(0.34, 0.7, y + 0.5 * (0.4 - q))
  return blend(blend(slate, dark, crown), white, Math.max(cheek, brow))
}

export const person: Person = {
  background: '#34507a',
  turn: 0.26,
  tall: -0.2,
  nod: -0.03,
  face: { ...animal, eye: 0.17, iris: '#f0a818', slant: 0.2, lid: 0.5 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.23, 0.18, 0.4],
      long: 0.94,
      low: -0.32,
      cheeks: 0.6,
      nose: { colour: '#14100f', size: 1 },
    }),
  onHead: () =>
    ears(
      { base: [0.46, 0.74, -0.08], tip: [0.6, 1.2, -0.12], wide: 0.26, end: 0.03 },
      fur('#3a424e'),
      fur('#b8bec8'),
    ),
  onBody: clubwear('#8c1c24', '#15110f', fur('#5c6675')),
}
