import { TICK } from './tick.ts'

/** Turns real time into ticks: 60 a second by the clock, whatever the monitor. */
export class Pace {
  #last: number
  /** Time that no tick has used yet, ms. */
  #rest = 0

  /** Times are those of a clock that only goes forward, ms. */
  constructor(now: number) {
    this.#last = now
  }

  /** Number of ticks that are due; those beyond `most` are dropped. */
  due(now: number, most: number) {
    this.#rest += Math.max(0, now - this.#last)
    this.#last = now
    const ticks = Math.max(0, Math.floor(this.#rest / TICK + 1e-6))
    this.#rest = ticks > most ? 0 : this.#rest - ticks * TICK
    return Math.min(ticks, most)
  }

  /** One tick runs early; the next one waits for it. */
  borrow() {
    this.#rest -= TICK
  }
}
