import { type BufferGeometry, CapsuleGeometry, CircleGeometry, RingGeometry, TorusGeometry } from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { box, merge } from '../geometry.ts'
import { type Tinted, tinted } from '../props.ts'

/** What stands on the table in the puzzles. The origin is the middle of the cloth. */

const BRASS = '#e9b35c'
const FELT = '#14233a'
const DIMPLE = '#0a1220'
const MATTE = -0.01
const RUBY = '#ff3b2a'

/** A round brass bar between two points at one height. */
function bar(x0: number, y0: number, x1: number, y1: number, z: number, r = 0.09): Tinted {
  const shape = new CapsuleGeometry(r, Math.hypot(x1 - x0, y1 - y0), 3, 10)
  shape.rotateZ(Math.atan2(y1 - y0, x1 - x0) - Math.PI / 2)
  return [shape.translate((x0 + x1) / 2, (y0 + y1) / 2, z), BRASS, 0.6]
}
const ring = (x: number, y: number, z: number, r: number, thick: number): Tinted => [
  new TorusGeometry(r, thick, 8, 40).translate(x, y, z),
  BRASS,
  0.6,
]
const disc = (x: number, y: number, z: number, r: number, colour: string): Tinted => [
  new CircleGeometry(r, 28).translate(x, y, z),
  colour,
  MATTE,
]
const wood = (x: number, y: number, z: number, w: number, d: number, h: number) =>
  new RoundedBoxGeometry(w, d, h, 3, 0.16).translate(x, y, z)
const count = (n: number) => Array.from({ length: n }, (_, i) => i)

/** The pieces of walnut, and all the others. */
export interface Fittings {
  wood: BufferGeometry
  rest: BufferGeometry
}

/** A lid over the waiting rows, rails that close the pockets, the lose line, the launcher and its feed. */
export function shooterFittings(): Fittings {
  const [launcher, waiting, loseLine, lid] = [8, -5, 6, -17.2]
  const scale = count(9).map((i): Tinted => {
    const mark = new RingGeometry(1.32, i === 4 ? 1.75 : 1.55, 1, 1, Math.PI + (i - 4) * 0.3 - 0.03, 0.06)
    return [mark.translate(launcher, 0, 0.02), BRASS]
  })
  const rest = tinted([
    ...[-8.2, 8.2].map(y => bar(lid + 1, y, loseLine, y, 0.85, 0.13)),
    bar(lid + 1, -8.2, lid + 1, 8.2, 1.15, 0.13),
    ...count(9).map(i => ring(lid, (i - 4) * 1.6, 1.3, 0.22, 0.05)),
    ...count(17).map((i): Tinted => [box(loseLine, (i - 8) * 0.94, 0.01, 0.12, 0.56, 0.02), RUBY]),
    ...[-0.4, 0.4].map(x => bar(launcher + x, -8.1, launcher + x, -1.05, 0.06, 0.06)),
    disc(launcher, 0, 0.02, 1.05, FELT),
    ring(launcher, 0, 0.1, 1.05, 0.13),
    ...scale,
    disc(launcher, waiting, 0.13, 0.82, FELT),
    ring(launcher, waiting, 0.12, 0.82, 0.06),
  ])
  return { wood: wood(lid, 0, 1.1, 2, 17, 0.4), rest }
}

/** A tray for seven by seven balls. New ones roll in from under its lid. */
export function gridTray(): Fittings {
  const [half, pitch, wall] = [4.32, 1.2, 0.5]
  const lid = -half - 0.85
  const width = 2 * (half + wall)
  const frame = [
    ...[-1, 1].map(side => wood(-0.6, side * (half + wall / 2), 0.4, width + 1.2, wall, 0.8)),
    wood(half + wall / 2, 0, 0.41, wall, width, 0.82),
    wood(lid, 0, 0.9, 1.7, width, 0.5),
  ]
  const rest = tinted([
    [box(-0.8, 0, 0, 2 * half + 1.6, 2 * half, 0.02), FELT, MATTE],
    ...count(49).map(i => disc((Math.floor(i / 7) - 3) * pitch, ((i % 7) - 3) * pitch, 0.02, 0.42, DIMPLE)),
    ...[-half, half].flatMap(edge => [
      bar(-half, edge, half, edge, 0.8, 0.05),
      bar(edge, -half, edge, half, edge < 0 ? 1.1 : 0.8, 0.05),
    ]),
    ...count(7).map(i => ring(lid, (i - 3) * pitch, 1.15, 0.2, 0.045)),
  ])
  return { wood: merge(frame), rest }
}
