/*
 * Drives a headless page with taps, drags and direct key events, and compares the recorded order
 * of calls with the expected lists. The scene's touch methods are replaced by recorders, so the
 * lists show which touches the HUD left over.
 */
import { expect, test } from 'vitest'
import { Events } from './events.ts'
import { createHeadless } from './headless.ts'
import type { Scenes } from './scene/types.ts'
import type { Page } from './types.ts'

/** A page whose 3D game records its touches. */
async function table() {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({ default: (_: Page) => {} }) } })
  const told: string[] = []
  // `push` returns the new length, so each recorder answers true; for a press this keeps `Input`
  // from offering it to the walk controls.
  const note = (name: string) => (x: number) => told.push(`${name} ${x}`) > 0
  const touches = { press: note('press'), move: note('move'), lift: note('lift'), cancel: note('cancel') }
  Object.assign(h.scenes satisfies Scenes, touches)
  h.page.form.setDisplay(1)
  return { h, told, base: h.page.form.getLayer('base') }
}

test('the table gets what no item takes', async () => {
  const { h, told, base } = await table()
  const clicks: number[] = []
  base.addHud({ type: 'key', w: 100, h: 100, OnClick: msg => clicks.push(msg) })
  h.tap(50, 50)
  h.drag([200, 50], [50, 50])
  // The expected list holds only the drag's touches, so the tap after this call reaches neither
  // the key nor the table.
  base.setUIEvent(0)
  h.tap(200, 50)
  expect([clicks, told]).toEqual([
    [0, 1],
    ['press 200', 'move 50', 'lift 50'],
  ])
})

test('a drag box takes a finger from the table only once the drag begins', async () => {
  const { h, told, base } = await table()
  const drags: string[] = []
  const box = {
    type: 'dragbox',
    w: 300,
    h: 900,
    drag_gap_x: 20,
    drag_gap_y: 20,
    OnDragStart: () => drags.push('start'),
  }
  base.addHud(box)
  h.tap(10, 50)
  // The step to 20 is 10 units, below the gap of 20, so the table still gets it. At 60 the
  // distance is 50: the box takes the finger, the table gets `cancel`, and the rest stays away
  // from it.
  h.drag([10, 50], [20, 50], [60, 50], [90, 50])
  expect(told).toEqual(['press 10', 'lift 10', 'press 10', 'move 20', 'cancel 60'])
  expect(drags).toEqual(['start'])
})

test('keys go to every handler; one that answers 1 takes them', async () => {
  const { h } = await table()
  const events = new Events(h.running.calls)
  const told: unknown[] = []
  // `void` drops the length that `push` returns, so this handler never answers 1.
  const first = (...args: unknown[]) => void told.push(args)
  const second = () => 1
  events.add('key', first, told)
  expect(events.emit('key', 0, 27, 1, 0)).toBe(false)
  events.add('key', second, told)
  expect(events.emit('key', 0, 65, 1, 0)).toBe(true)
  events.remove('key', first, told)
  events.emit('key', 1, 65, 1, 0)
  expect(told).toEqual([
    [0, 27, 1, 0],
    [0, 65, 1, 0],
  ])
})
