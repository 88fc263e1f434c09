/*
 * Describes a penguin: `AnimalHead` takes its colours from `colour`, `onHead` adds the beak as a
 * single field, and `clubwear` dresses the body. The same dark tone is written again as fur for
 * `clubwear`.
 */
import { AnimalHead, animal, fur } from '../parts/animal.ts'
import { gloss } from '../parts/body.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease, ellipsoid, smoothMin } from '../render/sdf.ts'

const black = rgb('#1a2030')
const white = rgb('#f8f5ee')
const yellow = rgb('#f2b02a')

const colour: Paint = (x, y, z) => {
  const q = Math.abs(x)
  // Two circles of radius 0.36 centred 0.3 either side of the middle. They overlap there, so the
  // white joins up, but at x = 0 it reaches just y = 0.16, leaving a dark notch between the eyes.
  const face = ease(0.03, -0.03, Math.hypot(q - 0.3, (y + 0.1) * 0.78) - 0.36) * ease(0.2, 0.35, z)
  const neck = ease(-0.55, -0.8, y)
  return blend(blend(black, white, face), yellow, neck * 0.8)
}

export const person: Person = {
  background: '#2a84b8',
  turn: -0.22,
  tall: -0.2,
  face: { ...animal, eye: 0.19, apart: 0.31, iris: '#2a1a14', lash: 0 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.14, 0.1, 0.1],
      long: 0.74,
      low: -0.2,
      cheeks: 0.3,
      hasBeak: true,
    }),
  onHead: () => [
    {
      // Upper and lower beak overlap by 0.025 in height. The small blend of 0.01 joins them yet
      // keeps the crease; a larger one would smooth the mouth away.
      field: (x, y, z) =>
        smoothMin(
          ellipsoid(x, y + 0.15, z - 0.94, 0.17, 0.07, 0.26),
          ellipsoid(x, y + 0.24, z - 0.88, 0.13, 0.045, 0.2),
          0.01,
        ),
      material: gloss('#f08a1c', 0.3),
      around: [0, -0.18, 0.92, 0.34],
    },
  ],
  onBody: clubwear('#1c4a8a', '#e0302c', fur('#1a2030')),
}
