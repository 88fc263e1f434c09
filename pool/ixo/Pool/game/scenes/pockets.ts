/** Pockets 0 and 1 at the head of the table, 2 and 3 in the middle, 4 and 5 at the foot; even ones at low y. */
export interface Pockets {
  holePos: number[][]
  /** The points to which falling balls are drawn. */
  holeCPos: number[][]
  /** Unit vectors from the pockets into the table. */
  holeNms: number[][]
}

const HEIGHT = 0.55
const SLANT = Math.SQRT1_2

/** `out` is how far the middle pockets lie outside the line of the corner pockets. */
function pockets(out = 0): Pockets {
  const result: Pockets = { holePos: [], holeCPos: [], holeNms: [] }
  for (const side of [-1, 0, 1]) {
    for (const row of [-1, 1]) {
      result.holePos.push([50 + 16 * side, 50 + row * (side ? 8 : 8 + out), HEIGHT])
      result.holeCPos.push([50 + 17 * side, 50 + 9 * row, HEIGHT])
      result.holeNms.push(side ? [-side * SLANT, -row * SLANT, 0] : [0, -row, 0])
    }
  }
  return result
}
export const poolPockets = () => pockets()
export const snookerPockets = () => pockets(0.18)
