import type { Item, ItemDesc } from '#host/hud/types.ts'
import { MID } from '../../css/layers.ts'
import { UI } from '../../css/style.ts'
import { SPINNER } from '../../lists/listState.ts'

const MARK = 64

/** One picture of a viewer at the page's width, over its thumbnail while it loads. It scales about its top left corner. */
export class PictureFrame {
  readonly item: Item
  /** Address of the full picture. */
  picURL = ''
  picLoaded = false

  constructor(
    parent: Item,
    readonly page: readonly [w: number, h: number],
    moved: (frame: PictureFrame) => void,
  ) {
    const [w, h] = page
    const anis = [{ type: 'std', ani_spring: 0.5, OnAniDone: () => moved(this) }]
    this.item = parent.appendNewChild({ w, h, display: 0, ui_event: 0, anis })
  }

  /** Place and scale of the picture, and its size at that scale. */
  get pose() {
    const [x = 0, y = 0] = this.item.getPos()
    const [scale = 1] = this.item.getScale()
    return { x, y, scale, w: this.item.getW() * scale, h: this.item.getH() * scale }
  }
  put(x: number, y = 0, scale = 1) {
    this.item.requireAni(0).stop()
    this.item.setPos([x, y])
    this.item.setScale(scale)
  }
  moveTo(x: number, y = 0, scale = 1) {
    this.item.requireAni(0).startAniEx([x, y], scale, 1)
  }

  /** Shows a picture. Without a thumbnail there is no loading mark either. */
  setPic(address: string, thumbnail: string) {
    if (address === this.picURL) return
    const { item } = this
    const [w, h] = this.page
    this.picURL = address
    this.picLoaded = false
    item.clearChildren()
    item.setH(h)
    const centred = { type: 'icon', pos: [w / 2, h / 2], w: MARK, h: MARK, ...MID, auto_size: 0 } as const
    const add = (desc: ItemDesc) => item.appendNewChild({ ...centred, ...desc })
    const load = (url: string, loaded: (picture: Item, ok: boolean) => void) => {
      const OnLoad = (ok: 0 | 1) => picture.deadOut || loaded(picture, !!ok)
      const picture: Item = add({ display: 0, obj: { type: 'image', tex_url: url, OnLoad } })
      return picture
    }
    const showThumbnail = (picture: Item, ok: boolean) => {
      picture.setW(picture.getTexW())
      picture.setH(picture.getTexH())
      picture.setDisplay(ok)
    }
    const placeholders = thumbnail ? [load(thumbnail, showThumbnail), add({ obj: SPINNER })] : []
    load(address, (picture, ok) => {
      // A picture that fails leaves its thumbnail.
      for (const placeholder of placeholders.slice(ok ? 0 : 1)) item.removeChild(placeholder)
      if (ok) this.#show(picture)
      else add({ id: 'Broken', obj: { type: 'image', spl: UI, image: 'ui_icon_err' } })
    })
  }
  #show(picture: Item) {
    const [w, pageH] = this.page
    const h = (w * picture.getTexH()) / picture.getTexW() || w
    this.picLoaded = true
    this.item.setH(Math.max(h, pageH))
    picture.setW(w)
    picture.setH(h)
    picture.setPos([w / 2, this.item.getH() / 2])
    picture.setDisplay(1)
  }
}
