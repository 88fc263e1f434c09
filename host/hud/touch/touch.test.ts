/*
 * Drives the HUD with simulated fingers and checks which item gets a press, what becomes of it,
 * and how lists and drag boxes take the finger over. Most tests open a page, add items, play
 * presses, moves and lifts, then compare the events logged in between. Items wrapped in `tracked`
 * log their id with the message of their click callback: 0 for the press, 1 for a click, 2 for a
 * press that ended without one. `take` hands out the log and empties it, so an expected string
 * covers the time since the last `take`. Some results only come with a tick, so `run` has to stand
 * between the input and the check.
 */
import { describe, expect, it } from 'vitest'
import { openTouches } from '../fixture.ts'
import type { DragBox, Item, ItemDesc, Key, ScrollBox } from '../types.ts'

/**
 * With this drawable and `ui_event` 1 a box swallows presses; without either of the two it lets
 * them through.
 */
const PICTURE = { type: 'box', color: [1, 1, 1, 1] } as const
/**
 * As large as the parent, so on the base layer such an item covers the whole page.
 */
const FULL = { w: 'FW', h: 'FH' }

/**
 * Takes an item out of the tree without freeing it. The hold must come first: removing an item
 * that nobody holds frees it, and a freed item gets no more callbacks, so the closing message 2
 * could not be seen.
 */
function takeOff(item: Item) {
  item.hold()
  item.getFather()!.removeChild(item)
}

