/*
 * Describes the fixed bodies of the pool and snooker tables as compounds of simple parts: boxes,
 * upright convex prisms and cylinders. Outlines are lists of x and y that `prism` stretches
 * between two heights and `at` shifts into place. Pool outlines are written out for each side, as
 * the sides differ slightly, while snooker outlines are given once and copied by `mirrored`. The
 * shapes are built once, when the module loads, so all users get the same objects and must not
 * change them.
 */
import type { Shape } from '#host/scene/types.ts'

/** Bodies of the tables about the middle of the bed; the cloth lies at z 0. */

type Corners = readonly (readonly [x: number, y: number])[]

/** A part of a compound shape, moved but not turned. */
const at = (x: number, y: number, z: number, shape: Shape) => ({
  tm: [1, 0, 0, 0, 1, 0, 0, 0, 1, x, y, z],
  shape,
})

/** Upright prism over a convex outline. */
const prism = (corners: Corners, from: number, to: number): Shape => ({
  type: 'hull',
  points: [from, to].flatMap(z => corners.map(([x, y]) => [x, y, z])),
})

/**
 * The corners are already measured from the middle of the table, so no part is shifted.
 */
function prisms(list: readonly Corners[], from: number, to: number): Shape {
  return { type: 'cmpd', subShapes: list.map(corners => at(0, 0, 0, prism(corners, from, to))) }
}

/** Upright cylinders that take in balls. `top` is the height of their upper ends. */
function holes(list: readonly (readonly [x: number, y: number, r: number])[], top: number): Shape {
  const h = 6.9
  // The part's origin lies 0.05 below the cylinder, and the offset leads from there to its centre.
  // With `top` 1.15 the origin is at -5.8 and the centre at -2.3, so the cylinder runs from -5.75
  // to 1.15.
  return {
    type: 'cmpd',
    subShapes: list.map(([x, y, r]) =>
      at(x, y, top - 0.05 - h, { type: 'cydr', r, h, offset: [0, 0, 0.05 + h / 2] }),
    ),
  }
}

/**
 * The box is 1 high and its centre lies at -1 + 0.5, which puts the upper face at z 0.
 */
export const cloth: Shape = {
  type: 'cmpd',
  subShapes: [at(0, 0, -1, { type: 'box', size: [40, 20, 1], offset: [0, 0, 0.5] })],
}
export const floor: Shape = {
  type: 'cmpd',
  subShapes: [at(0, 0, -10, { type: 'box', size: [1500, 1500, 10], offset: [0, 0, 5] })],
}

// --------------------------------------------------------------------------------------------------- pool

/** The cushions: the position of each, and its outline around that. */
const poolCushionParts: readonly (readonly [x: number, y: number, corners: Corners])[] = [
  [
    -18,
    0,
    [
      [1.261904, -7.320161],
      [1.792171, -6.649625],
      [1.261904, 7.053476],
      [1.792171, 6.726918],
    ],
  ],
  [
    -9,
    9.5,
    [
      [-5.880483, -1.321835],
      [7.895576, -1.321835],
      [-6.357868, -0.767139],
      [8.000057, -0.835318],
    ],
  ],
  [
    9,
    9.5,
    [
      [5.896054, -1.321835],
      [-7.876305, -1.321835],
      [6.333293, -0.767139],
      [-7.992522, -0.835318],
    ],
  ],
  [
    18,
    0,
    [
      [-1.243258, -7.146065],
      [-1.773525, -6.727001],
      [-1.243258, 7.145646],
      [-1.773525, 6.726918],
    ],
  ],
  [
    9,
    -9.5,
    [
      [5.926438, 1.290556],
      [-7.89414, 1.290556],
      [6.284168, 0.73586],
      [-7.928093, 0.804039],
    ],
  ],
  [
    -9,
    -9.5,
    [
      [-5.884179, 1.290556],
      [7.895805, 1.290556],
      [-6.272177, 0.73586],
      [8.008593, 0.804039],
    ],
  ],
]
/**
 * The first cushion's face is at x -18 + 1.792171 = -16.207829, where the end jaws of that side
 * meet it. If a cushion moves, its jaws have to move too, because they are measured from the
 * middle of the table.
 */
