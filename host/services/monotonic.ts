/** One moment by both clocks of a page, ms. */
export interface Moment {
  /** ms since 1970, by the clock of the player's device. */
  now: number
  /** ms by a clock that only goes forward. */
  elapsed: number
}

/**
 * Smallest jump of the device's clock that counts as a system sleep, ms. Clocks drift, and are read one after the
 * other.
 */
const MIN_SLEEP_MS = 1000

/**
 * Monotonic time for timeouts, unaffected when the player sets the device's clock back. Some machines stop
 * their monotonic clock during system sleep; there the wall clock tells how long it was.
 */
export class MonotonicTime {
  #last: number
  /** Offset from the platform's monotonic clock to this one. */
  #ahead: number

  /** `running` is a clock that only goes forward. */
  constructor(now: number, running: number) {
    this.#last = this.#ahead = now - running
  }

  /** Adds this time, as if it had passed. */
  skip(ms: number) {
    this.#ahead += ms
  }

  at(now: number, running: number): Moment {
    const jump = now - running - this.#last
    this.#last += jump
    if (jump > MIN_SLEEP_MS) this.#ahead += jump
    return { now, elapsed: running + this.#ahead }
  }
}
