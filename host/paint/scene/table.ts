/*
 * Models the table from a TableLayout and merges the parts into one geometry per material, so that
 * each piece is a single mesh. Symmetric parts are drawn once and mirrored or turned into place.
 * tableGeometry gathers the results of the helpers, and Table pairs them with materials. The
 * leather also carries a pocket index per vertex, which ties it to the entry of Table.rims with
 * the same index. The bed lies at z = 0 and the rails end at TOP.
 */
import {
  type BufferGeometry,
  CatmullRomCurve3,
  CircleGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  Path,
  Shape,
  ShapeGeometry,
  SphereGeometry,
  TubeGeometry,
  Vector3,
  Vector4,
} from 'three'
import { cueGeometry, cueMaterial } from './cue.ts'
import { arc, box, cushion, flip, lathe, merge, quarters, rail, toZUp, V } from './geometry.ts'
import { OUT_X, OUT_Y, type TableLayout, TOP } from './tableLayouts.ts'
import { PIECES, type Piece, pieceMaterial, type TableParts } from './tableMaterials.ts'

/**
 * The layout gives corner angles in degrees, while absarc takes radians.
 */
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** A piece of a pocket, and which of the six rims it belongs to; -1 for what stays when the rim moves. A seam runs along the roll. */
type Leather = [shape: BufferGeometry, pocket: number, sewn?: true]

/**
 * The index in f.holes becomes the pocket number, so the order of the holes fixes the order of the
 * rims. A hole with x = 0 is a middle pocket; the others mirror one corner arc by the signs of x
 * and y.
 */
function pockets(f: TableLayout): Leather[] {
  return f.holes.flatMap(([x, y, r], pocket): Leather[] => {
    const sx = Math.sign(x)
    const sy = Math.sign(y)
    const c = f.corner
    const R = c.r - 0.09
    const path = x
      ? arc(
          c.to - 1,
          c.from + 1,
          38,
          a => new Vector3(sx * (c.x + R * Math.cos(a)), sy * (c.y + R * Math.sin(a)), 0),
        )
      : arc(-10, 190, 24, a => {
          const m = f.middle.r - 0.1
          return new Vector3(m * Math.cos(a), sy * (f.middle.y + m * Math.sin(a)), 0)
        })
    const curve = new CatmullRomCurve3(path)
    // Scaling comes before the move, as it works about z = 0 and would otherwise shift the roll.
    // The path runs about 0.1 inside the casting's edge and the tube is 0.17 thick, so the leather
    // covers that edge.
    const roll = new TubeGeometry(curve, 36, 0.17, 8).scale(1, 1, 1.2).translate(0, 0, 0.9)
    // A tube is open at its ends; slightly larger balls close them.
    const ends = [0, 1].map(end => {
      const { x, y } = curve.getPoint(end)
      return new SphereGeometry(0.18, 10, 8).scale(1, 1, 1.2).translate(x, y, 0.9)
    })
    // Stretching a 0.06 tube 16 times makes a thin upright band reaching 0.96 up and down, from
    // -1.16 to 0.76, so its top is tucked into the roll.
    const lining = new TubeGeometry(curve, 36, 0.06, 4).scale(1, 1, 16).translate(0, 0, -0.2)
    const shaft = toZUp(new CylinderGeometry(r - 0.16, r - 0.3, 3, 32, 1, true)).translate(x, y, -1.8)
    const bottom = new CircleGeometry(r, 24).translate(x, y, -2.6)
    return [
      [roll, pocket, true],
      ...ends.map((end): Leather => [end, pocket]),
      [lining, pocket],
      [shaft, -1],
      [bottom, -1],
    ]
  })
}

/**
 * The sheet runs on past the rail lines, so no gap shows under the cushions. Each hole is cut at
 * radius r, where a lathed lip starts level with the cloth and bends down to r - 0.18 at -0.5,
 * below the top of the shaft.
 */
