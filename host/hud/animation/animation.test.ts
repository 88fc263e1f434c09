/*
 * Runs HUD animations tick by tick on a test page and compares what they do with values worked out
 * by hand. `setUp` puts one item at x 100, y 200 on the page with the animation under test; a test
 * starts that animation, advances the clock and reads either the item's own values or the drawn
 * picture. The tick of the start counts as 0, so after `run(n + 1)` an animation stands at step n.
 * Callbacks set flags or fill lists that are compared afterwards. The curve tests need no page and
 * call `share` directly.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { Animation, Item, ItemDesc, ItemPicture } from '../types.ts'
import { share } from './curves.ts'

const BOX: ItemDesc = { id: 'box', pos: [100, 200], w: 10, h: 10, obj: { type: 'box', color: [1, 0, 0, 1] } }
function setUp(ani: Record<string, unknown> & { type: string }, desc: ItemDesc = BOX) {
  const page = openHud()
  const add = (one: ItemDesc) => page.base.addHud(one)
  const item = add({ ...desc, anis: [ani] })
  const drawn = (): ItemPicture | undefined => {
    const base = page.hud.picture().layers.find(layer => layer.name === 'base')
    // Finds the item by its width of 10, so it gives undefined as soon as the item is not drawn,
    // and also for an item of another width.
    return base?.items.find(one => one.w === 10)
  }
  return { ...page, add, item, ani: item.getAni(0)!, drawn }
}
/** Ticks until the hook is called, counted from now. */
function ticksTo(page: { run(n?: number): void }, ends: { done: boolean }, most = 500) {
  // Runs up to `most` + 1 ticks, since tick 0 is run as well.
  for (let tick = 0; tick <= most; tick++) {
    // The tick in which the animation was started has the number 0.
    page.run(1)
    if (ends.done) return tick
  }
  // -1 cannot be mistaken for a tick number, so a callback that stays out fails the comparison.
  return -1
}

describe('curves', () => {
  // Each row holds the shares at ticks 5, 10 and 15 of 20. A missing or unknown curve number takes
  // the default branch, as 1 does: 1 - 0.75 ** 2 = 0.4375. Curve 5 passes 1 on its way and comes
  // back.
  it.each([
    [0, [0.25, 0.5, 0.75]],
    [1, [0.4375, 0.75, 0.9375]],
    [undefined, [0.4375, 0.75, 0.9375]],
    [99, [0.4375, 0.75, 0.9375]],
    [2, [0.0625, 0.25, 0.5625]],
    [3, [5 / 17.5, 10 / 17.5, 15 / 17.5]],
    [5, [0.8174, 1.0877, 1.0641]],
    [7, [0.1464, 0.5, 0.8536]],
  ])('curve %s', (curve, shares) => {
    expect([5, 10, 15].map(tick => share(curve, tick, 20))).toEqual(shares.map(s => expect.closeTo(s, 4)))
    expect(share(curve, 20, 20)).toBe(1)
  })
  it('the linear curve brakes over its last five ticks', () => {
    // With 20 ticks the braking distance formula gives 17.5, so an even step is 10/175. The last
    // five steps shrink to 9, 7, 5, 3 and 1 parts of 175. Index 14 is the step from tick 14 to 15,
    // the last even one.
    const steps = Array.from({ length: 20 }, (_, i) => share(3, i + 1, 20) - share(3, i, 20))
    expect(steps[14]).toBeCloseTo(steps[0])
    for (let i = 16; i < 20; i++) expect(steps[i]).toBeLessThan(steps[i - 1])
  })
})

