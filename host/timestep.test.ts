/*
 * Feeds the timestep computed frame times instead of a real clock, so the tick counts are
 * repeatable.
 */
import { expect, test } from 'vitest'
import { FixedTimestep } from './timestep.ts'

/** Ticks that run within `seconds` on a monitor of `rate` pictures a second. */
function ticks(rate: number, seconds: number, most = 6) {
  const pace = new FixedTimestep(0)
  let sum = 0
  for (let frame = 1; frame <= rate * seconds; frame++) sum += pace.due((frame * 1000) / rate, most)
  return sum
}

test.each([30, 50, 60, 75, 90, 144, 240])('60 ticks a second at %i frames a second', rate => {
  expect(Math.abs(ticks(rate, 100) - 6000)).toBeLessThanOrEqual(1)
})

test('older ticks are dropped, and one that ran early is not run again', () => {
  // A frame of 500 ms makes 30 ticks due: 20 frames give 20 * 6, or 20 * 30 under the higher
  // limit.
  expect(ticks(2, 10)).toBe(120)
  expect(ticks(2, 10, 120)).toBe(600)
  const pace = new FixedTimestep(0)
  pace.borrow()
  // The borrowed 16.67 ms leave 0.33 at 17 ms and 17.33 at 34 ms.
  expect([5, 17, 34].map(now => pace.due(now, 6))).toEqual([0, 0, 1])
})
