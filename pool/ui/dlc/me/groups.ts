import type { ItemDesc } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { onTap, slices } from '../../css/layers.ts'
import { IXOUI } from '../../css/style.ts'

/** A row with an arrow. */
export interface ArrowRow {
  id: string
  text: string
  icon: string
  onTap(): void
}
/** A group of rows. Its height is a number, so that the next group can be placed below it. */
type GroupDesc = ItemDesc & { h: number }
/** Margin at each side of the page. */
export const SIDE = 10
/** Distance from one row to the next. */
const ROW_STEP = 170

/** A box of dark glass around rows, with a hairline at each of these heights. */
export const glassGroup = (
  id: string,
  y: number,
  h: number,
  lines: readonly number[],
  children: ItemDesc[],
): GroupDesc => ({
  type: 'icon',
  id,
  pos: [SIDE, y],
  w: `FW-${2 * SIDE}`,
  h,
  obj: slices(IXOUI, 'box_mine', [40, 40, 40, 40]),
  children: [
    ...lines.map(
      (line): ItemDesc => ({
        type: 'icon',
        pos: [20, line],
        w: 'FW-40',
        h: 2,
        obj: { type: 'box', color: [0.91, 0.76, 0.48, 0.2] },
      }),
    ),
    ...children,
  ],
})
/** A group as one row of a scroll box, with a gap below it. */
export const groupRow = (group: GroupDesc): ItemDesc => ({ w: 'FW', h: group.h + 10, children: [group] })

/** A row with a switch. */
interface OptionRow {
  id: string
  text: string
  icon: string
}
/** A group of switches. */
export const switchGroup = (css: CssLib, id: string, y: number, rows: readonly OptionRow[]): GroupDesc =>
  glassGroup(
    id,
    y,
    rows.length * css.rowH,
    rows.slice(1).map((_, i) => (i + 1) * css.rowH),
    rows.map((row, i) => css.rowImgSwitch([0, i * css.rowH], row.id, row.text, row.icon)),
  )

/** A group of rows with arrows. */
export function rowGroup(css: CssLib, id: string, y: number, rows: readonly ArrowRow[]): GroupDesc {
  const tops = rows.map((_, i) => i * ROW_STEP)
  return glassGroup(
    id,
    y,
    rows.length * ROW_STEP,
    tops.slice(1),
    rows.map(({ id: rowId, text, icon, onTap: func }, i) => ({
      css: css.iconRowBtn([0, i * ROW_STEP + 5], rowId, text, 1, icon),
      ...onTap(func),
    })),
  )
}
