/*
 * Builds the pool table and lays balls on it through the public functions of the physics. Shapes
 * are put together from prisms, cylinders and boxes, wrapped as compounds and added as fixed
 * bodies or triggers around (50, 50). poolTable gives an empty table, and rack and layout put
 * balls on it by way of layBall, which numbers them by how many are there already. The cue ball
 * must therefore be laid first.
 */
import {
  addBall,
  addFixed,
  addTrigger,
  type BallDef,
  type Field,
  type Motion,
  makeField,
  type Shape,
} from '../index.ts'

/** The pool table and its balls as the game's scripts describe them, for tests and measurements. */

export const ballBT = {
  mass: 5,
  restitution: 0.99,
  friction: 0,
  rolling_friction: 0,
  linear_damping: 0,
  angular_damping: 0,
  linear_sleeping_threshold: 0.3,
  angular_sleeping_threshold: 0.2,
}

/**
 * The motion values that balls share. ballDef spreads them into a new object and lays the caller's
 * values on top, so a test names only those that differ, as ice does.
 */
export const ballEx: Motion = {
  cad_min_speed: 0.05,
  cad_min_dotv: 0.05,
  cad_min_old_dotv: 0.1,
  cad_z_ang_daming: 0.5,
  cad_xy_ang_daming: 0.95,
  cad_angz_acc_topdotv: 10,
  cad_angz_acc_factor: 3.5,
  cad_angz_speed_gap: 2,
  cad_angz_speed_factor: 0,
  mov_stop_speed: 0.005,
  mov_stop_angspeed: 0.01,
  mov_rowf_delta_gap: 0.01,
  mov_rowf_big_speed: 5,
  mov_rowf_low_speed: 3,
  mov_rowf_big_factor: 0.005,
  mov_rowf_mid_factor: 0.004,
  mov_rowf_low_factor: -0.001,
  mov_zrot_damping: 0.99,
  mov_friction: 0.012,
  mov_friction_2_ang: 0.15,
  still_row_boost_gap: 0.5,
  still_row_boost: 0.5,
}

/**
 * Corners seen from above. They need not go round the outline: the first cushion jumps from one
 * end to the other, which works because prism makes a hull of them.
 */
type Corners = [x: number, y: number][]

/**
 * Each corner appears twice, at height 0 and at top, so four corners give eight points.
 */
export const prism = (corners: Corners, top: number): Shape => ({
  type: 'hull',
  points: [0, top].flatMap(z => corners.map(([x, y]) => [x, y, z])),
})

/**
 * The matrix is nine numbers of rotation, here none, and then the shift x, y, z.
 */
const at = (x: number, y: number, shape: Shape, z = 0) => ({
  tm: [1, 0, 0, 0, 1, 0, 0, 0, 1, x, y, z],
  shape,
})

// biome-ignore format: one prism a line
const cushions: [x: number, y: number, corners: Corners][] = [
  [-18, 0, [[1.261904, -7.320161], [1.792171, -6.649625], [1.261904, 7.053476], [1.792171, 6.726918]]],
  [-9, 9.5, [[-5.880483, -1.321835], [7.895576, -1.321835], [-6.357868, -0.767139], [8.000057, -0.835318]]],
  [9, 9.5, [[5.896054, -1.321835], [-7.876305, -1.321835], [6.333293, -0.767139], [-7.992522, -0.835318]]],
  [18, 0, [[-1.243258, -7.146065], [-1.773525, -6.727001], [-1.243258, 7.145646], [-1.773525, 6.726918]]],
  [9, -9.5, [[5.926438, 1.290556], [-7.89414, 1.290556], [6.284168, 0.73586], [-7.928093, 0.804039]]],
  [-9, -9.5, [[-5.884179, 1.290556], [7.895805, 1.290556], [-6.272177, 0.73586], [8.008593, 0.804039]]],
]

/**
 * Heights of the jaws above the cloth, END for the four at the short ends and LONG for the eight
 * along the long sides. Both lie above the centre of a resting ball, 0.55, and below the cushions'
 * 1.2.
 */
