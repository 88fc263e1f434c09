import type { Handle } from '#host/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import { entryOf } from '../match/match.ts'
import { detachTable } from '../shot/detach.ts'

/** Time between two polls, and time after which the opponent counts as away; ms. */
const POLL = 500
const AWAY_AFTER = 5000

/**
 * The state after a round of an online match. It waits until both devices have finished the round with the same table.
 */
class stWaitSync implements GameState<object> {
  readonly name = 'stWaitSync'
  #timer: Handle = 0
  #startTime = 0
  #isAboutKick = false

  constructor(readonly ixo: Ixo) {}

  enter() {
    const { ixo } = this
    detachTable(ixo)
    ixo.gameEnv.aimObj.setDisplay(0)
    this.#isAboutKick = false
    this.#startTime = ixo.page.tqz.now()
    this.#poll()
  }
  leave() {
    const { ixo } = this
    ixo.ixoForm.clearTimeout(this.#timer)
    if (this.#isAboutKick) ixo.uiGameUI.cancelKickTimer()
  }

  #poll() {
    this.#timer = this.ixo.ixoForm.setTimeout(POLL, this.checkSync, this)
  }
  checkSync() {
    const { ixo } = this
    const match = ixo.data.game
    if (!match) return
    const synced = match.isRoundSynced()
    if (synced === 1) {
      this.endWait(match)
      return
    }
    if (synced < 0) match.resync()
    if (ixo.page.tqz.now() - this.#startTime > AWAY_AFTER) {
      this.#isAboutKick = true
      ixo.uiGameUI.startKickTimer()
    }
    this.#poll()
  }

  endWait(match: Match) {
    const { gameLogic, page, uiGameUI } = this.ixo
    const { isHostUser, curRound } = match
    if (!isHostUser) match.NT_RoundACK(curRound)
    match.nextRound()
    const next = entryOf(match)
    if (!isHostUser && 'balls' in next.initState) {
      // The player of a prize contest has used his second chance, so the game goes on.
      if (match.gameInfo?.dpaGame && 'cheated' in next.initState) gameLogic.newRndVO.gameEnd = 0
      if (!gameLogic.chkRoundState(next.initState)) {
        page.tqz.DBOut('Game is out of sync!!')
        // The shooter's table is the valid one. Whether his shot has ended the game is decided by the server.
        gameLogic.initRound(next)
        match.resync()
      }
    }
    uiGameUI.chooseNewRoundState()
  }
}

export default (ixo: Ixo) => ixo.addState('stWaitSync', new stWaitSync(ixo))
