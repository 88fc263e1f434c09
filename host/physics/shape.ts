import { finite, finiteAll } from './check.ts'
import type { Rotation, Shape, V3 } from './types.ts'

/** A corner in the plane. */
export type Point = [x: number, y: number]

/** An upright prism over a convex outline, anticlockwise; or, with a radius, a post about its one point. */
export interface Solid {
  outline: Point[]
  radius: number
  /** Highest z. */
  top: number
}

type Place = (x: number, y: number, z: number) => [number, number, number]

/** Maps a body's own points to the table. */
export function placeAt(pos: V3, rot: Rotation): Place {
  const [qx, qy, qz, w] = [rot[0], rot[1], rot[2], rot[3]]
  return (x, y, z) => {
    const tx = 2 * (qy * z - qz * y)
    const ty = 2 * (qz * x - qx * z)
    const tz = 2 * (qx * y - qy * x)
    return [
      pos[0] + x + w * tx + qy * tz - qz * ty,
      pos[1] + y + w * ty + qz * tx - qx * tz,
      pos[2] + z + w * tz + qx * ty - qy * tx,
    ]
  }
}

/** The solids of a shape, placed by `place`. */
export function solids(shape: Shape, place: Place, into: Solid[] = []): Solid[] {
  if (shape.type === 'cmpd') {
    for (const part of shape.subShapes) {
      const t = part.tm
      solids(
        part.shape,
        (x, y, z) =>
          place(
            t[9] + x * t[0] + y * t[3] + z * t[6],
            t[10] + x * t[1] + y * t[4] + z * t[7],
            t[11] + x * t[2] + y * t[5] + z * t[8],
          ),
        into,
      )
    }
  } else if (shape.type === 'cydr') {
    const o = shape.offset ?? [0, 0, 0]
    const [x, y, z] = place(o[0], o[1], o[2] + shape.h / 2)
    into.push({ outline: [[x, y]], radius: shape.r, top: z })
  } else if (shape.type !== 'ball') {
    const points = corners(shape).map(p => place(p[0], p[1], p[2]))
    const top = points.reduce((high, p) => clamp(p[2], high, Number.MAX_VALUE), points[0][2])
    into.push({ outline: hull(points.map(p => [p[0], p[1]])), radius: 0, top })
  }
  return into
}

function corners(shape: Shape & { type: 'box' | 'hull' }): readonly V3[] {
  if (shape.type === 'hull') return shape.points
  const o = shape.offset ?? [0, 0, 0]
  const [a, b, c] = [shape.size[0] / 2, shape.size[1] / 2, shape.size[2] / 2]
  return [-a, a].flatMap(x => [-b, b].flatMap(y => [-c, c].map(z => [o[0] + x, o[1] + y, o[2] + z])))
}

const turnsLeft = (o: Point, a: Point, b: Point) =>
  (a[0] - o[0]) * (b[1] - o[1]) - (a[1] - o[1]) * (b[0] - o[0]) > 1e-9

/**
 * Keeps a number within limits, without `Math.min` and `Math.max`: for determinism all results use plain arithmetic.
 */
export function clamp(v: number, low: number, high: number): number {
  if (v < low) return low
  if (v > high) return high
  return v
}

/** Corners of the convex hull, anticlockwise. */
function hull(points: Point[]): Point[] {
  const sorted = points.slice().sort((a, b) => a[0] - b[0] || a[1] - b[1])
  const half = (list: Point[]) => {
    const h: Point[] = []
    for (const p of list) {
      while (h.length > 1 && !turnsLeft(h[h.length - 2], h[h.length - 1], p)) h.pop()
      h.push(p)
    }
    h.pop()
    return h
  }
  return half(sorted).concat(half(sorted.reverse()))
}

/** Distance by which a point lies inside a convex outline, negative outside. */
export function depth(outline: Point[], x: number, y: number): number {
  let least = Number.POSITIVE_INFINITY
  for (let i = 0; i < outline.length; i++) {
    const a = outline[i]
    const b = outline[(i + 1) % outline.length]
    const tx = b[0] - a[0]
    const ty = b[1] - a[1]
    const d = (tx * (y - a[1]) - ty * (x - a[0])) / Math.sqrt(tx * tx + ty * ty)
    if (d < least) least = d
  }
  return least
}

/** Throws when a shape is of no known kind or holds anything but finite numbers. */
export function checkShape(name: string, shape: Shape): void {
  const type: string = shape?.type
  if (shape?.type === 'cmpd') {
    shape.subShapes.forEach((part, i) => {
      finiteAll(`${name}.subShapes[${i}].tm`, part.tm, 12)
      checkShape(`${name}.subShapes[${i}].shape`, part.shape)
    })
  } else if (shape?.type === 'hull') {
    if (shape.points.length < 3) throw new Error(`${name} has only ${shape.points.length} points`)
    shape.points.forEach((p, i) => {
      finiteAll(`${name}.points[${i}]`, p, 3)
    })
  } else if (shape?.type === 'box') {
    finiteAll(`${name}.size`, shape.size, 3)
  } else if (shape?.type === 'cydr') {
    finite(`${name}.r`, shape.r)
    finite(`${name}.h`, shape.h)
  } else if (shape?.type === 'ball') {
    if (!(finite(`${name}.r`, shape.r) > 0)) throw new Error(`${name}.r is ${shape.r}, not a radius`)
  } else {
    throw new Error(`${name} is of the unknown type "${type}"`)
  }
  if (shape.type === 'box' || shape.type === 'cydr') {
    if (shape.offset) finiteAll(`${name}.offset`, shape.offset, 3)
  }
}
