/** Pockets 0 and 1 at the head of the table, 2 and 3 in the middle, 4 and 5 at the foot; even ones at low y. */
export interface Pockets {
  holePos: number[][]
  /** Where a dropping ball is drawn to. */
  holeCPos: number[][]
  /** Unit normals into the table. */
  holeNms: number[][]
}

const HEIGHT = 0.55
const SLANT = Math.SQRT1_2

/** `out`: how far the middle pockets lie beyond the line of the corner ones. */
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
