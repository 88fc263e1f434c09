import { type Material, type Part, type Rgb, rgb } from '../render/material.ts'
import { Octree } from '../render/octree.ts'
import { abs, type Field, mix, scatter, smoothMin, type Vec3 } from '../render/sdf.ts'

/** A lock of hair: a flat rope along a curve, thin at its tip. */
export interface Lock {
  points: Vec3[]
  /** Half thickness where it is thickest. */
  thick: number
  /** How many times wider than thick. */
  flat?: number
  /** Thickness at root and tip, as shares. */
  root?: number
  tip?: number
}

const { cos, max, min, PI, sin, sqrt } = Math
const RAD = PI / 180
const PIECES = 18
/** Neighbouring locks run into one another over this length. */
const MELT = 0.03
/**
 * Numbers kept for each piece of a lock: start, way, length², thickness at both ends, and at both ends the way of the
 * strands and the way across them.
 */
const SIZE = 21

/** A place on the skull: `round` from the face to the right, `up` from the ears to the crown, in degrees. */
export const onSkull = (round: number, up: number, lift = 0.03): Vec3 => {
  const c = cos(up * RAD)
  return [
    (0.765 + lift) * sin(round * RAD) * c,
    0.13 + (0.87 + lift) * sin(up * RAD),
    -0.06 + (0.85 + lift) * cos(round * RAD) * c,
  ]
}

const cross = (a: Vec3, b: Vec3): Vec3 => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]
const unit = (a: Vec3): Vec3 => {
  const l = sqrt(a[0] * a[0] + a[1] * a[1] + a[2] * a[2]) || 1
  return [a[0] / l, a[1] / l, a[2] / l]
}

/** A point of the smooth curve through `points`, t from 0 to 1. */
function curve(points: Vec3[], t: number): Vec3 {
  const n = points.length - 1
  const i = min(n - 1, Math.floor(t * n))
  const u = t * n - i
  const p = [points[max(0, i - 1)], points[i], points[i + 1], points[min(n, i + 2)]]
  const at = (k: 0 | 1 | 2) => {
    const [a, b, c, d] = p.map(q => q[k])
    return (
      0.5 * (2 * b + (c - a) * u + (2 * a - 5 * b + 4 * c - d) * u * u + (3 * b - a - 3 * c + d) * u ** 3)
    )
  }
  return [at(0), at(1), at(2)]
}

/**
 * Combs locks between guiding curves that lie side by side. `wild` sets how much each goes its own way.
 */
export function comb(
  guides: Vec3[][],
  count: number,
  shape: Omit<Lock, 'points'>,
  { wild = 0.03, seed = 1 } = {},
): Lock[] {
  return Array.from({ length: count }, (_, i) => {
    const at = (count === 1 ? 0.5 : i / (count - 1)) * (guides.length - 1)
    const left = min(guides.length - 2, Math.floor(at))
    const points = guides[left].map((a, k): Vec3 => {
      const b = guides[left + 1][k]
      const loose = (wild * k) / (guides[left].length - 1)
      const stray = (j: number) => (scatter(seed, i * 9 + k, j) - 0.5) * 2 * loose
      return [0, 1, 2].map(j => mix(a[j], b[j], at - left) + stray(j)) as unknown as Vec3
    })
    return { ...shape, points, thick: shape.thick * (0.85 + 0.3 * scatter(seed, i, 77)) }
  })
}

/** The numbers of a lock's pieces. */
function spin({ points, thick, root = 0.7, tip = 0.1 }: Lock): number[] {
  const data: number[] = []
  const spots = Array.from({ length: PIECES + 1 }, (_, i) => curve(points, i / PIECES))
  const width = (t: number) =>
    thick * (t < 0.45 ? mix(root, 1, sin((t / 0.45) * 1.57)) : mix(tip, 1, cos(((t - 0.45) / 0.55) * 1.57)))
  const frame = spots.map((p, i) => {
    const [a, b] = [spots[max(0, i - 1)], spots[min(PIECES, i + 1)]]
    const along = unit([b[0] - a[0], b[1] - a[1], b[2] - a[2]])
    const side = unit(cross(along, unit([p[0], p[1] * 0.6, p[2] + 0.1])))
    return [...along, ...side]
  })
  for (let i = 0; i < PIECES; i++) {
    const [a, b] = [spots[i], spots[i + 1]]
    const way = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
    const square = way[0] ** 2 + way[1] ** 2 + way[2] ** 2
    data.push(...a, ...way, square, width(i / PIECES), width((i + 1) / PIECES), ...frame[i], ...frame[i + 1])
  }
  return data
}

/** All locks of a head, with an optional solid shape below them. */
export class Hair {
  /** All pieces of all locks, and how flat each lock is. */
  readonly #data: Float64Array
  readonly #flat: number[]
  readonly #cells: Octree
  readonly #found: Uint32Array
  /** How far along its piece the last place lay. */
  #along = 0

