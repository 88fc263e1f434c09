import type { Color, Drawable, Item, ItemDesc, Size, TextFields } from '#host/hud/types.ts'
import { type FontSize, Style } from './style.ts'

export type Place = readonly Size[]
/** Alignment: 0 left or top, 1 centre, 2 right or bottom. */
type Align = 0 | 1 | 2

/** A text. `setText`, `getText`, `setColor`, `setDotCut`, `setTextEx` and `getTextW` are operations of the item. */
export interface TextItem extends Item {
  objText: Drawable
}

interface Line extends TextFields {
  font_size: number
  color: Color
  shader?: string
}
/** A text item that is one line high, whatever it says. */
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
  OnCreate: findText,
})
function findText(this: TextItem) {
  this.objText = this.requireObj()
}

/** Arguments of the methods for a plain line. `txtLarge` and `txtSHuge` take more after these. */
type LineArgs = [pos: Place, id: string, text: string, w: Size, ah: Align, color: Color, cv: Align, ch: Align]
type MemoArgs = [pos: Place, id: string, text: string, w: Size, h: Size, color: Color, av?: Align]

/** Texts in one line and texts that wrap. `ah`, `av` align the text in its item, `ch`, `cv` the item on `pos`. */
export class Texts extends Style {
  /** Uncalled. */
  txtTiny(...args: LineArgs) {
    return this.line('tiny', args)
  }
  txtSmall(...args: LineArgs) {
    return this.line('small', args)
  }
  txtMid(...args: LineArgs) {
    return this.line('mid', args)
  }
  txtHuge(...args: LineArgs) {
    return this.line('huge', args)
  }
  txtLarge(...[pos, id, text, w, ah, color, cv, ch, style = '']: [...LineArgs, style?: string]) {
    return this.line('large', [pos, id, text, w, ah, color, cv, ch], { style })
  }
  /** A title, in brass where its colour is white. `sf` 1 shrinks it towards the middle of its line until it fits. */
  txtSHuge(
    ...[pos, id, text, w, ah, color, cv, ch, sf = 0, dotcut = 0]: [...LineArgs, sf?: 0 | 1, dotcut?: 0 | 1]
  ): ItemDesc {
    const fields = { dotcut, font_size: this.txtSize.shuge, align_v: sf, shader: 'shader://FontBrass' }
    return { ...this.line('huge', [pos, id, text, w, ah, color, cv, ch], fields), fit_scale: sf }
  }
  private line(size: FontSize, [pos, id, text, w, ah, color, cv, ch]: LineArgs, more: Partial<Line> = {}) {
    const fields = { text, color, align_h: ah, font: this.txtFont[size], font_size: this.txtSize[size] }
    return line(pos, id, w, ch, cv, { ...fields, ...more })
  }
  /** A line in the size `big`. Its anchors come in the order `ch`, `cv`; the other methods take `cv`, `ch`. */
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
    const fields = { text, color, style, align_h: ah, align_v: av, font_size: this.txtSize.big }
    return line(pos, id, w, ch, cv, fields)
  }

  memoSmall(...args: MemoArgs) {
    return this.memo('small', args, { l_space: 3 })
  }
  /** Uncalled. */
  memoMid(...args: MemoArgs): ItemDesc {
    return { ...this.memo('mid', args), clip: 1 }
  }
  memoBig(...args: MemoArgs) {
    return this.memo('big', args)
  }
  private memo(size: FontSize, [pos, id, text, w, h, color, av]: MemoArgs, more: TextFields = {}): ItemDesc {
    const fields = { text, color, align_v: av, font: this.txtFont[size], font_size: this.txtSize[size] }
    return {
      type: 'icon',
      id,
      pos,
      w,
      h,
      auto_size: 0,
      obj: { type: 'text', id: 'Text', wrap: 1, dotcut: 1, ...fields, ...more },
      OnCreate: findText,
    }
  }
  /** A wrapped text that scrolls by finger. Uncalled. */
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
      OnCreate: findText,
    }
  }
}
