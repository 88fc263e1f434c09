/*
 * Draws a value as a share of a picture, either set directly or counted by the clock. `startTimer`
 * turns the bar into a countdown whose `step` works out the value from the time since the start,
 * so left-out ticks don't lengthen it. `setValue` ends the countdown.
 */
import type { Color, DrawableDesc, DrawablePicture, ValueBarDesc } from '../types.ts'
import type { World } from '../world.ts'
import { PictureLook } from './picture.ts'

/** "valbar": a value as part of a picture, also as a countdown. */
export class BarLook extends PictureLook {
  #least: number
  #most: number
  #value: number
  readonly #missing: Color | undefined
  readonly #ring: boolean
  /** A countdown shows what is left. */
  #counts = false
  /** The clock's reading at its start. */
  #start = 0
  #left: Color | null = null

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const bar = desc as ValueBarDesc
    this.#least = bar.val_min ?? 0
    this.#most = bar.val_max ?? 100
    this.#value = bar.val ?? this.#least
    this.#missing = bar.bg_color
    this.#ring = bar.draw_mode === 1
  }

  override setValue(value: number) {
    this.world.clock.stop(this)
    this.#counts = false
    this.#value = value
    this.changed()
  }
  override getValue() {
    return this.#value
  }
  override startTimer(ms: number, _show: number) {
    // The range becomes 0 to `ms` and stays so, also for a later `setValue`.
    this.#least = 0
    this.#most = ms
    this.#value = 0
    this.#start = this.world.ports.now()
    this.#counts = true
    this.world.clock.start(this)
    this.changed()
  }
  step() {
    const before = this.#value
    this.#value = Math.min(this.#most, this.world.ports.now() - this.#start)
    // The last step lands exactly on `#most`, so a mark placed there is still passed.
    if (this.#value >= this.#most) this.world.clock.stop(this)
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
    const range = this.#most - this.#least
    // Equal ends give 0 instead of a division by zero, and values outside the range are clamped.
    // In a countdown of 6000 ms, 1500 ms gone is a share of 0.25, drawn as 0.75.
    const share = range === 0 ? 0 : Math.min(1, Math.max(0, (this.#value - this.#least) / range))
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