describe('moves', () => {
  // The columns are the description's extra fields, the time passed to the start, and the tick in
  // which the end is reported. With both times 0 the item jumps within the start call, but `step`
  // ends a run no earlier than tick 1.
  it.each([
    ['a given time', {}, 7, 7],
    ['time 0: the own time', { ani_time: 15 }, 0, 15],
    ['time 0 without an own time', {}, 0, 10],
    ['an own time of 0: at once, told a tick later', { ani_time: 0 }, 0, 1],
  ])('%s', (_name, fields, time, expected) => {
    const page = setUp({ type: 'std', ...fields })
    const end = { done: false }
    // The position is checked inside the callback, because the item must already stand at its
    // target when the script is told.
    page.ani.OnAniDone = () => {
      end.done = true
      expect(page.item.getPos()).toEqual([300, 200, 0])
    }
    page.ani.startAniEx([300, 200], 1, 1, time, 0)
    if (expected === 1) expect(page.item.getPos()[0]).toBe(300)
    expect(ticksTo(page, end)).toBe(expected)
  })
  it('chains of 10 and 2 ticks keep step', () => {
    const page = setUp({ type: 'std' })
    const ends: number[] = []
    let tick = 0
    let far = false
    // The callback starts the next run in the very tick in which the last one ended, so no tick is
    // lost between them. One round takes 10 + 2 = 12 ticks, and the 100th round ends at 1200; any
    // drift would show there.
    page.ani.OnAniDone = () => {
      ends.push(tick)
      far = !far
      page.ani.startAniEx([far ? 50 : 0, 0], 1, 1, far ? 2 : 10)
    }
    page.ani.startAniEx([0, 0], 1, 1, 10)
    for (; tick <= 1200; tick++) page.run(1)
    expect(ends.slice(0, 4)).toEqual([10, 12, 22, 24])
    expect(ends.at(-1)).toBe(1200)
  })
  it('pauses the start of this tick, else the next one, once', () => {
    const page = setUp({ type: 'std' })
    const end = { done: false }
    page.ani.OnAniDone = () => {
      end.done = true
    }
    // A pause set before the start is stored until that start uses it up; one set after it in the
    // same tick moves the running start. Both give 4 + 5 = 9 ticks, and the later start without a
    // pause takes 5 again.
    const run = (pauseFirst: boolean) => {
      end.done = false
      if (pauseFirst) page.ani.setPause(4)
      page.ani.startAniEx([0, 0], 1, 1, 5)
      if (!pauseFirst) page.ani.setPause(4)
      return ticksTo(page, end)
    }
    expect([run(true), run(false)]).toEqual([9, 9])
    end.done = false
    page.ani.startAniEx([0, 0], 1, 1, 5)
    expect(ticksTo(page, end)).toBe(5)
  })
  it('repeats from start to start, never cut short, each from the first pose', () => {
    const page = setUp({ type: 'std' })
    const places: number[] = []
    page.ani.startAniEx([104, 200], 1, 1, 4, 0)
    // The interval counts from start to start: 4 ticks of movement, one more tick at rest, then
    // the first pose again in tick 6.
    page.ani.setRepeat(-1, 6)
    for (let i = 0; i < 14; i++) {
      page.run(1)
      places.push(page.item.getPos()[0] - 100)
    }
    expect(places).toEqual([0, 1, 2, 3, 4, 4, 0, 1, 2, 3, 4, 4, 0, 1])
    // An interval of 2 is shorter than the run of 4, so the next run counts from the tick in which
    // this one ends. That tick still shows 104, and the following one is already step 1 of the new
    // run, at 101.
    page.ani.setRepeat(-1, 2)
    page.run(3)
    expect(page.item.getPos()[0]).toBe(104)
    page.run(1)
    expect(page.item.getPos()[0]).toBe(101)
    let ends = 0
    page.ani.OnAniDone = () => ends++
    // No repeats are left now, so the current run goes on to its target and reports once.
    page.ani.setRepeat(0, 0)
    page.run(50)
    expect([page.item.getPos()[0], ends]).toEqual([104, 1])
  })
  it('a new start replaces a running one, which never reports', () => {
    const page = setUp({ type: 'std' })
    let ends = 0
    page.ani.OnAniDone = () => ends++
    page.ani.startAniEx([200, 200], 1, 1, 10, 0)
    page.run(6)
    // The new run starts where the old one stood, at 150 after 5 of 10 steps. Its target is that
    // same place, so only scale and alpha change: one step of 10 from 1 towards 0.5 gives 0.95.
    page.ani.startAniEx([150, 200], 0.5, 0, 10, 0)
    page.run(2)
    expect(page.item.getPos()[0]).toBe(150)
    expect(page.item.getScale()[0]).toBeCloseTo(0.95)
    page.run(30)
    expect(ends).toBe(1)
  })
  it('a spring closes its share each tick when no time is given', () => {
    const page = setUp({ type: 'std', ani_spring: 0.5 })
    const end = { done: false }
    page.ani.OnAniDone = () => {
      end.done = true
    }
    // Half of the remaining 8 is closed in the first step, giving 104. Halving alone would not
    // reach 108 exactly, so the last check needs the run to end on the target itself.
    page.ani.startAniEx([108, 200], 1, 1, 0)
    page.run(2)
    expect(page.item.getPos()[0]).toBe(104)
    expect(ticksTo(page, end)).toBeLessThan(6)
    expect(page.item.getPos()[0]).toBe(108)
  })
  it('counts targets from the place when asked to', () => {
    const page = setUp({ type: 'std', pos_mode: 1 })
    // With `pos_mode` 1 the target is added to the place: 100 + 5 and 200 + 5. A null target in
    // the second start leaves the position alone.
    page.ani.startAniEx([5, 5], 1, 1, 3)
    page.run(4)
    expect(page.item.getPos()).toEqual([105, 205, 0])
    page.ani.startAniEx(null, 2, 1, 3)
    page.run(4)
    expect([page.item.getPos()[0], page.item.getScale()[0]]).toEqual([105, 2])
  })
})

