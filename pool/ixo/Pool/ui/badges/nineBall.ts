import type { Match } from '../../game/match.ts'
import type { BageBag } from './bag.ts'

const NINE = [1, 2, 3, 4, 5, 6, 7, 8, 9]

/** Badges for the winner of 9-ball: for an early 9, or for potting all balls alone, in order and one at a time. */
export function nineBallBadges({ rounds }: Pick<Match, 'rounds'>, winner: string): BageBag {
  // Rounds that are not loaded count as if all balls were on the table.
  const tables = Array.from(rounds, round => {
    const state = round?.initState
    return state && 'balls' in state ? state.balls.map(({ idx }) => idx) : NINE
  })
  const left = NINE.filter(ball => tables.at(-1)?.includes(ball))
  if (left.length) return { shortCut: left.includes(9) ? 0 : 1, byOrder: 0 }
  const strokes = tables.slice(1).map((after, i) => {
    const potted = NINE.filter(ball => tables[i].includes(ball) && !after.includes(ball))
    return potted.length && rounds[i]?.user !== winner ? 'lost' : potted.join('+')
  })
  return { shortCut: 0, byOrder: strokes.filter(Boolean).join() === NINE.join() ? 1 : 0 }
}
