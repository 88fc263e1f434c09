import type { Item, Slider, TextureBox, Vec } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { BAR_SPEED, BARS } from './bars.ts'
import { uiPadFrmNode } from './uiPadFrmNode.ts'

/**
 * A frame that comes and goes in upright bars, which also follow a swipe. This needs a frame below that is drawn
 * through a texture; over any other, this one moves as a whole.
 */
export class SlideFrame extends uiPadFrmNode {
  override readonly offscreen = { pos: [this.appEnv.scrSize[0], 0, 0], alpha: 1 }
  override readonly swipesBack = true
  /** An empty item that moves in place of the box; the bars follow it. */
  readonly #handle = this.uiBox.appendNewChild({ anis: [this.movement()] })
  #slider: Slider | null = null
  #follower: Handle = 0

  get #boxBelow(): TextureBox | null {
    return this.appEnv.stack.under(this)?.r2tBox ?? null
  }
  /**
   * The item to move: the handle, or the box itself where there are no bars. Covered by another frame, this one is
   * pushed aside as a whole.
   */
  override get mover(): Item {
    const isCovered = this.phase === 'settled' && this.appEnv.stack.top !== this
    return this.#boxBelow && !isCovered ? this.#handle : this.uiBox
  }

  override place(pos: Vec, alpha?: number) {
    super.place(this.phase === 'entering' && this.#boxBelow ? [0, 0, 0] : pos, alpha)
    this.#handle.setPos([0, 0, 0])
  }
  override slideTo(pos: Vec, alpha?: number, ticks?: number) {
    const { appEnv, phase } = this
    if (phase === 'entering' && this.#boxBelow) {
      this.#takeSlider('BarSlider')?.startSlideIn(BAR_SPEED)
      return
    }
    super.slideTo(pos, alpha, ticks)
    if (phase === 'settled' || !this.#takeSlider('BarSlider')) return
    this.#follower ||= appEnv.page.tqz.setInterval(0, this.#followHandle, this)
  }
  override dragged() {
    this.#takeSlider('DragSlider')
    this.#followHandle()
  }
  override halt() {
    const { appEnv } = this
    super.halt()
    appEnv.page.tqz.clearTimeout(this.#follower)
    this.#follower = 0
    if (this.#slider) appEnv.recycleSlider(this.#slider, this.r2tBox)
    this.#slider = null
  }

  /** Takes a slider for the bars, unless one is running already. */
  #takeSlider(name: 'BarSlider' | 'DragSlider') {
    const below = this.#boxBelow
    if (!below) return null
    const OnSlideDone = () => {
      this.halt()
      this.appEnv.stack.arrived(this)
    }
    this.#slider ??= Object.assign(this.appEnv.allocSlider(name, this.r2tBox, below), BARS, { OnSlideDone })
    return this.#slider
  }
  #followHandle() {
    const [x = 0] = this.#handle.getPos()
    if (this.phase === 'settled') this.halt()
    else this.#slider?.setSlidePos(1 - x / this.appEnv.scrSize[0])
  }
}
