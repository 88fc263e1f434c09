/*
 * Builds the descriptions of tappable rows for lists and menus. Plain rows draw their caption,
 * lines and background anew in each state, so both states must be kept alike. Rows with an icon
 * hold their content in child items, and their states add only a background or a highlight.
 * `OnCreate` finds those children by id for the setters to use. Fonts, sizes and the screen width
 * are read from the shared style while a description is built, so `init` has to run before that.
 */
import type { DescOf, Drawable, Item, ItemDesc, Key, ScrollBox, Size } from '#host/hud/types.ts'
import { Buttons, captions } from './buttons.ts'
import { type Layer, slices, smart } from './layers.ts'
import { IXOUI, UI, WHITE } from './style.ts'
import type { Place } from './texts.ts'
import type { UnreadMark } from './unreadMarks.ts'

/**
 * `objMark` stays unset until the first `setMark`; the other fields are filled by `findRowItems`
 * when the row is created.
 */
export interface RowButton extends Key {
  objPicture: Item
  hudMore: Item
  objTextU: Drawable
  objMark?: UnreadMark
  setMoreMark(on: 0 | 1): void
  /** Shows a dot behind the caption. */
  setMark(count: number): void
}
export interface PhotoRowButton extends Key {
  objPicture: Item
  hudMore: Item
  photoScrollBox: ScrollBox
}

/** Highlight of a row while it is pressed. */
const pressedBox = (x: number, y: number): Layer => ({
  type: 'box',
  color: [1, 0.95, 0.8, 0.2],
  coner: 30,
  smtx: x,
  smty: y,
  smtw: `FW-${2 * x}`,
  smth: `FH-${2 * y}`,
})
/**
 * Serves as `OnCreate` for the icon rows with a caption. It relies on the ids that `rowPicture`
 * and `rowMore` give, and on each such row naming its caption drawable `TextU`; renaming one of
 * them means changing it here too.
 */
function findRowItems(this: RowButton) {
  this.objPicture = this.requireItem('Picture')
  this.hudMore = this.requireItem('HudMore')
  this.objTextU = this.requireObj('TextU')
}

/** Buttons that fill a row of a list or menu. */
export class Rows extends Buttons {
  /** A plain row on a light background. Uncalled. */
  rowBtn(pos: Place, id: string, text: string, _mark?: 0 | 1): ItemDesc {
    const { txtSize, txtFont, colorTxt, colorBg, rowH, lineH } = this
    // The background comes first so that lines and caption lie over it. With `lineH` 6 the top
    // line covers -2 to 4, and the bottom line starts right below the row's edge. `smty` also
    // shifts the caption by 1 in the pressed state.
    const stateOf = (textId: string, background: 0 | 1, smty: number) =>
      smart(
        { type: 'box', color: colorBg[background] },
        slices(UI, 'img_line_top', [3, 6, 3, 0], { smty: -2, smth: lineH }),
        slices(UI, 'img_line_btm', [3, 6, 3, 0], { smty: 'FH', smth: lineH }),
        {
          type: 'text',
          id: textId,
          text,
          color: colorTxt[0],
          font: txtFont.big,
          font_size: txtSize.big,
          align_h: 1,
          align_v: 1,
          smty,
        },
      )
    return {
      type: 'key',
      id,
      pos,
      w: 'FW',
      h: rowH,
      state_up: stateOf('TextU', 0, 0),
      state_down: stateOf('TextD', 1, 1),
      ...captions,
    }
  }

