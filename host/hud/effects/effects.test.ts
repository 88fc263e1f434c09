/*
 * Drives HUD effects through a page opened by the fixture and checks what ends up in its picture.
 * `setUp` puts one item on the page and registers one effect definition; a test then starts the
 * effect, advances the clock with `page.run` and counts or measures the sprites and ribbons drawn.
 * The tick in which an effect starts moves nothing, so the runs are one more than the steps its
 * parts make. The expected numbers follow from emitter rates, lifetimes and path lengths, so a
 * changed default or order within a step shifts them.
 */
import { describe, expect, it } from 'vitest'
import { openHud } from '../fixture.ts'
import type { EffectDesc, ItemDesc, RibbonPicture, SpritePicture } from '../types.ts'

/**
 * The middle is `pos` plus half the scaled size: 100 + 100 * 2 / 2 = 200 and 200 + 50 * 2 / 2 =
 * 250.
 */
const BOX: ItemDesc = { pos: [100, 200], w: 100, h: 50, scale: 2 }
/** A box whose middle lies at 200, 250 on the page. */
function setUp(...elements: ({ type: string } & Record<string, unknown>)[]) {
  const page = openHud()
  const effects = page.form.getEffects()
  const item = page.base.addHud(BOX)
  const id = effects.addEffectDef({ name: 'test', elements })
  const flying = () => page.hud.picture().particles
  return {
    ...page,
    effects,
    item,
    id,
    flying,
    sprites: (): SpritePicture[] => flying().flatMap(one => [...one.sprites]),
    ribbon: (): RibbonPicture | undefined => flying().flatMap(one => [...one.ribbons])[0],
  }
}
/**
 * Lets out 512 / 256 = 2 particles a tick for 4 ticks, 8 in all, each living 10 ticks. There is no
 * speed, so they stay where they spawn unless a test adds one.
 */
const SPARK = {
  type: 'emitter',
  emitter_life: 4,
  item_count: 512,
  item_life_min: 10,
  item_life_max: 10,
  scale_min: 1,
  scale_max: 1,
  scale_end: 1,
  items: [{ spl: 'fx.spl', name: 'dot' }],
}

it('definitions count up, and the newest of a name is found', () => {
  const effects = openHud().form.getEffects()
  const def = (name: string): EffectDesc => ({ name, elements: [] })
  // A list returns the number of its first definition, so `a` and `b` get 0 and 1, and the second
  // `a` gets 2.
  expect(effects.addEffectDef([def('a'), def('b')])).toBe(0)
  expect(effects.addEffectDef(def('a'))).toBe(2)
  expect(['a', 'b', 'c'].map(name => effects.getEffectDef(name))).toEqual([2, 1, -1])
})

