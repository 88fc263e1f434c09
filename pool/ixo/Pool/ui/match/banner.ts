import type { Animation, Drawable, Item } from '#host/hud/types.ts'
import type { Handle, Timers } from '#host/types.ts'

/** Position of the hidden panel, below its window. */
const HIDDEN = [0, 300]
const TICKS = 30
/** Height that the panel needs in addition to its text, with its lower edge. */
const PADDING = 74
/** How long a notice stays, ms: usually, while others wait, and after another one has come during its display. */
const STAY = 3000
const STAY_SHORT = 1000
const STAY_LEFT = 500

/** Shows short notices one after the other, in the item "InfoFrm" of a screen. */
export class Banner {
  /** Notices that wait, oldest first. */
  infoList: string[] = []
  /** The newest notice, for `pin`. The screen clears it at the start of a turn. */
  lastInfo = ''
  #timer: Handle = 0
  /** Position of the window before a notice was pinned. */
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
    // The controls of the states were added later, so they would cover the notice.
    infoFrm.toFront()
    this.#text.setText(info)
    this.#slide(this.#shownPos, this._OnInfoShowDone)
  }
  /** Position of the visible panel, which depends on the height of its text. */
  get #shownPos() {
    return [0, this.infoFrm.getH() - PADDING - this.#text.getTextH()]
  }
  /** Keeps the last notice, which says why the game has ended, above the result. `y` is its lower edge. */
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
  /** Removes all notices, also a pinned one. */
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
    this.#move.startAniEx(to, 1, 1, TICKS)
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