  iconRowBtn(
    pos: Place,
    id: string,
    text: string,
    mark: 0 | 1,
    icon: string,
    _line?: number,
  ): DescOf<RowButton> {
    const { rowH } = this
    // Only the description of the dot is made here. `setMark` creates the item from it when a mark
    // is first needed.
    const dot = this.mrkUnread([0, 0], 'Mark', '', 32, 32)
    return {
      type: 'key',
      id,
      pos,
      w: 'FW',
      h: rowH,
      audio_down: 'audio/button2.wav',
      state_down: smart(pressedBox(20, 30)),
      children: [
        this.rowPicture(icon),
        this.rowMore(mark),
        {
          type: 'icon',
          id: 'HudTxt',
          pos: [120, rowH / 2],
          w: 'FW-160',
          h: 40,
          anchor_v: 1,
          obj: { type: 'text', id: 'TextU', text, color: WHITE, font_size: 40, style: 'b' },
        },
      ],
      OnCreate: findRowItems,
      setText: captions.setText,
      setTextEx: captions.setTextEx,
      // Works even if the row began without its arrow, because `rowMore` builds the item in either
      // case and only sets whether it is displayed.
      setMoreMark(this: RowButton, on: 0 | 1) {
        this.hudMore.setDisplay(on)
      },
      setMark(this: RowButton, count: number) {
        // The caption starts at 120, so this leaves a gap of 20 behind it: a text 200 wide ends at
        // 320 and the mark goes to 340. The place is used only when the mark is created, so a
        // later change of caption doesn't move it.
        const pos = [140 + this.objTextU.getTextW(), rowH / 2]
        if (this.objMark) this.objMark.setNum(count)
        else this.objMark = this.appendNewChild<UnreadMark>({ css: dot, pos })
        this.objMark.setDisplay(1)
      },
    }
  }
  /**
   * The picture is 100 wide with its middle at 70, so it covers 20 to 120, which is where the
   * captions and the photo strip begin. An empty `icon` leaves out the image but keeps the item,
   * so that looking up `Picture` still finds one.
   */
  private rowPicture(icon: string): ItemDesc {
    return {
      type: 'icon',
      id: 'Picture',
      pos: [70, this.rowH / 2],
      w: 100,
      h: 100,
      anchor_h: 1,
      anchor_v: 1,
      obj: icon ? { type: 'image', spl: IXOUI, image: `icon_80_${icon}` } : undefined,
    }
  }
  /**
   * The arrow's place counts from the right end of the row, so it follows the row's width. It is
   * described even when `shown` is 0, because each `OnCreate` here that looks for `HudMore` needs
   * it.
   */
  private rowMore(shown: 0 | 1): ItemDesc {
    const { rowH, rowIconSz } = this
    return {
      type: 'icon',
      id: 'HudMore',
      pos: ['FW-30', rowH / 2],
      w: rowIconSz,
      h: rowIconSz,
      anchor_h: 2,
      anchor_v: 1,
      display: shown,
      obj: { type: 'image', spl: IXOUI, image: 'img_more' },
    }
  }

  /** A row with an icon, in a box of its own. Uncalled. */
  iconBoxBtn(
    pos: Place,
    id: string,
    w: Size,
    text: string,
    icon: string,
    color: readonly number[],
    _txtColor?: readonly number[],
  ): DescOf<RowButton> {
    const { rowH, txtSize, txtFont } = this
    // Keeps the box 10 away from each edge, hence the 20 off width and height. Both states share
    // it, so the box doesn't jump when pressed.
    const inset = { smtx: 10, smty: 10, smtw: 'FW-20', smth: 'FH-20' }
    return {
      type: 'key',
      id,
      pos,
      w,
      h: rowH,
      audio_down: 'audio/button2.wav',
      state_up: smart(slices(IXOUI, 'box_rndbox40', [24, 24, 24, 24], { color, ...inset })),
      state_down: smart(slices(IXOUI, 'box_rndbox40', [45, 45, 45, 45], inset), pressedBox(24, 24)),
      children: [
        this.rowPicture(icon),
        this.rowMore(1),
        {
          type: 'icon',
          id: 'HudText',
          pos: [120, rowH / 2],
          w: 'FW-200',
          h: txtSize.large,
          anchor_v: 1,
          obj: {
            type: 'text',
            id: 'TextU',
            text,
            color: WHITE,
            font: txtFont.large,
            font_size: txtSize.large,
            align_v: 1,
            fit_scale: 1,
          },
        },
      ],
      OnCreate: findRowItems,
      setText: captions.setText,
    }
  }

