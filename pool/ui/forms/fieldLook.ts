import type { ItemDesc, Size } from '#host/hud/types.ts'
import { WHITE } from '../css/style.ts'

export const FIELD_TEXT = { color: WHITE, hint_color: [0.6, 0.54, 0.46, 1], font_size: 32 } as const

/** The dark box with a brass edge behind an edit box. */
export const fieldFrame = (w: Size, h: Size, edge = 2, alpha = 0.4): ItemDesc => ({
  type: 'icon',
  w,
  h,
  obj: {
    type: 'box',
    color: [0.07, 0.05, 0.04, 0.9],
    coner: 24,
    edge_w: edge,
    edge_color: [0.91, 0.76, 0.48, alpha],
  },
})