const END = 0.864501
const LONG = 0.859293
// biome-ignore format: one prism a line
const jaws: [top: number, corners: Corners][] = [
  [END, [[-18.87754, -8.140572], [-17.807818, -8.102243], [-16.738096, -7.349475], [-16.207829, -6.648914], [-18.87754, -3.4519]]],
  [END, [[-18.8775, 8.2459], [-17.8078, 8.2069], [-16.7381, 7.4403], [-16.2078, 6.7269], [-18.8775, 5.1586]]],
  [END, [[18.6825, -8.2682], [17.6984, -8.2286], [16.7143, -7.4508], [16.2265, -6.727], [18.6825, -6.1947]]],
  [END, [[18.8962, 8.268], [17.8265, 8.2284], [16.7567, 7.4507], [16.2265, 6.7269], [18.8962, 5.5871]]],
  [LONG, [[1.105824, -8.209444], [0.920681, -8.695961], [0.862283, -9.689619], [3.001465, -10.513684], [0.891236, -10.513684]]],
  [LONG, [[16.2985, -10.5137], [16.2632, -9.5904], [15.5708, -8.6671], [14.9264, -8.2094], [13.4384, -10.5137]]],
  [LONG, [[-16.3455, -10.5137], [-16.308, -9.5904], [-15.5705, -8.6671], [-14.8842, -8.2094], [-13.473, -10.5137]]],
  [LONG, [[-1.1042, -8.2094], [-0.9316, -8.696], [-0.8771, -9.6896], [-2.6939, -10.5137], [-0.9041, -10.5137]]],
  [LONG, [[-16.3008, 10.4824], [-16.2643, 9.5591], [-15.5475, 8.6358], [-14.8805, 8.1782], [-12.7873, 10.4824]]],
  [LONG, [[-1.1044, 8.1782], [-0.9167, 8.6647], [-0.8575, 9.6583], [-3.4558, 10.4824], [-0.8869, 10.4824]]],
  [LONG, [[16.2951, 10.4824], [16.2592, 9.5591], [15.5531, 8.6358], [14.8961, 8.1782], [13.5526, 10.4824]]],
  [LONG, [[1.1237, 8.1782], [0.919, 8.6647], [0.8545, 9.6583], [4.1443, 10.4824], [0.8865, 10.4824]]],
]

/**
 * Place from the table's centre and radius. The first one is at (67, 59) on the finished table.
 */
const pockets = [
  [17, 9, 0.66],
  [0, 9.5, 0.68],
  [17, -8.9, 0.66],
  [0, -9.4, 0.68],
  [-17, -8.9, 0.66],
  [-17, 9, 0.66],
]

export const cmpd = (subShapes: { tm: number[]; shape: Shape }[]): Shape => ({ type: 'cmpd', subShapes })

/** The walls, for whoever else wants to build the same table. */
export const cushionShape = cmpd(cushions.map(([x, y, corners]) => at(x, y, prism(corners, 1.2))))
/**
 * Jaw corners are measured from the table's centre, so they need no shift, while cushion corners
 * are measured from each cushion's own place. The two meet: the first cushion's corner at -18 +
 * 1.792171 is the first jaw's corner at -16.207829.
 */
export const jawShape = cmpd(jaws.map(([top, corners]) => at(0, 0, prism(corners, top))))

/** How a cushion's body takes part in the cushion model. */
export const cushionCad = { cad_cld: 0, cad_cld_grp: 2, cad_cld_msk: 1, cad_cld_factor: 1 }

/**
 * The field together with the ids of the bodies that tests look for in contacts. One id stands for
 * all six pockets.
 */
export interface PoolTable extends Field {
  cushions: number
  pockets: number
  floor: number
}

