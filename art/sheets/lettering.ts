/*
 * Turns the game's phrases into sprite sheets of lettering, one set for each of the three
 * languages. The tables hold each phrase in three wordings; `say` picks one, and a few drawing
 * helpers set it centred, from the left or as a rimmed glyph. Sprite names carry no language, only
 * the file names do, so each phrase keeps one name across the languages. Many names are numbered
 * by position in their table, which makes the order of those tables part of the result. The list
 * at the end gathers all the sheets.
 */
import { pill } from '../draw/buttons.ts'
import { BRASS } from '../draw/colours.ts'
import { emblem, struck } from '../draw/icons.ts'
import { glowOval } from '../draw/light.ts'
import { type Graphic, group, place, round } from '../draw/svg.ts'
import { type Drawing, type SheetSource, sliced, still } from '../sheet.ts'
import { fillLine, type Lang, set, title, words } from '../text/words.ts'

/** The order of the three wordings of each phrase. */
const LANGS: Lang[] = ['cn', 'en', 'tw']
/**
 * The places in the tuple must follow `LANGS`, because `say` finds a wording by index alone; a
 * further language needs an entry in both.
 */
type Wording = readonly [cn: string, en: string, tw: string]
/**
 * For 'tw' the index is 2, so `say(BEST[1], 'tw')` gives the third wording.
 */
const say = (wording: Wording, lang: Lang) => wording[LANGS.indexOf(lang)]

/** One picture font: its size and its sprites in the order in which runs of characters step through them. */
interface PictureFont {
  /**
   * Height of a line without the extra room that English gets. It is also part of each sprite's
   * name, so changing it renames the whole font.
   */
  size: number
  /**
   * A plain string is drawn alike in each language; a `Wording` goes through `say` first.
   */
  glyphs: [name: string, wording: Wording | string][]
}

/**
 * Each digit is both the name of its sprite and its text. They run from 0 to 9 without a gap, so a
 * digit lies as many places after '0' as its value.
 */
const digits: [string, string][] = [...'0123456789'].map(d => [d, d])
/**
 * Numbers the names from 1 by position. An entry put in the middle would rename those after it: in
 * the font of size 40, 'potted +' is `score4` because the three of `SHOT` come before it.
 */
const scores = (names: Wording[]): [string, Wording][] => names.map((w, i) => [`score${i + 1}`, w])

/**
 * These open the score lists of sizes 40 and 36, so `score1` to `score3` say the same in both;
 * `score4` is where the two lists part.
 */
const SHOT: Wording[] = [
  ['第', 'Shot ', '第'],
  ['杆 得分: ', '  Score: ', '桿 得分: '],
  ['回合 得分: ', '  Round score: ', '回合 得分: '],
]
/**
 * Shared by the fonts of size 20 and 28, which keeps the wording of the best score equal in both.
 */
const BEST: [string, Wording] = ['hiscore', ['最高分 ', 'Best ', '最高分 ']]

/**
 * The same part, such as a digit, stands in several fonts; the size in the sprite's name keeps
 * them apart. 'clock' needs an entry to hold its place in the order, but its text is not used, as
 * `fontSheet` draws a clock face for it.
 */
