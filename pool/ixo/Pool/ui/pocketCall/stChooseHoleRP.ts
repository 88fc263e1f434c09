import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { isRunningLive, type Match } from '../../game/match.ts'
import type { PlayedMove } from '../../game/moves.ts'
import type { ShootVO } from '../aim/types.ts'
import { AwayWatch } from '../playback/awayWatch.ts'
import { detachTable } from '../shot/detach.ts'
import { endPassedTurn } from '../shot/passTurn.ts'
import { lookAtTable } from '../shot/stShootRun.ts'
import { CALL_CLOCK } from './stChooseHole.ts'

/** Longest pause between two recorded moves, ms. */
const LONGEST_PAUSE = 1000
/** Pause between the confirmed call and the stroke, ms. */
const DONE_PAUSE = 500
/** Ticks for which the computer's call is shown. */
const SHOWN = 60

/** The state that shows how the opponent or the computer calls the pocket for the last ball. */
class stChooseHoleRP implements GameState<ShootVO> {
  readonly name = 'stChooseHoleRP'
  shootVO!: ShootVO
  /** Identifies the present call. Moves that arrive late for an earlier one are ignored. */
  #call: object | null = null
  #waits = false
  readonly #away: AwayWatch

  constructor(readonly ixo: Ixo) {
    this.#away = new AwayWatch(ixo)
  }

  init() {
    this.ixo.data.game?.addHubView('Game', this, this.OnGameMsg)
  }

  enter(_before: GameState | null, shootVO: ShootVO) {
    const { ixo } = this
    this.shootVO = shootVO
    this.#call = {}
    this.#waits = false
    ixo.stChooseHole.showCaller()
    lookAtTable(ixo)
    detachTable(ixo)
    ixo.gameEnv.pickHoleObj.setDisplay(1)
    if (isRunningLive(ixo.data.game)) ixo.stChooseHole.startTimer(CALL_CLOCK, this.OnTimer, this)
    if (this.ixo.data.game) this.nextMove()
    else this.#showComputer()
  }
  leave(_next: GameState | null) {
    this.#call = null
    this.#away.stop()
    this.ixo.stChooseHole.hideCall()
  }

  /** Shows the pocket that the computer on this device has chosen. */
  #showComputer() {
    const { tgtHole = -1 } = this.ixo.gameLogic.curPlayer
    if (tgtHole >= 0) this.ixo.stChooseHole.showPocket(tgtHole)
    const call = this.#call
    const done = () => {
      if (this.#call === call) this.startShoot()
    }
    this.ixo.ixoForm.setFrameout(SHOWN, done, this)
  }

  // ----------------------------------------------------------------------------------------------- moves

  nextMove() {
    const { ixo } = this
    const match = ixo.data.game
    if (!match) return
    const move = match.getNextMove()
    this.#waits = !move
    if (!move) {
      this.#away.start()
      return
    }
    this.#away.stop()
    const call = this.#call
    const late = (move.time ?? 0) - (ixo.page.tqz.now() - match.roundStartTime)
    // Moves from before the stroke have been shown already.
    const isCall = move.op.startsWith('chooseHole') || move.op === 'giveUpTurn'
    const play = () => {
      if (this.#call === call) this.execMove(move)
    }
    ixo.ixoForm.setTimeout(isCall ? Math.min(Math.max(late, 0), LONGEST_PAUSE) : 0, play, this)
  }
  execMove({ op, hole = -1 }: PlayedMove) {
    const { ixo } = this
    if (op === 'giveUpTurn') {
      this.giveUpTurn()
      return
    }
    if (op !== 'chooseHole' && op !== 'chooseHoleDone') {
      // This move only replaces one that was lost.
      this.nextMove()
      return
    }
    if (hole >= 0) ixo.stChooseHole.showPocket(hole)
    if (op === 'chooseHole') this.nextMove()
    else {
      const call = this.#call
      const done = () => {
        if (this.#call === call) this.startShoot()
      }
      ixo.ixoForm.setTimeout(DONE_PAUSE, done, this)
    }
  }
  startShoot() {
    this.ixo.switchState(this.ixo.stShootRun, 0, this.shootVO)
  }
  giveUpTurn() {
    const { gameLogic, appEnv } = this.ixo
    gameLogic.giveUpTurn()
    appEnv.closePmt()
    endPassedTurn(this.ixo)
  }

  OnGameMsg(event: HubEvent<Match, 'Game'>) {
    if (event !== 'GameMove') return
    if (!this.ixo.data.game?.gameInfo?.fastGame) this.ixo.uiGameUI.hideOfflineInfo()
    if (this.#call && this.#waits) this.nextMove()
  }
  /** Does nothing, since the shooter's own device passes the turn when his time is up. */
  OnTimer() {
    this.ixo.page.tqz.DBOut('UI-Time out!!')
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    /** Only in modes in which pockets are called. */
    stChooseHoleRP?: stChooseHoleRP
  }
}
export default (ixo: Ixo) => ixo.addState('stChooseHoleRP', new stChooseHoleRP(ixo))
