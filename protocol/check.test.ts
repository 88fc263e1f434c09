/*
 * Holds the list checker and the JSON length test to values at their limits and just past them.
 */
import { expect, test } from 'vitest'
import { isJsonWithin, list, number } from './check.ts'

/**
 * The maximum comes before the minimum in these arguments, so one to three entries pass.
 */
const oneToThree = list(number, 3, 1)

test.each([[[7]], [[7, 8, 9]]])('a list within its length limits passes: %j', value => {
  expect(oneToThree(value, 'ids')).toEqual(value)
})

test.each([
  [[], 'ids: 1 to 3 entries are wanted, not 0'],
  [[7, 8, 9, 10], 'ids: 1 to 3 entries are wanted, not 4'],
  [[7, '8'], 'ids[1]: a number'],
])('the list %j is rejected with the name of the field', (value, message) => {
  expect(() => oneToThree(value, 'ids')).toThrow(message)
})

test('a value that is too long or too deep as JSON is found', () => {
  let deep: unknown[] = []
  // At this depth JSON.stringify can run out of stack and throw, which isJsonWithin has to turn
  // into false.
  for (let i = 0; i < 100_000; i++) deep = [deep]
  const cases: [string, unknown, boolean][] = [
    ['a short record', { a: [1, 'two', null], b: { c: true } }, true],
    ['a long text', { a: 'x'.repeat(1000) }, false],
    ['numbers with many digits', Array(100).fill(1 / 3), false],
    ['lists in lists without end', deep, false],
  ]
  // The name stands in both pairs so that a failure shows which case it was.
  for (const [name, value, fits] of cases) expect([name, isJsonWithin(value, 1000)]).toEqual([name, fits])
})
