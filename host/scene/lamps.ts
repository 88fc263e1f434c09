import type { Flag, Light } from './types.ts'
import { finiteNumber } from './vectors.ts'

/** Power when the sun is switched off: enough to see the table behind a result. */
const OFF = 0.45
/** Ticks that a change takes. */
const CHANGE = 20

/** The lamps over the table. They never jump from one level to another. */
export class Lamps implements Light {
  #on = true
  #maxPower = 1
  #goal = 1
  #step = 0
  /** Fraction of full light at present. */
  power = 1

  setEnable(on: Flag) {
    this.#on = !!on
    this.#retarget()
  }
  setPower(share: number) {
    this.#maxPower = Math.min(1, Math.max(0, finiteNumber(share, 'setPower')))
    this.#retarget()
  }
  #retarget() {
    this.#goal = Math.min(this.#maxPower, this.#on ? 1 : OFF)
    this.#step = Math.abs(this.#goal - this.power) / CHANGE
  }

  tick() {
    const left = this.#goal - this.power
    // Snaps to the goal, so that rounding errors add no extra tick.
    if (Math.abs(left) < this.#step * 1.5) this.power = this.#goal
    else this.power += Math.sign(left) * this.#step
  }
}
