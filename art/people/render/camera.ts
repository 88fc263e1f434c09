import type { DistanceGrid } from './distanceGrid.ts'
import type { Figure } from './figure.ts'
import { shine, shown } from './light.ts'
import type { Vec3 } from './sdf.ts'

/** The framing of a portrait: its centre and half its height. */
interface View {
  x: number
  y: number
  half: number
}
/** Down to the waist, with room for a hat. */
export function waist(figure: Figure): View {
  const half = Math.max(1.9, (top(figure) + 0.06 - LOWEST) / 2)
  return { x: 0, y: LOWEST + half, half }
}
/** The head alone. */
export function portrait(figure: Figure): View {
  const high = Math.min(1.45, top(figure) + 0.05)
  const half = (high + 1.08) / 2
  return { x: 0, y: high - half, half }
}

/** Head, shoulders, and a hand beside them. */
export function bust(figure: Figure): View {
  const half = (top(figure) + 0.06 + 1.66) / 2
  return { x: 0.06, y: half - 1.66, half }
}

/** Where pictures to the waist end. */
const LOWEST = -2.46

/** Height at which the highest place near the middle is seen: a cue may stand out of the picture. */
function top(figure: Figure): number {
  let y = 2.1
  while (y > 0.5) {
    let near = 1e3
    for (let x = -0.7; x <= 0.7; x += 0.07)
      for (let z = -0.8; z <= 1.2; z += 0.08) {
        // What is closer to the camera is seen higher.
        const k = 1 - z / EYE
        near = Math.min(near, figure.distance(x * k, (y + 0.3) * k - 0.3, z))
      }
    if (near < 0.03) break
    y -= Math.max(0.01, near * 0.8)
  }
  return y
}

const EYE = 9
/** Sample offsets for anti-aliasing a pixel on an edge. */
const FINE = [
  -0.375, -0.125, -0.125, 0.375, 0.125, -0.375, 0.375, 0.125, -0.25, -0.42, 0.42, -0.25, 0.25, 0.42,
]

/** Ray-marches one picture of a figure, a few rows at a time. */
export class Camera {
  /** Display colour and part index of the last ray. */
  readonly #seen = new Float64Array(3)
  #piece = 0
  readonly #pieces = new Map<object, number>()

  constructor(
    readonly figure: Figure,
    readonly room: DistanceGrid,
    readonly view: View,
    readonly size: number,
  ) {}

  /** Red, green, blue, alpha from 0 to 1, of the rows `from` to `to`. */
  rows(from: number, to: number): Float32Array {
    const { size } = this
    const first = Math.max(0, from - 1)
    const high = Math.min(size, to + 1) - first
    const out = new Float32Array(size * high * 4)
    const depth = new Float32Array(size * high)
    const piece = new Uint16Array(size * high)
    for (let i = 0, y = 0; y < high; y++)
      for (let x = 0; x < size; x++, i++) {
        depth[i] = this.#look(x + 0.5, first + y + 0.5)
        if (!depth[i]) continue
        piece[i] = this.#piece
        out.set(this.#seen, i * 4)
        out[i * 4 + 3] = 1
      }
    const jump = ((2 * this.view.half) / size) * 5
    const differ = (i: number, j: number) =>
      piece[i] !== piece[j] ||
      Math.abs(depth[i] - depth[j]) > jump ||
      Math.abs(out[i * 4] - out[j * 4]) + Math.abs(out[i * 4 + 1] - out[j * 4 + 1]) > 0.28
    const edges: number[] = []
    for (let i = 0; i < piece.length; i++) {
      const x = i % size
      if (
        (x > 0 && differ(i, i - 1)) ||
        (x < size - 1 && differ(i, i + 1)) ||
        (i >= size && differ(i, i - size)) ||
        (i + size < piece.length && differ(i, i + size))
      )
        edges.push(i)
    }
    for (const i of edges) this.#smooth(out, i, first)
    const start = (from - first) * size * 4
    return out.slice(start, start + (to - from) * size * 4)
  }

  #smooth(out: Float32Array, i: number, first: number) {
    const at = i * 4
    let n = out[at + 3]
    for (let k = 0; k < FINE.length; k += 2) {
      const x = (i % this.size) + 0.5 + FINE[k]
      if (!this.#look(x, first + Math.floor(i / this.size) + 0.5 + FINE[k + 1])) continue
      for (let c = 0; c < 3; c++) out[at + c] += this.#seen[c]
      n++
    }
    for (let c = 0; c < 3; c++) out[at + c] /= n || 1
    out[at + 3] = n / (FINE.length / 2 + 1)
  }

  /** Casts a ray through a point of the picture: the distance to the surface, 0 for a miss. */
  #look(px: number, py: number): number {
    const { view, size, figure, room } = this
    const x = ((px / size) * 2 - 1) * view.half
    const y = -0.25 - ((py / size) * 2 - 1) * view.half
    const l = Math.sqrt(x * x + y * y + EYE * EYE)
    const ray: Vec3 = [x / l, y / l, -EYE / l]
    const pixel = (2 * view.half) / size
    const t = this.#reach(ray, pixel)
    if (!t) return 0
    const p: Vec3 = [view.x + ray[0] * t, view.y + 0.25 + ray[1] * t, EYE + ray[2] * t]
    const near = figure.nearest(...p)
    let piece = this.#pieces.get(near.part)
    if (!piece) {
      piece = this.#pieces.size + 1
      this.#pieces.set(near.part, piece)
    }
    this.#piece = piece
    const light = shine(figure, room, near, p, ray, pixel)
    for (let c = 0; c < 3; c++) this.#seen[c] = shown(light[c])
    return t
  }

  #reach(ray: Vec3, pixel: number): number {
    const { figure, room, view } = this
    let t = EYE - 1.7
    for (let i = 0; i < 160 && t < EYE + 1.8; i++) {
      const x = view.x + ray[0] * t
      const y = view.y + 0.25 + ray[1] * t
      const z = EYE + ray[2] * t
      const about = room.distance(x, y, z)
      if (about > 0.13) {
        t += about - 0.08
        continue
      }
      const d = figure.distance(x, y, z)
      if (d < pixel * 0.12) return t
      t += d * 0.8
    }
    return 0
  }
}
