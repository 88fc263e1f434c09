import type { MiniGameStage } from '../story/miniGameStage.ts'
import type { BallMap } from './pieces.ts'

/** What the launcher deals. A `color` of 0 to 6 is the map's colour 1 to 7, 7 a stone, 16 a bomb, 17 a laser. */
export interface BallSet {
  /** It ends when the game has dealt so many balls in all; never, when not above 0. */
  readonly num: number
  readonly balls: readonly { readonly color: number; readonly rate: number }[]
}

export type PuzzleRule = MiniGameStage['rule'] & {
  map?: BallMap
  /** Rows by which the field starts pulled back; by default all but the last five. */
  initPos?: number
  ballSets?: readonly BallSet[]
  /** Factor of all points. */
  scoreUnit?: number
  /** Pop grid without a map: colours at the start, and of the balls that follow. */
  colorNum?: number
  newColorNum?: number
}

/** A stage of the ball shooter, the pop grid or the odd ball. */
export interface PuzzleStage extends MiniGameStage {
  rule: PuzzleRule
  /** How far the field goes back after a pop, and forward after a miss. */
  lineSub?: number
  lineAdd?: number
}
