import type { DrawableDesc, ItemDesc } from '#host/hud/types.ts'
import type { Answered } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { onTap } from '../css/layers.ts'
import { DIM_COLOR, UI, WHITE } from '../css/style.ts'
import type { Place } from '../css/texts.ts'
import { Popup } from './popup.ts'

export const BOX_W = 640
/** Frame of all dialogs. */
export const FRAME: DrawableDesc = { type: '3x3', spl: UI, image: 'dlg_ask_bg', size3x3: [58, 58, 58, 58] }

/** The dimmed layer behind a dialog: it covers the page, and a tap on it may close the dialog. */
export const backdrop = (...children: ItemDesc[]): ItemDesc => ({
  type: 'icon',
  id: 'uiBox',
  w: 'FW',
  h: 'FH',
  ui_event: 1,
  obj: { type: 'box', color: DIM_COLOR },
  children,
})

/** The middle of the page, about which a dialog grows and fades. */
export const pop = (fade: object, ...children: ItemDesc[]): ItemDesc => ({
  id: 'Pop',
  pos: ['FW/2', 'FH/2'],
  anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 20, pos_mode: 1, fade_alpha: 0, ...fade }],
  children,
})

/** A framed text under a title, as high as the text needs. */
export const textBox = (
  css: CssLib,
  titleSize: number,
  more: ItemDesc,
  ...buttons: ItemDesc[]
): ItemDesc => ({
  type: 'autosize',
  id: 'FrmBox',
  w: BOX_W,
  auto_h: 1,
  auto_obj: 'TxtInfo',
  auto_y: 90,
  auto_dh: 80,
  min_h: 300,
  max_h: 640,
  obj: FRAME,
  ...more,
  children: [
    {
      type: 'icon',
      id: 'TxtTitle',
      pos: [20, 5],
      w: 'FW-40',
      h: 56,
      obj: {
        type: 'text',
        color: WHITE,
        font: css.txtFont.big,
        font_size: titleSize,
        style: 'b',
        align_h: 1,
        align_v: 1,
        fit_scale: 1,
      },
    },
    {
      type: 'icon',
      pos: [0, 60],
      w: 'FW',
      h: 6,
      obj: { type: '3x3', spl: UI, image: 'dlg_ask_line', size3x3: [100, 0, 100, 0] },
    },
    {
      type: 'icon',
      id: 'TxtInfo',
      pos: [40, 82],
      w: BOX_W - 80,
      obj: { type: 'text', color: WHITE, font_size: css.txtSize.mid, wrap: 1, l_space: 4 },
    },
    ...buttons,
  ],
})

/** A button of a dialog. */
export const dialogButton = (
  css: CssLib,
  pos: Place,
  id: string,
  w: number,
  text: string,
  tapped: () => void,
  kind: 'ok' | 'cancel' = 'ok',
): ItemDesc => ({
  css: kind === 'ok' ? css.stdBtnSure(pos, id, w, text) : css.stdBtnCancel(pos, id, w, text),
  audio_down: 'audio/button4.wav',
  audio_up: '',
  ...onTap(tapped),
})

/** Base of messages and questions, which differ only in their buttons. */
export abstract class TextPopup<
  A extends unknown[],
  V extends { title: string; info: string } & Answered<A>,
> extends Popup<A, V> {
  /** Describes the buttons, which are centred on the box's bottom edge. */
  protected abstract buttons(css: CssLib): ItemDesc[]

  protected layout(css: CssLib) {
    const place = { pos: [-BOX_W / 2, -150] }
    const buttons = { pos: ['FW/2', 'FH-5'], children: this.buttons(css) }
    return backdrop(pop({ fade_scale: 0.9 }, textBox(css, css.txtSize.large, place, buttons)))
  }
  protected fill({ title, info }: V) {
    this.setTitle(title)
    this.setInfo(info)
  }
  setTitle(text: string) {
    this.uiBox.requireItem('TxtTitle').setText(text)
  }
  /** Sets the text. One or two lines are centred in the box. */
  setInfo(text: string) {
    const item = this.uiBox.requireItem('TxtInfo')
    item.setText(text)
    const h = item.getTextH()
    item.setAlignH(h > 3 * this.appEnv.cssLib.txtSize.mid ? 0 : 1)
    item.setPos([40, Math.max(82, 160 - h / 2)])
  }
}
