/*
 * Plays several turns on one counter of master-view uses and compares what the button offers in
 * each with an expected list, for stages and for matches.
 */
import { expect, test } from 'vitest'
import type { Match } from '../../game/match.ts'
import { MasterUse } from './masterUse.ts'

const logic = { curPlayerIdx: 1 }
/**
 * The shooter is player 1, so the 9 uses of player 0 must neither affect an offer nor change.
 */
const online = (rule: object, gems = 1000) =>
  ({
    curRound: 3,
    gameInfo: { rule, curGemNum: gems, useMasterNum: [9, 0], useMasterRound: [0, 0] },
  }) as unknown as Match
/** Uses the master view in each turn, and returns what its button showed. */
function play(turns: number, rule: object, match: Match | null) {
  const master = new MasterUse()
  return Array.from({ length: turns }, () => {
    master.startTurn()
    const { open, count, gems } = master.offer(rule, match, logic)
    // Using the view twice in one turn counts once.
    for (let i = 0; open && i < 2; i++) master.use(match, logic)
    return open ? `${count ?? 'free'}${gems ? ' gems' : ''}` : 'closed'
  })
}

// With two free uses, the third offer finds 2 - 2 = 0 beyond them and costs 10 gems; the fourth
// finds 1 and is closed. With `roundNum` the price doubles up to 64, then 128 is capped at 99.
test.each([
  ['a stage without a limit', {}, null, ['free', 'free', 'free']],
  ['a stage with two', { limitGemNum: 2 }, null, ['2', '1', 'closed']],
  ['a stage with none', { limitGemNum: 0 }, null, ['closed']],
  ['a match', {}, online({ freeMaster: 2 }), ['2', '1', '10 gems', 'closed']],
  ['a match without terms', {}, online({}), ['free', 'free']],
  [
    'a match of several tables',
    {},
    online({ freeMaster: 0, roundNum: 5 }),
    ['1', '2', '4', '8', '16', '32', '64', '99', '99'].map(price => `${price} gems`),
  ],
])('the master view in %s', (_, rule, match, shown) => {
  expect(play(shown.length, rule, match)).toEqual(shown)
  if (match) expect(match.gameInfo!.useMasterNum).toEqual([9, shown.filter(s => s !== 'closed').length])
})
