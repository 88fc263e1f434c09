import type { ItemDesc } from '#host/hud/types.ts'
import { MID, onTap, picture, showSquare, smart } from '../../css/layers.ts'
import { IXOUI, UI } from '../../css/style.ts'
import type { Place } from '../../css/texts.ts'

/** A square button, centred on `pos`, with a faint "icon_80_" sprite. */
export const tile = (id: string, pos: Place, size: number, icon: string, tap: () => void): ItemDesc => ({
  type: 'key',
  id,
  pos,
  w: size,
  h: size,
  ...MID,
  down_scale: 0.95,
  state_up: smart(
    {
      type: 'box',
      color: [0.07, 0.05, 0.04, 0.6],
      coner: 8,
      edge_w: 2,
      edge_color: [0.91, 0.76, 0.48, 0.25],
    },
    picture(IXOUI, `icon_80_${icon}`, Math.min(72, size * 0.6), { color: [1, 1, 1, 0.55] }),
  ),
  ...onTap(tap),
})

/** A picture that fills a tile. The tile is its placeholder while it loads, and when it fails. */
export function thumbnail(id: string, pos: Place, size: number, address: string, tap: () => void): ItemDesc {
  const mask = { msk_spl: UI, msk_image: 'ui_photo_mask', msk3x3: [8, 8, 8, 8] }
  const obj = { type: 'mskimg', tex_url: address, ...mask, OnLoad: showSquare } as const
  return {
    ...tile(id, pos, size, 'photo', tap),
    children: [{ type: 'icon', w: size, h: size, ...MID, auto_size: 0, obj }],
  }
}