describe('emitters', () => {
  // Each row gives extra fields, the steps made and the sprites then alive. 32 / 256 is an eighth
  // a tick, so 81 steps give 10; 2304 / 256 = 9 over 5 ticks gives 45; 128 chips over 50 ticks are
  // 2.56 a tick and must still add up to 128. A wait of 3 uses up three steps, so the first
  // particle comes in the fourth.
  it.each([
    [
      'one in eight ticks',
      { emitter_life: -1, item_count: 32, item_life_min: 500, item_life_max: 500 },
      81,
      10,
    ],
    ['nine a tick', { emitter_life: 5, item_count: 2304 }, 6, 45],
    ['chips one by one', { emitter_life: 50, item_count: 128, item_type: 4, item_life_min: 99 }, 60, 128],
    ['after a while', { wait: 3, emitter_life: 1, item_count: 256 }, 3, 0],
    ['after a while, then', { wait: 3, emitter_life: 1, item_count: 256 }, 4, 1],
    ['they die', { item_life_max: 10 }, 30, 0],
  ])('%s', (_name, fields, ticks, count) => {
    // The longer maximum life stands before `fields`, so that a row can still set its own, as the
    // last one does to see its particles die.
    const page = setUp({ ...SPARK, item_life_max: 99, ...fields })
    page.effects.addEffectOn(page.id, page.item)
    // Nothing moves in the tick in which the effect starts.
    page.run(1 + ticks)
    expect(page.sprites().length).toBe(count)
  })
  it('fly from the middle of the item, slow down, fall, grow and fade', () => {
    const page = setUp({
      ...SPARK,
      emitter_life: 1,
      item_count: 256,
      speed_min: 8,
      speed_max: 8,
      intertia: 0.5,
      gravity: [0, 1, 0],
      scale_end: 3,
      fade_out: 1,
      rot_min: 128,
      rot_max: 128,
    })
    page.effects.addEffectOn(page.id, page.item, [5, 0, 0])
    page.run(2)
    const [born] = page.sprites()
    expect([born.x, born.y, born.w, born.tint[3]]).toEqual([205, 250, 40, 1])
    expect(born.turn).toBeCloseTo(Math.PI / 2)
    // Two drifts follow: the speed of 8 is halved to 4 and then 2, while the fall is 1 and then 1
    // * 0.5 + 1 = 1.5. At age 2 of 10 the share is 0.2, which takes the scale from 1 to 1.4 and
    // alpha from 1 to 0.8.
    page.run(2)
    const [later] = page.sprites()
    expect([later.x, later.y]).toEqual([205 + 4 + 2, 250 + 1 + 1.5])
    expect(later.w).toBeCloseTo(40 * 1.4)
    expect(later.tint[3]).toBeCloseTo(0.8)
  })
  it.each([
    [0, 200],
    [1, 300],
  ])('pos_mode %i: stays or follows its item', (pos_mode, x) => {
    const page = setUp({ ...SPARK, emitter_life: 1, item_count: 256, pos_mode })
    page.effects.addEffectOn(page.id, page.item)
    page.run(2)
    // Only the item can move the particle here: the middle goes from x 200 to 300, while in mode 0
    // the particle keeps the page position it was born at.
    page.item.setPos([200, 200])
    page.run()
    expect(page.sprites()[0].x).toBe(x)
  })
  it('ends with its item or by its tag; live particles finish; hidden items show nothing', () => {
    const page = setUp({ ...SPARK, emitter_life: -1, render_with_obj: 1 })
    const running = page.effects.addEffectOn(page.id, page.item)
    page.run(4)
    expect([page.flying()[0].layer, typeof page.flying()[0].after]).toEqual(['base', 'number'])
    page.item.setDisplay(0)
    page.run()
    expect(page.flying()).toEqual([])
    page.item.setDisplay(1)
    const tag = page.effects.getEffectTag(running)
    // A wrong tag must leave the effect running: the 20 sprites are 2 a tick times the 10 ticks
    // that each one lives.
    page.effects.endEffect(running, tag + 1)
    page.run(20)
    expect(page.sprites().length).toBe(20)
    // Nothing new is born from here on, so 5 ticks later half of the 20 are left.
    page.effects.endEffect(running, tag)
    page.run(5)
    expect(page.sprites().length).toBeLessThan(15)
    page.run(10)
    // The ended run has freed its number, so the new one gets the same number and differs only in
    // its higher tag.
    const next = page.effects.addEffectOn(page.id, page.item)
    expect([next, page.effects.getEffectTag(next) > tag]).toEqual([running, true])
    page.run(5)
    // Removing the item ends the effect as `endEffect` does: particles on their way are still
    // drawn until their life is over.
    page.base.removeHudItem(page.item)
    page.run(2)
    expect(page.sprites().length).toBeGreaterThan(0)
    page.run(12)
    expect(page.flying()).toEqual([])
  })
  it('all homing particles reach their target', () => {
    const page = setUp(
      {
        ...SPARK,
        item_type: 4,
        emitter_life: 50,
        item_count: 128,
        item_life_min: 100,
        item_life_max: 150,
        pre_trace_time: 60,
        radius_max: 5,
        angle_h_max: 512,
        speed_min: 1,
        speed_max: 6,
        intertia: 0.97,
        trace_type: 1,
        acc_speed: 0.1,
        tgt_speed: 40,
        rot_speed: 0.1,
        easy_speed_factor: 0.06,
        rot_gap: 0.99,
        hit_range: 50,
      },
      { type: 'audio', audio: 'audio/cash.wav' },
    )
    const target = page.base.addHud({ pos: [600, 1200] })
    // The start is put off by 30 ticks. The parts are made only after that, so the sound is still
    // missing after 31 runs and comes within the loop.
    page.effects.addPauseEftOnAt(page.id, page.item, [0, 0, 0], target, [0, 0, 0], 30)
    page.run(31)
    expect(page.log.filter(line => line.startsWith('sound'))).toEqual([])
    let last: SpritePicture[] = []
    let nearest: number[] = []
    for (let tick = 0; tick < 300; tick++) {
      page.run()
      const now = page.sprites()
      // Sprites carry no identity, so those that vanished are taken to be the nearest ones of the
      // tick before. Births can't hide a death in the count: the emitter stops after 50 ticks,
      // while particles begin homing only when older than 60.
      if (now.length < last.length) {
        const gone = last.map(one => Math.hypot(one.x - 600, one.y - 1200)).sort((a, b) => a - b)
        nearest = nearest.concat(gone.slice(0, last.length - now.length))
      }
      last = now
    }
    expect(page.log.filter(line => line.startsWith('sound'))).toEqual(['sound audio/cash.wav'])
    expect(nearest.length).toBe(128)
    expect(Math.max(...nearest)).toBeLessThan(60)
  })
  it('particles carry ribbons, and effects emit effects', () => {
    const page = setUp({
      ...SPARK,
      emitter_life: 1,
      item_count: 256,
      effect_sp: 'tail',
      speed_min: 5,
      speed_max: 5,
    })
    const tail = {
      type: 'tracer2d',
      spl: 'fx.spl',
      image: 'tracer',
      width: 8,
      seg_size: 5,
      len: 20,
      fade: 0.5,
    }
    // `tail` is added after the definition that names it, which works because the name is looked
    // up when the particle spawns.
    page.effects.addEffectDef({ name: 'tail', elements: [tail] })
    page.effects.addEffectOn(page.id, page.item)
    page.run(10)
    const joints = page.ribbon()!.joints
    // A length of 20 in segments of 5 has 5 joints, and the third value halves from joint to
    // joint. The particle flies 5 a tick, which puts the ends 20 apart.
    expect(joints.map(joint => joint[2])).toEqual([1, 0.5, 0.25, 0.125, 0.0625])
    expect(joints[0][0] - joints[4][0]).toBeCloseTo(20)
    // The particle dies at age 10 and ends its ribbon, which then has to vanish too.
    page.run(20)
    expect(page.flying()).toEqual([])

    const halo = page.effects.addEffectDef({
      name: 'halo',
      elements: [{ ...SPARK, item_type: 1, item_count: 256, emitter_life: 1, items: [{ name: 'once' }] }],
    })
    page.effects.addEffectDef({
      name: 'once',
      elements: [{ type: 'sprite', spl: 'moving.spl', sprite: 'halo', layer: 'hud' }],
    })
    page.effects.addEffectOn(halo, page.item)
    page.run(4)
    expect(page.sprites()[0]?.source).toMatchObject({ sheet: 'moving.spl', sprite: 'halo' })
    page.run(10)
    expect(page.flying()).toEqual([])
  })
})

