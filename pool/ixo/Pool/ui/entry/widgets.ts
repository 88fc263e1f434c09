/*
 * Builds descriptions of title bars, tab rows and buttons, from which the items are created later.
 * `entryCss` copies these methods onto an object that inherits from the app's styles, so they take
 * precedence over methods of the same name there, and `this` in them is that object with its
 * sizes. In nested handlers such as `OnCreate` and `setText`, `this` is the finished item instead;
 * there, parts are looked up by id, and some are kept on the item for later use.
 */
import type { Color, DescOf, Drawable, Item, ItemDesc, Key, Size, TextRun } from '#host/hud/types.ts'
import {
  barButton,
  barCaption,
  fadingTableBackdrop,
  findCaption,
  tableBackdrop,
  titleIcon,
} from '#pool/ui/css/bars.ts'
import type { GameButton } from '#pool/ui/css/games.ts'
import { centredButton, label, picture, slices, smart } from '#pool/ui/css/layers.ts'
import { BLACK, IXOUI, PZGM, WHITE } from '#pool/ui/css/style.ts'
import { findHighlight, tabFace, tabStrip } from '#pool/ui/css/tabs.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import type { UnreadMark } from '#pool/ui/css/unreadMarks.ts'
import type { EntryCss } from './cssPoolEntry.ts'

const ICON = 120
const title = (css: EntryCss, text: string) =>
  css.txtSHuge(['FW/2', (css.titleH + css.topGap) / 2], 'TitleText', text, 'FW-300', 1, WHITE, 1, 1, 1)

/**
 * Bars and buttons of the menus that differ from those of the app. They ignore the safe area, as the top bar handles
 * it.
 */
export const entryWidgets = {
  // The height passed in is ignored in favour of `titleH`. The backdrop gets its height as a share
  // of the screen: 100 of 1000 gives 0.1.
  boxUITitle(this: EntryCss, pos: Place, id: string, _h: Size | null, text: string): ItemDesc {
    return {
      type: 'icon',
      id,
      pos,
      w: 'FW',
      h: this.titleH,
      obj: fadingTableBackdrop(this.titleH / this.scrH),
      children: [title(this, text)],
      OnCreate(this: Item & { objTitleText: Item }) {
        this.objTitleText = this.requireItem('TitleText')
      },
    }
  },

  btnTxtUITitle(this: EntryCss, pos: Place, id: string, text: string, color: Color, side: 0 | 1): ItemDesc {
    const { titleH, topGap } = this
    // The icon is centred over the title height plus the top gap. With 100 and 0 its offset is
    // (100 - 120) / 2 = -10, since it is taller than the bar; the pressed state adds 2 for both
    // icon and caption.
    const style = (down: number, alpha: number) =>
      smart(
        picture(IXOUI, 'icon_100_blank', ICON, {
          smty: (titleH + topGap - ICON) / 2 + down,
          color: [1, 1, 1, alpha],
        }),
        barCaption(this, text, color, alpha, topGap + down),
      )
    return {
      ...barButton(this, pos, id),
      anchor_h: side ? 2 : 0,
      state_up: style(0, 1),
      state_down: style(2, 1),
      state_disabled: style(0, 0.5),
      OnCreate: findCaption,
    }
  },

  // Here `side` changes just the inset of the picture, 20 or 10; unlike in `btnTxtUITitle`, it
  // does not set the anchor.
  btnImgUITitle(this: EntryCss, pos: Place, id: string, side: 0 | 1, icon: string): ItemDesc {
    const { titleH, topGap } = this
    const style = (down: number, light: number) =>
      smart(
        picture(IXOUI, titleIcon(icon), ICON, {
          smty: (titleH + topGap - ICON) / 2 + down,
          smtx: side ? 20 : 10,
          color: [light, light, light, 1],
        }),
      )
    return {
      ...barButton(this, pos, id),
      state_up: style(0, 1),
      state_down: style(4, 0.9),
    }
  },

  /** The background of a row of tabs. The screen adds the buttons, and moves `boxHot` to the selected one. */
  boxUITab(this: EntryCss, pos: Place, id: string, text: string, _btnNum?: number, _btnW?: Size): ItemDesc {
    const { titleH, tabH } = this
    // With a title of 100 and tabs of 70, the item is 191 high, and the backdrop reaches 20
    // further, to 211. The strip is placed at 100 + 35 + 8 = 143.
    const h = titleH + tabH + 21
    return {
      type: 'item',
      id,
      pos,
      w: 'FW',
      h,
      children: [
        { type: 'icon', w: 'FW', h: h + 20, clip: 1, obj: tableBackdrop((h + 20) / this.scrH) },
        title(this, text),
        tabStrip(titleH + tabH / 2 + 8, tabH, 3, [45, 45, 45, 45]),
      ],
      OnCreate: findHighlight,
    }
  },

  btnUITab(this: EntryCss, pos: Place, id: string, w: Size, _idx: number, text: string): ItemDesc {
    return {
      ...tabFace(this, pos, id, w, (textId, smty) =>
        label(this, 'large', text, textId === 'CTxt' ? BLACK : WHITE, { id: textId, smty }),
      ),
      OnCreate(this: Key & { objMrkBtnTab: UnreadMark }) {
        this.objMrkBtnTab = this.requireItem<UnreadMark>('MrkBtnTab')
      },
    }
  },

  btnStdGame(
    this: EntryCss,
    pos: Place,
    id: string,
    w: Size,
    text: string,
    enable: 0 | 1,
  ): DescOf<GameButton> {
    // Each state draws a text of its own, with its own id. A new caption must reach all three, or
    // the old one would come back when the button is pressed or disabled.
    const texts = ['ObjTextUS', 'ObjTextD', 'ObjTextG']
    const style = (textId: string, down: number, shader = '') =>
      smart(
        slices(PZGM, 'btn_bg', [32, 0, 32, 0], { smty: down, shader }),
        label(this, 'big', text, BLACK, { id: textId, smtx: 30, smty: shader ? 0 : 2, smtw: 'FW-60' }),
      )
    const each = (button: Key, act: (obj: Drawable) => void) => {
      for (const textId of texts) act(button.requireObj(textId))
    }
    return {
      ...centredButton(pos, id, w, 84),
      enable,
      down_scale: 0.95,
      audio_down: 'audio/button2.wav',
      state_up: style('ObjTextUS', 0),
      state_down: style('ObjTextD', 2),
      state_disabled: style('ObjTextG', 0, 'shader://ImageGray'),
      _text: text,
      setText(this: GameButton, caption: string) {
        this._text = caption
        each(this, obj => obj.setText(caption))
      },
      setTextEx(this: GameButton, runs: readonly TextRun[]) {
        // Runs without text, such as icons, count as empty, so `getText` returns the plain words
        // alone.
        this._text = runs.map(run => run.t ?? '').join('')
        each(this, obj => obj.setTextEx(runs))
      },
      getText(this: GameButton) {
        return this._text
      },
    }
  },
}
