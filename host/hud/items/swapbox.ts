import { ItemFace, itemOf } from '../face.ts'
import { HudItem } from '../item.ts'
import type { Slide } from '../kinds.ts'
import type { Flag, ItemDesc, SwapBox } from '../types.ts'
import type { World } from '../world.ts'
import { Glide } from './glide.ts'

class SwapFace extends ItemFace implements SwapBox {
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
  static override readonly Face = SwapFace
  static override readonly fields = new Set([...HudItem.fields, 'right_space', 'right_gap'])
  readonly #room: number
  readonly #gap: number
  #allowed = true
  readonly #glide: Glide
  override readonly slide: Slide

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, ui_event: desc.ui_event ?? 1 })
    const { right_space = 0, right_gap = 0 } = desc as { right_space?: number; right_gap?: number }
    this.#room = right_space
    this.#gap = right_gap
    const glide = new Glide(
      world.clock,
      () => -this.#room,
      () => this.#place(),
    )
    this.#glide = glide
    this.slide = {
      across: true,
      canSlide: () => this.#allowed && this.#room > 0,
      grab: () => {
        glide.grab()
        this.#closeOthers()
      },
      by: way => glide.by(way),
      letGo: () => {
        glide.held = false
        glide.glideTo(glide.pos < 0 && -glide.pos >= this.#gap ? -this.#room : 0, SNAP)
      },
    }
  }

  allow(on: boolean) {
    this.#allowed = on
    if (!on) this.close()
  }
  close() {
    if (this.#glide.pos !== 0) this.#glide.glideTo(0, SNAP)
  }
  #closeOthers() {
    for (const row of this.parent?.children ?? []) if (row !== this && row instanceof SwapItem) row.close()
  }

  #place() {
    const [body, side] = this.children
    if (body) {
      body.slotX = this.#glide.pos
      body.posed()
    }
    if (!side) return
    side.slotX = this.left + Math.abs(this.w) - Math.abs(side.w) - side.left
    side.show(this.#glide.pos < 0)
    side.posed()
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
    this.#glide.halt()
    super.free()
  }
}
