import type { Hall } from '../hall.ts'
import { writeNotice, writeOwnNotice } from '../lines.ts'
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
export function tellOfRound(hall: Hall, match: Match, shooter: string, round: number, isNextHere: boolean) {
  const { id: gameId, time, curUser } = match
  const ssn = { gameId, time, round: match.round, curUser }
  for (const user of match.users) hall.push(user, { unit: 'IXOPool', msg: 'UpdateSsn', ssn })
  const other = match.users.find(user => user !== shooter)!
  const gameMsg = match.endTime > 0 ? 'GameEnd' : curUser !== shooter && !isNextHere ? 'NewRound' : undefined
  if (!gameMsg) return
  const first = hall.store.matches.turnStart(gameId, round, shooter)
  writeNotice(hall, shooter, other, lineOf(match, gameMsg, first))
}

/** When one of the two has given up, or has not played for too long: each reads it from his own side. */
export function tellOfEnd(hall: Hall, match: Match, loser: string, why: 'GiveUp' | 'Timeout') {
  const other = match.users.find(user => user !== loser)!
  writeOwnNotice(hall, loser, loser, other, lineOf(match, `You${why}`, -1))
  writeOwnNotice(hall, other, loser, other, lineOf(match, `Opp${why}`, -1))
}
