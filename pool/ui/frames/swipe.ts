import type { DragBox } from '#host/hud/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { uiPadFrm } from './uiPadFrm.ts'

/** Speed above which a swipe's direction decides, however far it went, in units a tick. */
const FLICK = 30
/** Most ticks that a frame takes to leave. After a fast swipe it takes fewer, down to `FASTEST`. */
const SLOWEST = 10
const FASTEST = 4

/** A strip at the left edge of the page, by which a pushed screen can be swiped away. */
export class SwipeBack {
  readonly box: DragBox
  #frame: uiPadFrm | null = null

  constructor(
    readonly appEnv: AppEnv,
    y: number,
  ) {
    const [, h] = appEnv.scrSize
    this.box = appEnv.baseLayer.addHud<DragBox>({
      type: 'dragbox',
      id: 'DragBox',
      pos: [0, y],
      w: 50,
      h,
      factor_y: 0,
      slider: 1,
      drag_gap_x: 20,
      drag_gap_y: 20,
      display: 0,
      OnDragMoved: () => this.#moved(),
      OnDraging: () => this.#follow(),
      OnDragEnd: () => this.#ended(),
    })
    this.box.setMinObjX(0)
  }

  /** Enables the strip while a pushed screen is on top, at rest or being dragged. */
  follow(top: uiPadFrm | null) {
    const rests = top && top.phase !== 'entering' && top.phase !== 'leaving'
    const frame = rests && top.swipesBack && this.appEnv.stack.under(top) ? top : null
    if (frame === this.#frame) return
    this.#frame = frame
    this.box.endDrag(1)
    this.box.setDragObj(frame?.mover ?? null)
    this.box.setDisplay(frame !== null)
  }

  /** Called when the finger begins to move the frame, which may still be springing back. */
  #moved() {
    const frame = this.#frame
    if (!frame) return
    frame.halt()
    frame.phase = 'dragged'
    this.appEnv.stack.under(frame)?.halt()
    this.#follow()
    this.appEnv.stack.order()
  }
  #follow() {
    if (this.#frame?.phase === 'dragged') this.#frame.dragged()
  }

  #ended() {
    const frame = this.#frame
    if (frame?.phase !== 'dragged') return
    const [w] = this.appEnv.scrSize
    const [speed = 0] = this.box.getDragSpeed()
    const [x = 0] = frame.mover.getPos()
    const closes = Math.abs(speed) > FLICK ? speed > 0 : x >= w / 2
    if (!closes) this.appEnv.stack.springBack(frame)
    else {
      const ticks = speed > 0 ? Math.ceil((w - x) / speed) : SLOWEST
      this.appEnv.stack.leave(frame, Math.min(SLOWEST, Math.max(FASTEST, ticks)))
    }
  }
}
