/*
 * Builds the description of one row of the practice list, in both of its looks: ball and title, or
 * a lit panel with buttons. The type of the row decides which buttons the panel gets, and these
 * are placed on a grid of columns and lines. A button tap goes to the QuickStarts object, while a
 * tap on the row itself goes to the onTap callback. The row does not remember whether it is
 * chosen: the caller uses choose to put the old row back and to light up the new one.
 */
import type { Animation, DescOf, Item, ItemDesc } from '#host/hud/types.ts'
import { smart } from '#pool/ui/css/layers.ts'
import { UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { EntryCss } from '../../ui/entry/cssPoolEntry.ts'
import { type GameType, PRESETS, type Preset, type RowType } from './starts.ts'

/** What the buttons of the rows start. */
export interface QuickStarts {
  startOfflineGame(type: GameType, preset: Preset): void
  startChallenge(): void
  startAR(): void
  showAROnlineSubUI(): void
  startLesson(kind: 'first' | 'further' | 'AR'): void
}

const ROW_H = 158
/** The ball at the left of each row. In the chosen row it is larger, and `ICON_ASIDE` further to the right. */
const ICON_X = 92
/**
 * The ball of the chosen row thus stands at 92 + 26 = 118.
 */
const ICON_ASIDE = 26
const ICON_SCALE = 1.2
const ICON = { w: 153, h: 145 }
/** Places of the buttons: three columns, two lines. */
const COLUMN = (i: number) => 300 + 172 * i
/**
 * Offsets from the middle of the row. The lines are 64 apart and a button is 56 high, which leaves
 * a gap of 8.
 */
const LINE = [-32, 32] as const
const SMALL = { w: 160, h: 56 }

/** On a desktop, where designers try their tables, solo play takes the place of the master level. */
function presetButtons(css: EntryCss, type: GameType, starts: QuickStarts, isDesktop: boolean): ItemDesc[] {
  const column = { difeasy: 0, difnormal: 1, difhard: 0, difmaster: 1, solo: isDesktop ? 1 : 2 }
  const line = { difeasy: 0, difnormal: 0, difhard: 1, difmaster: 1, solo: isDesktop ? 1 : 0 }
  return PRESETS.filter(({ rule }) => !isDesktop || rule.codeName !== 'difmaster').map(preset => {
    const { codeName } = preset.rule
    return button(css, preset.id, column[codeName], line[codeName], css.txt[preset.text], () =>
      starts.startOfflineGame(type, preset),
    )
  })
}
function button(
  css: EntryCss,
  id: string,
  column: number,
  line: number,
  text: string,
  onTap: () => void,
  columns = 1,
): ItemDesc {
  // A wide button covers its columns and the gaps of 12 between them. With 2 columns it is 160 +
  // 172 = 332 wide around x = 386, so it runs from 220 to 552, flush with two small buttons.
  // Fractions work too.
  const w = SMALL.w + 172 * (columns - 1)
  const x = COLUMN(column) + 86 * (columns - 1)
  return {
    css: css.btnQuickEntry([x, ROW_H / 2 + LINE[line]!], id, text, w, SMALL.h, 1),
    OnClick: msg => {
      if (msg === 1) onTap()
    },
  }
}

/** Buttons of each row, and the line that tells the best score. */
function contents(css: EntryCss, type: RowType, starts: QuickStarts, isDesktop: boolean): ItemDesc[] {
  const { txt, isAR } = css
  switch (type) {
    // The score line is created without text; the menu finds it by the id 'HiScore' and fills it
    // in. It begins at x = 220 and is 332 wide, just like the button above it.
    case 'Quick':
      return [
        button(css, 'BtnStartQuick', 0, 0, txt.开始快速, () => starts.startChallenge(), 2),
        {
          type: 'icon',
          id: 'HiScore',
          pos: [COLUMN(0) - SMALL.w / 2, ROW_H / 2 + 8],
          w: 332,
          h: 48,
          obj: {
            type: 'text',
            color: WHITE,
            font_size: 24,
            align_h: 1,
            align_v: 1,
            fit_scale: 1,
          },
        },
      ]
    case 'AR':
      return [
        button(css, 'BtnStartQuickAR', 0, 0, txt.快速AR, () => starts.startAR(), 2),
        button(css, 'BtnAROnline', 0, 1, txt.AR面对面, () => starts.showAROnlineSubUI(), 2),
      ]
    // With AR the second line is shared: 1.6 columns run from 220 to 483.2, and 1.4 columns
    // starting at 1.6 run from 495.2 to 724. The usual gap of 12 remains, and the line ends where
    // a third column would.
    case 'Demo':
      return [
        button(css, 'BtnDemoFirst', 0, 0, txt.第一课, () => starts.startLesson('first'), 2),
        button(css, 'BtnDemoMore', 0, 1, txt.进阶教学, () => starts.startLesson('further'), isAR ? 1.6 : 2),
        ...(isAR ? [button(css, 'BtnDemoAR', 1.6, 1, txt.AR教学, () => starts.startLesson('AR'), 1.4)] : []),
      ]
    default:
      return presetButtons(css, type, starts, isDesktop)
  }
}

/**
 * Has to stay the first animation of 'Hot' and 'Title', since choose fetches it by index 0.
 */
const fade = { type: 'std', play_mode: 1, ani_time: 20 }
/** Emerald glass, lit from above, with a brass edge. */
const hotBox: ItemDesc = {
  type: 'icon',
  pos: [10, 7],
  w: 'FW-20',
  h: ROW_H - 14,
  ui_event: 0,
  obj: smart(
    {
      type: 'box',
      coner: 40,
      color: [0.03, 0.25, 0.2, 0.96],
      edge_w: 2,
      edge_color: [0.93, 0.8, 0.56, 0.85],
    },
    {
      type: 'mskimg',
      spl: UIXS,
      image: 'img_sidemask_t',
      color: [0.12, 0.58, 0.46, 0.85],
      msk_spl: UIXS,
      msk_image: 'box_stagetop1',
      msk3x3: [64, 64, 64, 64],
      smtx: 2,
      smty: 2,
      smtw: 'FW-4',
      smth: 'FH-4',
    },
  ),
}

export interface QuickRow extends Item {
  /** Lights the row up, or puts it back; at once with 0 ticks. */
  choose(on: boolean, ticks: number): void
}

/** A kind of game: its ball and name, or once it is chosen its buttons. */
export function boxQuick(
  css: EntryCss,
  { type, icon, title }: { type: RowType; icon: string; title: string },
  starts: QuickStarts,
  more: { isDesktop: boolean; isLast: boolean; onTap(row: QuickRow): void },
): DescOf<QuickRow> {
  // A row is built unchosen, with 'Hot' hidden and 'Title' displayed, so one row must be chosen
  // after the list is filled.
  return {
    type: 'item',
    id: `Row${type}`,
    w: 'FW',
    h: ROW_H,
    ui_event: 1,
    children: [
      {
        type: 'icon',
        pos: [0, ROW_H - 2],
        w: 'FW',
        h: 4,
        display: more.isLast ? 0 : 1,
        obj: { type: 'image', spl: UIXS, image: 'img_line_r' },
      },
      {
        id: 'Hot',
        w: 'FW',
        h: 'FH',
        display: 0,
        anis: [fade],
        children: [hotBox, ...contents(css, type, starts, more.isDesktop)],
      },
      {
        type: 'icon',
        id: 'Icon',
        pos: [ICON_X, ROW_H / 2],
        ...ICON,
        anchor_h: 1,
        anchor_v: 1,
        obj: { type: 'image', spl: UIXS, image: icon },
        anis: [{ type: 'std' }],
      },
      {
        id: 'Title',
        pos: [192, ROW_H / 2],
        w: 'FW-212',
        h: 60,
        anchor_v: 1,
        anis: [fade, { type: 'tmfx', mode: 2 }],
        children: [
          {
            type: 'icon',
            w: 'FW',
            h: 'FH',
            anchor_v: 1,
            obj: {
              type: 'text',
              text: title,
              color: WHITE,
              font: css.roundFont,
              font_size: 46,
              align_v: 1,
              fit_scale: 1,
            },
          },
        ],
      },
    ],
    choose(this: QuickRow, on: boolean, ticks: number) {
      const [hot, name] = ['Hot', 'Title'].map(id => this.requireItem(id).requireAni(0)) as [
        Animation,
        Animation,
      ]
      const move = this.requireItem('Icon')
      const scale = on ? ICON_SCALE : 1
      const pos = [ICON_X + (on ? ICON_ASIDE : 0), ROW_H / 2]
      // Without ticks the end state is set directly, so that a freshly built list appears with its
      // row already open.
      if (!ticks) {
        this.requireItem('Hot').setDisplay(on)
        this.requireItem('Title').setDisplay(!on)
        move.setScale(scale)
        move.setPos(pos)
        return
      }
      if (on) hot.fadeIn(ticks)
      else hot.fadeOut(ticks)
      if (on) name.fadeOut(ticks)
      else name.fadeIn(ticks)
      // The ball needs only half the time of the fades: 10 ticks when they take 20.
      move.requireAni(0).startAniEx(pos, scale, 1, ticks / 2)
    },
    OnClick(this: Item, msg: number) {
      const press = this.requireItem('Title').requireAni(1)
      // Message 0 shrinks the title to 0.95 and any other message restores it, but only message 1
      // counts as a tap. The animation has index 1, after the fade.
      press.startAni(1, msg ? [1, 1, 1] : [0.95, 0.95, 1], 4)
      if (msg === 1) more.onTap(this as QuickRow)
    },
  }
}
