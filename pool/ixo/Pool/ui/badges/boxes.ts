/*
 * Describes the boxes of a badge list: empty slots, badges with their count, and the box for wins
 * in a row. The functions return plain descriptions; motion starts in the OnCreate handlers, once
 * the items exist. The index of a place in the list delays its fade and its light, so that the
 * boxes do not all move at the same moment. Timers go through one helper, and the items that use
 * it clear them in OnFree.
 */
import type { AnimationDesc, DescOf, Item, ItemDesc, Vec } from '#host/hud/types.ts'
import type { Form, Handle, Timers } from '#host/types.ts'
import { EASE, GMXS } from '#pool/ui/css/style.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

const BOX = 100
/** Width of the picture for a winning streak, which is drawn smaller to fit its box. */
const STREAK_W = 150

const FADE: AnimationDesc = { type: 'std', id: 'AdFade', play_mode: 1, fade_scale: 0.7, fade_alpha: 0 }
const FRAME = {
  pos: [0, 0],
  w: 110,
  h: 110,
  anchor_h: 1,
  anchor_v: 1,
  obj: {
    type: '3x3',
    spl: GMXS,
    image: 'box_over_badge',
    size3x3: [20, 20, 20, 20],
  },
} satisfies ItemDesc

/** An item with a timer, which is cleared when the item is freed. */
interface Timed extends Item {
  timer: Handle
}
/**
 * Replaces the item's pending timer, so that an item has at most one. The item must start with a
 * `timer` of 0 and clear it in OnFree.
 */
function wait(item: Timed, timers: Timers, ticks: number, func: () => void) {
  timers.clearTimeout(item.timer)
  item.timer = timers.setFrameout(ticks, func, item)
}

/** Lets an item grow into view, a little later for each place in the list. */
const appears = (idx: number) => ({
  anis: [FADE],
  // Each place starts 5 later than the one before: index 0 without a pause, index 3 after 15.
  OnCreate(this: Item) {
    this.getAni(0)?.setPause(idx * 5)
    this.fadeIn(20)
  },
})

export const boxSlot = (pos: Vec, idx: number): ItemDesc => ({
  pos,
  w: BOX,
  h: BOX,
  anchor_h: 1,
  anchor_v: 1,
  ui_event: 1,
  ...appears(idx),
  // An empty slot is faint, so that it does not distract from the badges.
  children: [{ ...FRAME, obj: { ...FRAME.obj, color: [1, 1, 1, 0.22] } }],
})

/** A badge with the number of times it was earned. A tap explains it. */
export function boxBage(
  form: Form,
  css: GameCss,
  pos: Vec,
  code: string,
  num: number,
  idx: number,
  tell: (code: string) => void,
): ItemDesc {
  const medal = `${css.txt.medalPath}medal_${code}.png`
  const picture = (size: number, y: number, color?: number[]): ItemDesc => ({
    pos: [0, y],
    w: size,
    h: size,
    anchor_h: 1,
    anchor_v: 1,
    obj: { type: 'image', tex_url: medal, color },
  })
  // The light is masked with the medal's own picture, so that it shines on the medal's shape and
  // not on the square around it.
  const sweep: DescOf<Timed> = {
    ...picture(96, 0),
    blend_mode: 2,
    obj: { type: 'mskimg', tex_url: 'images/img_bagelit.png', tex_u: 1, msk_url: medal },
    timer: 0,
    OnCreate(this: Timed) {
      const run = () => this.startUVAni(1, 0, -1, 0, EASE.out, 30, -1, 280)
      // The delay repeats every four places: 50, 65, 80, 95, then 50 again for index 4.
      wait(this, form, 50 + (idx % 4) * 15, run)
    },
    OnFree(this: Timed) {
      form.clearTimeout(this.timer)
    },
  }
  // The number is hidden for a badge that was earned once.
  const count: ItemDesc = {
    pos: [45, -27],
    w: 60,
    h: 32,
    anchor_h: 2,
    anchor_v: 1,
    display: num > 1,
    obj: {
      type: 'text',
      text: String(num),
      font: css.imgFont['40'],
      font_size: css.txtSize.mid,
      align_h: 2,
      align_v: 1,
      c_space: -3,
    },
  }
  // The slot gives the place, size and fade. `children` must come after the spread, so that the
  // full frame and the button replace the faint frame.
  return {
    ...boxSlot(pos, idx),
    children: [
      FRAME,
      {
        type: 'key',
        id: 'BtnBage',
        pos: [0, 0],
        w: BOX,
        h: BOX,
        anchor_h: 1,
        anchor_v: 1,
        down_scale: 0.95,
        audio_up: 'audio/button2.wav',
        OnClick(msg) {
          if (msg === 1) tell(code)
        },
        children: [picture(100, 3, [0, 0, 0, 0.4]), picture(96, 0), sweep, count],
      },
    ],
  }
}

