import type { Animation, Drawable, Item } from '#host/hud/types.ts'
import type { Handle, Timers } from '#host/types.ts'

/** Where the panel rests, below its window. */
const HIDDEN = [0, 300]
const TICKS = 30
/** How long a text stays: alone, while others wait, and once another has come in meanwhile; ms. */
const STAY = 3000
const STAY_SHORT = 1000
const STAY_LEFT = 500

/** Short notices one after the other, in the item "InfoFrm" of a screen. */
export class Banner {
  /** Texts that wait, oldest first. */
  infoList: string[] = []
  #timer: Handle = 0
  readonly #panel: Item
  readonly #move: Animation
  readonly #text: Drawable

  constructor(
    readonly infoFrm: Item,
    readonly form: Timers,
  ) {
    this.#panel = infoFrm.requireItem('InfoBox')
    this.#move = this.#panel.requireAni(0)
    this.#text = infoFrm.requireObj('InfoTxt')
  }

  showInfo(info: string) {
    const { infoFrm, form } = this
    if (infoFrm.getDisplay()) {
      this.infoList.push(info)
      if (!this.#timer) return
      form.clearTimeout(this.#timer)
      this.#timer = form.setTimeout(STAY_LEFT, this.hideInfo, this)
      return
    }
    this.#panel.setPos(HIDDEN)
    infoFrm.setDisplay(1)
    this.#text.setText(info)
    // A taller text stands higher.
    this.#slide([0, 140 - this.#text.getTextH()], this._OnInfoShowDone)
  }
  hideInfo() {
    this.#timer = 0
    if (this.infoFrm.getDisplay()) this.#slide(HIDDEN, this._OnInfoHideDone)
  }
  #slide(to: readonly number[], done: () => void) {
    this.#move.OnAniDone = () => done.call(this)
    this.#move.startAniEx(to, 1, 1, TICKS, 1)
  }
  _OnInfoShowDone() {
    this.#timer = this.form.setTimeout(this.infoList.length ? STAY_SHORT : STAY, this.hideInfo, this)
  }
  _OnInfoHideDone() {
    this.infoFrm.setDisplay(0)
    const next = this.infoList.shift()
    if (next !== undefined) this.showInfo(next)
  }
}
