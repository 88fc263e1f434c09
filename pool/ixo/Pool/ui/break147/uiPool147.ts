/*
 * Runs the 147 challenge on top of the shared break screen. Laying the table picks the saved
 * position or else the stage's own layout. After a shot the logic works out the next round, and
 * the base class then either goes on, with a line about beaten players, or shows the result with a
 * summary. Undos draw on the logic's count; when it is used up, a refill can be offered.
 */
import type { Item } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Position } from '../../game/snooker/position.ts'
import { asPosition } from '../../game/snooker/saves.ts'
import { BLACK, On, pointsOf } from '../../game/snooker/table.ts'
import type { StageOverVO } from '../match/result.ts'
import { show147Summary } from '../result/summary147.ts'
import { rateOfScore, rateOfWin } from './beatRate.ts'
import { BreakScreen } from './breakScreen.ts'

/** The screen of the 147 challenge. A stage goes on from where it was left. Undos can be refilled once in an attempt. */
export class uiPool147 extends BreakScreen {
  protected readonly logic = this.ixo.lgc147
  /** The saved position from which this attempt has started. */
  #resumed: Position | null = null

  protected override layTable(kind: number) {
    // This must be set before the base lays the table. Without a saved position, undefined and not
    // null is passed on, so that the base's default applies, which is the stage's own layout.
    this.#resumed = asPosition(this.startVO.saved)
    this.startVO.saved = this.#resumed
    super.layTable(kind, this.#resumed ?? undefined)
    if (this.#resumed) this.showInfo(this.ixo.txtLib.ZUVOziv.存储关卡)
  }
  protected override startFields() {
    return { oldIxoId: this.#resumed?.ixoId }
  }
  override roundStart() {
    this.logic.logAimStart(true)
  }
  protected override showStage() {
    super.showStage()
    const { player1, player2 } = this.startVO.subGame?.def ?? {}
    if (player1 && player2) this.item('PveStageNum').setText(`${player1} vs ${player2}`)
  }

  override chooseNewRoundState() {
    const { logic } = this
    // The base reads `newRndVO` for the score and for the end of the game, so the round must be
    // worked out first.
    logic.nextRound()
    if (logic.newRndVO.gameEnd) logic.forgetSaved()
    super.chooseNewRoundState()
  }
  protected override nextTurn() {
    const { playerScores, userUndoCount } = this.logic
    this.hud.showBeaten(rateOfScore(this.startVO.rule, playerScores[0], userUndoCount > 0))
    super.nextTurn()
  }

  protected override summaryOf(result: StageOverVO) {
    const { ixo, logic, page } = this
    const { rule } = this.startVO
    const [score] = logic.playerScores
    // The second rate shows what one more pot would have brought. When any colour may be played,
    // the black stands for it.
    const nextBall = logic.curState === On.anyColour ? BLACK : logic.getTgtBalls()[0]
    const rateAt = (points: number) => rateOfScore(rule, points, !result.starVO[1])
    const rates =
      result.gameResult === 1
        ? { rate: rateOfWin(rule, result.starVO, page.tqz.random()), nextRate: 0 }
        : { rate: rateAt(score), nextRate: rateAt(score + pointsOf(nextBall)) }
    const info = { score, leftBalls: logic.getRoundNumLeft(), ...rates }
    return { fillSummary: (box: Item, delay: number) => show147Summary(ixo, box, delay, result, info) }
  }

  // ----------------------------------------------------------------------------------------------------- undo

  protected override canUndo() {
    return !!this.logic.undoTarget
  }
  protected override canRefill() {
    return !this.logic.hasResetUndo
  }
  /**
   * The base does nothing at a count of 0, so that case is caught here and leads to the offer,
   * provided there is a shot to take back.
   */
  override undoGame(kind?: number) {
    if (this.logic.undoCount > 0) super.undoGame(kind)
    else if (this.canUndo() && this.canRefill()) this.showResetUndoCount(kind)
  }
  /** Offers new undos, for watching a video where there are any. One of them is used at once. */
  showResetUndoCount(kind?: number) {
    const { appEnv, ixo, page } = this
    const { AdSystem: ads, System } = page.tqz
    const refill = () => {
      if (ixo.deadOut) return
      this.logic.resetUndoCount()
      // This goes through `undoGame` again, which takes back the shot once the count is above 0.
      this.undoGame(kind)
    }
    const answered = (button: number) => {
      if (button !== 1) return
      // Where no rewarded video is at hand, agreeing is enough to get the undos.
      if (!ads?.hasRewardedVideo?.()) return refill()
      ads.onRewarded = refill
      ads.showRewardedVideo?.()
    }
    if (System.getProperty('Kestrom')) return refill()
    const { 重置反悔次数: title, 重置反悔次数Info: info, 确定: btn1, 取消: btn2 } = ixo.txtLib
    appEnv.showPmt(appEnv.dlgAsk, { title, info, btn1, btn2, func: answered, funcObj: this })
  }
}

export default (ixo: Ixo) => {
  // A screen class that is already set is kept.
  ixo.uiGameUIClass ??= uiPool147
}
