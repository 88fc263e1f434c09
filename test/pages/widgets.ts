/*
 * Describes a page of sample items as one nested `ItemDesc` tree, adds it to a layer and starts
 * its animations. `widgets` builds the tree for one language from `TEXTS`, with `button` and
 * `sampleGrid` supplying parts of it. `showWidgets` loads the number font, adds the tree, and then
 * looks items up by id to fill the list and the rich text and to set things moving, so the ids in
 * the tree and in the lookups must agree. The default export does this on the base layer when the
 * page starts.
 */
import type { DragBox, HudFonts, HudForm, Item, ItemDesc, ScrollBox, TextRun } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { CURVES, sampleGrid } from '../widgets/sampleGrid.ts'

/**
 * One page with every kind of item, drawable, animation and text. Tests build it without a screen; in the browser
 * it shows at a glance whether the painter draws them all.
 */
export type Language = 'CN' | 'TW' | 'EN'

const UI = 'images/ui.spl'
const ROW = 60

/**
 * Every language needs the same four keys, since they are read without a fallback. `long` must
 * stay too long for one line of 350, or wrapping, cutting with dots and shrinking would look the
 * same.
 */
const TEXTS = {
  CN: {
    title: '控件一览',
    long: '白球先碰到红球，再碰到库边；否则算犯规，对方得四分。',
    name: '球员',
    send: '发送',
  },
  TW: {
    title: '控件一覽',
    long: '白球先碰到紅球，再碰到庫邊；否則算犯規，對方得四分。',
    name: '球員',
    send: '傳送',
  },
  EN: {
    title: 'All widgets',
    long: 'The cue ball must hit a red first, then a cushion; else it is a foul.',
    name: 'Player',
    send: 'Send',
  },
} as const

/**
 * `more` is spread last and replaces whole properties, not parts of them. The check box thus
 * brings its own size, `state_up` and `state_checked`, but keeps `down_scale`, the blue
 * `state_down` and the label child, which is empty there.
 */
const button = (id: string, text: string, x: number, more: ItemDesc = {}): ItemDesc => ({
  type: 'key',
  id,
  pos: [x, 0],
  w: 110,
  h: 56,
  down_scale: 0.9,
  state_up: { type: '3x3', spl: UI, image: 'btn_blue_u', size3x3: [7, 7, 7, 7] },
  state_down: { type: '3x3', spl: UI, image: 'btn_blue_d', size3x3: [7, 7, 7, 7] },
  state_disabled: {
    type: '3x3',
    spl: UI,
    image: 'btn_blue_u',
    size3x3: [7, 7, 7, 7],
    shader: 'shader://ImageGray',
  },
  children: [
    { type: 'icon', w: 'FW', h: 'FH', obj: { type: 'text', text, align_h: 1, align_v: 1, fit_scale: 1 } },
  ],
  ...more,
})

/**
 * Rows alternate between two shades by index, while the label counts from one: `i` 0 gives the
 * darker shade and a label that ends in 1. The second child is the red part, 70 wide against a
 * `right_space` of 80.
 */
const listRow = (i: number, name: string): ItemDesc => ({
  type: 'swapbox',
  w: 220,
  h: ROW,
  right_space: 80,
  right_gap: 30,
  children: [
    {
      type: 'icon',
      w: 'FW',
      h: 'FH',
      obj: { type: 'box', color: i % 2 ? [0.2, 0.25, 0.3] : [0.15, 0.2, 0.25] },
      children: [
        { type: 'icon', pos: [12, 'FH/2'], anchor_v: 1, obj: { type: 'text', text: `${name} ${i + 1}` } },
      ],
    },
    { type: 'icon', w: 70, h: 'FH', obj: { type: 'box', color: [0.8, 0.2, 0.2] } },
  ],
})

/** Stars that overlap, a picture and texts of several sizes in two lines. */
const rich = (name: string): TextRun[] => [
  ...[0, 1, 2].map(
    (): TextRun => ({ obj: { type: 'image', spl: UI, image: 'sys_gift' }, ow: 28, oh: 40, dw: 40 }),
  ),
  { t: `  ${name} `, font: 'c1', color: [1, 0.9, 0.4], av: 1 },
  { t: '147', font: 'c3', av: 1, l_end: 1 },
  { t: 'under', style: 'u', size: 24 },
  { t: ' bold', style: 'b', size: 24, color: [0.5, 0.8, 1] },
]

