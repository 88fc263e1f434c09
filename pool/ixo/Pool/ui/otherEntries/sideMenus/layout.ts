/*
 * Describes the parts of an entry screen that has one menu at each side: the backdrop, the top bar
 * and the menus themselves. Everything here is plain item descriptions computed from the screen
 * size in `css`; the animations are only declared, and other code has to play them by their ids.
 * The menus start hidden, while the plates in the top bar start tucked away in clipping boxes.
 */
import type { Color, ItemDesc } from '#host/hud/types.ts'
import { fadingTableBackdrop } from '#pool/ui/css/bars.ts'
import { centredButton, MID, onTap, slices } from '#pool/ui/css/layers.ts'
import { IXOUI } from '#pool/ui/css/style.ts'
import { chipSlot, userSlot } from '../plates.ts'
import type { WidgetCss } from '../widgets/library.ts'
import { clipBox, fade, flash, image, part, shrinking, text } from '../widgets/parts.ts'
import type { Side } from './tracers.ts'

/** A button of a side menu. `mark` is the name of its caption's picture, and of its ball if `ball` is missing. */
export interface Choice {
  color: Color
  mark: string
  ball?: string
  /**
   * Copied from the choice onto the button's item, so it must not rely on `this` being the choice.
   */
  _OnClick(): void
}

/** Width of the boxes behind the plates while these are hidden, and the height of the boxes. */
export const PLATE_OFF_W = 170
export const PLATE_H = 128
/**
 * Shared by the boxes behind both plates. It holds no target size itself.
 */
const RESIZE = { type: 'size', id: 'AdSize' }
const FRAME = slices(IXOUI, 'box_rndbox80_m', [90, 90, 90, 90])

/** Top positions of the panels, and positions of the big buttons while the other menu is open. */
export function geometry({ scrW, scrH }: WidgetCss) {
  // A screen of 640 x 1136 is tall: the panels start at 250 and 380, and the big buttons are at
  // [350, 870] and [350, 240]. At 640 x 960 the panels start at 180 and 360, and the buttons are
  // at [350, 800] and [350, 200].
  const isTall = scrH > 1000
  const x = scrW / 2 + 30
  return {
    tops: { MenuL: isTall ? 250 : 180, MenuR: isTall ? 380 : 360 },
    bigOnline: [x, (isTall ? 250 : 180) + 620],
    bigOffline: [x, (isTall ? 400 : 360) - 160],
  }
}

/**
 * Both menus leave a strip of `margin` free at the opposite edge. With `scrW` 640 the margin is
 * 80, so the left menu spans 0 to 560 and the right one 80 to 640.
 */
export function sideMenu(css: WidgetCss, side: Side, choices: readonly Choice[]): ItemDesc {
  const { scrW, scrH, txt, txtSize } = css
  const isLeft = side === 'MenuL'
  const margin = scrW > 700 ? 120 : 80
  const w = scrW - margin
  const isLow = scrH < 1000
  const caption = (id: string, y: number, words: string, size: number) =>
    part(
      id,
      [isLeft ? 30 : 0, y],
      w - 30,
      size + 8,
      text(words, size, { font: css.roundFont, align_h: isLeft ? 0 : 2, fit_scale: 1 }),
      {
        anis: [fade(20)],
      },
    )
  // Ids follow the order of `choices`: the third button is 'Btn03' at y 310. Both menus use the
  // same ids, so a button has to be looked up within its own menu.
  const buttons = choices.map(({ color, mark, ball, _OnClick }, i) => {
    const args = [`Btn0${i + 1}`, '', '', color, mark, ball] as const
    const y = 50 + 130 * i
    return { css: isLeft ? css.btnCRX([-40, y], ...args) : css.btnCRXR([0, y], ...args), _OnClick }
  })
  // Places the title outside the panel: on the left it ends 4 above the panel's top, on the right
  // it starts below the panel, which is 460 high. Low screens don't use this value and have the
  // title inside, at y 5.
  const titleY = isLeft ? -txtSize.huge - 12 : 510
  return {
    id: side,
    pos: [isLeft ? 0 : margin, geometry(css).tops[side]],
    w,
    h: isLeft ? 600 : 480,
    display: 0,
    children: [
      part('HudPanel', [isLeft ? -90 : 0, 0], isLeft ? 650 : 740, isLeft ? 570 : 460, FRAME, {
        anis: [fade(20)],
      }),
      caption('HudTitle', isLow ? 5 : titleY, isLeft ? txt.离线游戏 : txt.在线游戏, txtSize.huge),
      ...(isLeft ? [] : [caption('HudHint', 468, txt.error.检查网络, txtSize.mid)]),
      ...buttons,
    ],
  }
}

/** The strip behind the top bar, and an arrow that shows that the menu can be scrolled down. */
export const backdrop = (css: WidgetCss): ItemDesc[] => [
  part('TopBG', [0, 0], 'FW', 180, fadingTableBackdrop(180 / css.scrH)),
  part('BoxArrowD', [css.scrW / 2, css.scrH - 180 - css.adH], 0, 0, undefined, {
    children: [
      part('HudArrowD', [0, 0], 48, 32, image(IXOUI, 'img_arrow_d'), { ...MID, anis: [flash(1, 0.5, 1)] }),
    ],
  }),
]

export function topBar(css: WidgetCss, taps: { user(): void; gifts(): void }): ItemDesc {
  const { scrW } = css
  const plate = slices(IXOUI, 'box_res', [60, 0, 60, 0])
  // The clipping box below is 168 wide, so a plate at x 170 lies completely outside it. `chipSlot`
  // uses the same value as the target of its hiding animation.
  const chips = chipSlot(css, {
    hiddenX: 170,
    chip: image(IXOUI, 'icon_64_chip'),
    gem: image(IXOUI, 'icon_64_gem'),
    divider: part('', [10, 49], 150, 2, { type: 'box', color: [1, 1, 1, 0.3] }),
  })
  // The name plate's box clips what lies left of x 100. The item inside it shifts the origin back
  // to x 36, so the plate starts at -164 when hidden (-200) and at 16 when shown (-20).
  return {
    id: 'TopBox',
    pos: [0, css.menuTop - 80],
    w: scrW,
    h: PLATE_H,
    anis: [{ ...fade(10), fade_pos: [0, -100, 0] }],
    children: [
      part('HudUserBG', [-30, 0], PLATE_OFF_W, PLATE_H, plate, { anis: [RESIZE] }),
      clipBox([100, 14], 360, 100, [{ pos: [36 - 100, 0], children: [userSlot(css)] }]),
      {
        ...centredButton([66, 64], 'BtnUser', 128, 128),
        ...shrinking('audio/button2.wav'),
        ...onTap(taps.user),
        state_up: image(IXOUI, 'icon_100_user'),
        children: [{ css: css.boxUserR([0, 0], 'UserPic', 100), ui_event: 0 }],
      },
      part('HudChipBG', [scrW + 30, 0], PLATE_OFF_W, PLATE_H, plate, { anchor_h: 2, anis: [RESIZE] }),
      clipBox([scrW - 290, 14], 168, 100, [chips]),
      { css: css.btnGift([scrW - 64, 59], 'add', 'BtnAddChip'), ...onTap(taps.gifts) },
      css.mrkUnread([scrW - 26, 24], 'giftTip', '', 32, 32),
    ],
  }
}
