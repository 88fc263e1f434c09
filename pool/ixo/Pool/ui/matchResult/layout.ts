import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { GMXS, UIXS } from '#pool/ui/css/style.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { RESULT_BOX, SCORE, text, VIGNETTE } from '../result/layout.ts'
import { light } from '../result/star.ts'

interface ResultActions {
  home(): void
  again(): void
  menu(): void
  user(seat: 0 | 1): void
}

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
  const [n, side] = [seat + 1, seat ? 1 : -1]
  return [
    {
      type: 'key',
      id: `BtnUser${n}`,
      pos: [150 * side, -100],
      w: 160,
      h: 160,
      ...MID,
      display: 0,
      audio_up: 'audio/button4.wav',
      anis: [fade(10, 0, 0, 0.7)],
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
      pos: [180 * side, 10],
      w: 200,
      ui_event: 0,
      obj: { type: 'text', text: '- - - - -', align_h: seat ? 0 : 2 },
    }),
  ]
}

/** The page with the result of an online match. */
export function matchResultLook(css: GameCss, actions: ResultActions): ItemDesc {
  const { scrW, scrH, uiTopGap, uiBottomGap } = css
  const badges = Math.min(250, Math.max(scrH - uiTopGap - uiBottomGap - 700, 160))
  const buttonsAt = Math.min(scrH - uiBottomGap - 110, scrH / 2 + badges + 150)
  const button = (id: string, name: string, side: 1 | -1, tapped: () => void) =>
    roundButton(id, name, tapped, {
      pos: [scrW / 2 + 180 * side, buttonsAt],
      w: 100,
      h: 100,
      audio_down: '',
      audio_up: 'audio/button2.wav',
      anis: [fade(10, 20 * side, 0)],
    })
  const cover = { type: 'icon', w: 'FW', h: 'FH', ui_event: 0 } as const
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
          { type: 'scrollbox', id: 'HudBages', pos: [0, scrH / 2], w: scrW, h: badges },
          {
            id: 'HudStarBox',
            w: 'FW',
            h: 300,
            ...MID,
            children: [
              text('HudWins', 82, {
                pos: [0, 120],
                w: 'FW-60',
                ui_event: 0,
                obj: SCORE,
              }),
              image('HudVS', UIXS, 'img_bigvs', 104, 64, { pos: [0, 10] }),
              ...seatLook(css, 0, () => actions.user(0)),
              ...seatLook(css, 1, () => actions.user(1)),
            ],
          },
          {
            ...light('fx_over_05', 0.6 * scrW, 40),
            id: 'HudLine',
            pos: [scrW / 2, scrH / 2 + badges],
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
