import { Code, PIECES } from '../pieces.ts'
import type { BallSet } from '../puzzleStage.ts'

const BUILT_IN: BallSet = {
  num: 30,
  balls: [
    { color: 1, rate: 3 },
    { color: 2, rate: 3 },
    { color: 3, rate: 4 },
  ],
}
/** Position of the launcher's colour 0 in the scene's `objs`. */
const FIRST_COLOUR = 28
const STONE = 7

/** Draws the launcher's balls from the sets of a stage. Every game begins with the first set. */
export class Dealer {
  readonly #sets: readonly BallSet[]
  #set = 0
  /** Number of balls dealt from sets that end. */
  #counted = 0

  constructor(
    sets: readonly BallSet[] | undefined,
    readonly random: () => number,
  ) {
    this.#sets = sets?.length ? sets : [BUILT_IN]
  }

  /**
   * Draws the next ball, and returns its position in the scene's `objs`. `fallback` is the colour for a set without
   * weights.
   */
  deal(fallback: number): number {
    const { num, balls } = this.#sets[this.#set]
    let left = this.random() * balls.reduce((sum, { rate }) => sum + rate, 0)
    const drawn = balls.find(({ rate }) => {
      left -= rate
      return left < 0
    })
    if (num > 0 && ++this.#counted >= num) this.#set = Math.min(this.#set + 1, this.#sets.length - 1)
    const code = drawn?.color ?? fallback
    if (code === Code.bomb || code === Code.laser) return PIECES.get(code)?.def ?? code
    return code >= 0 && code <= STONE ? FIRST_COLOUR + code : code
  }
}