export const poolCushions: Shape = {
  type: 'cmpd',
  subShapes: poolCushionParts.map(([x, y, corners]) => at(x, y, 0, prism(corners, 0, 1.2))),
}

/** Outlines of the jaws beside the end cushions. */
const endJaws: readonly Corners[] = [
  [
    [-18.87754, -8.140572],
    [-17.807818, -8.102243],
    [-16.738096, -7.349475],
    [-16.207829, -6.648914],
    [-18.87754, -3.4519],
  ],
  [
    [-18.8775, 8.2459],
    [-17.8078, 8.2069],
    [-16.7381, 7.4403],
    [-16.2078, 6.7269],
    [-18.8775, 5.1586],
  ],
  [
    [18.6825, -8.2682],
    [17.6984, -8.2286],
    [16.7143, -7.4508],
    [16.2265, -6.727],
    [18.6825, -6.1947],
  ],
  [
    [18.8962, 8.268],
    [17.8265, 8.2284],
    [16.7567, 7.4507],
    [16.2265, 6.7269],
    [18.8962, 5.5871],
  ],
]
/** Outlines of the jaws beside the long cushions. */
const longJaws: readonly Corners[] = [
  [
    [1.105824, -8.209444],
    [0.920681, -8.695961],
    [0.862283, -9.689619],
    [3.001465, -10.513684],
    [0.891236, -10.513684],
  ],
  [
    [16.2985, -10.5137],
    [16.2632, -9.5904],
    [15.5708, -8.6671],
    [14.9264, -8.2094],
    [13.4384, -10.5137],
  ],
  [
    [-16.3455, -10.5137],
    [-16.308, -9.5904],
    [-15.5705, -8.6671],
    [-14.8842, -8.2094],
    [-13.473, -10.5137],
  ],
  [
    [-1.1042, -8.2094],
    [-0.9316, -8.696],
    [-0.8771, -9.6896],
    [-2.6939, -10.5137],
    [-0.9041, -10.5137],
  ],
  [
    [-16.3008, 10.4824],
    [-16.2643, 9.5591],
    [-15.5475, 8.6358],
    [-14.8805, 8.1782],
    [-12.7873, 10.4824],
  ],
  [
    [-1.1044, 8.1782],
    [-0.9167, 8.6647],
    [-0.8575, 9.6583],
    [-3.4558, 10.4824],
    [-0.8869, 10.4824],
  ],
  [
    [16.2951, 10.4824],
    [16.2592, 9.5591],
    [15.5531, 8.6358],
    [14.8961, 8.1782],
    [13.5526, 10.4824],
  ],
  [
    [1.1237, 8.1782],
    [0.919, 8.6647],
    [0.8545, 9.6583],
    [4.1443, 10.4824],
    [0.8865, 10.4824],
  ],
]
export const poolJaws: Shape = {
  type: 'cmpd',
  subShapes: [
    ...endJaws.map(corners => at(0, 0, 0, prism(corners, 0, 0.864501))),
    ...longJaws.map(corners => at(0, 0, 0, prism(corners, 0, 0.859293))),
  ],
}

/**
 * The upper ends stand just above a ball of radius 0.55 on the cloth, whose top is at 1.1. The two
 * sides are not mirror images: y is 9 and 9.5 on one, -8.9 and -9.4 on the other.
 */
export const poolHoles = holes(
  [
    [17, 9, 0.66],
    [0, 9.5, 0.68],
    [17, -8.9, 0.66],
    [0, -9.4, 0.68],
    [-17, -8.9, 0.66],
    [-17, 9, 0.66],
  ],
  1.15,
)

