import type { Color, Edit, Item, ItemDesc, Size } from '#host/hud/types.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { GOLD, SAND, WHITE } from '#pool/ui/css/style.ts'

export interface Rect {
  pos?: readonly Size[]
  w: Size
  h: Size
}

export const PANEL_W = 186
/** Width of the rows within a side panel. */
export const ROW_W = PANEL_W - 16
export const FIELD_H = 66
export const FAULT: Color = [1, 0.35, 0.3, 1]
const BRASS: Color = [0.91, 0.76, 0.48, 0.35]

const box = (color: Color, edge_color = BRASS, edge_w = 1, coner = 8) =>
  ({ type: 'box', color, coner, edge_w, edge_color }) as const

/** A panel. It takes clicks beside its controls, so that they don't reach the table. */
export const panel = (id: string, rect: Rect, children: readonly ItemDesc[]): ItemDesc => ({
  type: 'key',
  id,
  ...rect,
  state_up: box([0.08, 0.055, 0.04, 0.92], BRASS, 1, 12),
  children,
})

export const caption = (
  id: string,
  rect: Rect,
  text: string,
  size = 18,
  color = SAND,
  align_h = 0,
): ItemDesc => ({
  type: 'icon',
  id,
  ...rect,
  ui_event: 0,
  obj: { type: 'text', text, color, font_size: size, align_h, align_v: 1, fit_scale: 1 },
})

/** A button. Its checked state is set by the owner, not by a click. */
export const button = (
  id: string,
  rect: Rect,
  face: string | readonly ItemDesc[],
  click: () => void,
): ItemDesc => ({
  type: 'key',
  id,
  ...rect,
  kind: 2,
  down_scale: 0.95,
  audio_down: 'audio/button2.wav',
  state_up: box([0.22, 0.16, 0.11, 1]),
  state_down: box([0.32, 0.24, 0.16, 1]),
  state_checked: box([0.1, 0.42, 0.27, 1], GOLD, 2),
  children:
    typeof face === 'string'
      ? [caption('Label', { pos: [3, 0], w: 'FW-6', h: 'FH' }, face, 22, WHITE, 1)]
      : face,
  ...onTap(click),
})
/** A button that does not stay pressed. */
export const pushButton: typeof button = (...args) => ({ ...button(...args), kind: 0 })

/** A title above a text field. `commit` is called on Enter and when the field loses the focus. Tab moves on. */
export const field = (
  rect: Rect,
  title: string,
  commit: () => void,
  tab: (step: number) => void,
): ItemDesc => ({
  ...rect,
  children: [
    caption('Title', { pos: [2, 0], w: 'FW-4', h: 26 }, title),
    { type: 'icon', pos: [0, 26], w: 'FW', h: 36, ui_event: 0, obj: box([0.02, 0.015, 0.01, 0.9]) },
    {
      type: 'edit',
      id: 'Value',
      pos: [7, 26],
      w: 'FW-14',
      h: 36,
      clip: 1,
      color: WHITE,
      font_size: 20,
      align_v: 1,
      OnEditUpdate: commit,
      OnEditEnd: commit,
      OnEditTab: tab,
    },
  ],
})
export const editOf = (item: Item) => item.requireItem<Edit>('Value')

/** The next or previous entry. After the last one comes the first. */
export const neighbour = <T>(all: readonly T[], index: number, step: number) =>
  all[(index + step + all.length) % all.length]
