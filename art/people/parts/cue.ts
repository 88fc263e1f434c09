/*
 * Builds a cue and the fist that grips it as separate parts, each with its own material and
 * bounding sphere. One function gives the cue's axis at a height, and shaft, tip, fingers and palm
 * are all placed from it, so a change of `x`, `grip` or `lean` moves hand and cue together.
 */
import type { Material, Part } from '../render/material.ts'
import { type Field, limb, smoothMin, type Vec3 } from '../render/sdf.ts'
import { gloss } from './body.ts'

const { min } = Math

const wood: Material = { colour: [0.6, 0.34, 0.13], rough: 0.25, shine: 0.06 }

/** A hand closed round a cue, with its sleeve. Made about the cue, which stands upright. */
export function heldCue(
  skin: Material,
  sleeve: Material,
  { x = 1.02, grip = -2.1, lean = 0.09, top: high = 1.22 } = {},
): Part[] {
  // The axis passes through `x` at the grip and shifts towards smaller x above it: with the
  // defaults, the top at 1.22 lies at 1.02 - 0.09 * 3.32, about 0.72.
  const at = (y: number): Vec3 => [x - lean * (y - grip), y, 0.56]
  const [bottom, top] = [at(-3.2), at(high)]
  const shaft = limb(bottom, top, 0.062, 0.03)
  const hand = grip
  const finger = (i: number): Field => {
    const y = hand + 0.13 - 0.095 * i
    const [cx] = at(y)
    const curl = limb([cx + 0.13, y + 0.01, 0.6], [cx + 0.02, y, 0.69], 0.052, 0.055)
    const tip = limb([cx + 0.02, y, 0.69], [cx - 0.1, y - 0.008, 0.63], 0.055, 0.046)
    // Both halves meet at one point with the same radius, 0.055, so a plain minimum leaves no
    // step.
    return (px, py, pz) => min(curl(px, py, pz), tip(px, py, pz))
  }
  const fingers = [0, 1, 2, 3].map(finger)
  const [cx] = at(hand)
  const palm = limb([cx + 0.12, hand + 0.1, 0.5], [cx + 0.13, hand - 0.14, 0.5], 0.1, 0.095)
  const thumb = limb([cx + 0.06, hand + 0.12, 0.5], [cx - 0.09, hand + 0.2, 0.62], 0.062, 0.05)
  const wrist = limb([cx + 0.13, hand - 0.05, 0.48], [cx + 0.2, hand - 0.5, 0.3], 0.1, 0.1)
  const fist: Field = (px, py, pz) => {
    let d = palm(px, py, pz)
    d = smoothMin(d, wrist(px, py, pz), 0.08)
    d = smoothMin(d, thumb(px, py, pz), 0.04)
    let f = fingers[0](px, py, pz)
    // A narrow blend keeps the furrows between fingers; the wider ones would melt them into one
    // lump.
    for (let i = 1; i < 4; i++) f = smoothMin(f, fingers[i](px, py, pz), 0.012)
    return smoothMin(d, f, 0.03)
  }
  // Starts above the wrist's lower end and is thicker, so no gap shows between them.
  const cuff = limb([cx + 0.17, hand - 0.32, 0.38], [cx + 0.26, hand - 1.1, 0.05], 0.15, 0.2)
  const lower: Material = gloss('#1a0f0a', 0.2)
  return [
    { field: shaft, material: wood, around: [x, -1, 0.56, 2.4] },
    {
      field: limb(at(high - 0.12), at(high - 0.03), 0.033),
      material: gloss('#f6efdd'),
      around: [...at(high - 0.07), 0.12],
    },
    {
      field: limb(at(high + 0.015), at(high + 0.03), 0.031, 0.026),
      material: gloss('#2f7fa0', 0.5),
      around: [...at(high + 0.02), 0.08],
    },
    { field: limb(at(-2.5), at(-3.2), 0.063), material: lower, around: [...at(-2.85), 0.6] },
    { field: fist, material: skin, around: [cx + 0.1, hand - 0.15, 0.5, 0.6] },
    { field: cuff, material: sleeve, around: [cx + 0.2, hand - 0.7, 0.2, 0.65] },
  ]
}
