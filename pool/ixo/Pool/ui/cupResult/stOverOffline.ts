import type { Ixo } from '../../game/ixo.ts'
import { SECOND_PLAYER } from '../match/seats.ts'
import { type CupOverVO, CupResult } from './cupResult.ts'

/** The result of a lesson, or of a game on this device in modes that have no other result. */
class stOverOffline extends CupResult {
  readonly name = 'stOverOffline'

  /** Whether both seats are played on this device. */
  get #isPractice() {
    const [first, second] = this.ixo.data.gameUsers
    return second?.userId === first?.userId || second?.userId === SECOND_PLAYER
  }

  protected decide({ winner }: CupOverVO) {
    const { page, data } = this.ixo
    if (this.#isPractice) {
      const outcome = this.setResult(0)
      // A lesson is not stored as a win, but the player has passed it.
      return winner === 'WIN' ? 'win' : outcome
    }
    if (winner === data.gameUsers[1]?.userId) return this.setResult(-1)
    const wins = Number.parseInt(page.getCookie('QuickGame', 'WinNum'), 10) || 0
    page.setCookie('QuickGame', 'WinNum', String(wins + 1), 0)
    return this.setResult(1)
  }
  override addBages() {
    if (!this.#isPractice) super.addBages()
  }
  override closeGame() {
    super.closeGame()
    if (this.initVO.demo) this.ixo.appEnv.initPushAlam()
  }
}

export default (ixo: Ixo) => ixo.addState('stOverOffline', new stOverOffline(ixo))
