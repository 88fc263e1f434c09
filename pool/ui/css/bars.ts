import type { Color, DescOf, Drawable, DrawableDesc, Item, ItemDesc, Key, Size } from '#host/hud/types.ts'
import { type Layer, label, picture, smart } from './layers.ts'
import { IXOUI, type Style, UI, WHITE } from './style.ts'
import type { Place, TextItem } from './texts.ts'
import { Marks } from './unreadMarks.ts'

interface TitleBar extends Item {
  objTitleText: TextItem
  setTitle(text: string): void
}
/** The menus' table, cut off at this share of the page's height. */
export const tableBackdrop = (share: number): DrawableDesc => ({
  type: 'image',
  tex_url: 'snap://dock_video',
  tex_v: 1,
  tex_vh: -share,
})
/** The menus' table behind a bar, as dim as the page below. It fades out downwards. */
export const fadingTableBackdrop = (share: number): DrawableDesc => ({
  ...tableBackdrop(share),
  type: 'mskimg',
  color: [0.35, 0.35, 0.35, 1],
  msk_spl: IXOUI,
  msk_image: 'img_alphamask',
})

type BarStyle = Pick<Style, 'titleH' | 'topGap' | 'txtSize' | 'txtFont'>
/** Fields that all buttons of a title bar share. */
export const barButton = ({ titleH }: BarStyle, pos: Place, id: string) =>
  ({ type: 'key', id, pos, w: 150, h: titleH, audio_down: 'audio/button4.wav' }) as const
/** The caption of a button in a title bar. */
export const barCaption = (css: BarStyle, text: string, color: Color, alpha: number, smty: number): Layer =>
  label(css, 'mid', text, [...color.slice(0, 3), (color[3] ?? 1) * alpha], {
    id: 'TextU',
    smtx: '(FW-80)/2',
    smty,
    smtw: 80,
    smth: css.titleH - css.topGap,
  })
/** Name of the sprite for an icon of a title bar. */
export const titleIcon = (icon: string) => `icon_100_${icon.replace(/^ui_tbtn_/, '')}`
export function findCaption(this: Key & { objTextU: Drawable }) {
  this.objTextU = this.requireObj('TextU')
}

/** Title bars and their buttons. */
export class Bars extends Marks {
  boxUITitle(pos: Place, id: string, _h: Size | null, text: string): DescOf<TitleBar> {
    const { titleH, uiTopGap } = this
    return {
      type: 'icon',
      id,
      pos,
      w: 'FW',
      h: titleH + uiTopGap,
      obj: fadingTableBackdrop((titleH + uiTopGap) / this.scrH),
      children: [this.barTitle(text, 0)],
      OnCreate(this: TitleBar) {
        this.objTitleText = this.requireItem<TextItem>('TitleText')
      },
      setTitle(this: TitleBar, title: string) {
        this.objTitleText.setText(title)
      },
    }
  }
  /** The title, between the buttons of its bar. `up` raises it. */
  protected barTitle(text: string, up: number) {
    const { titleH, topGap, uiTopGap } = this
    const y = topGap + (titleH - topGap) / 2 + uiTopGap - up
    return this.txtSHuge(['FW/2', y], 'TitleText', text, 'FW-300', 1, WHITE, 1, 1, 1)
  }

  /** A title bar's button: a caption on an empty icon. `side` is 0 for left, 1 for right. Uncalled. */
  btnTxtUITitle(pos: Place, id: string, text: string, color: Color, side: 0 | 1): ItemDesc {
    const { titleH, topGap } = this
    const stateOf = (image: string, down: number, textY: number, alpha = 1) =>
      smart(
        picture(IXOUI, image, 100, {
          color: [1, 1, 1, alpha],
          smty: topGap + (titleH - topGap - 100) / 2 + down,
        }),
        barCaption(this, text, color, alpha, textY),
      )
    return {
      ...barButton(this, pos, id),
      anchor_h: side ? 2 : 0,
      state_up: stateOf('icon_100_empty', 0, topGap - 5),
      state_down: stateOf('icon_100_empty', 2, topGap - 2),
      state_disabled: stateOf('icon_100_blank', 0, topGap, 0.5),
      OnCreate: findCaption,
    }
  }

  /** A title bar's button with an icon: "back", "add" and the like. */
  btnImgUITitle(pos: Place, id: string, side: 0 | 1, icon: string): ItemDesc {
    const { titleH, topGap } = this
    const stateOf = (down: number, color: Color) =>
      smart(
        picture(IXOUI, titleIcon(icon), 100, {
          color,
          smtx: side ? 20 : 10,
          smty: topGap + (titleH - topGap) / 2 - 50 + down,
        }),
      )
    return {
      ...barButton(this, pos, id),
      state_up: stateOf(0, WHITE),
      state_down: stateOf(4, [0.9, 0.9, 0.9, 1]),
    }
  }

  /** A title bar's button with an icon and a caption. Uncalled. */
  btnMixUITitle(pos: Place, id: string, text: string, color: Color, side: 0 | 1, icon: string): ItemDesc {
    const { titleH, phoneBarH, titleIconSz, txtSize, txtFont } = this
    const stateOf = (textId: string, down: number, textColor: Color): DrawableDesc =>
      smart(
        {
          type: 'text',
          id: textId,
          text,
          color: textColor,
          font: txtFont.big,
          font_size: txtSize.big,
          align_h: side ? 2 : 0,
          align_v: 1,
          fit_scale: 1,
          smtx: side ? 0 : 66,
          smty: phoneBarH / 2 + down,
          smtw: 'FW-66',
        },
        {
          type: 'image',
          spl: UI,
          image: icon,
          smtx: side ? `FW-${titleIconSz}` : 0,
          smty: (titleH - titleIconSz + phoneBarH) / 2 + down,
          smtw: titleIconSz,
          smth: titleIconSz,
        },
      )
    const [r = 1, g = 1, b = 1] = color
    return {
      type: 'key',
      id,
      pos,
      w: 214,
      h: titleH,
      state_up: stateOf('TextU', 0, color),
      state_down: stateOf('TextD', 2, [r - 0.1, g - 0.1, b - 0.1, 1]),
      OnCreate(this: Key & { objTextU: Drawable; objTextD: Drawable }) {
        this.objTextU = this.requireObj('TextU')
        this.objTextD = this.requireObj('TextD')
      },
    }
  }
}
