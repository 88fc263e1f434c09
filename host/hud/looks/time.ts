/*
 * Shows a time that runs up or down as text. Each `step` adds or takes off what the real clock has
 * moved since `#seen`, tells the marks and rewrites the text.
 */
import type { DrawableDesc, Flag, TimeTextDesc } from '../types.ts'
import type { World } from '../world.ts'
import { TextLook } from './text.ts'

const two = (n: number) => String(n).padStart(2, '0')

/** "timetext": a text with a clock. It keeps to real time, also when ticks were left out. */
export class TimeLook extends TextLook {
  #prefix: string
  #ms: number
  #down: boolean
  readonly #form: number
  #paused: boolean
  /** The clock's reading at the last step. */
  #seen: number

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const clock = desc as TimeTextDesc
    this.#prefix = clock.prefix ?? ''
    this.#ms = clock.time ?? 0
    this.#down = clock.time_mode === 1
    this.#form = clock.time_style ?? 0
    this.#paused = !!clock.pause
    this.#seen = world.ports.now()
    if (!this.#paused) world.clock.start(this)
    this.#show()
  }

  step() {
    const now = this.world.ports.now()
    const before = this.#ms
    const way = now - this.#seen
    this.#seen = now
    this.#ms = this.#down ? Math.max(0, before - way) : before + way
    // Marks are told here only; `setTime` and `addTime` jump over them silently.
    this.marks?.pass(before, this.#ms)
    this.#show()
  }
  #show() {
    // Counting down rounds up, so 1 ms left still reads as one second and zero appears only at the
    // end.
    const seconds = (this.#down ? Math.ceil : Math.floor)(this.#ms / 1000)
    const minutes = Math.floor(seconds / 60)
    const hours = Math.floor(minutes / 60)
    // 3725000 ms reads 3725 in form 6, 62:05 in form 3 and 1:02:05 otherwise.
    const text =
      this.#form === 6
        ? String(seconds)
        : this.#form !== 3 && hours > 0
          ? `${hours}:${two(minutes % 60)}:${two(seconds % 60)}`
          : `${minutes}:${two(seconds % 60)}`
    this.setText(this.#prefix + text)
  }

  override setTime(ms: number) {
    this.#ms = ms
    this.#seen = this.world.ports.now()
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
    // Setting the same state again must not touch `#seen`, or the time since the last step would
    // be lost.
    if (!!on === this.#paused) return
    this.#paused = !!on
    // Read anew so that the length of a pause isn't counted on resuming.
    this.#seen = this.world.ports.now()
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
