/*
 * Checks the item tree from descriptions to the picture handed to the renderer: size expressions,
 * building, freeing, places and the reuse of records. Each test opens a HUD of its own and works
 * mostly through the base layer, so no state passes from one test to the next. Hooks push into a
 * local list, which shows the order of calls as well as their number. Mistakes in a description
 * are collected in `errors` instead of being thrown, whereas misuse by a script, such as hanging
 * an item in itself, does throw.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from './fixture.ts'
import { readSize } from './size.ts'
import type { DescOf, Item, ItemDesc } from './types.ts'

/**
 * Fields that items do not have by themselves; a description may add them, and they end up on the
 * item made from it.
 */
interface Moody extends Item {
  mood: string
  tags: number[]
}

// Expressions are read once and then worked out for a parent's width and height, here 200 and 400.
// `FH-360--20` is 400 - 360 + 20 = 60, and `10-2-3` counts from the left to give 5.
describe('size expressions', () => {
  it.each([
    ['FW/2+10', 110],
    ['FH-360--20', 60],
    ['(FW-500)/2', -150],
    [' 80 ', 80],
    ['-FW*0.5 + FH', 300],
    ['10-2-3', 5],
    ['FW/', null],
    ['FX', null],
    ['2 3', null],
    ['', null],
  ])('%s', (text, value) => {
    // Text that cannot be read gives no function to call; the optional call and `?? null` turn
    // that into null for the table.
    expect(readSize(text)?.(200, 400) ?? null).toBe(value)
  })

  it('follow the parent until a number replaces them', () => {
    const { base } = openHud()
    const box = base.addHud({ w: 100, h: 50, children: [{ id: 'a', pos: ['FW-10', 'FH'], w: 'FW/2', h: 5 }] })
    const a = box.findItemById('a')!
    // The expressions are worked out again for the new width: 300 - 10 = 290 and 300 / 2 = 150. A
    // plain number ends this, so the later width of 500 changes nothing.
    box.setW(300)
    expect([a.getPos(), a.getW()]).toEqual([[290, 50, 0], 150])
    a.setPos([7, 8])
    a.setW(9)
    box.setW(500)
    expect([a.getPos(), a.getW()]).toEqual([[7, 8, 0], 9])
  })

  // The sizes were worked out against the base layer, 750 x 1334. Changing the parent alone does
  // not measure them anew.
  it('stay as they are when the item moves to another parent', () => {
    const { base } = openHud()
    const page = base.addHud({ w: 'FW', h: 'FH' })
    base.addHud({}).appendChild(page)
    expect([page.getW(), page.getH()]).toEqual([750, 1334])
  })
})

