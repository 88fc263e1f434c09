import type { AppData } from '../../ui/app/data.ts'
import { askGate, MIN_PHONE_LENGTH } from './gateRequest.ts'

/** How the change of a password ended. "ResetError" carries the server's error code. */
export type ResetOutcome =
  | [result: 'DONE' | 'NTError' | 'OldPswdEmpty' | 'PswdEmpty' | 'PswdDifferent']
  | [result: 'ResetError', code: number]
export type SMSOutcome = [result: 'DONE' | 'NTError' | 'NeedPhone'] | [result: 'SMSError', code: number]
/** What proves the right to a new password: the current one, or a code that was sent to the account's phone. */
export type Proof = { oldPassword: string } | { userId: string; codeMD5: string }

const LINK = 'ResetPSWD'

/** Changes the password, or recovers it by SMS. Each request calls back exactly once. */
export class dataResetPSWD {
  /** The account that belongs to the phone to which a code was sent. */
  userId = ''

  constructor(readonly data: AppData) {}

  NTStartSendSMS(phoneId: string, done: (...outcome: SMSOutcome) => void) {
    if (phoneId.length < MIN_PHONE_LENGTH) return done('NeedPhone')
    askGate(this.data.appEnv, LINK, { msg: 'SendSMSCode', phoneId }, reply => {
      if (!reply) return done('NTError')
      if (reply.code !== 0) return done('SMSError', reply.code)
      this.userId = reply.userId
      done('DONE')
    })
  }

  NTStartReset(proof: Proof, password: string, repetition: string, done: (...outcome: ResetOutcome) => void) {
    const { appEnv, main, page } = this.data
    const { md5 } = page.tqz
    if ('oldPassword' in proof && !proof.oldPassword) return done('OldPswdEmpty')
    if (!password) return done('PswdEmpty')
    if (password !== repetition) return done('PswdDifferent')
    const pswdMD5 = md5(password)
    const userId = 'userId' in proof ? proof.userId : (main.userId ?? '')
    const answered = (reply: { code: number } | null) => {
      if (!reply) return done('NTError')
      if (reply.code !== 0) return done('ResetError', reply.code)
      // The recovered account may be another one than this device has saved.
      if (userId === main.userId) main.pswdMD5 = pswdMD5
      done('DONE')
    }
    if ('userId' in proof) askGate(appEnv, LINK, { msg: 'FindPSWD', ...proof, pswdMD5 }, answered)
    else {
      const fields = { userId, token: main.userToken, oldPswdMD5: md5(proof.oldPassword), pswdMD5 }
      askGate(appEnv, LINK, { msg: 'ResetPSWD', ...fields }, answered)
    }
  }
}
