import { writeNotice, writeOwnNotice } from '../chatLines.ts'
import type { ServerContext } from '../context.ts'
import type { Match } from '../store/matches.ts'

const lineOf = (match: Match, gameMsg: string, round: number) => ({
  type: 'game' as const,
  ixo: 'Pool' as const,
  gameMsg,
  text: '',
  rule: match.rule,
  bidChip: 0,
  gameId: match.id,
  round,
})

/** After a round of a turn-by-turn match: both lobbies, and a line in the chat when there is something to come for. */
export function notifyRound(
  context: ServerContext,
  match: Match,
  shooter: string,
  round: number,
  isNextHere: boolean,
) {
  const { id: gameId, time, curUser } = match
  const ssn = { gameId, time, round: match.round, curUser }
  for (const user of match.users) context.push(user, { unit: 'IXOPool', msg: 'UpdateSsn', ssn })
  const other = match.users.find(user => user !== shooter)!
  const gameMsg = match.endTime > 0 ? 'GameEnd' : curUser !== shooter && !isNextHere ? 'NewRound' : undefined
  if (!gameMsg) return
  const first = context.store.matches.turnStart(gameId, round, shooter)
  writeNotice(context, shooter, other, lineOf(match, gameMsg, first))
}

/** When one of the two has given up, or has not played for too long: each reads it from his own side. */
export function notifyEnd(context: ServerContext, match: Match, loser: string, why: 'GiveUp' | 'Timeout') {
  const other = match.users.find(user => user !== loser)!
  writeOwnNotice(context, loser, loser, other, lineOf(match, `You${why}`, -1))
  writeOwnNotice(context, other, loser, other, lineOf(match, `Opp${why}`, -1))
}
