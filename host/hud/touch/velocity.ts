const WINDOW_TICKS = 4

/** Estimates a finger's speed from its positions in the last ticks. */
export class VelocityTracker {
  /** Positions as tick, x, y. The latest one still changes during its tick. */
  #points: [number, number, number][] = []

  record(tick: number, x: number, y: number) {
    const last = this.#points.at(-1)
    if (last?.[0] === tick && this.#points.length > 1) {
      last[1] = x
      last[2] = y
      return
    }
    this.#points.push([tick, x, y])
    if (this.#points.length > WINDOW_TICKS + 2) this.#points.shift()
  }

  /** Mean speed over the last four ticks, in units a tick; over fewer when the finger came later. */
  speed(tick: number): [number, number] {
    const last = this.#points.at(-1)
    if (!last) return [0, 0]
    let from = this.#points[0]
    for (const point of this.#points) if (point[0] <= tick - WINDOW_TICKS) from = point
    const ticks = Math.min(WINDOW_TICKS, Math.max(1, tick - from[0]))
    return [(last[1] - from[1]) / ticks, (last[2] - from[2]) / ticks]
  }
}