describe('paths and pushers', () => {
  it('a ribbon runs round a box and shrinks when its time is up', () => {
    // Without rounding, each corner becomes two equal points, which the track must cope with. The
    // line is 400 long, and `pos` puts the middle of the box on that of the item.
    const shape = { type: 'roundbox', w: 100, h: 100, r: 0, seg: 1 }
    const page = setUp(
      {
        type: 'path',
        speed: 10,
        pos: [-50, -50],
        init_pos: 0,
        time: 45,
        path: { closed: 1, loop: 1, shape },
      },
      {
        type: 'tracer2d',
        spl: 'fx',
        image: 't',
        width: 4,
        seg_size: 10,
        len: 40,
        fade: 1,
        fade_speed: 1,
        pos_mode: 'gen1',
      },
    )
    page.effects.addEffectOn(page.id, page.item)
    page.run(2 + 15)
    // One step places the point and 15 more carry it 150: 100 along the top, then 50 down the
    // right side. That is [50, 0] from the middle.
    const [head] = page.ribbon()!.joints
    expect(head.slice(0, 2)).toEqual([250, 250])
    page.item.setPos([0, 200])
    expect(page.run()).toBeUndefined()
    expect(page.ribbon()!.joints[0].slice(0, 2)).toEqual([150, 260])
    // The point has gone past its `time` of 45 after these ticks, so the ribbon has just begun to
    // shrink.
    page.run(30)
    expect(page.ribbon()!.joints.length).toBe(4)
    page.run(10)
    expect(page.flying()).toEqual([])
  })
  it('a pusher throws its item, weaker each time, and leaves it as it was', () => {
    const push = { type: 'tmfx', ani_mode: 'pusher', tm_target: 'pos', val_tgt: [0, -80, 0], bc_cap: 1 }
    const page = setUp({ ...push, bc_speed: 0.2, bc_acc_speed: 0.03, bc_speed_lose: 0.7, bc_count: 5 })
    page.item.setPos([0, 0])
    const heights = () => {
      const all: number[] = []
      for (let tick = 0; tick < 80; tick++) {
        page.run()
        // Subtracting from 0 gives 0 where a minus sign would give -0, which `toEqual` tells apart
        // from 0.
        all.push(0 - page.item.local2Scr([0, 0])[1])
      }
      return all
    }
    page.effects.addEffectOn(page.id, page.item)
    const all = heights()
    // A landing is a height of 0 right after one above 0, so an item at rest isn't counted again.
    const landings = all.filter((height, i) => i > 1 && height === 0 && all[i - 1] > 0).length
    expect([landings, all.at(-1), page.item.getPos()[1]]).toEqual([5, 0, 0])
    expect(Math.max(...all)).toBeGreaterThan(50)
    expect(Math.max(...all)).toBeLessThanOrEqual(80)
    expect(page.item.getAni(0)).toBeNull()
  })
})
