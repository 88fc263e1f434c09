import { code, number, optional, orElse, text } from './check.ts'
import { clientInfo, flag, message, time, userId } from './message.ts'

/** Lower-case hex MD5, of a password or as the answer to a login tag. */
export const digest = code(/^[0-9a-f]{32}$/, 'an MD5 in 32 lower-case hex digits')
const phoneId = text(40)
const loginName = orElse(text(64), '')

/** What a login at the gate gives: the account, its token and the user server's address. */
const loginResult = {
  userId,
  userSvr: text(300),
  token: text(100),
  isGuest: flag,
  regTime: time,
  maxAppVersion: optional(text(40)),
}

/** Requests to the gate. Its links have no login, so each carries its own proof. */
export const gate = {
  GetLoginTag: message({ userId: loginName }, { tag: text(64), time }, { anonymous: 1 }),
  LoginMd5: message(
    {
      loginId: loginName,
      tagTime: orElse(number, 0),
      pswdMD5: orElse(text(64), ''),
      clientInfo,
      isGuest: orElse(number, 0),
    },
    loginResult,
    { anonymous: 1 },
  ),
  LoginChannel: message(
    { clientInfo, channelType: optional(text(40)), name: optional(text(40)), gender: optional(text(1)) },
    loginResult,
    { anonymous: 1 },
  ),

  ResetPSWD: message(
    { userId, token: orElse(text(100), ''), oldPswdMD5: orElse(text(64), ''), pswdMD5: digest },
    {},
    { anonymous: 1, deduplicate: 1 },
  ),
  SendSMSCode: message({ phoneId }, { userId }, { anonymous: 1 }),
  FindPSWD: message({ userId, codeMD5: text(64), pswdMD5: digest }, {}, { anonymous: 1 }),

  SendBindPhoneSMSCode: message({ userId, token: orElse(text(100), ''), phoneId }, {}, { anonymous: 1 }),
  BindPhone: message({ userId, token: orElse(text(100), ''), phoneId, code: text(40) }, {}, { anonymous: 1 }),
  BindFacebook: message({ userId, clientInfo }, {}, { anonymous: 1 }),
}
