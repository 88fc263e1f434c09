/*
 * Builds the description of a full-page box with a ruler, a group of round buttons and a cue that
 * lies on a horizontal bar. It only returns data: the caller's handlers are attached to the
 * buttons and to the drag box over the bar, and the ids are there for code that later finds, shows
 * or moves the parts. The whole box starts hidden.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { GMXS, UIXS } from '#pool/ui/css/style.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { countBadge, fade, flowLook, roundButton, rulerLook, spinButton } from './buttons.ts'

/** Position of the cue on its bar at rest. */
export const CUE_REST = [2, 60]
/**
 * Size of the box around the bar. The width also centres it: on a page 720 wide, it starts at (720
 * - 580) / 2 = 70.
 */
const BAR = { w: 580, h: 118 }

interface BarHandlers {
  master(): void
  jump(): void
  back(): void
  spin(): void
  dragStart(): void
  drag(): void
  dragEnd(): void
}

/** The controls of the variant in which the player pulls a cue on a bar at the bottom of the page. */
export function barLook(css: GameCss, on: BarHandlers): ItemDesc {
  const { uiBottomGap: gap, scrW, scrH } = css
  // Base line for the column of buttons, so that the bottom gap lifts them together with the bar.
  // With `scrH` 1280 and a gap of 40 it is 880, which puts the jump button at 960 and the master
  // button at 1055.
  const top = scrH - 360 - gap
  // One array serves both the master and the jump button, so a change made to it in place would
  // reach both.
  const pop = [fade(20, 0, 0, 0.75)]
  // The master and back buttons have the same position and both start hidden, so only one of them
  // should be shown at a time. The cue sits in a clipping box, which cuts off what slides out of
  // it; `CUE_REST` counts from that box's corner, not from the bar's.
  return {
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      rulerLook([(scrW - 588) / 2, `FH-${230 + gap}`], 588),
      {
        id: 'BtnBox',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 0)],
        children: [
          roundButton('BtnMaster', 'btn_aim', on.master, {
            pos: [55, top + 175],
            display: 0,
            anis: pop,
            children: [countBadge(css)],
          }),
          roundButton('BtnJump', 'btn_jump', on.jump, { pos: [55, top + 80], display: 0, anis: pop }),
          roundButton('BtnBack', 'btn_back', on.back, {
            pos: [55, top + 175],
            display: 0,
            anis: [fade(20, 80, 0)],
          }),
        ],
      },
      {
        id: 'BoxCue',
        pos: [(scrW - BAR.w) / 2, `FH-${130 + gap}`],
        ...BAR,
        anis: [fade(10, 0, 250)],
        children: [
          {
            type: 'icon',
            pos: [120, 10],
            w: 464,
            h: 88,
            obj: { type: 'image', spl: GMXS, image: 'img_pow_bar' },
          },
          {
            type: 'dragbox',
            id: 'DragBox',
            pos: [100, -10],
            w: 480,
            h: 130,
            audio_x_gap: 30,
            OnDragStart: on.dragStart,
            OnDraging: on.drag,
            OnDragEnd: on.dragEnd,
          },
          {
            type: 'icon',
            pos: [160, 54],
            w: 400,
            h: 50,
            ui_event: 0,
            obj: flowLook(
              [
                [-37, 0, 0, 0],
                [13, 0, 0, 255],
                [117, 0, 0, 255],
                [380, 0, 0, 0],
              ],
              60,
            ),
          },
          {
            pos: [130, -5],
            w: 445,
            h: 120,
            clip: 1,
            ui_event: 0,
            children: [
              {
                type: 'icon',
                id: 'DragBar',
                pos: CUE_REST,
                w: 454,
                h: 32,
                anchor_v: 1,
                obj: { type: 'image', spl: GMXS, image: 'img_cue' },
              },
            ],
          },
          {
            type: 'icon',
            id: 'HudGuidePower',
            pos: [533, 58],
            w: 50,
            h: 50,
            anchor_h: 1,
            anchor_v: 1,
            display: 0,
            ui_event: 0,
            obj: { type: 'image', spl: UIXS, image: 'img160_newmark' },
            anis: [{ type: 'std', id: 'AdAni' }],
          },
          spinButton([60, 57], 96, on.spin),
        ],
      },
    ],
  }
}
