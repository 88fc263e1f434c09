import type { ItemDesc } from '#host/hud/types.ts'
import { PZGM } from './style.ts'

/** Colours over the table: for a win, for a loss against the game, and for results without a winner or against people. */
export const TINTS = {
  gold: [0.46, 0.22, 0.04, 0.74],
  red: [0.42, 0.13, 0.06, 0.72],
  blue: [0.02, 0.12, 0.36, 0.7],
} as const

/** Darkens the edges of a result, so that the middle seems to glow. */
export const VIGNETTE: ItemDesc = {
  type: 'icon',
  w: 'FW',
  h: 'FH',
  ui_event: 0,
  obj: {
    type: 'smart',
    layers: [
      { type: 'box', color: [0.04, 0.02, 0, 0.42] },
      { type: 'image', spl: PZGM, image: 'inner3x3', color: [1, 1, 1, 0.6] },
    ],
  },
}

/** Hides the table behind a result with a cup. The item "Tint" takes one of the `TINTS`. */
export const CUP_VEIL: ItemDesc = {
  id: 'Veil',
  w: 'FW',
  h: 'FH',
  ui_event: 0,
  children: [{ type: 'icon', id: 'Tint', w: 'FW', h: 'FH', ui_event: 0, obj: { type: 'box' } }, VIGNETTE],
}
