import { expect, test } from 'vitest'
import { FairQueue } from './fairQueue.ts'

/** Plays turns, each at the price that its text ends with, and gives who had them. */
function turns(queue: FairQueue<string>, count: number): string[] {
  return Array.from({ length: count }, () => {
    const [name, cost] = queue.next()?.split(' ') ?? []
    if (name) queue.end(Number(cost))
    return name ?? '-'
  })
}

test('who has had least goes next, first among addresses, then among the players of one', () => {
  const queue = new FairQueue<string>()
  for (let i = 0; i < 9; i++) {
    queue.add('1.1.1.1', 'a', 'a 11')
    queue.add('1.1.1.1', 'b', 'b 30')
  }
  expect(turns(queue, 4)).toEqual(['a', 'b', 'a', 'a'])
  // Nobody else has waited so far, so somebody who comes now gets as much as they, but no more.
  for (let i = 0; i < 4; i++) queue.add('2.2.2.2', 'c', 'c 20')
  expect(turns(queue, 6)).toEqual(['b', 'c', 'c', 'a', 'c', 'a'])
})

test('what a player has had counts for the others at his address', () => {
  const queue = new FairQueue<string>()
  queue.add('1.1.1.1', 'a', 'a 100')
  for (let i = 0; i < 3; i++) queue.add('2.2.2.2', 'c', 'c 1')
  expect(turns(queue, 1)).toEqual(['a'])
  queue.add('1.1.1.1', 'new', 'new 1')
  expect(turns(queue, 5)).toEqual(['c', 'c', 'c', 'new', '-'])
})
