import type { Ixo } from '../../game/ixo.ts'
import { cashColor, type OverBox, priceRuns } from './layout.ts'

/** Up to here the player's cash grows by itself, one every two seconds. */
const GROWN = 500
const GROWTH = 0.25
/** Marks of the counting number. */
const ENOUGH = 1
const FULL = 2

/** Lets the next stage wait until the player can pay for it. */
export class CashGate {
  /** Price of the stage. */
  playCash = 0
  cashLocked: 0 | 1 = 0

  constructor(
    readonly ixo: Ixo,
    readonly box: OverBox,
  ) {
    const { objCashValueTxt: number } = box
    number.setMark(1, GROWN, FULL)
    number.OnCashValMark = (tag, direction) => this.OnCashValMark(tag, direction)
  }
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

  /** Reads the player's cash again and updates the buttons. */
  checkShowCash() {
    const { objCashValueTxt: number } = this.box
    const cash = this.#cash
    number.setValMode(0)
    number.setShowMode(0)
    const missing = this.playCash > 0 && cash < this.playCash
    this.#showPrice(missing)
    if (missing) this.cashLocked = 1
    else this.#open()
    number.setMark(0, this.playCash, ENOUGH)
    number.setValue(cash)
    number.setShowValue(cash)
    if (cash >= GROWN) return
    number.setValSpeed(GROWTH)
    number.setShowMode(2)
    number.setValMode(3)
  }
  /** The number has grown past a mark. */
  OnCashValMark(tag: unknown, direction: number) {
    if (direction !== 1) return
    const { objCashValueTxt: number } = this.box
    if (tag === ENOUGH) {
      this.#showPrice(0)
      this.ixo.appEnv.data.offlineGame.updateCashByTime()
      this.#open()
    } else {
      number.setValMode(0)
      number.setShowMode(0)
    }
  }
  /** Credits a reward; `act` says what it is for. */
  add(act: string, add: number) {
    const { appEnv } = this.ixo
    const { offlineGame } = appEnv.data
    appEnv.createUserFBLogVO('StoryCash', { act, cash: offlineGame.cash, add })
    offlineGame.updateCash(add)
    this.checkShowCash()
  }
}
