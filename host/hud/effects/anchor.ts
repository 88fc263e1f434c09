import type { HudItem } from '../item.ts'
import { apply } from '../pose.ts'

export type Point = readonly [number, number]

/** What an effect is attached to. */
export interface Anchor {
  readonly item: HudItem | null
  /** Position on the page; once the anchor is gone, the last one. */
  at(): Point
  /** True when the item or particle is gone, which ends the effect. */
  gone(): boolean
}

/** The middle of an item plus an offset, which the item's scale leaves alone. */
export class OnItem implements Anchor {
  #last: Point = [0, 0]

  constructor(
    readonly item: HudItem,
    readonly offset: Point,
  ) {
    this.at()
  }
  at(): Point {
    const { item, offset } = this
    if (item.freed) return this.#last
    const middle: Point = [item.left + Math.abs(item.w) / 2, item.top + Math.abs(item.h) / 2]
    const [x, y] = apply(item.pageMatrix(), ...middle)
    this.#last = [x + offset[0], y + offset[1]]
    return this.#last
  }
  gone() {
    return this.item.freed
  }
}
