/*
 * Declares the requests of the opponent search, from logging a link in to looking for a game,
 * picking a player and giving up. Replies that describe the same thing share one shape, and a
 * wrong user or token is answered with -1 throughout.
 */
import { type Check, decimal, integer, list, number, object, optional, orElse, text } from './check.ts'
import { flag, ixo, message, userId } from './message.ts'
import { gameId, type Position } from './records.ts'

/** [longitude, latitude], unlike on the user server. */
const place: Check<Position | undefined> = (value, field) => {
  // A place that is not a list counts as absent and does not fail the login. A list is checked
  // strictly: [116.4, 39.9] passes, but in swapped order 116.4 exceeds the latitude limit of 90
  // and the request is rejected.
  if (!Array.isArray(value)) return undefined
  return [decimal(-180, 180)(value[0], `${field}[0]`), decimal(-90, 90)(value[1], `${field}[1]`)]
}
const player = object({ userId })
const scan = {
  scan: object({
    wait: list(player, 10),
    online: list(player, 15),
    games: list(object({ users: list(player, 2, 2) }), 5),
  }),
}
/**
 * Both fields are optional, so a reply without a game is valid too.
 */
const found = { gameSvr: optional(text(300)), gameId: optional(gameId) }
const room = text(40)
/**
 * Absent credentials become empty texts and pass this check, so whoever handles the request has to
 * judge them.
 */
const credentials = { userId: orElse(userId, ''), token: orElse(text(100), '') }
const options = { authErrorCode: -1 }

/** The opponent search. */
export const match = {
  Login: message({ ...credentials, geoPos: place }, scan, {
    ...options,
    anonymous: 1,
  }),
  Scan: message({}, scan, options),
  StartSeek: message({ chip: number, room, isAR: orElse(flag, 0) }, {}, options),
  SeekGame: message(
    { chip: number, room, maxDis: orElse(number, -1), isAR: orElse(flag, 0), count: integer(0, 100_000) },
    { game: optional(object({ gameId, users: list(userId, 2, 2), bot: flag })) },
    options,
  ),
  CancelSeek: message({}, {}, options),
  GiveUpChip: message({}, {}, options),
  PickPlayer: message({ oppId: text(64) }, {}, options),
  /** Logs the link in, as "Login" does. */
  StartMatch: message({ ...credentials, ixo, room }, found, { ...options, anonymous: 1 }),
  NextMatch: message({}, found, options),
  CancelMatch: message({}, found, options),
}
