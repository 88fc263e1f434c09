import { expect, test } from 'vitest'
import { isJsonWithin, list, number } from './check.ts'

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

test('the length of a value as JSON is found without writing it', () => {
  let deep: unknown[] = []
  for (let i = 0; i < 10_000; i++) deep = [deep]
  const cases: [string, unknown, boolean][] = [
    ['a short record', { a: [1, 'two', null], b: { c: true } }, true],
    ['a long text', { a: 'x'.repeat(1000) }, false],
    ['many keys', Object.fromEntries(Array.from({ length: 200 }, (_, i) => [`k${i}`, 0])), false],
    ['ordinary numbers', Array(100).fill(0.125), true],
    ['numbers with many digits', Array(100).fill(1 / 3), false],
    ['numbers that take long to write', Array(100).fill(69e267), false],
    ['lists in lists without end', deep, false],
  ]
  for (const [name, value, fits] of cases) expect([name, isJsonWithin(value, 1000)]).toEqual([name, fits])
})
