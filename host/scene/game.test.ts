/*
 * Checks the public behaviour of games, from loading a description to freeing its objects. The
 * tests open the fixture's scene, act on it as scripts do, and advance it through ticks, since
 * load reports and motion happen there. Expected numbers follow from the fixture's radii, groups
 * and sound settings, so changing those values can break tests here.
 */
import { describe, expect, test } from 'vitest'
import { BALL, COIN, CUE, openScene, sceneOf, WALL } from './fixture.ts'
import type { Placed, SceneVO } from './types.ts'

describe('a scene description', () => {
  // The first run finds files outstanding. Marking them as loaded reports nothing by itself,
  // because the callback waits for a tick; three more ticks then give one report, with the game as
  // `this`.
  test('reports once when its files are there, a tick later at the earliest', () => {
    const seen: unknown[] = []
    const { game, run, scenes, asked } = openScene(
      {
        OnResLoaded() {
          seen.push(this)
        },
      },
      'late',
    )
    run(3)
    for (const url of asked) scenes.loaded(url, true)
    expect(seen).toEqual([])
    run(3)
    expect(seen).toEqual([game])
  })

  test('counts a missing file as loaded, and reports it', () => {
    let loaded = 0
    const { run, errors } = openScene({ OnResLoaded: () => loaded++ }, 'missing')
    // Two ticks are the minimum: the first only arms the report, the second makes it.
    run(2)
    expect(loaded).toBe(1)
    expect(errors[0].message).toContain('ball.x3d')
  })

  test('that was replaced before it had loaded never reports', () => {
    const seen: string[] = []
    const { game, run } = openScene({ OnResLoaded: () => seen.push('first') })
    // The first scene's files are already there, but no tick has run, so its report is still
    // pending when the scene is replaced.
    game.applyFrom(sceneOf({ OnResLoaded: () => seen.push('second') }))
    run(3)
    expect(seen).toEqual(['second'])
  })

  // Each entry spoils a fresh description. "object 8" is the place after the fixture's eight
  // objects, 0 to 7.
  const wrong: [string, (vo: SceneVO) => void, RegExp][] = [
    ['unknown kind', vo => vo.objs.push({ type: 'ball' as 'obj' }), /object 8.*unknown type "ball"/],
    ['missing mesh', vo => vo.objs.push({ name: 'x', type: 'obj', ani_body: 'none' }), /"x": no mesh "none"/],
    ['missing mark', vo => vo.objs.push({ type: 'mark', mark: 'none' }), /no mark "none"/],
    ['bad number', vo => vo.objs.push({ type: 'obj', shadow_z: Number.NaN }), /object 8.shadow_z is NaN/],
    [
      'unknown shape',
      vo => vo.objs.push({ type: 'dyna', sim: { cld_grp: 1, cld_msk: 1, shape: { type: 'cone' } as never } }),
      /unknown shape "cone"/,
    ],
    ['no stage', vo => Object.assign(vo, { stage: undefined }), /no `stage.view`/],
  ]
  test.each(wrong)('with an error is refused, and the old scene stays: %s', (_, spoil, message) => {
    const { game, place } = openScene()
    const ball = place(BALL, 50, 50)
    const vo = sceneOf()
    spoil(vo)
    expect(() => game.applyFrom(vo)).toThrow(message)
    // A freed object would ignore this call, so the new position proves that the refused
    // description left the old world running.
    ball.setPos([51, 50, 0.55])
    expect(ball.getPos()).toEqual([51, 50, 0.55])
  })

  test('frees its objects in the order of placing; they keep their last values', () => {
    const freed: unknown[] = []
    const { game, stage } = openScene()
    const coin = game.addObjJSDef({
      type: 'dyna',
      ex_attr: {
        coin: 1,
        OnInit(this: Placed & { ready: number }) {
          // The position is already set when OnInit runs; the test reads it back as `ready`.
          this.ready = this.getPos()[0]
        },
        OnFree(this: Placed) {
          freed.push(this)
        },
      },
    })
    const objects = [40, 41].map(x =>
      stage.addLargeObj<Placed & { coin: 1; ready: number }>(coin, [x, 50, 0], 0),
    )
    expect(objects.map(object => [object.coin, object.ready])).toEqual([
      [1, 40],
      [1, 41],
    ])
    game.applyFrom(sceneOf())
    expect(freed).toEqual(objects)
    // After the scene is replaced, calls on its objects have no effect: the position stays and
    // OnFree does not run a second time.
    objects[0].setPos([1, 1, 1])
    objects[0].signAsDead()
    expect(objects[0].getPos()).toEqual([40, 50, 0])
    expect(freed.length).toBe(2)
  })
})

test('a borrowed game loses every member that scripts gave it and works on', () => {
  const { game, run } = openScene()
  const open = game as unknown as Record<string, unknown>
  open.page = {}
  // The loop visits enumerable members. Methods of a class and private fields are not among them,
  // so the game's own state survives.
  for (const key in open) delete open[key]
  run(1)
  expect(game.getTimer()).toBe(1)
  expect(game.getStage()).toBe(game.getStage())
})

test('only the newest game runs and is drawn; the older one goes on when it is freed', () => {
  const { scenes, game, run } = openScene()
  const mini = scenes.createGame()
  mini.applyFrom(sceneOf())
  run(5)
  expect([game.getTimer(), mini.getTimer()]).toEqual([0, 5])
  scenes.freeGame(mini)
  // Freeing the same game twice must be harmless and must not remove the older one in its place.
  scenes.freeGame(mini)
  run(2)
  expect([game.getTimer(), mini.getTimer()]).toEqual([2, 5])
})

