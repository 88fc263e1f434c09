/*
 * Runs an item's size to a target: `startSize` stores the target, `begins` reads the present size,
 * and `show` sets the values between.
 */
import { Ani, between } from './ani.ts'

/** Width and height of the item change on the way. */
export class Resize extends Ani {
  #from = [0, 0]
  #to = [0, 0]

  override startSize(w: number, h: number, time: number, curve?: number) {
    // Without an item nothing is started.
    if (!this.carrier) return
    this.#to = [w, h]
    this.startRun(time, curve)
  }
  protected override begins() {
    if (this.carrier) this.#from = [this.carrier.w, this.carrier.h]
  }
  protected override show(share: number): undefined {
    const [w, h] = this.#from
    this.carrier?.setSize(between(w, this.#to[0], share), between(h, this.#to[1], share))
  }
}
