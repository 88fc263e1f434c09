/*
 * Builds the description of a full-page box with round buttons, a spin button, a ruler, and a
 * vertical track with a power ring for the pull. Handlers are attached to the buttons only: the
 * frame with the track has its touch events off, so the pull itself has to be followed elsewhere.
 * The box starts hidden, as do the jump, master and back buttons inside it.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { countBadge, fade, flowLook, powerRing, roundButton, rulerLook, spinButton } from './buttons.ts'

interface PullHandlers {
  master(): void
  jump(): void
  back(): void
  top(): void
  spin(): void
}

/** The controls of the variant in which the player pulls the cue back from the cue ball. */
export function pullLook(css: GameCss, on: PullHandlers): ItemDesc {
  const { uiBottomGap: gap, scrH, scrW } = css
  // Height of the bottom row of buttons. With `scrH` 1280 and a gap of 40 it is 1160; the master
  // button then lies at 1040 and the back button at 1090.
  const row = scrH - 80 - gap
  // Position of a button, on the bottom row unless another height is given.
  const at = (x: number, y = row) => ({ pos: [x, y] })
  // The track begins at 100, the lower edge of its parent box, so it moves along when that box is
  // placed elsewhere. In the ring's entry `rot` must stay after the spread, or a `rot` from
  // `powerRing` would win.
  return {
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      {
        id: 'BtnBox',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 50)],
        children: [
          roundButton('BtnJump', 'btn_jump', on.jump, { ...at(70), display: 0, anis: [fade(20, -20, 0)] }),
          roundButton('BtnTopView', 'btn_camera', on.top, { ...at(176), anis: [fade(20, -20, 0)] }),
          roundButton('BtnMasterView', 'btn_aim', on.master, {
            ...at(70, row - 120),
            display: 0,
            anis: [fade(20, -20, 0)],
            children: [countBadge(css)],
          }),
          roundButton('BtnBack', 'btn_back', on.back, {
            ...at(scrW - 70, row - 70),
            mirror_x: 1,
            display: 0,
            anis: [fade(20, 20, 0)],
          }),
        ],
      },
      {
        id: 'FrmDragV',
        w: 'FW',
        h: 'FH',
        ui_event: 0,
        anis: [fade(10, 0, 0)],
        children: [
          {
            id: 'BoxCueV',
            pos: ['FW/2', 453],
            w: 100,
            h: 100,
            anchor_h: 1,
            anchor_v: 1,
            anis: [{ type: 'link', id: 'AdLink' }],
            children: [
              {
                type: 'icon',
                id: 'HudDragTrk',
                pos: [0, 100],
                w: 100,
                h: 400,
                obj: flowLook(
                  [
                    [0, -37, 0, 0],
                    [0, 13, 0, 255],
                    [0, 70, 0, 255],
                    [0, 240, 0, 0],
                  ],
                  80,
                ),
                anis: [fade(10, 0, 0), { type: 'flash', color: [1, 1, 1, 0.1], speed: 1.5, play: 1 }],
              },
              // Turned upside down, so that the ring's gap is at the cue ball.
              { ...powerRing('BoxPowV', 'BarPowV', 201, [0, 80]), rot: Math.PI },
            ],
          },
        ],
      },
      {
        id: 'BoxCue',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 50)],
        children: [spinButton([scrW - 110, row], 128, on.spin)],
      },
      rulerLook(['FW/4', `FH-${130 + gap}`], 'FW/2'),
    ],
  }
}
