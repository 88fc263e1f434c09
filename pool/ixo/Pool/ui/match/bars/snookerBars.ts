/*
 * Gives an `Ixo` its own factory for ball bars, which the default export sets. The bars it makes
 * leave the icons to `SnookerRows` and write the scores themselves, reading both from the same
 * snooker logic at each `show`.
 */
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { SnookerLogic } from '#pool/ixo/Pool/game/snooker/snookerLogic.ts'
import type { BallBars, BarItems } from './ballBars.ts'
import { SnookerRows, snookerIcon } from './snookerRows.ts'

/** The ball bar of a snooker match, and both players' scores. */
class SnookerBars implements BallBars {
  readonly #rows: SnookerRows

  constructor(
    private readonly logic: SnookerLogic,
    private readonly items: BarItems,
  ) {
    this.#rows = new SnookerRows(logic, items.boxAllBall)
  }

  show() {
    const { logic } = this
    const { boxLBalls, boxRBalls, topBox } = this.items
    const { hudScore, txtScore1, txtScore2, txtSubScore1, txtSubScore2 } = topBox
    const { snooker } = logic.ixo.txtLib
    this.#rows.show()
    // Snooker draws only in `boxAllBall`, so the bars for the players' groups stay hidden.
    boxLBalls.setDisplay(0)
    boxRBalls.setDisplay(0)
    hudScore.setDisplay(1)
    txtScore1.setText(logic.playerScores[0])
    txtScore2.setText(logic.playerScores[1])
    // The break belongs to the player at the table, the remaining points to his opponent.
    const [own, other] = logic.curPlayerIdx ? [txtSubScore2, txtSubScore1] : [txtSubScore1, txtSubScore2]
    own.setText(snooker.单杆分数(logic.curCueScore))
    other.setText(snooker.剩余分数(logic.getScoreLeft()))
  }
  /** Shows the scores again, which now include the last shot. */
  showFinal() {
    this.show()
  }
  cssBall(pos: readonly number[], ball: number) {
    return snookerIcon(30, pos, ball)
  }
  ballDroped(ball: number) {
    this.#rows.ballDroped(ball)
  }
}

export default (ixo: Ixo) => {
  // `lgcSnk` is read when the bars are created, not when the factory is set.
  ixo.createBallBars = items => new SnookerBars(ixo.lgcSnk, items)
}
