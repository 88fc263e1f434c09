import { scatter, type Vec3 } from '../render/sdf.ts'
import { comb, type Lock, onSkull } from './hair.ts'

const { cos, PI, sin } = Math
const RAD = PI / 180

/** A place below the skull's widest line, `round` degrees from the face at the height y, `r` from the head's middle. */
const below = (round: number, y: number, r: number): Vec3 => [
  r * sin(round * RAD),
  y,
  -0.08 + r * cos(round * RAD),
]

interface Fall {
  /** Where the hair ends. */
  low: number
  /** Where it begins to fall beside the face, in degrees from the nose. */
  face?: number
  /** How far it stands off, and how far its tips turn in (or out, if negative). */
  full?: number
  curl?: number
  wave?: number
  /** Side of the parting in degrees. */
  part?: number
  thick?: number
  count?: number
  seed?: number
}

/** Hair that falls from a parting to both sides and the back. */
export function fall({
  low,
  face = 62,
  full = 0.1,
  curl = 0.15,
  wave = 0,
  part = -14,
  thick = 0.085,
  count = 12,
  seed = 1,
}: Fall): Lock[] {
  const side = (s: number) => {
    const guide = (a: number): Vec3[] => {
      const r = 0.8 + full
      const long = low + 0.06 * sin(a * 3)
      const points: Vec3[] = [
        onSkull(part + s * 5, 84 - a * 0.2, 0.03),
        onSkull(s * a * 0.86, 50, 0.05 + full * 0.6),
        onSkull(s * a, 14, 0.05 + full),
      ]
      const steps = Math.max(2, Math.round((0.2 - low) / 0.34))
      for (let i = 1; i < steps; i++) {
        const swing = (i % 2 ? 1 : -1) * wave * (0.5 + i / steps)
        points.push(below(s * (a + swing * 40), 0.2 + ((long - 0.2) * i) / steps, r + swing))
      }
      points.push(below(s * (a + 2), long, r * (1 - curl)))
      return points
    }
    const angles = [face, face + 24, face + 50, 140, 178]
    return comb(
      angles.map(guide),
      count,
      { thick, flat: 2.3, tip: 0.2, root: 0.5 },
      { wild: 0.05, seed: seed + s },
    )
  }
  return [...side(1), ...side(-1)]
}

interface Fringe {
  /** Degrees from the nose where it begins and ends. */
  from?: number
  to?: number
  /** Height of its tips on the skull, in degrees. */
  low?: number
  /** Degrees by which tips lie to the side of their roots. */
  sweep?: number
  lift?: number
  thick?: number
  count?: number
  seed?: number
}

/** Hair over the forehead. */
export function fringe({
  from = -52,
  to = 52,
  low = 24,
  sweep = 0,
  lift = 0.07,
  thick = 0.06,
  count = 9,
  seed = 5,
}: Fringe = {}): Lock[] {
  const guides = Array.from({ length: 5 }, (_, i) => {
    const a = from + ((to - from) * i) / 4
    const end = low - Math.abs(a + sweep) * 0.1
    return [
      onSkull(a * 0.55, 74, 0.03),
      onSkull(a * 0.9 + sweep * 0.3, 52, lift + 0.03),
      onSkull(a + sweep * 0.7, end + 12, lift),
      onSkull(a + sweep, end, lift * 0.45),
    ]
  })
  return comb(guides, count, { thick, flat: 2.2, tip: 0.08, root: 0.6 }, { wild: 0.035, seed })
}

interface Brushed {
  /** Where the hair grows from, and its way: degrees round and up at the tips. */
  sweep?: number
  back?: number
  /** Height over the forehead. */
  high?: number
  wild?: number
  thick?: number
  count?: number
  tip?: number
  seed?: number
}

/** Hair brushed up from the forehead and back, to one side if `sweep` says so. */
export function brushed({
  sweep = 0,
  back = 120,
  high = 0.22,
  wild = 0.06,
  thick = 0.085,
  count = 9,
  tip = 0.25,
  seed = 9,
}: Brushed = {}): Lock[] {
  const rows = [0, 1, 2].map(row => {
    const guides = [-62, -34, 0, 34, 62].map(a => {
      const near = 1 - Math.abs(a) / 130
      const up = 46 - Math.abs(a) * 0.22 + row * 16
      return [
        onSkull(a, up, 0.02),
        onSkull(a + sweep * 0.3, up + 14, high * near * (1 - row * 0.2) + 0.06),
        onSkull(a * 0.9 + sweep * 0.8, up + 36, high * near * 0.9 + 0.05),
        onSkull(a + sweep + (a < 0 ? -back : back) * (1 - near * 0.4), 78 - row * 22, 0.05),
      ]
    })
    return comb(guides, count, { thick, flat: 1.9, tip, root: 0.5 }, { wild, seed: seed + row })
  })
  return rows.flat()
}

