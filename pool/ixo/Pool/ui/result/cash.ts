import type { Ixo } from '../../game/ixo.ts'
import { showGrowingCash } from '../css/growingCash.ts'
import { cashColor, type OverBox, priceRuns } from './layout.ts'

/** Locks the next stage until the player has enough cash for it. */
export class CashGate {
  /** Price of the stage. */
  playCash = 0
  cashLocked: 0 | 1 = 0

  constructor(
    readonly ixo: Ixo,
    readonly box: OverBox,
  ) {}
  get #cash() {
    return this.ixo.appEnv.data.offlineGame.updateCashByTime()
  }
  #showPrice(missing: unknown) {
    const { objCashIcon, objCashValueTxt } = this.box
    objCashIcon.setTextEx(priceRuns(this.playCash, missing))
    objCashValueTxt.setColor(cashColor(missing))
  }
  #open() {
    const { btnNext, btnVideo } = this.box
    if (this.cashLocked) {
      btnNext.setDisplay(1)
      btnNext.setEnable(1)
      btnVideo.setDisplay(0)
    }
    this.cashLocked = 0
  }

  /** Reads the player's cash again, and updates the buttons. */
  checkShowCash() {
    const { objCashValueTxt: number } = this.box
    const cash = this.#cash
    const missing = this.playCash > 0 && cash < this.playCash
    this.#showPrice(missing)
    if (missing) this.cashLocked = 1
    else this.#open()
    showGrowingCash(number, cash, this.playCash, () => this.checkShowCash())
  }
  /** Gives the player cash. `act` is the reason in the usage log. */
  add(act: string | null, add: number) {
    const { appEnv } = this.ixo
    const { offlineGame } = appEnv.data
    if (act) appEnv.createUserFBLogVO('StoryCash', { act, cash: offlineGame.cash, add })
    offlineGame.updateCash(add)
    this.checkShowCash()
  }
}
