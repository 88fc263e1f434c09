import type { Page } from '#host/types.ts'

/** Sizes of the picture fonts. */
type ImgFontSize = '40' | '36' | '32' | '28' | '20'

export interface PictureFonts {
  /** Sprite sheet of the fonts in the player's language. */
  fontSpl: string
  /** Names of the picture fonts, which draw digits, signs and whole phrases. */
  imgFont: Readonly<Record<ImgFontSize, string>>
}

interface Run {
  s: string
  n: number
  img: string
}
/** Draws `n` characters from `s` on with as many sprites from `img` on. */
const run = (s: string, n: number, img: string): Run => ({ s, n, img: `txtimg_${img}` })
const PHRASES = '\ue000'
/** The fonts: slot number, registered size, and characters. */
const PICTURE_FONTS: readonly [slot: number, size: number, runs: readonly Run[]][] = [
  [
    10,
    40,
    [run('+', 1, '40_add'), run('-', 1, '40_sub'), run('0', 10, '40_0'), run(PHRASES, 23, '40_score1')],
  ],
  [
    11,
    32,
    [run('/', 1, '32_div'), run('0', 10, '32_0'), run(':', 1, '32_dotdot'), run(PHRASES, 10, '32_clock')],
  ],
  [12, 20, [run('0', 10, '20_0'), run(PHRASES, 1, '20_hiscore')]],
  [13, 40, [run('/', 1, '36_skim'), run('0', 10, '36_0'), run(PHRASES, 4, '36_score1')]],
  [
    14,
    28,
    [run('/', 1, '28_skim'), run('0', 10, '28_0'), run(':', 1, '28_dotdot'), run(PHRASES, 1, '28_hiscore')],
  ],
]

/** Loads the picture fonts that menus and games share. */
export function loadPictureFonts(page: Page): PictureFonts {
  const { System, font } = page.tqz
  const language = System.getProperty('Language')
  const sheet = language === 'EN' || language === 'TW' ? `font_${language.toLowerCase()}` : 'font'
  const fontSpl = page.genPageURL(`ixo/Pool/images/${sheet}.spl`)
  for (const [slot, size, segs] of PICTURE_FONTS) font.loadSplFont(slot, 1, size, { spl: fontSpl, segs })
  return { fontSpl, imgFont: { '40': 'c10', '36': 'c13', '32': 'c11', '20': 'c12', '28': 'c14' } }
}
