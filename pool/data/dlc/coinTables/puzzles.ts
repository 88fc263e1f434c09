import { mirrored, N, NE, NW, oneShot, type Point, row, SE, SW, type Tables } from './table.ts'

/** Distance between the centres of two balls that touch. */
const TOUCHING = 1.11

/**
 * A ball, and a second that touches it on its line to a pocket. However the first is hit, the second runs there, and
 * the first leaves at a right angle: the trick is to stand where that leads to another pocket.
 */
function pair([x, y]: Point, [toX, toY]: Point): Point[] {
  const [dx, dy] = [toX - x, toY - y]
  const share = TOUCHING / Math.sqrt(dx * dx + dy * dy)
  return [
    [x, y],
    [x + dx * share, y + dy * share],
  ]
}
/** Two pairs side by side, which one hit sends to four pockets. */
const BUTTERFLY = mirrored([55, 50.9], [55.92, 51.52])

/** Trick shots: every ball has to drop with one stroke. */
// biome-ignore format: one stage a line
export const puzzles: Tables = {
  // Follow the coins through the pair
  m_1_001: oneShot([47, 50], pair([58, 50], NE), [[52, 50], ...mirrored([61, 53], [64, 56])]),
  // Through the gap onto a pair
  m_1_002: oneShot([42.5, 50], [[58.166187, 49.951424], [58.95, 49.16]], [], { bombs: [...row([50, 44], [50, 48], 3), ...row([50, 52.5], [50, 56.5], 3)] }),
  // A pair for the side pockets, between two walls
  m_1_003: oneShot([36.5, 50], pair([41.5, 50], N), [], { bombs: [...mirrored([40.5, 54], [40.5, 56]), ...row([58, 46], [58, 54], 5)] }),
  // Both pockets of one side
  m_1_004: oneShot([42, 44], pair([41.8, 50.4], NW), [], { bombs: row([42, 54], [42, 56], 2) }),
  // Graze the first, and run down the lane to the second
  m_1_005: oneShot([44, 52], [[50, 57], [65, 57]], [], { bombs: row([52, 53], [62, 53], 6) }),
  // A pair, and the cue ball fetches the third
  m_1_006: oneShot([52, 52], [...pair([58, 50], NE), [50, 42.8]], [], { bombs: row([62, 48], [62, 52], 3) }),
  // Full between the front two
  m_1_007: oneShot([52, 50], BUTTERFLY, []),
  // Straight between four bombs
  m_1_008: oneShot([38, 44], [[62, 56]], [], { bombs: [[43, 49], [48, 46.5], [53, 54], [58, 51.5]] }),
  // The pair is walled in: go by the cushion
  m_1_009: oneShot([46, 50], pair([59, 54], SE), [], { bombs: row([52, 44], [52, 52], 5) }),
  // The first ball pots the second and follows it
  m_1_010: oneShot([51, 50.5], [[56, 53], [65, 57.5]], [], { bombs: [...row([56, 55.5], [60, 57.5], 3), ...row([58, 51.5], [64, 54.5], 4)] }),
  // Off one ball onto a pair
  m_1_011: oneShot([44, 50], [[50, 44.5], ...pair([59.2, 45.6], NE)], []),
  // At full speed
  m_1_012: oneShot([50, 50], pair([42, 50], NW), [[46, 50], ...mirrored([38, 54])], { powerGuide: 1 }),
  // Squeeze between the two
  m_1_013: oneShot([42, 50], mirrored([46, 50.95]), [], { bombs: mirrored(...row([42, 53], [45, 56], 3), [54, 54]) }),
  // Two go up the diagonal, and the cue ball draws back down it
  m_1_014: oneShot([46, 48], [[48, 49], [65, 57.5], [35, 42.5]], [], { bombs: [...row([40, 48], [58, 57], 4), ...row([42, 43], [60, 52], 4)] }),
  // Along the end cushion from corner to corner
  m_1_015: oneShot([43, 54], [[35.3, 57.4], [35.3, 43.1]], [], { bombs: [...row([39, 51], [39, 43], 5), ...row([41, 51], [45, 51], 3)] }),
  // Glance off one pair onto the next
  m_1_016: oneShot([37, 47], [...pair([41.5, 50], N), ...pair([58, 50], SE)], [], { bombs: mirrored([54, 55], [57, 55]) }),
  // Over two walls onto a pair
  m_1_017: oneShot([40, 50], pair([58, 50], NE), [], { bombs: [...row([44, 44], [44, 56], 7), ...row([46, 44], [46, 56], 7)] }),
  // A pair for the side pockets, a pair for the corners, and a hanger
  m_1_018: oneShot([39, 48], [...pair([41.7, 50.2], N), ...pair([57.8, 50], SE), [65.6, 57.6]], [], { bombs: mirrored([42, 56], [56, 55]) }),
  // One of the pair clears its pocket first
  m_1_019: oneShot([58, 44], [...pair([58.2, 50.4], N), [65.4, 57.5]], [], { bombs: [[58, 54], [58, 56], [55, 47], [53, 49], [61, 47], [63, 49]] }),
  // Both of the pair do
  m_1_020: oneShot([50, 50], [...pair([42, 50], SW), ...mirrored([34.5, 57.5])], [], { bombs: [...row([36, 48], [36, 52], 3), ...mirrored([45, 53], [47, 53])] }),
  // Both side pockets, there and back
  m_1_021: oneShot([50, 53], mirrored([50, 57]), [], { bombs: mirrored([47, 52], [53, 52]) }),
  // The butterfly, with a hanger in the way of one wing
  m_1_022: oneShot([52, 50], [...mirrored([55, 50.9], [55.93, 51.5]), [65.2, 57.5]], [], { bombs: [...mirrored([56, 56], [58, 56]), ...row([63, 48], [63, 52], 3)] }),
}
