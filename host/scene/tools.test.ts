/*
 * Tests the scene through the calls that scripts make, from aim tools and movers to cameras and
 * effects. Each test opens a scene of its own from the fixture, places objects, lets `run` step
 * the ticks, and compares script getters or the records that `scenes.views()` gives the painter.
 * Those records are reused, so a test that holds on to a view calls `scenes.views()` again before
 * it looks at new content.
 */
import { describe, expect, test } from 'vitest'
import { AIM, BALL, COIN, CUE, LINES, MARK, openScene, ROOM, WALL } from './fixture.ts'
import type { AimTool, LineTool, MoverRecord, Placed } from './types.ts'

/**
 * Rounding a tiny negative number leaves -0, which `toEqual` tells apart from 0; adding 0 removes
 * the sign.
 */
const rounded = (list: readonly number[], digits = 3) => list.map(n => Number(n.toFixed(digits)) + 0)

describe('the aim tool', () => {
  test('reports its first contact inside the call, hidden or not', () => {
    const { stage, place } = openScene()
    const ball = place(BALL, 50, 50)
    place(COIN, 45, 50)
    const aim = stage.addLargeObj<AimTool>(AIM, [50, 50, -5], 0)
    aim.setDisplay(0)
    const seen: unknown[] = []
    // A plain `function`, because the test checks that `this` is the aim tool; an arrow function
    // could not show it.
    aim.setColideCallback(function (obj, depth) {
      seen.push(this === aim, obj, depth, rounded(this.getColidePos()), rounded(this.getColideNormal()))
      this.addSeg([0, 0, 0], [0, 3, 0], 2, 0, 2)
    })
    aim.setAim([40, 50, 0.55], [2, 0, 0], 30, 0, 1)
    // The coin at 45 stands on the line but is passed over. Two balls of radius 0.55 touch when
    // their centres are 1.1 apart, hence 50 - 1.1 = 48.9. The normal points back towards the start
    // of the aim.
    expect(seen).toEqual([true, ball, 1, [48.9, 50, 0.55], [-1, 0, 0]])
    // This line meets nothing: the handler stays silent, so `seen` keeps its 5 entries, and the
    // contact place is the end of the line, 50 + 5 = 55.
    aim.setAim([40, 50, 0.55], [0, 1, 0], 5, 0, 1)
    expect(seen.length).toBe(5)
    expect(rounded(aim.getColidePos())).toEqual([40, 55, 0.55])
  })

  test('lets a jumping ball fly over what stands before its landing', () => {
    const { stage, place } = openScene()
    place(BALL, 43, 50)
    const far = place(BALL, 55, 50)
    const aim = stage.addLargeObj<AimTool>(AIM, [50, 50, -5], 0)
    const seen: Placed[] = []
    aim.setColideCallback(obj => seen.push(obj))
    aim.setAimMode(1)
    // Without a pull the ball lands 6 units on, and may meet objects from 2.53 before that.
    aim.setAim([40, 50, 0.55], [1, 0, 1], 3, 0, 1)
    aim.setBallSpeed(20)
    // The jump leads off the bed.
    aim.setAim([40, 50, 0.55], [1, 0, 1], 3, 0, 1)
    // One entry for two calls. The first lands at 46 and can meet objects from about 43.47 on, so
    // it misses the ball at 43; the second reports nothing.
    expect(seen).toEqual([far])
  })

  // The ticks fit a cue that gains 0.8 of speed a tick and stops 0.55 before the ball. For 2.5 it
  // has 1.95 to go: one tick gives 0.8, two give 2.4. For 13.9 it has 13.35 to go: five ticks give
  // 12, six give 16.8.
  test.each([
    [2.5, 2],
    [13.9, 6],
  ])('drives the cue from %d to the ball in %d ticks, though it is hidden', (pull, ticks) => {
    const { stage, run, game } = openScene()
    const aim = stage.addLargeObj<AimTool>(AIM, [50, 50, -5], 0)
    aim.setDisplay(0)
    aim.setCuePullPos(pull, 1)
    aim.setShootCueAcc(0.8)
    const struck: number[] = []
    aim.startCueShoot(0.55, () => struck.push(game.getTimer()))
    run(10)
    expect(struck).toEqual([ticks])
    expect(aim.getCuePullPos()).toBe(pull)
    // A cue that would never move still arrives.
    aim.setShootCueAcc(0)
    aim.setCuePullPos(pull, 1)
    // Pushes 0 instead of a tick, since only the arrival counts here, and that it comes once.
    aim.startCueShoot(0.55, () => struck.push(0))
    run(10)
    expect(struck).toEqual([ticks, 0])
  })
})

