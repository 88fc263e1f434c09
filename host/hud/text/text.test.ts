/*
 * Checks where letters, objects and taps of a text end up, by adding items to a HUD from the
 * fixture and reading numbers back from its picture or the item's getters. `show` puts one text on
 * the page, replaces it with rich runs if there are some, and lets the HUD run; `lines` then
 * reduces the picture to text, x and y. The expected numbers follow from the fixture's letter
 * widths, so a change of these, of the font size or of the line distance shifts many of them.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { DrawablePicture, Item, ItemDesc, TextDesc, TextRun } from '../types.ts'

type TextPicture = DrawablePicture & { kind: 'text' }

/** Letters are 10 wide at size 20, Chinese ones 20, a blank 5. */
function show(text: Partial<TextDesc>, box: ItemDesc = {}, runs?: TextRun[]) {
  const { hud, base, run, errors } = openHud()
  const item = base.addHud({ ...box, obj: { font_size: 20, ...text, type: 'text' } })
  if (runs) item.setTextEx(runs)
  run(2)
  // A function, so that each call reads the HUD's present picture; a test can run on and look
  // again.
  const picture = () => hud.picture().layers[1].items[0].drawables[0] as TextPicture | undefined
  return { item, picture, run, errors, base }
}
const lines = (picture: TextPicture | undefined) =>
  picture?.lines.map(line => [line.text, line.x, line.y]) ?? []

describe('plain text', () => {
  // Lines of plain text lie 1.2 × 20 = 24 apart. With `l_space` 6 that is 30, and the empty line
  // counts too, so "c" lies at 60. "字。" stays one unit of 40: after "中文" it would reach 80 of 60,
  // so both characters move down.
  it.each<[string, Partial<TextDesc>, ItemDesc, unknown[]]>([
    [
      'breaks at \\n',
      { text: 'ab\n\nc', l_space: 6 },
      {},
      [
        ['ab', 0, 0],
        ['c', 0, 60],
      ],
    ],
    ['does not wrap by itself', { text: 'one two' }, { w: 30, h: 20 }, [['one two', 0, 0]]],
    [
      'wraps at blanks',
      { text: 'one two three', wrap: 1 },
      { w: 70, h: 99 },
      [
        ['one two', 0, 0],
        ['three', 0, 24],
      ],
    ],
    [
      'wraps Chinese before its closing signs',
      { text: '中文字。好', wrap: 1 },
      { w: 60, h: 99 },
      [
        ['中文', 0, 0],
        ['字。好', 0, 24],
      ],
    ],
    [
      'breaks long words where it must',
      { text: 'abcdefg', wrap: 1 },
      { w: 40, h: 99 },
      [
        ['abcd', 0, 0],
        ['efg', 0, 24],
      ],
    ],
    ['aligns in its rectangle', { text: 'ab', align_h: 2, align_v: 1 }, { w: 100, h: 50 }, [['ab', 80, 15]]],
    ['ends with dots', { text: 'abcdefg', dotcut: 1 }, { w: 50, h: 20 }, [['ab...', 0, 0]]],
    [
      'ends the last line that fits',
      { text: 'abc def ghi', wrap: 1, dotcut: 1 },
      { w: 50, h: 44 },
      [
        ['abc', 0, 0],
        ['de...', 0, 24],
      ],
    ],
    [
      'pads with blanks as wide as digits',
      { text: 'a   b' },
      {},
      [
        ['a', 0, 0],
        ['b', 40, 0],
      ],
    ],
  ])('%s', (_name, text, box, expected) => {
    // Dots are 10 wide here, so "ab..." fills 50 exactly. A height of 44 holds two lines, 24 + 20,
    // which is why the second one gets the dots.
    expect(lines(show(text, box).picture())).toEqual(expected)
  })

  it('measures at once, also hidden and with new texts', () => {
    const { item } = show({ text: 'abc', c_space: -3 }, { display: 0 })
    // `c_space` counts between letters but not after the last: 3 × 10 - 2 × 3 = 24, and five
    // digits give 50 - 12 = 38.
    expect([item.getTextW(), item.getW(), item.getTextH()]).toEqual([24, 24, 20])
    item.setText(12345)
    expect([item.getText(), item.getTextW(), item.getW()]).toEqual(['12345', 38, 38])
    item.setText(null)
    expect([item.getText(), item.getW()]).toEqual(['', 0])
  })

  it('is as high as its lines at the width that it gets', () => {
    const { base } = openHud()
    const box = base.addHud({
      w: 70,
      children: [{ id: 'a', w: 'FW', obj: { type: 'text', wrap: 1, font_size: 20, text: 'one two three' } }],
    })
    // The heights are read right after `setW`, without a tick between. At 70 there are two lines,
    // 24 + 20 = 44. At 40 "three" is too long and breaks into "thre" and "e", which makes four
    // lines: 3 × 24 + 20 = 92.
    const heights = [70, 40, 200].map(w => {
      box.setW(w)
      return box.findItemById('a')!.getH()
    })
    expect(heights).toEqual([44, 92, 20])
  })

  it('shrinks to fit, alone or alike in a key', () => {
    const fit = { type: 'text', font_size: 20, fit_scale: 1 } as const
    const { item, picture } = show({ text: 'abcdefghij', fit_scale: 1 }, { w: 50, h: 20 })
    // Ten letters need 100 at size 20, so a width of 50 halves the size.
    expect([picture()!.lines[0].size, item.getTextW()]).toEqual([10, 50])
    const { hud, base } = openHud()
    const key = base.addHud({
      type: 'key',
      state_up: { ...fit, text: 'abcdefghij', fit_scale_sync: 1 },
      w: 80,
      h: 20,
      children: [{ w: 80, h: 20, obj: { ...fit, text: 'ab', fit_scale_sync: 1 } }],
    })
    // Reads the size of the child's "ab", which would fit at 20 by itself. It follows the key's
    // longer text: 80 / 100 × 20 = 16, then 80 / 200 × 20 = 8.
    const size = () => {
      const [drawn] = hud.picture().layers[1].items[0].children[0].drawables
      return (drawn as TextPicture).lines[0].size
    }
    expect(size()).toBe(16)
    key.getObj()!.setText('abcdefghijabcdefghij')
    expect(size()).toBe(8)
  })
})

