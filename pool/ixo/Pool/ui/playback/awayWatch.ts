import type { Handle } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'

/** Without a move for so long the other player counts as away, ms. */
const AWAY_AFTER = 15_000

/** Starts the screen's kick countdown when the other player's moves stop coming. */
export class AwayWatch {
  #timer: Handle = 0
  #isAboutKick = false

  constructor(readonly ixo: Ixo) {}

  /** A move is due and has not come. */
  start() {
    // The round has ended without the move: the shooter's table will be taken over.
    if (this.ixo.data.game?.curRoundInfo.moves) this.ixo.uiGameUI.enterWaitSyncState()
    this.#timer ||= this.ixo.ixoForm.setTimeout(AWAY_AFTER, this.OnWaitKickTimer, this)
  }
  /** A move has come, or none is awaited any more. */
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
