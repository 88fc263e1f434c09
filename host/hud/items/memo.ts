import { ItemFace, itemOf } from '../face.ts'
import { HudItem } from '../item.ts'
import type { Slide } from '../kinds.ts'
import { TextLook } from '../looks/text.ts'
import type { Drawable, DrawableDesc, ItemDesc, Memo } from '../types.ts'
import type { World } from '../world.ts'
import { Glide } from './glide.ts'

class MemoFace extends ItemFace implements Memo {
  getTextObj(): Drawable {
    return (itemOf(this) as MemoItem).text
  }
}

/** "memo": a text that wraps and scrolls by finger. */
export class MemoItem extends HudItem {
  static override readonly Face = MemoFace
  static override readonly fields = new Set([...HudItem.fields, 'text'])
  readonly text: TextLook
  /** Carries the text, as wide as the memo and as high as the text. */
  readonly #sheet: HudItem
  readonly #glide: Glide
  override readonly slide: Slide

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0, clip: 1, ui_event: desc.ui_event ?? 1 })
    this.text = new TextLook(world, { ...(desc.text as object), type: 'text', wrap: 1 } as DrawableDesc)
    this.#sheet = new HudItem(world, { w: Math.abs(this.w) })
    const least = () => Math.min(0, Math.abs(this.h) - this.#sheet.h)
    const glide = new Glide(world.clock, least, () => this.#place())
    this.#glide = glide
    this.slide = {
      across: false,
      canSlide: () => least() < 0,
      grab: () => glide.grab(),
      by: way => glide.by(way),
      letGo: speed => glide.letGo(speed),
    }
  }
  override dress(desc: ItemDesc) {
    super.dress(desc)
    this.#sheet.setLook(this.text)
    this.append(this.#sheet)
    this.#place()
  }
  override ownLook() {
    return this.text
  }

  #place() {
    this.#sheet.moveTo(this.left, this.top + this.#glide.pos)
  }
  /** The text has changed its height. */
  override contentChanged(child: HudItem) {
    if (child === this.#sheet) this.#glide.fit()
  }
  protected override sized() {
    super.sized()
    this.#sheet.setSize(Math.abs(this.w), undefined)
    this.#glide.fit()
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
