/*
 * Describes the result page of an online match as plain data, which the state turns into items and
 * then finds again by id. `matchResultLook` places the rows, the two players and the buttons, and
 * takes their positions from the shared result rows and the screen width. Taps go out through the
 * actions, so the page itself holds no state.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { GMXS, UIXS } from '#pool/ui/css/style.ts'
import { VIGNETTE } from '#pool/ui/css/veil.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { BADGES_H, RESULT_BOX, resultRows, SCORE, text } from '../result/layout.ts'
import { light } from '../result/star.ts'

/** Distance of the players' pictures from the middle of the page. */
const SEAT_X = 190

interface ResultActions {
  home(): void
  again(): void
  menu(): void
  user(seat: 0 | 1): void
}

/**
 * `more` is spread last, so it can replace any default, including the picture object and the
 * anchors.
 */
const image = (id: string, spl: string, name: string, w: number, h: number, more: ItemDesc): ItemDesc => ({
  type: 'icon',
  id,
  w,
  h,
  ...MID,
  ui_event: 0,
  obj: { type: 'image', spl, image: name },
  ...more,
})

/** Picture and name of a player. The ids end with the number of the seat, from 1. */
function seatLook(css: GameCss, seat: 0 | 1, tapped: () => void): ItemDesc[] {
  // Seat 0 gives number 1 and side -1, thus x = -190, left of the middle; seat 1 gives number 2
  // and x = 190. The state builds the same ids from `seat + 1`, so both places must change
  // together.
  const [n, side] = [seat + 1, seat ? 1 : -1]
  return [
    {
      type: 'key',
      id: `BtnUser${n}`,
      pos: [SEAT_X * side, -100],
      w: 160,
      h: 160,
      scale: 1.1,
      ...MID,
      display: 0,
      audio_up: 'audio/button4.wav',
      anis: [fade(10, 0, 0, 0.7)],
      // The handler receives other messages too; only 1 counts as a tap.
      OnClick: msg => {
        if (msg === 1) tapped()
      },
      children: [
        { id: 'HudSpark', ...MID, ui_event: 0 },
        image(`HudUser${n}`, UIXS, 'img_biguser', 144, 144, {
          anis: [fade(10, 0, 0, 0.7)],
          children: [
            css.boxUserR([0, 0], `PicUser${n}`, 138, { photo: '5' }, 1),
            image('HudCover', GMXS, 'img_pvpuser', 170, 170, {}),
          ],
        }),
      ],
    },
    text(`HudName${n}`, css.txtSize.big, {
      pos: [SEAT_X * side, 42],
      w: 300,
      ui_event: 0,
      obj: { type: 'text', text: '- - - - -' },
    }),
  ]
}

/** The page with the result of an online match. */
export function matchResultLook(css: GameCss, actions: ResultActions): ItemDesc {
  const { scrW, uiTopGap } = css
  const rows = resultRows(css)
  // `side` sets both the place and the direction of the fade. On a screen 800 wide, the buttons
  // stand at 220 and 580 and slide by 20 on their own side.
  const button = (id: string, name: string, side: 1 | -1, tapped: () => void) =>
    roundButton(id, name, tapped, {
      pos: [scrW / 2 + 180 * side, rows.keys],
      w: 100,
      h: 100,
      audio_down: '',
      audio_up: 'audio/button2.wav',
      anis: [fade(10, 20 * side, 0)],
    })
  const cover = { type: 'icon', w: 'FW', h: 'FH', ui_event: 0 } as const
  // `HudBG` lies outside `Content`. The state fades only `Content` when the match menu opens, so
  // the coloured background stays.
  return {
    id: 'UIBox',
    ...RESULT_BOX,
    children: [
      { ...cover, id: 'HudBG', obj: { type: 'box' }, anis: [fade(20, 0, 0)] },
      VIGNETTE,
      {
        id: 'Content',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 0)],
        children: [
          { type: 'scrollbox', id: 'HudBages', pos: [0, rows.badges], w: scrW, h: BADGES_H },
          {
            id: 'HudStarBox',
            w: 'FW',
            h: 300,
            ...MID,
            children: [
              text('HudWins', 82, {
                pos: [0, 132],
                w: 'FW-60',
                ui_event: 0,
                obj: SCORE,
              }),
              image('HudVS', UIXS, 'img_bigvs', 104, 64, { pos: [0, -100] }),
              ...seatLook(css, 0, () => actions.user(0)),
              ...seatLook(css, 1, () => actions.user(1)),
            ],
          },
          {
            ...light('fx_over_05', 0.6 * scrW, 40),
            id: 'HudLine',
            pos: [scrW / 2, rows.line],
            anis: [fade(10, 0, 0, 0.7)],
          },
          button('BtnHome', 'btn_over_home', -1, actions.home),
          button('BtnReset', 'btn_over_reset', 1, actions.again),
          roundButton('BtnRounds', 'btn_menu', actions.menu, {
            pos: [scrW - 50, 50 + uiTopGap],
            anis: [fade(10, 0, 0)],
          }),
        ],
      },
    ],
  }
}