const pictureFonts: PictureFont[] = [
  {
    size: 40,
    glyphs: [
      ['add', '+'],
      ['sub', '-'],
      ...digits,
      ...scores([
        ...SHOT,
        ['球落袋+', ' potted +', '球落袋+'],
        ['金币x ', 'Coins x', '金幣x '],
        [' +', ' +', ' +'],
        ['反弹进球+', 'Bank shot +', '反彈進球+'],
        ['传接进球+', 'Pass pot +', '傳接進球+'],
        ['白球落袋 ', 'Cue ball potted ', '白球落袋 '],
        ['x连击! +', 'x combo! +', 'x連擊! +'],
        ['干脆利落 +', 'Speedy +', '乾脆利落 +'],
        ['恰到好处 +', 'Just right +', '恰到好處 +'],
        ['时间: ', 'Time: ', '時間: '],
        ['秒 分数+', 's, score +', '秒 分數+'],
        ['连击x', 'Combo x', '連擊x'],
        ['秒', 's', '秒'],
        ['触发炸弹', 'Bomb! ', '觸發炸彈'],
        ['获得所有金币', 'All coins! ', '獲得所有金幣'],
        ['金球x', 'Power balls x', '金球x'],
        ['一杆多球', 'Multi balls ', '一桿多球'],
        ['单杆50分', 'Break of 50', '單桿50分'],
        ['单杆100分', 'Break of 100', '單桿100分'],
        ['单杆147分', 'Break of 147', '單桿147分'],
      ]),
    ],
  },
  {
    size: 32,
    glyphs: [
      ['div', '/'],
      ...digits,
      ['dotdot', ':'],
      ['clock', ''],
      ...(
        [
          ['时间到', 'Time up', '時間到'],
          ['精细瞄准', 'Fine aim', '精細瞄準'],
          ['移动白球', 'Move the cue ball', '移動白球'],
          ['大师瞄准', 'Master aim', '大師瞄準'],
          ['跳球瞄准', 'Jump aim', '跳球瞄準'],
          ['调整视角', 'Change the view', '調整視角'],
          ['加塞', 'Add spin', '加塞'],
          ['力度调节', 'Set the power', '力度調節'],
          ['调整角度', 'Set the angle', '調整角度'],
        ] satisfies Wording[]
      ).map((w, i): [string, Wording] => [`tip${i + 1}`, w]),
    ],
  },
  { size: 20, glyphs: [...digits, BEST] },
  { size: 36, glyphs: [['skim', '/'], ...digits, ...scores([...SHOT, ['得分: ', 'Score: ', '得分: ']])] },
  { size: 28, glyphs: [['skim', '/'], ...digits, ['dotdot', ':'], BEST] },
]

/** From the top of a line to its base line, as texts on the page have it. */
const BASE = 0.88
/** Latin letters reach below the line: their pictures are taller, and stand centred in the line all the same. */
const BELOW = 0.125

/** A white glyph with a soft dark rim, which keeps it readable on the moving table. */
function glyph(name: string, text: string, size: number, lang: Lang): Drawing {
  // The letters are set a little smaller than the line, 38.4 for a size of 40, and their outlines
  // are used as paths, so the sheet needs no font when it is shown.
  const line = set(text, size * 0.96, lang)
  // Rounds up to the next half unit, so that the picture is not narrower than its text: a width of
  // 23.1 becomes 23.5.
  const w = Math.ceil(line.width * 2) / 2
  // Depends on the language and not on the text, so digits and signs in an English font are as
  // tall as its words. Size 40 gives 5 units, size 20 gives 3 after rounding up from 2.5.
  const more = lang === 'en' ? Math.ceil(size * BELOW) : 0
  // The extra room is added above as well as below, which is what keeps the line centred. At size
  // 40 the base line is at 40.2 of 50 in English and at 35.2 of 40 in Chinese.
  const y = round(more + size * BASE)
  return still(name, w, size + 2 * more, d => {
    // Rim and letters share this shift, so they lie exactly on each other. The rim comes first and
    // is covered by the white: at size 40 its stroke is 5.6 wide, of which 2.8 show outside the
    // letters.
    const at = `transform="translate(0 ${y})"`
    return (
      `<g ${at} fill="#140E0B" stroke="#140E0B" stroke-linejoin="round" stroke-width="${size * 0.14}" opacity=".8" ${d.blur(size * 0.025)}><path d="${line.latin}${line.chinese}"/></g>` +
      `<g ${at}>${fillLine(line, '#fff')}</g>`
    )
  })
}