describe('who gets a press', () => {
  const key = (id: string, more: ItemDesc = {}): ItemDesc => ({ type: 'key', id, w: 100, h: 100, ...more })

  // Each row gives a name, the items to add, the events expected from a tap at (50, 50), and
  // whether the HUD takes the tap. A later item lies in front of an earlier one, hence `b0 b1` in
  // the first row. Events and taking are separate results: a backdrop logs nothing yet returns
  // true, while an empty page returns false. A press on an inner picture or disabled key goes to a
  // row of 200 x 90 around it, but not to a parent that fills the layer.
  it.each<[string, (tracked: (d: ItemDesc) => ItemDesc) => ItemDesc[], string, boolean]>([
    ['the front one', t => [t(key('a')), t(key('b'))], 'b0 b1', true],
    ['not a hidden one', t => [t(key('a')), t(key('b', { display: 0 }))], 'a0 a1', true],
    ['not one that is switched off', t => [t(key('a')), t(key('b', { ui_event: 0 }))], 'a0 a1', true],
    ['nothing below a switched off one', t => [{ ui_event: 0, children: [t(key('a'))] }], '', false],
    ['a child outside its parent', t => [{ w: 1, h: 1, children: [t(key('a'))] }], 'a0 a1', true],
    ['not when the parent clips it', t => [{ w: 1, h: 1, clip: 1, children: [t(key('a'))] }], '', false],
    ['a box without a flag lets through', t => [t(key('a')), { ...FULL, obj: PICTURE }], 'a0 a1', true],
    ['a box without a picture too', t => [t(key('a')), { ...FULL, ui_event: 1 }], 'a0 a1', true],
    ['a backdrop swallows', t => [t(key('a')), { ...FULL, ui_event: 1, obj: PICTURE }], '', true],
    ['an item with OnClick', t => [t({ id: 'a', w: 80, h: 80 })], 'a0 a1', true],
    [
      'the row around a photo',
      t => [t({ id: 'row', w: 200, h: 90, children: [{ w: 80, h: 80, obj: PICTURE, ui_event: 1 }] })],
      'row0 row1',
      true,
    ],
    [
      'the row around a disabled key',
      t => [t({ id: 'row', w: 200, h: 90, children: [t(key('a', { enable: 0, state_up: PICTURE }))] })],
      'row0 row1',
      true,
    ],
    [
      'never the layer around a panel',
      t => [t({ id: 'layer', ...FULL, children: [{ w: 80, h: 80, obj: PICTURE, ui_event: 1 }] })],
      '',
      true,
    ],
    ['the layer beside its panel', t => [t({ id: 'layer', ...FULL })], 'layer0 layer1', true],
    ['a disabled key alone swallows', t => [t(key('a', { enable: 0, state_up: PICTURE }))], '', true],
    ['an empty list lets through', t => [t(key('a')), { type: 'scrollbox', ...FULL }], 'a0 a1', true],
    ['nothing: the table', () => [], '', false],
  ])('%s', (_name, items, expected, taken) => {
    const page = openTouches()
    for (const item of items(page.tracked)) page.base.addHud(item)
    // Array elements are evaluated from left to right, so the tap has happened before `take` reads
    // the log.
    expect([page.tap(50, 50), page.take()]).toEqual([taken, expected])
    expect(page.errors).toEqual([])
  })

  // The page is 750 units wide, so x = -200 and x = 950 lie on either side of it. A full layer
  // item makes both taps count as taken, though its own callback hears nothing of them.
  it('beside the page only the 3D scene is reached, unless something covers it at the edge', () => {
    const page = openTouches()
    expect([page.tap(-200, 50), page.tap(950, 50)]).toEqual([false, false])
    page.base.addHud(page.tracked({ id: 'layer', ...FULL }))
    expect([page.tap(-200, 50), page.tap(950, 50), page.take()]).toEqual([true, true, ''])
  })

  it('the 3D scene gets no touches while the layer above it takes no touches', () => {
    const page = openTouches()
    expect(page.tap(5, 5)).toBe(false)
    // With the base layer switched off the tap counts as taken although no item is hit, so it does
    // not go through to the scene. Items in another layer, such as the dialog, still get their
    // presses.
    page.base.setUIEvent(0)
    expect(page.tap(5, 5)).toBe(true)
    const dialog = page.form.getLayer('hoverdlg')
    dialog.addHud(page.tracked(key('dialog')))
    page.tap(5, 5)
    expect(page.take()).toBe('dialog0 dialog1')
    dialog.addHud({ type: 'dragbox', ...FULL, drag_gap_x: 20, drag_gap_y: 20 })
    expect(page.tap(500, 500)).toBe(true)
  })
  // Both keys lie at the same place and `out` is in front, so without the filter `in` would get
  // nothing. Listing the frame is enough to admit the key inside it.
  it('only the listed ones, while the filter is on', () => {
    const page = openTouches()
    const frame = page.base.addHud({ children: [page.tracked(key('in'))] })
    page.base.addHud(page.tracked(key('out')))
    page.form.setUseCallbackFilter(1)
    page.form.addCallbackFilter(frame)
    page.tap(5, 5)
    page.form.clearCallbackFilters()
    // An empty list with the filter still on admits nobody. Clearing the list is therefore not the
    // same as switching the filter off, which the next lines do.
    expect(page.tap(5, 5)).toBe(false)
    page.form.setUseCallbackFilter(0)
    page.tap(5, 5)
    expect(page.take()).toBe('in0 in1 out0 out1')
  })
})

