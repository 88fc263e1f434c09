/*
 * Makes animal heads, and the ears and whiskers that go with them, as distance fields with
 * materials. The head melts ellipsoids into a skull with a snout. The mouth is worked out in one
 * function that both the shape and the colour use, so that the dark line lies in its groove.
 */
import { blend, type Material, type Paint, type Part, rgb } from '../render/material.ts'
import {
  ease,
  ellipsoid,
  ellipsoidAt,
  type Field,
  limb,
  noise,
  placed,
  smoothMax,
  smoothMin,
  type Vec3,
  without,
} from '../render/sdf.ts'
import { gloss } from './body.ts'
import { type Face, Head } from './head.ts'

const { abs, max, min, sin } = Math

/** The head shape of one species. */
interface Species {
  fur: string | Paint
  /** Half axes of the snout and how far it stands out of the face. */
  snout: Vec3
  long: number
  low?: number
  /**
   * The half width of the cheeks is 0.3 plus 0.4 times this: the default of 0.3 gives 0.42.
   */
  cheeks?: number
  nose?: { colour: string; size: number }
  /** Of feathers: no lips. */
  hasBeak?: boolean
}

/** Short hair that lies downwards. */
const coat: Field = (x, y, z) =>
  0.007 * noise(x * 42, y * 9, z * 36) + 0.004 * noise(x * 90 + 5, y * 18, z * 76)

export const fur = (colour: string | Paint): Material => ({
  colour: typeof colour === 'string' ? rgb(colour) : colour,
  rough: 0.85,
  shine: 0.02,
  fuzz: 0.9,
  relief: coat,
})

/** The head of an animal, with eyes and lids like a human's. */
export class AnimalHead extends Head {
  /**
   * The last place asked for and its distance, so that a repeated question is answered at once.
   * NaN equals nothing, so the first question is worked out.
   */
  readonly #seen = [Number.NaN, 0, 0, 0]

  constructor(
    face: Face,
    readonly kind: Species,
  ) {
    // kind and #seen are set only after this returns, so the parent's constructor must not call
    // bare.
    super(face)
  }

  override bare(x: number, y: number, z: number): number {
    const last = this.#seen
    if (last[0] === x && last[1] === y && last[2] === z) return last[3]
    const { snout, long, low = -0.3, cheeks = 0.3 } = this.kind
    const q = abs(x)
    let d = ellipsoid(x, y - 0.12, z + 0.05, 0.82, 0.78, 0.78)
    d = smoothMin(d, ellipsoid(q - 0.42, y + 0.3, z - 0.16, 0.3 + cheeks * 0.4, 0.36, 0.42), 0.24)
    // Carves the eye sockets: the maximum with a negated ellipsoid takes that ellipsoid away,
    // softened over 0.14.
    d = smoothMax(d, -ellipsoid(q - this.face.apart - 0.02, y - 0.04, z - 0.93, 0.23, 0.18, 0.24), 0.14)
    d = smoothMin(d, ellipsoid(q - this.face.apart, y + 0.2, z - 0.46, 0.24, 0.17, 0.24), 0.16)
    // Two cheeks of the snout with a furrow between them, and a chin below.
    const [a, b, c] = snout
    d = smoothMin(d, ellipsoid(x, y - low - 0.08, z - long + 0.1, a * 0.8, b * 0.9, c), 0.2)
    if (!this.kind.hasBeak) {
      d = smoothMin(d, ellipsoid(q - a * 0.42, y - low, z - long - 0.06, a * 0.55, b * 0.62, c * 0.72), 0.06)
      d = smoothMin(d, ellipsoid(x, y - low + b * 0.86, z - long + 0.08, a * 0.42, b * 0.34, c * 0.6), 0.06)
    }
    // Adding to the distance presses the mouth in. mouthAt knows only x and y, so z > 0.5 keeps
    // the line off the back of the head.
    if (z > 0.5 && !this.kind.hasBeak) d += 0.03 * ease(0.026, 0.004, mouthAt(x, y, low, a * 1.15))
    last[0] = x
    last[1] = y
    last[2] = z
    last[3] = d
    return d
  }

  protected override surface(): Material {
    const { fur: colour, snout, low = -0.3, hasBeak } = this.kind
    if (hasBeak) return fur(colour)
    const plain = fur(colour).colour
    return fur((x, y, z) => {
      const c = typeof plain === 'function' ? plain(x, y, z) : plain
      return z > 0.5
        ? blend(c, [0.05, 0.02, 0.012], ease(0.02, 0.006, mouthAt(x, y, low, snout[0] * 1.15)))
        : c
    })
  }