/** A clock face as large as the letters, with their rim. */
const clockFace = (name: string, size: number, lang: Lang): Drawing => {
  // Has to be the same sum as in `glyph`, or the clock would differ in height from the letters
  // beside it: at size 32 in English both are 40 high.
  const more = lang === 'en' ? Math.ceil(size * BELOW) : 0
  // The coordinates are fixed for a size of 32, with the centre at 16. `size` does not scale them,
  // so a clock in a font of another size needs a face of its own.
  const face = '<circle cx="16" cy="16" r="11.5"/><path d="M16 9.5V16l4.5 3"/>'
  return still(name, size, size + 2 * more, d => {
    // Draws the same face in any colour and width, so that rim and clock cannot drift apart.
    const lines = (colour: string, width: number, soft = '') =>
      `<g transform="translate(0 ${more})" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${soft}>${face}</g>`
    // The dark, wider strokes go below and the white ones on top. The rim reaches 13.75 units from
    // the centre, which leaves 2.25 for the blur before the edge of the picture.
    return lines('#140E0B', 4.5, `opacity=".85" ${d.blur(1.3)}`) + lines('#fff', 3.2)
  })
}

/**
 * The file is given by the caller because its name does not follow from the language: 'cn' has
 * plain `font`. The fonts are joined into one list in table order, and each keeps its glyphs in
 * their own order.
 */
const fontSheet = (file: string, lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/${file}.spl`,
  quality: 48,
  sprites: pictureFonts.flatMap(({ size, glyphs }) =>
    glyphs.map(([part, wording]) => {
      // The '/' of size 36, for example, becomes `txtimg_36_skim`.
      const name = `txtimg_${size}_${part}`
      // Has to come before the call of `glyph`, which would take the clock's entry for text.
      if (part === 'clock') return clockFace(name, size, lang)
      return glyph(name, typeof wording === 'string' ? wording : say(wording, lang), size, lang)
    }),
  ),
})

/** As the text tables name the game. */
const NAME: Wording = ['逸杆台', 'AR CUE REGENT', 'AR撞球君主']

/** The game's name under its crown, over a thin line of light. */
export const logo = (lang: Lang, w = 406, h = 156): Graphic =>
  group(
    place(0, 0, struck(emblem('crown-simple'), w / 2, h * 0.27, h * 0.36, BRASS)),
    title(say(NAME, lang), w / 2, h * 0.83, h * (lang === 'en' ? 0.4 : 0.46), {
      lang,
      fit: w - 8,
      tracking: lang === 'en' ? 0.03 : 0.08,
    }),
    place(w * 0.1, h * 0.955, glowOval(w * 0.8, 3, '#E9C27A')),
  )

/**
 * The two labels choose their words differently: 'OFFLINE' stands for both 'en' and 'tw', while
 * 'Share' is for 'en' alone and the two Chinese sheets have the same characters.
 */
const gameWords = (lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/pzgm_txt_${lang}.spl`,
  sprites: [
    still('img_logo', 406, 156, logo(lang)),
    still(
      'img_offline',
      78,
      21,
      words(lang === 'cn' ? '离线' : 'OFFLINE', 39, 17, 18, { lang, fill: '#FF6A50', fit: 76 }),
    ),
    sliced('btn_win_share', { w: 220, h: 84 }, [], (w, h) =>
      group(pill(w, h), words(lang === 'en' ? 'Share' : '分享', w / 2, 53, 36, { lang })),
    ),
  ],
})

/** Small badges before a game in a player's list. */
const badges = (file: string, lang: Lang, won: string, lost: string): SheetSource => {
  // The plate is one unit smaller than the picture on each side, which leaves room for its thin
  // outline. `top` and `low` are the two ends of its gradient.
  const badge = (name: string, text: string, [top, low]: [string, string]) =>
    still(
      name,
      28,
      24,
      group(
        d =>
          `<rect x="1" y="1" width="26" height="22" rx="6" fill="${d.lin([
            [0, top],
            [1, low],
          ])}" stroke="#fff" stroke-opacity=".35"/>`,
        words(text, 14, lang === 'en' ? 18 : 18.4, lang === 'en' ? 17 : 17, { lang, shadow: false }),
      ),
    )
  // Both names are the same in the three files, so only the file tells the languages apart.
  return {
    file: `images/${file}.spl`,
    sprites: [badge('img_win', won, ['#22AD87', '#0A5A47']), badge('img_lose', lost, ['#8A7A6C', '#4A3D33'])],
  }
}

const caption = (name: string, w: number, h: number, text: string, lang: Lang, size: number) =>
  still(name, w, h, words(text, w / 2, h / 2 + size * 0.36, size, { lang, fit: w - 8 }))

