/*
 * Builds solid shapes as three geometries with z up. The small helpers make or mirror a part, and
 * merge joins parts into one indexed geometry. cushion and rail instead sweep a cross-section:
 * they collect positions and triangle indices and pass them to solid, which computes the normals.
 */
import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Float32BufferAttribute,
  LatheGeometry,
  ShapeUtils,
  Vector2,
} from 'three'

export type Point = readonly [number, number]

export const V = (x: number, y: number) => new Vector2(x, y)

/** Points from angle a to b, in degrees, in n steps. */
export const arc = <T>(a: number, b: number, n: number, at: (angle: number) => T): T[] =>
  Array.from({ length: n + 1 }, (_, i) => at(((a + ((b - a) * i) / n) * Math.PI) / 180))

/** Merges geometries; only positions and normals are kept. */
export function merge(list: readonly BufferGeometry[]): BufferGeometry {
  // Every part needs normals. Its indices shift by the vertices before it: after a part of 24
  // vertices, index 0 becomes 24.
  let vertexCount = 0
  let indexCount = 0
  for (const g of list) {
    const { count } = g.attributes.position
    vertexCount += count
    indexCount += g.index?.count ?? count
  }
  const position = new Float32Array(vertexCount * 3)
  const normal = new Float32Array(vertexCount * 3)
  const index = vertexCount < 65_536 ? new Uint16Array(indexCount) : new Uint32Array(indexCount)
  let corner = 0
  let use = 0
  for (const g of list) {
    const { count } = g.attributes.position
    position.set(g.attributes.position.array, corner * 3)
    normal.set(g.attributes.normal.array, corner * 3)
    const own = g.index?.array
    const length = own?.length ?? count
    // A part without an index is read as 0, 1, 2 and so on.
    for (let i = 0; i < length; i++) index[use++] = corner + (own ? own[i] : i)
    corner += count
  }
  const joined = new BufferGeometry()
  joined.setAttribute('position', new BufferAttribute(position, 3))
  joined.setAttribute('normal', new BufferAttribute(normal, 3))
  return joined.setIndex(new BufferAttribute(index, 1))
}

/** Lathes and cylinders stand on y; the table's z points up. */
export const toZUp = <G extends BufferGeometry>(g: G): G => g.rotateX(Math.PI / 2)

/** A lathe geometry about z from its profile: radius, height. */
export const lathe = (outline: readonly Point[], sides: number): BufferGeometry =>
  toZUp(
    new LatheGeometry(
      outline.map(([r, z]) => V(r, z)),
      sides,
    ),
  )

/** Mirrored copy. The winding flips, so materials must be double-sided. */
export function flip(g: BufferGeometry, sx: number, sy: number): BufferGeometry {
  const copy = g.clone()
  for (const a of [copy.attributes.position!, copy.attributes.normal!]) {
    for (let i = 0; i < a.count; i++) a.setXY(i, a.getX(i) * sx, a.getY(i) * sy)
  }
  return copy
}

export const quarters = (g: BufferGeometry) => [g, flip(g, -1, 1), flip(g, 1, -1), flip(g, -1, -1)]

/**
 * x, y, z is the middle; w, d and h run along x, y and z.
 */
export const box = (x: number, y: number, z: number, w: number, d: number, h: number): BufferGeometry =>
  new BoxGeometry(w, d, h).translate(x, y, z)

function solid(positions: number[], index: number[]): BufferGeometry {
  const g = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(positions, 3))
  g.setIndex(index)
  g.computeVertexNormals()
  return g
}

/** Depth behind the nose and height of the cloth over the rubber. */
const CUSHION: readonly Point[] = [
  [0.34, 0],
  [0.16, 0.4],
  [0.03, 0.6],
  [0, 0.68],
  [0.03, 0.75],
  [0.1, 0.815],
  [0.22, 0.852],
  [0.42, 0.86],
]
/**
 * Must equal the depth of the profile's last point, so that this point lands exactly on the inner
 * path.
 */
const DEPTH = 0.42