  /** A row with a strip for small photos, which the screen fills and sizes. */
  iconPersonPhotoRowBtn(
    pos: Place,
    id: string,
    _text: string,
    mark: 0 | 1,
    icon: string,
    _line?: number,
  ): ItemDesc {
    // `_text` and `_line` have no effect here. The strip is 80 high and centred: with `rowH` 160
    // it starts at 40.
    const { rowH } = this
    return {
      type: 'key',
      id,
      pos,
      w: 'FW',
      h: rowH,
      audio_down: 'audio/button2.wav',
      state_down: smart(pressedBox(20, 20)),
      children: [
        this.rowPicture(icon),
        this.rowMore(mark),
        {
          type: 'scrollbox',
          id: 'perSonPhotoScrollBox',
          pos: [120, (rowH - 80) / 2],
          w: 'FW-200',
          h: 80,
          ui_event: 0,
        },
      ],
      // `findRowItems` doesn't fit here, as this row has a photo strip and no `TextU`. The strip
      // is kept in `photoScrollBox` so that the screen can add photos to it.
      OnCreate(this: PhotoRowButton) {
        this.objPicture = this.requireItem('Picture')
        this.hudMore = this.requireItem('HudMore')
        this.photoScrollBox = this.requireItem<ScrollBox>('perSonPhotoScrollBox')
        this.photoScrollBox.setLayoutMode(1)
      },
    }
  }

  /** A light row with an arrow. `line` says where in its group it is: 1 alone, 2 first, 3 between, 4 last. Uncalled. */
  txtRowBtn(pos: Place, text: string, line: number, id: string): ItemDesc {
    const { scrW, rowH, rowSmtxL, rowIconSz, lineH, txtSize, txtFont, colorTxt, colorBg } = this
    // In a group of three rows, with `line` 2, 3 and 4, the first draws the outer top line, the
    // other two draw a separator above themselves, and only the last adds the bottom line. A
    // single row, with `line` 1, draws both outer lines.
    const first = line === 1 || line === 2
    // Separators start 15 from the left, level with the text, while outer lines span the full
    // width. On a screen 750 wide a separator is 735 long.
    const start = line === 3 || line === 4 ? 15 : 0
    // Text and arrow are centred by hand from their sizes: with `rowH` 160, text of size 32 starts
    // at 64 and the arrow of 64 at 48. Only the text id and the background differ between the
    // states.
    const stateOf = (textId: string, background: 0 | 1) =>
      smart(
        { type: 'box', color: colorBg[background] },
        slices(UI, first ? 'img_line_top' : 'img_line_mid', [3, 6, 3, 0], {
          smtx: start,
          smtw: scrW - start,
          smty: lineH - 8,
          smth: lineH,
        }),
        {
          type: 'text',
          id: textId,
          text,
          color: colorTxt[0],
          font: txtFont.big,
          font_size: txtSize.big,
          smtx: rowSmtxL,
          smty: (rowH - txtSize.big) / 2,
        },
        {
          type: 'image',
          spl: IXOUI,
          image: 'img_more',
          smtx: scrW - rowIconSz - rowSmtxL,
          smty: (rowH - rowIconSz) / 2,
          smtw: rowIconSz,
          smth: rowIconSz,
        },
        ...(line === 2 || line === 3
          ? []
          : [slices(UI, 'img_line_btm', [3, 6, 3, 0], { smty: rowH, smth: lineH })]),
      )
    return {
      type: 'key',
      id,
      pos,
      w: scrW,
      h: rowH,
      state_up: stateOf('TextU', 0),
      state_down: stateOf('TextD', 1),
      ...captions,
    }
  }
}
