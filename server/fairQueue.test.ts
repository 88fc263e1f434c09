/*
 * Checks the order of turns in the fair queue: each item's text carries a name and a price, so
 * running costs decide who is expected next.
 */
import { expect, test } from 'vitest'
import { FairQueue } from './fairQueue.ts'

/** Plays turns, each at the price that its text ends with, and gives who had them. */
function turns(queue: FairQueue<string>, count: number): string[] {
  return Array.from({ length: count }, () => {
    const [name, cost] = queue.next()?.split(' ') ?? []
    // An empty queue begins no turn, so there is none to end.
    if (name) queue.end(Number(cost))
    return name ?? '-'
  })
}

test('who has had least lately goes next, first among addresses, then among the players of one', () => {
  const queue = new FairQueue<string>(1000)
  for (let i = 0; i < 9; i++) {
    queue.add('1.1.1.1', 'a', 'a 11')
    queue.add('1.1.1.1', 'b', 'b 30')
  }
  // Both join at 1000 / 100 = 10. After one turn each, a has about 21 and b about 41, so a goes
  // twice more.
  expect(turns(queue, 4)).toEqual(['a', 'b', 'a', 'a'])
  // Somebody who comes now goes first until he has had as much.
  for (let i = 0; i < 4; i++) queue.add('2.2.2.2', 'c', 'c 20')
  expect(turns(queue, 6)).toEqual(['c', 'c', 'c', 'b', 'c', 'a'])
})

test('what somebody had long ago does not count', () => {
  const next = (...before: string[]) => {
    const queue = new FairQueue<string>(1000)
    for (const item of [...before, 'a 1', 'b 1']) {
      queue.add(item[0], '', item)
      if (before.includes(item)) turns(queue, 1)
    }
    return turns(queue, 1)
  }
  // The 9000 multiplies the weight by e^9, so a's old 50 falls below the joining floor, while b's
  // later 20 still counts.
  expect([next('a 50', 'b 20'), next('a 50', 'c 9000', 'b 20')]).toEqual([['b'], ['a']])
})

test('what a player has had counts for the others at his address', () => {
  const queue = new FairQueue<string>(1000)
  queue.add('1.1.1.1', 'a', 'a 100')
  for (let i = 0; i < 3; i++) queue.add('2.2.2.2', 'c', 'c 1')
  expect(turns(queue, 1)).toEqual(['a'])
  queue.add('1.1.1.1', 'new', 'new 1')
  // The address still carries about 120 from a's turn, so c's cheap items go first.
  expect(turns(queue, 5)).toEqual(['c', 'c', 'c', 'new', '-'])
})
