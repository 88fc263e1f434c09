/*
 * Describes the HUD that the stage screens share, as nested item descriptions without any state of
 * their own. A screen passes in its callbacks, the image of its menu button and its own items for
 * the top bar, which are placed between the stage title and the buttons. Screens later find the
 * items by their id to fill in texts and show or hide them, so an id must be changed in both
 * places.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { ROUND_FONT, WHITE } from '#pool/ui/css/style.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { cameraLayout, infoLayout, MENU_SNAPSHOT, masterLayout } from '../match/layout.ts'
import { speedButton } from '../match/topLayout.ts'
import { talkLayout } from './talkStrip.ts'

/**
 * The functions are handed to the buttons detached from this object, so they must not rely on
 * `this` unless they are bound or arrow functions.
 */
interface StoryActions {
  menu(): void
  restart(): void
  speedUp(): void
}

/** A centred line in the top bar. `y` is its middle. */
export const topLine = (id: string, y: number, size: number, text: object = {}): ItemDesc => ({
  type: 'icon',
  id,
  pos: ['FW/2', y],
  w: 'FW-220',
  h: size,
  ...MID,
  ui_event: 0,
  obj: {
    type: 'text',
    font: ROUND_FONT,
    font_size: size,
    color: WHITE,
    align_h: 1,
    align_v: 1,
    fit_scale: 1,
    ...text,
  },
})

/** The HUD of all story screens. `top` is what a screen adds to the top bar. */
export function storyLayout(
  css: GameCss,
  actions: StoryActions,
  menuImage: string,
  top: readonly ItemDesc[],
  atBottom: boolean,
): ItemDesc {
  // The gaps move the bar inwards from the edge: with a bottom gap of 20 it sits at FH-136, with a
  // top gap of 20 at 60. It starts hidden and is faded in by `showStage`, which reads animation 0,
  // so the fade must stay ahead of AdShow.
  const { uiTopGap, uiBottomGap } = css
  return {
    id: 'UIBox',
    ui_event: 1,
    children: [
      MENU_SNAPSHOT,
      {
        id: 'TopBox',
        pos: [0, atBottom ? `FH-${116 + uiBottomGap}` : 40 + uiTopGap],
        w: 'FW',
        h: 200,
        display: 0,
        anis: [
          atBottom ? fade(20, 0, 50) : fade(20, 0, -200, 1, 1),
          { type: 'std', id: 'AdShow', pos_mode: 1, ani_spring: 0.4 },
        ],
        children: [
          topLine('PveStageNum', -4, 26, { style: 'b' }),
          ...top,
          roundButton('BtnMenu', menuImage, actions.menu, { pos: ['FW-50', 50], down_scale: 0.95 }),
          roundButton('BtnReset', 'btn_reset', actions.restart, { pos: [50, 50], down_scale: 0.95 }),
          speedButton(css, actions.speedUp),
        ],
      },
      cameraLayout('CamBox', 'CamImg', ['FW/2', 10 + uiTopGap], 'FW/2', 'FW/3'),
      infoLayout(css),
      talkLayout(css),
      playTipLayout(css),
      masterLayout(),
    ],
  }
}

/**
 * Hidden until `showStage` has a tip to show. That method also pauses animation 0, so the fade
 * must stay first.
 */
const playTipLayout = ({ txtSize, uiTopGap }: GameCss): ItemDesc => ({
  type: 'icon',
  id: 'HudPlayTip',
  // Below the character's comments, which can be visible at the same time.
  pos: ['FW/2', 405 + uiTopGap],
  w: 'FW-100',
  h: 100,
  ...MID,
  display: 0,
  ui_event: 0,
  obj: {
    type: 'text',
    font: ROUND_FONT,
    font_size: txtSize.large,
    style: 'b',
    color: [1, 1, 1, 0.92],
    wrap: 1,
    align_h: 1,
    align_v: 1,
    shader: 'shader://FontShdow2',
  },
  anis: [fade(20, 0, -30)],
})
