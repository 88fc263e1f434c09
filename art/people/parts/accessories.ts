/*
 * Builds things worn on the head as lists of parts: a field, a material, and a centre with a reach
 * that has to enclose the shape. The fields are distances, negative inside: min joins shapes, max
 * cuts them, and the absolute value of x makes one side serve for both. Factors below 1 shrink
 * results that would overstate the distance, as bent and stretched shapes do.
 */
import type { Material, Part } from '../render/material.ts'
import { disc, type Field, limb, placed, ring, type Vec3 } from '../render/sdf.ts'
import { brass, shade } from './body.ts'
import type { Head } from './head.ts'

const { abs, atan2, max, min, sin, sqrt } = Math

/** Glasses. `square` 0 gives round ones. */
export function glasses(
  head: Head,
  material: Material,
  { size = 0.25, square = 0, thick = 0.022, tilt = 0.06 } = {},
): Part[] {
  const { apart } = head.face
  const z = 0.98
  // The rim is a tube around a ring. u and v are measured from the middle of the nearer lens, and
  // out from a surface that bows back at the sides: at |x| = 0.8 by 0.28 * 0.36, about 0.1. The
  // fourth powers turn the circle into a rounded square.
  const rim: Field = (x, y, w) => {
    const u = abs(abs(x) - apart - 0.01)
    const v = abs(y - 0.0)
    const r = square ? (u ** 4 + (v * 1.22) ** 4) ** 0.25 : sqrt(u * u + v * v)
    const out = w - z + 0.28 * (abs(x) - 0.2) ** 2 + tilt * y
    return (sqrt((r - size) ** 2 + out * out) - thick) * 0.85
  }
  const bridge = limb([-0.07, 0.07, z + 0.005], [0.07, 0.07, z + 0.005], thick)
  const temple = limb([apart + size, 0.08, z - 0.07], [0.8, 0.06, 0], thick)
  // Only the temple needs abs(x) here: the rim folds x itself, and the bridge spans both sides.
  const frame: Field = (x, y, w) => min(rim(x, y, w), bridge(x, y, w), temple(abs(x), y, w))
  return [{ field: frame, material, around: [0, 0, 0.5, 1.1] }]
}

export function monocle(head: Head): Part[] {
  const { apart } = head.face
  const x = apart + 0.02
  const glass = placed(ring([0, 0, 0], 0.265, 0.024), [x, 0.0, 0.93], [0, 0.22, 0])
  const chain = limb([x + 0.22, -0.14, 0.86], [x + 0.26, -1.1, 0.55], 0.011)
  return [
    { field: glass, material: brass, around: [x, 0, 0.93, 0.33] },
    { field: chain, material: brass, around: [x + 0.24, -0.6, 0.7, 0.56] },
  ]
}

/** Headphones over the hair. */
export function headphones(material: Material, trim: Material, size = 1.02): Part[] {
  const hoop: Field = (x, y, z) => {
    const r = sqrt(x * x + (y - 0.06) ** 2 * 0.88)
    // The second term cuts the ring off below y = -0.02, which leaves the bow over the head.
    return max(
      sqrt(max(0, abs(r - size) - 0.025) ** 2 + max(0, abs(z + 0.06) - 0.08) ** 2) - 0.025,
      -0.02 - y,
    )
  }
  const cup = (depth: number, radius: number, out: number): Field => {
    const shape = disc([0, 0, 0], radius, depth, 0.05)
    // x goes in as the disc's third coordinate, so that it faces sideways at both ears.
    return (x, y, z) => shape(z + 0.04, y + 0.04, abs(x) - out)
  }
  return [
    { field: hoop, material, around: [0, 0.3, -0.06, 1.15] },
    { field: cup(0.1, 0.28, 0.93), material, around: [0.93, -0.04, -0.04, 0.34], isMirrored: true },
    { field: cup(0.035, 0.19, 1.035), material: trim, around: [1.03, -0.04, -0.04, 0.25], isMirrored: true },
  ]
}

