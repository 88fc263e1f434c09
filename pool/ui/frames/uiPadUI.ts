import type { Flag, Item, ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { Hubs } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '../app/app_env.ts'
import { ORDER_TOP, ORDER_TOPSTAY, type uiPadFrm } from './uiPadFrm.ts'

/**
 * A full screen. Those that `showUI` opens are constructed with (`appEnv`, record).
 *
 * Its lifecycle, in order: `_OnFrmShowed` once it has come in, `_OnFrmHide` and `_OnFrmUnhide` as others cover and
 * uncover it, `_OnFrmClosed` at the end.
 */
export abstract class uiPadUI<V extends object = object> {
  readonly page: Page
  uiFrm: uiPadFrm | null = null
  initVO!: V
  deadOut: 0 | 1 = 0
  /** Frames that have lent the screen out, the last one at the end. */
  readonly uiFrmStack: { frm: uiPadFrm; vsn: number }[] = []
  readonly hubs: Hubs = new Set()
  #box: Item | null = null

  /** With 1, the table behind the screen stays lit. `isDimBG` darkens it behind a game screen. */
  isLightBG: Flag = 0
  isDimBG: Flag = 0

  constructor(readonly appEnv: AppEnv) {
    this.page = appEnv.page
  }

  /** The root box. It is built when it is first asked for, so that all fields of the screen are initialised by then. */
  get uiBox(): Item {
    if (!this.#box) {
      if (this.deadOut) throw new Error('the screen has been released')
      this.#box = this._createUI()
      this._OnUICreated(this.#box)
    }
    return this.#box
  }

  /**
   * Builds the root box with `newBox`. It must not ask for `uiBox`. Afterwards the screen gets its items with
   * `this.uiBox.requireItem(id)`, or keeps them in readonly fields that its constructor fills that way.
   */
  protected abstract _createUI(): Item
  /** Called with the new root box, for base classes that look for parts of their own. */
  protected _OnUICreated(_box: Item) {}

  /** Builds a box that the screen holds. It is as large as the page unless the description says otherwise. */
  protected newBox<T extends Item = Item>(desc: ItemDesc): T {
    const [w, h] = this.appEnv.scrSize
    return this.appEnv.newBox<T>({ w, h, ...desc })
  }

  initUI(frame: uiPadFrm, vo: V) {
    this.deadOut = 0
    this.initVO = vo
    this.bindToFrm(frame)
  }
  /** Puts the screen into a frame. If another frame shows it already, that one lends it. */
  bindToFrm(frame: uiPadFrm) {
    const { uiFrm } = this
    if (uiFrm) this.uiFrmStack.push({ frm: uiFrm, vsn: uiFrm.useVsn })
    uiFrm?.borrowPadUI()
    this.uiFrm = frame
    frame._bindPadUI(this)
  }
  showUI(_ani?: number) {
    this.uiFrm?._showUI()
  }
  closeUI(_ani?: number) {
    this.uiFrm?._closeUI()
  }
  /** Called for the browser's back key. */
  goBack() {
    this.closeUI()
  }

  /** Called once the screen has come in. Slow work begins here. */
  _OnFrmShowed() {}
  _OnFrmHide() {}
  /** Called when the screen can be seen again. It refreshes itself here. */
  _OnFrmUnhide() {}
  /**
   * Called when the screen has been closed. Overrides call this method last: it frees the screen, or gives it back to
   * the frame that has lent it.
   */
  _OnFrmClosed() {
    this.uiFrm?._removePadUI()
    let lender = this.uiFrmStack.pop()
    while (lender && lender.frm.useVsn !== lender.vsn) lender = this.uiFrmStack.pop()
    this.uiFrm = lender?.frm ?? null
    if (lender) lender.frm.restorePadUI()
    else this._releaseUI()
  }
  _releaseUI() {
    this.deadOut = 1
    for (const hub of this.hubs) hub.removeHubView('', this)
    this.#box?.release()
  }

  /** 1 while the screen is on top of the stack, coming in or settled. */
  isUIOnTop(): 0 | 1 {
    const order = this.uiFrm?.orderMode
    return order === ORDER_TOP || order === ORDER_TOPSTAY ? 1 : 0
  }
}
