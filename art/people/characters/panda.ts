/*
 * Describes a panda: an `AnimalHead` coloured by `colour`, round ears from `onHead`, and clothes
 * from `clubwear`. The paint mixes white and black for each point of the head, and the ears use
 * the same black in fur form.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const white = rgb('#f7f2e8')
const black = rgb('#1c1817')

const colour: Paint = (x, y, z) => {
  const [u, v] = [Math.abs(x) - 0.37, y - 0.0]
  // Turns the offset from the eye by about 37 degrees (0.8 and 0.6 keep lengths unchanged), then
  // scales the axes unequally. The patch comes out about 0.3 by 0.2 in half-size, with its lower
  // end leaning outwards.
  const patch = Math.hypot((u * 0.8 + v * 0.6) * 1.35, (v * 0.8 - u * 0.6) * 0.95)
  return blend(white, black, ease(0.3, 0.27, patch) * ease(0.3, 0.4, z))
}

export const person: Person = {
  background: '#3f7a3a',
  turn: -0.22,
  tall: -0.2,
  lean: 0.05,
  face: { ...animal, eye: 0.185, iris: '#4a2a16', lash: 0 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.27, 0.18, 0.22],
      long: 0.78,
      low: -0.3,
      cheeks: 0.55,
      nose: { colour: '#17100d', size: 1 },
    }),
  onHead: () =>
    ears(
      { base: [0.58, 0.74, -0.08], tip: [0.64, 0.84, -0.08], wide: 0.26, end: 0.25 },
      fur('#1c1817'),
      fur('#332c2a'),
    ),
  onBody: clubwear('#8c2430', '#e0b040', fur('#1c1817')),
}
