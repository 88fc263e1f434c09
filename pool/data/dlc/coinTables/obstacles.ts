import {
  fence,
  type More,
  mirrored,
  mouthsBut,
  N,
  NE,
  NW,
  oneShot,
  type Point,
  row,
  S,
  SE,
  type Tables,
  table,
} from './table.ts'

/** Bombs wait in all pockets but one, which holds a coin. */
const onePocket = (cue: Point, ball: Point, open: Point, coins: readonly Point[]) =>
  oneShot(cue, [ball], [...coins, open], { bombs: mouthsBut(open) })

const LASER_FENCE: More = {
  blocks: mirrored([40, 57.5]),
  eWalls: fence([40, 57.5], [40, 42.5]),
  lockSpin: 1,
  lockTopView: 1,
}
/** Seven bombs across the table, too close together for a ball to pass. */
const wallAt = (x: number) => row([x, 44], [x, 56], 7)

// biome-ignore format: one stage a line
export const obstacles: Tables = {
  b_1_001: onePocket([38, 57.5], [34.5, 56.5], NW, [[37.5, 51.5], [37, 47], [36.5, 42.5]]), // Off the cushion and down the table
  b_1_002: onePocket([44, 52], [50, 46], S, row([54, 47], [62, 47], 3)), // The cue ball slides away at a right angle
  b_1_003: onePocket([45, 46.5], [46, 52], S, [[47.8, 54.5], [48.5, 50], [49.3, 46]]), // The coins show the bank
  b_1_004: onePocket([50, 50], [64, 44], SE, [[52.5, 54], [57.5, 54], [60, 50]]), // The coins show the kick
  b_1_005: oneShot([42, 50], [[64.5, 43]], [[50, 46.5], [55, 44.5], [60, 43], SE], { blocks: [[57, 45.5]] }), // Round a block
  b_1_006: onePocket([56, 47], [62, 56], NE, [[60, 52], [59.5, 48]]), // Follow through and come back

  // A bomb on the straight way
  o_1_001: table([42, 50], [...mirrored([60, 54]), [57, 50]], mirrored([60, 51.5]), { bombs: [[50, 50]] }),
  // The near corners are mined: back into the side pockets
  o_1_002: table([56, 50], [...mirrored([53, 54]), [46, 50]], [[50, 50], ...mirrored([51, 56.5])], { bombs: mirrored([64.5, 56.5]) }),
  // A diamond with a bomb for a heart
  o_1_003: table([42, 50], [[53, 50], [61, 50], ...mirrored([57, 54])], mirrored([63.5, 56.5]), { bombs: [[57, 50]] }),
  // Ball, bomb, ball, bomb, ball
  o_1_004: table([42, 50], row([54, 55], [54, 45], 3), [[58, 50], ...mirrored([60, 56.5])], { bombs: mirrored([54, 52.5]) }),
  // Three bombs split the table
  o_1_005: table([58, 50], [...mirrored([42, 53]), [39, 50], [45, 50]], [[42, 50], ...mirrored([37, 56])], { bombs: row([50, 43.5], [50, 56.5], 3) }),
  // Five rings between two guards
  o_1_006: table([40, 45], [...row([52, 52], [58, 52], 3), [53.5, 55], [56.5, 55]], [[55, 49], [50, 56.5], [63, 45], [55, 56.5]], { bombs: [[50, 49], [61, 55]] }),
  // Only the diagonals lead out
  o_1_007: table([50, 50], [...mirrored([53, 52], [47, 52]), [58, 50]], mirrored([59, 55], [41, 55]), { bombs: [[55, 50], ...mirrored([50, 53.5])] }),

  // Lessons: over the laser fence.
  j_1_001: oneShot([35, 43], [[65, 57]], [[63, 56], NE], { ...LASER_FENCE, jumpTip: 2, powerGuide: 1 }),
  j_1_002: oneShot([35, 57], [[48.5, 43.5]], [[50, 41]], { ...LASER_FENCE, jumpTip: 1, powerGuide: 0.75 }),
  // Over one bomb: on the diagonal, across the table, and to two balls.
  j_1_003: oneShot([52, 51], [[63, 56.5]], [NE], { bombs: [[55, 52.5]] }),
  j_1_004: oneShot([50, 44], [[50, 55.5]], [N, [50, 53.5]], { bombs: [[50, 47]] }),
  j_1_005: table([42, 50], mirrored([60, 51]), [NE, SE], { bombs: [[45, 50]] }),
  // Over an arc
  j_1_006: table([38, 50], mirrored([49, 55]), [N, S], { bombs: mirrored([42, 51], [41, 53], [39.5, 54.5]) }),
  // Out of the corner
  j_2_001: table([37, 45], [[49, 55.5], [62, 55.5], [62, 45]], [N, NE, SE], { bombs: [[36, 49], [38, 48.5], [40, 47], [41, 45], [41.5, 43]] }),
  // Over the wall, to the far end and to the side pockets
  j_2_002: table([42, 50], [...mirrored([58, 54]), [62, 50]], mirrored([63, 56.5]), { bombs: wallAt(46) }),
  j_2_003: table([40, 50], [...mirrored([50, 54]), [55, 50], [62, 50]], [[58.5, 50], ...mirrored([50, 57])], { bombs: wallAt(46) }),
  // A wall along the table
  j_2_004: table([50, 45], [[50, 55], [40, 55], [60, 55]], [NW, N, NE], { bombs: row([44, 50], [56, 50], 7) }),
  // In the gap of the wall
  j_2_005: table([50, 50], mirrored([62, 55], [38, 55]), mirrored([56, 52.5], [44, 52.5]), { bombs: mirrored(...row([50, 52], [50, 56], 3)) }),
  // Out of the ring
  j_2_006: table([50, 50], mirrored([63, 56], [37, 56], [50, 56.5]), [[60, 50], [40, 50]], { bombs: [[53, 50], [47, 50], ...mirrored([50, 53], [52, 52], [48, 52])] }),
  // A slanting wall
  j_2_007: table([42, 50], [[56, 46], [59, 49], [62, 52], [62, 45], [53, 44.5]], [[59, 46], [64, 55.5], [64, 43.5], [56, 49]], { bombs: row([44, 44], [53, 56], 8) }),
  // Four balls on either side
  j_2_008: table([42, 50], mirrored([64, 56], [59, 56], [41, 56], [36, 56]), [...row([62, 54], [62, 46], 3), ...row([38, 54], [38, 46], 3)], { bombs: wallAt(50) }),
  // A whole rack behind the wall
  j_2_009: table([37, 50], [[50, 50], [56, 50], ...mirrored([53, 52], [56, 54], [59, 52])], [], { bombs: wallAt(41) }),
}
