import { expect, test } from 'vitest'
import { list, number } from './check.ts'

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
