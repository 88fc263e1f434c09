/*
 * Changes an item's width and height together: `startSize` stores the goal and starts a run,
 * `begins` notes the size the item has then, and `show` sets the sizes in between.
 */
import { BaseAnimation, between } from './base.ts'

/** Animates the item's width and height. */
export class Resize extends BaseAnimation {
  #from = [0, 0]
  #to = [0, 0]

  override startSize(w: number, h: number, time: number, curve?: number) {
    if (!this.attachedItem) return
    this.#to = [w, h]
    this.startRun(time, curve)
  }
  protected override begins() {
    if (this.attachedItem) this.#from = [this.attachedItem.w, this.attachedItem.h]
  }
  protected override show(share: number): undefined {
    const [w, h] = this.#from
    this.attachedItem?.setSize(between(w, this.#to[0], share), between(h, this.#to[1], share))
  }
}
