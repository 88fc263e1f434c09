import type { Clock } from '../clock.ts'

/** Share of its speed that content keeps each tick after the finger has let go. */
const FRICTION = 0.95
/** Ticks to spring back from an overscroll. */
const SPRING_BACK_TICKS = 15
/** Units a tick; slower counts as resting. */
const MIN_SPEED = 0.1

/** A scroll offset with inertia and spring-back: 0 at the start, below 0 further on. */
export class Scroller {
  pos = 0
  held = false
  #speed = 0
  #run: { from: number; to: number; tick: number; ticks: number } | null = null
  readonly #clock: Clock
  readonly #min: () => number
  readonly #moved: () => void
  readonly #max: number

  /** `min` is the offset at the far end; `moved` is called for each change. */
  constructor(clock: Clock, min: () => number, moved: () => void, maxSpeed = 100) {
    this.#clock = clock
    this.#min = min
    this.#moved = moved
    this.#max = maxSpeed
  }

  /** Distance past the nearer end: above 0 before the start, below 0 after the end. */
  get overscroll() {
    const min = this.#min()
    return this.pos > 0 ? this.pos : this.pos < min ? this.pos - min : 0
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
  animateTo(pos: number, ticks: number) {
    this.#speed = 0
    this.#run = { from: this.pos, to: pos, tick: 0, ticks }
    this.#clock.start(this)
  }

  grab() {
    this.halt()
    this.held = true
  }
  by(delta: number) {
    // Up to an end the content follows the finger fully, and beyond it by half.
    const min = this.#min()
    let pos = this.pos
    let left = delta
    const inner = Math.min(0, Math.max(min, pos))
    if (pos === inner) {
      const next = Math.min(0, Math.max(min, pos + left))
      left -= next - pos
      pos = next
    }
    this.#set(pos + left / 2)
  }
  endGesture(speed: number) {
    this.held = false
    if (this.overscroll !== 0) this.#springBack()
    else if (Math.abs(speed) > MIN_SPEED) {
      this.#speed = Math.max(-this.#max, Math.min(this.#max, speed))
      this.#run = null
      this.#clock.start(this)
    }
  }
  #springBack() {
    this.animateTo(this.pos > 0 ? 0 : this.#min(), SPRING_BACK_TICKS)
  }
  /** Called when an end has moved: content that lies beyond it jumps back. */
  fit() {
    if (this.held || this.#clock.runs(this)) return
    this.#set(Math.min(0, Math.max(this.#min(), this.pos)))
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
      if (this.overscroll !== 0) this.#springBack()
      return
    }
    this.#speed *= this.overscroll === 0 ? FRICTION : 0.5
    this.#set(this.pos + this.#speed)
    if (Math.abs(this.#speed) > (this.overscroll === 0 ? MIN_SPEED : 1)) return
    this.halt()
    if (this.overscroll !== 0) this.#springBack()
  }
}
