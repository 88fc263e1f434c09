import type { MiniGameStage } from '../story/miniGameStage.ts'
import type { BallMap } from './pieces.ts'

/** Balls that the launcher deals. A `color` of 0 to 6 is the map's colour 1 to 7, 7 a stone, 16 a bomb, 17 a laser. */
export interface BallSet {
  /** The set ends when the game has dealt this many balls in all. At 0 or below it never ends. */
  readonly num: number
  readonly balls: readonly { readonly color: number; readonly rate: number }[]
}

export type PuzzleRule = MiniGameStage['rule'] & {
  map?: BallMap
  /** Number of rows by which the field is pulled back at the start; by default all but the last five. */
  initPos?: number
  ballSets?: readonly BallSet[]
  /** Factor for all points. */
  scoreUnit?: number
  /** Number of colours at the start of a pop grid without a map. `newColorNum` is for the balls that follow. */
  colorNum?: number
  newColorNum?: number
}

/** A stage of the ball shooter, the pop grid or the odd ball. */
export interface PuzzleStage extends MiniGameStage {
  rule: PuzzleRule
  /** How far the field moves back after a pop. `lineAdd` is how far it advances after a miss. */
  lineSub?: number
  lineAdd?: number
}
