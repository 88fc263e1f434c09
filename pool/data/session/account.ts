/*
 * Runs two account requests over the user-server link of a `dataMain`: a password check and the
 * link to the social platform. The check takes two round trips, since the second message needs the
 * tag and time from the first reply. Both report through `done`, and both can write to the saved
 * login.
 */
import type { UserMessages } from '#protocol/user.ts'
import type { Answer } from '../../nt/messages.ts'
import type { dataMain } from './dataMain.ts'

type Checked = (result: 'DONE' | 'NTError', reply: { code: number } | null) => unknown

/** Has the user server verify a password; the current login stays. */
export function checkLogin(main: dataMain, loginId: string, password: string, done: Checked, save?: 0 | 1) {
  const { md5, now } = main.page.tqz
  const pswdMD5 = md5(password)
  const checked = (reply: Answer<UserMessages['CheckLogin2']> | null) => {
    if (reply?.code !== 0) {
      done('NTError', reply)
      return
    }
    if (save) {
      // "AAA" is a placeholder token until the next start logs in with the password.
      const account = { userId: reply.userId, isGuest: 0, userToken: 'AAA', serverAddr: '', loginType: '' }
      Object.assign(main, { ...account, pswdMD5, loginTime: now() })
      main.saveLoginInfo()
    }
    done('DONE', reply)
  }
  if (!main.dataLink) {
    done('NTError', null)
    return
  }
  main.dataLink.sendReq(
    { msg: 'CheckLogin', userId: loginId },
    (result, reply) => {
      if (result === 'NTError') done('NTError', null)
      else if (reply.code !== 0) done('NTError', reply)
      else {
        const { tag, time: tagTime } = reply
        // The digest is hashed again with the tag and time of this reply, so the message carries
        // neither the password nor its bare digest.
        const proof = { loginId, tagTime, pswdMD5: md5(tag + tagTime + pswdMD5) }
        // `ask` needs a finished login: while `loginOK` is 0 it answers null at once, and
        // `checked` reports "NTError".
        main.ask('CheckLogin2', proof, 10, checked, main)
      }
    },
    main,
    10,
  )
}

export type BindResult = 'BindOK' | 'BindDone' | 'WrongFB' | 'AskSwitch' | 'FBNoQuorl' | 'NTError'

const BIND_RESULT: Record<number, BindResult> = {
  0: 'BindOK',
  1: 'BindDone',
  [-3]: 'WrongFB',
  [-4]: 'AskSwitch',
  [-6]: 'FBNoQuorl',
}

export function bindFacebook(
  main: dataMain,
  done: (result: BindResult, reply?: object) => unknown,
  change?: 0 | 1,
) {
  const { CHANNEL } = main.page
  const fields = {
    facebookToken: CHANNEL.getToken() ?? '',
    channelType: CHANNEL.getType(),
    clientInfo: main.clientInfo,
    noBind: change ? 1 : 0,
  }
  main.ask(
    'BindFacebook',
    fields,
    10,
    reply => {
      // A null reply and a code outside the table, such as -2, both end as "NTError" without the
      // reply.
      const result = reply && BIND_RESULT[reply.code]
      if (!result) {
        done('NTError')
        return
      }
      // Codes 0 and 1 store the platform type; -3, -4 and -6 leave the saved login as it was.
      if (reply.code >= 0) {
        main.loginType = CHANNEL.getType()
        main.saveLoginInfo()
      }
      done(result, reply)
    },
    main,
  )
}