describe('building', () => {
  it('lays descriptions over their css and runs the hooks of both, inner first', () => {
    const { base } = openHud()
    const calls: string[] = []
    // `onCreate` is spread in because the type checker would refuse the other spelling if it were
    // written directly in the literal.
    const inner: DescOf<Moody> = {
      css: { w: 1, h: 2, alpha: 0.5, ...{ onCreate: () => calls.push('innermost') } },
      h: 3,
      mood: 'calm',
      OnCreate: () => calls.push('inner'),
    }
    // `w: undefined` counts as not given, so the innermost width of 1 shows through, while the
    // height of 3 covers the 2 below it.
    const desc: DescOf<Moody> = { css: inner, w: undefined, tags: [1], OnCreate: () => calls.push('outer') }
    // `structuredClone` throws on functions, so the fields that hold hooks are blanked first. The
    // copy then proves that building does not change a description, which may be used for several
    // items.
    const before = structuredClone({ ...inner, css: undefined, OnCreate: undefined })
    const item = base.addHud<Moody>(desc)
    expect([item.getW(), item.getH(), item.mood, item.tags]).toEqual([1, 3, 'calm', [1]])
    expect(calls).toEqual(['innermost', 'inner', 'outer'])
    expect({ ...inner, css: undefined, OnCreate: undefined }).toEqual(before)
  })
  // Only creation hooks add up over the layers of css. For a click the outer hook replaces the
  // inner one, even though the two are spelled differently.
  it('lets other hooks hide those of their css, in either spelling', () => {
    const { base, hud } = openHud()
    const calls: unknown[] = []
    base.addHud({
      css: { w: 9, h: 9, OnClick: () => calls.push('inner') },
      ...{ onClick: (msg: number) => calls.push(msg) },
    })
    hud.press(0, 5, 5)
    expect(calls).toEqual([0])
  })
  it('makes objects that JSON leaves out', () => {
    const { base, form } = openHud()
    const item = base.addHud({ obj: { type: 'box' }, anis: [{ type: 'std' }] })
    // `JSON.stringify` drops a key whose value turns into undefined, so only the plain number is
    // left.
    expect(JSON.stringify({ a: 1, item, drawable: item.getObj(), ani: item.getAni(0), base, form })).toBe(
      '{"a":1}',
    )
  })

  it('creates children before their parent, and finds ids in reading order', () => {
    const { base } = openHud()
    const order: string[] = []
    // A plain function, since an arrow function would not get the item as `this`.
    const made = function (this: Item) {
      order.push(this.id!)
    }
    const desc = (id: string, children: ItemDesc[] = []): ItemDesc => ({ id, children, OnCreate: made })
    const box = base.addHud(desc('top', [desc('a', [desc('x')]), desc('b', [desc('x'), desc('')])]))
    // A creation hook can rely on the item's children being there already. The search runs the
    // other way, from the top down, and leaves out the item it starts from, so `top` is not found.
    expect(order).toEqual(['x', 'a', 'x', '', 'b', 'top'])
    expect(box.findItemById('x')).toBe(box.firstChild!.firstChild)
    expect(box.findItemById('')!.getFather()!.id).toBe('b')
    expect(box.findItemById('top')).toBeNull()
  })

  // The ids are given twice on purpose: a layer's text wins over a child, and so does an
  // animation. `findItemById` looks at items only and therefore finds the child.
  it('finds drawables, then animations, then children, and lets only descriptions hide operations', () => {
    const { base } = openHud()
    const box = base.addHud({
      obj: { type: 'smart', layers: [{ type: 'text', id: 'same', text: 'layer' }] },
      anis: [{ type: 'std', id: 'ani' }],
      children: [{ id: 'same' }, { id: 'ani' }],
      setColor: () => 'mine',
    })
    expect(box.findObjById<Item>('same')!.getText()).toBe('layer')
    expect(box.findObjById('ani')).toBe(box.getAni(0))
    expect(box.findItemById('same')).toBe(box.firstChild)
    expect(box.setColor([1, 1, 1])).toBe('mine')
  })

  it('goes on after mistakes and reports each once', () => {
    const { base, errors, run } = openHud()
    // The second round repeats the same mistakes, so a message reported for each occurrence would
    // show up twice below.
    for (let i = 0; i < 2; i++) {
      base.addHud({
        id: 'odd',
        type: 'nonsense',
        w: 'FX',
        obj: { type: 'image', spl: 'images/ui.spl', image: 'absent' },
        children: [
          {
            OnCreate: () => {
              throw new Error('hook')
            },
          },
          { obj: { type: 'blob' } as never },
        ],
        anis: [{ type: 'spin' }],
      })
    }
    run(2)
    // Sorted because the order of the reports does not matter here, only that there is one of
    // each.
    expect(errors.sort()).toEqual([
      'OnCreate of item: hook',
      'animation: unknown animation "spin"',
      'drawable: unknown drawable "blob"',
      'image: no sprite "absent" in images/ui.spl',
      'odd: size "FX" cannot be read',
      'odd: unknown item type "nonsense"',
    ])
  })
})

describe('life', () => {
  it('frees from the leaves up, leaves held items alive, and sends freed ones no more callbacks', () => {
    const { base, run } = openHud()
    const calls: string[] = []
    const freed = function (this: Item) {
      calls.push(`${this.id} ${this.deadOut}`)
    }
    const box = base.addHud({
      id: 'box',
      OnFree: freed,
      children: [
        { id: 'held', OnFree: freed },
        { id: 'leaf', ...{ onFree: freed } },
      ],
    })
    const held = box.findItemById('held')!
    // The hold keeps this item out of the freeing of its parent.
    held.hold()
    const leaf = box.findItemById('leaf')!
    leaf.fadeOut(3)
    // The fade would end after three ticks. Five are run, and `late` must still be missing because
    // the leaf was freed before.
    leaf.OnFadeDone = () => calls.push('late')
    base.removeHudItem(box)
    run(5)
    expect(calls).toEqual(['leaf 1', 'box 1'])
    expect([held.deadOut, held.getFather()]).toEqual([undefined, null])
    base.addHud(held)
    // Giving up the hold frees nothing while the item hangs in the tree. Only the removal that
    // follows does.
    held.release()
    expect(held.deadOut).toBeUndefined()
    base.removeHudItem(held)
    expect(calls.at(-1)).toBe('held 1')
  })

  it('refuses to make an item its own descendant', () => {
    const { base } = openHud()
    const box = base.addHud({ id: 'box', children: [{ id: 'in' }] })
    expect(() => box.findItemById('in')!.appendChild(box)).toThrow('box cannot hang in itself')
  })

  it('ends with its form: layers first, then the form', () => {
    const { hud, errors } = openHud()
    const calls: string[] = []
    const form = hud.addForm({
      type: '3dform',
      id: 'ixo-form',
      layers: [{ name: 'one', sort: 0, event: 1 }],
      OnFree: () => calls.push('form'),
    })
    form.getLayer('one').addHud({ OnFree: () => calls.push('item') })
    hud.removeForm(form)
    expect([calls, hud.findForm('ixo-form'), errors]).toEqual([['item', 'form'], null, []])
  })
})

