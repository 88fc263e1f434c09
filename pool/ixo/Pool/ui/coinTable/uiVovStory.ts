/*
 * Runs one player's scoring game from shot to shot and ends it as a story stage or as the quick
 * challenge, which a rule with the codeName "Quick" selects. A judged shot reaches
 * chooseNewRoundState, which logs it and then resets a one-shot stage, ends a stage whose time is
 * up, or passes the shot to the queue. Once the queue is done, the score is brought up to date and
 * the next aim or the result follows. The recorder is held both here and in ixo.data, and layTable
 * replaces the two together.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { faultOfLayout } from '#pool/data/dlc/coinLayout.ts'
import { EASE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { dataVCR } from '../../game/replay/dataVCR.ts'
import { SoloLogic } from '../../game/solo/soloLogic.ts'
import type { CoinStage } from '../../game/story/stageRecord.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { logRound } from '../match/usageLog.ts'
import { keepQuickScore, sendQuickTime, syncQuickBest } from '../story/bestScore.ts'
import { COUNTER_Y, shieldLayout } from '../story/scoreLayout.ts'
import { GOLD_FLASH, ScoreScreen } from '../story/scoreScreen.ts'
import { Start } from '../story/storyScreen.ts'

/** Scores above which the quick challenge gives the second and the third star. */
const QUICK_STARS = [500, 1000]

/** The screen of coin tables, shot-limit stages and the quick challenge: the player scores until the table is clear. */
export class uiVovStory extends ScoreScreen {
  protected readonly logName: string = 'VOV'
  /** Recording of this attempt's shots. */
  dataVCR = new dataVCR(this.ixo)
  /**
   * Compared by identity: playing the same stage object again skips the explanation, while a new
   * object brings it back.
   */
  #explained: CoinStage | null = null