/** Box turned by 45 degrees behind a corner pocket. */
const backWall = (x: number, y: number, slope: 1 | -1) => {
  // Sine and cosine of 45 degrees are equal, so the sign of `slope` alone decides which way the
  // box turns.
  const s = Math.SQRT1_2
  return {
    tm: [s, slope * s, 0, -slope * s, s, 0, 0, 0, 1, x, y, -5.893418],
    shape: { type: 'box', size: [2.717171, 1.886924, 19.585573], offset: [0, 0, 4.792787] } satisfies Shape,
  }
}
/**
 * `slope` is -1 where x and y have the same sign and 1 where they differ. `poolScene` puts these
 * walls in the group `FallBall`, which the masks of rolling balls leave out.
 */
export const poolBackWalls: Shape = {
  type: 'cmpd',
  subShapes: [
    backWall(17.964607, 10.028629, -1),
    backWall(-17.999493, -9.803881, -1),
    backWall(-18.06974, 10.028629, 1),
    backWall(17.964607, -9.927727, 1),
  ],
}

// ------------------------------------------------------------------------------------------------ snooker

/** Copies of an outline, one for each pair of signs. */
function mirrored(corners: Corners, ways: readonly (readonly [x: 1 | -1, y: 1 | -1])[]): Corners[] {
  // A single negative sign reverses the order of the corners, which does no harm because a hull
  // depends on the points alone.
  return ways.map(([sx, sy]) => corners.map(([x, y]) => [x * sx, y * sy] as const))
}
/**
 * For outlines that already reach across both halves of y; `quarters` would double them.
 */
const ends = [
  [1, 1],
  [-1, 1],
] as const
const quarters = [
  [1, 1],
  [-1, 1],
  [1, -1],
  [-1, -1],
] as const

const SNOOKER_TOP = 0.86
/** The snooker table's object is placed this much lower, and its cushions lie that much higher within it. */
export const SNOOKER_DROP = 0.1

/**
 * Two end cushions and four long ones. They span z 0.1 to 0.96 here, which the drop of the object
 * turns into 0 to 0.86.
 */
export const snookerCushions = prisms(
  [
    ...mirrored(
      [
        [-16, -7.05],
        [-16, 7.05],
        [-16.5, 7.35],
        [-16.5, -7.35],
      ],
      ends,
    ),
    ...mirrored(
      [
        [-15.05, -8],
        [-0.76, -8],
        [-0.71, -8.5],
        [-15.35, -8.5],
      ],
      quarters,
    ),
  ],
  SNOOKER_DROP,
  SNOOKER_TOP + SNOOKER_DROP,
)

/**
 * Each outline starts at the corner of a cushion, such as -16, -7.05, and bends away into the
 * pocket; its last point closes the back. Keep the first points equal to the cushions' corners, or
 * the face gets a gap or a step.
 */
export const snookerJaws = prisms(
  [
    ...mirrored(
      [
        [-16, -7.05],
        [-16.1, -7.35],
        [-16.38, -7.63],
        [-16.88, -7.86],
        [-17.9, -7.93],
        [-17.9, -5],
      ],
      quarters,
    ),
    ...mirrored(
      [
        [-15.05, -8],
        [-15.35, -8.1],
        [-15.63, -8.38],
        [-15.86, -8.88],
        [-15.93, -9.9],
        [-13, -9.9],
      ],
      quarters,
    ),
    ...mirrored(
      [
        [-0.76, -8],
        [-0.66, -8.2],
        [-0.59, -8.55],
        [-0.58, -9.9],
        [-3, -9.9],
      ],
      quarters,
    ),
  ],
  0,
  SNOOKER_TOP,
)

/**
 * The upper ends, at 0.9, rise a little above the 0.86 of the jaws.
 */
export const snookerHoles = holes(
  [
    [16.55, 8.55, 0.44],
    [0, 9, 0.5],
    [16.55, -8.55, 0.44],
    [0, -9, 0.5],
    [-16.55, -8.55, 0.44],
    [-16.55, 8.55, 0.44],
  ],
  0.9,
)