/** A baseball cap in wedges of two colours. */
export function ballCap(a: string, b: string): Part[] {
  const one = shade(a, 1)
  const two = shade(b, 1)
  const material: Material = {
    // 0.9549 is 3 / pi, so the angle becomes -3 to 3 and rounds to six wedges of 60 degrees. The
    // front is 0 and takes the first colour; -3 and 3 are halves of one wedge behind, and abs
    // gives them the same colour.
    colour: (x, _y, z) => (abs(Math.round(atan2(x, z + 0.06) * 0.9549)) % 2 ? two : one),
    rough: 0.75,
    shine: 0.03,
    fuzz: 0.35,
    // Seams between the wedges.
    relief: (x, _y, z) => {
      // The added half moves the whole numbers to the borders between wedges. A seam fades out
      // 0.05 from there, which is 3 degrees.
      const t = atan2(x, z + 0.06) * 0.9549 + 0.5
      return -0.008 * max(0, 1 - 20 * abs(t - Math.round(t)))
    },
  }
  const dome: Field = (x, y, z) => {
    const k = sqrt((x / 0.87) ** 2 + ((y - 0.12) / 0.97) ** 2 + ((z + 0.06) / 0.95) ** 2)
    return max((k - 1) * 0.87, 0.4 + 0.1 * z - y) * 0.95
  }
  const peak: Field = (x, y, z) => {
    const v = (z - 0.8) * 0.98 + (y - 0.5) * 0.1
    const r = sqrt(x * x * 1.15 + max(0, v) ** 2) - 0.72
    // A thin sheet that sinks towards the front and droops at the sides, by 0.09 at x = 0.6.
    const flat = abs(y - 0.52 + 0.22 * (z - 0.8) + 0.26 * x * x) - 0.028
    return max(r, flat, -v - 0.25) * 0.8
  }
  return [
    { field: dome, material, around: [0, 0.5, -0.06, 1.1] },
    { field: peak, material: { ...material, colour: one, relief: undefined }, around: [0, 0.45, 0.9, 0.95] },
    {
      field: limb([0, 1.09, -0.06], [0, 1.1, -0.06], 0.05),
      material: { ...material, colour: one },
      around: [0, 1.1, -0.06, 0.1],
    },
  ]
}

/** A stiff cap with a broad top, a band and a peak: a uniform's. */
export function peakedCap(top: Material, band: Material, peak: Material): Part[] {
  // The pieces are modelled level around the origin and tilted together here, so that they stay
  // joined.
  const turned = (field: Field): Field => placed(field, [0, 0.52, -0.04], [-0.16, 0, 0])
  const plate: Field = (x, y, z) => {
    const r = sqrt((x / 1.02) ** 2 + (z / 1.04) ** 2)
    const rise = 0.34 + 0.2 * max(0, z) - 0.05 * r * r
    // Widens from 0.84 at y = 0.08 to 1.08 at y = 0.3. The clamp at 0 matters: a negative base
    // under this power would give NaN.
    const wide = 0.84 + 0.24 * min(1, max(0, (y - 0.08) / 0.22)) ** 0.8
    return max((r - wide) * 0.8, y - rise, 0.06 - y) * 0.8 - 0.03
  }
  const ringed: Field = (x, y, z) => max((sqrt((x / 1) ** 2 + (z / 1.04) ** 2) - 0.885) * 0.95, abs(y) - 0.1)
  const shield: Field = (x, y, z) => {
    const r = sqrt(x * x * 1.3 + max(0, z - 0.62) ** 2) - 0.56
    return max(r, abs(y + 0.08 + 0.55 * (z - 0.85) + 0.2 * x * x) - 0.022, 0.45 - z) * 0.75
  }
  return [
    { field: turned(plate), material: top, around: [0, 0.75, 0, 1.25] },
    { field: turned(ringed), material: band, around: [0, 0.52, 0, 1] },
    { field: turned(shield), material: peak, around: [0, 0.4, 0.9, 0.8] },
    {
      field: turned(placed(disc([0, 0, 0], 0.1, 0.03, 0.02), [0, 0.16, 1.04], [-0.25, 0, 0])),
      material: brass,
      around: [0, 0.8, 1, 0.3],
    },
    {
      field: turned(
        (x, y, z) => max(abs(sqrt(x * x + z * z * 0.93) - 0.9) - 0.02, abs(y + 0.075) - 0.018, -z) * 0.9,
      ),
      material: brass,
      around: [0, 0.45, 0.4, 1],
    },
  ]
}