/**
 * Names for single steps, so that a table row can spell a sequence such as 'out hide'. The steps
 * of a row all happen in the same tick.
 */
const acts: Record<string, (item: Item, ani: Animation) => void> = {
  in: (_, ani) => ani.fadeIn(5),
  out: (_, ani) => ani.fadeOut(5),
  stop: (_, ani) => ani.stop(),
  hide: item => item.setDisplay(0),
  show: item => item.setDisplay(1),
  takeOff: (item, ani) => item.removeAni(ani),
}

describe('fades', () => {
  const fade = { type: 'std', play_mode: 1, fade_pos: [40, 0], fade_scale: 0.5, fade_alpha: 0 }
  // Gives the drawn x, the horizontal scale and the alpha, or undefined when the item is not
  // drawn. `getPos` would not do, as a fade changes the pose and not the item's own place.
  const shown = (page: ReturnType<typeof setUp>) => {
    const drawn = page.drawn()
    return drawn && [drawn.matrix[4], drawn.matrix[0], drawn.alpha]
  }

  it('comes from the faded pose, goes there, and is whole again', () => {
    const page = setUp(fade, { ...BOX, display: 0 })
    const ends: (string | number)[] = []
    page.item.OnFadeDone = show => ends.push('item', show)
    page.ani.fadeIn(10, 0)
    expect(page.item.getDisplay()).toBe(1)
    expect(shown(page)).toEqual([140, 0.5, 0])
    page.run(6)
    expect(shown(page)).toEqual([120, 0.75, 0.5])
    page.run(4)
    expect([ends, page.ani.isFading()]).toEqual([[], 1])
    page.run(1)
    expect([ends, page.ani.isFading()]).toEqual([['item', 1], 0])
    // Once the animation has its own `OnFadeDone`, the item's callback is no longer called, so the
    // fade-out adds only the 'ani' entry.
    page.ani.OnFadeDone = show => ends.push('ani', show)
    page.ani.fadeOut(10, 0)
    page.run(10)
    expect([page.item.getDisplay(), page.ani.isFading()]).toEqual([1, 2])
    page.run(1)
    expect([page.item.getDisplay(), page.drawn(), ends]).toEqual([0, undefined, ['item', 1, 'ani', 0]])
    // The finished fade-out leaves nothing behind in the pose, so showing the item again brings it
    // back whole.
    page.item.setDisplay(1)
    expect(shown(page)).toEqual([100, 1, 1])
  })
  it('turns back from where it is', () => {
    const page = setUp(fade)
    page.ani.fadeOut(10, 0)
    page.run(6)
    page.ani.fadeIn(10, 0)
    // The fade-in begins at the half-faded pose, not at the full offset of 40. Five steps later
    // half of the remaining 20 is gone, which leaves 110.
    expect(shown(page)).toEqual([120, 0.75, 0.5])
    page.run(6)
    expect(shown(page)).toEqual([110, 0.875, 0.75])
  })
  it('waits unseen, and ends the other fades of its item', () => {
    const page = setUp(fade)
    const other = page.item.getAni(page.item.addNewAni({ type: 'std', play_mode: 1 }))!
    let ends = 0
    other.OnFadeDone = () => ends++
    other.fadeOut(5)
    // Starting this fade stops the other one without a report, which is why `ends` stays 0.
    page.ani.fadeIn(5)
    page.ani.setPause(3)
    expect([page.drawn(), other.isFading()]).toEqual([undefined, 0])
    page.run(3)
    expect(page.drawn()).toBeUndefined()
    page.run(1)
    expect(page.drawn()).toBeDefined()
    page.run(20)
    expect(ends).toBe(0)
  })
  // Hiding the item lets a fade run on and report, and a finished fade-in does not show the item
  // again. Showing it during a fade-out, stopping or taking the animation off cancels the fade
  // silently and leaves the item displayed.
  it.each([
    ['fade-out of a hidden item', 'hide out', [0], 0],
    ['hidden while it fades out', 'out hide', [0], 0],
    ['hidden while it fades in', 'in hide', [1], 0],
    ['shown while it fades out', 'out show', [], 1],
    ['stopped', 'out stop', [], 1],
    ['taken off', 'out takeOff', [], 1],
  ])('%s', (_name, steps, reports, display) => {
    const page = setUp(fade)
    const ends: number[] = []
    page.ani.OnFadeDone = show => ends.push(show)
    for (const step of steps.split(' ')) acts[step](page.item, page.ani)
    page.run(10)
    expect([ends, page.item.getDisplay()]).toEqual([reports, display])
  })
  it('runs and reports without a parent, and not for a freed item', () => {
    const page = setUp(fade)
    let ends = 0
    page.ani.OnFadeDone = () => ends++
    // The extra hold keeps the item alive after its parent lets go of it; the release further down
    // frees it in the middle of a fade.
    page.item.hold()
    page.base.removeHudItem(page.item)
    page.ani.fadeIn(5)
    page.run(10)
    expect(ends).toBe(1)
    page.ani.fadeOut(5)
    page.item.release()
    page.run(10)
    expect(ends).toBe(1)
  })
  it('puts the item at its new place with the next start', () => {
    const page = setUp(fade)
    page.ani.setFadeInPos([300, 0])
    page.ani.setFadePos([10, 0])
    page.ani.fadeIn(10, 0)
    // The fade-in first moves the item to 300 and then adds the offset of 10.
    expect(shown(page)?.[0]).toBe(310)
    // This is a place in the parent, not an offset: from 300 to 0, half of the way is 150.
    page.ani.setFadeOutPos([0, 0])
    page.run(11)
    page.ani.fadeOut(10, 0)
    page.run(6)
    expect(shown(page)?.[0]).toBe(150)
  })
})