/** An empty table, built in the order in which the game builds it. */
export function poolTable(gravity = 15): PoolTable {
  const f = makeField(gravity)
  const pos = [50, 50, 0]
  // The mask 836 contains 512 and 4, the groups of the cue ball and of the other balls.
  const wall = { cld_grp: 2, cld_msk: 836 }
  // The box is 1 high with its centre 0.5 up, and is then lowered by 1, so that its top is the
  // plane z 0 on which the balls roll.
  const cloth: Shape = { type: 'box', size: [40, 20, 1], offset: [0, 0, 0.5] }
  addFixed(f, { pos, sim: { cld_grp: 1, cld_msk: 708, shape: cmpd([at(0, 0, cloth, -1)]) } })
  const nose = { ...wall, bt_info: { restitution: 0.92 }, shape: cushionShape }
  // Only the cushions get the cushion model, not the jaws. The bed in table.ts takes its nose
  // lines and rail height from the first fixed body that has one.
  const cushions = addFixed(f, { pos, sim: nose, ...cushionCad })
  addFixed(f, { pos, sim: { ...wall, bt_info: { restitution: 0.95 }, shape: jawShape } })
  // All holes go into one compound, and so into one trigger.
  const holes = pockets.map(([x, y, r]) => at(x, y, { type: 'cydr', r, h: 6.9, offset: [0, 0, 3.5] }, -5.8))
  const hole = addTrigger(f, { pos, sim: { cld_grp: 8, cld_msk: 836, shape: cmpd(holes) } })
  // The box's top is level with the body's own origin, so the floor lies at -5 and a ball on it
  // has its centre at -4.45.
  const ground: Shape = { type: 'box', size: [1500, 1500, 10], offset: [0, 0, 5] }
  const floor = addTrigger(f, {
    pos: [50, 50, -5],
    sim: { cld_grp: 32, cld_msk: 596, shape: cmpd([at(0, 0, ground, -10)]) },
  })
  // Writes the ids onto the field itself and returns that same object.
  return Object.assign(f, { cushions, pockets: hole, floor })
}

/** A ball's definition; number 0 is the cue ball. */
export const ballDef = (number: number, x: number, y: number, motion: Partial<Motion> = {}): BallDef => ({
  pos: [x, y, 0.55],
  sim: {
    cld_grp: number === 0 ? 512 : 4,
    cld_msk: number === 0 ? 35951 : 34671,
    bt_info: ballBT,
    shape: { type: 'ball', r: 0.55 },
  },
  ex_physics: { ...ballEx, ...motion },
  lgc_cld_callback: 1,
  cad_cld: 1,
  cad_cld_grp: 1,
  cad_cld_msk: 2,
  cad_cld_factor: 0.5,
})

/** The first ball is the cue ball. */
export const layBall = (f: Field, x: number, y: number, motion?: Partial<Motion>): number =>
  addBall(f, ballDef(f.ballCount, x, y, motion))

/** The fifteen object balls in a triangle, after the cue ball. */
export function rack(f: Field, cueX = 40, cueY = 50, apex = 57, spacing = 1.11): void {
  // Expects a table without balls: only then does this ball get number 0 and with it the cue
  // ball's group and mask.
  layBall(f, cueX, cueY)
  for (let row = 0; row < 5; row++) {
    for (let k = 0; k <= row; k++) {
      // Rows are spacing * √0.75 apart, about 0.961, so neighbours in a row and across rows are
      // all 1.11 apart. Balls 1.1 wide thus start with a gap of 0.01. The second row stands at x
      // 57.961 with y 49.445 and 50.555.
      layBall(f, apex + row * Math.sqrt(0.75) * spacing, 50 + (k - row / 2) * spacing)
    }
  }
}

/** A table with balls of these places, the cue ball first. */
export function layout(places: [x: number, y: number][], motion?: Partial<Motion>) {
  const table = poolTable()
  // The ids keep the order of the places, so ids[1] is the first object ball. Without places, cue
  // is undefined.
  const ids = places.map(([x, y]) => layBall(table, x, y, motion))
  return { table, ids, cue: ids[0] }
}

/** Cloth without friction. */
export const ice: Partial<Motion> = {
  mov_friction: 0,
  mov_rowf_big_factor: 0,
  mov_rowf_mid_factor: 0,
  mov_rowf_low_factor: 0,
}
