import type { Color, DrawableDesc, Item, ItemDesc, Size } from '#host/hud/types.ts'
import type { CssLib } from '#pool/ui/css/app_css.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'
import { label, slices, smart } from '#pool/ui/css/layers.ts'
import { BLACK, PZGM, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameTexts } from '../../txt/game.ts'
import { loadPictureFonts, type PictureFonts } from './pictureFonts.ts'

/** A finished round in a list. */
export interface RoundLineVO {
  /** Number of the round, from 1. */
  round: number
  /** The player of the round. */
  user: (ShownUser & { userId?: string }) | null
  /** Numbers of the balls that were potted in the round. */
  dropBalls?: readonly number[]
}
/** Builds the icon of a ball. */
type BallBuilder<T> = (this: T, css: GameCss, pos: readonly number[], ball: number) => ItemDesc

/** The app's widgets, with those of a running game in addition. */
export interface GameCss extends Omit<CssLib, 'txt'>, Widgets, Own {}
type Widgets = typeof widgets

interface Own extends PictureFonts {
  txt: GameTexts
}

const INK: Color = [0.9, 0.95, 0.95, 1]
const GREY_SHADER = 'shader://ImageGray'
const BUTTON = { type: 'key', anchor_h: 1, anchor_v: 1, down_scale: 0.95, audio_down: 'audio/button2.wav' }

const widgets = {
  /** The usual button of a game. It is light; with a `color` it has that, and a white caption. */
  btnGameStd(this: GameCss, pos: Place, id: string, w: Size, text: string, color?: Color): ItemDesc {
    const caption = label(this, 'big', text, color ? WHITE : BLACK, { smtx: 12, smtw: 'FW-24', smth: 80 })
    return {
      ...BUTTON,
      id,
      pos,
      w,
      h: 84,
      state_up: smart(slices(PZGM, 'btn_bg', [48, 0, 48, 0], { smth: 84, color }), caption),
    }
  },

  /** A chat line that the player sends with one tap. The list around it handles the tap. */
  chatLine(this: GameCss, pos: Place, text: string): ItemDesc {
    const { txtFont, txtSize, page } = this
    const fits = (size: number) => page.appEnv.getTextSize(text, size, 0, 0).w <= 400
    const size = [txtSize.big, txtSize.mid].find(fits) ?? txtSize.small
    return {
      pos,
      w: 'FW',
      h: 60,
      obj: { type: 'box', color: [0, 0, 0, 0.5], coner: 12 },
      children: [
        {
          type: 'icon',
          pos: [14, 30],
          w: 'FW-24',
          h: 60,
          anchor_v: 1,
          obj: {
            type: 'text',
            text,
            color: INK,
            font: size === txtSize.big ? txtFont.big : txtFont.small,
            font_size: size,
            align_v: 1,
            wrap: 1,
          },
        },
      ],
    }
  },

  /** A large button in a menu. The icon "start" makes it the main one. */
  btnMenu(this: GameCss, pos: Place, id: string, icon: string, text: string): ItemDesc {
    const ground = icon === 'start' ? 'btn_menu_bg1' : 'btn_menu_bg'
    const style = (more: { shader?: string }): DrawableDesc =>
      smart(
        slices(PZGM, ground, [56, 0, 56, 0], more),
        {
          type: 'image',
          spl: PZGM,
          image: `menu_icon_${icon}`,
          smtx: 45,
          smty: 'FH/2-30',
          smtw: 58,
          smth: 58,
          ...more,
        },
        {
          type: 'text',
          text,
          color: more.shader ? [1, 1, 1, 0.5] : WHITE,
          font: this.txtFont.large,
          font_size: this.lan === 'EN' ? 40 : 48,
          style: 'b',
          align_v: 1,
          fit_scale: 1,
          smtx: 120,
          smty: -3,
          smtw: 248,
          smth: 110,
        },
      )
    return {
      ...BUTTON,
      id,
      pos,
      w: 400,
      h: 110,
      state_up: style({}),
      state_disabled: style({ shader: GREY_SHADER }),
    }
  },

  /** A line for a finished round, with its player and the potted balls. Its button calls `func` with the record. */
  rndLine<T extends object>(
    this: GameCss,
    pos: Place,
    btnTxt: string,
    rndVO: RoundLineVO,
    ball: BallBuilder<T>,
    func: (this: T, rndVO: RoundLineVO) => unknown,
    obj: T,
  ): ItemDesc {
    const css = this
    const { txt, txtFont, txtSize } = this
    const balls = rndVO.dropBalls ?? []
    const step = Math.min(30, 380 / balls.length)
    return {
      pos,
      w: 'FW',
      h: 100,
      obj: { type: 'box', color: [1, 1, 1, 0.1], coner: 12 },
      children: [
        {
          type: 'icon',
          pos: [104, balls.length ? 30 : 50],
          w: 'FW-254',
          h: txtSize.big,
          anchor_v: 1,
          obj: {
            type: 'text',
            text: `${txt.回合}${rndVO.round}: ${rndVO.user?.userName ?? ''}`,
            color: INK,
            font: txtFont.mid,
            font_size: txtSize.mid,
            align_v: 1,
            fit_scale: 1,
          },
        },
        this.boxUserPic([10, 10], 'UserPic', 80, rndVO.user),
        { id: 'BallBox', pos: [104, 57], w: 380, h: 32 },
        {
          css: this.btnGameStd(['FW-75', 50], 'Btn', 130, btnTxt, [0.46, 0.33, 0.24, 1]),
          OnClick: msg => {
            if (msg === 1) func.call(obj, rndVO)
          },
        },
      ],
      OnCreate(this: Item) {
        const box = this.requireItem('BallBox')
        for (const [i, number] of balls.entries())
          box.appendNewChild(ball.call(obj, css, [i * step + 15, 15, 0], number))
      },
    }
  },
}

/** Adds the game's styles to those of the app, and loads the picture fonts. */
function gameCss({ page, appEnv, txtLib }: Ixo): GameCss {
  const language = page.tqz.System.getProperty('Language')
  const words = language === 'EN' || language === 'TW' ? language.toLowerCase() : 'cn'
  const sheet = (name: string) => page.genPageURL(`ixo/Pool/images/${name}.spl`)
  const own: Own & Partial<CssLibFields> = {
    ...loadPictureFonts(page),
    txt: txtLib,
    page,
    txtPzgmSpl: sheet(`pzgm_txt_${words}`),
    txtPzuiSpl: sheet(`pzui_txt_${words}`),
    // All languages share one folder.
    bagePath: 'ixo/Pool/images/bages_cn/',
  }
  return Object.assign(Object.create(appEnv.cssLib), own, widgets)
}
type CssLibFields = Pick<CssLib, 'page' | 'txtPzgmSpl' | 'txtPzuiSpl' | 'bagePath'>

declare module '../../game/ixo.ts' {
  interface Ixo {
    cssLib: GameCss
  }
}
export default (ixo: Ixo) => {
  ixo.initCSSLib = () => {
    ixo.cssLib = gameCss(ixo)
  }
}
