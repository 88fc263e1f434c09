import type { Color } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppTexts } from '../../txt/app.ts'

/** Sprite sheets without text; those with text are fields of `Style`, by language. */
export const UI = 'images/ui.spl'
export const IXOUI = 'ixo/Pool/images/ixoui.spl'
export const PZGM = 'ixo/Pool/images/pzgm.spl'
export const PZUI = 'ixo/Pool/images/pzui.spl'
export const GMXS = 'ixo/Pool/images/gm_xs.spl'
export const UIXS = 'images/uixs.spl'

export const WHITE: Color = [1, 1, 1, 1]
export const BLACK: Color = [0, 0, 0, 1]
/** Secondary text on dark panels. */
export const SAND: Color = [0.76, 0.69, 0.59, 1]
/** Amounts and other figures that stand out. */
export const GOLD: Color = [0.97, 0.85, 0.42, 1]
/** Hints in empty light fields; dark enough to have no glow. */
export const HINT: Color = [0.48, 0.42, 0.36, 1]
/** Colour that dims the page behind a dialog. */
export const DIM_COLOR: Color = [0, 0, 0, 0.5]

/** Easing curves of fades and moves. Those without one ease out. */
export const EASE = {
  linear: 0,
  out: 1,
  in: 2,
  /** Even speed until the last five ticks, which brake. */
  brake: 3,
  /** Goes a little too far and comes back. */
  overshoot: 5,
  inOut: 7,
} as const

/** The rounded font, for names, numbers and titles in every language. */
export const ROUND_FONT = 'c3'

const TEXT_SIZES = { tiny: 18, small: 20, mid: 28, big: 32, large: 40, huge: 48, shuge: 72 } as const
export type FontSize = Exclude<keyof typeof TEXT_SIZES, 'shuge'>

/** Height at the top of a bar that phones cover with their status line. */
const TOP_GAP = 40

type Language = 'CN' | 'TW' | 'EN'

/** Sizes, colours and fonts that all screens share, in page units. They are valid once `init` has run. */
export class Style {
  /** The texts in the player's language. Their script sets them before `init` runs. */
  txt!: AppTexts
  page!: Page
  lan: Language = 'CN'

  scrW = 0
  scrH = 0
  readonly txtSize = TEXT_SIZES
  /** Font of each text size. The size `shuge` has the font of `huge`. */
  txtFont: Record<FontSize, string> = { tiny: 's', small: 's', mid: 's', big: 's', large: 's', huge: 's' }

  /** Height of the title bar, with `topGap` and without `uiTopGap`. */
  readonly titleH = 160
  readonly topGap = TOP_GAP
  /** Height that the device needs at the top beyond `topGap`; below 0 on one that needs less. */
  uiTopGap = 0
  uiBottomGap = 0
  phoneBarH = 0
  readonly tabH = 80
  readonly dockH = 132
  readonly titleIconSz = 64

  readonly rowH = 160
  /** Size of arrows and other icons at the right end of a row. */
  readonly rowIconSz = 64
  /** Left edge of a row's content. */
  readonly rowSmtxL = 15
  readonly lineH = 6

  readonly cntctBoxH = 160
  readonly cntctPhotoSize = 100
  readonly rowChatH = 160
  readonly chatBoxH = 120
  readonly img_chatbox_l = { w: 136, h: 92 }
  readonly img_chatbox_r = { w: 136, h: 92 }

  /** Text colours on light rows: main, secondary. */
  readonly colorTxt: readonly [Color, Color] = [BLACK, [0.3, 0.3, 0.3, 1]]
  /** Background colours of light rows: at rest, pressed. */
  readonly colorBg: readonly [Color, Color] = [WHITE, [0.8, 0.8, 0.8, 1]]
  /** Height that is kept free for a banner advert at the bottom. */
  readonly adH = 0

  readonly ixoPrefix = 'images/ixo/'
  /** Addresses of sprite sheets that contain text: game screens, menus, room buttons. */
  txtPzgmSpl = ''
  txtPzuiSpl = ''
  txtHuiSpl = ''
  /** Folder of badges and medals. */
  bagePath = ''
  /** Start of the address of a picture on the server; `soundPrefix` is for voice clips. The edition sets both. */
  photoPrefix = ''
  soundPrefix = ''

  init(page: Page) {
    const { System, font } = page.tqz
    const topGap = System.getProperty('UITopGap')
    this.page = page
    this.lan = System.getProperty('Language') as Language
    this.scrW = page.getW()
    this.scrH = page.getH()
    this.uiTopGap = topGap ? Number.parseInt(topGap, 10) - TOP_GAP : 0
    this.uiBottomGap = Number.parseInt(System.getProperty('UIBottomGap') || '0', 10)
    this.phoneBarH = System.getProperty('DeviceType') === 'IPHONE' ? 40 : 0

    const words = { EN: 'en', TW: 'tw', CN: 'cn' }[this.lan] ?? 'cn'
    const sheet = (name: string) => page.genPageURL(`ixo/Pool/images/${name}.spl`)
    this.txtPzgmSpl = sheet(`pzgm_txt_${words}`)
    this.txtPzuiSpl = sheet(`pzui_txt_${words}`)
    this.txtHuiSpl = sheet(words === 'cn' ? 'hui' : `hui_${words}`)
    this.bagePath = `ixo/Pool/images/bages_${words}/`

    const { big, large, huge } = TEXT_SIZES
    const family = this.lan === 'TW' ? '' : '方正粗圆简体'
    for (const [i, size] of [big, large, huge].entries()) font.loadFont(i + 1, family, size)
    if (this.lan === 'CN' || this.lan === 'TW')
      this.txtFont = { ...this.txtFont, big: 'c1', large: 'c2', huge: 'c3' }
    else this.txtFont = { ...this.txtFont, big: 'sys', large: 'sys', huge: 'sys' }

    const server = `http://${System.getProperty('Server') || 'localhost'}:13001`
    this.photoPrefix = `${server}/images/`
    this.soundPrefix = `${server}/sound/`
  }
}
