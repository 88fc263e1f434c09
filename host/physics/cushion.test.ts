/*
 * A single ball is sent against the far long cushion, or along it, to pin down how a rebound
 * changes speed and direction. The helpers split a bank into two moments: the first tick on the
 * way back, and the later one when the ball has stopped slipping on the cloth. They must run in
 * that order, since a rolling ball already meets the second condition before the cushion.
 */
import { expect, test } from 'vitest'
import { heading, near, ROLL } from './fixture/near.ts'
import { layout } from './fixture/pool.ts'
import { shoot } from './fixture/strokes.ts'
import { type Field, type Motion, speedOf, tick } from './index.ts'

/** Ticks on until the ball comes back from the far long cushion. */
function untilBack(f: Field, id: number): void {
  // The stroke must have a part towards positive y; a ball that stops short keeps `vy` at 0 and
  // ends in the error.
  for (let n = 0; f.vy[id] >= 0; n++) {
    if (n > 600) throw new Error('the ball met no cushion')
    tick(f)
  }
}

/** Ticks on until the ball rolls, or rests. */
function untilRolls(f: Field, id: number): void {
  const r = f.r[id]
  // This is the speed of the ball's lowest point over the cloth: zero in pure rolling, and also at
  // rest.
  const slip = () => Math.hypot(f.vx[id] - r * f.wy[id], f.vy[id] + r * f.wx[id])
  while (slip() > 0.01) tick(f)
}

test('a bank leaves at the angle at which it came, and bends a little until it rolls', () => {
  const { table, cue } = layout([[46, 50]])
  shoot(table, cue, 5, 45, 0, ROLL)
  untilBack(table, cue)
  near(heading(table.vx[cue], table.vy[cue]), -45, 0.1)
  untilRolls(table, cue)
  // Adding 90 measures from straight back, so the heading goes from -45 to about -43.8, a little
  // flatter to the cushion.
  near(heading(table.vx[cue], table.vy[cue]) + 90, 46.2, 0.5)
})

test('straight back it keeps nine tenths of its speed, two thirds once it rolls', () => {
  const { table, cue } = layout([[56, 50]])
  shoot(table, cue, 5, 90, 0, ROLL)
  let before = 0
  while (table.vy[cue] >= 0) {
    before = speedOf(table, cue)
    tick(table)
  }
  near(speedOf(table, cue) / before, 0.9, 0.02)
  untilRolls(table, cue)
  // A ball that slides without spin keeps 5/7 of its speed once it rolls; 0.9 * 5/7 = 0.643 is
  // close to this.
  near(speedOf(table, cue) / before, 0.636, 0.015)
})

test.each([
  { side: 1, turns: 0, to: 0, tolerance: 1e-6 },
  { side: -1, turns: 0, to: 0, tolerance: 1e-6 },
  { side: 1, turns: 1, to: 13.9, tolerance: 0.5 },
  { side: -1, turns: 1, to: -13.9, tolerance: 0.5 },
])('side $side turns the rebound by $to when its factor is $turns', ({ side, turns, to, tolerance }) => {
  const { table, cue } = layout([[56, 53]], { cad_angz_speed_factor: turns })
  shoot(table, cue, 6, 90, side, 0)
  untilBack(table, cue)
  near(heading(table.vx[cue], table.vy[cue]) + 90, to, tolerance)
})

test('running side makes a rebound faster, check side slower, and neither turns it', () => {
  const rebound = (side: number, motion?: Partial<Motion>) => {
    const { table, cue } = layout([[40, 51]], motion)
    shoot(table, cue, 6, 45, side, 0)
    untilBack(table, cue)
    return { speed: speedOf(table, cue), angle: heading(table.vx[cue], table.vy[cue]) }
  }
  const plain = rebound(0)
  const [a, b] = [rebound(1), rebound(-1)]
  near(a.angle, plain.angle, 0.05)
  near(b.angle, plain.angle, 0.05)
  near(a.speed / plain.speed, 1.16, 0.03)
  near(b.speed / plain.speed, 0.84, 0.03)
})

test('a ball frozen to a cushion runs along it and is reported once a tick', () => {
  const { table, cue } = layout([[38, 57.6282]])
  const heard: number[] = []
  table.listener = { contact: (a, b) => heard.push(a, b), touch() {}, struck() {}, rest() {} }
  shoot(table, cue, 3, 0)
  for (let n = 0; n < 40; n++) tick(table)
  // A tick has four substeps, yet the contact may be heard only once in each.
  expect(heard).toEqual(Array.from({ length: 40 }, () => [cue, table.cushions]).flat())
  expect(table.y[cue]).toBe(57.6282)
})
