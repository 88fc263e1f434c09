import type {
  Animation,
  Color,
  Drawable,
  DrawableDesc,
  Item,
  ItemDesc,
  Key,
  Size,
  TextRun,
} from '../../../../../host/hud/types.ts'
import { middleKey, picture, slices, smart } from '../../../../ui/css/layers.ts'
import type { UnreadMark } from '../../../../ui/css/marks.ts'
import { BLACK, IXOUI, PZGM, WHITE } from '../../../../ui/css/style.ts'
import type { Place } from '../../../../ui/css/texts.ts'
import type { EntryCss } from '../cssPoolEntry.ts'

const ICON = 120
/** The menus' table, from the top of the page down to `h`. */
const tableStrip = (css: EntryCss, h: number, more: object = {}): DrawableDesc => ({
  type: 'image',
  tex_url: 'snap://dock_video',
  tex_v: 1,
  tex_vh: -h / css.scrH,
  ...more,
})
const title = (css: EntryCss, text: string) =>
  css.txtSHuge(['FW/2', (css.titleH + css.topGap) / 2], 'TitleText', text, 'FW-300', 1, WHITE, 1, 1, 1)

/** Bars and keys of the menus that look otherwise than those of the app. They know no notch: the top bar does. */
export const entryWidgets = {
  boxUITitle(this: EntryCss, pos: Place, id: string, _h: Size | null, text: string): ItemDesc {
    return {
      type: 'icon',
      id,
      pos,
      w: 'FW',
      h: this.titleH,
      obj: tableStrip(this, this.titleH, { type: 'mskimg', msk_spl: IXOUI, msk_image: 'img_alphamask' }),
      children: [title(this, text)],
      OnCreate(this: Item & { objTitleText: Item }) {
        this.objTitleText = this.findItemById('TitleText')!
      },
    }
  },

  btnTxtUITitle(this: EntryCss, pos: Place, id: string, text: string, color: Color, side: 0 | 1): ItemDesc {
    const { titleH, topGap, txtSize, txtFont } = this
    const look = (down: number, alpha: number) =>
      smart(
        picture(IXOUI, 'icon_100_blank', ICON, {
          smty: (titleH + topGap - ICON) / 2 + down,
          color: [1, 1, 1, alpha],
        }),
        {
          type: 'text',
          id: 'TextU',
          text,
          color: [...color.slice(0, 3), (color[3] ?? 1) * alpha],
          font: txtFont.mid,
          font_size: txtSize.mid,
          align_h: 1,
          align_v: 1,
          fit_scale: 1,
          smtx: '(FW-80)/2',
          smty: topGap + down,
          smtw: 80,
          smth: titleH - topGap,
        },
      )
    return {
      type: 'key',
      id,
      pos,
      w: 150,
      h: titleH,
      anchor_h: side ? 2 : 0,
      audio_down: 'audio/button4.wav',
      state_up: look(0, 1),
      state_down: look(2, 1),
      state_disabled: look(0, 0.5),
      OnCreate(this: Key & { objTextU: Drawable }) {
        this.objTextU = this.findObjById<Drawable>('TextU')!
      },
    }
  },

  btnImgUITitle(this: EntryCss, pos: Place, id: string, side: 0 | 1, icon: string): ItemDesc {
    const { titleH, topGap } = this
    const look = (down: number, light: number) =>
      smart(
        picture(IXOUI, `icon_100_${icon.replace(/^ui_tbtn_/, '')}`, ICON, {
          smty: (titleH + topGap - ICON) / 2 + down,
          smtx: side ? 20 : 10,
          color: [light, light, light, 1],
        }),
      )
    return {
      type: 'key',
      id,
      pos,
      w: 150,
      h: titleH,
      audio_down: 'audio/button4.wav',
      state_up: look(0, 1),
      state_down: look(4, 0.9),
    }
  },

  /** The screen lays its keys over the strip and moves `boxHot`. */
  boxUITab(this: EntryCss, pos: Place, id: string, text: string, _btnNum?: number, _btnW?: Size): ItemDesc {
    const { titleH, tabH } = this
    const h = titleH + tabH + 21
    const frame = (image: string) => slices(IXOUI, image, [45, 45, 45, 45])
    return {
      type: 'item',
      id,
      pos,
      w: 'FW',
      h,
      children: [
        { type: 'icon', w: 'FW', h: h + 20, clip: 1, obj: tableStrip(this, h + 20) },
        title(this, text),
        {
          type: 'item',
          pos: ['FW/2', titleH + tabH / 2 + 8],
          w: 'FW-50',
          h: tabH,
          anchor_h: 1,
          anchor_v: 1,
          children: [
            {
              type: 'icon',
              id: 'BtnDock',
              pos: ['-(FW+20)/2', '-(FH+20)/2'],
              w: 'FW+20',
              h: 'FH+20',
              obj: frame('box_rndbox40'),
              children: [
                {
                  type: 'icon',
                  id: 'BoxHot',
                  w: 'FW/3',
                  h: 'FH',
                  obj: frame('box_rndbox40_w'),
                  anis: [{ type: 'std', id: 'AdMove' }],
                  OnCreate(this: Item & { adMove: Animation }) {
                    this.adMove = this.getAni(0)!
                  },
                },
              ],
            },
          ],
        },
      ],
      OnCreate(this: Item & { boxHot: Item }) {
        this.boxHot = this.findItemById('BoxHot')!
      },
    }
  },

  btnUITab(this: EntryCss, pos: Place, id: string, w: Size, _idx: number, text: string): ItemDesc {
    const { txtSize, txtFont } = this
    const look = (textId: string, color: Color, down: number): DrawableDesc => ({
      type: 'text',
      id: textId,
      text,
      color,
      font: txtFont.large,
      font_size: txtSize.large,
      align_h: 1,
      align_v: 1,
      fit_scale: 1,
      smty: down,
    })
    return {
      ...middleKey(pos, id, typeof w === 'number' ? w - 1 : `${w}-1`, 'FH-2'),
      kind: 2,
      audio_down: 'audio/click.wav',
      state_up: smart(look('UTxt', WHITE, 0)),
      state_down: smart(look('DTxt', WHITE, 2)),
      state_checked: smart(look('CTxt', BLACK, 0)),
      children: [this.mrkUnread([0, 'FH/2-6'], 'MrkBtnTab', '', 32, 32)],
      OnCreate(this: Key & { objMrkBtnTab: UnreadMark }) {
        this.objMrkBtnTab = this.findItemById<UnreadMark>('MrkBtnTab')!
      },
    }
  },

  btnStdGame(this: EntryCss, pos: Place, id: string, w: Size, text: string, enable: 0 | 1): ItemDesc {
    const { txtSize, txtFont } = this
    const texts = ['ObjTextUS', 'ObjTextD', 'ObjTextG']
    const look = (textId: string, down: number, shader = '') =>
      smart(slices(PZGM, 'btn_bg', [32, 0, 32, 0], { smty: down, shader }), {
        type: 'text',
        id: textId,
        text,
        color: BLACK,
        font: txtFont.big,
        font_size: txtSize.big,
        align_h: 1,
        align_v: 1,
        fit_scale: 1,
        smtx: 30,
        smty: shader ? 0 : 2,
        smtw: 'FW-60',
      })
    const each = (key: Key, act: (obj: Drawable) => void) => {
      for (const textId of texts) act(key.findObjById<Drawable>(textId)!)
    }
    return {
      ...middleKey(pos, id, w, 84),
      enable,
      down_scale: 0.95,
      audio_down: 'audio/button2.wav',
      state_up: look('ObjTextUS', 0),
      state_down: look('ObjTextD', 2),
      state_disabled: look('ObjTextG', 0, 'shader://ImageGray'),
      _text: text,
      setText(this: Key & { _text: unknown }, caption: string) {
        this._text = caption
        each(this, obj => obj.setText(caption))
      },
      setTextEx(this: Key & { _text: unknown }, runs: readonly TextRun[]) {
        this._text = runs
        each(this, obj => obj.setTextEx(runs))
      },
      getText(this: Key & { _text: unknown }) {
        return this._text
      },
    }
  },
}
