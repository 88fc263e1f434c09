/*
 * Checks the opacity that veilOf reports for items that cover the page and for one that does not.
 */
import { expect, test } from 'vitest'
import { openHud } from '../hud/fixture.ts'
import type { ItemDesc } from '../hud/types.ts'
import { veilOf } from './veil.ts'

const shade = [0, 0, 0, 0.5]
const mask = { spl: 'pzgm.spl', image: 'inner3x3', color: shade }

// The inner3x3 sprite multiplies the item's 0.5 by its own edge opacity of 0.78, giving 0.39; a
// plain box keeps 0.5.
test.each<[string, ItemDesc, number]>([
  ['a tint', { w: 'FW', h: 'FH', obj: { type: 'box', color: shade } }, 0.5],
  ['a mask round a button', { w: 1500, h: 2668, obj: { type: 'inner3x3', ...mask, inner_w: 90 } }, 0.39],
  ['a vignette', { w: 'FW', h: 'FH', obj: { type: 'image', ...mask } }, 0.39],
  ['a small box', { w: 300, h: 300, obj: { type: 'box', color: shade } }, 0],
])('beside the page it is as dark as under %s', (_, item, alpha) => {
  const { hud, base, run } = openHud()
  base.addHud(item)
  run(2)
  expect(veilOf(hud.picture(), 750, 1334)[3]).toBeCloseTo(alpha)
})
