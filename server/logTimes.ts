/** How far one address may push the times of log entries ahead of the clock, and how much of that it gets back; ms. */
const MAX_AHEAD = 5000
const RETURNED = 0.5

/**
 * No two log entries have the same time, so whoever makes more than one a millisecond pushes the times of all later ones
 * ahead of the clock. He has to wait then.
 */
export class LogTimes {
  /** By address: what it has pushed, and when. */
  readonly #ahead = new Map<string, { ms: number; since: number }>()

  add(ip: string, ms: number) {
    if (ms > 0) this.#ahead.set(ip, { ms: this.#of(ip) + ms, since: performance.now() })
  }

  mayWrite(ip: string): boolean {
    return this.#ahead.size === 0 || this.#of(ip) < MAX_AHEAD
  }

  #of(ip: string): number {
    const known = this.#ahead.get(ip)
    const left = known ? known.ms - (performance.now() - known.since) * RETURNED : 0
    if (left <= 0) this.#ahead.delete(ip)
    return Math.max(0, left)
  }
}
