/*
 * Shows a wrapped text in a clipped view and moves it by finger. The text hangs on an inner item
 * whose height follows it, and a `Scroller` supplies the offset at which `#place` puts that item.
 * A new text or a new size changes the limit, so both make the scroller fit again.
 */
import { TextDrawable } from '../drawables/text.ts'
import { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Scrollable } from '../registry.ts'
import type { Drawable, DrawableDesc, ItemDesc, Memo } from '../types.ts'
import type { World } from '../world.ts'
import { Scroller } from './scroller.ts'

class MemoApi extends ItemApi implements Memo {
  getTextObj(): Drawable {
    return (itemOf(this) as MemoItem).text
  }
}

/** "memo": a text that wraps and scrolls by finger. */
export class MemoItem extends HudItem {
  static override readonly Api = MemoApi
  static override readonly fields = new Set([...HudItem.fields, 'text'])
  readonly text: TextDrawable
  /** The item that carries the text, as wide as the memo and as high as the text. */
  readonly #content: HudItem
  readonly #scroller: Scroller
  override readonly scrollable: Scrollable

  constructor(world: World, desc: ItemDesc) {
    // `clip` comes after the description and can't be switched off, since the text is usually
    // higher than the memo; `ui_event` is only a default.
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0, clip: 1, ui_event: desc.ui_event ?? 1 })
    // `type` and `wrap` come last and override what the description says.
    this.text = new TextDrawable(world, { ...(desc.text as object), type: 'text', wrap: 1 } as DrawableDesc)
    this.#content = new HudItem(world, { w: Math.abs(this.w) })
    // Computed at each call, as both heights can change: 50 - 92 = -42 for a text of 92 in a memo
    // of 50, or 0 if it fits.
    const min = () => Math.min(0, Math.abs(this.h) - this.#content.h)
    const scroller = new Scroller(world.clock, min, () => this.#place())
    this.#scroller = scroller
    this.scrollable = {
      horizontal: false,
      canScroll: () => min() < 0,
      grab: () => scroller.grab(),
      by: delta => scroller.by(delta),
      endGesture: speed => scroller.endGesture(speed),
    }
  }
  override createDrawables(desc: ItemDesc) {
    super.createDrawables(desc)
    this.#content.setDrawable(this.text)
    this.append(this.#content)
    this.#place()
  }
  /**
   * The text hangs on the inner item, yet it is what the memo gives as its own drawable.
   */
  override ownDrawable() {
    return this.text
  }

  #place() {
    this.#content.moveTo(this.left, this.top + this.#scroller.pos)
  }
  /** Called when the height of the text has changed. */
  override contentChanged(child: HudItem) {
    // Other children don't affect how far the text scrolls. After a shorter text, this brings the
    // position back into range.
    if (child === this.#content) this.#scroller.fit()
  }
  protected override sized() {
    super.sized()
    // The width goes first: it decides where the text wraps and so its height, from which `fit`
    // takes the limit.
    this.#content.setSize(Math.abs(this.w), undefined)
    this.#scroller.fit()
    this.#place()
  }
  override get handles() {
    return true
  }
  override free() {
    // The scroller runs on the world's clock and would otherwise go on moving the content of a
    // freed memo.
    this.#scroller.halt()
    super.free()
  }
}
