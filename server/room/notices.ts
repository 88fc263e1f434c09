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

/**
 * Tells both players' lobbies about a finished round of a turn-by-turn match. The shooter's opponent also gets a chat
 * line when the match is over, or when it is his turn and he is not in the room.
 */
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

/** Tells both players that one of them has given up or run out of time, each from his own point of view. */
export function notifyEnd(context: ServerContext, match: Match, loser: string, why: 'GiveUp' | 'Timeout') {
  const other = match.users.find(user => user !== loser)!
  writeOwnNotice(context, loser, loser, other, lineOf(match, `You${why}`, -1))
  writeOwnNotice(context, other, loser, other, lineOf(match, `Opp${why}`, -1))
}
