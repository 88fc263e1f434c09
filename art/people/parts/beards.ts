import type { Part } from '../render/material.ts'
import type { Vec3 } from '../render/sdf.ts'
import { ease, type Field, sin, smoothMax } from '../render/sdf.ts'
import { comb, Hair, type Lock } from './hair.ts'
import type { Head } from './head.ts'

const { abs, max } = Math

/** A moustache: locks from under the nose outwards. `up` lifts its tips. */
export function moustache(
  head: Head,
  colour: string,
  { long = 0.34, up = 0, thick = 0.05, count = 3 } = {},
): Part {
  const y = -0.14 - 0.15 * head.face.noseLong + 0.0
  const top = (y + head.face.mouth) / 2 + 0.01
  const locks = [1, -1].flatMap(s =>
    Array.from({ length: count }, (_, i): Lock => {
      const k = i / Math.max(1, count - 1)
      const drop = 0.035 * (k - 0.5)
      const at = (t: number, lift: number): Vec3 => {
        const x = s * (0.015 + long * t)
        const v = top + lift - drop * 1.6
        return [x, v, surface(head, x, v) + 0.03]
      }
      return {
        points: [at(0, 0.03), at(0.35, 0.0), at(0.72, -0.035 + up * 0.3), at(1 - 0.16 * k, -0.05 + up)],
        thick: thick * (1 - 0.2 * k),
        flat: 1.3,
        root: 0.85,
        tip: 0.08,
      }
    }),
  )
  return { ...new Hair(locks, undefined, 0.06).part(colour, [0, top, 0.75, 0.8]) }
}

/** Depth of the face at a place of the picture. */
function surface(head: Head, x: number, y: number): number {
  let z = 1.4
  for (let i = 0; i < 40; i++) {
    const d = head.bare(x, y, z)
    if (d < 0.002) break
    z -= d * 0.9
  }
  return z
}

interface Beard {
  /** How far it stands off the chin, and its lowest point. */
  thick: number
  low?: number
  /** Height to which it climbs at the cheeks. */
  cheek?: number
  count?: number
  /** Half width of its tip. */
  tip?: number
}

/** A full beard round the mouth. */
export function beard(
  head: Head,
  colour: string,
  { thick, low = -0.9, cheek = -0.05, count = 13, tip = 0.05 }: Beard,
): Part {
  const { mouth, wide } = head.face
  const under: Field = (x, y, z) => {
    const q = abs(x)
    const shell = head.bare(x, y, z) - thick * ease(0.86, 0.5, q) - 0.012 * sin(q * 40 + y * 14)
    // Free: lips, cheeks, and everything behind the ears.
    const line = cheek - 0.42 + 0.62 * max(0, q - 0.16) ** 0.8
    const lips = wide * 0.92 - Math.hypot(x, (y - mouth + 0.03) * 2.3)
    const limits = max(y - line, lips, 0.02 - z, q - 0.74)
    return smoothMax(shell, limits * 0.8, 0.09)
  }
  if (low > -0.95) return { ...new Hair([], under).part(colour, [0, -0.4, 0.3, 1]) }
  const guides = [-1, -0.5, 0, 0.5, 1].map((s): Vec3[] => [
    [s * 0.42, -0.5 + 0.06 * abs(s), surface(head, s * 0.4, -0.52) - 0.02],
    [s * 0.36, -0.82, 0.62 - abs(s) * 0.16],
    [s * (0.2 + tip), (low - 0.9) / 2, 0.62 - abs(s) * 0.08],
    [s * tip, low + 0.12 * abs(s), 0.56],
  ])
  const locks = comb(guides, count, { thick: 0.1, flat: 1.6, root: 0.6, tip: 0.1 }, { wild: 0.05, seed: 8 })
  return { ...new Hair(locks, under).part(colour, [0, -0.7, 0.3, 1.3]) }
}

/** A thin beard that hangs from the chin alone. */
export function goatee(head: Head, colour: string, low: number): Part {
  const y = -0.67 - head.face.chin
  const z = surface(head, 0, y)
  const locks = [-1, -0.5, 0, 0.5, 1].map(
    (s): Lock => ({
      points: [
        [s * 0.1, y + 0.05 * (1 - s * s), z - 0.03],
        [s * 0.09, y - 0.18, z + 0.03],
        [s * 0.045, (y + low) / 2 - 0.06, z + 0.01],
        [s * 0.01 + 0.02, low + 0.1 * s * s, z - 0.05],
      ],
      thick: 0.055,
      flat: 1.3,
      root: 0.6,
      tip: 0.06,
    }),
  )
  return new Hair(locks).part(colour, [0, (y + low) / 2, z, 0.6])
}
