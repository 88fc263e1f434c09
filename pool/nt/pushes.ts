import { type Check, type Checked, choice, list, number, object, optional, text } from '#protocol/check.ts'
import { flag, time, userId } from '#protocol/message.ts'
import type { Push } from '#protocol/push.ts'
import { fileName, gameId, move, roundEntry } from '#protocol/records.ts'

/** The server wants newer scripts, or a newer package, before anybody plays on. */
const updateDemand = object({
  unit: choice('SysMsg'),
  msg: choice('forced2Update'),
  type: choice('hotSvn', 'package'),
  url: optional(text(1000)),
  info: optional(text(2000)),
})
export type AnyPush = Push | Checked<typeof updateDemand>
/** The pushes of a unit, including those that it shares with other units. */
export type PushOf<U extends AnyPush['unit'], P extends AnyPush = AnyPush> = P extends unknown
  ? U extends P['unit']
    ? P
    : never
  : never
/** The fields of one push beside its unit and name. */
type Fields<U extends AnyPush['unit'], M extends string> = AnyPush extends infer P
  ? P extends { unit: U; msg: infer N }
    ? M extends N
      ? Omit<P, 'unit' | 'msg'>
      : never
    : never
  : never

const nothing = object({})
const who = object({ userId })
const session = object({ gameId, time, round: number, curUser: userId })
const update = { Update: nothing }

/** What each push carries beside its unit and name. */
const known: {
  [U in AnyPush['unit']]: { [M in Extract<AnyPush, { unit: U }>['msg']]: Check<Fields<U, M>> }
} = {
  SysMsg: {
    kickDown: object({ deviceType: text(200), sameDevice: flag }),
    forced2Update: updateDemand,
  },
  IXOPool: { ...update, UpdateSsn: object({ ssn: session }) },
  Gift: update,
  DailySign: update,
  Bdys: update,
  Chat: update,
  Note: { ...update, NewComment: object({ userId, noteId: text(40) }), NewLaud: nothing },
  UserDetail: update,
  UserInfo: update,
  IXOGame: {
    UserOnline: who,
    UserOffline: who,
    GameMove: object({ round: number, moveId: optional(number), moveVO: move, fx: optional(choice(1)) }),
    NewRound: object({ roundVO: roundEntry, moves: optional(list(move, 2000)) }),
    RoundACK: object({ round: number }),
    GameForceEnd: object({ winner: text(64) }),
    GameChat: object({ userId, textId: number, text: text(100) }),
    GameVoice: object({ userId, fileURL: fileName, time: number }),
  },
}
const head = object({ unit: text(40), msg: text(40) })

/** Throws for an unknown or malformed push. */
export function checkPush(record: unknown): AnyPush {
  const { unit, msg } = head(record, 'push')
  const names = Object.hasOwn(known, unit)
    ? (known[unit as keyof typeof known] as Record<string, Check<object>>)
    : {}
  const check = Object.hasOwn(names, msg) && names[msg]
  if (!check) throw new Error(`unknown: ${unit} ${msg}`)
  return { ...check(record, `${unit} ${msg}`), unit, msg } as AnyPush
}