test('lines draw strips and marks; removed ones close the gap', () => {
  const { stage, scenes } = openScene()
  const tool = stage.addLargeObj<LineTool>(LINES, [50, 50, 0.55], 0)
  tool.setPosMode(1)
  for (let i = 0; i < 3; i++) tool.addSeg([0, 0, 0], [0, i + 1, 0], i, 0, 2)
  tool.setSegColor([1, 1, 1, 1])
  // Removes the segment that ended 1 unit on. The two left ended at 52 and 53, and their strips
  // stop one unit short of that. Position 7 does not exist and must change nothing.
  tool.removeSeg(0)
  tool.removeSeg(7)
  const [view] = scenes.views()
  expect(view.strips.map(strip => rounded(strip.to))).toEqual([
    [50, 51, 0.55],
    [50, 52, 0.55],
  ])
  const heads = view.meshes.filter(mesh => mesh.file === 'head.x3d')
  // `setSegColor` reached only the segment added last; the other keeps its tint.
  expect(heads.map(mesh => mesh.tint)).toEqual([
    [0.5, 1, 1, 0.5],
    [1, 1, 1, 1],
  ])
  // 0.71 is the sine and cosine of 45 degrees: a quarter turn about z, which points the head along
  // y.
  expect(rounded(heads[0].rot, 2)).toEqual([0, 0, 0.71, 0.71])
})

describe('movers', () => {
  // Ten steps of π/10 make half a turn, from x 42 to 38 around the coin's place. With the limit 1,
  // three steps reach 0.942, the fourth would pass 1 and only turns, and two more lead back to
  // 0.314: 2 * cos = 1.902 and 2 * sin = 0.618.
  const round = { type: 'circle', radius: 2, init_ang: 0, speed_ang: Math.PI / 10, start: 1 } as const
  const points = [
    [40, 50, 0],
    [44, 50, 0],
    [44, 53, 0],
  ]
  // Six steps of 1 go 4 units to the corner and 2 up the next leg, to y 52. With `dit` 0 the coin
  // still heads for point 1 first, then returns 2 units, to x 42.
  const path = { type: 'path', points, speed: 1, hit_range: 0.1, tgt_point: 1, dit: 1, start: 1 } as const
  // The expected z is the coin's own 3, though the points have z 0. Between two points, ten steps
  // of π/20 make a quarter turn, which is half of the way.
  const ways: [string, MoverRecord, number, number[]][] = [
    ['a circle', round, 10, [38, 50, 3]],
    ['an arc turns back at its end', { ...round, min_ang: 0, max_ang: 1 }, 6, [41.902, 50.618, 3]],
    ['a still one', { ...round, start: 0 }, 10, [40, 50, 3]],
    [
      'between two points',
      { type: '2pos', pos1: [40, 50, 0], pos2: [44, 50, 0], init_ang: 0, speed_ang: Math.PI / 20, start: 1 },
      10,
      [42, 50, 3],
    ],
    ['a path', path, 6, [44, 52, 3]],
    ['a path backwards', { ...path, dit: 0 }, 6, [42, 50, 3]],
  ]
  test.each(ways)('%s', (_, record, ticks, place) => {
    const { stage, run } = openScene()
    const coin = stage.addActiveObj(COIN, [40, 50, 3], 0)
    stage.commitActiveObjCldInfo(coin)
    const mover = coin.addNewMover(record)
    run(ticks)
    expect(rounded(coin.getPos())).toEqual(place)
    // Neither turning a mover round nor removing it may shift the coin; the extra tick would show
    // a mover that still works.
    mover.colideBack()
    coin.removeMover(mover)
    run(1)
    expect(rounded(coin.getPos())).toEqual(place)
  })

  test('carry a coin into a resting ball, and the contact is reported', () => {
    const { run, game, place } = openScene()
    const ball = place(BALL, 44, 50)
    const coin = place(COIN, 40, 50)
    const mover = coin.addNewMover(path)
    let met = 0
    game.getSimFeild().setObjColideCallback((a, b) => {
      expect([a, b]).toEqual([ball, coin])
      // Contacts can repeat, so only the first one turns the mover.
      if (met++ === 0) mover.colideBack()
    }, null)
    run(4)
    expect(met).toBeGreaterThan(0)
    // Four free steps would end at 44; a place below 43 shows that the coin turned back.
    expect(coin.getPos()[0]).toBeLessThan(43)
  })
})