describe('what a press becomes', () => {
  // Covers x from 100 to 200 and y from 100 to 150.
  const KEY: ItemDesc = { type: 'key', id: 'a', pos: [100, 100], w: 100, h: 50 }

  // The key keeps the click for a finger that strays a little: (210, 160) is 10 units past both
  // edges and still clicks, while x = 217 is 17 units past and ends the press with message 2.
  it.each([
    ['lifted on it', 150, 120, 'a0 a1'],
    ['lifted a little beside it', 210, 160, 'a0 a1'],
    ['lifted elsewhere', 217, 120, 'a0 a2'],
  ])('%s', (_name, x, y, expected) => {
    const page = openTouches()
    page.base.addHud(page.tracked(KEY))
    page.hud.press(0, 110, 110)
    page.hud.move(0, x, y)
    page.hud.lift(0, x, y)
    expect(page.take()).toBe(expected)
  })

  // Each action spoils a running press in another way, on the key itself, its frame or its layer.
  // The outcome has to be the same for all of them.
  it.each<[string, (key: Item, page: ReturnType<typeof openTouches>) => void]>([
    ['hidden', key => key.setDisplay(0)],
    ['disabled', key => key.setEnable(0)],
    ['switched off', key => key.setUIEvent(0)],
    ['cancelled', key => key.cancelTouch()],
    ['its frame hidden', key => key.getFather()!.setDisplay(0)],
    ['its layer switched off', (_key, page) => page.base.setUIEvent(0)],
    ['taken off while held', key => takeOff(key)],
  ])('%s: it ends once, a tick later', (_name, act) => {
    const page = openTouches()
    // The frame around the key is there for the row that hides the father instead of the key.
    const key = page.base.addHud({ children: [page.tracked(KEY)] }).firstChild!
    page.hud.press(0, 110, 110)
    act(key, page)
    // Nothing is reported from within the action itself; message 2 comes with the ticks that
    // follow. The later lift must then stay silent, or the press would end twice.
    expect(page.take()).toBe('a0')
    page.run(2)
    expect(page.take()).toBe('a2')
    page.hud.lift(0, 110, 110)
    page.run(2)
    expect(page.take()).toBe('')
  })

  it('a freed key gets no more callbacks', () => {
    const page = openTouches()
    const key = page.base.addHud(page.tracked(KEY))
    page.hud.press(0, 110, 110)
    // Unlike `takeOff`, this removes a key that nobody holds, so it is freed and even the closing
    // message 2 is left out.
    page.base.removeHudItem(key)
    page.run(2)
    page.hud.lift(0, 110, 110)
    expect([page.take(), page.errors]).toEqual(['a0', []])
  })
  it('a key disabled in its own click takes no second one', () => {
    const page = openTouches()
    const key = page.base.addHud({
      ...KEY,
      OnClick(msg) {
        // The press also calls this hook, with message 0; only the click may log and disable the
        // key.
        if (msg !== 1) return
        page.events.push('!')
        key.setEnable(0)
      },
    })
    page.tap(110, 110)
    page.tap(110, 110)
    expect(page.take()).toBe('!')
  })
  // The key lies at (100, 100), so a tap at (110, 120) reports the point (10, 20), counted from
  // the key, and does so before message 0. The first click logs `a1/1` because the state is
  // already 1 when the callback runs; the second flips it back to 0.
  it('check keys flip before they call back; touches begin with their point', () => {
    const page = openTouches()
    const key = page.base.addHud<Key>(
      page.tracked({ ...KEY, kind: 2, OnTouchDown: (x, y) => page.events.push(`at ${x} ${y}`) }),
    )
    page.tap(110, 120)
    page.tap(110, 120)
    expect([page.take(), key.getChecked()]).toEqual(['at 10 20 a0 a1/1 at 10 20 a0 a1', 0])
  })
  // In the first round the second finger is ignored and only `a0 a1` is logged. After
  // `setMultipleTouch(1)` the same moves give `a0 b0 a1 b1`, so each finger keeps its own key.
  it('one finger counts, until more are wanted', () => {
    const page = openTouches()
    page.base.addHud(page.tracked(KEY))
    page.base.addHud(page.tracked({ ...KEY, id: 'b', pos: [300, 300] }))
    const both = () => {
      page.hud.press(0, 110, 110)
      page.hud.press(1, 310, 310)
      page.hud.lift(0, 110, 110)
      page.hud.lift(1, 310, 310)
    }
    both()
    page.hud.setMultipleTouch(1)
    both()
    expect(page.take()).toBe('a0 a1 a0 b0 a1 b1')
  })
})

