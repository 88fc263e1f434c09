/*
 * Defines a bear in club clothes, with brown fur that turns light around the snout.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const brown = rgb('#7a4420')
const light = rgb('#d9ae7c')

/**
 * The light patch is an oval centred on y = -0.31. Scaling y by 1.25 flattens it: the radius of
 * 0.31 across becomes 0.248 in height. The factor on z keeps the patch to the front of the head.
 */
const colour: Paint = (x, y, z) =>
  blend(brown, light, ease(0.05, -0.03, Math.hypot(x, (y + 0.31) * 1.25) - 0.31) * ease(0.5, 0.7, z))

export const person: Person = {
  background: '#8a4a16',
  turn: 0.22,
  tall: -0.2,
  face: { ...animal, eye: 0.185, apart: 0.33, iris: '#3a2010', lash: 0 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.3, 0.21, 0.28],
      long: 0.82,
      low: -0.3,
      cheeks: 0.45,
      nose: { colour: '#1c120e', size: 1.2 },
    }),
  onHead: () =>
    ears(
      { base: [0.62, 0.7, -0.08], tip: [0.68, 0.8, -0.08], wide: 0.24, end: 0.22 },
      fur('#6a3a1a'),
      fur('#c89868'),
    ),
  onBody: clubwear('#1a3a6a', '#d8282c', fur('#7a4420')),
}
