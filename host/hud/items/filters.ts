import type { Steppable } from '../clock.ts'
import type { Filter, Slider, SliderBar, TextureBox } from '../types.ts'
import type { TextureItem } from './texture.ts'

/** Filters own nothing that would have to be freed, so holding them has no effect. */
export class BoxFilter implements Filter {
  [field: string]: unknown
  /** The box that has the filter now; it is drawn again when the filter changes. */
  protected box: TextureItem | null = null
  #sigma = 0

  constructor(readonly name: string) {}
  attach(box: TextureItem | null) {
    this.box = box
  }
  get sigma() {
    return this.#sigma
  }
  set sigma(sigma: number) {
    this.#sigma = sigma
    this.box?.markDirty()
  }
  hold() {}
  release() {}
  alloc() {}
}

/** A bar this close to its place has arrived; a share of the box's width. */
const ARRIVED = 0.001

/** "BarSlider" and "DragSlider": the box comes in as upright bars, one after the other. */
class BarSlider extends BoxFilter implements Slider, Steppable {
  kind = 0
  bar_num = 10
  alpha = 0
  timeGap = 1
  shadow = 0
  speed = 0.2
  target: TextureBox | null = null
  OnSlideDone?: () => void
  /** What is left of each bar's way, 1 to 0, in the order in which they start. Empty at rest. */
  #left: number[] = []
  #tick = 0

  override attach(box: TextureItem | null) {
    this.box?.world.clock.stop(this)
    this.#left = []
    super.attach(box)
  }
  setTgtR2Tex(box: TextureBox | null) {
    this.target = box
  }
  startSlideIn(speed = this.speed) {
    if (speed > 0) this.speed = Math.min(1, speed)
    if (this.#left.length === 0) this.setSlidePos(0)
    this.#tick = 0
    this.box?.world.clock.start(this)
  }
  setSlidePos(share: number) {
    const count = Math.max(1, Math.round(this.bar_num))
    const left = 1 - Math.min(1, Math.max(0, share))
    // Later bars trail behind the finger, and catch up at the end of its way.
    this.#left = Array.from({ length: count }, (_, i) => 1 - (1 - left) ** (1 + i / count))
    this.box?.world.clock.stop(this)
    this.box?.markDirty()
  }

  step() {
    const { box } = this
    if (!box) return
    const tick = this.#tick++
    this.#left = this.#left.map((left, i) => (tick < i * this.timeGap ? left : left * (1 - this.speed)))
    box.markDirty()
    if (this.#left.some(left => left > ARRIVED)) return
    this.#left = []
    box.world.clock.stop(this)
    box.world.clock.report(box.api, 'OnSlideDone', () => this.OnSlideDone?.())
  }

  /** Where the bars are drawn. The one with the longest way across the box starts first, so none overtakes another. */
  get bars(): SliderBar[] {
    const count = this.#left.length
    return this.#left.map((left, i) => ({
      from: (this.kind ? count - 1 - i : i) / count,
      width: 1 / count,
      shift: this.kind ? -left : left,
      alpha: this.alpha ? 1 - left : 1,
      shade: this.shadow ? Math.min(1, left * 10) : 0,
    }))
  }
}

export const newFilter = (name: string): BoxFilter =>
  name === 'BarSlider' || name === 'DragSlider' ? new BarSlider(name) : new BoxFilter(name)
