import type { AppEnv } from '../app/app_env.ts'
import { callAll } from '../app/modules.ts'
import {
  type FrameClass,
  type FrameOrder,
  ORDER_2NDTOP,
  ORDER_COVERED,
  ORDER_DEEPCOVERED,
  ORDER_TOP,
  ORDER_TOPSTAY,
  type uiPadFrm,
} from './uiPadFrm.ts'
import { uiPadFrmIxo } from './uiPadFrmIxo.ts'
import type { uiPadUI } from './uiPadUI.ts'

const HOME = [0, 0, 0]

/** The frames of all open screens, bottom first, and a pool of free ones. */
export class FrameStack {
  readonly frames: uiPadFrm[] = []
  readonly free = new Map<FrameClass, uiPadFrm[]>()

  constructor(readonly appEnv: AppEnv) {}

  get top(): uiPadFrm | null {
    return this.frames.at(-1) ?? null
  }

  /** Whether a game is open, even below other screens. */
  get isPlaying() {
    return this.frames.some(frame => frame instanceof uiPadFrmIxo)
  }

  alloc(type: FrameClass) {
    return this.free.get(type)?.pop() ?? new type(this.appEnv)
  }
  #recycle(frame: uiPadFrm) {
    const type = frame.constructor as FrameClass
    const list = this.free.get(type) ?? []
    this.free.set(type, list)
    list.push(frame)
  }

  /** Brings a frame in on top. */
  enter(frame: uiPadFrm) {
    if (frame.phase !== 'free') return
    this.appEnv.uiFrmBox.appendChild(frame.uiBox)
    frame.phase = 'entering'
    this.frames.push(frame)
    frame.place(frame.offscreen.pos, frame.offscreen.alpha)
    frame.slideTo(HOME)
    const under = this.under(frame)
    if (under && (frame.pushesBelow || under.phase !== 'settled')) under.slideTo(this.#coveredPos(frame))
    this.order()
  }
  /** The next frame below this one that is not closing. */
  under(frame: uiPadFrm): uiPadFrm | null {
    const below = this.frames.slice(0, this.frames.indexOf(frame))
    return below.findLast(one => one.phase !== 'leaving') ?? null
  }
  /** Position of the frame below while this frame covers it. */
  #coveredPos(frame: uiPadFrm) {
    return frame.pushesBelow ? [-this.appEnv.scrSize[0] / 2, 0, 0] : HOME
  }

  /** Moves a frame out. One that nobody sees goes at once. */
  leave(frame: uiPadFrm, ticks?: number) {
    if (frame.phase === 'leaving') return
    if (
      frame.phase === 'free' ||
      frame.orderMode === ORDER_COVERED ||
      frame.orderMode === ORDER_DEEPCOVERED
    ) {
      this.#remove(frame)
      return
    }
    const under = this.under(frame)
    frame.phase = 'leaving'
    frame.uiBox.setUIEvent(0)
    frame.slideTo(frame.offscreen.pos, frame.offscreen.alpha, ticks)
    under?.slideTo(HOME, 1, ticks)
    this.order()
  }
  /** Moves the top frame back to its place after a drag. */
  springBack(frame: uiPadFrm) {
    frame.phase = 'returning'
    frame.slideTo(HOME)
    this.under(frame)?.slideTo(this.#coveredPos(frame))
  }

  /** Called when a movement of the frame has ended, or when nobody sees it any more. */
  arrived(frame: uiPadFrm) {
    const { phase } = frame
    if (phase === 'leaving') this.#remove(frame)
    else if (phase !== 'settled' && phase !== 'free') {
      frame.phase = 'settled'
      callAll([() => this.order(), () => phase === 'entering' && frame.padUI?._OnFrmShowed()])
    }
  }

  /** Tells the screen that it is closed, takes its frame off the stack, and returns the frame to the pool. */
  #remove(frame: uiPadFrm) {
    callAll([
      () => frame.padUI?._OnFrmClosed(),
      () => {
        const at = this.frames.indexOf(frame)
        if (at >= 0) this.frames.splice(at, 1)
        frame.reset()
        this.#recycle(frame)
        this.order()
      },
    ])
  }

  /** Closes the frames below the top one, down to the frame that holds `keep`. */
  discardBelow(keep: uiPadUI | null) {
    const covered = this.frames.slice(0, -1).reverse()
    const end = keep ? covered.findIndex(frame => frame.padUI === keep) : -1
    callAll(covered.slice(0, end < 0 ? undefined : end).map(frame => () => this.#remove(frame)))
  }

  /** Gives each frame its order. A frame is visible while all frames above it move. */
  order() {
    const changed: uiPadFrm[] = []
    const overtaken: uiPadFrm[] = []
    /** The topmost frame that has settled and so hides all below it; `depth` counts the frames that it hides. */
    let cover: uiPadFrm | null = null
    let depth = 0
    for (const frame of [...this.frames].reverse()) {
      const order = cover ? (depth ? ORDER_DEEPCOVERED : ORDER_COVERED) : this.#seenOrder(frame)
      if (cover) {
        if (frame.phase !== 'settled') overtaken.push(frame)
        else if (!depth) frame.place(this.#coveredPos(cover))
        depth++
      } else if (frame.phase === 'settled') cover = frame
      if (frame.orderMode === order) continue
      frame.setOrder(order)
      changed.push(frame)
    }
    this.appEnv.swipeBack.follow(this.top)
    callAll([
      ...overtaken.map(frame => () => this.arrived(frame)),
      ...changed.map(frame => () => frame.notifyVisibility()),
    ])
  }
  #seenOrder(frame: uiPadFrm): FrameOrder {
    if (frame.phase === 'leaving') return frame.orderMode
    if (frame !== this.top) return ORDER_2NDTOP
    return frame.phase === 'entering' ? ORDER_TOP : ORDER_TOPSTAY
  }

  release() {
    for (const frame of [...Array.from(this.free.values()).flat(), ...this.frames]) frame.releaseFrm()
  }
}