// -------------------------------------------------------------------------------------------- wins in a row

type Part = readonly [file: string, x: number, y: number, w: number, h: number]
interface Style {
  parts: readonly Part[]
  /** x of the units digit, then of the tens digit. */
  digits: readonly number[]
}
const star = (x: number, y: number): Part => ['medal_star.png', x, y, 30, 31]
const inWords = (x: number): readonly Part[] => [
  ['medal_lian.png', x, -15, 41, 37],
  ['medal_sheng.png', x + 34, -15, 41, 37],
]
/**
 * Positions are measured on the ribbon at its full width of 150 and are scaled down with it. The
 * styles for two digits move the star and the words to the right, to make room for the tens.
 */
const STYLES = {
  boxWinCombo: { parts: [star(22, -35), ...inWords(-19)], digits: [-56] },
  boxWinEn: { parts: [star(22, -30), ['medal_win.png', -18, -7, 72, 30]], digits: [-56] },
  boxWinComboEn: { parts: [star(22, -30), ['medal_wins.png', -18, -7, 72, 30]], digits: [-56] },
  boxWinCombo10: { parts: [star(35, -35), ...inWords(-6)], digits: [-41, -73] },
  boxWinCombo10En: { parts: [star(37, -33), ['medal_wins.png', -4, -8, 72, 30]], digits: [-41, -73] },
} satisfies Record<string, Style>
export type StreakStyle = keyof typeof STYLES

/** The badge for winning several games in a row. */
export function boxStreak(
  form: Form,
  css: GameCss,
  pos: Vec,
  style: StreakStyle,
  wins: number,
  idx: number,
): ItemDesc {
  const { parts, digits }: Style = STYLES[style]
  const picture = ([file, x, y, w, h]: Part): ItemDesc => ({
    pos: [x, y],
    w,
    h,
    obj: { type: 'image', tex_url: css.bagePath + file },
  })
  // For 47 wins, i = 0 gives 7 at x -41, and i = 1 gives 4 at x -73. The style must have a place
  // for each digit: one with a single place would show 47 as 7.
  const places = digits.map(
    (x, i): Part => [`medal_num${Math.floor(wins / 10 ** i) % 10}.png`, x, -27, 44, 51],
  )
  const ribbon = { ...picture(['icon_medalbg.png', 0, 0, STREAK_W, BOX]), anchor_h: 1, anchor_v: 1 }
  return {
    pos,
    w: BOX,
    h: BOX,
    anchor_h: 1,
    anchor_v: 1,
    anis: [FADE],
    OnCreate(this: Item) {
      this.appendNewChild(boxBageLit(form, [0, 0], idx))
    },
    children: [
      FRAME,
      { pos: [0, -6], scale: BOX / STREAK_W, children: [ribbon, ...[...parts, ...places].map(picture)] },
      css.txtSmall([0, 24], 'TxtWins', css.txt.medal.winCombo(wins), 100, 1, [1, 1, 1, 1], 0, 1),
    ],
  }
}

interface Band extends Timed {
  band: Item
  litAgain(): void
}

/** A band of light that passes over a badge again and again. */
const boxBageLit = (form: Form, pos: Vec, idx: number): DescOf<Band> => ({
  pos,
  w: BOX,
  h: BOX,
  anchor_h: 1,
  anchor_v: 1,
  clip: 1,
  timer: 0,
  children: [
    {
      id: 'Band',
      pos: [-150, 0],
      w: 150,
      h: 150,
      anchor_h: 1,
      anchor_v: 1,
      anis: [{ type: 'std', id: 'AdMov' }],
      obj: { type: 'image', spl: 'ixo/Pool/images/ixoui.spl', image: 'img_bagelit', color: [1, 1, 1, 0.7] },
    },
  ],
  // The first pass waits idx * 20 + 10, and the timer for the second one 200 + idx * 20. Later
  // passes repeat after 200 for every index, so neighbours keep their offset of 20.
  OnCreate(this: Band) {
    this.band = this.requireItem('Band')
    this.band.getAni(0)?.setPause(idx * 20 + 10)
    this.band.getAni(0)?.startAniEx([200, 0, 0], 1, 1, 50, EASE.linear)
    wait(this, form, 200 + idx * 20, () => this.litAgain())
  },
  // Each pass sets the timer for the next one, so without this the chain would go on after the
  // item is gone.
  OnFree(this: Timed) {
    form.clearTimeout(this.timer)
  },
  // The band must go back to the left first. Otherwise it would start where the last pass left it,
  // at its target, and nothing would be seen to move.
  litAgain(this: Band) {
    this.band.setPos([-150, 0, 0])
    this.band.getAni(0)?.startAniEx([200, 0, 0], 1, 1, 50, EASE.linear)
    wait(this, form, 200, () => this.litAgain())
  },
})