/**
 * Each name here has a partner in `menus.ts` that ends in `_icon` instead of `_txt`; rename the
 * two together.
 */
const MENU: [string, Wording][] = [
  ['btnmain_offline_txt', ['单机游戏', 'Offline', '單機遊戲']],
  ['btnmain_online_txt', ['在线游戏', 'Online', '在線遊戲']],
  ['btnmain_clearball_txt', ['大奖赛', 'Grand Prix', '大獎賽']],
  ['btngame_story1_txt', ['闯关游戏', 'Arcade', '闖關遊戲']],
  ['btngame_quick_txt', ['快速练习', 'Practice', '快速練習']],
]
/**
 * The longest phrase of the menu sheet, so the banner gives it a `fit` of 580 within its 640
 * units.
 */
const BANNER: Wording = ['大奖赛火热进行中!', 'Play the Grand Prix now!', '大獎賽火熱進行中!']

/**
 * The five captions share one size of picture and letters, so they line up with one another
 * whatever the language.
 */
const menuWords = (lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/pzui_txt_${lang}.spl`,
  sprites: [
    ...MENU.map(([name, wording]) => caption(name, 256, 70, say(wording, lang), lang, 50)),
    still(
      'ad_banner',
      640,
      100,
      group(
        pill(640, 100, ['#D8452F', '#6E1212'], 5),
        title(say(BANNER, lang), 320, 62, 44, { lang, fit: 580 }),
      ),
    ),
  ],
})

/**
 * The position makes the name: the first is `txt_cx_1` and 'Grand Prix' is `txt_cx_6`. Add new
 * ones at the end, or the later names change their meaning.
 */
const CHALLENGES: Wording[] = [
  ['闯关挑战', 'Arcade', '闖關挑戰'],
  ['快速练习', 'Practice', '快速練習'],
  ['自定义游戏', 'Custom game', '自定義遊戲'],
  ['快速开始', 'Quick start', '快速開始'],
  ['玩家对战', 'VS players', '玩家對戰'],
  ['大奖赛', 'Grand Prix', '大獎賽'],
  ['我的游戏', 'My games', '我的遊戲'],
  ['AR练习', 'AR practice', 'AR練習'],
  ['AR对战', 'AR match', 'AR對戰'],
]

/** It begins at the left, beside a token or a ball, and ends within `fit`. */
const barCaption = (
  name: string,
  w: number,
  h: number,
  text: string,
  lang: Lang,
  size: number,
  fit: number,
) => still(name, w, h, words(text, 6, h / 2 + size * 0.36, size, { lang, fit, anchor: 'left' }))

/**
 * `fit` is far less than the width, 350 of 550 and 480 of 650, so a long caption leaves the right
 * part of its bar free.
 */
const challengeWords = (lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/cxui_${lang}.spl`,
  sprites: [
    ...CHALLENGES.map((wording, i) =>
      barCaption(`txt_cx_${i + 1}`, 550, 60, say(wording, lang), lang, 46, 350),
    ),
    barCaption(
      'txt_cx_offline',
      650,
      70,
      say(['离线游戏', 'Offline games', '離線遊戲'], lang),
      lang,
      54,
      480,
    ),
    barCaption('txt_cx_online', 650, 70, say(['在线游戏', 'Online games', '在線遊戲'], lang), lang, 54, 480),
  ],
})

/**
 * Fifteen sheets: three fonts, three pairs of badges, and three sheets of words for each language
 * in `LANGS`. Fonts and badges are listed one by one because their file names, and the badges'
 * texts, are given by hand.
 */
export const lettering: SheetSource[] = [
  fontSheet('font', 'cn'),
  fontSheet('font_en', 'en'),
  fontSheet('font_tw', 'tw'),
  badges('pz', 'cn', '胜', '负'),
  badges('pz_en', 'en', 'W', 'L'),
  badges('pz_tw', 'tw', '勝', '負'),
  ...LANGS.flatMap(lang => [gameWords(lang), menuWords(lang), challengeWords(lang)]),
]
