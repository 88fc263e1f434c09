import { mirrored, N, NE, NW, row, S, SE, SW, type Tables, table } from './table.ts'

const FAR_RAIL = [...mirrored([65.5, 56]), [65.5, 50] as const]

/** Three balls: groups near the cue ball, then balls on the cushions, then lines that point at a pocket. */
// biome-ignore format: one stage a line
export const threeBalls: Tables = {
  '3_1_001': table([42, 50], row([48, 54], [48, 46], 3), [N, S, SW]), // A column
  '3_1_002': table([42, 50], row([47, 50], [53, 50], 3), [N, S, NE]), // A row, each behind the other
  '3_1_003': table([50, 50], [[50, 43], [62.5, 42.5], [37.5, 42.5]], [SE, S, SW]), // The three pockets of one side
  '3_1_004': table([42, 50], row([46, 46], [52, 52], 3), [S, N, NE]), // A diagonal
  '3_1_005': table([42, 50], [[47, 50], ...mirrored([49, 51.5])], [N, S, SE]), // A small triangle
  '3_1_006': table([50, 50], [[50, 54], [54, 48], [46, 48]], [N, SE, SW]), // Three spokes, all straight
  '3_1_007': table([42, 50], [...mirrored([39, 53]), [46, 50]], [NW, SW, NE]), // Surrounded
  '3_1_008': table([50, 50], row([45, 53], [55, 53], 3), [NW, N, NE]), // A fan
  '3_1_009': table([42, 50], row([56, 53], [56, 47], 3), [NE, SE, N]), // A column beyond the side pockets
  '3_1_010': table([42, 50], [[39, 53.5], [48, 55], [57, 54]], [NW, N, NE]), // A walk along one side
  '3_1_011': table([42, 50], [[39, 53], [45, 47], [48, 44]], [NW, S, SE]), // The cue ball is part of the line
  '3_1_012': table([50, 50], [...mirrored([63, 55]), [37, 45]], [NE, SE, SW], { shield: 3 }), // Three corners

  '3_2_001': table([42, 50], [...mirrored([37, 57.5]), [60, 50]], [NW, SW, NE]), // Two on the rails, one far off
  '3_2_002': table([42, 50], row([39, 53], [39, 47], 3), [NW, SW, N]), // A column behind the cue ball
  '3_2_003': table([50, 48], [[40, 42.5], [56, 42.5], [61, 42.5]], [SW, SE]), // All on one rail
  '3_2_004': table([53, 42.5], [[59, 42.5], [65, 42.5], [35, 42.5]], [SE, SW]), // The cue ball too
  '3_2_005': table([42, 50], [...mirrored([48, 56]), [63, 50]], [N, S, SE]), // Both side pockets, then the far end
  '3_2_006': table([50, 50], [[65.5, 54], [34.5, 46], [59, 42.5]], [NE, SW]), // Three cushions
  '3_2_007': table([42, 50], [[57, 57.5], [65.5, 48], [43, 42.5]], [NE, SE, SW]), // Clockwise round the table
  '3_2_008': table([42, 50], [[36, 54], [44, 56], [53, 56]], [NW, N, NE]), // A ball's width off the cushion
  '3_2_009': table([44, 57.5], row([38, 46], [62, 46], 3), [SW, S, SE]), // Each before its pocket
  '3_2_010': table([42, 50], [[61, 57.5], [63, 55], [65.5, 53]], [NE, SE]), // They guard one corner
  '3_2_011': table([54, 50], [...mirrored([63, 56]), [51, 44]], [NE, SE, S]), // Three hangers
  '3_2_012': table([46, 52], [[49.5, 56], [36, 55.5], [37, 44.5]], [N, NW, SW]), // Once round half the table

  '3_3_001': table([34.5, 50], FAR_RAIL, [NE, SE]), // From end to end
  '3_3_002': table([42, 50], row([50, 52], [50, 56], 3), [N, NE, S]), // A line into the side pocket
  '3_3_003': table([56, 48], row([44, 53], [38, 56], 3), [NW, N, SW]), // Only one of the line goes where it points
  '3_3_004': table([48, 46], [[62, 44], [65.5, 52], [65.5, 55]], [SE, NE, N]), // Two share the far rail
  '3_3_005': table([46, 47], row([52, 51], [62, 56], 3), [NE, N, SE]), // Stepping stones
  '3_3_006': table([43, 57.5], row([61, 45.5], [64, 43.5], 3), [SE]), // A tight line into the corner
  '3_3_007': table([42, 50], row([58, 47.5], [64, 43.5], 3), [SE]), // A loose one
  '3_3_008': table([58, 54], row([38, 50], [36, 46], 3), [SW, NW, S]), // A line seen from the side
  '3_3_009': table([34.5, 50], FAR_RAIL, [NE, SE, SW]), // From end to end, and one all the way back

  '3_4_001': table([38, 54], [[58, 50], ...mirrored([59, 50.6])], [NE, SE]), // A rack of three
  '3_4_002': table([62, 50], [[50, 50], [34.5, 50], [55, 57.5]], [S, NW, NE]), // No ball has an easy pocket
}