export function topHat(material: Material, ribbon: Material): Part[] {
  const at: Vec3 = [0.03, 0.72, -0.1]
  const tilt: Vec3 = [-0.1, 0, -0.1]
  const tube: Field = (x, y, z) => {
    const r = sqrt(x * x + z * z)
    return max(r - 0.66 - 0.05 * (y - 0.3) ** 2 * 2, abs(y - 0.28) - 0.34) * 0.9 - 0.015
  }
  const brim: Field = (x, y, z) => {
    const r = sqrt(x * x + z * z * 0.9)
    return max(r - 0.98, abs(y + 0.06 - 0.2 * x * x) - 0.014) * 0.8 - 0.018
  }
  const band: Field = (x, y, z) => max(sqrt(x * x + z * z) - 0.7, abs(y - 0.05) - 0.085)
  return [
    { field: placed(tube, at, tilt), material, around: [0, 1, -0.1, 1] },
    { field: placed(brim, at, tilt), material, around: [0, 0.7, -0.1, 1.2] },
    { field: placed(band, at, tilt), material: ribbon, around: [0, 0.8, -0.1, 0.9] },
  ]
}

/** A ribbon tied to a bow, seen from the front. */
export function ribbon(material: Material, at: Vec3, size: number, turn: Vec3 = [0, 0, 0]): Part[] {
  const loop: Field = (x, y, z) => {
    const q = abs(x)
    const t = min(1, max(0, q))
    const high = 0.06 + 0.36 * t ** 0.7
    // The sine closes the loop at the knot and at its far end. With t held to 1 and 3.14 just
    // short of pi it does not fall below zero, where the power would give NaN.
    const shell = abs(abs(z) - 0.13 * sin(t * 3.14) ** 0.8) - 0.025
    return max(abs(y - 0.16 * t) - high, shell, q - 1) * 0.6 - 0.012
  }
  const knot = limb([0, -0.06, 0.05], [0, 0.06, 0.05], 0.13)
  const ends: Field = (x, y, z) => {
    const q = abs(x)
    const t = min(1, max(0, -y))
    return (
      max(abs(q - 0.1 - 0.42 * t) - 0.1 - 0.07 * t, abs(z - 0.05 * sin(t * 6)) - 0.02, -y - 1, y) * 0.6 -
      0.012
    )
  }
  const all: Field = (x, y, z) => min(loop(x, y, z), knot(x, y, z), ends(x, y, z))
  // The tails reach furthest, about 1.2 before scaling, so 1.5 sizes enclose the bow.
  return [{ field: placed(all, at, turn, size), material, around: [...at, size * 1.5] }]
}

/** Hoops or drops at the ears. */
export function earrings(material: Material, size = 0.1, isHoop = true): Part[] {
  const x = 0.81
  // The hoop's middle is lowered by its size, so that hoops of different sizes hang from the same
  // height, -0.22.
  const shape = isHoop
    ? placed(ring([0, 0, 0], size, 0.018), [x, -0.22 - size, 0.03], [0, 0.5, 0])
    : limb([x, -0.25, 0.03], [x, -0.25 - size, 0.03], 0.02, 0.05)
  return [
    {
      field: (px, y, z) => shape(abs(px), y, z),
      material,
      around: [x, -0.25 - size, 0.03, size * 1.3 + 0.1],
      isMirrored: true,
    },
  ]
}
