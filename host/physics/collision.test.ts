/*
 * Strokes on a laid-out table are checked against expected speeds, headings and resting places.
 * Each test places the balls and shoots, then reads the velocities soon after the hit, or plays on
 * to see what spin and cloth add. The `ice` layouts remove friction, so that restitution and
 * geometry alone set the result.
 */
import { expect, test } from 'vitest'
import { heading, near, ROLL } from './fixture/near.ts'
import { ice, layout } from './fixture/pool.ts'
import { playOut, shoot } from './fixture/strokes.ts'
import { type Field, setGhost, speedOf, tick } from './index.ts'

const DEGREE = Math.PI / 180

/** Ticks on until a ball that lay still moves. */
function untilHit(f: Field, id: number): void {
  for (let n = 0; f.vx[id] === 0 && f.vy[id] === 0; n++) {
    if (n > 600) throw new Error(`ball ${id} was not hit`)
    tick(f)
  }
}

test('a full hit transfers all speed but the restitution loss', () => {
  const { table, cue, ids } = layout(
    [
      [46, 50],
      [50, 50],
    ],
    ice,
  )
  shoot(table, cue, 8, 0)
  untilHit(table, ids[1])
  // Equal masses with a restitution product of 0.98 give the struck ball 8 * (1 + 0.98) / 2 =
  // 7.92.
  near(table.vx[ids[1]], 7.92, 0.01)
  near(table.vx[cue], 0.08, 0.01)
})

test('after a half hit without friction the paths part at almost a right angle', () => {
  const { table, cue, ids } = layout(
    [
      [50 - 1.1 * Math.SQRT1_2, 50 - 1.1 * Math.SQRT1_2],
      [50, 50],
    ],
    ice,
  )
  shoot(table, cue, 8, 0)
  tick(table)
  const [ax, ay, bx, by] = [table.vx[cue], table.vy[cue], table.vx[ids[1]], table.vy[ids[1]]]
  // The closing speed is 8 * cos 45° = 5.657 and 99 % of it passes on: the struck ball gets (3.96,
  // 3.96), the cue ball keeps (4.04, -3.96), which heads -44.43°.
  near(heading(bx, by) - heading(ax, ay), 89.43, 0.02)
  near((ax * ax + ay * ay + bx * bx + by * by) / 64, 0.99, 0.001)
  near(ax + bx, 8, 1e-9)
  near(ay + by, 0, 1e-9)
})

test('a rolling cue ball leaves a half ball hit at a third of a right angle and more', () => {
  const { table, cue, ids } = layout([
    [46, 50],
    [50, 50.55],
  ])
  shoot(table, cue, 8, 0, 0, ROLL)
  untilHit(table, ids[1])
  // These three beats let the remaining roll bend the cue ball's path; right after the hit it has
  // hardly acted.
  for (let n = 0; n < 45; n++) tick(table)
  near(Math.abs(heading(table.vx[cue], table.vy[cue])), 33.1, 0.7)
})

test('a rolling cue ball follows', () => {
  const { table, cue, ids } = layout([
    [40, 50],
    [44, 50],
  ])
  shoot(table, cue, 2.5, 0, 0, ROLL)
  playOut(table)
  near(table.x[cue] - 42.9, 3.6, 0.2)
  near(table.x[ids[1]] - 44, 17.7, 0.3)
})

test.each([
  { short: 2, speed: 4, back: 6.6, tolerance: 0.4 },
  { short: 6, speed: 6, back: 13.8, tolerance: 0.7 },
  { short: 6, speed: 4, back: -0.7, tolerance: 0.3 },
])('draw: $short short of the ball with $speed comes back by $back', ({ short, speed, back, tolerance }) => {
  const { table, cue } = layout([
    [58.9 - short, 50],
    [60, 50],
  ])
  shoot(table, cue, speed, 0, 0, 1)
  playOut(table)
  // At contact the cue ball's centre is at 60 - 2 * 0.55 = 58.9; a negative `back` means that it
  // stopped beyond that point.
  near(58.9 - table.x[cue], back, tolerance)
})

test('the second of two touching balls leaves along their line', () => {
  const a = 28.648 * DEGREE
  const { table, cue, ids } = layout([
    [46, 50],
    [50, 50],
    [50 + 1.1 * Math.cos(a), 50 + 1.1 * Math.sin(a)],
  ])
  shoot(table, cue, 6, 0)
  untilHit(table, ids[2])
  near(heading(table.vx[ids[2]], table.vy[ids[2]]), 28.648, 0.01)
  near(speedOf(table, ids[2]), 4.5, 0.1)
})

test('two balls hit at once part evenly', () => {
  const { table, cue, ids } = layout(
    [
      [46, 50],
      [50, 50.55],
      [50, 49.45],
    ],
    ice,
  )
  shoot(table, cue, 6, 0)
  untilHit(table, ids[1])
  // Both normals lie 30° off the shot, so each ball gets 6 * 0.866 * 1.98 / (1 + 2 * 0.75) =
  // 4.115, which leaves the cue ball 6 - 2 * 4.115 * 0.866 = -1.13.
  near(speedOf(table, ids[1]), 4.116, 0.01)
  near(speedOf(table, ids[1]) - speedOf(table, ids[2]), 0, 1e-9)
  near(table.vx[cue], -1.129, 0.01)
})

test('the struck ball leaves along the line that the aim showed', () => {
  const direction = (record: boolean) => {
    const { table, cue, ids } = layout([
      [45, 50],
      [50, 50.3],
    ])
    const a = 17 * DEGREE
    const centre = [50 - Math.sqrt(1.1 * 1.1 - 0.3 * 0.3), 50, 0.55]
    // The natural line is asin(0.3 / 1.1) = 15.83°, so the aim is about 0.02 rad off, within the
    // range that is corrected.
    if (record) setGhost(table, ids[1], centre, [3 * Math.cos(a), 3 * Math.sin(a), 0])
    shoot(table, cue, 8, 0)
    untilHit(table, ids[1])
    expect(table.ghost.on).toBe(0)
    return heading(table.vx[ids[1]], table.vy[ids[1]])
  }
  near(direction(true), 17, 1e-6)
  near(direction(false), 15.83, 0.005)
})
