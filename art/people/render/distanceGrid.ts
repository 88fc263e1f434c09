import type { Figure } from './figure.ts'
import { clamp, mix, type Vec3 } from './sdf.ts'

const STEP = 0.05
/** Steps between the first, wide grid; what lies far from every surface is filled in from it. */
const WIDE = 4
const LOW: Vec3 = [-1.8, -2.85, -1.6]
const [NX, NY, NZ] = [73, 93, 65]
const [WX, WY, WZ] = [NX, NY, NZ].map(n => (n - 1) / WIDE + 1)

/**
 * Distances on a coarse grid round the figure: quick to read and good enough for soft shadows, for ambient
 * occlusion and for the first steps of a ray.
 */
export class DistanceGrid {
  readonly #cells = new Float32Array(NX * NY * NZ)

  constructor(figure: Figure) {
    const at = (x: number, y: number, z: number) =>
      figure.distance(LOW[0] + x * STEP, LOW[1] + y * STEP, LOW[2] + z * STEP)
    const wide = new Float32Array(WX * WY * WZ)
    for (let z = 0, i = 0; z < WZ; z++)
      for (let y = 0; y < WY; y++) for (let x = 0; x < WX; x++) wide[i++] = at(x * WIDE, y * WIDE, z * WIDE)
    for (let z = 0, i = 0; z < NZ; z++)
      for (let y = 0; y < NY; y++)
        for (let x = 0; x < NX; x++) {
          const d = between(wide, x / WIDE, y / WIDE, z / WIDE)
          this.#cells[i++] = Math.abs(d) > 0.55 ? d : at(x, y, z)
        }
  }

  distance(x: number, y: number, z: number): number {
    const u = (x - LOW[0]) / STEP
    const v = (y - LOW[1]) / STEP
    const w = (z - LOW[2]) / STEP
    const cu = clamp(u, 0, NX - 1.001)
    const cv = clamp(v, 0, NY - 1.001)
    const cw = clamp(w, 0, NZ - 1.001)
    const i = cu | 0
    const j = cv | 0
    const k = cw | 0
    const a = cu - i
    const b = cv - j
    const c = cw - k
    const cells = this.#cells
    const at = (k * NY + j) * NX + i
    const up = at + NX
    const back = at + NX * NY
    const d0 =
      (cells[at] * (1 - a) + cells[at + 1] * a) * (1 - b) + (cells[up] * (1 - a) + cells[up + 1] * a) * b
    const d1 =
      (cells[back] * (1 - a) + cells[back + 1] * a) * (1 - b) +
      (cells[back + NX] * (1 - a) + cells[back + NX + 1] * a) * b
    const out = Math.abs(u - cu) + Math.abs(v - cv) + Math.abs(w - cw)
    return d0 * (1 - c) + d1 * c + out * STEP * 0.6
  }

  /** The coarse normal, without small details. */
  slope(x: number, y: number, z: number): Vec3 {
    const h = 0.07
    const a = this.distance(x + h, y, z) - this.distance(x - h, y, z)
    const b = this.distance(x, y + h, z) - this.distance(x, y - h, z)
    const c = this.distance(x, y, z + h) - this.distance(x, y, z - h)
    const l = Math.sqrt(a * a + b * b + c * c) || 1
    return [a / l, b / l, c / l]
  }

  /** Soft shadow of a round light with the half width `size` (tangent): 0 is fully shadowed. */
  lit(x: number, y: number, z: number, [dx, dy, dz]: Vec3, size: number): number {
    let seen = 1
    let t = 0.03
    for (let i = 0; i < 28 && t < 2.6; i++) {
      const d = this.distance(x + dx * t, y + dy * t, z + dz * t)
      seen = Math.min(seen, 0.5 + (0.5 * d) / (t * size))
      if (seen <= 0) return 0
      t += Math.max(0.03, Math.abs(d) * 0.7)
    }
    return seen * seen * (3 - 2 * seen)
  }

  /** Visibility of the sky in a wide cone around a direction. */
  open(x: number, y: number, z: number, dx: number, dy: number, dz: number): number {
    let seen = 1
    let t = 0.05
    for (let i = 0; i < 6; i++) {
      const d = this.distance(x + dx * t, y + dy * t, z + dz * t)
      seen = Math.min(seen, d / (t * 0.62))
      if (seen <= 0) return 0
      t *= 1.75
    }
    return clamp(seen)
  }
}

/** Interpolates the coarse grid. */
function between(wide: Float32Array, u: number, v: number, w: number): number {
  const i = Math.min(WX - 2, u | 0)
  const j = Math.min(WY - 2, v | 0)
  const k = Math.min(WZ - 2, w | 0)
  const at = (k * WY + j) * WX + i
  return mix(sheet(wide, at, u - i, v - j), sheet(wide, at + WX * WY, u - i, v - j), w - k)
}
const sheet = (wide: Float32Array, at: number, u: number, v: number) =>
  mix(mix(wide[at], wide[at + 1], u), mix(wide[at + WX], wide[at + WX + 1], u), v)
