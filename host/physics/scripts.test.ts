/*
 * Checks what the calls open to scripts do between ticks and from within a contact report:
 * rejecting bad input, removing or moving bodies, sweeping for obstacles and ending a shot. The
 * tests build a small layout, act on it, then tick or play it out and compare positions, speeds
 * and the calls the listener received. Results are compared exactly where a call must change
 * nothing, and with a margin where the ball may slow down.
 */
import { describe, expect, test } from 'vitest'
import { ballDef, layBall, layout, poolTable } from './fixture/pool.ts'
import { playOut, shoot } from './fixture/strokes.ts'
import {
  addBall,
  addFixed,
  addTrigger,
  drive,
  endTest,
  type Field,
  type Listener,
  movingCount,
  noHit,
  overlaps,
  pickUp,
  placeAt,
  putDown,
  putIn,
  readPose,
  remove,
  resetPose,
  setPose,
  setSpeed,
  speedOf,
  startTest,
  strike,
  sweep,
  takeOut,
  tick,
} from './index.ts'

const coin = { cld_grp: 1024, cld_msk: 516, shape: { type: 'ball' as const, r: 0.7 } }

/**
 * Callbacks that a test does not name do nothing. A later call replaces the whole listener, so
 * earlier callbacks are no longer heard.
 */
function listen(f: Field, own: Partial<Listener>) {
  f.listener = { contact() {}, touch() {}, struck() {}, rest() {}, ...own }
}

describe('invalid input throws where it enters', () => {
  const { table, cue } = layout([[50, 50]])
  const gone = layBall(table, 40, 50)
  // The id is kept after removal to show that using it throws.
  remove(table, gone)
  const wall = { cld_grp: 2, cld_msk: 836 }
  const odd = { type: 'cone', r: 1 } as unknown as { type: 'ball'; r: number }
  test.each<[string, () => unknown, string]>([
    [
      'a speed',
      () => strike(table, cue, [1, Number.NaN, 0], [0, 0, 0]),
      'speed[1] is NaN, not a finite number',
    ],
    ['a spin', () => strike(table, cue, [1, 0, 0], [0, 0]), 'trq[2] is undefined, not a finite number'],
    ['a place', () => resetPose(table, cue, [0, Number.POSITIVE_INFINITY, 0]), 'pos[1] is Infinity'],
    ['a ray', () => sweep(table, 0.55, [0, 0], [Number.NaN, 0], 4, -1, noHit()), 'to[0] is NaN'],
    [
      'a material',
      () => addBall(table, { ...ballDef(1, 40, 50, { mov_friction: Number.NaN }) }),
      'mov_friction is NaN',
    ],
    [
      'a shape',
      () => addTrigger(table, { pos: [0, 0, 0], sim: { ...wall, shape: odd } }),
      'unknown type "cone"',
    ],
    [
      'a solid sphere',
      () => addFixed(table, { pos: [0, 0, 0], sim: coin }),
      'a sphere can be a ball or a trigger',
    ],
    ['a body that is gone', () => speedOf(table, gone), `there is no body ${gone}`],
    ['a coin that is struck', () => strike(table, table.cushions, [1, 0, 0], [0, 0, 0]), 'is not a ball'],
  ])('%s', (_, act, message) => {
    // All cases share one table, so a rejected call must leave it usable: the tick after the throw
    // still runs and the cue ball has not moved.
    expect(act).toThrow(message)
    tick(table)
    expect([table.x[cue], table.y[cue]]).toEqual([50, 50])
  })

  test('a tick within a tick', () => {
    const { table, cue } = layout([[50, 50]])
    listen(table, { contact: () => tick(table) })
    shoot(table, cue, 20, 90)
    expect(() => playOut(table)).toThrow('tick was called while a tick runs')
    // The same table must play on after the throw, which it could not if the failed tick still
    // counted as running.
    listen(table, {})
    playOut(table)
  })
})

