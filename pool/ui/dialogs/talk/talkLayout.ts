/*
 * Describes the item tree of the talk page and of a stage's result. Most parts start empty, hidden
 * or without text, so the code that shows the page has to find them by id and fill them. Taps all
 * end in the one callback given to talkLayout, with a button's id or with null for the page
 * itself. stOverOffline stands apart: it returns a box with the cup layout and three hidden stars,
 * to be placed by its caller.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { onTap } from '../../css/layers.ts'
import { DIM_COLOR, PZGM, WHITE } from '../../css/style.ts'
import type { Place } from '../../css/texts.ts'
import { CUP_VEIL } from '../../css/veil.ts'
import { FRAME } from '../textBox.ts'
import { cupLayout } from './cup.ts'

/**
 * Width of the HudRank list, which starts hidden and is given no position here.
 */
export const RANKS_W = 320
/** The buttons' places in their row, from the middle of the page. */
export const BUTTON_X = { Btn1: 65, Btn2: 265, Btn3: -135 }

/** The talk dialog: what a character says at the bottom, his picture on it, hints at the top, results between them. */
export function talkLayout(css: CssLib, tapped: (id: keyof typeof BUTTON_X | null) => void): ItemDesc {
  // The gaps keep the content off the page's upper and lower edges: uiTopGap is added to distances
  // from the top, uiBottomGap to distances from the bottom.
  const { scrW, uiTopGap, uiBottomGap, txtSize, txtFont } = css
  // Talk and hint boxes fill a narrow page but stop at 1000. With scrW 1200, BoxInfo starts at
  // (1200 - 1000) / 2 = 100; with scrW 750 it starts at 0.
  const w = Math.min(scrW, 1000)
  // Buttons get their captions later, so the text is empty here. They are 180 wide and their
  // places in BUTTON_X lie 200 apart, which leaves 20 between neighbours. With a uiBottomGap of 34
  // they sit at FH-84, on the lower part of the talk box, whose bottom edge is at FH-64.
  const button = (id: keyof typeof BUTTON_X, make: 'stdBtnSure' | 'stdBtnCancel'): ItemDesc => ({
    css: css[make]([BUTTON_X[id], `FH-${50 + uiBottomGap}`], id, 180, ''),
    ...onTap(() => tapped(id)),
  })
  // The page itself takes taps and reports them as null, so `tapped` can tell a tap beside the
  // buttons from a choice. Positions inside Talk count from the page's middle, hence the talk box
  // starts at -w / 2 there.
  return {
    type: 'icon',
    w: 'FW',
    h: 'FH',
    ui_event: 1,
    obj: { type: 'box', color: DIM_COLOR },
    ...onTap(() => tapped(null)),
    anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 30, fade_alpha: 0 }],
    children: [
      CUP_VEIL,
      {
        type: 'scrollbox',
        id: 'BoxBage',
        pos: [0, uiTopGap],
        w: 'FW',
        h: `FH-${uiTopGap}`,
        top_space: css.scrH / 2,
      },
      {
        type: 'scrollbox',
        id: 'HudRank',
        w: RANKS_W,
        h: 500,
        display: 0,
        anis: [{ type: 'std', play_mode: 1, ani_time: 10, pos_mode: 1, fade_pos: [50, 0, 0], fade_alpha: 0 }],
      },
      { id: 'BoxBg', w: 'FW', h: 'FH' },
      {
        id: 'Talk',
        pos: ['FW/2', 0],
        w,
        h: 'FH',
        anchor_h: 1,
        anis: [
          {
            type: 'std',
            id: 'AdTalkFadeIn',
            play_mode: 1,
            ani_time: 20,
            pos_mode: 1,
            fade_pos: [-640, 0, 0],
            fade_alpha: 1,
          },
        ],
        children: [
          {
            type: 'autosize',
            id: 'BoxTalk',
            pos: [-w / 2, `FH-${30 + uiBottomGap}`],
            w,
            anchor_v: 2,
            auto_h: 1,
            auto_obj: 'TxtTalk',
            auto_y: 30,
            auto_dh: 90,
            min_h: 180,
            max_h: 600,
            obj: FRAME,
            children: [
              {
                type: 'icon',
                id: 'HudGirl',
                // Smaller pictures have the same middle, so that none sticks out of the page.
                pos: [206, '-FH'],
                w: 512,
                h: 512,
                anchor_h: 1,
                anchor_v: 2,
                display: 0,
                obj: { type: 'image' },
              },
              {
                type: 'icon',
                id: 'TxtTalk',
                pos: [40, '-FH+30'],
                w: w - 80,
                obj: {
                  type: 'text',
                  color: WHITE,
                  font: txtFont.big,
                  font_size: txtSize.big,
                  wrap: 1,
                  l_space: 5,
                },
              },
            ],
          },
          button('Btn1', 'stdBtnCancel'),
          button('Btn2', 'stdBtnSure'),
          button('Btn3', 'stdBtnSure'),
        ],
      },
      {
        type: 'autosize',
        id: 'BoxInfo',
        pos: [(scrW - w) / 2, 40 + uiTopGap],
        w,
        auto_h: 1,
        auto_obj: 'TxtInfo',
        auto_y: 28,
        auto_dh: 28,
        min_h: 116,
        max_h: 500,
        obj: FRAME,
        children: [
          {
            type: 'icon',
            id: 'TxtInfo',
            pos: [40, 28],
            w: w - 80,
            obj: {
              type: 'text',
              color: WHITE,
              font: txtFont.mid,
              font_size: txtSize.mid,
              wrap: 1,
              l_space: 5,
            },
          },
        ],
      },
    ],
  }
}

/** The video and the stars of a stage's end. */
export function stOverOffline(pos: Place, w: number): ItemDesc {
  // The stars divide the width into quarters: for a `w` of 600 they stand at 150, 300 and 450.
  // Each has its own id and is hidden, so that they can be shown one at a time.
  const star = (i: number): ItemDesc => ({
    type: 'icon',
    id: `Star${i}`,
    pos: [`FW*${i / 4}`, 'FH/2+50'],
    w: 72,
    h: 72,
    anchor_h: 1,
    anchor_v: 1,
    display: 0,
    obj: { type: 'image', spl: PZGM, image: 'win_star' },
    anis: [{ type: 'std', id: 'FdAni', play_mode: 1, ani_time: 20, fade_scale: 0 }],
  })
  // The cup layout is placed 100 above the middle and the stars 50 below it, 150 apart.
  return {
    pos,
    w,
    h: 'FH',
    children: [cupLayout(['FW/2', 'FH/2-100']), star(1), star(2), star(3)],
  }
}
