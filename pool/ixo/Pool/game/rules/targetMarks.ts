/*
 * Holds one mark per aimable ball and replaces the whole set at each `show`; a mark keeps the
 * ball's x and y from that moment, as nothing here moves it later.
 */
import type { Placed } from '#host/scene/types.ts'
import { onTable, type RuleLogic } from './types.ts'

/** Rings on the cloth under the balls that the player may aim at. */
export class TargetMarks {
  readonly #marks: Placed[] = []

  constructor(private readonly logic: RuleLogic) {}

  show(numbers: readonly number[], height: number) {
    const { gameEnv, stage, balls } = this.logic
    this.clear()
    if (!gameEnv.defBallMark) return
    for (const ball of numbers.map(n => balls[n]).filter(onTable)) {
      const [x, y] = ball.getPos()
      const mark = stage.addLargeObj(gameEnv.defBallMark, [x, y, height], 0)
      mark.setColor([1, 1, 1, 0.75])
      this.#marks.push(mark)
    }
  }
  clear() {
    // `splice(0)` empties the list while handing over its marks, so a repeated `clear` finds none.
    for (const mark of this.#marks.splice(0)) mark.signAsDead()
  }
}
