/*
 * Describes a rabbit: an `AnimalHead` with one plain fur colour, long ears, front teeth and
 * clothes from `clubwear`. The fur colour is repeated for head, ears and clothes, so change them
 * together.
 */
import { AnimalHead, animal, ears, fur } from '../parts/animal.ts'
import { gloss } from '../parts/body.ts'
import { clubwear } from '../parts/clubwear.ts'
import type { Person } from '../render/person.ts'
import { roundBox } from '../render/sdf.ts'

const teeth = roundBox([0, -0.45, 0.9], [0.075, 0.075, 0.03], 0.025)

export const person: Person = {
  background: '#b04468',
  turn: -0.22,
  tall: -0.2,
  lean: 0.04,
  face: { ...animal, eye: 0.2, iris: '#7a3a2a', lash: 0.5 },
  head: face =>
    new AnimalHead(face, {
      fur: '#f3ebe0',
      snout: [0.24, 0.15, 0.2],
      long: 0.78,
      low: -0.28,
      cheeks: 0.5,
      nose: { colour: '#e88a94', size: 0.6 },
    }),
  onHead: () => [
    ...ears(
      { base: [0.32, 0.94, -0.1], tip: [0.5, 1.86, -0.16], wide: 0.2, end: 0.14 },
      fur('#f3ebe0'),
      fur('#f0a8ae'),
    ),
    {
      // Removes everything within 0.006 of the middle, which splits the one box into two teeth.
      field: (x, y, z) => Math.max(teeth(x, y, z), 0.006 - Math.abs(x)),
      material: gloss('#fffaf0', 0.2),
      around: [0, -0.45, 0.9, 0.16],
    },
  ],
  onBody: clubwear('#a03058', '#f3ebe0', fur('#f3ebe0')),
}
