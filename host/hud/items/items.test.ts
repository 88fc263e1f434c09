/*
 * Exercises the items through a HUD from `openHud`: each test builds items from descriptions,
 * drives them with touches and `run`, and compares positions, drawn text, logged ports or callback
 * arguments. `run` advances the clock, so animations and callbacks are checked after it, while
 * layout getters are often checked before it, because they must be right at once. The expected
 * sizes follow from texts of font size 20 that measure 10 per character, 20 for one line and 24
 * more for each further line.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { AutoSizeBox, Item, ItemDesc, Key, Memo, ScrollBox, SwapBox } from '../types.ts'

/**
 * Presses and lifts pointer 0 at one point with no move between, so that it counts as a tap and
 * not as a drag. Callers still need `run` before they look at callbacks.
 */
function tap(hud: ReturnType<typeof openHud>['hud'], x: number, y: number) {
  hud.press(0, x, y)
  hud.lift(0, x, y)
}

describe('keys', () => {
  // Each state gets a text that spells its own name, so the text in the picture tells which
  // drawable the key has chosen.
  const drawables = (['up', 'down', 'disabled', 'checked'] as const).map(
    state => [`state_${state}`, { type: 'text', text: state, id: state }] as const,
  )
  it('show the drawable of their state', () => {
    const { hud, base, run } = openHud()
    // Kind 2 makes the key flip its checked state with each click, which the last part of the test
    // relies on.
    const key = base.addHud<Key>({ type: 'key', w: 90, h: 30, kind: 2, ...Object.fromEntries(drawables) })
    const codes: unknown[] = []
    key.OnClick = (msg, code) => codes.push([msg, code])
    const shown = () => {
      const [drawn] = hud.picture().layers[1].items[0].drawables
      return drawn.kind === 'text' && drawn.lines[0].text
    }
    // Reads the picture without a tick in between: the state of a key shows at once, only the
    // callbacks wait for `run`.
    expect(shown()).toBe('up')
    hud.press(0, 5, 5)
    expect(shown()).toBe('down')
    hud.lift(0, 5, 5)
    run()
    // The press reports [0, 0] and the click [1, 1]; the second 1 is the checked state after the
    // flip.
    expect([shown(), codes, key.getChecked()]).toEqual([
      'checked',
      [
        [0, 0],
        [1, 1],
      ],
      1,
    ])
    // Disabled wins over checked: the key is still checked here, yet it shows its disabled
    // drawable.
    key.setEnable(0)
    expect(shown()).toBe('disabled')
  })
  it('shrink about their middle while pressed, and sound', () => {
    const { hud, base, run, log } = openHud()
    const key = base.addHud({ type: 'key', w: 100, h: 40, down_scale: 0.5, audio_down: 'a', audio_up: 'b' })
    hud.press(0, 50, 20)
    run(20)
    // At scale 0.5 about the middle (50, 20), the corner moves in by a quarter of each side: 100 /
    // 4 = 25 and 40 / 4 = 10.
    expect(key.local2Scr([0, 0])).toEqual([25, 10, 0])
    hud.lift(0, 50, 20)
    run(20)
    expect([key.local2Scr([0, 0]), log]).toEqual([
      [0, 0, 0],
      ['sound a', 'sound b'],
    ])
  })
})