describe('inside a contact report', () => {
  /** The cue ball runs at a ball; the report of their contact acts on the second. */
  const hit = (act: (f: Field, cue: number, ball: number) => void) => {
    const { table, cue, ids } = layout([
      [46, 50],
      [50, 50],
      [51.1, 50],
    ])
    const heard: number[][] = []
    listen(table, {
      contact(a, b) {
        heard.push([a, b])
        // Acts on the first report alone; later ones are just recorded, so the tests can see which
        // bodies met afterwards.
        if (heard.length === 1) act(table, cue, ids[1])
      },
    })
    shoot(table, cue, 8, 0)
    while (heard.length === 0) tick(table)
    return { table, cue, ids, heard }
  }

  test('a removed ball stops nothing, and the shot still ends', () => {
    const { table, cue, ids, heard } = hit((f, _, ball) => remove(f, ball))
    expect(heard).toEqual([[cue, ids[1]]])
    // The cue ball keeps more than 7 of its 8, since the removed ball no longer takes up the
    // impact.
    expect(table.vx[cue]).toBeGreaterThan(7)
    playOut(table)
    // The id occurs in one pair in the whole shot, so nothing met the ball after its removal.
    expect(heard.flat().filter(id => id === ids[1])).toHaveLength(1)
  })

  test('a new ball may reuse the id of a removed one', () => {
    const { table, ids } = hit((f, _, ball) => {
      remove(f, ball)
      expect(layBall(f, 40, 44)).toBe(ball)
    })
    // The impact under way must not carry over to the new ball that has the same id: it lies at x
    // = 40 with no speed.
    expect([table.x[ids[1]], table.vx[ids[1]]]).toEqual([40, 0])
    playOut(table)
  })

  test('a ball that gets a speed there goes on with it', () => {
    const { table, ids } = hit((f, _, ball) => setSpeed(f, ball, [0, 5, 0]))
    // The speed set in the report replaces the push along x that the impact would have given.
    expect(table.vx[ids[1]]).toBeLessThan(0.1)
    expect(table.vy[ids[1]]).toBeGreaterThan(4.8)
  })

  test('removing everything ends the shot', () => {
    const ends: number[] = []
    const { table } = hit((f, cue, ball) => {
      remove(f, ball)
      remove(f, cue)
    })
    // Set after the first contact, so ends holds reports of rest from the two ticks that follow.
    listen(table, { rest: n => ends.push(n) })
    tick(table)
    tick(table)
    expect(movingCount(table)).toBe(0)
    // Passes when no report came as well as when the last one gave 0.
    expect(ends.at(-1) ?? 0).toBe(0)
  })
})

test('a shot ends once, also when its only moving ball is taken away', () => {
  for (const act of [remove, takeOut, pickUp, startTest]) {
    const { table, cue } = layout([[50, 50]])
    const ends: number[] = []
    listen(table, { rest: n => ends.push(n) })
    shoot(table, cue, 10, 0)
    tick(table)
    act(table, cue)
    for (let n = 0; n < 5; n++) tick(table)
    // One report of 1 and one of 0 are expected; the five further ticks must not repeat the end.
    expect(ends, act.name).toEqual([1, 0])
  }
})

test('a ball between startTest and endTest is no obstacle, and goes on as before', () => {
  const { table, cue, ids } = layout([
    [40, 50],
    [50, 50],
  ])
  const hit = noHit()
  const free = () => sweep(table, 0.55, [40, 50], [60, 50], 4, cue, hit)
  // A sweep returns the free fraction of its path. The balls touch when their centres are 1.1
  // apart, so 10 - 1.1 = 8.9 of the 20 units are free.
  expect(free() * 20).toBeCloseTo(8.9, 9)
  expect(hit).toMatchObject({ body: ids[1], nx: -1, ny: 0 })
  expect(overlaps(table, 0.55, [50.5, 50], 4, cue)).toBe(1)
  startTest(table, ids[1])
  expect(free()).toBe(1)
  // The hit record is reused, so a free sweep has to clear the body found before.
  expect(hit.body).toBe(-1)
  // putIn does not end the test: the ball stays out of the sweep until endTest.
  putIn(table, ids[1])
  expect(free()).toBe(1)
  endTest(table, ids[1])
  expect(free()).toBeLessThan(1)
})

test('a sweep is not stopped by what the ball touches at its start', () => {
  const { table, cue, ids } = layout([
    [38, 57.6282],
    [39.1, 57.6282],
  ])
  const hit = noHit()
  // The ball starts against the cushion, whose contact lies at y = 50 + 7.628, and 1.1 from its
  // neighbour, so it touches both.
  expect(sweep(table, 0.55, [38, 57.6282], [38, 50], 6, cue, hit)).toBe(1)
  expect(sweep(table, 0.55, [38, 57.6282], [39, 50], 6, cue, hit)).toBe(1)
  expect(sweep(table, 0.55, [38, 57.6282], [45, 57.6282], 2, cue, hit)).toBe(1)
  expect(sweep(table, 0.55, [45, 50], [45, 70], 14, cue, hit) * 20).toBeCloseTo(7.628, 3)
  expect(hit.body).toBe(table.cushions)
  expect(sweep(table, 0.55, [60, 52], [67, 59], 8, ids[0], hit)).toBeLessThan(1)
  expect(hit.body).toBe(table.pockets)
})

