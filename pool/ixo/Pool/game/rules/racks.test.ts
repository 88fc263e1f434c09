/*
 * Checks the racks over 200 seeds for repeatability, a full set of balls, fixed key balls and a
 * cue ball within its range, and the seedless snooker rack for counts and spacing.
 */
import { expect, test } from 'vitest'
import { TQZRandom } from '#host/services/random.ts'
import { type Rack, rack8Ball, rack9Ball, rackSnooker, type Spot } from './racks.ts'

/**
 * Smallest centre distance over all pairs; the last ball's empty slice adds nothing.
 */
const nearest = (balls: Spot[]) =>
  Math.min(...balls.flatMap((a, i) => balls.slice(i + 1).map(b => Math.hypot(a.x - b.x, a.y - b.y))))

test.each([
  ['8-ball', rack8Ball, 57, 0.15, 15, [4, 8]],
  ['9-ball', rack9Ball, 58, 0.5, 9, [4, 9]],
] as const)('%s racks differ by their seed alone', (_, rack, apex, shift, count, [middle, ball]) => {
  const seen = new Set<string>()
  for (let seed = 1; seed <= 200; seed++) {
    const one: Rack = rack(new TQZRandom(seed))
    const cue = one.balls.at(-1)!
    expect(rack(new TQZRandom(seed))).toEqual(one)
    expect(one.balls.map(({ ball }) => ball).sort((a, b) => a - b)).toEqual([...Array(count + 1).keys()])
    // Index 4 is the centre of the third row in both shapes, hence y 50.
    expect(one.balls[middle]).toMatchObject({ ball, y: 50 })
    if (count === 9) expect(one.balls[0]).toMatchObject({ ball: 1, x: one.apex })
    expect(Math.abs(one.apex - apex)).toBeLessThanOrEqual(shift)
    expect(cue.x > 39 && cue.x <= 42 && cue.y >= 47.5 && cue.y <= 52.5).toBe(true)
    expect(nearest(one.balls)).toBeCloseTo(1.11)
    seen.add(one.balls.map(({ ball }) => ball).join())
  }
  // Shuffles may coincide, so up to nine repeated orders among the 200 are accepted.
  expect(seen.size).toBeGreaterThan(190)
})

test('snooker: fifteen reds touch each other and the pink', () => {
  const balls = rackSnooker()
  expect(balls.filter(({ ball }) => ball === 1)).toHaveLength(15)
  expect(balls).toHaveLength(22)
  expect(nearest(balls)).toBeCloseTo(0.79)
})
