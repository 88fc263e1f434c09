import type { TQZRandom } from '#host/types.ts'
import { type Checked, decimal, object, optional } from '#protocol/check.ts'
import type { Ixo } from '../ixo.ts'
import { errorOf } from '../rules/roundCheck.ts'
import type { RoundStateVO } from '../rules/types.ts'
import { perSeat, scoreFields } from './position.ts'
import { SnookerLogic, type SnookerShot } from './snookerLogic.ts'
import { PINK, spotOf } from './table.ts'

const [PINK_X] = spotOf(PINK)
/** The computer ends a frame that can no longer be won: when the lead exceeds the points left by more than this. */
const HOPELESS = 5
/** Cookie with the name of the last position file. */
const LAST_FILE = ['VelmarshPath', '147'] as const

/** What a round state holds beyond the balls, so that a frame opened at any round goes on alike. */
const frameState = object({
  ...scoreFields,
  pinkX: optional(decimal(PINK_X - 1, PINK_X + 1)),
  curBlack: optional(perSeat),
  maxBlack: optional(perSeat),
})
type FrameState = RoundStateVO & Checked<typeof frameState>

/** A frame of snooker between two players. */
export class lgcSnk extends SnookerLogic {
  readonly name = 'lgcSnk'
  override readonly hasDesktopTools = true

  protected override rack(random: TQZRandom) {
    this.pinkX = PINK_X
    super.rack(random)
  }

  // ---------------------------------------------------------------------------------------------------- turns

  override switchPlayer() {
    this.playerBages[this.curPlayerIdx].ballRightCount++
    super.switchPlayer()
    for (const bages of this.playerBages) bages.curBlack = 0
    this.curCueScore = 0
    this.curState = this.stateOfNewBreak()
  }

  protected chooseNext(shot: SnookerShot) {
    if (shot.points) return
    const { newRndVO } = this
    this.switchPlayer()
    newRndVO.userId = this.curPlayer.userId
    newRndVO.placeCue = newRndVO.pickUpCue = shot.cueOff ? 1 : 0
  }

  /** A frame that is decided ends when the turn passes to the computer. */
  override logSimStoped() {
    const shooter = this.curPlayerIdx
    super.logSimStoped()
    const passes = this.curPlayerIdx !== shooter && !this.newRndVO.gameEnd
    if (!passes || !this.checkOverScore()) return
    this.#end()
    this.#tellScore(this.newRndVO.winner === this.curPlayer.userId ? '胜负已定' : '电脑认输')
  }
  #tellScore(reason: '胜负已定' | '电脑认输') {
    const [first, second] = this.playerScores
    this.ixo.uiGameUI.showInfo(this.ixo.txtLib.snooker[reason](first, second))
  }
  checkOverScore() {
    const [first, second] = this.playerScores
    return !!this.curPlayer.isAI && Math.abs(first - second) > this.getScoreLeft() + HOPELESS
  }

  /** On equal scores the black is re-spotted, and the frame goes on. */
  protected endFrame(shot: SnookerShot) {
    const [first, second] = this.playerScores
    if (first === second) shot.endGame = false
    else {
      this.#end()
      this.#tellScore('胜负已定')
    }
  }
  /** The higher score wins. */
  #end() {
    const { newRndVO } = this
    const [first, second] = this.playerScores
    const seat = first > second ? 0 : 1
    const bages = this.playerBages[seat]
    newRndVO.gameEnd = 1
    newRndVO.winner = this.players[seat].userId
    if (bages.startBallRightCount === bages.ballRightCount) bages.oneShootWin = bages.oneShootWinSnk = 1
    if (seat === 0 && this.isAgainstHard()) bages.winSoloSnk = 1
  }

  // ------------------------------------------------------------------------------------------ state of a round

  protected override readRound(): FrameState {
    const { pinkX, playerBages } = this
    const curBlack = playerBages.map(bages => bages.curBlack)
    const maxBlack = playerBages.map(bages => bages.maxBlack)
    return { ...super.readRound(), pinkX, curBlack, maxBlack }
  }
  override stateError(state: unknown) {
    return super.stateError(state) || errorOf(frameState, state)
  }
  override initRoundX(state: RoundStateVO) {
    super.initRoundX(state)
    if (this.stateError(state)) return
    const frame = frameState(state, '')
    this.setScores(frame)
    this.pinkX = frame.pinkX ?? this.pinkX
    for (const [seat, bages] of this.playerBages.entries()) {
      bages.maxCueScore = frame.maxCueScore[seat]
      bages.curBlack = frame.curBlack?.[seat] ?? 0
      bages.maxBlack = frame.maxBlack?.[seat] ?? 0
    }
  }

  override getRoundSnap() {
    const { placeCue, pickUpCue } = this.newRndVO
    return { ...super.getRoundSnap(), placeCue, pickUpCue, undoCount: 5 }
  }

  /** Saves the position as a layout for the 147 challenge. */
  override saveRoundToFile() {
    const { page } = this
    const text = (name: string) => {
      if (this.ixo.deadOut) return undefined
      page.setCookie(...LAST_FILE, name, 0)
      const { playerBages: _, ...position } = this.getRoundSnap()
      return JSON.stringify(position, null, '\t')
    }
    const done = () => page.tqz.DBOut('Save 147 Done')
    page.tqz.Dialogs.saveToFile(text, ['*.147', '*.*'], done, this, page.getCookie(...LAST_FILE))
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcSnk: lgcSnk
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcSnk', new lgcSnk(ixo))
