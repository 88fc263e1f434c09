import { BEAT, EXIT, type Field, OUT, STEPS, TOP_SPEED } from './field.ts'
import { clamp, depth, type Point, placeAt, type Solid, solids } from './shape.ts'
import type { TriggerDef } from './types.ts'

/** An upright face (len > 0) or an upright post (len 0; radius 0 for a corner). The normal points at the balls. */
export interface Face {
  body: number
  /** Where the face begins, its direction and length. */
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

interface Pocket {
  body: number
  x: number
  y: number
  radius: number
  top: number
}

/** Static collision geometry, rebuilt when a fixed body changes; immutable, so that fields can share it. */
export interface Table {
  faces: Face[]
  pockets: Pocket[]
  /** Fixed prisms, for tests of places that lie inside them. */
  prisms: { body: number; outline: Point[] }[]
  /** Spatial grid: for each cell of one square unit the faces and posts in reach. */
  near: number[][]
  /** 1 where a pocket is in reach. */
  nearPocket: Uint8Array
  /** Nose lines of the cushions and height of the rail behind them. */
  left: number
  right: number
  low: number
  high: number
  rail: number
  /** Height of the floor, and the body that stands for it, -1 without one. */
  floor: number
  floorBody: number
  /** Cache key: what the table was built from. */
  signature: number[]
}

/** The table's centre. */
export const CENTRE = 50
/** The grid covers this part of the plane. Balls never meet walls beyond it. */
const COLUMNS = 48
const ROWS = 28
const X0 = CENTRE - COLUMNS / 2
const Y0 = CENTRE - ROWS / 2
const HALF_DIAGONAL = 0.71
const FAR = Number.MAX_VALUE
/** What lies deeper than this in another prism cannot be touched. */
const COVERED = 1e-3
/** Bodies of this group are the cloth, which is the plane z 0. */
const GROUND = 1

export function tableOf(f: Field): Table {
  if (!f.table) {
    // Before each stroke the game takes all bodies out and puts them back where they were, so the last table often fits
    // again.
    const signature = signatureOf(f)
    if (
      f.built?.signature.length !== signature.length ||
      signature.some((n, i) => n !== f.built!.signature[i])
    )
      f.built = build(f, signature)
    f.table = f.built!
  }
  return f.table
}

/** What the table is built from: the largest ball, then each fixed body that is in the simulation, with its pose. */
function signatureOf(f: Field): number[] {
  const signature = [f.maxRadius]
  for (let k = 0; k < f.fixedCount; k++) {
    const body = f.fixed[k]
    if (f.mode[body] === OUT) continue
    signature.push(body, f.x[body], f.y[body], f.z[body], ...f.q.subarray(body * 4, body * 4 + 4))
  }
  return signature
}

/** Number of the cell at (x, y), -1 far from the table. */
export function cellAt(x: number, y: number): number {
  const column = Math.floor(x - X0)
  const row = Math.floor(y - Y0)
  return column < 0 || row < 0 || column >= COLUMNS || row >= ROWS ? -1 : row * COLUMNS + column
}

function build(f: Field, signature: number[]): Table {
  const walls: Wall[] = []
  const pockets: Pocket[] = []
  let floor = -5
  let floorBody = -1
  for (let k = 0; k < f.fixedCount; k++) {
    const body = f.fixed[k]
    const def = f.def[body]!
    if (f.mode[body] === OUT || f.ownGroup[body] === GROUND) continue
    for (const solid of placed(f, body, def)) {
      if (f.kind[body] !== EXIT)
        walls.push({ body, outline: solid.outline, radius: solid.radius, top: solid.top })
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
  return {
    faces,
    pockets,
    prisms,
    floor,
    floorBody,
    signature,
    ...cells(f, faces, pockets),
    ...bed(f, faces),
  }
}

/** A body's solids where it stands now. */
function placed(f: Field, body: number, def: TriggerDef): Solid[] {
  const o = def.sim.offset ?? [0, 0, 0]
  const q = f.q.subarray(body * 4, body * 4 + 4)
  const place = placeAt([f.x[body], f.y[body], f.z[body]], q)
  return solids(def.sim.shape, (x, y, z) => place(x + o[0], y + o[1], z + o[2]))
}

interface Wall extends Solid {
  body: number
}

/** Sides and corners of a wall that no other prism covers. */
function facesOf(wall: Wall, walls: Wall[]): Face[] {
  const { outline } = wall
  if (wall.radius > 0) return [corner(wall, outline[0])]
  const others = walls.filter(other => other !== wall && other.radius === 0)
  const faces: Face[] = []
  for (let i = 0; i < outline.length; i++) {
    const a = outline[i]
    const b = outline[(i + 1) % outline.length]
    const middle: Point = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]
    if (!isCovered([a], others)) faces.push(corner(wall, a))
    if (!isCovered([a, middle, b], others)) faces.push(side(wall, a, b))
  }
  return faces
}

const corner = (wall: Wall, at: Point): Face => side(wall, at, at)

function side(wall: Wall, a: Point, b: Point): Face {
  const dx = b[0] - a[0]
  const dy = b[1] - a[1]
  const len = Math.sqrt(dx * dx + dy * dy)
  const tx = len > 0 ? dx / len : 0
  const ty = len > 0 ? dy / len : 0
  const { body, radius, top } = wall
  return { body, x: a[0], y: a[1], tx, ty, len, nx: ty, ny: -tx, radius, top }
}

function isCovered(points: Point[], others: Wall[]): boolean {
  for (const { outline } of others) {
    let least = Number.POSITIVE_INFINITY
    let most = -least
    for (const p of points) {
      const d = depth(outline, p[0], p[1])
      if (d < least) least = d
      if (d > most) most = d
    }
    if (least > -COVERED && most > COVERED) return true
  }
  return false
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

/** For each cell, the faces and pockets that a ball in it could reach within one step at the highest speed. */
function cells(f: Field, faces: Face[], pockets: Pocket[]) {
  const reach = f.maxRadius + TOP_SPEED / (BEAT * STEPS)
  const near = Array.from({ length: COLUMNS * ROWS }, (): number[] => [])
  const nearPocket = new Uint8Array(COLUMNS * ROWS)
  faces.forEach((e, i) => {
    for (const cell of cellsAround(e.x, e.y, e.tx, e.ty, e.len, reach + e.radius)) near[cell].push(i)
  })
  for (const p of pockets) {
    for (const cell of cellsAround(p.x, p.y, 0, 0, 0, reach + p.radius)) nearPocket[cell] = 1
  }
  return { near, nearPocket }
}

/** Cells of which some point may lie within `reach` of a line from (x, y) on. */
function cellsAround(x: number, y: number, tx: number, ty: number, len: number, reach: number): number[] {
  const far = reach + HALF_DIAGONAL
  const [left, right] = span(x, x + tx * len, far, X0, COLUMNS)
  const [low, high] = span(y, y + ty * len, far, Y0, ROWS)
  const found: number[] = []
  for (let row = low; row < high; row++) {
    for (let column = left; column < right; column++) {
      const px = X0 + column + 0.5 - x
      const py = Y0 + row + 0.5 - y
      const u = clamp(px * tx + py * ty, 0, len)
      const dx = px - tx * u
      const dy = py - ty * u
      if (dx * dx + dy * dy < far * far) found.push(row * COLUMNS + column)
    }
  }
  return found
}

/** First and last cell, the last not included, from a to b and `far` beyond them. */
function span(a: number, b: number, far: number, origin: number, count: number): [number, number] {
  const from = Math.floor(clamp(a, -FAR, b) - far - origin)
  const to = Math.floor(clamp(a, b, FAR) + far - origin) + 1
  return [clamp(from, 0, count), clamp(to, 0, count)]
}
