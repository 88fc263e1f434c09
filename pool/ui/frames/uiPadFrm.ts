import type { Animation, AnimationDesc, Item, ItemDesc, TextureBox, Vec } from '#host/hud/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import { EASE } from '../css/style.ts'
import type { uiPadUI } from './uiPadUI.ts'

/** Order of a frame that is not on the stack. The other orders say how much of a frame can be seen. */
const ORDER_UNBOUND = -1
/** Order of the top frame while it comes in. */
export const ORDER_TOP = 0
/** Order of a frame that can be seen below moving ones. */
export const ORDER_2NDTOP = 1
/** Order of the frame right below the settled top one. */
export const ORDER_COVERED = 2
/** Order of all frames further down. */
export const ORDER_DEEPCOVERED = 3
/** Order of the top frame once it has settled. Only this one takes touches. */
export const ORDER_TOPSTAY = 5
export type FrameOrder = -1 | 0 | 1 | 2 | 3 | 5

/** What a frame is doing, whatever lies above it. */
type FramePhase = 'free' | 'entering' | 'settled' | 'dragged' | 'returning' | 'leaving'

export type FrameClass = new (appEnv: AppEnv) => uiPadFrm

/** Ticks that a frame's movements take. */
const SLIDE_TICKS = 10

/** Carries one screen on the stack, moves it in and out, and tells it when it is seen. Frames are pooled. */
export abstract class uiPadFrm {
  padUI: uiPadUI | null = null
  orderMode: FrameOrder = ORDER_UNBOUND
  phase: FramePhase = 'free'
  /** True once the screen has been told that it is hidden. */
  isHiding = false
  /** Incremented when the frame closes, so that a screen borrowed earlier is not returned to it. */
  useVsn = 0
  /** The screen of this frame, while another frame shows it. */
  #lent: uiPadUI | null = null
  readonly uiBox: Item
  /** The box, where the frame is drawn through a texture. Most kinds of frames are not. */
  r2tBox: TextureBox | null = null
  #slide: Animation | null = null

  /** Position and alpha of the box before it has come in and after it has left. */
  abstract readonly offscreen: { pos: Vec; alpha: number }
  /** True when the frame below moves half a page aside. */
  readonly pushesBelow: boolean = false
  /** True when a swipe from the left edge closes the frame. */
  readonly swipesBack: boolean = false

  constructor(readonly appEnv: AppEnv) {
    this.uiBox = appEnv.newBox({ ...this._initUI(), display: 0, anis: [this.movement()] })
  }

  /** Describes the frame's box. */
  protected _initUI(): ItemDesc {
    const [w, h] = this.appEnv.scrSize
    return { id: 'UIFrameBox', w, h }
  }

  releaseFrm() {
    this.padUI?._releaseUI()
    this.padUI = null
    this.uiBox.release()
  }

  _bindPadUI(screen: uiPadUI) {
    if (this.padUI) this.appEnv.page.tqz.trap('a frame got a second screen')
    this.padUI = screen
    this.uiBox.appendChild(screen.uiBox)
  }
  _removePadUI() {
    const { padUI } = this
    if (!padUI) return
    this.uiBox.removeChild(padUI.uiBox)
    this.padUI = padUI.uiFrm = null
  }
  /** Lends the screen to another frame. It comes back when that one closes. */
  borrowPadUI() {
    this.#lent = this.padUI
    this._removePadUI()
  }
  restorePadUI() {
    if (this.#lent) this._bindPadUI(this.#lent)
    this.#lent = null
  }
  /** Empties the frame and takes it off the page, so that it can be used again. */
  reset() {
    this._removePadUI()
    this.#lent = null
    this.useVsn++
    this.halt()
    this.uiBox.getFather()?.removeChild(this.uiBox)
    this.phase = 'free'
    this.isHiding = false
    this.setOrder(ORDER_UNBOUND)
  }

  _showUI() {
    this.appEnv.stack.enter(this)
  }
  _closeUI() {
    this.appEnv.stack.leave(this)
  }

  /** The item that is moved by the frame's movements and by a swipe. */
  get mover(): Item {
    return this.uiBox
  }
  /** Starts a movement from the box's current position; the stack is notified at its end. */
  slideTo(pos: Vec, alpha = 1, ticks = SLIDE_TICKS) {
    const { mover } = this
    if (this.#slide?.owner !== mover) this.#slide?.stop()
    this.#slide = mover.requireAni(0)
    this.#slide.startAniEx(pos, 1, alpha, ticks, EASE.brake)
  }
  /** Describes the animation of `mover`. */
  protected movement(): AnimationDesc {
    return { type: 'std', ani_time: SLIDE_TICKS, OnAniDone: () => this.appEnv.stack.arrived(this) }
  }
  /** Called when a swipe has moved `mover`. */
  dragged() {}
  /** Stops the frame where it is. */
  halt() {
    this.#slide?.stop()
  }
  /** Puts the frame in a place at once. */
  place(pos: Vec, alpha = 1) {
    this.halt()
    this.uiBox.setPos(pos)
    this.uiBox.setCurShowAlpha(alpha)
  }

  /**
   * Sets the frame's order, and with it what is visible and takes touches. The top screen says if the table is dimmed.
   */
  setOrder(order: FrameOrder) {
    this.orderMode = order
    const seen = order === ORDER_TOPSTAY || order === ORDER_TOP || order === ORDER_2NDTOP
    this.uiBox.setDisplay(seen)
    this.uiBox.setUIEvent(order === ORDER_TOPSTAY)
    // Below a moving frame the last picture is good enough. Hidden frames need no freezing, as the host drops their
    // textures.
    this.r2tBox?.setFreezed(order === ORDER_2NDTOP)
    const { appEnv, padUI } = this
    if (padUI && (order === ORDER_TOP || order === ORDER_TOPSTAY))
      appEnv.setVideoDim(this.dims(padUI) ? 1 : 0)
  }
  protected dims(screen: uiPadUI) {
    return !screen.isLightBG
  }

  /** Calls the screen's `_OnFrmHide` or `_OnFrmUnhide` when its visibility has changed. */
  notifyVisibility() {
    const hidden = this.orderMode === ORDER_COVERED || this.orderMode === ORDER_DEEPCOVERED
    if (hidden === this.isHiding) return
    this.isHiding = hidden
    if (hidden) this.padUI?._OnFrmHide()
    else this.padUI?._OnFrmUnhide()
  }
}