  constructor(
    locks: Lock[],
    readonly under?: Field,
    /** Depth of the furrows between strands. */
    readonly furrow = 0.05,
  ) {
    this.#data = Float64Array.from(locks.flatMap(spin))
    this.#flat = locks.map(lock => lock.flat ?? 2)
    this.#found = new Uint32Array(locks.length)
    this.#cells = new Octree(
      locks.flatMap((_, rope) =>
        Array.from(
          { length: PIECES },
          (_, i) => (x: number, y: number, z: number) => this.#rope((rope * PIECES + i) * SIZE, x, y, z),
        ),
      ),
      MELT,
    )
  }

  /** Distance from a lock, measured at its piece that starts at `at`. */
  #rope(at: number, x: number, y: number, z: number): number {
    const data = this.#data
    const rope = (at / (SIZE * PIECES)) | 0
    const px = x - data[at]
    const py = y - data[at + 1]
    const pz = z - data[at + 2]
    const t = max(0, min(1, (px * data[at + 3] + py * data[at + 4] + pz * data[at + 5]) / data[at + 6]))
    const dx = px - data[at + 3] * t
    const dy = py - data[at + 4] * t
    const dz = pz - data[at + 5] * t
    const r = mix(data[at + 7], data[at + 8], t)
    const side =
      dx * mix(data[at + 12], data[at + 18], t) +
      dy * mix(data[at + 13], data[at + 19], t) +
      dz * mix(data[at + 14], data[at + 20], t)
    const wide = r * this.#flat[rope]
    const u = max(0, dx * dx + dy * dy + dz * dz - side * side) / (r * r)
    const v = (side * side) / (wide * wide)
    const k = sqrt(u + v)
    const g = sqrt(u / (r * r) + v / (wide * wide))
    this.#along = t
    const d = g < 1e-6 ? -r : (k * (k - 1)) / g
    return d < 0.08 ? d + r * this.furrow * 4 * (1 - abs(cos((side / wide) * 5.2 + rope))) : d
  }

  /** Finds the nearest piece of each lock that matters at a place; they are then in `#found`. */
  #near(x: number, y: number, z: number): number {
    const list = this.#cells.at(x, y, z)
    const data = this.#data
    const found = this.#found
    let n = 0
    let rope = -1
    let best = 1e3
    for (let i = 0; i < list.length; i++) {
      const next = (list[i] / PIECES) | 0
      if (next !== rope) {
        rope = next
        best = 1e3
        n++
      }
      const j = list[i] * SIZE
      const px = x - data[j]
      const py = y - data[j + 1]
      const pz = z - data[j + 2]
      const t = max(0, min(1, (px * data[j + 3] + py * data[j + 4] + pz * data[j + 5]) / data[j + 6]))
      const dx = px - data[j + 3] * t
      const dy = py - data[j + 4] * t
      const dz = pz - data[j + 5] * t
      const d = dx * dx + dy * dy + dz * dz
      if (d < best) {
        best = d
        found[n - 1] = j
      }
    }
    return n
  }

  field: Field = (x, y, z) => {
    let d = this.under ? this.under(x, y, z) : 1e3
    const n = this.#near(x, y, z)
    for (let i = 0; i < n; i++) d = smoothMin(d, this.#rope(this.#found[i], x, y, z), MELT)
    return d
  }

  /** Which way the strands run at a place. */
  flow = (x: number, y: number, z: number): Vec3 => {
    let best = 1e3
    let way: Vec3 = unit([-x * y, x * x + z * z, -z * y])
    const n = this.#near(x, y, z)
    const data = this.#data
    for (let i = 0; i < n; i++) {
      const j = this.#found[i]
      const d = this.#rope(j, x, y, z)
      if (d >= best || d > MELT) continue
      best = d
      const t = this.#along
      way = unit([
        mix(data[j + 9], data[j + 15], t),
        mix(data[j + 10], data[j + 16], t),
        mix(data[j + 11], data[j + 17], t),
      ])
    }
    return way
  }

  part(colour: string, around: Part['around'] = [0, -0.1, -0.1, 1.9]): Part {
    return { field: this.field, material: hairMaterial(rgb(colour), this.flow), around }
  }
}

/** Fine strands that run down from the crown. */
const strands: Field = (x, y, z) => {
  const a = Math.atan2(x, z + 0.06)
  return 0.0022 * sin(a * 64 + 1.5 * sin(y * 7)) + 0.0016 * sin(a * 149 + 2 * sin(y * 5 + 1))
}

export function hairMaterial(colour: Rgb, flow?: Material['flow']): Material {
  return { colour, rough: 0.42, shine: 0.1, flow, fuzz: 0.15, relief: strands }
}

/** Hair cropped close to the skull. `line` gives the lowest height of the hair at a place round the head. */
export function crop(thick: number, line: (round: number) => number, soft = 0.05): Field {
  return (x, y, z) => {
    const a = 0.765 + thick
    const b = 0.87 + thick
    const c = 0.85 + thick
    const [u, v, w] = [x / a, (y - 0.13) / b, (z + 0.06) / c]
    const k = sqrt(u * u + v * v + w * w)
    const shell = (k - 1) * min(a, b, c)
    const edge = line(Math.atan2(abs(x), z + 0.06) / RAD) - y
    const h = max(soft - abs(shell - edge), 0) / soft
    return max(shell, edge) + h * h * soft * 0.25
  }
}

/** Height of a hairline with the given heights over the nose, at the temple, at the ear and at the nape. */
export const hairline =
  (front: number, temple: number, ear = 0.02, nape = -0.62) =>
  (round: number): number => {
    const knots: [number, number][] = [
      [0, front],
      [38, (front * 2 + temple) / 3],
      [58, temple],
      [80, ear],
      [100, ear - 0.1],
      [125, nape],
      [180, nape],
    ]
    for (let i = 1; i < knots.length; i++) {
      const [[a, p], [b, q]] = [knots[i - 1], knots[i]]
      if (round <= b) {
        const t = (round - a) / (b - a)
        return mix(p, q, t * t * (3 - 2 * t))
      }
    }
    return nape
  }
