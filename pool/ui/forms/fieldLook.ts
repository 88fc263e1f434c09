import type { ItemDesc, Size } from '#host/hud/types.ts'
import { WHITE } from '../css/style.ts'
import type { Place } from '../css/texts.ts'
import { ASIDE, textLine } from '../lists/rowParts.ts'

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

/** Text that says how much of a field's limit is used. `pos` is the middle of its right end. */
export const lengthText = (id: string, pos: Place, text: string, limit: number): ItemDesc => ({
  ...textLine(id, pos, LENGTH_W, usedLength(text, limit), ASIDE),
  anchor_h: 2,
})
export const LENGTH_W = 110
/** The used and the allowed length. Both count UTF-16 units. */
export const usedLength = (text: string, limit: number) => `${text.length}/${limit}`
