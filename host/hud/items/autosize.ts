import type { HudDrawable } from '../drawable.ts'
import { TextDrawable } from '../drawables/text.ts'
import { HudItem } from '../item.ts'
import { findItem, ItemApi, itemOf } from '../itemApi.ts'
import type { AutoSizeBox, Item, ItemDesc } from '../types.ts'
import type { World } from '../world.ts'

class AutoSizeApi extends ItemApi implements AutoSizeBox {
  setAutoObj(item: Item) {
    ;(itemOf(this) as AutoSizeItem).follow(itemOf(item))
  }
}

/** "autosize": a box as large as what it follows: one item, else its own text, else all its children. */
export class AutoSizeItem extends HudItem {
  static override readonly Api = AutoSizeApi
  static override readonly fields = new Set([
    ...HudItem.fields,
    ...'auto_obj auto_w auto_h auto_x auto_y auto_dw auto_dh min_w max_w min_h max_h'.split(' '),
  ])

  readonly #rules: ItemDesc
  #followed: HudItem | null = null
  #stale = true
  #inLayout = false
  /** True from a change of the size until `OnAutoSized` is called. */
  #sizeUnreported = false
  /** Width for which the height was worked out. */
  #layoutW: number

  constructor(world: World, desc: ItemDesc) {
    // With a size given, even 0, the item doesn't take its drawable's natural size: this class works it out.
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0 })
    this.#rules = desc
    this.#layoutW = this.w
    world.layoutQueue.add(this)
  }

  follow(item: HudItem | null) {
    if (this.#followed) this.#followed.follower = null
    this.#followed = item
    if (item) item.follower = this
    this.contentChanged()
  }
  override contentChanged() {
    if (this.#inLayout || this.freed) return
    this.world.layoutQueue.add(this)
    if (this.#stale) return
    this.#stale = true
    this.sizeChanged()
  }
  override drawableResized(_drawable: HudDrawable) {
    this.contentChanged()
  }
  protected override sized() {
    super.sized()
    // A text that wraps at another width has another height.
    if (this.#rules.auto_h && !this.#rules.auto_w && this.w !== this.#layoutW) this.contentChanged()
  }

  override updateLayout() {
    if (!this.#stale || this.#inLayout) return
    this.#inLayout = true
    try {
      const { auto_w, auto_h, auto_x = 0, auto_y = 0, auto_dw = 0, auto_dh = 0 } = this.#rules
      const {
        min_w = 0,
        max_w = Number.POSITIVE_INFINITY,
        min_h = 0,
        max_h = Number.POSITIVE_INFINITY,
      } = this.#rules
      const [w, h] = this.#content(auto_w ? max_w - auto_x - auto_dw : null)
      const before = [this.w, this.h]
      this.resize(
        auto_w ? Math.min(max_w, Math.max(min_w, auto_x + w + auto_dw)) : this.w,
        auto_h ? Math.min(max_h, Math.max(min_h, auto_y + h + auto_dh)) : this.h,
      )
      this.#layoutW = this.w
      if (this.w !== before[0] || this.h !== before[1]) this.#sizeUnreported = true
    } finally {
      this.#stale = false
      this.#inLayout = false
    }
  }
  override afterLayout() {
    if (!this.#sizeUnreported) return
    this.#sizeUnreported = false
    this.world.call(this.api, 'OnAutoSized', this.w, this.h)
  }

  /** Size of the content. `room` is the width that a text may take; null when the box has a width of its own. */
  #content(room: number | null): readonly [number, number] {
    const id = this.#rules.auto_obj
    if (id && !this.#followed) {
      this.#followed = findItem(this, id)
      if (this.#followed) this.#followed.follower = this
    }
    if (this.#followed && !this.#followed.freed) {
      this.#followed.updateLayout()
      return [Math.abs(this.#followed.w), Math.abs(this.#followed.h)]
    }
    const text =
      this.drawable &&
      [this.drawable, ...this.drawable.layers()].find(drawable => drawable instanceof TextDrawable)
    if (text) return room === null ? text.wrapped() : text.natural(Number.isFinite(room) ? room : undefined)
    return [this.#reach('w'), this.#reach('h')]
  }
  /**
   * How far the children reach from the edge that does not move. Children that follow the size of this box don't count.
   */
  #reach(side: 'w' | 'h') {
    const anchor = side === 'w' ? this.anchorH : this.anchorV
    let reach = 0
    for (const child of this.children) {
      if (!child.display || child.follows(side)) continue
      child.updateLayout()
      const from = side === 'w' ? child.x + child.left : child.y + child.top
      const to = from + Math.abs(child[side])
      reach = Math.max(reach, anchor === 0 ? to : anchor === 2 ? -from : 2 * Math.max(-from, to))
    }
    return reach
  }
}