/** Rubber under cloth: the profile swept along the front, flat behind. Corners are round outside, mitred inside. */
export function cushion(front: readonly Point[], round = 0.2): BufferGeometry {
  const path = front.map(([x, y]) => V(x, y))
  // Walking clockwise puts the cushion's back on the right-hand side: away turns a step towards +x
  // into -y. A straight front of two points has area 0 and keeps the caller's order.
  if (ShapeUtils.area(path) > 0) path.reverse()
  const away = (a: Vector2, b: Vector2) => V(b.y - a.y, a.x - b.x).normalize()
  const outer: Vector2[] = []
  const inner: Vector2[] = []
  path.forEach((p, i) => {
    const before = path[i - 1]
    const after = path[i + 1]
    if (!before || !after) {
      outer.push(p)
      const n = before ? away(before, p) : away(p, after!)
      inner.push(p.clone().addScaledVector(n, DEPTH))
      return
    }
    const n = away(before, p).add(away(p, after))
    // Scaled so that the mitre lies DEPTH behind both edges: at a right angle n has squared length
    // 2, and p moves 0.42 along each normal.
    const mitre = p.clone().addScaledVector(n, (2 * DEPTH) / n.lengthSq())
    // The cap keeps the roundings at both ends of a short edge apart: at length 0.3, 0.2 / 0.3 is
    // cut to 0.45.
    const start = p.clone().lerp(before, Math.min(round / before.distanceTo(p), 0.45))
    const end = p.clone().lerp(after, Math.min(round / after.distanceTo(p), 0.45))
    // Six points of a quadratic curve pulled towards p; the mitre is repeated for each, so outer
    // and inner stay paired by index.
    for (let k = 0; k <= 5; k++) {
      const t = k / 5
      const q = start.clone().multiplyScalar((1 - t) ** 2)
      outer.push(q.addScaledVector(p, 2 * t * (1 - t)).addScaledVector(end, t * t))
      inner.push(mitre)
    }
  })

  const positions: number[] = []
  const index: number[] = []
  const steps = CUSHION.length
  outer.forEach((q, i) => {
    const back = inner[i]
    for (const [d, z] of CUSHION) {
      positions.push(q.x + ((back.x - q.x) * d) / DEPTH, q.y + ((back.y - q.y) * d) / DEPTH, z)
    }
  })
  for (let i = 0; i < outer.length - 1; i++) {
    for (let k = 0; k < steps - 1; k++) {
      const a = i * steps + k
      const b = a + steps
      index.push(a, a + 1, b, b, a + 1, b + 1)
    }
  }
  // Repeated mitres are dropped before triangulating. The top gets vertices of its own, so its
  // normals don't blend with the slope's and the edge stays sharp.
  const top = inner.filter((q, i) => q !== inner[i - 1])
  const base = positions.length / 3
  for (const q of top) positions.push(q.x, q.y, CUSHION[steps - 1][1])
  for (const t of ShapeUtils.triangulateShape(top, [])) index.push(...t.map(v => v + base))
  return solid(positions, index)
}

/** Wooden bar along x with rounded upper edges; `top` is its height over the cloth. */
export function rail(x0: number, x1: number, y0: number, y1: number, top: number): BufferGeometry {
  // The two roundings take 0.16 and 0.3 of the width, so w must be at least 0.46 or the outline
  // would fold back.
  const w = y1 - y0
  const outline: Point[] = [
    [0, 0.2],
    ...arc<Point>(0, 90, 4, a => [0.16 - 0.16 * Math.cos(a), top - 0.16 + 0.16 * Math.sin(a)]),
    ...arc<Point>(0, 90, 6, a => [w - 0.3 + 0.3 * Math.sin(a), top - 0.3 + 0.3 * Math.cos(a)]),
    [w, -0.55],
    [w - 0.12, -0.75],
    [w - 0.5, -0.8],
  ]
  const positions: number[] = []
  const index: number[] = []
  // Each point adds a vertex at x0 and one at x1; point 1 adds the triangles 0, 1, 3 and 0, 3, 2.
  // The ends stay open.
  outline.forEach(([y, z], i) => {
    positions.push(x0, y0 + y, z, x1, y0 + y, z)
    if (i) index.push(2 * i - 2, 2 * i - 1, 2 * i + 1, 2 * i - 2, 2 * i + 1, 2 * i)
  })
  return solid(positions, index)
}
