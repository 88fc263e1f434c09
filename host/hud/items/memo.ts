import { ItemFace, itemOf } from '../face.ts'
import { HudItem, type Slide } from '../item.ts'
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
  readonly #glide: Glide
  override readonly slide: Slide

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0, clip: 1, ui_event: desc.ui_event ?? 1 })
    this.text = new TextLook(world, { ...(desc.text as object), type: 'text', wrap: 1 } as DrawableDesc)
    const least = () => Math.min(0, Math.abs(this.h) - this.text.natural(Math.abs(this.w))[1])
    const glide = new Glide(world.clock, least, () => this.sized())
    this.#glide = glide
    this.slide = {
      across: false,
      canSlide: () => least() < 0,
      grab: () => glide.grab(),
      by: way => glide.by(way),
      letGo: speed => glide.letGo(speed),
    }
  }
  override dress() {
    this.setLook(this.text)
  }
  override lookResized() {
    this.#glide.fit()
    this.sized()
  }
  protected override sized() {
    const w = Math.abs(this.w)
    this.text.place(0, this.#glide.pos, w, Math.max(Math.abs(this.h), this.text.natural(w)[1]))
  }
  override get handles() {
    return true
  }
  override free() {
    this.#glide.halt()
    super.free()
  }
}
