/*
 * Describes the counters that score screens add to the shared top bar. The texts for score, best
 * score and coins start empty, and `ScoreScreen` fills them through the ids when an attempt begins
 * and as pop-ups end. The clock is only an empty box here, since `StageClock` puts a new face into
 * it for each attempt.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { GMXS, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import { fade } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { topLine } from './layout.ts'
import { clockLayout } from './stageClock.ts'

/** Position of the counters below the two buttons. */
export const COUNTER_Y = 140
/**
 * Shared by the clock and the time-out notice, because one takes the place of the other: when time
 * runs out, `StageClock` hides its box and `timeUp` shows the notice.
 */
const CLOCK_Y = 132

/**
 * A square picture without id or position. Callers spread it first and add their own fields after
 * it, since later fields win.
 */
const icon = (spl: string, image: string, size: number): ItemDesc => ({
  type: 'icon',
  w: size,
  h: size,
  ...MID,
  ui_event: 0,
  obj: { type: 'image', spl, image },
})

/** The items of the top bar for score, best score, clock and coins. */
export const scoreLayout = ({ imgFont, txt }: GameCss): ItemDesc[] => [
  topLine('HudScore', 44, 56, { font: imgFont['36'] }),
  topLine('HudHiScore', 92, 22, { color: [1, 1, 1, 0.8] }),
  clockLayout(CLOCK_Y),
  {
    ...topLine('HudTimeOut', CLOCK_Y, 28, {
      text: txt.ZUVOziv.时间已到,
      style: 'b',
      color: [1, 0.45, 0.35, 1],
    }),
    w: 'FW-320',
    display: 0,
  },
  {
    ...icon(GMXS, 'icn_money', 64),
    id: 'ImgCoin',
    pos: [50, COUNTER_Y],
    children: [
      {
        type: 'icon',
        id: 'TxtCoin',
        pos: [36, -16],
        w: 140,
        h: 32,
        obj: { type: 'text', font: imgFont['32'], font_size: 32, align_v: 1 },
      },
    ],
  },
]

/** The counter of the pocket shields, with a ring that bursts when a shield is hit. */
export const shieldLayout = ({ scrW }: GameCss): ItemDesc => ({
  ...icon(GMXS, 'icn_shield', 64),
  id: 'HudShield',
  pos: [scrW - 50, COUNTER_Y],
  anis: [{ type: 'std', id: 'AdMove' }],
  children: [
    { ...icon(UIXS, 'img160_newmark', 50), id: 'HudShieldFX', display: 0, anis: [fade(10, 0, 0, 5)] },
    {
      type: 'icon',
      id: 'TxtShield',
      w: 64,
      h: 32,
      ...MID,
      obj: {
        type: 'text',
        font: ROUND_FONT,
        font_size: 28,
        style: 'b',
        color: WHITE,
        align_h: 1,
        align_v: 1,
        shader: 'shader://FontShdow2',
      },
    },
  ],
})
