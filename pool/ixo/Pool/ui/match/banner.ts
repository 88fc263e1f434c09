import type { Animation, Drawable, Item } from '#host/hud/types.ts'
import type { Handle, Timers } from '#host/types.ts'

/** Where the panel rests, below its window. */
const HIDDEN = [0, 300]
const TICKS = 30
/** What the panel needs beside its text, with its lower rim. */
const PADDING = 74
/** How long a text stays: alone, while others wait, and once another has come in meanwhile; ms. */
const STAY = 3000
const STAY_SHORT = 1000
const STAY_LEFT = 500

/** Short notices one after the other, in the item "InfoFrm" of a screen. */
export class Banner {
  /** Texts that wait, oldest first. */
  infoList: string[] = []
  /** The newest text, for `pin`; the screen empties it when a turn begins. */
  lastInfo = ''
  #timer: Handle = 0
  /** Where the window stood before a notice was pinned. */
  #home: readonly number[] | null = null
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
    this.lastInfo = info
    this.#show(info)
  }
  #show(info: string) {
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
    // States add their controls later than the screen its banner.
    infoFrm.toFront()
    this.#text.setText(info)
    this.#slide(this.#shownPos, this._OnInfoShowDone)
  }
  /** A taller text stands higher. */
  get #shownPos() {
    return [0, this.infoFrm.getH() - PADDING - this.#text.getTextH()]
  }
  /** Keeps the last notice, which tells why the game has ended, in front of the result and with its foot at `y`. */
  pin(y: number) {
    const { infoFrm } = this
    if (!this.lastInfo) return
    this.form.clearTimeout(this.#timer)
    this.#timer = 0
    this.infoList = []
    this.#text.setText(this.lastInfo)
    infoFrm.setDisplay(1)
    this.#home ??= infoFrm.getPos()
    infoFrm.setPos([this.#home[0], y - infoFrm.getH()])
    infoFrm.toFront()
    this.#slide(this.#shownPos, () => {})
  }
  /** Drops all notices, also a pinned one. */
  clear() {
    this.infoList = []
    if (!this.#home) return
    this.infoFrm.setPos(this.#home)
    this.infoFrm.setDisplay(0)
    this.#home = null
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
    if (next !== undefined) this.#show(next)
  }
}
