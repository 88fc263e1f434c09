import type { Match } from '../store/matches.ts'
import { SECOND } from '../time.ts'

/** Whom a match waits for, since when, and since he last did something. */
export interface Waiting {
  waitsFor: string
  waitBegan: number
  waitsSince: number
}

/** After so long a live match ends by itself, at the earliest. */
const MAX_WAIT = 90 * SECOND
/** After so long the other player may claim the win. */
const TIMEOUT = { firstMove: 60 * SECOND, move: 40 * SECOND, ack: 30 * SECOND }
/** In AR each player first finds room to walk, and a place for the table. */
const AR_START = 180 * SECOND
/** After so long no move and no return begins the wait for a player again: his clocks have long run out. */
const MAX_DELAY = { turn: 180 * SECOND, ack: 60 * SECOND }

/** The other player of a live match has not yet seen the end of its last round. */
const awaitsAck = ({ kind, bot, round, lastAck }: Match) => kind === 'live' && !bot && round - 1 > lastAck

/** Who is to do something now. `shooter`: who played the last round. */
export function awaited(match: Match, shooter: string): string {
  const { users, bot, curUser } = match
  if (bot) return users[0]
  return awaitsAck(match) ? users.find(user => user !== shooter)! : curUser
}

export function timeoutOf(match: Match): number {
  const { ar, round } = match
  const isAck = awaitsAck(match)
  if (ar && round === (isAck ? 1 : 0)) return AR_START
  if (isAck) return TIMEOUT.ack
  return round === 0 ? TIMEOUT.firstMove : TIMEOUT.move
}
export const endTimeoutOf = (match: Match) => Math.max(MAX_WAIT, timeoutOf(match))

export const maxDelay = (match: Match) => (awaitsAck(match) ? MAX_DELAY.ack : MAX_DELAY.turn)
