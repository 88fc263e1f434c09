import { Ani, between } from './ani.ts'

/** Width and height of the item change on the way. */
export class Resize extends Ani {
  #from = [0, 0]
  #to = [0, 0]

  override startSize(w: number, h: number, time: number, curve?: number) {
    if (!this.item) return
    this.#to = [w, h]
    this.startRun(time, curve)
  }
  protected override begins() {
    if (this.item) this.#from = [this.item.w, this.item.h]
  }
  protected override show(share: number): undefined {
    const [w, h] = this.#from
    this.item?.setSize(between(w, this.#to[0], share), between(h, this.#to[1], share))
  }
}
