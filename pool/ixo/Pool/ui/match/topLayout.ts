/*
 * Builds nested descriptions of the bar at the top of the game page; the functions only return
 * data and keep no state. `topLayout` combines the seats, buttons, time text and scores, and
 * passes each action down to the button or picture that calls it. The seats and the speed button
 * come from exported functions of their own, so they can also be used without the rest of the bar.
 * The ids are the link to the running interface: `markSeat`, for one, looks items up by them. The
 * clocks, the scores and the speed button start hidden, and other code has to show them.
 */
import type { DescOf, Item, ItemDesc, Key } from '#host/hud/types.ts'
import { MID, smart } from '#pool/ui/css/layers.ts'
import { GMXS, IXOUI, PZGM, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import type { TopBox } from './box.ts'
import { clockRing } from './clockRing.ts'

/** The actions of the top bar's buttons. */
export interface TopActions {
  menu(): void
  /**
   * Called by `BtnChat`, which `TopBar.showButtons` also shows when the bar has `hasUndo` but no
   * chat.
   */
  chat(): void
  /**
   * `TopBar.hideButtons` shows the button for this only when there is no `match`, and
   * `showButtons` hides it again.
   */
  speedUp(): void
  /** Called when the player's picture in a seat is tapped. */
  user(seat: 0 | 1): void
}

/**
 * `state_up` has to come after the spread, because it replaces the image from `roundButton` with
 * one that has the id `MenuObj`. `setBtnImg` finds the image by that id.
 */
const menuButton = (tapped: () => void): DescOf<TopBox['btnMenu']> => ({
  ...roundButton('BtnMenu', 'btn_menu', tapped, { pos: ['FW-50', 50], down_scale: 0.95 }),
  state_up: { type: 'image', id: 'MenuObj', spl: GMXS, image: 'btn_menu' },
  // Uses `this`, so it must be called on the button itself; an arrow function would not work here.
  setBtnImg(this: Key, sheet: string, image: string) {
    this.requireObj('MenuObj').setSplImage(sheet, image)
  },
})

/** The top bar, with players, clocks, ball bars, menu and chat. */
export function topLayout(css: GameCss, actions: TopActions): ItemDesc {
  // The gap moves the whole bar with its children: with a `uiTopGap` of 44 it is placed at y = 84.
  // That includes the speed button, although its own position is worked out from the bottom of the
  // page.
  const { uiTopGap } = css
  return {
    id: 'TopBox',
    pos: [0, 40 + uiTopGap],
    w: 'FW',
    h: 200,
    display: 0,
    anis: [fade(20, 0, -200, 1, 1), { type: 'std', id: 'AdShow', pos_mode: 1, ani_spring: 0.4 }],
    children: [
      ...playersLayout(css, actions.user),
      menuButton(actions.menu),
      roundButton('BtnChat', 'btn_chat', actions.chat, { pos: [50, 50], down_scale: 0.95 }),
      {
        type: 'icon',
        id: 'HudTxtTime',
        pos: [0, 70],
        w: 'FW',
        h: 30,
        display: 0,
        obj: {
          type: 'timetext',
          id: 'ObjTxtTime',
          color: WHITE,
          font: ROUND_FONT,
          font_size: 30,
          align_h: 1,
          time: 1000,
          time_mode: 1,
          time_style: 6,
        },
      },
      scoreLayout(css),
      speedButton(css, actions.speedUp),
    ],
  }
}

/** The two players and their ball bars. */
export const playersLayout = (css: GameCss, tapped?: TopActions['user']): ItemDesc[] => [
  {
    type: 'icon',
    id: 'ImgVS',
    pos: ['FW/2', 45],
    w: 64,
    h: 64,
    ...MID,
    obj: { type: 'image', spl: GMXS, image: 'img_vs' },
  },
  seatLayout(css, 0, () => tapped?.(0)),
  seatLayout(css, 1, () => tapped?.(1)),
  { id: 'BoxAllBall', pos: ['FW/2', 122], w: 360, h: 24, ...MID, display: 0 },
  { id: 'BoxLBalls', pos: ['FW/2-40', 122], w: 200, h: 24, anchor_h: 2, anchor_v: 1, display: 0 },
  { id: 'BoxRBalls', pos: ['FW/2+40', 122], w: 200, h: 24, anchor_v: 1, display: 0 },
]

/** The button to speed up a shot. It is near the bottom of the page, but belongs to the top bar. */
export const speedButton = ({ scrH, uiBottomGap }: GameCss, speedUp: () => void): ItemDesc => ({
  type: 'key',
  id: 'BtnSpeed',
  pos: ['FW/2', scrH - 150 - uiBottomGap],
  w: 248,
  h: 128,
  ...MID,
  display: 0,
  down_scale: 0.95,
  audio_down: 'audio/button2.wav',
  state_up: { type: 'image', spl: UIXS, image: 'btn_quickPlay' },
  // The button reacts when it is pressed, not when it is released, since a shot is short.
  OnClick: msg => {
    // Other messages of the same tap are ignored, so `speedUp` runs once per press.
    if (msg === 0) speedUp()
  },
})

/** The picture, name and clock of a player. The second player's side is a mirror image. */
function seatLayout(css: GameCss, seat: 0 | 1, tapped: () => void): ItemDesc {
  const { txt, txtSize } = css
  // Seats count from 0 but ids from 1, so seat 0 is `BoxPicP1`. `markSeat` builds the same names.
  const n = seat + 1
  // Sign of the outward direction, -1 for the left seat and 1 for the right one. The turn marker
  // is at 54 * side, so -54 or 54, outside the picture. The name uses the opposite sign: on the
  // left, FW/2 - 80 + 40 puts its inner end at FW/2 - 40.
  const side = seat ? 1 : -1
  const photo: ItemDesc = {
    css: css.boxUserR([0, 0], `PicP${n}`, 70),
    OnClick: msg => {
      // Waits for message 1, unlike the speed button, which acts on 0. If `playersLayout` was
      // given no action, the tap does nothing.
      if (msg === 1) tapped()
    },
  }
  // The name begins near the middle of the page and goes outwards.
  const name: ItemDesc = {
    type: 'icon',
    id: `P${n}Name`,
    pos: [-40 * side, -60],
    w: 240,
    h: 30,
    anchor_h: seat ? 0 : 2,
    anchor_v: 1,
    obj: {
      type: 'text',
      text: '- - - - -',
      color: WHITE,
      font: ROUND_FONT,
      font_size: 24,
      align_h: seat ? 0 : 2,
      align_v: 1,
      fit_scale: 1,
    },
  }
  // `Waits` comes after the photo because it is the dark cover that dims it while the other player
  // has the turn. Its corner radius of 45 is half of its size of 90, which makes it a circle like
  // the frame.
  return {
    id: `BoxPicP${n}`,
    pos: [`FW/2${seat ? '+' : '-'}80`, 60],
    w: 80,
    h: 80,
    ...MID,
    children: [
      {
        type: 'icon',
        id: `HotBoxP${n}`,
        pos: [54 * side, 0],
        w: 60,
        h: 60,
        ...MID,
        mirror_x: seat,
        ui_event: 0,
        obj: { type: 'image', spl: PZGM, image: 'img_act_user' },
        anis: [fade(seat ? 10 : 20, -60 * side, 0), { type: 'flash', color: [1, 1, 1, 0.5] }],
      },
      {
        type: 'icon',
        id: 'PicFrame',
        w: 90,
        h: 90,
        ...MID,
        ui_event: 0,
        obj: { type: 'image', spl: GMXS, image: 'img_pvpuser' },
      },
      photo,
      {
        type: 'icon',
        id: 'Waits',
        w: 90,
        h: 90,
        ...MID,
        display: 0,
        ui_event: 0,
        obj: { type: 'box', coner: 45, color: [0.05, 0.03, 0.02, 0.62] },
      },
      name,
      {
        id: 'BoxOffline',
        w: 78,
        h: 30,
        ...MID,
        clip: 1,
        ui_event: 0,
        children: [
          {
            type: 'icon',
            id: 'ImgOffline',
            w: 78,
            h: 26,
            ...MID,
            display: 0,
            obj: smart(
              { type: 'box', coner: 13, color: [0.08, 0.05, 0.04, 0.9] },
              {
                type: 'text',
                smtx: 5,
                smtw: 68,
                text: txt.离线,
                color: [1, 0.48, 0.36, 1],
                font_size: txtSize.small,
                style: 'b',
                align_h: 1,
                align_v: 1,
                fit_scale: 1,
              },
            ),
            anis: [fade(20, 0, 20)],
          },
        ],
      },
      {
        type: 'icon',
        id: `TimeBox${n}`,
        w: 90,
        h: 90,
        ...MID,
        // The rings of both players run outwards.
        mirror_x: seat ? 0 : 1,
        display: 0,
        ui_event: 0,
        obj: clockRing(GMXS, 'img_pvpuser_time'),
      },
      {
        type: 'icon',
        id: 'HudVoice',
        w: 64,
        h: 64,
        ...MID,
        mirror_x: seat,
        display: 0,
        ui_event: 0,
        obj: { type: 'image', spl: IXOUI, image: 'icon_64_audio', color: [1, 1, 1, 0.7] },
        anis: [{ type: 'flash', color: [1, 1, 1, 0.5], speed: 1, play: 1 }],
      },
    ],
  }
}

/** The scores of a snooker match: both players' points, the break and the points left. */
function scoreLayout(css: GameCss): ItemDesc {
  const { txtFont, txtSize } = css
  // All three point texts share this one `anis` array, so a change made to it in one description
  // would show in the others.
  const flat = { anis: [{ type: 'tmfx', mode: 'scale', value: [1, 0.85, 1] }] }
  // `align` sets both the anchor and the text alignment, so the numbers grow away from the colon.
  // The left score ends at -30 and the right one starts at 30, however many digits they have.
  const points = (id: string, text: string, x: number, align: 0 | 1 | 2): ItemDesc => ({
    type: 'icon',
    id,
    pos: [x, 0],
    w: 120,
    h: txtSize.large,
    anchor_h: align,
    anchor_v: 1,
    obj: {
      type: 'text',
      text,
      color: WHITE,
      font: txtFont.large,
      font_size: txtSize.large,
      style: 'b',
      c_space: -3,
      align_h: align,
      align_v: 1,
    },
    ...flat,
  })
  const sub = (id: string, pos: readonly (string | number)[], align: 0 | 2): ItemDesc =>
    css.txtSmall(pos, id, '', 240, align, [1, 1, 1, 0.7], 1, align)
  // Positions inside count from the middle of the page, since the box is centred there. With a
  // page width of 720, `-FW/2+20` is -340, which is 20 from the left edge.
  return {
    id: 'HudScore',
    pos: ['FW/2', 148],
    w: 'FW',
    h: 40,
    ...MID,
    display: 0,
    ui_event: 0,
    children: [
      points('TxtDots', ':', 0, 1),
      points('TxtScore1', '0', -30, 2),
      points('TxtScore2', '0', 30, 0),
      sub('TxtSubScore1', ['-FW/2+20', 0], 0),
      sub('TxtSubScore2', ['FW/2-20', 0], 2),
    ],
  }
}

/** The clock in the ring around a player's picture. */
export const clockOf = (ring: Item) => ring.requireObj('Clock')
