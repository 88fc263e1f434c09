import type { Color, Drawable, Item, ItemDesc, Size, TextFields } from '../../../host/hud/types.ts'
import { Style } from './style.ts'

export type Place = readonly Size[]
/** 0 left or top, 1 centre, 2 right or bottom. */
export type Align = 0 | 1 | 2

/** A text; `setText`, `getText`, `setColor`, `setDotCut`, `setTextEx` and `getTextW` are operations of the item. */
export interface TextItem extends Item {
  objText: Drawable
}

interface Line extends TextFields {
  font_size: number
  color: Color
}
/** One line high, whatever it says. */
const line = (pos: Place, id: string, w: Size, ch: Align, cv: Align, text: Line): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h: text.font_size,
  anchor_h: ch,
  anchor_v: cv,
  auto_size: 0,
  obj: { type: 'text', id: 'Text', ...text },
  OnCreate: keepText,
})
const memo = (pos: Place, id: string, w: Size, h: Size, text: Line): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h,
  auto_size: 0,
  obj: { type: 'text', id: 'Text', wrap: 1, dotcut: 1, ...text },
  OnCreate: keepText,
})
function keepText(this: TextItem) {
  this.objText = this.getObj()!
}

/** Texts in one line and texts that wrap. `ah`, `av` align the text in its item, `ch`, `cv` the item on `pos`. */
export class Texts extends Style {
  txtTiny(pos: Place, id: string, text: string, w: Size, ah: Align, color: Color, cv: Align, ch: Align) {
    const { txtSize, txtFont } = this
    return line(pos, id, w, ch, cv, { text, color, align_h: ah, font: txtFont.tiny, font_size: txtSize.tiny })
  }
  txtSmall(pos: Place, id: string, text: string, w: Size, ah: Align, color: Color, cv: Align, ch: Align) {
    const { txtSize, txtFont } = this
    return line(pos, id, w, ch, cv, {
      text,
      color,
      align_h: ah,
      font: txtFont.small,
      font_size: txtSize.small,
    })
  }
  txtMid(pos: Place, id: string, text: string, w: Size, ah: Align, color: Color, cv: Align, ch: Align) {
    const { txtSize, txtFont } = this
    return line(pos, id, w, ch, cv, { text, color, align_h: ah, font: txtFont.mid, font_size: txtSize.mid })
  }
  txtHuge(pos: Place, id: string, text: string, w: Size, ah: Align, color: Color, cv: Align, ch: Align) {
    const { txtSize, txtFont } = this
    return line(pos, id, w, ch, cv, { text, color, align_h: ah, font: txtFont.huge, font_size: txtSize.huge })
  }
  /** Here the anchors come the other way round. */
  txtBig(
    pos: Place,
    id: string,
    text: string,
    w: Size,
    ah: Align,
    av: Align,
    color: Color,
    ch: Align,
    cv: Align,
    style = '',
  ) {
    return line(pos, id, w, ch, cv, {
      text,
      color,
      style,
      align_h: ah,
      align_v: av,
      font_size: this.txtSize.big,
    })
  }
  txtLarge(
    pos: Place,
    id: string,
    text: string,
    w: Size,
    ah: Align,
    color: Color,
    cv: Align,
    ch: Align,
    style = '',
  ) {
    const { txtSize, txtFont } = this
    return line(pos, id, w, ch, cv, {
      text,
      color,
      style,
      align_h: ah,
      font: txtFont.large,
      font_size: txtSize.large,
    })
  }
  /** `sf` 1 shrinks the text until it fits. */
  txtSHuge(
    pos: Place,
    id: string,
    text: string,
    w: Size,
    ah: Align,
    color: Color,
    cv: Align,
    ch: Align,
    sf?: 0 | 1,
    dotcut: 0 | 1 = 0,
  ): ItemDesc {
    const { txtSize, txtFont } = this
    const look = { text, color, dotcut, align_h: ah, font: txtFont.huge, font_size: txtSize.shuge }
    return { ...line(pos, id, w, ch, cv, look), fit_scale: sf ?? 0 }
  }

  memoSmall(pos: Place, id: string, text: string, w: Size, h: Size, color: Color, av?: Align) {
    const { txtSize, txtFont } = this
    const look = { text, color, align_v: av, font: txtFont.small, font_size: txtSize.small }
    return memo(pos, id, w, h, { ...look, l_space: 3 })
  }
  memoMid(pos: Place, id: string, text: string, w: Size, h: Size, color: Color, av?: Align): ItemDesc {
    const { txtSize, txtFont } = this
    const look = { text, color, align_v: av, font: txtFont.mid, font_size: txtSize.mid }
    return { ...memo(pos, id, w, h, look), clip: 1 }
  }
  memoBig(pos: Place, id: string, text: string, w: Size, h: Size, color: Color, av?: Align) {
    const { txtSize, txtFont } = this
    return memo(pos, id, w, h, { text, color, align_v: av, font: txtFont.big, font_size: txtSize.big })
  }
  /** Scrolls by finger. */
  memoMidS(pos: Place, id: string, text: string, w: Size, h: Size, color: Color): ItemDesc {
    return {
      type: 'memo',
      id,
      pos,
      w,
      h,
      ui_event: 1,
      clip: 1,
      text: { type: 'text', text, color, font_size: this.txtSize.mid },
      OnCreate: keepText,
    }
  }
}
