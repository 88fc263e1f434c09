import { ALL_LOCKS, LOCKS, mirrored, N, NE, NW, pocketsBut, S, SE, SW, type Tables, table } from './table.ts'

/** Two balls: the first shot has to leave a second one. From set to set more of them lie on a cushion. */
// biome-ignore format: one stage a line
const originals: Tables = {
  '2_1_001': table([42, 50], mirrored([48, 53.5]), [N, S]), // One for each side pocket
  '2_1_002': table([39.5, 50], [[44.5, 50], [55, 50]], [NE], { blocks: pocketsBut(NE) }), // One pocket is open
  '2_1_003': table([38, 50], mirrored([58, 54]), [NE, SE]), // Two long ones
  '2_1_004': table([50, 42.5], [[58, 42.5], [42, 42.5]], [SE, SW], { shield: 2 }), // Both ways along the rail
  '2_1_005': table([47, 51.5], [[51.5, 53], [63, 45]], [NE, SE], LOCKS), // Roll on towards the second
  '2_1_006': table([50, 50], [[63, 55], [37, 45]], [NE, SW], LOCKS), // Opposite corners
  '2_1_007': table([52, 51], [[57, 53.5], [62, 56]], [NE]), // In single file
  '2_1_008': table([38.5, 48.5], [[43.5, 50.5], [39.5, 54]], [NE, NW], LOCKS), // A long one and a short one
  '2_1_009': table([50, 55], [[44, 48], [56, 48]], [SW, SE]), // A fork
  '2_1_010': table([40, 45], [[47, 53.5], [60, 45]], [N, SE]), // Side, then corner
  '2_1_011': table([56, 50], [[61, 54], [52, 45]], [NE, S]), // Stop dead and turn round
  '2_1_012': table([46, 50], mirrored([36, 56]), [NW, SW]), // Two hangers at one end
  '2_1_013': table([45, 53], [[49, 47], [40, 47]], [S, SW]), // Neighbouring pockets
  '2_1_014': table([50, 50], [[52, 54], [48, 46]], [N, S]), // A pinwheel
  '2_1_015': table([50, 50], [[52, 51], [48, 49]], [NE, SW]), // All on the diagonal
  '2_1_016': table([41, 49], [[48, 44.5], [61, 55]], [S, NE]), // Off the cushion and up the table
  '2_1_017': table([50, 50], [[50, 52], [50, 48]], [N, S], { shield: 2 }), // All between the side pockets
  '2_1_018': table([50, 50], [[50, 52], [58, 45]], [[50, 59], SE], { dragPowerTip: 1, ...ALL_LOCKS }),

  '2_2_001': table([52, 50], mirrored([60, 57.5]), [NE, SE]), // One on each rail
  '2_2_002': table([44, 48], [[38, 42.5], [58, 53]], [SW, NE]), // Out of the corner and back
  '2_2_003': table([55, 52], [[65.5, 54], [43, 46]], [NE, SW]), // The end rail first
  '2_2_004': table([50, 53], [[62, 57.5], [57, 57.5]], [NE]), // A queue on the rail
  '2_2_005': table([46, 48], [[49, 54], [59, 45.5]], [N, SE]), // Drift to the second
  '2_2_006': table([50, 46], [[39, 55], [61, 55]], [NW, NE]), // A wide V
  '2_2_007': table([50, 50], [[58, 57.5], [42, 42.5]], [NE, SW]), // Opposite rails
  '2_2_008': table([34.5, 46], [[46, 53], [57, 46.5]], [N, SE]), // Starting on the cushion
  '2_2_009': table([58, 47], [[62, 44.5], [40, 57.5]], [SE, NW]), // The easy one leads away from the other
  '2_2_010': table([54, 50], mirrored([61, 51.5]), [NE, SE]), // Twins that part ways
  '2_2_011': table([43, 54], [[50, 47], [34.5, 46]], [S, SW]), // Side pocket, then the end rail
  '2_2_012': table([44, 53], [[50, 44.5], [50, 47.5]], [S]), // Stacked before the side pocket
  '2_2_013': table([62, 55], [[45, 47], [38, 52]], [SW]), // Both far away
  '2_2_014': table([50, 48], [[60, 52], [63, 47]], [NE]), // Either of them may fetch the coin

  '2_3_001': table([50, 50], [[65.5, 46], [34.5, 54]], [SE, NW]), // Both end rails
  '2_3_002': table([50, 46], [[58, 42.5], [65.5, 54]], [SE, NE]), // Round the corner
  '2_3_003': table([47, 57.5], [[39, 51], [59, 48]], [SW, SE]), // Down from the cushion
  '2_3_004': table([52, 48], [[56, 57.5], [44, 42.5]], [NE, SW]), // Long runs along the rails
  '2_3_005': table([58, 50], mirrored([65.5, 53]), [NE, SE]), // Back to back on the end rail
  '2_3_006': table([38, 50], [[44, 50], [47, 50]], [N, S]), // One hides the other
  '2_3_007': table([60, 53], [[52, 55], [34.5, 48]], [N, SW]), // A thin cut carries the cue ball to the far rail
  '2_3_008': table([65.5, 56], [[55, 49], [45, 57.5]], [S, NW]), // Out of the jaws
  '2_3_009': table([45, 45], [[37, 53], [63, 50]], [NW, SE]), // As far apart as can be
  '2_3_010': table([42, 42.5], [[60, 42.5], [60, 55]], [SE, NE]), // Past the side pocket
  '2_3_011': table([50, 54], [[43, 57.5], [54, 46]], [NW, S]), // Rail ball, then across
  '2_3_012': table([39, 47], [[50, 50], [64, 52]], [N, NE]), // The centre spot
  '2_3_013': table([34.5, 44], [[57, 42.5], [65.5, 55]], [SE, NE]), // Everything on a cushion
}

/** Copies of three tables that also point at the hit-point button. */
const spinTipCopies = ['2_1_004', '2_1_015', '2_1_017'].map(code => [
  `${code}_2`,
  { ...originals[code], spinTip: 1 },
])

export const twoBalls: Tables = { ...originals, ...Object.fromEntries(spinTipCopies) }
