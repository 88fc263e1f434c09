/*
 * Removes the first entry of a `LazyList` and checks row positions and taps as the slide starts,
 * runs and ends.
 */
import { expect, test } from 'vitest'
import type { ScrollBox } from '#host/hud/types.ts'
import { startTestApp } from '../app/fixture.ts'
import { LazyList } from './lazyList.ts'

test('a row that is taken out slides off, deaf to taps, while the rows below close its gap', async () => {
  const { h, appEnv } = await startTestApp()
  h.tick(20)
  const box = appEnv.baseLayer.addHud<ScrollBox>({ type: 'listbox', w: 750, h: 600 })
  const tapped: string[] = []
  const list = new LazyList<string>(box, {
    height: 300,
    row: id => ({ type: 'key', id, w: 750, h: 300, OnClick: msg => msg === 1 && tapped.push(id) }),
  })
  // The slot around a row is what moves, hence the father.
  const placeOf = (id: string) => box.findItemById(id)?.getFather()?.getPos().slice(0, 2)
  list.setEntries(['a', 'b', 'c', 'd', 'e'])
  h.tap(100, 100)
  list.setEntries(['b', 'c', 'd', 'e'])
  // Row d is new here: 600 of view plus 200 of overscan reached only c. Its place is 600, but it
  // starts lower by the gap of 300.
  expect(['a', 'b', 'd'].map(placeOf)).toEqual([
    [0, 0],
    [0, 300],
    [0, 900],
  ])
  h.tap(5, 5)
  expect(placeOf('a')?.[0]).toBeLessThan(0)
  // Outlasts the 10 ticks of the slide, whose end removes a's slot.
  h.tick(12)
  expect([tapped, placeOf('a'), placeOf('d')]).toEqual([['a'], undefined, [0, 600]])
})
