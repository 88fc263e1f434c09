import { SHOT_CLOCK } from '#protocol/shotClock.ts'
import type { Match } from '../store/matches.ts'
import { SECOND } from '../time.ts'

/** The player whom a match waits for, since when, and when he last did something, by the server's uptime. */
export interface Waiting {
  waitsFor: string
  waitBegan: number
  waitsSince: number
}

/** Shortest time without any action after which a live match ends by itself. */
const MAX_WAIT = SHOT_CLOCK + 60 * SECOND
/** Time after which the other player can claim the win. */
const TIMEOUT = { firstMove: SHOT_CLOCK + 30 * SECOND, move: SHOT_CLOCK + 10 * SECOND, ack: 30 * SECOND }
/** In AR, each player first has to find a place for the table. */
const AR_START = 180 * SECOND
/**
 * Within this time after the wait began, each action starts a player's time limit again. Later none does, since the
 * clocks on his screen have run out long ago.
 */
const MAX_DELAY = { turn: SHOT_CLOCK + 150 * SECOND, ack: 60 * SECOND }

/** Whether the shooter's opponent in a live match still has to acknowledge the end of the last round. */
const awaitsAck = ({ kind, bot, round, lastAck }: Match) => kind === 'live' && !bot && round - 1 > lastAck

/** The player whom a match waits for. `shooter`: the player of the last round. */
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