  protected get logic() {
    const { gameLogic } = this.ixo
    if (gameLogic instanceof SoloLogic) return gameLogic
    throw new Error(`uiVovStory needs rules for one player, not ${gameLogic.name}`)
  }
  get #isQuick() {
    return this.startVO.rule.codeName === 'Quick'
  }
  protected override get logMode(): string {
    return this.#isQuick ? 'Quick' : 'Story'
  }
  protected override faultOfStage(stage: CoinStage) {
    return faultOfLayout(stage.rule)
  }
  protected override layTable(kind: number) {
    const { ixo } = this
    ixo.gameEnv.effects.clearEffects()
    // chooseNewRoundState logs through the field, so the field and ixo.data must hold the same
    // recorder. A new one for each laid table keeps the shots of earlier attempts out.
    ixo.data.dataVCR = this.dataVCR = new dataVCR(ixo)
    super.layTable(kind)
  }
  protected override bestScore() {
    return this.#isQuick ? syncQuickBest(this.appEnv) : super.bestScore()
  }

  // ------------------------------------------------------------------------------------------------------ HUD

  protected override menuImage() {
    return this.#isQuick ? 'btn_close' : super.menuImage()
  }
  protected override topItems(): ItemDesc[] {
    return [...super.topItems(), shieldLayout(this.ixo.cssLib)]
  }
  override updateScore() {
    super.updateScore()
    const { shieldNum } = this.logic
    const shield = this.item('HudShield')
    // The rule decides whether the counter exists, and the shields left decide how bright it is.
    // With a rule of 2 shields and none left, it stays visible at half opacity and shows 0.
    shield.setDisplay((this.startVO.rule.shield ?? 0) > 0)
    shield.setColor([1, 1, 1, shieldNum > 0 ? 1 : 0.5])
    this.item('TxtShield').setText(shieldNum)
    this.item('TxtShield').setColor([1, 1, 1, shieldNum > 0 ? 1 : 0.5])
  }
  /** Moves the shield counter. While a shot runs, it takes the place of the menu button. */
  #moveShield(y: number) {
    this.item('HudShield')
      .requireAni(0)
      .startAniEx([this.ixo.cssLib.scrW - 50, y], 1, 1, 10)
  }
  override hideButtons() {
    super.hideButtons()
    this.#moveShield(50)
  }
  override showButtons() {
    super.showButtons()
    this.#moveShield(COUNTER_Y)
  }
  override getShield() {
    const ring = this.item('HudShieldFX')
    this.flash(GOLD_FLASH)
    ring.setDisplay(1)
    ring.setScale(1)
    // The fade below leaves the ring transparent, so its opacity must be set again for the next
    // shield.
    ring.setCurShowAlpha(1)
    ring.fadeOut(0, EASE.brake)
  }

  override showMenu() {
    if (this.#isQuick) this.askQuit()
    else super.showMenu()
  }
  protected askQuit() {
    this.askToQuit(() => this.OnQuitPmt(1))
  }

  // ---------------------------------------------------------------------------------------- from shot to shot

  /** Before the first stroke, the character explains rules that the table does not show. */
  protected override enterPlay(turn?: AimEnterVO) {
    const { startVO } = this
    if (startVO.rule.startShow && this.#explained !== startVO) {
      // Must be set before the chat opens, because the chat's callback enters this method again
      // and would otherwise open the chat without end.
      this.#explained = startVO
      this.showChat(() => this.enterPlay(turn))
    } else super.enterPlay(turn)
  }

  protected override addComboCoin() {
    this.logic.addCoin(-1, null, 1)
  }
  override shotJudged() {
    this.chooseNewRoundState()
  }
  override chooseNewRoundState() {
    const { ixo, logic, queue, dataVCR } = this
    const { timeLimit = 0, rule } = this.startVO
    const { newRndVO: vo, roundLog } = logic
    if (roundLog) dataVCR.logicRoundLog(dataVCR.curRound, roundLog)
    logRound(ixo, { gameEnd: vo.gameEnd, score: vo.shotScore })
    // A one-shot stage that goes on is reset at once, so neither the time limit nor the queue
    // plays a part in it.
    if (rule.isOST && !vo.gameEnd) {
      this.resetGame(Start.oneShot)
      return
    }
    // Time is checked between shots, so a shot that is under way when it runs out is still judged.
    // If that shot ends the game, its own result counts and not the timeout. A limit of 0 means
    // none.
    if (timeLimit > 0 && !vo.gameEnd && this.clock.isUp) {
      this.showOverState(vo, true)
      return
    }
    this.queueShot(vo)
    this.roundStart()
    ixo.switchState(null, 1)
    queue.whenDone(() => {
      this.updateScore()
      if (vo.gameEnd) this.showOverState(vo)
      else this.enterPlay(vo.placeCue ? { placeCue: 1, pickUp: vo.pickUpCue } : {})
    })
  }

  // ------------------------------------------------------------------------------------------------------ end

  override showOverState({ winner }: { winner?: string | null }, timedOut = false) {
    const { startVO } = this
    // A timeout is a loss whatever the rest says. Otherwise checkWin decides, and the winner is
    // compared with the computer player just where checkWin is missing or gives null or undefined.
    if (this.#isQuick) this.#endQuick()
    else this.endStage(!timedOut && !!(startVO.checkWin?.() ?? winner !== startVO.aiUser?.userId))
  }
  /** Ends the quick challenge, which cannot be lost. */
  #endQuick() {
    const speed = this.freeze()
    const score = this.showScore
    const best = keepQuickScore(this.appEnv, score)
    sendQuickTime(this.appEnv, this.clock.seconds)
    // The limits themselves are not enough: 500 gives [0, 0], 501 gives [1, 0] and 1001 gives [1,
    // 1].
    const [second, third] = QUICK_STARS.map(least => (score > least ? 1 : 0))
    Object.assign(this.logic.playerBages[0], {
      quickScore: score,
      quickTime: this.clock.seconds,
      newRecord: best.getHiScore,
    })
    const title = this.appEnv.cssLib.txt.games.限时赛
    this.showResult({ gameResult: 1, title, starVO: [second, third], score, speed, ...best })
  }
}

export default (ixo: Ixo) => {
  // Keeps a class that is already registered, so the first screen to register wins.
  ixo.uiGameUIClass ??= uiVovStory
}
