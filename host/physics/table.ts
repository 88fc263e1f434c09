import { BEAT, EXIT, type Field, OUT, STEPS, TOP_SPEED } from './field.ts'
import { clamp, depth, type Point, placeAt, type Solid, solids } from './shape.ts'
import type { TriggerDef } from './types.ts'

/** An upright face (len > 0) or an upright post (len 0; radius 0 for a corner). The normal points at the balls. */
export interface Face {
  body: number
  /** Where it begins, its direction and length. */
  x: number
  y: number
  tx: number
  ty: number
  len: number
  nx: number
  ny: number
  radius: number
  top: number
}

export interface Pocket {
  body: number
  x: number
  y: number
  radius: number
  top: number
}

/** Everything fixed, made anew when a fixed body comes, goes or moves; never changed, so that fields can share it. */
export interface Table {
  faces: Face[]
  pockets: Pocket[]
  /** Fixed prisms, for tests of places that lie inside them. */
  prisms: { body: number; outline: Point[] }[]
  /** Cells of one square unit from (x0, y0) on. Cell c's faces are `near[first[c]]` up to `near[first[c + 1]]`. */
  x0: number
  y0: number
  columns: number
  rows: number
  first: Int32Array
  near: Int32Array
  /** 1 where a pocket is in reach. */
  nearPocket: Uint8Array
  /** Nose lines of the cushions and height of the rail behind them. */
  left: number
  right: number
  low: number
  high: number
  rail: number
  /** Its height, and the body that stands for it, -1 without one. */
  floor: number
  floorBody: number
}

/** The table's centre, and how far from it walls can be met. */
export const CENTRE = 50
const EXTENT = 50
/** What lies deeper than this in another prism can't be touched. */
const COVERED = 1e-3
/** Bodies of this group are the cloth, which is the plane z 0. */
const GROUND = 1

export function tableOf(f: Field): Table {
  f.table ??= build(f)
  return f.table
}

export const cellAt = (t: Table, x: number, y: number) => {
  const c = Math.floor(x - t.x0)
  const r = Math.floor(y - t.y0)
  return c < 0 || r < 0 || c >= t.columns || r >= t.rows ? -1 : r * t.columns + c
}

function build(f: Field): Table {
  const walls: (Solid & { body: number })[] = []
  const pockets: Pocket[] = []
  let floor = -5
  let floorBody = -1
  for (let k = 0; k < f.fixedCount; k++) {
    const body = f.fixed[k]
    const def = f.def[body]!
    if (f.mode[body] === OUT || f.ownGroup[body] === GROUND) continue
    for (const solid of placed(f, body, def)) {
      if (f.kind[body] !== EXIT) walls.push({ body, ...solid })
      else if (solid.radius > 0) {
        const [x, y] = solid.outline[0]
        pockets.push({ body, x, y, radius: solid.radius, top: solid.top })
      } else {
        floor = solid.top
        floorBody = body
      }
    }
  }
  const faces = walls.flatMap(wall => facesOf(wall, walls))
  const prisms = walls.filter(w => w.radius === 0).map(({ body, outline }) => ({ body, outline }))
  return { faces, pockets, prisms, floor, floorBody, ...cells(f, faces, pockets), ...bed(f, faces) }
}

/** A body's solids where it stands now. */
function placed(f: Field, body: number, def: TriggerDef): Solid[] {
  const o = def.sim.offset ?? [0, 0, 0]
  const q = f.q.subarray(body * 4, body * 4 + 4)
  const place = placeAt([f.x[body], f.y[body], f.z[body]], q)
  return solids(def.sim.shape, (x, y, z) => place(x + o[0], y + o[1], z + o[2]))
}

