/*
 * Drives drawables through a whole interface and checks what they draw and what they report. The
 * show helper puts one item with one drawable on the base layer and swaps its hooks for recorders.
 * The tests then change the drawable, advance the clock with run, and compare the picture and the
 * recorded calls. Loading and reporting take ticks, so the number of ticks before an expectation
 * is part of what it checks.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { Drawable, DrawableDesc, DrawablePicture } from '../types.ts'

const ui = { spl: 'images/ui.spl' }

/** Opens an interface with one item that has this drawable. */
function show(obj: DrawableDesc) {
  const all = openHud()
  const item = all.base.addHud({ obj })
  const tracked: unknown[][] = []
  const drawable = item.getObj() as Drawable
  for (const hook of [
    'OnLoad',
    'OnValMark',
    'OnCashValMark',
    'onVideoLoadDone',
    'onVideoPlayDone',
  ] as const) {
    // The hook's name goes first in the record, so one list shows the order across different
    // hooks.
    drawable[hook] = (...args: unknown[]) => void tracked.push([hook, ...args])
  }
  // Undefined when the drawable draws nothing, since its list of pictures is then empty.
  const drawn = () => all.hud.picture().layers[1].items[0].drawables[0] as DrawablePicture | undefined
  const source = () => {
    const picture = drawn()
    // An image is drawn even without a source, so an empty source has to come out as undefined
    // here too.
    return picture?.kind === 'image' ? (picture.source.url ?? picture.source.sprite) : undefined
  }
  return { ...all, item, drawable, tracked, drawn, source }
}

describe('pictures', () => {
  it('keep the old one until the new one has come, and report the last request', () => {
    const { item, source, tracked, run, log } = show({ type: 'image', tex_url: 'images/a.png' })
    run(2)
    expect([source(), tracked, item.getW()]).toEqual(['images/a.png', [['OnLoad', 1]], 100])
    item.setTexURL('images/b.png')
    // Both requests are made before the next tick. The second replaces the first, so b.png is
    // never shown and only c.png is reported, which makes 2 calls in all.
    item.setTexURL('pool://images/c.png')
    run()
    expect(source()).toBe('images/a.png')
    run(2)
    expect([source(), tracked.length]).toEqual(['images/c.png', 2])
    item.setTexURL('images/a.png')
    // a.png has been loaded before, so it shows at once. Its report still goes through the clock,
    // which is why the count stays at 2 until the next ticks.
    expect([source(), tracked.length]).toEqual(['images/a.png', 2])
    run(2)
    expect(tracked.length).toBe(3)
    expect(log.filter(line => line.endsWith('a.png'))).toHaveLength(1)
  })
  it.each([
    ['an absent file', { type: 'image', tex_url: 'https://absent/1.jpg' }],
    ['an unknown sprite', { type: 'image', ...ui, image: 'absent' }],
  ] as const)('show nothing for %s and say so', (_name, desc) => {
    const { source, tracked, run } = show(desc)
    run(3)
    // Both cases end in a single OnLoad with 0, though by different ways: the file is requested
    // and fails, the sprite is refused before any request.
    expect([source(), tracked]).toEqual([undefined, [['OnLoad', 0]]])
  })
  it('are missed only while they load, and where they could be seen', () => {
    const { item, base, form, hud, run } = show({ type: 'image', tex_url: 'images/a.png' })
    hud.tick()
    const missed = (...changes: (() => void)[]) =>
      changes.map(change => {
        change()
        return hud.lacksPictures()
      })
    const layer = (on: 0 | 1) => () => form.getLayer('base').setDisplay(on)
    // No tick has passed, so the picture is still loading in both steps; only the layer's
    // visibility makes the difference.
    expect(missed(layer(0), layer(1))).toEqual([false, true])
    item.hold()
    expect(
      missed(
        () => base.removeHudItem(item),
        () => base.addHud(item),
      ),
    ).toEqual([false, true])
    expect(missed(() => run(2))).toEqual([false])
  })
  it('move through their sprites, once or again and again', () => {
    const frames = (loop: 0 | 1) => {
      const { run, drawn } = show({ type: 'sprite', spl: 'moving.spl', sprite: 'a', frame_speed: 1, loop })
      run(2)
      return Array.from({ length: 6 }, () => {
        run()
        const picture = drawn()
        return picture?.kind === 'image' ? picture.source.frame : null
      })
    }
    // The sprite has 4 frames and starts at 0, so the first recorded tick gives 1, and a looping
    // one goes from 3 back to 0.
    expect(frames(1)).toEqual([1, 2, 3, 0, 1, 2])
    expect(frames(0)).toEqual([1, 2, 3, 3, 3, 3])
  })
  it('lay layers and inner windows by the size of their item', () => {
    const { item, hud } = show({
      type: 'smart',
      layers: [
        { type: 'box', smtx: 10, smtw: 'FW-20', smth: 'FH/2' },
        { type: 'inner3x3', ...ui, image: 'a', inner_w: 20, inner_h: 10, inner_x: 'FW/2', inner_y: 30 },
      ],
    })
    item.setW(200)
    item.setH(60)
    hud.tick()
    // The slices draw nothing until their sheet has arrived, so its arrival is announced by hand.
    hud.loaded('images/ui.spl', true, 0, 0)
    const [box, frame] = hud.picture().layers[1].items[0].drawables
    // FW-20 gives 200 - 20 = 180 and FH/2 gives 60 / 2 = 30; y was left out and is 0.
    expect(box.rect).toEqual({ x: 10, y: 0, w: 180, h: 30 })
    // inner_x and inner_y give the centre of the window: 200 / 2 - 20 / 2 = 90 and 30 - 10 / 2 =
    // 25.
    expect(frame.kind === 'slices' && frame.inner).toEqual({ x: 90, y: 25, w: 20, h: 10 })
  })
})

