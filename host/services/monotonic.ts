/** One moment by both clocks of a page, ms. */
export interface Moment {
  /** Since 1970, as the player's device has it. */
  now: number
  /** Only goes forward. */
  elapsed: number
}

/** Differences below it are no sleep: clocks are corrected little by little, and read one after the other. ms */
const NAP = 1000

/**
 * The time by which things are waited for. It does not mind when the player sets his device's clock back. Some
 * machines stop their running clock in a sleep; there the other one tells how long it was.
 */
export class MonotonicTime {
  #last: number
  /** Between the running clock and this one. */
  #ahead: number

  /** `running` is a clock that only goes forward. */
  constructor(now: number, running: number) {
    this.#last = this.#ahead = now - running
  }

  /** As if so much more had passed. */
  skip(ms: number) {
    this.#ahead += ms
  }

  at(now: number, running: number): Moment {
    const jump = now - running - this.#last
    this.#last += jump
    if (jump > NAP) this.#ahead += jump
    return { now, elapsed: running + this.#ahead }
  }
}