describe('rich text', () => {
  const star: TextRun = {
    obj: { type: 'image', spl: 'images/ui.spl', image: 'star' },
    oh: 48,
    dw: 48,
    ow: 32,
  }
  it('puts objects in the line and lines 20 apart', () => {
    // `ow` is the advance and `dw` the drawn width, so the second star starts at 32 and overlaps
    // the first, and the line is 64 wide, not 80.
    const runs: TextRun[] = [star, { ...star, l_end: 1 }, { t: 'ab' }, { t: ['cd'], size: 40, av: 1 }]
    const { item, picture } = show({}, {}, runs)
    const drawn = picture()!
    expect(drawn.objects.map(({ rect }) => [rect.x, rect.y, rect.w, rect.h])).toEqual([
      [0, 0, 48, 48],
      [32, 0, 48, 48],
    ])
    // Both texts stand on the baseline of the larger one.
    expect(drawn.lines.map(line => [line.text, line.x, Math.round(line.y), line.size])).toEqual([
      ['ab', 0, 86, 20],
      ['cd', 20, 68, 40],
    ])
    expect([item.getTextW(), item.getTextH()]).toEqual([64, 108])
  })
  // A wrapped line of rich text is followed at 1.2 font sizes, 24, but one ended by `l_end` at its
  // height plus 20, so 40. `line_h` replaces either distance. The blank of "ab " stays because
  // "cd" follows it in the same line, while the one before "ef" is trimmed at the wrap.
  it.each<[string, TextRun[], unknown[]]>([
    [
      'wraps at the width',
      [{ t: 'ab ' }, { t: 'cd ef' }],
      [
        ['ab ', 0, 0],
        ['cd', 25, 0],
        ['ef', 0, 24],
      ],
    ],
    [
      'takes the distance from line_h',
      [{ t: 'ab', l_end: 1, line_h: 22 }, { t: 'cd' }],
      [
        ['ab', 0, 0],
        ['cd', 0, 22],
      ],
    ],
    [
      'centres one line',
      [{ t: 'ab', ah: 1, l_end: 1 }, { t: 'cd' }],
      [
        ['ab', 15, 0],
        ['cd', 0, 40],
      ],
    ],
  ])('%s', (_name, runs, expected) => {
    expect(lines(show({}, { w: 50, h: 100 }, runs).picture())).toEqual(expected)
  })
  it('gives a run its own taps', () => {
    const { base, hud } = openHud()
    const taps: string[] = []
    const item = base.addHud({ w: 200, h: 40, ui_event: 1, obj: { type: 'text', font_size: 20 } })
    item.setTextEx([{ t: 'abc' }, { t: 'def', OnClick: () => taps.push('def') }])
    // "abc" covers 0 to 30 and "def" 30 to 60. The last press lies inside the item but beyond its
    // text, so it must not reach the run.
    for (const x of [10, 40, 70]) {
      hud.press(0, x, 10)
      hud.lift(0, x, 10)
      hud.tick()
    }
    expect(taps).toEqual(['def'])
  })
})

describe('picture fonts', () => {
  it('draws runs of sprites, and what they lack in letters', () => {
    const { hud, base, run } = openHud()
    // The segment maps ten characters from "0" on to sprites from "b" on, so "2" is "d" and "3" is
    // "e". It has none for ":".
    hud.font.loadSplFont(10, 1, 40, { spl: 'images/font.spl', segs: [{ s: '0', n: 10, img: 'b' }] })
    const item = base.addHud({
      obj: { type: 'text', font: 'c10', font_size: 20, text: '2:3', color: [1, 0, 0] },
    })
    run(2)
    const drawn = hud.picture().layers[1].items[0].drawables[0] as TextPicture
    expect(
      drawn.objects.map(one => one.kind === 'image' && [one.source.sprite, one.rect.x, one.rect.w]),
    ).toEqual([
      ['d', 0, 20],
      ['e', 30, 20],
    ])
    expect(drawn.objects[0].tint).toEqual([1, 0, 0])
    // The colon is set as a letter 10 wide between two sprites of 20, so the second sprite starts
    // at 30 and the text is 50 wide.
    expect([lines(drawn), item.getTextW()]).toEqual([[[':', 20, 0]], 50])
  })
})

describe('a text that types itself', () => {
  it('shows letter after letter, then reports once', () => {
    const { item, picture, run } = show({ text: 'abc' })
    const done: number[] = []
    ;(item as Item & { getObj(): { OnReadDone?(): void } }).getObj()!.OnReadDone = () => done.push(1)
    item.startRead()
    // Samples the text after each of eight runs. Nothing shows for the first two, hence the
    // fallback to an empty string; then a letter is added every second time.
    const seen = Array.from({ length: 8 }, () => {
      run()
      return picture()?.lines[0]?.text ?? ''
    })
    expect([seen, done]).toEqual([['', '', 'a', 'a', 'ab', 'ab', 'abc', 'abc'], [1]])
  })
})