test('a ball in hand stays out until it is put down, in the group of its definition', () => {
  const { table, cue } = layout([[40, 50]])
  // Differs from the group in the definition, so that the last check shows putDown restoring 512.
  table.group[cue] = 16
  pickUp(table, cue)
  takeOut(table, cue)
  putIn(table, cue)
  placeAt(table, cue, [45, 45, 0.55])
  strike(table, cue, [5, 0, 0], [0, 0, 0])
  tick(table)
  // placeAt moves the ball in hand, but putIn does not bring it back into play and the strike has
  // no effect.
  expect(table.x[cue]).toBe(45)
  putDown(table, cue)
  strike(table, cue, [5, 0, 0], [0, 0, 0])
  tick(table)
  expect(table.x[cue]).toBeGreaterThan(45)
  expect(table.group[cue]).toBe(512)
})

test('what scripts do to a sinking ball changes nothing of its fall', () => {
  const fall = (meddle: boolean) => {
    const { table, cue } = layout([[64, 56]])
    let potted = 0
    // Counts contacts with the pockets body, which mark the moment the ball begins to sink.
    listen(table, { contact: (_, b) => void (b === table.pockets && potted++) })
    shoot(table, cue, 4, 45)
    while (potted === 0) tick(table)
    const heights: number[] = []
    // A sinking ball still counts as moving, so this loop records its height up to the end of the
    // fall.
    while (movingCount(table) > 0) {
      if (meddle) {
        setSpeed(table, cue, [3, 0, 0])
        resetPose(table, cue, [50, 50, 0.55])
      }
      tick(table)
      heights.push(table.z[cue])
    }
    return heights
  }
  const heights = fall(true)
  expect(heights).toHaveLength(17)
  expect(heights.at(-1)).toBe(-4.45)
  // Compared without tolerance: the meddled fall must match the undisturbed one in every height.
  expect(heights).toEqual(fall(false))
})

test('a moved coin finds a resting ball, and a bomb kicks in its report', () => {
  const { table, cue } = layout([[50, 50]])
  const bomb = addTrigger(table, { pos: [40, 50, 0.55], sim: coin })
  const heard: number[] = []
  listen(table, {
    contact(a, b) {
      heard.push(a, b)
      setSpeed(table, a, [0, 12, 0])
    },
  })
  tick(table)
  // The coin now lies 1 unit from the ball, less than the radii together, 0.55 + 0.7 = 1.25, so
  // they overlap although the ball rests.
  drive(table, bomb, [49, 50, 0.55])
  tick(table)
  tick(table)
  expect(heard.slice(0, 2)).toEqual([cue, bomb])
  // The report set 12; the margin allows for slowing in the ticks.
  expect(table.vy[cue]).toBeGreaterThan(11)
})

test('a driven ball is immovable until it is placed again', () => {
  const { table, cue, ids } = layout([
    [46, 50],
    [50, 45],
  ])
  drive(table, ids[1], [50, 50, 0.55])
  shoot(table, cue, 8, 0)
  playOut(table)
  expect([table.x[ids[1]], table.y[ids[1]]]).toEqual([50, 50])
  // Contact comes at x = 50 - 1.1 = 48.9, and the driven ball does not give way, so the cue ball
  // cannot pass.
  expect(table.x[cue]).toBeLessThan(49)
})

test('a wall that is moved, taken out or removed is met where it is', () => {
  const { table, cue } = layout([[40, 50]])
  const block = addFixed(table, {
    pos: [50, 50, 0],
    sim: { cld_grp: 2, cld_msk: 836, shape: { type: 'cydr', r: 0.7, h: 1.4, offset: [0, 0, 0.7] } },
  })
  const free = () => sweep(table, 0.55, [40, 50], [60, 50], 2, cue, noHit()) * 20
  // The block's radius and the ball's come off the distance: 10 - 0.7 - 0.55 = 8.75.
  expect(free()).toBeCloseTo(8.75, 9)
  const built = table.table
  setPose(table, block, [55, 50, 0.55], [0, 0, 0, 1])
  // Identity is compared: moving the block keeps the table already built, yet the sweep below
  // finds it 5 units further on.
  expect(table.table).toBe(built)
  expect(free()).toBeCloseTo(13.75, 9)
  takeOut(table, block)
  expect(free()).toBe(20)
  putIn(table, block)
  expect(free()).toBeCloseTo(13.75, 9)
  remove(table, block)
  expect(free()).toBe(20)
})

test('the field grows to hold any number of balls', () => {
  const f = poolTable()
  // Six rows of 25, spaced 1.2 apart, which exceeds the diameter of 1.1, so no balls overlap at
  // the start.
  const ids = Array.from({ length: 150 }, (_, k) =>
    layBall(f, 35 + (k % 25) * 1.2, 44 + Math.floor(k / 25) * 1.2),
  )
  const pos: number[] = []
  readPose(f, ids[0], pos)
  expect(pos).toEqual([35, 44, 0.55])
  expect(new Set(ids).size).toBe(150)
  shoot(f, ids[0], 20, 20)
  playOut(f)
})