function bed(f: TableLayout): BufferGeometry[] {
  const w = f.railX + 0.48
  const h = f.railY + 0.4
  const shape = new Shape([V(-w, -h), V(w, -h), V(w, h), V(-w, h)])
  const rolls = f.holes.map(([x, y, r]) => {
    shape.holes.push(new Path().absarc(x, y, r, 0, Math.PI * 2, true))
    const roll = lathe(
      [
        [r - 0.18, -0.5],
        [r - 0.17, -0.22],
        [r - 0.14, -0.09],
        [r - 0.07, -0.02],
        [r, 0],
      ],
      40,
    )
    return roll.translate(x, y, 0)
  })
  return [new ShapeGeometry(shape, 40), ...rolls]
}

/**
 * The negative bevelOffset cancels bevelSize, so the widest outline is the drawn shape and the
 * bevel doesn't narrow the pocket. Bevels add 0.13 at both faces: the casting reaches from -0.78
 * to 1.03.
 */
const casting = (shape: Shape) =>
  new ExtrudeGeometry(shape, {
    depth: 1.55,
    bevelThickness: 0.13,
    bevelSize: 0.13,
    bevelOffset: -0.13,
    bevelSegments: 3,
    curveSegments: 16,
  }).translate(0, 0, -0.65)

/**
 * The corner piece ends at x = 15.9 and y = 8, the same numbers where the wooden rails in
 * tableGeometry stop; change them together. The extra 0.04 lets the metal stand proud of the wood.
 */
function castings(f: TableLayout): BufferGeometry[] {
  const X = OUT_X + 0.04
  const Y = OUT_Y + 0.04
  const { corner: c, middle: m, gap } = f
  const corner = new Shape()
  corner.moveTo(15.9, Y).lineTo(15.9, f.railY)
  corner.absarc(c.x, c.y, c.r, radians(c.from), radians(c.to), true)
  corner
    .lineTo(f.railX, 8)
    .lineTo(X, 8)
    .lineTo(X, Y - 1.5)
  corner.absarc(X - 1.5, Y - 1.5, 1.5, 0, Math.PI / 2, false)
  const middle = new Shape()
  const inner = f.railY - 0.02
  middle.moveTo(gap, inner).lineTo(gap, Y).lineTo(-gap, Y).lineTo(-gap, inner).lineTo(-m.r, inner)
  middle.absarc(0, m.y, m.r, Math.PI, 0, true).lineTo(m.r, inner)
  return [...quarters(casting(corner)), casting(middle), flip(casting(middle), 1, -1)]
}

/**
 * Four boards centred on height z. The wooden call spans -3.6 to -0.6; the metal one, 0.2 high and
 * pushed out by 0.08, wraps its lower edge.
 */
const skirt = (z: number, h: number, out: number) =>
  [-1, 1].flatMap(s => [
    box(0, s * (11.45 + out), z, 39.8 + 2 * out, 0.5, h),
    box(s * (19.75 + out), 0, z, 0.5, 23.4 + 2 * out, h),
  ])

/**
 * The top at -3.2 ends above the skirt's lower edge at -3.6, which hides the joint.
 */
const leg = () =>
  lathe(
    [
      [0.9, -9],
      [1, -8.6],
      [0.75, -8.3],
      [0.9, -7.4],
      [1.35, -5.2],
      [1.5, -4.4],
      [1.2, -4.1],
      [1.6, -3.8],
      [1.6, -3.2],
    ],
    20,
  ).translate(16.8, 9, 0)

/**
 * Long rails skip x = 0, where the middle pocket is. The 0.004 lift keeps the flat diamonds from
 * flickering against the rail top.
 */
function sights(): BufferGeometry[] {
  const diamond = new Shape([V(-0.3, 0), V(0, -0.15), V(0.3, 0), V(0, 0.15)])
  const at = (x: number, y: number, turn: number) =>
    new ShapeGeometry(diamond).rotateZ(turn).translate(x, y, TOP + 0.004)
  return [-1, 1].flatMap(s => [
    ...[-12, -8, -4, 4, 8, 12].map(x => at(x, s * 11, 0)),
    ...[-4, 0, 4].map(y => at(s * 19.2, y, Math.PI / 2)),
  ])
}