describe('animations', () => {
  const bodyOf = () => {
    const { stage, scenes, run } = openScene()
    const coin = stage.addActiveObj(COIN, [40, 50, 0.55], 0)
    // Asks for the views at each call, because that brings the records up to date.
    const look = () => scenes.views()[0].meshes[0]
    return { coin, node: coin.getBodyNode()!, run, look }
  }

  test('a throw rises for 13 ticks, bounces, and ends where it began', () => {
    const { node, run, look } = bodyOf()
    const rim = node.findBone(1)!
    expect(node.findBone(2)).toBeNull()
    expect(node.findBone(1)).toBe(rim)
    let done = 0
    const ani = rim.newAni({ type: 'tmfx', mode: 'scale', bc_acc_speed: 0.012, bc_speed_lose: 0.8 })
    ani.OnAniDone = () => done++
    ani.startAni(4, [0.9, 0.9, 2.2], 0)
    const heights: number[] = []
    // The limit of 400 ticks makes an animation that never ends fail instead of hanging the test.
    // A bone without a record counts as unscaled, 1.
    for (let i = 0; i < 400 && !done; i++) {
      run(1)
      heights.push(look().bones[0]?.scale[2] ?? 1)
    }
    // A rise that slows to 0 over the whole distance takes sqrt(2 / 0.012) = 12.9 ticks, so the
    // peak falls on the 13th. `indexOf` counts from 0, hence the 1.
    expect(heights.indexOf(Math.max(...heights)) + 1).toBe(13)
    expect(Math.max(...heights)).toBeCloseTo(2.2, 2)
    expect(heights.at(-1)).toBe(1)
    expect(done).toBe(1)
  })

  test('phases swing between their limits, and scales multiply', () => {
    const { node, run, look } = bodyOf()
    const pulse = node.newAni({ type: 'tmfx', mode: 'scale' })
    pulse.setFilter(1)
    pulse.setCurValue([0, 0, 0])
    pulse.setMinLimit(0, [1, 1, 1])
    pulse.setMaxLimit(0, [1.3, 1.3, 1.3])
    pulse.startAni(2, [0.075, 0.075, 0.075], 0)
    // 21 * 0.075 = 1.575 is close to π/2, where a sine peaks. After 42 more ticks the phase is
    // 4.725, close to 3π/2, the lowest point.
    run(21)
    expect(look().scale[0]).toBeCloseTo(1.3, 3)
    run(42)
    expect(look().scale[0]).toBeCloseTo(1, 3)
    node.newAni({ type: 'tmfx', mode: 'scale' }).startAni(3, [0, 0, 1], 20)
    run(20)
    // The second animation takes x to 0, and a product with 0 is 0 wherever the pulse stands.
    expect(look().scale[0]).toBe(0)
  })

  test('a flash goes to its colour and stays there', () => {
    const { node, run, look } = bodyOf()
    node.newAni({ type: 'flash' }).startAni(1, [1, 1, 1, 0.2], 0.05)
    // Alpha falls from 1 by 0.05 a tick: 0.5 after 10 ticks, 0.2 after 16. The last 4 ticks must
    // not carry it further.
    run(10)
    expect(look().tint[3]).toBeCloseTo(0.5)
    run(10)
    expect(look().tint[3]).toBe(0.2)
  })
})

