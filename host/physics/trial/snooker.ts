import { addFixed, addTrigger, type Field, makeField, type Shape } from '../index.ts'
import { cmpd, cushionCad, prism } from './pool.ts'

/** The snooker table, whose corners and sides are mirror images of each other, and its smaller balls. */

type Corners = [x: number, y: number][]

export const RADIUS = 0.395
const TOP = 0.86

// biome-ignore format: one prism a line
const endCushion: Corners = [[-16, -7.05], [-16, 7.05], [-16.5, 7.35], [-16.5, -7.35]]
// biome-ignore format: one prism a line
const longCushion: Corners = [[-15.05, -8], [-0.76, -8], [-0.71, -8.5], [-15.35, -8.5]]
// biome-ignore format: one prism a line
const jaws: Corners[] = [
  [[-16, -7.05], [-16.1, -7.35], [-16.38, -7.63], [-16.88, -7.86], [-17.9, -7.93], [-17.9, -5]],
  [[-15.05, -8], [-15.35, -8.1], [-15.63, -8.38], [-15.86, -8.88], [-15.93, -9.9], [-13, -9.9]],
  [[-0.76, -8], [-0.66, -8.2], [-0.59, -8.55], [-0.58, -9.9], [-3, -9.9]],
]

const pockets = [-16.55, 0, 16.55].flatMap(x =>
  [-1, 1].map(side => (x === 0 ? { x, y: 9 * side, r: 0.5 } : { x, y: 8.55 * side, r: 0.44 })),
)

/** A prism as it stands in the corner of these signs. */
const mirrored = (corners: Corners, sx: number, sy: number) =>
  prism(
    corners.map(([x, y]) => [x * sx, y * sy]),
    TOP,
  )

const corners = [-1, 1].flatMap(sx => [-1, 1].map(sy => [sx, sy]))
const whole = (shape: Shape, x = 0, y = 0) => ({ tm: [1, 0, 0, 0, 1, 0, 0, 0, 1, x, y, 0], shape })

export function snookerTable(gravity = 15): Field {
  const f = makeField(gravity)
  const pos = [50, 50, 0]
  const wall = { cld_grp: 2, cld_msk: 772 }
  const noses = [
    ...[-1, 1].map(sx => whole(mirrored(endCushion, sx, 1))),
    ...corners.map(([sx, sy]) => whole(mirrored(longCushion, sx, sy))),
  ]
  const sides = corners.flatMap(([sx, sy]) => jaws.map(jaw => whole(mirrored(jaw, sx, sy))))
  const holes = pockets.map(({ x, y, r }) =>
    whole({ type: 'cydr', r, h: 6.9, offset: [0, 0, 0.9 - 6.9 / 2] }, x, y),
  )
  addFixed(f, { pos, sim: { ...wall, bt_info: { restitution: 0.92 }, shape: cmpd(noses) }, ...cushionCad })
  addFixed(f, { pos, sim: { ...wall, bt_info: { restitution: 0.95 }, shape: cmpd(sides) } })
  addTrigger(f, { pos, sim: { cld_grp: 8, cld_msk: 836, shape: cmpd(holes) } })
  return f
}