/** A brass line along the middle of each rail, from casting to casting. */
const inlay = ({ gap }: TableLayout) => [
  ...quarters(box((gap + 15.9) / 2, 11.1, TOP, 14.9 - gap, 0.09, 0.02)),
  ...[-1, 1].map(s => box(s * 19.25, 0, TOP, 0.09, 15, 0.02)),
]

/** Two cubes of chalk left on the rails. */
const chalks = () => [
  box(0, 0, TOP + 0.22, 0.46, 0.46, 0.44)
    .rotateZ(0.3)
    .translate(-13.6, 11.5, 0),
  box(0, 0, TOP + 0.22, 0.46, 0.46, 0.44)
    .rotateZ(-0.5)
    .translate(6.4, -11.6, 0),
]

export type TableGeometry = Record<Piece, BufferGeometry>

/**
 * Layouts without sights get the brass inlay instead. Chalk is always part of the pearl piece, so
 * that merge is never empty.
 */
export function tableGeometry(f: TableLayout, legs: boolean): TableGeometry {
  const far = cushion(f.longFar, f.round)
  const near = cushion(f.longNear, f.round)
  const end = rail(-8, 8, f.railX, OUT_X, TOP)
  const side = rail(f.gap, 15.9, f.railY, OUT_Y, TOP)
  const leather = pockets(f)
  const joined = merge(leather.map(([g]) => g))
  // Writes pocket, u and v for every vertex, in the order in which merge joined the parts, so
  // merge must keep vertex order and count. Halfway along the roll of pocket 2 this gives 2, 0.5
  // and v; a shaft gives -1, 0, -1. Tube coordinates lie in 0 to 1, so v = -1 can only mean no
  // seam.
  const owner = leather.flatMap(([{ attributes }, pocket, sewn]) =>
    Array.from({ length: attributes.position.count }, (_, i) =>
      sewn ? [pocket, attributes.uv.getX(i), attributes.uv.getY(i)] : [pocket, 0, -1],
    ).flat(),
  )
  joined.setAttribute('pocket', new Float32BufferAttribute(owner, 3))
  return {
    cloth: merge([
      ...bed(f),
      far,
      flip(far, -1, 1),
      flip(near, 1, -1),
      flip(near, -1, -1),
      cushion(f.endFar, f.round),
      flip(cushion(f.endNear, f.round), -1, 1),
    ]),
    wood: merge([
      ...quarters(side),
      end.clone().rotateZ(Math.PI / 2),
      end.clone().rotateZ(-Math.PI / 2),
      ...(legs ? quarters(leg()) : []),
      ...skirt(-2.1, 3, 0),
    ]),
    metal: merge([...castings(f), ...(f.sights ? [] : inlay(f)), ...skirt(-3.65, 0.2, 0.08)]),
    leather: joined,
    pearl: merge([...(f.sights ? sights() : []), ...chalks()]),
  }
}

export class Table extends Group {
  /** Scale of each pocket's rim about its own centre. */
  readonly rims = Array.from({ length: 6 }, () => new Vector3(1, 1, 1))
  /** The cue that lies on the rail while nobody plays. */
  readonly cue: Mesh

  /**
   * Fields are initialised right after super(), so rims exists when the loop hands it to the
   * materials. The geometry must have been built from the same layout as frame.
   */
  constructor(geometry: TableGeometry, frame: TableLayout, parts: TableParts, wood: string) {
    super()
    for (const piece of PIECES) {
      this.add(new Mesh(geometry[piece], pieceMaterial(piece, frame, parts, wood, this.rims)))
    }
    this.cue = new Mesh(cueGeometry(), cueMaterial(parts.light, { value: new Vector4(1, 1, 1, 1) }))
    this.cue.position.set(14.2, -10.5, TOP + 0.1)
    this.cue.rotation.set(0, 0.007, 0.026)
    this.add(this.cue)
  }
}
