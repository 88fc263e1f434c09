/*
 * Lets a finger push a row's body aside to uncover a second child. A `Scroller` holds the offset,
 * from 0 when closed to minus `right_space` when open, and each change of it runs `#place`, which
 * moves both children. Letting go starts a run to one of those two ends, while closing and
 * grabbing a sibling row run towards 0.
 */
import { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Scrollable } from '../registry.ts'
import type { Flag, ItemDesc, SwapBox } from '../types.ts'
import type { World } from '../world.ts'
import { Scroller } from './scroller.ts'

class SwapApi extends ItemApi implements SwapBox {
  setSwapEnable(on: Flag) {
    ;(itemOf(this) as SwapItem).allow(!!on)
  }
  closeSwap() {
    ;(itemOf(this) as SwapItem).close()
  }
}

/** Ticks of the way to the open or the closed place. */
const SNAP = 10

/** "swapbox": a row whose body, child 0, slides aside and uncovers child 1 at its right end. */
export class SwapItem extends HudItem {
  static override readonly Api = SwapApi
  static override readonly fields = new Set([...HudItem.fields, 'right_space', 'right_gap'])
  readonly #revealW: number
  readonly #gap: number
  #allowed = true
  readonly #scroller: Scroller
  override readonly scrollable: Scrollable

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, ui_event: desc.ui_event ?? 1 })
    const { right_space = 0, right_gap = 0 } = desc
    this.#revealW = right_space
    this.#gap = right_gap
    const scroller = new Scroller(
      world.clock,
      () => -this.#revealW,
      () => this.#place(),
    )
    this.#scroller = scroller
    this.scrollable = {
      horizontal: true,
      canScroll: () => this.#allowed && this.#revealW > 0,
      grab: () => {
        scroller.grab()
        this.#closeOthers()
      },
      by: delta => scroller.by(delta),
      // The speed is ignored, so `held` is cleared here and the row snaps instead of gliding. With
      // `right_space` 80 and `right_gap` 30, letting go at -30 opens to -80 and at -29 closes. The
      // test for below 0 keeps an unmoved row shut when the gap is 0.
      endGesture: () => {
        scroller.held = false
        scroller.animateTo(scroller.pos < 0 && -scroller.pos >= this.#gap ? -this.#revealW : 0, SNAP)
      },
    }
  }

  allow(on: boolean) {
    this.#allowed = on
    if (!on) this.close()
  }
  close() {
    if (this.#scroller.pos !== 0) this.#scroller.animateTo(0, SNAP)
  }
  #closeOthers() {
    for (const row of this.parent?.children ?? []) if (row !== this && row instanceof SwapItem) row.close()
  }

  #place() {
    const [body, side] = this.children
    if (body) {
      body.slotX = this.#scroller.pos
      body.poseChanged()
    }
    if (!side) return
    // Puts the side at the right end: a row 300 wide with a side 80 wide gives 220 when both
    // `left` are 0.
    side.slotX = this.left + Math.abs(this.w) - Math.abs(side.w) - side.left
    side.show(this.#scroller.pos < 0)
    side.poseChanged()
  }
  override contentChanged(child: HudItem) {
    if (child === this.children[0] || child === this.children[1]) this.#place()
  }
  protected override sized() {
    super.sized()
    this.#place()
  }
  override get handles() {
    return true
  }
  override free() {
    // Halted first, so that no later step places children of a freed row.
    this.#scroller.halt()
    super.free()
  }
}
