import type { Point } from './geometry.ts'

/** Centre of the bed in game coordinates: the origin of the rendered scene. */
export const MIDDLE = [50, 50, 0] as const

export const fromMiddle = (p: readonly number[]) => [p[0] - MIDDLE[0], p[1] - MIDDLE[1], p[2]]

/** Dimensions of a table, relative to the centre of its bed. They match the collision shapes. */
export interface TableLayout {
  /** Holes in the cloth: centre and radius. */
  holes: readonly (readonly [number, number, number])[]
  /** Fronts from pocket to pocket: jaw, nose, jaw. One quarter of a long side each, then the ends. */
  longFar: readonly Point[]
  longNear: readonly Point[]
  endFar: readonly Point[]
  endNear: readonly Point[]
  /** Corner rounding of the fronts. */
  round: number
  /** Inner edges of the rails. */
  railX: number
  railY: number
  /** Back of a corner pocket: centre, radius, angles in degrees from the long rail to the end rail. */
  corner: { x: number; y: number; r: number; from: number; to: number }
  /** Back of a middle pocket: centre and radius. */
  middle: { y: number; r: number }
  /** Half the gap in the long rail at the middle pocket. */
  gap: number
  /** Pool tables have sights on their rails; a snooker table has a line of inlay. */
  sights: boolean
}

export const OUT_X = 20.6
export const OUT_Y = 12.3
export const TOP = 1

const POOL_X = 17.92
const POOL_Y = 9.8

const poolLong = (nose: number, middle: number, corner: number): Point[] => [
  [0.868, POOL_Y + 0.06],
  [0.9, nose + 0.98],
  [middle - 0.14, nose + 0.42],
  [middle, nose],
  [corner, nose],
  [corner + 0.65, nose + 0.46],
  [15.98, 9.2],
  [15.96, POOL_Y + 0.06],
]
const poolEnd = (x: number, y: number): Point[] => [
  [POOL_X + 0.06, -8.02],
  [x + 0.55, -y - 0.66],
  [x, -y],
  [x, y],
  [x + 0.55, y + 0.66],
  [POOL_X + 0.06, 8.02],
]

export const poolLayout: TableLayout = {
  holes: [
    [-17, -8.9, 1.21],
    [-17, 9, 1.21],
    [0, -9.4, 1.23],
    [0, 9.5, 1.23],
    [17, -8.9, 1.21],
    [17, 9, 1.21],
  ],
  longFar: poolLong(8.1782, 1.1137, 14.896),
  longNear: poolLong(8.2094, 1.1059, 14.926),
  endFar: poolEnd(16.2265, 6.727),
  endNear: poolEnd(16.2078, 6.69),
  round: 0.2,
  railX: POOL_X,
  railY: POOL_Y,
  corner: { x: 17, y: 9, r: 1.36, from: 144, to: -47 },
  middle: { y: 9.9, r: 0.9 },
  gap: 2,
  sights: true,
}

const snookerLong: Point[] = [
  [0.58, 9.9],
  // One corner fewer than the collision shape: with it the cushion mesh would fold.
  [0.6, 8.5],
  [0.76, 8],
  [15.05, 8],
  [15.35, 8.1],
  [15.63, 8.38],
  [15.86, 8.88],
  [15.93, 9.9],
]
const snookerJaw: Point[] = [
  [17.9, 7.93],
  [16.88, 7.86],
  [16.38, 7.63],
  [16.1, 7.35],
  [16, 7.05],
]
const snookerEnd: Point[] = [...snookerJaw.map(([x, y]): Point => [x, -y]), ...snookerJaw.toReversed()]

export const snookerLayout: TableLayout = {
  holes: [
    [-16.55, -8.55, 0.84],
    [-16.55, 8.55, 0.84],
    [0, -9, 0.9],
    [0, 9, 0.9],
    [16.55, -8.55, 0.84],
    [16.55, 8.55, 0.84],
  ],
  longFar: snookerLong,
  longNear: snookerLong,
  endFar: snookerEnd,
  endNear: snookerEnd,
  round: 0.12,
  railX: 17.84,
  railY: 9.84,
  corner: { x: 16.62, y: 8.62, r: 0.98, from: 134, to: -44 },
  middle: { y: 9.5, r: 0.6 },
  gap: 1.7,
  sights: false,
}