describe('transforms and others', () => {
  // Each row gives the arguments of `startAni`, the ticks to run and the third channel's value. 21
  // ticks make 20 steps of 0.1, which is 2. By `bounceTime` a rise of 10 ticks has settled after
  // 32, well before 60.
  it.each([
    ['stands at the value', [0, [0, 0, 2], 0], 1, 2],
    ['goes evenly', [3, [0, 0, 1], 10], 6, 0.5],
    ['slows down', [1, [0, 0, 1], 10], 6, 0.75],
    ['adds its step without end', [2, [0, 0, 0.1], 0], 21, 2],
    ['springs up', [4, [0, 0, 1], 10], 11, 1],
    ['and back to where it was', [4, [0, 0, 1], 10], 60, 0],
  ] as const)('%s', (_name, [kind, value, ticks], after, expected) => {
    const page = setUp({ type: 'tmfx', mode: 'rotate' })
    page.ani.startAni(kind, value, ticks)
    page.run(after)
    expect(page.ani.getCurValue()[2]).toBeCloseTo(expected)
  })
  it('swings between its limits', () => {
    const page = setUp({ type: 'tmfx', mode: 0 })
    page.ani.setFilter(1)
    page.ani.setMinLimit(0, [-10, 0, 0])
    page.ani.setMaxLimit(0, [30, 0, 0])
    // At a quarter turn filter 1 reaches the upper limit, 100 + 30, and filter 2 adds nothing. The
    // movement shows only in the picture; the item's own place stays 100.
    page.ani.setCurValue([Math.PI / 2, 0, 0])
    expect(page.drawn()?.matrix[4]).toBeCloseTo(130)
    page.ani.setFilter(2)
    expect(page.drawn()?.matrix[4]).toBeCloseTo(100)
    expect(page.item.getPos()[0]).toBe(100)
  })
  it('flashes between two tints and gives the own one back', () => {
    const page = setUp({ type: 'flash', color: [0, 0, 1, 1], speed: 1, play: 1 })
    const tint = () => page.drawn()?.drawables[0].tint
    page.run(31)
    expect(tint()).toEqual([0, 0, 1, 1])
    page.ani.stop()
    expect(tint()).toEqual([1, 0, 0, 1])
  })
  it('links follow by page, hold their limits and vanish with their item', () => {
    const page = setUp({ type: 'link' })
    const frame = page.add({ pos: [50, 50], scale: 2, children: [{ id: 'dot', pos: [10, 10] }] })
    page.ani.startAni(frame.findItemById('dot')!, [0, 5])
    // The dot lies at 50 + 2 * 10 = 70 on the page, and the link adds its offset of 5 to y.
    expect(page.item.getPos()).toEqual([70, 75, 0])
    page.ani.setMaxPos([80, 1000])
    page.ani.setSpring(0.5)
    frame.setPos([150, 50])
    page.run(2)
    // The limit applies to the target before the spring does: the dot is now at 170, the target is
    // held at 80, and half of the way from 70 gives 75.
    expect(page.item.getPos()[0]).toBe(75)
    frame.setDisplay(0)
    page.run(1)
    expect(page.drawn()).toBeUndefined()
  })
  it('changes sizes and windows', () => {
    const page = setUp({ type: 'size' })
    page.ani.startSize(30, 50, 4, 0)
    page.run(3)
    expect([page.item.getW(), page.item.getH()]).toEqual([20, 30])
    const picture = page.add({ obj: { type: 'image', tex_url: 'a.png' } })
    const run = picture.startUVAni(1, 0, -1, 0, 0, 10, -1, 20)
    page.run(6)
    // The window slides from 1 to -1 and passes 0 at tick 5 of 10. With a repeat every 20 ticks,
    // tick 25 is the same point of the second run.
    expect(picture.getTexUVWH()).toEqual([0, 0, 1, 1])
    page.run(20)
    expect(picture.getTexUVWH()).toEqual([0, 0, 1, 1])
    // A second window animation on the same item gives back the same object instead of a new one.
    expect(picture.startUVWHAni([0, 0, 0.5, 0.5], 10, 0)).toBe(run)
    page.run(11)
    expect(picture.getTexUVWH()).toEqual([0, 0, 0.5, 0.5])
  })
})