const widgets = (language: Language): ItemDesc => {
  const texts = TEXTS[language]
  return {
    id: 'widgets',
    w: 'FW',
    h: 'FH',
    ui_event: 1,
    obj: { type: 'box', color: [0.08, 0.1, 0.14] },
    children: [
      {
        type: 'icon',
        pos: ['FW/2', 16],
        anchor_h: 1,
        obj: { type: 'text', font: 'c3', text: texts.title, shader: 'shader://FontShdow2' },
      },
      ...sampleGrid,
      {
        id: 'texts',
        pos: [15, 525],
        children: [
          { type: 'icon', w: 350, h: 110, obj: { type: 'text', text: texts.long, wrap: 1, font_size: 26 } },
          {
            type: 'icon',
            pos: [370, 0],
            w: 350,
            h: 30,
            obj: { type: 'text', text: texts.long, dotcut: 1, font_size: 26 },
          },
          {
            type: 'icon',
            pos: [370, 36],
            w: 350,
            h: 30,
            obj: { type: 'text', text: texts.long, fit_scale: 1, font: 'sys' },
          },
          {
            type: 'icon',
            pos: [370, 72],
            w: 350,
            h: 30,
            obj: {
              type: 'text',
              text: texts.long,
              align_h: 2,
              dotcut: 1,
              edge_color: [0, 0, 0],
              font_size: 22,
              c_space: 2,
            },
          },
          { type: 'icon', id: 'rich', pos: [0, 115], w: 350, h: 100, obj: { type: 'text' } },
          {
            type: 'icon',
            id: 'score',
            pos: [370, 120],
            obj: { type: 'text', font: 'c10', text: '+147', color: [1, 0.8, 0.3] },
          },
          {
            type: 'autosize',
            id: 'bubble',
            pos: ['FW+720', 120],
            anchor_h: 2,
            auto_w: 1,
            auto_h: 1,
            auto_dw: 24,
            auto_dh: 16,
            max_w: 230,
            obj: {
              type: 'smart',
              layers: [
                { type: 'box', color: [0.2, 0.5, 0.3], coner: 12 },
                {
                  type: 'text',
                  text: texts.long,
                  wrap: 1,
                  font_size: 18,
                  smtx: 12,
                  smty: 8,
                  smtw: 'FW-24',
                  smth: 'FH-16',
                },
              ],
            },
          },
        ],
      },
      {
        id: 'keys',
        pos: [15, 760],
        children: [
          button('up', texts.send, 0),
          button('off', texts.send, 120, { enable: 0 }),
          button('check', '', 240, {
            w: 48,
            h: 48,
            kind: 2,
            checked: 1,
            state_up: { type: 'image', spl: UI, image: 'ui_chat_check_u' },
            state_checked: { type: 'image', spl: UI, image: 'ui_chat_check_c' },
          }),
          {
            type: 'icon',
            pos: [310, 0],
            w: 410,
            h: 56,
            obj: { type: '3x3', spl: UI, image: 'ui_inputbox', size3x3: [8, 8, 8, 8] },
            children: [
              {
                type: 'edit',
                id: 'edit',
                pos: [12, 8],
                w: 'FW-24',
                h: 40,
                hint: texts.name,
                font_size: 28,
                color: [0.2, 0.12, 0.05],
                align_v: 1,
                limit: 20,
              },
            ],
          },
        ],
      },
      {
        id: 'boxes',
        pos: [15, 840],
        children: [
          { type: 'scrollbox', id: 'list', w: 220, h: 230 },
          {
            type: 'listbox',
            id: 'lines',
            pos: [240, 0],
            w: 150,
            h: 230,
            line_h: 46,
            children: ['A', 'B', 'C', 'D'].map(text => ({
              type: 'icon',
              w: 150,
              h: 46,
              obj: { type: 'text', text, align_v: 1 },
            })),
          },
          {
            type: 'memo',
            id: 'memo',
            pos: [410, 0],
            w: 310,
            h: 110,
            text: { text: Array(8).fill(texts.long).join('\n'), font_size: 22 },
          },
          {
            type: 'dragbox',
            id: 'drag',
            pos: [410, 125],
            w: 310,
            h: 105,
            obj: { type: 'box', color: [1, 1, 1, 0.1] },
            children: [
              {
                type: 'icon',
                id: 'ball',
                pos: [40, 50],
                w: 40,
                h: 40,
                anchor_h: 1,
                anchor_v: 1,
                obj: { type: 'box', color: [0.9, 0.1, 0.1], coner: 20 },
              },
            ],
          },
        ],
      },
      {
        type: 'r2tex',
        id: 'snap',
        pos: [15, 1090],
        w: 350,
        h: 160,
        use_r2tex: 1,
        clear_color: [0.1, 0.2, 0.4, 1],
        snap_url: 'snap://widgets',
        children: [
          {
            type: 'icon',
            pos: ['FW/2', 'FH/2'],
            anchor_h: 1,
            anchor_v: 1,
            rot: 0.2,
            obj: { type: 'text', text: texts.title, font: 'c2' },
          },
        ],
      },
      {
        type: 'icon',
        id: 'mirror',
        pos: [385, 1090],
        w: 350,
        h: 160,
        obj: { type: 'image', tex_url: 'snap://widgets', tex_v: 1, tex_vh: -1 },
      },
    ],
  }
}

