/*
 * Sends the gate requests that bind a phone number or a social account to the logged-in player,
 * and reports progress and results on the topic "Phone". Input is checked first, then the login;
 * `#begin` announces the request just before it goes out. Both kinds of binding end in `#bound`,
 * which updates the local user record.
 */
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import { askGate, MIN_PHONE_LENGTH } from './gateRequest.ts'

interface BindPhoneTopics {
  Phone: Events<
    /** A request has been sent. */
    | ('SMSCodeTimeout' | 'phoneBind' | 'facebookBind')
    /** Nothing was sent. */
    | ('NeedPhone' | 'SMSCodeIncorrect' | 'NeedToken' | 'NoLogin')
    | ('SMSCodeDone' | 'BindDone' | 'NTError')
  > &
    Events<'SMSCodeError' | 'BindError', { code: number }>
}

const LINK = 'BindPhone'
/**
 * Applies to `bindPhone` only; `sendSMS` checks against the shared MIN_PHONE_LENGTH. A number of
 * five characters ends in NeedPhone, one of six goes on.
 */
const MIN_BOUND_LENGTH = 6

/** Ties the player's account to a phone number or a social account. */
export class dataBindPhone extends dataViewHub<BindPhoneTopics> {
  constructor(readonly data: AppData) {
    super(data.page)
  }

  sendSMS(phoneId: string) {
    if (phoneId.length < MIN_PHONE_LENGTH) return this.notifyHubedView('Phone', 'NeedPhone')
    // SMSCodeTimeout is announced here before the request is sent, so it marks the start of the
    // wait and not a failure.
    const session = this.#begin('SMSCodeTimeout')
    if (!session) return
    askGate(this.data.appEnv, LINK, { msg: 'SendBindPhoneSMSCode', ...session, phoneId }, reply => {
      if (!reply) this.notifyHubedView('Phone', 'NTError')
      else if (reply.code === 0) this.notifyHubedView('Phone', 'SMSCodeDone')
      else this.notifyHubedView('Phone', 'SMSCodeError', reply)
    })
  }
  bindPhone(phoneId: string, code: string) {
    if (phoneId.length < MIN_BOUND_LENGTH) return this.notifyHubedView('Phone', 'NeedPhone')
    if (!code) return this.notifyHubedView('Phone', 'SMSCodeIncorrect')
    const session = this.#begin('phoneBind')
    if (!session) return
    askGate(this.data.appEnv, LINK, { msg: 'BindPhone', ...session, phoneId, code }, reply =>
      this.#bound(reply, { phoneId }),
    )
  }
  bindFacebook() {
    const { appEnv, page } = this.data
    const facebookToken = page.CHANNEL.getToken()
    if (!facebookToken) return this.notifyHubedView('Phone', 'NeedToken')
    const session = this.#begin('facebookBind')
    if (!session) return
    const fields = { ...session, facebookToken, type: page.CHANNEL.getType(), clientInfo: appEnv.clientInfo }
    // A numeric id such as 42 is stored as '42'. A reply without an id gives an empty text, and
    // for a null reply `#bound` returns before it uses the link.
    askGate(appEnv, LINK, { msg: 'BindFacebook', ...fields }, reply =>
      this.#bound(reply, { facebookId: reply && 'id' in reply ? String(reply.id) : '' }),
    )
  }

  /** Announces a request, and returns the credentials that it needs; null without a login. */
  #begin(event: 'SMSCodeTimeout' | 'phoneBind' | 'facebookBind') {
    const { loginOK, userId, userToken: token } = this.data.main
    // Both are needed: a saved user id without a finished login counts as NoLogin, and the caller
    // then sends nothing.
    const session = loginOK && userId ? { userId, token } : null
    if (session) this.notifyHubedView('Phone', event)
    else this.notifyHubedView('Phone', 'NoLogin')
    return session
  }
  /**
   * The local record changes only after code 0. Without such a record, BindDone is still reported,
   * because the server has accepted the binding.
   */
  #bound(reply: { code: number } | null, link: { phoneId: string } | { facebookId: string }) {
    if (!reply) return this.notifyHubedView('Phone', 'NTError')
    if (reply.code !== 0) return this.notifyHubedView('Phone', 'BindError', reply)
    const { users, main } = this.data
    const user = users.getUserInfo(main.userId)
    if (user) Object.assign(user, link).saveToDB()
    this.notifyHubedView('Phone', 'BindDone')
  }
}
