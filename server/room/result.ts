import type { JsonRecord } from '#protocol/check.ts'
import type { Move } from '#protocol/records.ts'
import { isPlausibleStroke } from '../contest/rounds.ts'
import type { ServerContext } from '../context.ts'
import { isBotBeatable } from '../matches.ts'
import type { Match } from '../store/matches.ts'
import {
  hasCueBall,
  hasStroke,
  isPlausibleDuration,
  isPlausibleEnd,
  isPlausibleMove,
  isPlausibleRound,
  isPlausibleTable,
  readTable,
} from './plausible.ts'

/** The end of a round, as the player's client reports it. */
export interface RoundEnd {
  round: number
  time: number
  moveId: number
  nextState: JsonRecord
  nextUser: string
  gameEnd: 0 | 1
  winner: string
  moves?: Move[]
  score?: number
}

/**
 * Whether an honest client can report this end of a round. `before`: state at the start of the round; `elapsed`: ms
 * since the end of the last one.
 */
export function isPlausibleResult(
  context: ServerContext,
  match: Match,
  end: RoundEnd,
  moves: Move[],
  before: JsonRecord,
  elapsed: number,
): boolean {
  const { nextState, nextUser, gameEnd, winner, score = 0 } = end
  const { users, rule } = match
  const [lying, after] = [readTable(before), readTable(nextState)]
  const isBot = match.bot === 1 && match.curUser === users[1]
  if (!after || !moves.every(move => isPlausibleMove(move, isBot))) return false
  if (!isPlausibleRound(moves) || !isPlausibleDuration(moves, elapsed)) return false
  if (!users.includes(nextUser) || (gameEnd && !users.includes(winner))) return false
  if (match.kind === 'contest') {
    const stroke = { before, after: nextState }
    const [roundNum, hadSecondChance] = [rule.roundNum ?? 0, match.cheated === 1]
    return isPlausibleStroke(stroke, {
      score,
      gameEnd,
      roundNum,
      hasStroke: hasStroke(moves),
      hadSecondChance,
    })
  }
  if (!isPlausibleTable(match, lying, after, moves)) return false
  if (!gameEnd) return hasCueBall(nextState, after)
  if (match.bot && winner === users[0] && !isBotBeatable(context, match)) return false
  return isPlausibleEnd(match, nextState, lying, after, winner)
}
