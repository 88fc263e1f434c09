/*
 * Defines a grey cat in club clothes, with dark stripes, a white bib and whiskers.
 */
import { AnimalHead, animal, ears, fur, whiskers } from '../parts/animal.ts'
import { clubwear } from '../parts/clubwear.ts'
import { blend, type Paint, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease } from '../render/sdf.ts'

const grey = rgb('#8d8a92')
const dark = rgb('#4c4850')
const white = rgb('#f4efe8')

const colour: Paint = (x, y, z) => {
  // The pattern uses the distance from the middle, so both halves of the face match.
  const q = Math.abs(x)
  // The cosine peaks at the middle and again about every 0.24 to the side, which makes upright
  // stripes on the forehead.
  const brow = ease(0.35, 0.5, y) * ease(0.62, 0.5, q) * ease(0.3, 0.62, Math.cos(q * 26))
  const side = ease(0.5, 0.62, q) * ease(0.3, 0.1, y) * ease(0.25, 0.6, Math.sin(y * 27 + q * 4))
  const bib = ease(0.06, -0.04, Math.hypot(x * 1.05, y + 0.42) - 0.32) * ease(0.3, 0.5, z)
  // The larger mark wins, so brow and side stripes do not add up where they meet. White is blended
  // last and covers the stripes.
  return blend(blend(grey, dark, Math.max(brow, side) * ease(-0.3, 0.1, z)), white, bib)
}

export const person: Person = {
  background: '#6a3a8a',
  turn: 0.24,
  tall: -0.2,
  face: { ...animal, eye: 0.205, iris: '#8fc23a', slant: 0.14 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.22, 0.14, 0.18],
      long: 0.78,
      low: -0.28,
      cheeks: 0.4,
      nose: { colour: '#d87a80', size: 0.6 },
    }),
  onHead: () => [
    ...ears(
      { base: [0.46, 0.74, -0.06], tip: [0.64, 1.14, -0.08], wide: 0.27, end: 0.04 },
      fur('#7c7982'),
      fur('#e8b4b0'),
    ),
    ...whiskers(0.78, -0.3),
  ],
  onBody: clubwear('#4a2a6a', '#e0b040', fur('#f4efe8')),
}
