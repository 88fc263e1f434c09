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
/** Scene object of the launcher's colour 0. */
const FIRST_COLOUR = 28
const STONE = 7

/** Draws the launcher's balls from a stage's sets, which it only reads: every game deals from the first set again. */
export class Dealer {
  readonly #sets: readonly BallSet[]
  #set = 0
  /** Draws from sets that end. */
  #counted = 0

  constructor(
    sets: readonly BallSet[] | undefined,
    readonly random: () => number,
  ) {
    this.#sets = sets?.length ? sets : [BUILT_IN]
  }

  /** The scene object of the next ball. `fallback` is the colour for a set without weights. */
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
