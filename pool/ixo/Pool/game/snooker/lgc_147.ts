import type { Ixo } from '../ixo.ts'
import type { AimedStroke } from '../rules/shotHooks.ts'
import type { StartVO } from '../screen.ts'
import { getInitScore, type Position } from './position.ts'
import { Saves } from './saves.ts'
import { SoloSnooker } from './soloSnooker.ts'
import { MAXIMUM, UNDOS } from './table.ts'

/** The 147 challenge. Each turn is stored, so that a frame survives a reload and shots can be taken back. */
class lgc147 extends SoloSnooker {
  /** 1 once the undos have been refilled in this attempt. */
  hasResetUndo: 0 | 1 = 0

  get #stage(): StartVO & { codeName?: string } {
    return this.ixo.uiGameUI.startVO
  }
  get #saves() {
    return new Saves(this.page, this.#stage.codeName ?? '')
  }

  /** A layout starts with the points that a maximum break has at that position. */
  protected startFrom(position: Position) {
    const { round, undoCount = UNDOS, hasResetUndo = 0 } = position
    this.layOut(position)
    if (round === undefined) this.playerScores[0] = MAXIMUM - getInitScore(position)
    this.curRound = round ?? 0
    this.undoCount = undoCount
    this.hasResetUndo = hasResetUndo
  }

  override resetGame() {
    super.resetGame()
    this.hasResetUndo = 0
    this.forgetSaved()
  }
  /** Deletes the saved position, so that the stage starts from its layout again. */
  forgetSaved() {
    this.#stage.saved = null
    this.#saves.write(null)
  }

  protected override readRound() {
    const { undoCount, hasResetUndo } = this
    return { ...super.readRound(), undoCount, hasResetUndo }
  }
  override getRoundSnap() {
    const { undoCount, hasResetUndo, curRound: round, shootVO } = this
    return {
      ...super.getRoundSnap(),
      undoCount,
      hasResetUndo,
      ixoId: this.appEnv.userActLogs.ixoId,
      round,
      shootVO,
    }
  }

  /** `isStart`: the first turn since the stage was opened or reset. It does not change the position to resume. */
  override logAimStart(isStart = false) {
    super.logAimStart()
    const position: Position = this.getRoundSnap()
    if (!isStart) {
      this.#stage.saved = position
      this.#saves.write(position)
    }
    this.undoVO = this.curUndoVO
    this.curUndoVO = position
    this.#saves.write(position, this.curRound)
  }
  override saveShootVO(shootVO: AimedStroke) {
    const position = this.#saves.read(this.curRound)
    if (position) this.#saves.write({ ...position, shootVO }, this.curRound)
  }
  /** Called when a shot was judged. */
  nextRound() {
    this.curRound++
    this.shootVO = undefined
  }

  /** The position before the last shot, if there is one. */
  get undoTarget() {
    return this.curRound > 0 ? this.#saves.read(this.curRound - 1) : null
  }
  override undoGame(): 0 | 1 {
    const position = this.undoTarget
    if (!position || this.undoCount <= 0) return 0
    this.undoTo(position)
    this.curRound--
    return 1
  }
  resetUndoCount() {
    this.undoCount = UNDOS
    this.userUndoCount = 0
    this.hasResetUndo = 1
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgc147: lgc147
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgc147', new lgc147(ixo))