test('a ball is removed in its own contact report, and the shot still ends', () => {
  const { game, place, run, errors, sounds } = openScene()
  const cue = place(CUE, 44, 50)
  const ball = place(BALL, 50, 50)
  const rests: number[] = []
  const sim = game.getSimFeild()
  // Both balls die inside the report and the callback then throws. The error has to reach the port
  // without stopping the simulation, and the end of motion must still be told although no moving
  // ball is left.
  sim.setObjColideCallback((a, b) => {
    expect([a, b]).toEqual([cue, ball])
    ball.signAsDead()
    cue.signAsDead()
    throw new Error('a script fails too')
  }, null)
  sim.setObjMotionOverallCallback(moving => rests.push(moving), null)
  cue.cueShoot([8, 0, 0], [0, 0, 0])
  run(120)
  expect(rests).toEqual([1, 0])
  expect(errors.map(error => error.message)).toEqual(['a script fails too'])
  expect(sounds.length).toBeLessThanOrEqual(1)
})

test('a page that is left gets only OnFree of its objects', () => {
  const { scenes, game, place, run } = openScene()
  const told: string[] = []
  const sim = game.getSimFeild()
  sim.setObjColideCallback(() => told.push('contact'), null)
  sim.setObjMotionOverallCallback(() => {
    told.push('moves')
    // Silencing comes with the first motion report, before the balls meet, so neither the contact
    // nor the end of motion is told. OnFree still is.
    scenes.silence()
  }, null)
  place(BALL, 50, 50).OnFree = () => told.push('free')
  place(CUE, 44, 50).cueShoot([8, 0, 0], [0, 0, 0])
  run(120)
  scenes.freeGame(game)
  expect(told).toEqual(['moves', 'free'])
})

test('the update time makes steps, not other results; 0 holds the balls and lets cameras glide', () => {
  // Pace 8 runs 30 ticks of 8 steps and pace 1 runs 240 ticks of 1, so both make 240 steps and
  // must end at the same place. The slight offset of the ball makes the hit oblique, which brings
  // out differences in the result.
  const end = (pace: number) => {
    const { game, place, run, stage } = openScene()
    const cue = place(CUE, 40, 50)
    place(BALL, 50, 50.3)
    place(WALL, 60, 50)
    game.setUpdateTime(pace)
    cue.cueShoot([9, 0, 0], [0, 0, 0])
    run(240 / pace)
    const pos = cue.getPos()
    game.setUpdateTime(0)
    stage.setTgtCamPos([0, 0, 100])
    // At pace 0 this tick adds no step, so the timer stays at 240, yet the camera moves.
    run(1)
    expect(cue.getPos()).toEqual(pos)
    expect(stage.getCurCamPos()[2]).toBeCloseTo(46)
    expect(game.getTimer()).toBe(240)
    return pos
  }
  expect(end(8)).toEqual(end(1))
})

test('a collision plays one sound, louder when it is harder', () => {
  const volume = (speed: number) => {
    const { place, run, sounds } = openScene()
    place(BALL, 45, 50)
    place(CUE, 42, 50).cueShoot([speed, 0, 0], [0, 0, 0])
    run(60)
    expect(sounds.length).toBe(1)
    return sounds[0].volume
  }
  // Speed 22 is above the fixture's `vol_max_speed` of 15, so the volume is capped at 256. For
  // speed 5 a straight line from 20 to 256 would give about 99, hence the upper bound of 110.
  expect(volume(22)).toBe(256)
  expect(volume(5)).toBeGreaterThan(20)
  expect(volume(5)).toBeLessThan(110)
})

test('ray and overlap tests skip objects between startTest and endTest', () => {
  const { place } = openScene()
  const cue = place(CUE, 40, 50)
  const ball = place(BALL, 50, 50)
  place(COIN, 45, 50)
  const cast = () => cue.rayTest([40, 50, 0], [60, 50, 9], 4, 4)
  // The cue ball is swept as a sphere: contact comes 0.55 + 0.55 = 1.1 before x = 50, which is 8.9
  // of the 20 units. The rising end point does not matter, and the coin's group 1024 is not in the
  // mask 4.
  expect(cast()).toBeCloseTo(8.9 / 20)
  expect(cue.getRayHitObj()).toBe(ball)
  expect(cue.posTest([49, 50, 0.55], 4, 4)).toBe(1)
  ball.startTest()
  // A result of 1 means the whole way is free. The overlap test had hit before, as the distance of
  // 1 is below 1.1.
  expect([cast(), cue.getRayHitObj(), cue.posTest([49, 50, 0.55], 4, 4)]).toEqual([1, null, 0])
  ball.endTest()
  expect(cast()).toBeLessThan(0.5)
})

test('wrong arguments throw where they enter', () => {
  const { stage, place, game } = openScene()
  const ball = place(BALL, 50, 50)
  const calls: [() => void, RegExp][] = [
    [() => ball.setPos([1, Number.NaN, 2]), /setPos: NaN is not a finite number/],
    [() => stage.addActiveObj(99, [0, 0, 0], 0), /no object 99/],
    [() => stage.commitActiveObjCldInfo({} as Placed), /not a placed object/],
    [() => stage.addActiveObj(BALL, [0, 0, 0], 0).cueShoot([1, 0, 0], [0, 0, 0]), /no body/],
    [() => ball.addNewMover({ type: 'square' } as never), /unknown type "square"/],
    [() => game.setUpdateTime(-1), /setUpdateTime/],
    [() => stage.getMajorView().startCamShow([50, 50, 0], Number.NaN, 0, 0, 0), /startCamShow/],
  ]
  for (const [call, message] of calls) expect(call).toThrow(message)
  // Numeric strings are accepted and stored as numbers.
  ball.setPos(['41', '50', '0.55'] as never)
  expect(ball.getPos()).toEqual([41, 50, 0.55])
})