describe('values', () => {
  it('count down a ring and report the marks in the order of time', () => {
    const { drawable, tracked, run, drawn } = show({ type: 'valbar', ...ui, image: 'ring', draw_mode: 1 })
    drawable.startTimer(1000, 1)
    // The later mark is set first, so the expected order can't come from the order of setting.
    drawable.setMark(0, 999, 'end')
    drawable.setMark(1, 500, 'half')
    run(31)
    const half = drawn()
    // 31 ticks of a sixtieth of a second are about 517 of the 1000 ms, which leaves a share of
    // 0.483.
    expect(half?.kind === 'value' && Math.round(half.share * 100)).toBe(48)
    run(60)
    expect(tracked.filter(([hook]) => hook === 'OnValMark')).toEqual([
      ['OnValMark', 1, 'half', 1],
      ['OnValMark', 0, 'end', 1],
    ])
  })
  it('report marks to hooks of their description, unless the marks are gone', () => {
    const { base, run } = openHud()
    const tracked: unknown[] = []
    const OnValMark = (index: number) => {
      tracked.push(index)
      // Clearing drops mark 1 even if its report is already queued, because Marks looks a mark up
      // again before it calls the hook.
      clock.clearMarks()
    }
    const clock = base.addHud({ obj: { type: 'timetext', OnValMark } })
    clock.setMark(0, 100, 0)
    clock.setMark(1, 101, 0)
    run(20)
    expect(tracked).toEqual([0])
  })
  // With time_mode 1 a started second counts as whole, so 60_001 gives 1:01, while 60_999 without
  // it gives 1:00. time_style 3 shows no hours: 3723 seconds are 62 minutes and 3 seconds.
  it.each([
    [{ time: 61_000, time_mode: 1 }, '1:01'],
    [{ time: 60_001, time_mode: 1 }, '1:01'],
    [{ time: 60_999 }, '1:00'],
    [{ time: 3_723_000, prefix: 'T ' }, 'T 1:02:03'],
    [{ time: 3_723_000, time_style: 3 }, '62:03'],
    [{ time: 59_100, time_style: 6, time_mode: 1 }, '60'],
  ])('write %j as %s', (fields, text) => {
    expect(show({ type: 'timetext', pause: 1, ...fields }).item.getText()).toBe(text)
  })
  it('stop a clock at 0, past every mark, also after a long sleep', () => {
    const { drawable, tracked, run, item } = show({ type: 'timetext', time: 5000, time_mode: 1 })
    drawable.setMark(0, 1000, 'a')
    drawable.setMark(1, 3000, 'b')
    // Leaves 4000 ms, still above both marks, so the jump itself passes none.
    drawable.addTime(-1000)
    run(400)
    expect([item.getText(), drawable.getTime()]).toEqual(['0:00', 0])
    // On the way down 3000 comes before 1000, hence b before a.
    expect(tracked.filter(([hook]) => hook === 'OnCashValMark').map(([, tag]) => tag)).toEqual(['b', 'a'])
  })
  it('let a number grow, follow and pass its marks upwards', () => {
    const desc = { value: 98, int_num: 3, val_mode: 3, show_mode: 2, val_speed: 0.5, val_factor: 0.3 }
    const { drawable, tracked, run, item } = show({
      type: 'valtext',
      ...desc,
      scroll_factor: 0.6,
      val_max: 100,
    })
    drawable.setMark(0, 100, 1)
    expect(item.getText()).toBe('098')
    // The value grows by 0.5 every 30 ticks, so 62 ticks hold two steps: 98 + 2 * 0.5 = 99.
    run(62)
    expect(drawable.getValue()).toBe(99)
    run(100)
    // val_max holds the value at 100, exactly where the mark lies. The shown number arrives there
    // once and stays, so there is one report.
    expect([item.getText(), tracked.filter(([hook]) => hook === 'OnCashValMark')]).toEqual([
      '100',
      [['OnCashValMark', 1, 1]],
    ])
  })
})

describe('clips', () => {
  it('go on after a pause, and begin again after their end', () => {
    const { drawable, drawn, hud } = show({ type: 'video', url: 'video/a.mp4' })
    const runs = () => {
      const picture = drawn()
      return picture?.kind === 'video' && [picture.playing, picture.runs]
    }
    drawable.play()
    drawable.pause()
    // A pause keeps the count of runs; only playing after the end raises it.
    expect(runs()).toEqual([false, 1])
    drawable.play()
    expect(runs()).toEqual([true, 1])
    // The interface finds the clip that ended by the key in its picture.
    hud.videoEnded(drawn()?.kind === 'video' ? (drawn() as { key: number }).key : 0)
    drawable.play()
    expect(runs()).toEqual([true, 2])
  })
  it('that cannot be played report their end all the same, looping ones nothing', () => {
    const once = show({ type: 'video', url: 'video/a.mp4' })
    once.drawable.play()
    once.run(4)
    expect(once.tracked).toEqual([['onVideoLoadDone'], ['onVideoPlayDone']])
    const again = show({ type: 'video', url: 'video/a.mp4', loop: 1 })
    again.drawable.play()
    again.run(4)
    // A looping clip has no end to report, and one that can't be played is no longer drawn.
    expect([again.tracked, again.drawn()]).toEqual([[], undefined])
  })
})
