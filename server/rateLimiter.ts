const MAX_NAMES = 10_000

/** Sliding-window rate limit by key. */
export class RateLimiter {
  readonly #times = new Map<string, number[]>()
  /** Above this number of names, those without a recent event are removed. */
  #maxNames = MAX_NAMES

  constructor(
    readonly limit: number,
    readonly windowMs: number,
    readonly now: () => number,
  ) {}

  isLimited(name: string): boolean {
    return this.#recent(name).length >= this.limit
  }

  add(name: string) {
    if (this.#times.size > this.#maxNames) this.#clean()
    // More events would only take time. Twice the limit is enough for each `undo` to remove the right one.
    this.#times.set(name, [...this.#recent(name), this.now()].slice(-2 * this.limit))
  }

  /** Takes back the newest event. */
  undo(name: string) {
    this.#times.set(name, this.#recent(name).slice(0, -1))
  }

  #recent(name: string): number[] {
    const now = this.now()
    // Times in the future come from a clock that was wrong.
    return (this.#times.get(name) ?? []).filter(time => time > now - this.windowMs && time <= now)
  }

  #clean() {
    for (const name of this.#times.keys()) if (this.#recent(name).length === 0) this.#times.delete(name)
    // Checking thousands of recent names at every call would take long.
    this.#maxNames = Math.max(MAX_NAMES, 2 * this.#times.size)
  }
}