describe('lists take over', () => {
  // Ten items of 100 units in a box of 300 leave 700 units to scroll, down the page with layout 0
  // and sideways with layout 1.
  const setUpList = (layout: number) => {
    const page = openTouches()
    const list = page.base.addHud<ScrollBox>({ type: 'scrollbox', id: 'list', layout, w: 300, h: 300 })
    for (let i = 0; i < 10; i++) list.addItem(page.tracked({ type: 'key', id: 'k', w: 100, h: 100 }))
    page.run()
    return { ...page, list }
  }
  // The third column is an end point for a swipe begun at (50, 90); the test shifts it by 40 so
  // that the swipe begins at (90, 90). `[20, 85]` thus means 30 units left and 5 up, which is
  // mostly across a list of layout 0.
  it.each([
    ['along it', 0, [50, 60], true],
    ['too little', 0, [50, 89], false],
    ['across it', 0, [20, 85], false],
    ['sideways', 1, [20, 90], true],
  ] as const)('%s', (_name, layout, to, slides) => {
    const page = setUpList(layout)
    // The swipe does not lift the finger. That is why a key that keeps its press shows `k0` alone,
    // and one that loses it to the list shows `k0 k2`.
    page.swipe([90, 90], [90 + (to[0] - 50), to[1]])
    expect(page.take()).toBe(slides ? 'k0 k2' : 'k0')
    expect(page.list.pos < 0).toBe(slides)
  })
  it('the content follows the finger, coasts, and a new touch stops it', () => {
    const page = setUpList(0)
    page.swipe([50, 250], [50, 230], [50, 210], [50, 190])
    // The finger has gone 60 units but the content only 48: the 12 units spent before the list
    // takes over are not made up for.
    expect(page.list.pos).toBe(-48)
    page.hud.lift(0, 50, 190)
    page.run(10)
    const there = page.list.pos
    expect(there).toBeLessThan(-150)
    page.hud.press(0, 50, 100)
    page.run(5)
    // The press alone stops the coasting, so the place must be exactly the same five ticks later.
    expect(page.list.pos).toBe(there)
  })
  // The last column holds the list's scroll position and the page x of the first row's body. Going
  // 190 units left opens the row by its `right_space` of 80 and leaves the list alone; going 40 up
  // scrolls by 40 - 12 = 28 and leaves the row shut.
  it.each([
    ['sideways a swap row opens', [60, 50], 'k0 k2', [0, -80]],
    ['downwards the list scrolls', [250, 10], 'k0 k2', [-28, 0]],
  ] as const)('%s', (_name, to, events, [scrolled, swapped]) => {
    const page = openTouches()
    const list = page.base.addHud<ScrollBox>({ type: 'scrollbox', w: 300, h: 300 })
    const body = {
      id: 'body',
      w: 300,
      h: 100,
      children: [page.tracked({ type: 'key', id: 'k', w: 300, h: 100 })],
    }
    const side = page.tracked({ type: 'key', id: 'side', w: 80, h: 100 })
    const row = { type: 'swapbox', w: 300, h: 100, right_space: 80, right_gap: 40, children: [body, side] }
    list.addItems([row, row, row, row])
    page.run()
    page.swipe([250, 50], [to[0], to[1]])
    // The finger rests before it lifts, so no coasting is added to the expected -28.
    page.run(10)
    page.hud.lift(0, to[0], to[1])
    page.run(20)
    expect(page.take()).toBe(events)
    expect([list.pos, list.findItemById('body')!.local2Scr([0, 0])[0]]).toEqual([scrolled, swapped])
    // The open row has uncovered its side key at this point. In the other case the list stands at
    // -28, so the tap falls 68 units down the content, still on the first row's `k`.
    page.tap(260, 40)
    expect(page.take()).toBe(swapped ? 'side0 side1' : 'k0 k1')
  })
  // Two steps move the list by 200 units. The wheel counts as unused where nothing lies under the
  // pointer, and also over a swap box.
  it('the wheel scrolls what lies under the pointer', () => {
    const page = setUpList(1)
    expect([page.hud.wheel(50, 50, 2, false), page.list.pos]).toEqual([true, -200])
    expect(page.hud.wheel(500, 500, 1, false)).toBe(false)
    page.base.addHud({ type: 'swapbox', pos: [400, 400], w: 200, h: 200, right_space: 80 })
    expect(page.hud.wheel(500, 500, 1, false)).toBe(false)
  })
})

