/*
 * Feeds seeded random presses, moves, lifts, cancels, wheel turns and trackpad pinches to a page
 * with a list of swap boxes, keys and two drag boxes. The handlers keep the books: `open` counts
 * presses that still lack an end, `drags` marks boxes between start and rest. They also change
 * random items, so touches can be lost in the middle of a callback. Once all fingers are up and
 * the page has run on, both books must balance.
 */
import { expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { DragBox, Item, ItemDesc, ScrollBox, SwapBox } from '../types.ts'

/** Uniform random numbers from 0 to 1, the same in each run. */
const seededRandom = (seed: number) => () => {
  // The product stays below 2^53, so it is exact. The modulus is prime, so the seeds used here
  // never lead to 0: 7919 becomes 133094633, which gives about 0.062.
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

it.each([1, 2, 3, 4])('random input with ten fingers leaves no press or drag open, run %i', seed => {
  const page = openHud()
  const { hud, base } = page
  const random = seededRandom(seed * 7919)
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]
  const open = new Map<Item, number>()
  const drags = new Map<Item, boolean>()
  const wrong: string[] = []
  let clicks = 0
  let ends = 0

  const all: Item[] = []
  const acts = [
    (item: Item) => item.setDisplay(0),
    (item: Item) => item.setDisplay(1),
    (item: Item) => item.setEnable(0),
    (item: Item) => item.setEnable(1),
    (item: Item) => item.setUIEvent(0),
    (item: Item) => item.setUIEvent(1),
    (item: Item) => item.cancelTouch(),
    (item: Item) => item.toFront(),
    (item: Item) => item.fadeOut(5),
    (item: Item) => item.fadeIn(5),
    () => base.setUIEvent(0),
    () => base.setUIEvent(1),
  ]
  const changeTree = () => {
    if (random() < 0.2) pick(acts)(pick(all))
  }
  const hooks: ItemDesc = {
    OnCreate() {
      all.push(this)
    },
    OnClick(msg) {
      const now = open.get(this) ?? 0
      // Message 0 opens a press; 1 (a click) and 2 (a press taken away) both close it.
      open.set(this, msg === 0 ? now + 1 : now - 1)
      if (msg === 1) clicks++
      if (open.get(this)! < 0) wrong.push(`${this.id}: ${msg} without a press`)
      changeTree()
    },
    OnDragStart() {
      if (drags.get(this)) wrong.push(`${this.id} starts twice`)
      drags.set(this, true)
      changeTree()
    },
    OnDraging: changeTree,
    OnDragEnd(rests) {
      if (!drags.get(this)) wrong.push(`${this.id} ends twice`)
      // With 0 the finger is up but the box still coasts, so the drag stays open until a call with
      // 1. Cutting the coast must still bring that call.
      if (rests) drags.set(this, false)
      if (rests) ends++
      else if (random() < 0.5) (this as DragBox).endDrag(1)
    },
  }
  const key = (id: string, x: number, y: number): ItemDesc => ({
    ...hooks,
    type: 'key',
    id,
    pos: [x, y],
    w: 120,
    h: 90,
    down_scale: 0.9,
  })

  const list = base.addHud<ScrollBox>({ ...hooks, type: 'scrollbox', id: 'list', w: 400, h: 600 })
  for (let i = 0; i < 20; i++) {
    const row = { ...hooks, type: 'swapbox', id: `row${i}`, w: 400, h: 100, right_space: 80, right_gap: 40 }
    const body = { ...hooks, id: `body${i}`, w: 400, h: 100, children: [key(`k${i}`, 10, 5)] }
    list.addItem({ ...row, children: [body, key(`side${i}`, 0, 0)] })
  }
  // With gap 0 the box takes the finger at once and has no inertia; with 20 it waits for 20 units
  // and has inertia 20 / 40 = 0.5.
  for (const [i, gap] of [0, 20].entries()) {
    const at = { pos: [420, i * 320], w: 300, h: 300, drag_gap_x: gap, drag_gap_y: gap, inertia: gap / 40 }
    const box = base.addHud<DragBox>({ ...hooks, type: 'dragbox', id: `drag${i}`, ...at })
    box.setDragObj(base.addHud(key(`thing${i}`, 500, 900)))
    box.setAllowPinch(1)
  }
  hud.setMultipleTouch(1)
  const fingers: [number, number][] = []

  for (let tick = 0; tick < 5000; tick++) {
    for (let event = 0; event < 3; event++) {
      const pen = Math.floor(random() * 10)
      // Near where the finger was, or anywhere.
      const near = random() < 0.6 ? fingers[pen] : null
      const x = near ? near[0] + random() * 12 : random() * 750
      const y = near ? near[1] + random() * 12 : random() * 1000
      fingers[pen] = [x, y]
      const what = random()
      if (what < 0.3) hud.press(pen, x, y)
      else if (what < 0.7) hud.move(pen, x, y)
      else if (what < 0.95) hud.lift(pen, x, y)
      else if (what < 0.97) hud.cancel(pen)
      else if (what < 0.98) hud.wheel(x, y, 1, random() < 0.5)
      else hud.pinch(x, y, 0.8 + random() * 0.4, random() < 0.5 ? 1 : 2)
    }
    changeTree()
    // Turns everything back on, so that a `base` switched off by chance does not swallow the input
    // for long.
    if (tick % 100 === 0) {
      base.setUIEvent(1)
      for (const item of all) {
        item.setDisplay(1)
        item.setEnable(1)
        item.setUIEvent(1)
      }
    }
    if (tick % 1000 === 500) (list.itemAt(0) as SwapBox | null)?.closeSwap()
    page.run()
  }
  for (let pen = 0; pen < 10; pen++) hud.lift(pen, 0, 0)
  // State 2 ends a trackpad pinch, which no lift would end.
  hud.pinch(0, 0, 1, 2)
  page.run(200)
  expect(wrong.slice(0, 5)).toEqual([])
  expect(page.errors).toEqual([])
  expect([...open].filter(([, count]) => count !== 0).map(([item]) => item.id)).toEqual([])
  expect([...drags].filter(([, on]) => on).map(([item]) => item.id)).toEqual([])
  // Keeps a run from passing when hardly anything was clicked or dragged.
  expect([clicks > 50, ends > 50]).toEqual([true, true])
})
