/*
 * Shows a value as a share of a picture, given by its place between a minimum and a maximum.
 * `setValue` sets it directly, while `startTimer` puts the drawable on the clock, and `step` then
 * raises the value with the time passed until it reaches the maximum. Both ways call `changed`,
 * which makes `draw` run again.
 */
import type { Color, DrawableDesc, DrawablePicture, ValueBarDesc } from '../types.ts'
import type { World } from '../world.ts'
import { PictureDrawable } from './picture.ts'

/** "valbar": a value as part of a picture, also as a countdown. */
export class BarDrawable extends PictureDrawable {
  #min: number
  #max: number
  #value: number
  readonly #missing: Color | undefined
  readonly #ring: boolean
  /** True for a countdown, which shows the time that is left. */
  #counts = false
  /** When the countdown was started, ms. */
  #start = 0
  #left: Color | null = null

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const bar = desc as ValueBarDesc
    this.#min = bar.val_min ?? 0
    this.#max = bar.val_max ?? 100
    this.#value = bar.val ?? this.#min
    this.#missing = bar.bg_color
    this.#ring = bar.draw_mode === 1
  }

  override setValue(value: number) {
    // A countdown left on the clock would overwrite the new value in its next step.
    this.world.clock.stop(this)
    this.#counts = false
    this.#value = value
    this.changed()
  }
  /**
   * During a countdown this is the time passed in ms, not the time left.
   */
  override getValue() {
    return this.#value
  }
  override startTimer(ms: number, _show: number) {
    this.#min = 0
    this.#max = ms
    this.#value = 0
    this.#start = this.world.ports.now()
    this.#counts = true
    this.world.clock.start(this)
    this.changed()
  }
  step() {
    const before = this.#value
    // Measured by the time port instead of by counting ticks, so slow ticks do not lengthen the
    // countdown.
    this.#value = Math.min(this.#max, this.world.ports.now() - this.#start)
    if (this.#value >= this.#max) this.world.clock.stop(this)
    if (this.#value === before) return
    this.marks?.pass(before, this.#value)
    this.changed()
  }
  override setCDColor(color: Color) {
    this.#left = color
    this.changed()
  }

  protected draw(): readonly DrawablePicture[] {
    if (this.empty) return []
    const range = this.#max - this.#min
    // An empty range would divide by zero, so it counts as share 0. Values outside the range are
    // drawn as its nearer end.
    const share = range === 0 ? 0 : Math.min(1, Math.max(0, (this.#value - this.#min) / range))
    // A countdown draws the rest: after 3000 of 10000 ms the share is 0.3, and 0.7 is drawn.
    return [
      {
        ...this.common(),
        tint: (this.#counts && this.#left) || this.tint,
        kind: 'value',
        source: this.source,
        window: this.window,
        ring: this.#ring,
        share: this.#counts ? 1 - share : share,
        ...(this.#missing && { missing: this.#missing }),
      },
    ]
  }
}