describe('places', () => {
  // Each row maps the item's own point (10, 5) to the page. Scaled by 2 it is (20, 10), a quarter
  // turn makes that (-10, 20), and from (100, 100) it lands on (90, 120). Mirrored in a width of
  // 40, x becomes 40 - 10 = 30, hence 130.
  it.each<[string, ItemDesc, number[]]>([
    [
      'counts children from the anchor point',
      { pos: [100, 100], w: 40, h: 20, anchor_h: 1, anchor_v: 2 },
      [110, 105],
    ],
    [
      'scales and turns about it',
      { pos: [100, 100], w: 40, h: 20, anchor_h: 1, scale: 2, rot: Math.PI / 2 },
      [90, 120],
    ],
    ['mirrors within the rectangle', { pos: [100, 100], w: 40, h: 20, mirror_x: 1 }, [130, 105]],
    ['mirrors negative sizes', { pos: [100, 100], w: -40, h: 20 }, [130, 105]],
  ])('%s', (_name, desc, at) => {
    const { base } = openHud()
    const item = base.addHud(desc)
    expect(
      item
        .local2Scr([10, 5])
        .slice(0, 2)
        .map(n => Math.round(n * 1e6) / 1e6),
    ).toEqual(at)
  })
})

describe('the picture', () => {
  it('keeps the records of what has not changed', () => {
    const { hud, base, run } = openHud()
    const left = base.addHud({ id: 'left', children: [{ obj: { type: 'text', text: 'a' } }] })
    const right = base.addHud({ id: 'right', w: 10, children: [{ id: 'in', children: [{}] }] })
    run(2)
    const first = hud.picture()
    // Without a change the very same object comes back, so a reader can compare references to see
    // that nothing is new.
    expect(hud.picture()).toBe(first)
    right.findItemById('in')!.setPos([5, 0])
    const second = hud.picture()
    const items = (picture: typeof first) => picture.layers[1].items
    // The change lies deep in `right`: the branch beside it keeps its record, while the version of
    // the branch itself goes up by one.
    expect(items(second)[0]).toBe(items(first)[0])
    expect(items(second)[1].version).toBe(items(first)[1].version + 1)
    expect(items(second)[1].children[0].children[0].matrix[4]).toBe(5)
    left.setPos([3, 0])
    const [a, b] = [items(second)[0].children[0], items(hud.picture())[0].children[0]]
    // Moving an item renews its matrix but keeps its drawables.
    expect(b.drawables).toBe(a.drawables)
    expect(b.matrix[4]).toBe(3)
  })

  it('leaves out what is hidden and shows it as it has become meanwhile', () => {
    const { hud, base } = openHud()
    const box = base.addHud({ children: [{ id: 'a', display: 0, children: [{ id: 'b' }] }] })
    const shown = () => hud.picture().layers[1].items[0].children
    expect(shown()).toEqual([])
    box.setPos([10, 0])
    box.findItemById('b')!.setPos([1, 0])
    // Asking for a picture while the item is hidden must not make it miss the moves made
    // meanwhile: once shown, `b` stands at 10 + 1 = 11.
    expect(shown()).toEqual([])
    box.findItemById('a')!.setDisplay(1)
    expect(shown()[0].children[0].matrix[4]).toBe(11)
  })
})

// The `require` calls find the same things as the searches that may return null, but throw with
// the names of both sides when there is nothing to hand out.
it('what must be there is handed out, or named in an error', () => {
  const children: ItemDesc[] = [{ type: 'icon', id: 'a', obj: { type: 'box', id: 'fill' } }]
  const box = openHud().base.addHud({ id: 'box', children })
  expect(box.requireObj('fill')).toBe(box.requireItem('a').requireObj())
  expect(() => box.requireItem('b')).toThrow('the item "box" has no item "b"')
  expect(() => box.requireAni(0)).toThrow('has no animation 0')
})
