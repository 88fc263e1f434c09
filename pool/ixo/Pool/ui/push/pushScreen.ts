import { faultOfLayout } from '#pool/data/dlc/coinLayout.ts'
import { pushLogicOf } from '../../game/push/pushLogic.ts'
import type { MiniGameStage } from '../../game/story/miniGameStage.ts'
import { MiniGameScreen } from '../miniGame/miniGameScreen.ts'
import type { Award } from '../story/scoreQueue.ts'

/** Base of the screens for tap stages and gravity stages. */
export abstract class PushScreen extends MiniGameScreen {
  protected get logic() {
    return pushLogicOf(this.ixo)
  }
  protected override barAtBottom() {
    return false
  }
  protected override faultOfStage({ rule }: MiniGameStage) {
    return faultOfLayout(rule)
  }
  protected override loadTable() {
    this.ixo.gameEnv.init(1)
  }

  protected override scoreText(score: number) {
    return this.ixo.txtLib.ZUVOziv.杆数得分(this.logic.curShot, score)
  }
  /**
   * Shows the score of the rules instead of adding up the pop-ups. A sum would differ from it, since no score falls
   * below 0, and pop-ups can overtake each other.
   */
  protected override scoreFxShow(award: Award) {
    super.scoreFxShow(award)
    this.updateScore()
  }
  protected override scoreFxDone() {
    const { newRndVO } = this.logic
    if (newRndVO.gameEnd) this.showOverState(newRndVO)
  }
  protected override isWonByRules() {
    return true
  }

  /** Called after a stroke with the cue, which only some modes have. */
  override chooseNewRoundState() {
    const { newRndVO: vo } = this.logic
    if (this.startVO.timeLimit && !vo.gameEnd && this.clock.isUp) {
      this.timeUp()
      return
    }
    this.queueShot(vo)
    this.roundStart()
    this.stopPlay()
    this.queue.whenDone(() => (vo.gameEnd ? this.showOverState(vo) : this.enterPlay()))
  }
  protected override addComboCoin() {
    this.logic.addCoin(-1, null, 1)
  }
}
