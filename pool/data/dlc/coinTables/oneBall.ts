import {
  ALL_LOCKS,
  circling,
  LOCKS,
  N,
  NE,
  NW,
  oneShot,
  type Point,
  pocketsBut,
  S,
  SE,
  SW,
  swinging,
  type Tables,
  walking,
} from './table.ts'

const { PI } = Math

// biome-ignore format: one list
const ZIGZAG: Point[] = [[42, 47], [45, 43.5], [48, 46.5], [51, 43.5], [54.5, 46.5], [57, 43]]
const THERE_AND_BACK = [...ZIGZAG, ...ZIGZAG.toReversed().slice(1)]

/** One ball, one shot, one pocket with a coin. The cut widens from set to set. */
// biome-ignore format: one stage a line
export const oneBall: Tables = {
  // Lessons: pulling the cue, turning the aim, the fine ruler, a thin hit into the only open pocket.
  '1_1_011': oneShot([50, 49.5], [[50, 51]], [[50, 59]], { dragPowerTip: 1, ...ALL_LOCKS }),
  '1_1_007': oneShot([50, 42.5], [[50, 51]], [N], { dragPowerTip: 1, ...ALL_LOCKS }),
  '1_1_001': oneShot([57, 53], [[61.5, 54.5]], [NE], { aimTip: 1, ...ALL_LOCKS }),
  '1_1_006': oneShot([42, 50], [[49, 55.5]], [N], { accTip: 1, ...LOCKS }),
  '1_3_012': oneShot([42, 44], [[47.5, 45]], [N], { blocks: pocketsBut(N), aimAng: -3.1453838090602653, powerGuide: 1, accTip: 1, masterTip: 1, ...LOCKS }),
  '1_3_013': oneShot([37, 50], [[62, 54.5]], [NE], { masterTip: 2, ...LOCKS }),
  // The first moving coins: one swings along the line of the shot, one circles the ball.
  f_1_002: oneShot([50, 55.5], [[50, 43]], [], { movers: [swinging([50, 53], [50, 47], [50, 45])], aimAng: 1.5427087239033732, ...ALL_LOCKS }),
  f_1_001: oneShot([60, 50], [[62.5, 45]], [SE], { movers: [circling([62.5, 45], 2, PI, -0.03)], ...ALL_LOCKS }),

  '1_1_002': oneShot([42, 46], [[58, 54]], [NE]), // The long diagonal
  '1_1_003': oneShot([34.5, 50], [[47, 54]], [N]), // From the end cushion into the side
  '1_1_008': oneShot([38, 50], [[49, 50]], []), // Any pocket will do
  '1_1_009': oneShot([47, 55], [[40, 57.5]], [NW]), // Down the rail
  '1_2_001': oneShot([44, 46], [[60, 46]], [SE]), // Half a ball
  '1_2_003': oneShot([58, 42.5], [[50, 52]], [N]), // Across the table, off the cushion
  '1_2_004': oneShot([58, 45], [[65.5, 53]], [NE]), // Up the end rail
  '1_2_008': oneShot([44, 50], [[50, 46]], [S], { masterTip: 1 }), // A thin cut into the side
  '1_2_009': oneShot([54, 49], [[41, 42.5]], [SW], { dragTip: 1 }), // A rail ball far away
  '1_2_010': oneShot([52, 57.5], [[39, 53]], [NW], { masterTip: 1 }), // Cut back into the corner
  '1_3_001': oneShot([56, 50], [[62, 57.5]], [NE]), // Steeply onto a rail ball
  '1_3_002': oneShot([65.5, 50], [[44, 48]], [SW]), // The length of the table
  '1_3_003': oneShot([44, 52], [[34.5, 47]], [SW]), // Frozen on the end cushion
  '1_3_004': oneShot([34.5, 49], [[50, 53]], [N]), // Almost a right angle
  '1_3_005': oneShot([45, 50], [[55, 57.5]], [NE]), // The whole rail to run
  '1_3_006': oneShot([56, 44], [[58, 53]], [NE]), // Away from the pocket
  '1_3_007': oneShot([65.5, 47], [[53, 46]], [S]), // A narrow angle into the side
  '1_3_008': oneShot([55, 49], [[65.5, 46]], [SE]), // A graze along the end rail
  '1_3_009': oneShot([60, 57.5], [[38, 42.5]], [SW]), // From cushion to cushion

  // Moving coins ask for the right moment as well.
  '1_1_005': oneShot([35.5, 42.5], [[58, 42.5]], [SE], { movers: [circling([58, 42], 2.5, PI, -0.02, [0, PI])] }),
  '1_1_010': oneShot([37.5, 56.5], [[40, 53.5]], [S], { movers: [circling([50, 42.5], 3, PI, -0.02, [0, PI])] }),
  '1_2_005': oneShot([37, 50], [[44, 50]], [N], { movers: [circling([44, 50], 1.5, PI, -0.05)] }),
  '1_1_004': oneShot([42, 57.5], [[60.5, 53]], [NE], { movers: [swinging([57, 53], [47, 56], [47, 56])] }),
  '1_2_002': oneShot([39, 50], [[58, 57.5]], [NE], { movers: [
    swinging([41.5, 53.5], [43.5, 49.5], [43, 50]), swinging([46, 50.5], [44, 54.5], [48, 50.5]),
    swinging([46.5, 55.5], [48.5, 51.5], [45.5, 56.5]), swinging([51, 52.5], [49, 56.5], [48, 50.5]),
  ] }),
  '1_2_006': oneShot([42, 57], [[42, 50]], [SW], { movers: [circling([34.5, 42.5], 1.5, PI / 2, -0.02, [0, PI / 2])] }),
  '1_2_007': oneShot([42, 45], [[58, 45]], [SE], { movers: [
    walking(THERE_AND_BACK, 0.07), walking(THERE_AND_BACK.map(([x, y]) => [x, 90 - y]), 0.07),
  ] }),
  '1_3_011': oneShot([34.5, 54], [[42, 52]], [S], { movers: [circling([42, 52], 1.5, PI, -0.05)] }),
  '1_2_011': oneShot([34.5, 57], [[37.5, 54]], [NE], { masterTip: 1, movers: [
    circling([37.5, 54], 2, PI, -0.035), circling([49.5, 55.5], 1.5, PI, -0.02),
  ] }),
  '1_3_010': oneShot([34.5, 47], [[49.5, 46]], [S], { movers: [
    circling([34.5, 47], 2, -PI / 2, -0.02, [-PI / 2, PI / 2]), circling([34.5, 47], 2, PI / 2, -0.02, [-PI / 2, PI / 2]),
  ] }),
}