  override parts(): Part[] {
    const { nose, snout, long, low = -0.3 } = this.kind
    const parts = super.parts()
    if (!nose) return parts
    // High at the front of the snout: with low -0.3, long 0.8 and half axes of 0.3 in y and 0.4 in
    // z, this is y = -0.11 and z = 1.09.
    const at: Vec3 = [0, low + snout[1] * 0.62, long + snout[2] * 0.72]
    const tip = ellipsoidAt(at, [0.13 * nose.size, 0.085 * nose.size, 0.08 * nose.size])
    const under = ellipsoidAt(
      [0, at[1] - 0.05 * nose.size, at[2]],
      [0.07 * nose.size, 0.08 * nose.size, 0.06 * nose.size],
    )
    const shape: Field = (x, y, z) => smoothMin(tip(x, y, z), under(x, y, z), 0.05)
    return [...parts, { field: shape, material: gloss(nose.colour, 0.25), around: [...at, 0.25 * nose.size] }]
  }
}

interface Ear {
  base: Vec3
  tip: Vec3
  wide: number
  end: number
  /** How flat it is. */
  flat?: number
}

/** A pair of ears: an outer shell and its lining. */
export function ears({ base, tip, wide, end, flat = 2.2 }: Ear, outer: Material, lining: Material): Part[] {
  const middle: Vec3 = [(base[0] + tip[0]) / 2, (base[1] + tip[1]) / 2, (base[2] + tip[2]) / 2]
  const half: Vec3 = [(tip[0] - base[0]) / 2, (tip[1] - base[1]) / 2, 0]
  const shape = (share: number, out: number): Field => {
    const rod = limb(
      [-half[0] * share, -half[1] * share, 0],
      [half[0] * share, half[1] * share, 0],
      wide * share,
      end * share,
    )
    // Stretching z before the rod is asked makes the ear thinner by the factor flat; the division
    // brings the distance back to scale.
    return (x, y, z) => (rod(x, y, (z - out) * flat) / flat) * 1.15
  }
  // A smaller copy, moved to the front, hollows the ear out.
  const shell = without(0.03, shape(1, 0), shape(0.8, wide / flat))
  const inside = shape(0.82, wide / flat - 0.06)
  // Bounds the lining, which stays 0.015 within this slightly smaller ear and so does not stick
  // out of the shell.
  const hold = shape(0.97, 0)
  const turn: Vec3 = [-0.1, 0.3, 0]
  const reach = Math.hypot(...half) + wide + 0.1
  // Only places with x of 0 or more reach the field, so base and tip must lie on that side.
  const pair = (field: Field): Field => {
    const one = placed(field, middle, turn)
    return (x, y, z) => one(abs(x), y, z)
  }
  return [
    { field: pair(shell), material: outer, around: [...middle, reach], isMirrored: true },
    {
      field: pair((x, y, z) => max(inside(x, y, z), hold(x, y, z) + 0.015)),
      material: lining,
      around: [...middle, reach],
      isMirrored: true,
    },
  ]
}

/** Whiskers at both sides of the snout. */
export function whiskers(long: number, low: number): Part[] {
  // The tips fan out: they end at low + 0.12, low - 0.01 and low - 0.14.
  const hairs = [0, 1, 2].map(i =>
    limb([0.2, low - 0.03 * i, long + 0.1], [0.86, low + 0.12 - 0.13 * i, long - 0.1], 0.009, 0.003),
  )
  const field: Field = (x, y, z) => min(...hairs.map(hair => hair(abs(x), y, z)))
  return [{ field, material: gloss('#f6efdd', 0.5), around: [0.5, low, long, 0.5], isMirrored: true }]
}

/** How near a place is to the mouth below the nose: two arcs and a short line between them. */
function mouthAt(x: number, y: number, low: number, wide: number): number {
  const q = abs(x)
  // The line starts at low - 0.075 in the middle, dips to low - 0.13 halfway out and ends higher,
  // at about low - 0.027, which makes a smile.
  const curve = low - 0.075 - 0.055 * sin(min(1, q / wide) * 3.14) + 0.16 * max(0, q / wide - 0.7)
  const arcs = max(abs(y - curve) * 0.9, q - wide)
  return min(arcs, max(q, low - 0.08 - y, y - low - 0.06))
}

/** What all animals' faces share. */
export const animal: Partial<Face> = {
  eye: 0.2,
  apart: 0.34,
  deep: 0.03,
  lid: 0.74,
  under: 0.72,
  lash: 0.2,
  brow: [0, 0, 0, 0],
  neck: 0.4,
}
