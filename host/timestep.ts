import { TICK } from './tick.ts'

/** Fixed timestep: turns real time into 60 ticks a second, whatever the refresh rate. */
export class FixedTimestep {
  #last: number
  /** Time that no tick has used yet, ms. */
  #accumulator = 0

  /** Times come from a monotonic clock, ms. */
  constructor(now: number) {
    this.#last = now
  }

  /** Number of ticks that are due; those beyond `maxTicks` are dropped. */
  due(now: number, maxTicks: number) {
    this.#accumulator += Math.max(0, now - this.#last)
    this.#last = now
    const ticks = Math.max(0, Math.floor(this.#accumulator / TICK + 1e-6))
    this.#accumulator = ticks > maxTicks ? 0 : this.#accumulator - ticks * TICK
    return Math.min(ticks, maxTicks)
  }

  /** Lets one tick run early; the next one waits for it. */
  borrow() {
    this.#accumulator -= TICK
  }
}