describe('boxes that fit their content', () => {
  // The inner box has to settle first, since the outer one takes its size from it. The foot is
  // placed by the height of the outer box, so counting it would make that height depend on itself.
  it('settle from the inside out, report it once, and keep what follows them out of the sum', () => {
    const { base, run } = openHud()
    const tracked: unknown[] = []
    const auto = { type: 'autosize', auto_w: 1, auto_h: 1 } as const
    const box = base.addHud({
      ...auto,
      auto_dh: 20,
      min_w: 50,
      OnAutoSized: (w, h) => tracked.push([w, h]),
      children: [
        {
          ...auto,
          id: 'in',
          pos: [10, 10],
          children: [{ id: 'text', obj: { type: 'text', text: 'ab', font_size: 20 } }],
        },
        { id: 'foot', pos: [0, 'FH-5'], h: 5 },
      ],
    })
    // "ab" is 20 wide and ends at 10 + 20 = 30, below `min_w`, so the width is 50. The height is
    // 10 + 20 + 20 for `auto_dh` = 50. Nothing is reported before the first tick.
    expect([box.getW(), box.getH(), tracked]).toEqual([50, 50, []])
    run()
    box.findItemById('text')!.setText('abcdef\nc')
    // Six characters give 10 + 60 = 70, two lines give 10 + 44 + 20 = 74, and the foot sits at 74
    // - 5 = 69, all without a tick.
    expect([box.getW(), box.getH(), box.findItemById('foot')!.getPos()[1]]).toEqual([70, 74, 69])
    // Two ticks, yet one report for the change: a size that stays the same isn't reported again.
    run(2)
    expect(tracked).toEqual([
      [50, 50],
      [70, 74],
    ])
  })
  // Own text: 3 * 10 + 10 = 40. Wrapped: "abc def" needs 70, more than 50, so it breaks into two
  // lines of 30, 44 high. Layer: it is 60 - 20 = 40 wide, so its text breaks as well. One item:
  // `auto_obj` picks the nested height 33 and leaves the sibling of 99 out.
  it.each<[string, ItemDesc, number[]]>([
    [
      'their own text',
      { auto_w: 1, auto_dw: 10, h: 30, obj: { type: 'text', text: 'abc', font_size: 20 } },
      [40, 30],
    ],
    [
      'a wrapped text up to a limit',
      { auto_w: 1, auto_h: 1, max_w: 50, obj: { type: 'text', text: 'abc def', font_size: 20, wrap: 1 } },
      [30, 44],
    ],
    [
      'a layer that is narrower than they are',
      {
        auto_h: 1,
        w: 60,
        obj: {
          type: 'smart',
          layers: [{ type: 'text', text: 'abc def', font_size: 20, wrap: 1, smtw: 'FW-20' }],
        },
      },
      [60, 44],
    ],
    [
      'one item below',
      { auto_h: 1, auto_obj: 'x', w: 7, children: [{ children: [{ id: 'x', h: 33 }] }, { h: 99 }] },
      [7, 33],
    ],
  ])('follow %s', (_name, desc, size) => {
    const { base } = openHud()
    const box = base.addHud<AutoSizeBox>({ type: 'autosize', ...desc })
    expect([box.getW(), box.getH()]).toEqual(size)
  })
})

describe('boxes whose text wraps', () => {
  // A height set by hand holds until the text itself changes; from then on the box follows its
  // text again.
  it('get another height with another width, but keep a given one', () => {
    const { base, run } = openHud()
    const tracked: unknown[] = []
    const box = base.addHud({
      w: 100,
      children: [
        {
          type: 'autosize',
          id: 'text',
          w: 'FW',
          auto_h: 1,
          obj: { type: 'text', text: 'abc def', font_size: 20, wrap: 1 },
          OnAutoSized: (_w, h) => tracked.push(h),
        },
      ],
    })
    const text = box.firstChild!
    expect(text.getH()).toBe(20)
    // At 100 the text of 70 fits on one line; at 50 it breaks into two, which the getters show
    // before any tick.
    box.setW(50)
    expect([text.getTextH(), text.getH()]).toEqual([44, 44])
    run()
    text.setH(7)
    run()
    expect(text.getH()).toBe(7)
    text.setText('a')
    run()
    // The first 20 was replaced by 44 before a tick ran, and the 7 set by hand isn't reported, so
    // only 44 and the final 20 arrive.
    expect([text.getH(), tracked]).toEqual([20, [44, 20]])
  })
})

describe('memos', () => {
  it('wrap, scroll by finger, and end where their text ends', () => {
    const { hud, base, run } = openHud()
    const memo = base.addHud<Memo>({
      type: 'memo',
      w: 60,
      h: 50,
      text: { text: 'one two three four', font_size: 20 },
    })
    const place = () => hud.picture().layers[1].items[0].children[0]
    // No two of the words fit into 60 together, so there are four lines: 20 + 3 * 24 = 92.
    expect([place().w, place().h]).toEqual([60, 92])
    hud.press(0, 30, 45)
    // The finger travels 45, a little more than the 42 that the text can scroll.
    for (let y = 40; y >= 0; y -= 5) {
      hud.move(0, 30, y)
      run()
    }
    hud.lift(0, 30, 0)
    run(60)
    // The end is at 50 - 92 = -42; whatever the drag went beyond that has sprung back.
    expect(place().matrix[5]).toBe(-42)
    memo.getTextObj().setText('one')
    // One line fits into the memo, so the text returns to the top at once, without a tick.
    expect(place().matrix[5]).toBe(0)
  })
})

