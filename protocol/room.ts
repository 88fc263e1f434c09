import {
  choice,
  decimal,
  integer,
  list,
  maxJsonLength,
  number,
  opaque,
  optional,
  orElse,
  text,
  userText,
} from './check.ts'
import { clientInfo, flag, ixo, message, userId } from './message.ts'
import { move as anyMove, fileName, matchShape, roundEntry } from './records.ts'

const round = integer(0, 100_000)
const moveId = integer(0, 1000)
const nextState = opaque(64 * 1024)
const move = maxJsonLength(4000, anyMove)
/** Longest list of a round's moves, in characters of JSON. The game thins the list out long before. */
export const MAX_MOVES_SIZE = 128 * 1024
const moves = maxJsonLength(MAX_MOVES_SIZE, list(anyMove, 2000))

const roundEnd = {
  round,
  time: number,
  /** Number of moves made. */
  moveId: orElse(moveId, 0),
  nextState,
  nextUser: userId,
  gameEnd: orElse(flag, 0),
  winner: orElse(text(64), ''),
}

/** An online match. Round states and moves are kept and passed on as they came. */
export const room = {
  LoginIXOGame: message(
    { userId: orElse(userId, ''), token: orElse(text(100), ''), ixo, gameId: text(64), clientInfo },
    matchShape,
    { anonymous: 1 },
  ),
  /** Rounds of a match, as many as fit into a reply. If the last of them has `moves`, there are more. */
  GetIXOGameRound: message({ round, num: integer(1, 10_000) }, { rounds: list(roundEntry, 10_000) }),
  /** In a live match a move has a `moveId`; in a turn-based one, a move that is only for show has `fx` 1. */
  IXOGameMove: message({ round, moveId: optional(moveId), move, fx: optional(flag) }, {}),
  IXOGameMoveBOT: message({ round, moveId, move }, {}),
  IXOGameEndRound: message(
    { ...roundEnd, moves: optional(moves), score: optional(number) },
    { rank: optional(number), rank_loc: optional(number) },
  ),
  IXOGameEndRoundBOT: message(roundEnd, {}),
  IXOGameRoundACK: message({ round }, {}),
  IXOGameForceEnd: message({ reason: choice('SURRENDER', 'KICKTIMEOUT') }, {}),
  IXOGameAboutKickWin: message({}, {}),
  IXOGameChat: message({ textId: integer(-1, 5), text: orElse(userText(100), '') }, {}),
  IXOGameVoice: message({ fileURL: fileName, time: decimal(0, 125) }, {}),
  IXOGameResetRound: message({ round }, {}),
  IXOGameApprove: message({ round }, {}),
}
