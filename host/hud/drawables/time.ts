/*
 * Shows a running clock as text. Each step adds the real time since the previous step to a
 * millisecond count, or takes it off when counting down, and `#show` turns the result into a
 * string with the prefix in front. The world's clock is started or stopped as the pause state
 * changes, and the stored time of the last step is what keeps the count true to real time.
 */
import type { DrawableDesc, Flag, TimeTextDesc } from '../types.ts'
import type { World } from '../world.ts'
import { TextDrawable } from './text.ts'

const pad2 = (n: number) => String(n).padStart(2, '0')

/** "timetext": a text with a clock. It keeps to real time, even when ticks are left out. */
export class TimeDrawable extends TextDrawable {
  #prefix: string
  #ms: number
  #down: boolean
  readonly #form: number
  #paused: boolean
  /** Time of the last step, ms. */
  #lastNow: number

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const clock = desc as TimeTextDesc
    this.#prefix = clock.prefix ?? ''
    this.#ms = clock.time ?? 0
    this.#down = clock.time_mode === 1
    this.#form = clock.time_style ?? 0
    this.#paused = !!clock.pause
    this.#lastNow = world.ports.now()
    if (!this.#paused) world.clock.start(this)
    this.#show()
  }

  step() {
    const now = this.world.ports.now()
    const before = this.#ms
    const elapsed = now - this.#lastNow
    this.#lastNow = now
    this.#ms = this.#down ? Math.max(0, before - elapsed) : before + elapsed
    // Both ends of the step are passed on, since a late step can jump over several seconds at
    // once.
    this.marks?.pass(before, this.#ms)
    this.#show()
  }
  #show() {
    // With 1500 ms left a countdown shows 0:02 and reaches 0:00 only at zero, while counting up
    // shows 0:01.
    const seconds = (this.#down ? Math.ceil : Math.floor)(this.#ms / 1000)
    const minutes = Math.floor(seconds / 60)
    const hours = Math.floor(minutes / 60)
    // For 3725 seconds, form 6 gives 3725, form 3 gives 62:05 and the others 1:02:05.
    const text =
      this.#form === 6
        ? String(seconds)
        : this.#form !== 3 && hours > 0
          ? `${hours}:${pad2(minutes % 60)}:${pad2(seconds % 60)}`
          : `${minutes}:${pad2(seconds % 60)}`
    this.setText(this.#prefix + text)
  }

  override setTime(ms: number) {
    this.#ms = ms
    // Without this, the next step would also count the time that passed before the new value was
    // set.
    this.#lastNow = this.world.ports.now()
    this.#show()
  }
  override getTime() {
    return this.#ms
  }
  override addTime(ms: number) {
    this.#ms = Math.max(0, this.#ms + ms)
    this.#show()
  }
  override setPause(on: Flag) {
    if (!!on === this.#paused) return
    this.#paused = !!on
    // Time spent paused must not count, so measuring begins again here.
    this.#lastNow = this.world.ports.now()
    if (on) this.world.clock.stop(this)
    else this.world.clock.start(this)
  }
  override setPrefix(text: string) {
    this.#prefix = text
    this.#show()
  }
  override setTimeMode(mode: number) {
    this.#down = mode === 1
    this.#show()
  }
}