describe('lists', () => {
  // The default rows add up to 180 in a view of 100, which makes -80 the furthest scroll position
  // in the tests below.
  const list = (fields: ItemDesc = {}, rows = [50, 60, 70]) => {
    const all = openHud()
    const box = all.base.addHud<ScrollBox>({ type: 'scrollbox', w: 100, h: 100, ...fields })
    box.addItems(rows.map((h, i) => ({ id: `r${i}`, w: 100, h })))
    return { ...all, box }
  }
  // Screen positions of the rows, so scrolling, top space and running animations are all included.
  const places = (box: ScrollBox) =>
    Array.from({ length: box.getItemNum() }, (_, i) => box.itemAt(i)!.local2Scr([0, 0])[1])

  it('lay rows by their own sizes; hidden ones take no room', () => {
    const { box } = list({ top_space: 10, bottom_space: 5, gap: 2 })
    // Rows start at 10, 10 + 50 + 2 = 62 and 62 + 60 + 2 = 124; the content is 10 + 184 + 5 = 199.
    // `getItemPos` leaves the top space out, hence 114 and not 124.
    expect([places(box), box.getContentH(), box.getItemPos(2)]).toEqual([[10, 62, 124], 199, 114])
    box.itemAt(1)!.setDisplay(0)
    // Without the middle row one gap remains: 10 + 50 + 2 = 62, and 10 + 122 + 5 = 137.
    expect([places(box)[2], box.getContentH()]).toEqual([62, 137])
    box.moveItem(box.itemAt(2)!, 0)
    expect([box.itemAt(0)!.id, box.indexOf(box.findItemById('r0')!)]).toEqual(['r2', 1])
    box.removeItem(0)
    box.insertItemAt({ id: 'new', h: 5 }, 0)
    expect([box.getItemNum(), box.itemAt(0)!.id, box.itemAt(9)]).toEqual([3, 'new', null])
  })

  it('scroll to rows and offsets, within the content', () => {
    const { box, run } = list()
    box.showItem(2, 1)
    expect(box.pos).toBe(-80)
    box.showItem(1, 0)
    run(11)
    // Row 1 starts at 50, above the view at -80, so the list scrolls back until the row begins at
    // its edge.
    expect(box.pos).toBe(-50)
    box.setShowPos(0, 1)
    expect(box.pos).toBe(0)
    // The row is removed while the list scrolls to it.
    box.addItem({ h: 90 })
    box.showItem(3, 0)
    run(5)
    box.removeItem(3)
    run(40)
    // With the row of 90 the end was at 100 - 270 = -170; its removal moves the limit back to -80,
    // and the list must stop there.
    expect(box.pos).toBe(-80)
    box.pos = -20
    box.insertItemAt({ h: 30 }, 0)
    box.moveItems(30)
    // The new row of 30 doesn't move the scroll position. `moveItems(30)` takes it from -20 to
    // -50, and the old first row is then at 30 - 50 = -20.
    expect([box.pos, places(box)[1]]).toEqual([-50, -20])
    box.clearItems()
    run()
    expect(box.pos).toBe(0)
  })

  it('follow a finger, coast, and spring back from beyond the end, reporting pulls', () => {
    const { box, hud, run } = list()
    const pulls: unknown[] = []
    // The trigger lies at 20 beyond the start of the content, with 7 as the tag that its reports
    // carry.
    box.addDragTrigger(20, 7)
    box.OnDragTrigger = (...args) => pulls.push(args)
    hud.press(0, 50, 10)
    for (let y = 20; y <= 90; y += 10) {
      hud.move(0, 50, y)
      run()
    }
    expect(box.pos).toBeGreaterThan(20)
    hud.lift(0, 50, 90)
    run(20)
    // The arguments are tag, direction and touch: the pull passes 20 outwards under the finger (0,
    // 1), and the spring passes it inwards after the lift (1, 0).
    expect([box.pos, pulls]).toEqual([
      0,
      [
        [7, 0, 1],
        [7, 1, 0],
      ],
    ])
    hud.press(0, 50, 90)
    for (let y = 85; y >= 50; y -= 5) {
      hud.move(0, 50, y)
      run()
    }
    const let_go = box.pos
    hud.lift(0, 50, 50)
    run(5)
    // The list covers more than 10 further after the finger has left, so it coasts and doesn't
    // just stop.
    expect(box.pos).toBeLessThan(let_go - 10)
    run(200)
    expect(box.pos).toBe(-80)
  })

  it('take a header of no height, hung above them or put among them', () => {
    const header = { h: 0, children: [{ pos: [0, -36], h: 32 }] }
    for (const asRow of [false, true]) {
      // Assigned to `topItem` alone, the header hangs above the rows; inserted as well, it counts
      // as a row.
      const { box, base, run } = list()
      const item = base.addHud(header)
      box.topItem = item
      if (asRow) box.insertItemAt(item, 0)
      // A height of 0 and no gap leave the content at 180 in both cases.
      expect([box.getItemNum(), box.getContentH()]).toEqual([asRow ? 4 : 3, 180])
      box.setTopSpace(40, 10)
      run(12)
      expect([item.local2Scr([0, 0])[1], box.findItemById('r0')!.local2Scr([0, 0])[1]]).toEqual([40, 40])
      box.topItem = null
      // Clearing `topItem` removes a hanging header for good, while one that is a row stays in the
      // list.
      expect([item.deadOut, box.getItemNum()]).toEqual(asRow ? [undefined, 4] : [1, 3])
    }
  })

  it('animate rows aside, with the new order at once', () => {
    const { box, run } = list({}, [50, 50])
    box.fxInsertItemAt({ h: 20 }, 0)
    // The order is new at once, but the old rows are still seen at 0 and 50, beside the new row
    // that starts in its own slot.
    expect([box.getItemNum(), places(box)]).toEqual([3, [0, 0, 50]])
    run(5)
    expect(places(box)[1]).toBeGreaterThan(5)
    run(7)
    expect(places(box)).toEqual([0, 20, 70])
    box.fxRemoveItem(0, 0)
    expect([box.getItemNum(), places(box)]).toEqual([2, [20, 70]])
    run(12)
    expect(places(box)).toEqual([0, 50])
  })

  it('close a gap at their end without a jump', () => {
    const { box, run } = list({}, [50, 50, 50])
    box.showItem(2, 1)
    box.fxRemoveItem(2, 0)
    // Two rows of 50 just fill the view, so the scroll position goes from -50 to 0 in one step.
    // The rows start with an offset of -50 to stay where they were seen.
    expect([box.pos, places(box)]).toEqual([0, [-50, 0]])
    run(12)
    expect(places(box)).toEqual([0, 50])
  })

  it('load pictures of rows only when they come near', () => {
    const { box, run, log } = list({}, [])
    box.addItems(
      Array.from({ length: 40 }, (_, i) => ({ h: 100, obj: { type: 'image', tex_url: `images/${i}.png` } })),
    )
    run(2)
    // Rows further than a page beyond the view aren't drawn, so the pictures of the last ones
    // haven't been asked for.
    expect(log).toHaveLength(15)
    // Row 25 is now at 2500 - 2000 = 500 and near enough; row 39 is at 1900 and still too far
    // away.
    box.pos = -2000
    run(2)
    expect(log).toContain('load images/25.png')
    expect(log).not.toContain('load images/39.png')
  })

  it('report taps on rows of a list box by their index', () => {
    const { hud, base, run } = openHud()
    const taps: unknown[] = []
    base.addHud({
      type: 'listbox',
      w: 100,
      h: 100,
      line_h: 20,
      children: [
        { w: 100, h: 20 },
        { w: 100, h: 20 },
      ],
      OnItemClick: index => taps.push(index),
      OnClick: msg => taps.push(`free ${msg}`),
    })
    run()
    tap(hud, 10, 30)
    run()
    expect(taps).toContain(1)
    // A tap that hits a row must not also arrive as a click of the list itself.
    expect(taps).not.toContain('free 1')
    // The two rows end at 40, so 80 is free space and the tap goes to `OnClick`.
    tap(hud, 10, 80)
    run()
    expect(taps.slice(-2)).toEqual(['free 0', 'free 1'])
  })

  it('uncover what lies beside a swap row, one at a time', () => {
    const { hud, run, box } = list({}, [])
    const row: ItemDesc = {
      type: 'swapbox',
      w: 100,
      h: 40,
      right_space: 30,
      right_gap: 10,
      children: [
        { id: 'body', w: 100, h: 40, obj: { type: 'box' } },
        { id: 'side', w: 20, h: 40 },
      ],
    }
    box.addItems([row, row])
    run()
    // Drags 45 to the left in steps of 5, a tick for each, then lets the row settle.
    const swipe = (y: number) => {
      hud.press(0, 90, y)
      for (let x = 85; x > 40; x -= 5) {
        hud.move(0, x, y)
        run()
      }
      hud.lift(0, 45, y)
      run(12)
    }
    const part = (i: number, id: string) => box.itemAt<SwapBox>(i)!.findItemById(id) as Item
    expect(part(0, 'side').getDisplay()).toBe(0)
    swipe(10)
    // The body gives way by `right_space`, 30, and the side part starts after it and the gap: 100
    // - 30 + 10 = 80.
    expect([part(0, 'body').local2Scr([0, 0])[0], part(0, 'side').getDisplay()]).toEqual([-30, 1])
    expect(part(0, 'side').local2Scr([0, 0])[0]).toBe(80)
    swipe(50)
    // Opening the second row, which spans 40 to 80, closes the first.
    expect([part(0, 'side').getDisplay(), part(1, 'side').getDisplay()]).toEqual([0, 1])
  })
})