describe('cameras', () => {
  test('glide half of their way in 7 ticks, circle, and follow a ball', () => {
    const { stage, run, place } = openScene()
    const view = stage.getMajorView()
    stage.setTgtCamPos([40, 50, 20])
    run(7)
    // Half of the way from height 40 to 20, to within 0.5.
    expect(stage.getCurCamPos()[2]).toBeCloseTo(30, 0)
    view.startCamShow([50, 50, 0], 30, 0, 0, 0)
    run(200)
    // The show's centre plus its radius of 30 along x; 200 ticks let the glide settle to three
    // digits.
    expect(rounded(stage.getCurCamPos())).toEqual([80, 50, 0])
    view.stopCamShow()
    const cue = place(CUE, 60, 50)
    stage.setTraceObj(cue)
    run(300)
    expect([rounded(stage.getCurCamPos()), rounded(stage.getCurCamTgt())]).toEqual([
      [40, 50, 40],
      [55, 50, 0],
    ])
    cue.signAsDead()
    // No expectation follows: the tick only has to get through while the followed ball is dead.
    run(1)
  })

  test('project a point to the screen; a touch there hits it', () => {
    const { stage, scenes } = openScene()
    const camera = stage.getMajorView().getCamera()
    // The camera looks straight down, so its up vector must lie in the plane; z would be parallel
    // to the view.
    camera.placeAtAndViewAt([50, 50, 40], [50, 50, 0], [1, 0, 0])
    const point = [50, 50, 0]
    const unit = camera.space2Screen(point)
    // `space2Screen` overwrites its argument with screen fractions and the distance. The value it
    // returns is the width of the view at that distance, 2 * 40 * tan(20°), shared among 750
    // pixels.
    expect(rounded(point)).toEqual([0.5, 0.5, 40])
    expect(unit).toBeCloseTo((80 * Math.tan(Math.PI / 9)) / 750)
    const behind = [50, 50, 41]
    camera.space2Screen(behind)
    expect(behind.slice(0, 2)).toEqual([-1, -1])

    camera.placeAtAndViewAt([30, 45, 20], [50, 50, 0], [0, 0, 1])
    const spot = [55, 52, 0]
    camera.space2Screen(spot)
    const seen: number[][] = []
    stage.getTouchBox().setOnGndEvent((msg, x, y, z) => {
      seen.push([msg, ...rounded([x, y, z])])
      return 1
    }, null)
    // `spot` holds screen fractions by now; the handler must get back the table point that they
    // came from.
    const [x, y] = [spot[0] * 750, spot[1] * 1334]
    expect(scenes.move(x, y)).toBe(false)
    // A move without a press is not taken and sends no event. The second lift finds no touch to
    // end.
    expect([scenes.press(x, y), scenes.lift(x, y), scenes.lift(x, y)]).toEqual([true, true, false])
    expect(seen).toEqual([
      [0, 55, 52, 0],
      [2, 55, 52, 0],
    ])
  })
})

test('the painter gets each active view, with the same records every time', () => {
  // Compared only by identity, so an empty object will do.
  const target = {} as never
  const { scenes, stage, place, run } = openScene({
    stage: {
      view: { active: 1, tex_url: 'PoolView://PoolCam' },
      ex_views: [{ code: 1, tex_url: 'PoolView://SubCam' }, {}],
    },
  })
  const ball = place(BALL, 50, 50)
  place(WALL, 60, 50)
  stage.addLargeObj(ROOM, [50, 50, -9], 0)
  const mark = stage.addLargeObj(MARK, [50, 50, 0.08], 0)
  stage.getMajorView().bind2GraphicImg(target)
  stage.getExView(0)!.setActive(1)
  stage.getExView(1)!.setActive(1)
  expect(stage.getExView(5)).toBeNull()
  const views = scenes.views()
  // The second extra view is active too, but has neither a target nor a `tex_url`, so the painter
  // does not get it.
  expect(views.map(view => [view.target, view.publish])).toEqual([
    [target, 'PoolView://PoolCam'],
    [null, 'PoolView://SubCam'],
  ])
  expect(views.map(view => view.meshes.map(mesh => mesh.file))).toEqual([
    ['ball.x3d', 'room.x3d'],
    ['ball.x3d', 'simple.x3d'],
  ])
  stage.getExView(0)!.bind2GraphicImg(target)
  // Once the extra view has the same target, it alone is handed over. The main view returns when
  // the extra one is inactive.
  expect(scenes.views().map(view => view.publish)).toEqual(['PoolView://SubCam'])
  stage.getExView(0)!.setActive(0)
  scenes.views()
  expect(views[0].shadows[0]).toEqual({ file: 'shadow.x3d', pos: [50, 50, 0.01], alpha: 1 })
  const [mesh] = views[0].meshes
  mark.fadeOut()
  run(10)
  // `getDisplay` already says 0 while the picture is still fading; after 20 ticks the flat is
  // gone.
  expect([mark.getDisplay(), scenes.views()[0].flats[0].tint[3].toFixed(2)]).toEqual([0, '0.50'])
  run(10)
  ball.startPlace()
  ball.placeAt([50, 50, -3])
  expect(scenes.views()[0]).toMatchObject({ flats: [], shadows: [] })
  ball.placeAt([45, 50, 0.55])
  // The same record object as before the move, with new contents.
  expect(scenes.views()[0].meshes[0]).toBe(mesh)
  expect(mesh.pos).toEqual([45, 50, 0.55])
})

