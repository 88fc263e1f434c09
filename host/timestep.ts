import { TICK } from './tick.ts'

/** Turns real time into ticks: 60 a second by the clock, whatever the monitor. */
export class FixedTimestep {
  #last: number
  /** Time that no tick has used yet, ms. */
  #accumulator = 0

  /** Times are those of a clock that only goes forward, ms. */
  constructor(now: number) {
    this.#last = now
  }

  /** Number of ticks that are due; those beyond `most` are dropped. */
  due(now: number, maxTicks: number) {
    this.#accumulator += Math.max(0, now - this.#last)
    this.#last = now
    const ticks = Math.max(0, Math.floor(this.#accumulator / TICK + 1e-6))
    this.#accumulator = ticks > maxTicks ? 0 : this.#accumulator - ticks * TICK
    return Math.min(ticks, maxTicks)
  }

  /** One tick runs early; the next one waits for it. */
  borrow() {
    this.#accumulator -= TICK
  }
}
