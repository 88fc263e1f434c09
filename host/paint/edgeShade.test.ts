/*
 * Puts one item at a time into a freshly opened interface and checks which colours `edgeShade`
 * carries on to the left and right of the page. `shades` takes the picture and returns the rounded
 * colour of one row, or of `page`. `ENDS` supplies the side colours of the sprites. The first
 * table covers single rows, the second what fills the whole height.
 */
import { expect, test } from 'vitest'
import { openHud } from '../hud/fixture.ts'
import type { ItemDesc, Source } from '../hud/types.ts'
import { edgeShade } from './edgeShade.ts'
import type { Side } from './spriteEnds.ts'

const PAGE_H = 1334
const color = [0, 0, 0, 0.5]
const bar = { w: 'FW', h: 200 } as const
const sprite = (image: string, tint = color) =>
  ({ type: 'image', spl: 'images/uixs.spl', image, color: tint }) as const

/** Colours of sprites at their left and right side. */
const ENDS: Record<string, Record<Side, number[]>> = {
  shadeToRight: { left: [1, 1, 1, 1], right: [1, 1, 1, 0] },
  icon: { left: [0, 0, 0, 0], right: [0, 0, 0, 0] },
  vignette: { left: [0.04, 0.02, 0.02, 0.8], right: [0.04, 0.02, 0.02, 0.8] },
  goldRim: { left: [0.9, 0.7, 0.4, 0.3], right: [0.9, 0.7, 0.4, 0.3] },
}

/** Colours beside an interface with this item: of one row, or without `row` of what covers the whole page. */
function shades(item: ItemDesc, row?: number) {
  const { hud, base, run } = openHud()
  base.addHud({ type: 'icon', ...item })
  run(2)
  return (['left', 'right'] as const).map(side => {
    // `edgeShade` derives the page's height from this length, four numbers a row: 5336 numbers
    // make 1334 rows.
    const rows = new Float32Array(4 * PAGE_H)
    const page = new Float32Array(4)
    const endOf = (source: Source, end: Side) => ENDS[source.sprite ?? '']?.[end] ?? null
    edgeShade(hud.picture(), side, 750, { rows, page }, endOf)
    const colour = row === undefined ? page : rows.subarray(4 * row, 4 * row + 4)
    // 32-bit floats hold 0.4 only roughly, and `toEqual` compares exactly.
    return [...colour].map(n => Math.round(100 * n) / 100)
  })
}

// The numbers are opacities at row 100. The gold rim's 0.3 stays under the limit `RIM` of 0.4, and
// the box from 20 to 730 reaches neither side of the 750 wide page.
test.each<[string, ItemDesc, left: number, right: number]>([
  ['a bar', { ...bar, obj: { type: 'box', color } }, 0.5, 0.5],
  ['a row that fades to the right', { ...bar, obj: sprite('shadeToRight') }, 0.5, 0],
  ['a picture with a clear margin', { ...bar, obj: sprite('icon') }, 0, 0],
  ['a panel with a thin rim', { ...bar, obj: sprite('goldRim') }, 0, 0],
  ['a box within the page', { pos: [20, 0], w: 710, h: 200, obj: { type: 'box', color } }, 0, 0],
  [
    'a bar below the list that cuts it',
    { w: 'FW', h: 50, clip: 1, children: [{ pos: [0, 60], w: 'FW', h: 200, obj: { type: 'box', color } }] },
    0,
    0,
  ],
])('the shade of %s goes on beside the page', (_, item, left, right) => {
  expect(shades(item, 100).map(shade => shade[3])).toEqual([left, right])
  expect(shades(item, 300).map(shade => shade[3])).toEqual([0, 0])
  expect(shades(item).map(shade => shade[3])).toEqual([0, 0])
})

test.each<[string, ItemDesc, number[]]>([
  ['a tint', { w: 'FW', h: 'FH', obj: { type: 'box', color } }, [0, 0, 0, 0.5]],
  [
    'a mask round a button',
    { w: 1500, h: 2668, obj: { ...sprite('vignette'), type: 'inner3x3', inner_w: 90 } },
    [0, 0, 0, 0.4],
  ],
  // The sprite's own colour counts, not the white tint.
  ['a vignette', { w: 'FW', h: 'FH', obj: sprite('vignette', [1, 1, 1, 0.5]) }, [0.02, 0.01, 0.01, 0.4]],
])('%s covers all that lies beside the page', (_, item, shade) => {
  // For the vignette, 0.8 times the tint's 0.5 gives 0.4, and red 0.04 times 0.4 is 0.016, rounded
  // to 0.02.
  for (const row of [0, 700, PAGE_H - 1, undefined]) expect(shades(item, row)).toEqual([shade, shade])
})
