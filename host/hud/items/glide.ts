import type { Clock } from '../clock.ts'

/** Share of its speed that content keeps each tick after the finger has let go. */
const KEPT = 0.95
/** Ticks of the way back from beyond an end. */
const BACK = 15
/** Units a tick; slower counts as resting. */
const REST = 0.1

/** An offset that follows a finger, glides on and springs back: 0 at the start, below 0 further on. */
export class Glide {
  pos = 0
  held = false
  #speed = 0
  #run: { from: number; to: number; tick: number; ticks: number } | null = null
  readonly #clock: Clock
  readonly #least: () => number
  readonly #moved: () => void
  readonly #most: number

  /** `least` is the offset at the far end; `moved` hears of each change. */
  constructor(clock: Clock, least: () => number, moved: () => void, mostSpeed = 100) {
    this.#clock = clock
    this.#least = least
    this.#moved = moved
    this.#most = mostSpeed
  }

  /** Way beyond the nearer end: above 0 before the start, below 0 behind the end. */
  get beyond() {
    const least = this.#least()
    return this.pos > 0 ? this.pos : this.pos < least ? this.pos - least : 0
  }
  get rests() {
    return !this.held && !this.#clock.runs(this)
  }

  put(pos: number) {
    this.halt()
    this.#set(pos)
  }
  #set(pos: number) {
    if (pos === this.pos) return
    this.pos = pos || 0
    this.#moved()
  }
  halt() {
    this.#speed = 0
    this.#run = null
    this.#clock.stop(this)
  }
  glideTo(pos: number, ticks: number) {
    this.#speed = 0
    this.#run = { from: this.pos, to: pos, tick: 0, ticks }
    this.#clock.start(this)
  }

  grab() {
    this.halt()
    this.held = true
  }
  by(way: number) {
    // Beyond an end it follows by half, but the part up to the end wholly.
    const least = this.#least()
    let pos = this.pos
    let left = way
    const inner = Math.min(0, Math.max(least, pos))
    if (pos === inner) {
      const next = Math.min(0, Math.max(least, pos + left))
      left -= next - pos
      pos = next
    }
    this.#set(pos + left / 2)
  }
  letGo(speed: number) {
    this.held = false
    if (this.beyond !== 0) this.#springBack()
    else if (Math.abs(speed) > REST) {
      this.#speed = Math.max(-this.#most, Math.min(this.#most, speed))
      this.#run = null
      this.#clock.start(this)
    }
  }
  #springBack() {
    this.glideTo(this.pos > 0 ? 0 : this.#least(), BACK)
  }
  /** The ends have moved: what lies beyond goes back to the content, at once. */
  fit() {
    if (this.held || this.#clock.runs(this)) return
    this.#set(Math.min(0, Math.max(this.#least(), this.pos)))
  }

  step() {
    const run = this.#run
    if (run) {
      run.tick++
      const left = 1 - run.tick / run.ticks
      this.#set(left <= 0 ? run.to : run.to + (run.from - run.to) * left * left)
      if (left > 0 || this.#run !== run) return
      this.halt()
      // The ends may have moved meanwhile.
      if (this.beyond !== 0) this.#springBack()
      return
    }
    this.#speed *= this.beyond === 0 ? KEPT : 0.5
    this.#set(this.pos + this.#speed)
    if (Math.abs(this.#speed) > (this.beyond === 0 ? REST : 1)) return
    this.halt()
    if (this.beyond !== 0) this.#springBack()
  }
}
