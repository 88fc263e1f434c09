import type { Handle } from '#host/types.ts'
import { errorOf } from '../../game/rules/roundCheck.ts'
import { checkPosition, type SnookerLayout } from '../../game/snooker/position.ts'
import type { SoloSnooker } from '../../game/snooker/soloSnooker.ts'
import type { StageRecord, Stars } from '../../game/story/stageRecord.ts'
import { POPUP_GAP, ScorePopups } from '../match/popups.ts'
import type { StageOverVO } from '../match/result.ts'
import { logRound } from '../match/usageLog.ts'
import { Start, StoryScreen } from '../story/storyScreen.ts'
import { BreakHud, breakLayout } from './hud.ts'

export interface BreakStage extends StageRecord {
  rule: SnookerLayout
}

/** How far the message about the last foul moves up, so that it does not cover the result's buttons. */
const BANNER_LIFT = 140

/** Base of the screens in which one player clears a snooker table in a single break, and can take shots back. */
export abstract class BreakScreen extends StoryScreen<BreakStage> {
  protected readonly logName: string = '147'
  protected abstract readonly logic: SoloSnooker
  #hud: BreakHud | null = null
  #popups: ScorePopups | null = null
  #overTimer: Handle = 0
  readonly #bannerPos = [...this.item('InfoFrm').getPos()]

  protected topItems() {
    return breakLayout(() => this.undoGame())
  }
  protected get hud() {
    this.#hud ??= new BreakHud(this.logic, this.uiBox)
    return this.#hud
  }
  /** Whether the player can get new undos after he has used all. */
  protected canRefill() {
    return false
  }
  protected canUndo() {
    return !!this.logic.undoVO
  }

  protected override showStage() {
    super.showStage()
    this.#liftBanner(0)
  }
  #liftBanner(lift: number) {
    const [x, y] = this.#bannerPos
    this.item('InfoFrm').setPos([x, y - lift])
  }
  override updateScore() {
    this.hud.update(this.canRefill())
  }
  override ballDroped(ball: number) {
    this.hud.rows.ballDroped(ball)
  }
  override showButtons() {
    super.showButtons()
    this.hud.showUndo(true)
  }
  override hideButtons() {
    super.hideButtons()
    this.hud.showUndo(false)
    this.hideUndoTip()
  }
  override showUndoTip() {
    this.hud.showUndoTip(this.canUndo() && (this.logic.undoCount > 0 || this.canRefill()))
  }
  override hideUndoTip() {
    this.hud.showUndoTip(false)
  }

  // ------------------------------------------------------------------------------------------------- attempts

  protected override faultOfStage({ rule }: BreakStage) {
    return errorOf(checkPosition, rule)
  }
  /** Gives both seats to the player, since there is no opponent. */
  protected override seatUsers() {
    return [this.ownUser(), this.ownUser()]
  }
  protected override layTable(_kind: number, initState = this.startVO.rule) {
    this.logic.initGame()
    this.logic.initRound({ round: 0, initState })
  }
  protected override clearAttempt() {
    this.ixo.ixoForm.clearTimeout(this.#overTimer)
    this.hideUndoTip()
    super.clearAttempt()
  }
  protected override endPlay() {
    this.ixo.ixoForm.clearTimeout(this.#overTimer)
    super.endPlay()
  }

  override chooseNewRoundState() {
    const { ixo, logic } = this
    const vo = logic.newRndVO
    this.#popups ??= new ScorePopups(ixo, this.uiBox)
    const popups = this.#popups
    ixo.gameEnv.game.setUpdateTime(1)
    logRound(ixo, { sync: 1, gameEnd: vo.gameEnd, score: vo.ballScore })
    popups.waitFX = 0
    popups.showEarned(vo, logic.curCombo)
    this.updateScore()
    if (!vo.gameEnd) {
      this.nextTurn()
      return
    }
    this.item('BtnSpeed').setDisplay(0)
    const pause = popups.waitFX && (popups.waitFX + 1) * POPUP_GAP
    this.#overTimer = ixo.ixoForm.setTimeout(pause, this.showOverState, this)
  }
  protected nextTurn() {
    this.logic.logAimStart()
    this.enterPlay()
    logRound(this.ixo, { sync: 1 })
  }

  override showOverState() {
    const { logic, startVO } = this
    const starVO = this.winStars()
    this.ixo.gameEnv.game.setUpdateTime(0)
    this.gameResult = logic.newRndVO.gameWin ? 1 : -1
    if (this.gameResult === 1) this.recordWin(starVO)
    // The result offers an undo only if one is left or can be had.
    if (logic.undoCount <= 0 && !this.canRefill()) logic.undoVO = logic.curUndoVO = null
    this.#liftBanner(BANNER_LIFT)
    const result = { gameResult: this.gameResult, starVO, stageVO: startVO }
    this.showResult({ ...result, ...this.summaryOf(result) })
  }
  protected recordWin(stars: Stars) {
    this.startVO.subGame?.winGame(...stars)
  }
  /** What the result shows below its stars. */
  protected summaryOf(_result: StageOverVO): Partial<StageOverVO> {
    return {}
  }

  /** `kind` is `Start.retry` when the player undoes his last shot from the result. */
  override undoGame(kind: number = Start.restart) {
    const { logic, startVO } = this
    this.hideUndoTip()
    if (!this.canUndo() || logic.undoCount <= 0) return
    if (kind === Start.retry) this.logEnd()
    this.resumePlay(() => {
      logic.undoGame()
      this.undoAim()
      logic.logAimStart()
    })
    const { codeName, subGame, groupId } = startVO
    const fields = {
      type: kind,
      useUndoCount: logic.userUndoCount,
      codeName,
      stageIdx: subGame?.stageIdx,
      groupId,
    }
    this.appEnv.createUserFBLogVO('UndoGame', fields)
  }
  protected undoAim() {
    this.ixo.stAim.undoGame()
  }
}
