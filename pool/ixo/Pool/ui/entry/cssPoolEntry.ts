import type { Animation, ItemDesc, Key, Size } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { CssLib } from '#pool/ui/css/app_css.ts'
import { slices } from '#pool/ui/css/layers.ts'
import { PZUI, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import { BAR_H } from '#pool/ui/dlc/dock/bar.ts'
import type { EntryTexts } from '../../txt/entry.ts'
import { loadPictureFonts, type PictureFonts } from '../css/pictureFonts.ts'
import { entryWidgets } from './widgets.ts'

/** The app's widgets, with those of the game's menus and their texts in addition. */
export interface EntryCss extends Omit<CssLib, 'txt' | keyof EntryWidgets>, EntryWidgets, Buttons, Own {}
type EntryWidgets = typeof entryWidgets
type Buttons = typeof buttons

interface Own extends PictureFonts {
  txt: EntryTexts
  /** The rounded font, for names and buttons in all languages. */
  roundFont: string
  /** 1 if the device can show a table in AR. */
  isAR: 0 | 1
  /** Top and height of the area for the menus, between the top bar and the dock. */
  menuTop: number
  menuH: number
}

interface FadingButton extends Key {
  adFade: Animation
}

const TOP_BAR_H = 100

const buttons = {
  /** A small button in a row of a menu. */
  btnQuickEntry(
    this: EntryCss,
    pos: Place,
    id: string,
    text: string,
    w: Size = 0,
    h: Size = 0,
    display: 0 | 1 = 1,
  ): ItemDesc {
    return {
      type: 'key',
      id,
      pos,
      w: w || 140,
      h: h || 56,
      anchor_h: 1,
      anchor_v: 1,
      display,
      down_scale: 0.95,
      audio_up: 'audio/button4.wav',
      state_up: slices(UIXS, 'btn_quick_bg', [40, 0, 40, 0]),
      children: [
        {
          type: 'icon',
          w: 'FW-20',
          h: 'FH',
          anchor_h: 1,
          anchor_v: 1,
          obj: {
            type: 'text',
            text,
            color: WHITE,
            font: this.roundFont,
            font_size: 30,
            style: 'b',
            align_h: 1,
            align_v: 1,
            fit_scale: 3,
          },
        },
      ],
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 10, pos_mode: 0, fade_pos: [40, 0, 0] }],
      OnCreate(this: FadingButton) {
        this.adFade = this.requireAni(0)
      },
    }
  },

  /** A large button with a picture: "help" or "back". */
  btnHyper(this: EntryCss, pos: Place, btn: string, id: string): ItemDesc {
    const style = { type: 'image', spl: PZUI, image: `btn_${btn}` } as const
    return {
      type: 'key',
      id,
      pos,
      w: 96,
      h: 96,
      anchor_h: 1,
      anchor_v: 1,
      down_scale: 0.95,
      audio_down: 'audio/button2.wav',
      state_up: style,
      state_disabled: { ...style, shader: 'shader://ImageGray' },
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 30, fade_scale: 0.5 }],
      OnCreate(this: FadingButton) {
        this.adFade = this.requireAni(0)
      },
    }
  },
}

/** Adds the styles of the menus to those of the app, and loads the picture fonts. */
export function entryCss(page: Page, txt: EntryTexts): EntryCss {
  const { cssLib, tqz } = page
  const safeTop = Number.parseInt(tqz.System.getProperty('UITopGap'), 10) || 0
  const menuTop = safeTop + TOP_BAR_H
  const own: Own = {
    ...loadPictureFonts(page),
    txt,
    roundFont: ROUND_FONT,
    isAR: tqz.System.getProperty('ARKit') ? 1 : 0,
    menuTop,
    menuH: cssLib.scrH - menuTop - BAR_H - cssLib.uiBottomGap,
  }
  return Object.assign(Object.create(cssLib), own, entryWidgets, buttons)
}
