/*
 * Describes an owl: an `AnimalHead` replaces the human one, and `colour` paints its fur point by
 * point. `onHead` adds a beak and two feather tufts, and `clubwear` supplies `onBody`. The face
 * settings start from `animal`, with a few replaced.
 */
import { AnimalHead, animal, fur } from '../parts/animal.ts'
import { gloss } from '../parts/body.ts'
import { clubwear } from '../parts/clubwear.ts'
import { comb, Hair, onSkull } from '../parts/hair.ts'
import { blend, type Paint, rgb, tint } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { ease, limb } from '../render/sdf.ts'

const brown = rgb('#8a5a30')
const cream = rgb('#f0dcb4')

const colour: Paint = (x, y, z) => {
  // Distance from the nearer eye centre, mirrored by `abs`. The 0.35 goes with `apart: 0.34`
  // below; changing one alone would shift the discs off the eyes.
  const r = Math.hypot(Math.abs(x) - 0.35, y - 0.0)
  const rays = 0.82 + 0.18 * Math.sin(Math.atan2(y, Math.abs(x) - 0.35) * 22)
  const disc = ease(0.4, 0.36, r) * ease(0.25, 0.4, z)
  const rim = ease(0.05, 0.02, Math.abs(r - 0.4)) * ease(0.2, 0.4, z)
  // Uses the signed x, so unlike the eye discs the spots are not mirrored.
  const spots = ease(0.45, 0.7, Math.sin(x * 24) * Math.sin(y * 20 + x * 6))
  // Layers from the inside out: spots on brown, then the cream disc, which hides the spots, then
  // the dark rim over the disc's edge at radius 0.4.
  return blend(blend(blend(brown, tint(brown, 0.45), spots), tint(cream, rays), disc), rgb('#4a2a14'), rim)
}

export const person: Person = {
  background: '#1f4a86',
  turn: 0.2,
  tall: -0.2,
  face: { ...animal, eye: 0.245, apart: 0.34, iris: '#f2a010', under: 0.66, lash: 0 },
  head: face =>
    new AnimalHead(face, {
      fur: colour,
      snout: [0.12, 0.12, 0.1],
      long: 0.74,
      low: -0.2,
      cheeks: 0.45,
      hasBeak: true,
    }),
  onHead() {
    const beak = limb([0, -0.12, 0.86], [0, -0.38, 0.92], 0.1, 0.02)
    const tufts = [1, -1].flatMap(s =>
      comb(
        [
          [onSkull(s * 24, 44, 0.05), onSkull(s * 40, 60, 0.14), [s * 0.78, 1.26, 0.05]],
          [onSkull(s * 44, 40, 0.05), onSkull(s * 56, 56, 0.14), [s * 0.9, 1.12, -0.02]],
        ],
        4,
        { thick: 0.09, flat: 1.8, root: 0.5, tip: 0.05 },
      ),
    )
    // `material` must follow the spread, or the hair material from `part` would win over the fur.
    return [
      { field: beak, material: gloss('#e8a02a', 0.3), around: [0, -0.25, 0.88, 0.26] },
      { ...new Hair(tufts).part('#6a4220'), material: fur('#6a4220') },
    ]
  },
  onBody: clubwear('#6a1c28', '#f0dcb4', fur('#6a4220')),
}
