import type { Handle } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'

/** Time without a move after which the opponent counts as away, ms. */
const AWAY_AFTER = 15_000

/** Starts the countdown to the opponent's defeat when he sends no more moves. */
export class AwayWatch {
  #timer: Handle = 0
  #isAboutKick = false

  constructor(readonly ixo: Ixo) {}

  /** Called when the next move has not come yet. */
  start() {
    // The round is over, but the move is missing. The final table will come from the shooter.
    if (this.ixo.data.game?.curRoundInfo.moves) this.ixo.uiGameUI.enterWaitSyncState()
    this.#timer ||= this.ixo.ixoForm.setTimeout(AWAY_AFTER, this.OnWaitKickTimer, this)
  }
  /** Called when a move has come, or when none is expected any more. */
  stop() {
    this.ixo.ixoForm.clearTimeout(this.#timer)
    this.#timer = 0
    if (this.#isAboutKick) this.ixo.uiGameUI.cancelKickTimer()
    this.#isAboutKick = false
  }
  OnWaitKickTimer() {
    this.#timer = 0
    this.#isAboutKick = true
    this.ixo.uiGameUI.startKickTimer()
  }
}
