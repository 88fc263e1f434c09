import { expect, test } from 'vitest'
import { openHud } from '../hud/fixture.ts'
import type { ItemDesc } from '../hud/types.ts'
import { edgeShade } from './edgeShade.ts'

const color = [0, 0, 0, 0.5]
const sprite = (image: string) => ({ type: 'image', spl: 'images/uixs.spl', image, color }) as const

test.each<[string, ItemDesc, left: number, right: number]>([
  ['a bar', { w: 'FW', h: 200, obj: { type: 'box', color } }, 0.5, 0.5],
  ['a row that fades to the right', { w: 'FW', h: 200, obj: sprite('img_sidemask_l') }, 0.5, 0],
  ['a picture', { w: 'FW', h: 200, obj: sprite('icon_8ball') }, 0, 0],
  ['a box within the page', { pos: [20, 0], w: 710, h: 200, obj: { type: 'box', color } }, 0, 0],
  [
    'a bar below the list that cuts it',
    { w: 'FW', h: 50, clip: 1, children: [{ pos: [0, 60], w: 'FW', h: 200, obj: { type: 'box', color } }] },
    0,
    0,
  ],
])('the shade of %s goes on beside the page', (_, item, left, right) => {
  const { hud, base, run } = openHud()
  base.addHud({ type: 'icon', ...item })
  run(2)
  const opacityAt = (side: 'left' | 'right', y: number) => {
    const column = new Float32Array(4 * 1334)
    edgeShade(hud.picture(), side, 750, column)
    return column[4 * y + 3]
  }
  expect([opacityAt('left', 100), opacityAt('right', 100)]).toEqual([left, right])
  expect([opacityAt('left', 300), opacityAt('right', 300)]).toEqual([0, 0])
})
