import {
  type Check,
  choice,
  code,
  list,
  number,
  opaque,
  optional,
  orElse,
  table,
  text,
  userText,
} from './check.ts'
import { digest } from './gate.ts'
import { clientInfo, message, time, userId } from './message.ts'
import { position } from './records.ts'

export const userName = userText(12, 1)
export const gender = choice('F', 'M')
/** Year, month and day without leading zeros, or nothing. */
export const birthday = code(/^([12]\d{3}-([1-9]|1[0-2])-([1-9]|[12]\d|3[01]))?$/, 'a day like 1990-1-31')

/** Notices that a player mutes: 0 on, 1 muted. `RestTime` is a text. */
const pushOption: Check<string | number> = (value, field) =>
  typeof value === 'string' ? text(40)(value, field) : number(value, field)
const pushOptions = { opts: table(/^\w{1,20}$/, pushOption, 20) }

/** Session and account on the user server. */
export const account = {
  /** With `clientInfo` the session's login, without it the game module's own. */
  Login: message(
    {
      userId: orElse(userId, ''),
      token: orElse(text(100), ''),
      clientInfo: optional(clientInfo),
      touchs: orElse(list(text(40), 100), []),
    },
    {
      tabDecal: optional(text(20)),
      distance: optional(position),
      addr: optional(text(5)),
      inviteCode: optional(userId),
      inviteUserNum: optional(number),
      inviteUserNum2: optional(number),
      bulletinTime: optional(time),
      bulletinHint: optional(text(100)),
      touchs: optional(list(text(40), 100)),
      gameNoteVer: optional(number),
      /** With `code` 1, the version of newer scripts, which `flag` 1 wants fetched at once. */
      version: optional(number),
      flag: optional(number),
      /** With `code` 2, the lowest version of the package that is let in; `curVer` is the newest. */
      lowVer: optional(text(40)),
      curVer: optional(text(40)),
      url: optional(text(1000)),
    },
    { anonymous: 1 },
  ),
  Logout: message({}, {}),
  /** `code` 1: files of newer scripts. */
  GetHotSvnList: message(
    { clientInfo: optional(clientInfo) },
    { version: optional(number), list: optional(list(text(300), 10_000)) },
    { anonymous: 1 },
  ),
  CheckLogin: message({ userId: text(64) }, { tag: text(64), time }, { anonymous: 1 }),
  CheckLogin2: message({ loginId: text(64), tagTime: number, pswdMD5: text(64) }, { userId }),
  GuestReg: message(
    { userName, gender, birthday: orElse(birthday, ''), pswdMD5: digest, inviteCode: orElse(text(64), '') },
    {},
  ),
  FillUserinfo: message({ info: opaque(4000) }, { userId }),
  /** `info` holds the changed keys. */
  EditUserinfo: message({ info: opaque(16_000) }, {}),
  SetPhoto: message({ photo: text(100) }, {}),
  ClearNewMarks: message({}, {}),
  GetPushOpts: message({}, pushOptions),
  SetPushOpts: message(pushOptions, pushOptions),
  BindFacebook: message(
    { facebookToken: optional(text(1000)), channelType: optional(text(40)), noBind: optional(number) },
    {},
  ),
}
