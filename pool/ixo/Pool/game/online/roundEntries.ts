import { integer, list, number, object } from '#protocol/check.ts'
import type { Move, RoundEntry } from '#protocol/records.ts'
import type { MatchRound } from '../match.ts'
import type { PlayedMove } from '../moves.ts'

/** A round as the match keeps it. Once it has ended, `moves` is the same list as `curMoves`. */
export interface Round extends MatchRound {
  round: number
  moves?: PlayedMove[]
  /** The moves of the round, by their ids. */
  curMoves: PlayedMove[]
  /** Moves that came ahead of their turn, by their ids. */
  pendingMoves?: Map<number, PlayedMove>
}

const vector = list(number, 3, 2)
const checkGhost = object({ ball: integer(0, 255), pos: vector, dit: vector, ballDit: vector, nm: vector })

/** The protocol has checked all of a move but the ghost ball: a stroke with a malformed one runs without it. */
export function readMove(move: Move): PlayedMove {
  try {
    if (move.gostVO) checkGhost(move.gostVO, 'gostVO')
    return move as PlayedMove
  } catch {
    return { ...(move as PlayedMove), gostVO: null }
  }
}

/** Converts a round from the server. The rules check its `initState` before they lay it out. */
export function readRound({ round, user, initState, isSynced, moves, curMoves = [] }: RoundEntry): Round {
  const known = (moves ?? curMoves).map(readMove)
  const state = initState as object as NonNullable<Round['initState']>
  return { round, user, initState: state, isSynced, curMoves: known, ...(moves && { moves: known }) }
}

/** Adds a move of an open round. False when it is known already, or must wait for earlier ones. */
export function addMove(round: Round, id: number, move: PlayedMove): boolean {
  const { curMoves } = round
  if (id > curMoves.length) {
    round.pendingMoves ??= new Map()
    round.pendingMoves.set(id, move)
    return false
  }
  const known = curMoves.at(id)
  if (known && (move.op === 'none' || (known.op === move.op && known.time === move.time))) return false
  // Another move under a known id: both the server and the shooter have lost the turn's moves, and it begins anew.
  curMoves.length = id
  for (let next: PlayedMove | undefined = move; next; next = round.pendingMoves?.get(curMoves.length)) {
    round.pendingMoves?.delete(curMoves.length)
    curMoves.push(next)
  }
  return true
}
