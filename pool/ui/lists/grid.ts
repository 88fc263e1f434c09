import type { Item, ItemDesc } from '#host/hud/types.ts'

/** Distance above or below its place from which a cell fades in. */
const DROP = 180
const FADE_TICKS = 20

/** Rows of a scroll box for cells that are centred on their `pos`. The columns fade in from below and above in turn. */
export const gridRows = (cells: readonly ItemDesc[], columns: number, w: number, h: number): ItemDesc[] =>
  Array.from({ length: Math.ceil(cells.length / columns) }, (_, row) => ({
    w: 'FW',
    h,
    children: cells.slice(row * columns, (row + 1) * columns).map(
      (cell, column): ItemDesc => ({
        css: cell,
        pos: [w * (column + 0.5), h / 2],
        display: 0,
        anis: [
          {
            type: 'std',
            play_mode: 1,
            pos_mode: 1,
            fade_pos: [0, column % 2 ? -DROP : DROP, 0],
            fade_alpha: 0,
          },
        ],
        OnCreate(this: Item) {
          this.fadeIn(FADE_TICKS)
        },
      }),
    ),
  }))