/** Short, tousled locks from the crown to all sides. */
export function tousled({
  count = 30,
  long = 34,
  lift = 0.12,
  thick = 0.08,
  low = 34,
  seed = 2,
} = {}): Lock[] {
  return Array.from({ length: count }, (_, i) => {
    // Spread evenly over the upper skull.
    const up = Math.asin(sin(low * RAD) + (1 - sin(low * RAD)) * ((i + 0.5) / count)) / RAD
    const a = (i * 137.5) % 360
    const way = (scatter(seed, i) - 0.5) * 70
    const end = up - long * (0.7 + 0.6 * scatter(seed, i, 2))
    const wide = way * (1 - up / 130)
    return {
      points: [
        onSkull(a, up, 0.01),
        onSkull(a + wide * 0.5, (up + end) / 2 + 6, lift * (0.7 + 0.6 * scatter(seed, i, 3))),
        onSkull(a + wide, end, lift * 0.55 * scatter(seed, i, 4) + 0.03),
      ],
      thick: thick * (0.8 + 0.4 * scatter(seed, i, 5)),
      flat: 1.8,
      root: 0.6,
      tip: 0.06,
    }
  })
}

/** Hair drawn from all round the face to one place. */
export function gathered(
  to: Vec3,
  { count = 20, thick = 0.06, lift = 0.05, front = 0, part = 0, seed = 3 } = {},
): Lock[] {
  return Array.from({ length: count }, (_, i) => {
    const a = -180 + (360 * (i + 0.5)) / count
    const line =
      Math.abs(a) < 60
        ? 48 + front - (a / 60) ** 2 * 16
        : Math.abs(a) < 100
          ? 24 - (Math.abs(a) - 60) * 0.3
          : -22
    const root = onSkull(a, line, 0.015)
    const middle: Vec3 = [0, 1, 2].map(k => root[k] * 0.5 + to[k] * 0.5) as unknown as Vec3
    const l = Math.hypot(middle[0], middle[1] - 0.1, middle[2] + 0.06)
    const r = 0.86 + lift + 0.03 * scatter(seed, i)
    const over: Vec3 = [
      (middle[0] * r) / l + part * cos(a * RAD),
      0.1 + ((middle[1] - 0.1) * r) / l,
      -0.06 + ((middle[2] + 0.06) * r) / l,
    ]
    return {
      points: [root, over, to],
      thick: thick * (0.85 + 0.3 * scatter(seed, i, 1)),
      flat: 2.6,
      root: 0.5,
      tip: 0.5,
    }
  })
}

/** Hair wound into a knot. */
export function bun([x, y, z]: Vec3, size: number, turns = 8): Lock[] {
  return Array.from({ length: turns }, (_, i) => {
    const a = (i / turns) * 2 * PI
    const at = (r: number, up: number, on: number): Vec3 => [
      x + size * r * cos(a + on),
      y + size * up,
      z + size * r * sin(a + on),
    ]
    return {
      points: [at(0.65, -0.6, 0), at(0.95, 0, 0.7), at(0.62, 0.62, 1.4), at(0.06, 0.82, 2)],
      thick: size * 0.32,
      flat: 1.5,
      root: 0.8,
      tip: 0.4,
    }
  })
}

/** A bundle of hair along a curve: a tail. */
export function bundle(points: Vec3[], width: number, count = 7, wave = 0.05, seed = 4): Lock[] {
  return Array.from({ length: count }, (_, i) => {
    const a = (i / count) * 2 * PI
    return {
      points: points.map(([x, y, z], k): Vec3 => {
        const r = width * Math.sin(((k + 0.6) / (points.length + 0.2)) * PI) * 0.75
        const on = a + k * 0.5
        return [x + r * cos(on) + wave * (scatter(seed, i, k) - 0.5), y, z + r * sin(on)]
      }),
      thick: width * 0.5,
      flat: 1.5,
      root: 0.5,
      tip: 0.06,
    }
  })
}

/** A plait: beads of hair laid over one another along a curve. */
export function plait(from: Vec3, to: Vec3, width: number, knots = 7): Lock[] {
  const at = (t: number, off: number, out: number): Vec3 => [
    from[0] + (to[0] - from[0]) * t + off,
    from[1] + (to[1] - from[1]) * t,
    from[2] + (to[2] - from[2]) * t + 0.18 * sin(t * PI) + out,
  ]
  return Array.from({ length: knots * 2 }, (_, i) => {
    const s = i % 2 ? 1 : -1
    const t = i / (knots * 2)
    const step = 1 / knots
    const w = width * (1 - 0.35 * t)
    return {
      points: [
        at(t, s * w * 0.9, -0.02),
        at(t + step * 0.5, s * w * 0.55, w * 0.5),
        at(t + step * 1.1, -s * w * 0.35, w * 0.1),
      ],
      thick: w * 0.62,
      flat: 1.3,
      root: 0.7,
      tip: 0.4,
    }
  })
}
