import { mirrored, N, NE, NW, oneShot, row, S, SE, SW, type Tables, table } from './table.ts'

const TIP = { spinTip: 1 }

/** Coins that the cue ball reaches only with follow, draw or side, and second balls that it reaches only so. */
// biome-ignore format: one stage a line
export const spin: Tables = {
  // Lessons: guided draw, draw by oneself, a bent path.
  s_1_016: oneShot([48, 47], [[49, 44]], [S, [47, 50], [46, 53]], { spinTip: 2, cuePosGuide: [0.0090905335, 0.9999587] }),
  s_1_002: oneShot([57, 52], [[64.5, 56.5]], [NE, ...row([54.5, 50.5], [49.5, 47.5], 3)], TIP),
  s_1_013: oneShot([38, 50], [[49, 50]], [SE, [46, 52]], { ...TIP, aimAng: 3.1875259869231267 }),
  s_1_014: oneShot([38, 50], [[49, 50]], [SE, [51, 52]], { spinTip: 2, cuePosGuide: [0.009614939822090997, -0.9999537997775607] }),
  s_1_015: oneShot([42, 52], [[57, 52]], [NE, [58.5, 50]], TIP),

  // Position for the second ball.
  s_1_006: table([54.5, 51], [[61.5, 55], [54.5, 42.5]], [NE, SE], TIP),
  s_1_007: table([42, 50], mirrored([49.5, 54.5]), [NE, SE], TIP),
  s_1_008: table([42, 50], mirrored([49.5, 54.5]), [NE, SW], TIP),
  s_1_009: table([54.5, 52], [[62, 55.5], [48.5, 55.5]], [NE, [50, 59]], TIP),
  s_1_010: table([55, 49], [[52, 53.5], [42, 46.5]], [[49.5, 59], [66, 41.5]], TIP),
  s_1_011: table([55.5, 53], [[57.5, 53.5], [57.5, 49.5]], [NE, [50, 41]], TIP),
  s_1_012: table([53.5, 55], [[57, 50], [55.5, 45.5]], [SE, NW], TIP),

  // Long trails of coins.
  s_1_001: oneShot([41.5, 45], [[47.5, 45], [48, 46], [38.5, 44.5]], [SE, N, [44.5, 45], SW], { ...TIP, powerGuide: 1, cuePosGuide: [-0.15151499642266167, 0.9884549458821614] }),
  s_1_003: oneShot([46, 56], [[60, 54]], [NE, [63, 56], ...row([57.5, 54], [51.5, 55], 3), [59, 51], [58, 48], [56.5, 45.5], [54.5, 43.5]], TIP),
  s_1_004: oneShot([46, 57.5], [[58, 57.5]], [NE, [62, 57.5], [54, 57.5], [50, 57.5], [42, 57.5], [38, 57.5]], TIP),
  s_1_005: table([42, 57.5], [[62, 42.5]], [SE, [64.5, 50], [62, 48.5], [60.5, 46], [55.5, 47], [51, 50.5], [46.5, 54]], TIP),
}