/** Builds the page on a layer and sets all of it in motion. */
export const showWidgets = (font: HudFonts, form: HudForm, language: Language, layer = 'base'): Item => {
  const sheet = { CN: 'font', TW: 'font_tw', EN: 'font_en' }[language]
  // The score item's '+147' in font `c10` needs a plus sign and digits, and the two segments
  // supply just these: one character from '+', and ten from '0', so 0 to 9.
  font.loadSplFont(10, 1, 40, {
    spl: `ixo/Pool/images/${sheet}.spl`,
    segs: [
      { s: '+', n: 1, img: 'txtimg_40_add' },
      { s: '0', n: 10, img: 'txtimg_40_0' },
    ],
  })
  const page = form.getLayer(layer).addHud(widgets(language))
  const list = page.requireItem<ScrollBox>('list')
  // Twelve rows of 60 make 720, over three times the box's height of 230, so there is plenty to
  // scroll.
  list.addItems(Array.from({ length: 12 }, (_, i) => listRow(i, TEXTS[language].name)))
  page.requireItem('rich').setTextEx(rich(TEXTS[language].name))

  // Each curve has its own cell from `sampleGrid`, and each turn of the loop its own `fade` and
  // `shown`, so the fades run independently.
  for (const curve of CURVES) {
    const fade = page.requireItem(`curve ${curve}`).requireAni(0)
    let shown = 1
    const next = () => (shown ? fade.fadeIn(60, curve) : fade.fadeOut(60, curve))
    // The end of one fade starts the opposite one, without end: `shown` goes 1, 0, 1. The handler
    // is set before the first `next()`, so that no finished fade goes unanswered.
    fade.OnFadeDone = () => {
      shown = 1 - shown
      next()
    }
    next()
  }
  const ani = (item: string) => page.requireItem(item).requireAni(0)
  ani('turning').startAni(2, [0, 0, 0.05])
  // The limits leave only the first component free, from -20 to 20, and the 0.06 is in that
  // component too. Filter and limits are in place before the motion starts.
  const swing = ani('swinging')
  swing.setFilter(1)
  swing.setMinLimit(0, [-20, 0, 0])
  swing.setMaxLimit(0, [20, 0, 0])
  swing.startAni(2, [0.06, 0, 0])
  ani('growing').setRepeat(-1, 90)
  ani('growing').startSize(40, 30, 45, 7)
  // Takes an item in place of a number: this one is tied to the swinging item, with -24 as the
  // second component of the offset.
  ani('following').startAni(page.requireItem('swinging'), [0, -24])
  page.requireItem('window').startUVAni(-0.5, 0, 1, 0, 1, 60, -1, 90)
  // `ball` is a child of `drag` in the tree; the box has to be told which item it drags.
  page.requireItem<DragBox>('drag').setDragObj(page.findItemById('ball'))
  return page
}

export default (page: Page) => {
  page.init = () => {
    // The cast is not checked at run time: the property has to be `CN`, `TW` or `EN`, the only
    // keys of `TEXTS` and of the font sheets.
    showWidgets(page.tqz.font, page.form, page.tqz.System.getProperty('Language') as Language)
    page.form.setDisplay(1)
  }
}