test('the ghost shows what the aim line predicted until the stroke', () => {
  const { scenes, stage, place } = openScene()
  stage.addLargeObj(AIM, [50, 50, 0], 0)
  const cue = place(CUE, 40, 50)
  const ball = place(BALL, 50, 50)
  cue.setGost(ball, [48.9, 50, 0.55], [2, 1, 0], [3, 0, 0], [-1, 0, 0])
  const [view] = scenes.views()
  const ways = () => view.strips.map(strip => [strip.from, strip.to].map(end => rounded(end)))
  // The first line keeps only the part of [2, 1, 0] across the normal, [0, 1, 0]. The second runs
  // the full [3, 0, 0] from the ball's centre.
  expect(ways()).toEqual([
    [
      [48.9, 50, 0.55],
      [48.9, 51, 0.55],
    ],
    [
      [50, 50, 0.55],
      [53, 50, 0.55],
    ],
  ])
  cue.cueShoot([5, 0, 0], [0, 0, 0])
  scenes.views()
  expect(view.strips).toEqual([])
})

test('effects end by tag, with their object, or all but those on bones', () => {
  const { game, place, run, scenes } = openScene()
  const effects = game.getEffects()
  const items = [{ spl: 'fx.spl', name: 'dot' }]
  // A count of 256 is one item a tick, and each lives 3 ticks, so a running effect settles at 3
  // particles.
  const emitter = { type: 'emitter', item_count: 256, item_life_min: 3, item_life_max: 3, items } as const
  const spark = effects.addEffectDef({ name: 'spark', elements: [{ ...emitter, done_on_lost_org: 1 }] })
  const newer = effects.addEffectDef({ name: 'spark', elements: [emitter] })
  expect([effects.getEffectDef('spark'), effects.getEffectDef('none')]).toEqual([newer, -1])
  expect(effects.addEffect(99, [0, 0, 0], [0, 0, 0])).toBe(-1)
  const flying = () => scenes.views()[0].particles.length

  const run1 = effects.addEffect(newer, [50, 50, 0], [0, 0, 0])
  const tag = effects.getEffectTag(run1)
  run(10)
  // The wrong tag must not end the effect. The right one stops new items, while those in flight
  // live out their 3 ticks.
  effects.endEffect(run1, tag + 1)
  run(10)
  expect(flying()).toBe(3)
  effects.endEffect(run1, tag)
  expect(flying()).toBe(3)
  run(4)
  expect(flying()).toBe(0)

  const coin = place(COIN, 40, 50)
  // The number of an ended effect is given out again; the new tag tells the two runs apart.
  expect(effects.addEffectOn(spark, coin, [0, 0, 0], [0, 0, 0])).toBe(run1)
  expect(effects.getEffectTag(run1)).not.toBe(tag)
  run(2)
  coin.signAsDead()
  run(5)
  expect(flying()).toBe(0)

  const bone = place(COIN, 40, 50).getBodyNode()!.findBone(1)!
  effects.addEffectOn(newer, bone, [0, 0, 1], [0, 0, 0])
  effects.addEffect(newer, [50, 50, 0], [0, 0, 0])
  effects.clearEffects()
  run(10)
  // The 3 particles left belong to the effect on the bone, as their place over the coin shows.
  expect(flying()).toBe(3)
  expect(rounded(scenes.views()[0].particles[0].pos)).toEqual([40, 50, 1.75])
})