function facesOf(wall: Solid & { body: number }, walls: Solid[]): Face[] {
  const { body, outline, radius, top } = wall
  const post = { body, tx: 0, ty: 0, len: 0, nx: 0, ny: 0, radius, top }
  if (radius > 0) return [{ ...post, x: outline[0][0], y: outline[0][1] }]
  const covered = (...points: Point[]) =>
    walls.some(other => {
      if (other === wall || other.radius > 0) return false
      const d = points.map(p => depth(other.outline, p[0], p[1]))
      return d.every(v => v > -COVERED) && d.some(v => v > COVERED)
    })
  const faces: Face[] = []
  outline.forEach((a, i) => {
    const b = outline[(i + 1) % outline.length]
    const [x, y] = a
    const dx = b[0] - x
    const dy = b[1] - y
    const len = Math.sqrt(dx * dx + dy * dy)
    if (!covered(a)) faces.push({ ...post, x, y })
    if (len === 0 || covered(a, [x + dx / 2, y + dy / 2], b)) return
    const tx = dx / len
    const ty = dy / len
    faces.push({ ...post, x, y, tx, ty, len, nx: ty, ny: -tx })
  })
  return faces
}

/** The cushions are the first fixed body with a cushion model. Without one the bed is as large as the cloth. */
function bed(f: Field, faces: Face[]) {
  const lines = { left: CENTRE - 20, right: CENTRE + 20, low: CENTRE - 10, high: CENTRE + 10, rail: 0 }
  const cushions = faces.find(e => f.cadFactor[e.body] > 0)?.body
  for (const e of faces) {
    if (e.body !== cushions) continue
    if (e.nx > 0.9999 && e.x < CENTRE && e.x > lines.left) lines.left = e.x
    if (e.nx < -0.9999 && e.x > CENTRE && e.x < lines.right) lines.right = e.x
    if (e.ny > 0.9999 && e.y < CENTRE && e.y > lines.low) lines.low = e.y
    if (e.ny < -0.9999 && e.y > CENTRE && e.y < lines.high) lines.high = e.y
    if (e.top > lines.rail) lines.rail = e.top
  }
  return lines
}

function cells(f: Field, faces: Face[], pockets: Pocket[]) {
  /** From a cell's middle: half its diagonal, a ball's radius and its farthest way in one step. */
  const reach = 0.71 + f.widest + TOP_SPEED / (BEAT * STEPS)
  const span = (values: number[]) => {
    const low = values.reduce((a, b) => clamp(b, CENTRE - EXTENT, a), CENTRE)
    const high = values.reduce((a, b) => clamp(b, a, CENTRE + EXTENT), CENTRE)
    const from = Math.floor(low - reach)
    return [from, Math.floor(high + reach) + 1 - from]
  }
  const xs = [
    ...faces.flatMap(e => [e.x - e.radius, e.x + e.radius, e.x + e.tx * e.len]),
    ...pockets.map(p => p.x),
  ]
  const ys = [
    ...faces.flatMap(e => [e.y - e.radius, e.y + e.radius, e.y + e.ty * e.len]),
    ...pockets.map(p => p.y),
  ]
  const [x0, columns] = span(xs)
  const [y0, rows] = span(ys)
  const first = new Int32Array(columns * rows + 1)
  const near: number[] = []
  const nearPocket = new Uint8Array(columns * rows)
  for (let cell = 0; cell < columns * rows; cell++) {
    const x = x0 + (cell % columns) + 0.5
    const y = y0 + Math.floor(cell / columns) + 0.5
    faces.forEach((e, i) => {
      const along = (x - e.x) * e.tx + (y - e.y) * e.ty
      const u = clamp(along, 0, e.len)
      if (within(x - e.x - e.tx * u, y - e.y - e.ty * u, reach + e.radius)) near.push(i)
    })
    first[cell + 1] = near.length
    if (pockets.some(p => within(x - p.x, y - p.y, reach + p.radius))) nearPocket[cell] = 1
  }
  return { x0, y0, columns, rows, first, near: Int32Array.from(near), nearPocket }
}

const within = (dx: number, dy: number, r: number) => dx * dx + dy * dy < r * r