describe('drag boxes', () => {
  // The box takes the finger in the page's corner while the thing it moves lies at (400, 400),
  // well outside it. `fields` is spread last, so a test can replace the size or a hook.
  const setUpDrag = (fields: ItemDesc = {}) => {
    const page = openTouches()
    const log = page.events
    const thing = page.base.addHud({ id: 'thing', pos: [400, 400], w: 50, h: 50 })
    const hooks: ItemDesc = {
      OnDragStart: () => log.push('start'),
      OnDragMoved: () => log.push('moved'),
      OnDraging: () => log.push('drag'),
      OnDragEnd: rests => log.push(`end${rests}`),
      OnPinchStart: () => log.push('pinchStart'),
      OnPinching: () => log.push('pinch'),
      OnPinchEnd: stopped => log.push(`pinchEnd${stopped}`),
    }
    const box = page.base.addHud<DragBox>({ type: 'dragbox', w: 300, h: 300, ...hooks, ...fields })
    box.setDragObj(thing)
    return { ...page, thing, box, place: () => thing.getPos().slice(0, 2) }
  }

  // Horizontally the finger goes +10, +40 and -30. At +50 the limit holds the thing at 430, but
  // the axis remembers the unlimited 450, so the way back ends at 420 and not at 400. `factor_y` 0
  // keeps y where it was.
  it('reports in order, and once at the end without inertia', () => {
    const page = setUpDrag({ factor_y: 0, max_dx: 30 })
    page.swipe([10, 10], [20, 20], [60, 20], [30, 20])
    expect(page.place()).toEqual([420, 400])
    page.hud.lift(0, 30, 20)
    page.run(3)
    expect(page.take()).toBe('start moved drag drag drag end1')
  })
  it('counts from where the script puts the item, and goes on from there', () => {
    const page = setUpDrag({ max_dx: 100 })
    // The drag's starting place is read after this hook, so both the movement and `max_dx` count
    // from 0 here and no longer from 400.
    page.box.OnDragMoved = () => page.thing.setPos([0, 0])
    page.swipe([10, 10], [20, 10])
    expect(page.place()).toEqual([10, 0])
    // This hook runs after the thing has been moved to 15. The next 5 units then go on from the
    // script's 50 and give 55, because the axis sees that the item is not where it was put.
    page.box.OnDraging = () => page.thing.setPos([50, 0])
    page.hud.move(0, 25, 10)
    page.box.OnDraging = undefined
    page.hud.move(0, 30, 10)
    expect(page.place()).toEqual([55, 0])
    // 200 units more would lead to 255. The limit still counts from the start of the drag at 0,
    // not from the script's 50, hence 100.
    page.hud.move(0, 230, 10)
    expect(page.place()).toEqual([100, 0])
  })
  // x would be 360, which is 20 below the least edge of 380; half of that remains, giving 370. The
  // lower edge may reach 460, so with a height of 50 the limit for y is 410, and the wanted 430
  // becomes 420.
  it('follows less beyond the edges', () => {
    const page = setUpDrag({ limit_spring: 0.5 })
    page.box.setMinObjX(380)
    page.box.setMaxObjY(460)
    page.swipe([100, 100], [60, 130])
    expect(page.place()).toEqual([370, 420])
  })
  // The thing is at 440 on release, with a speed of 20 units a tick. Each tick halves the speed
  // before it moves, so 10 + 5 + 2.5 and so on add up to nearly 20, which rounds to 460. `end0`
  // comes with the lift and `end1` once the thing rests.
  it('coasts with inertia and reports twice', () => {
    const page = setUpDrag({ inertia: 0.5 })
    page.swipe([10, 10], [30, 10], [50, 10])
    page.hud.lift(0, 50, 10)
    expect(page.take()).toBe('start moved drag drag end0')
    expect(page.box.getDragSpeed()).toEqual([20, 0, 0])
    page.run(30)
    expect([page.take(), Math.round(page.place()[0])]).toEqual(['end1', 460])
  })
  it('endDrag stops the coasting; the end comes a tick later', () => {
    const page = setUpDrag({ inertia: 0.9 })
    page.box.OnDragEnd = rests => {
      page.events.push(`end${rests}`)
      // Called from within the end hook, `endDrag` does not report at once. The thing stays at 420
      // in spite of its inertia, and `end1` comes in the second tick.
      if (!rests) page.box.endDrag(1)
    }
    page.swipe([10, 10], [30, 10])
    page.hud.lift(0, 30, 10)
    page.run(1)
    expect(page.take()).toBe('start moved drag end0')
    page.run(1)
    expect([page.take(), page.place()]).toEqual(['end1', [420, 400]])
  })
  // Until the finger has left the gap of 20, the item behind the box has the press: 10 units still
  // end in its click. With 30 units it gets message 2 first, and only then does the drag start.
  it.each([
    ['a tap', [[50, 50]], 'behind0 behind1'],
    [
      'a small movement',
      [
        [50, 50],
        [60, 50],
      ],
      'behind0 behind1',
    ],
    [
      'a drag',
      [
        [50, 50],
        [80, 50],
      ],
      'behind0 behind2 start moved drag end1',
    ],
  ] as const)('with gaps, %s', (_name, points, expected) => {
    const page = setUpDrag({ drag_gap_x: 20, drag_gap_y: 20 })
    page.base.addHud(page.tracked({ id: 'behind', w: 100, h: 100 }))
    // The tracked item was added later and would lie in front of the box, so the box has to be
    // raised above it.
    page.box.toFront()
    page.swipe(...(points as unknown as [number, number][]))
    page.hud.lift(0, ...(points.at(-1) as [number, number]))
    expect(page.take()).toBe(expected)
  })
  // Sideways the finger goes 40 units against 10 down, and the slider drags. Downwards it goes 30
  // up against 5 across, so the list gets it and scrolls by 30 - 12 = 18.
  it.each([
    ['sideways', [90, 60], 'start moved drag end1', 0],
    ['downwards', [55, 20], '', -18],
  ] as const)('a slider over a list drags %s only', (_name, to, events, scrolled) => {
    const page = setUpDrag({ drag_gap_x: 20, drag_gap_y: 20, slider: 1 })
    const list = page.base.addHud<ScrollBox>({
      type: 'scrollbox',
      w: 300,
      h: 300,
      children: [{ w: 9, h: 900 }],
    })
    page.box.toFront()
    page.run()
    page.swipe([50, 50], [...to])
    page.run(9)
    page.hud.lift(0, to[0], to[1])
    expect([page.take(), list.pos]).toEqual([events, scrolled])
  })
  it('takes the finger from another item when a script says so', () => {
    const page = setUpDrag()
    page.base.addHud(page.tracked({ type: 'key', id: 'icon', pos: [500, 500], w: 50, h: 50 }))
    page.hud.press(0, 510, 510)
    // The finger is at (510, 510), outside the box of 300 x 300, so only this call can give it to
    // the box. The key loses its press with message 2.
    page.box.startDrag()
    page.run()
    page.hud.move(0, 520, 510)
    page.hud.lift(0, 520, 510)
    expect([page.take(), page.place()]).toEqual(['icon0 icon2 start moved drag end1', [410, 400]])
  })
  it('two fingers scale about the point between them', () => {
    const page = setUpDrag({ max_scale: 3, drag_gap_x: 20, drag_gap_y: 20, w: 'FW', h: 'FH' })
    page.hud.setMultipleTouch(1)
    // Needed besides `setMultipleTouch`: the one lets the second finger count, the other lets the
    // box use both for scaling.
    page.box.setAllowPinch(1)
    page.hud.press(0, 390, 400)
    page.hud.press(1, 410, 400)
    page.hud.move(0, 380, 400)
    page.hud.move(1, 420, 400)
    // The fingers' distance grows from 20 to 40, so the scale is 2. Each finger moves only 10
    // units, less than the gap of 20, yet the pinch begins.
    expect([page.thing.getScale()[0], page.take()]).toEqual([2, 'start moved pinchStart pinch pinch'])
    // The point between the fingers is back at 400 after both moves, and so is the thing. The
    // steps between are fractions, hence the comparison with a tolerance.
    expect(page.place()[0]).toBeCloseTo(400)
    // Lifting one finger ends the pinch but not the drag: the other finger goes on moving the
    // thing and ends the drag when it lifts.
    page.hud.lift(1, 420, 400)
    page.hud.move(0, 390, 400)
    page.hud.lift(0, 390, 400)
    expect(page.take()).toBe('pinchEnd0 drag end1')
    // A pinch reported as a whole gesture, without single fingers, runs through the same hooks in
    // the same order.
    expect(page.hud.pinch(400, 400, 1.2, 1)).toBe(true)
    page.hud.pinch(400, 400, 1, 2)
    expect(page.take()).toBe('start moved pinchStart pinch pinchEnd1 end1')
  })
})
