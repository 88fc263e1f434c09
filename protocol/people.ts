import { type Check, choice, integer, list, number, object, optional, orElse, text } from './check.ts'
import { ixo, message, time, userId } from './message.ts'
import {
  invitations,
  type Position,
  position,
  profileShape,
  session,
  type UserRecord,
  userRecord,
  userShape,
} from './records.ts'

const target = { targetId: text(64) }
const positionOrNone: Check<Position | undefined> = (value, field) =>
  value === '' ? undefined : optional(position)(value, field)
const userOrId: Check<UserRecord | string> = (value, field) =>
  typeof value === 'string' ? value : userRecord(value, field)

/** Look-ups of players, and their positions. */
export const people = {
  FindUser: message(target, userShape),
  GetUserInfo: message(target, profileShape),
  GetUserPic4Note: message(target, { pic: list(text(100), 20) }),
  GetUserIXOInfo: message({ ...target, ixo }, { session: list(session, 1000), ...invitations }),
  GetShowUsers: message({ isGetVO: orElse(number, 0) }, { users: list(userOrId, 20) }),
  ResetGeoPos: message({ geopos: positionOrNone }, {}),
  ClearGeoPos: message({}, {}),
  FindNearPlayer: message(
    {
      geoPos: positionOrNone,
      gender: orElse(choice('A', 'M', 'F'), 'A'),
      page: integer(0, 10_000),
      count: integer(1, 100),
    },
    { list: list(object({ userId, distance: position }), 100) },
  ),
}

/** One change of a player's relations, as he sees it. */
const relationOp = object({
  op: choice('addLike', 'delLike', 'addFans', 'delFans', 'addBlock', 'delBlock'),
  uid: userId,
})
export type RelationOp = ReturnType<typeof relationOp>

/** Either the changes since the time that was asked for, or `fullLoad`: the client has to fetch the whole lists. */
const log = { fullLoad: optional(choice(1)), time: optional(time), ops: optional(list(relationOp, 500)) }
const change = () => message({ ...target, time: orElse(time, 0) }, log, { authErrorCode: -3 })
const ids = list(userId, 10_000)

export const relations = {
  GetBdyOp: message({ time: orElse(time, 0) }, log, { authErrorCode: -3 }),
  GetBdyList: message({}, { like: ids, fans: ids, block: ids, time }, { authErrorCode: -3 }),
  AddLike: change(),
  DelLike: change(),
  DelFans: change(),
  AddBlock: change(),
  DelBlock: change(),
  FindFBUser: message(
    { fbIds: list(text(64), 10_000) },
    { users: list(object({ fbId: text(64), userId }), 10_000) },
    { authErrorCode: -3 },
  ),
  AddFBBdys: message({ users: ids }, {}, { authErrorCode: -3 }),
}
