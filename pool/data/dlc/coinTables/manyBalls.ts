import { mirrored, row, type Tables, table } from './table.ts'

/** Figures of four to ten balls, with the coins among them. */
// biome-ignore format: one stage a line
export const manyBalls: Tables = {
  // A cross
  a_4_001: table([50, 50], [[53, 50], [47, 50], ...mirrored([50, 53])], mirrored([64.5, 56.5], [35.5, 56.5])),
  // A square with a cross of coins in it
  a_4_002: table([42, 50], mirrored([55, 53], [61, 53]), [...row([55, 50], [61, 50], 3), ...mirrored([58, 53])]),
  // A net between the side pockets
  a_4_003: table([40, 50], mirrored([50, 52], [50, 55]), mirrored([47, 53.5], [53, 53.5])),
  // A string of beads
  a_4_004: table([38, 50], row([46, 50], [61, 50], 4), row([48.5, 50], [63.5, 50], 4)),
  // A frame: the coins lie on the way down each rail
  a_4_005: table([50, 50], mirrored([58, 57], [42, 57]), mirrored([62, 57], [38, 57])),
  // An arrowhead
  a_5_001: table([40, 50], [[60, 50], ...mirrored([57, 52.5], [54, 55])], [[56, 50], ...mirrored([53, 52], [62, 54])]),
  // A rainbow
  a_5_002: table([50, 46], [[50, 55], [43.5, 50], [46, 53.5], [54, 53.5], [56.5, 50]], [[45.5, 49], [47.5, 51.5], [50, 52.5], [52.5, 51.5], [54.5, 49]]),
  // One for every pocket
  a_6_001: table([42, 50], [...mirrored([63, 55]), [50, 45], [37, 45], [37, 55], [50, 55]], mirrored([65.5, 57.5], [50, 57.5], [34.5, 57.5])),
  // A triangle, and four lanes of coins
  a_6_002: table([42, 50], [[61, 50], ...mirrored([58, 52]), ...row([55, 54], [55, 46], 3)], mirrored(...row([62, 57], [65, 57], 3), ...row([50, 54], [50, 57], 3))),
  // A ring round the cue ball
  a_8_001: table([50, 50], [[56, 50], [44, 50], ...mirrored([50, 55], [54.5, 53.5], [45.5, 53.5])], [[53, 50], [47, 50], ...mirrored([52, 52], [48, 52], [60, 55.5], [40, 55.5])]),
  // A grid
  a_9_001: table([40, 50], [...row([52, 50], [60, 50], 3), ...mirrored(...row([52, 54], [60, 54], 3))], [[48, 50], [63, 50], ...mirrored([54, 52], [58, 52], [63, 56], [50, 56])]),
  // The two diagonals
  a_9_002: table([38, 50], [[50, 50], ...mirrored([54, 52], [58, 54], [46, 52], [42, 54])], [[56, 50], [44, 50], ...mirrored([62, 56], [38, 56], [50, 53], [50, 56])]),
  // All round the cushions
  a_x_001: table([42, 50], [...mirrored([61, 57], [55, 57], [45, 57], [39, 57]), [65, 50], [35, 50]], [...mirrored([61, 54], [55, 54], [45, 54], [39, 54]), [52, 50], [48, 50]]),
}
