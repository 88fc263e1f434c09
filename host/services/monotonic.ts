/** One moment by both clocks of a page, ms. */
export interface Moment {
  /** Since 1970, as the player's device has it. */
  now: number
  /** Only goes forward. */
  elapsed: number
}

/** Smaller jumps are not a system sleep: clocks drift, and are read one after the other. ms */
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

  /** As if so much more had passed. */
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
