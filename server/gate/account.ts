/*
 * Answers the gate's requests that set a password or bind a phone number. The caller proves who he
 * is with a token, the old password or a code sent to his phone. Hashing a new password takes
 * time, so the proof is checked before it, and checked again or used up in the transaction that
 * stores the password. `refuse` does not return, so a refusal ends the request where it stands.
 */
import type { gate } from '#protocol/gate.ts'
import type { ServerContext } from '../context.ts'
import { type Passwords, phoneNumber } from '../passwords.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { constantTimeEqual, md5 } from '../secrets.ts'
import type { Client } from '../slowWork.ts'
import type { User } from '../store/users.ts'
import { isTokenValid } from '../tokens.ts'
import type { SmsCodes } from './sms.ts'

type Messages = Pick<
  typeof gate,
  'ResetPSWD' | 'SendSMSCode' | 'FindPSWD' | 'SendBindPhoneSMSCode' | 'BindPhone' | 'BindFacebook'
>

/** Requests that change a password or a phone number. */
export function accountSecurity(
  context: ServerContext,
  passwords: Passwords,
  codes: SmsCodes,
): Handlers<Messages> {
  const { users } = context.store

  // Bots are answered like ids that do not exist.
  const known = (id: string): Readonly<User> => {
    const user = users.get(id)
    return user && !user.bot ? user : refuse(-1, 'noUser')
  }
  const authenticated = (id: string, token: string): Readonly<User> => {
    const user = known(id)
    return isTokenValid(context, user, token) ? user : refuse(-2, 'unauthorized')
  }

  /** Sets a new password. Links that were logged in with the old one are closed after 2 seconds. */
  async function setPassword(user: Readonly<User>, pswdMD5: string, client: Client, useProof: () => void) {
    const hashed = await passwords.hash(pswdMD5, client)
    context.transaction(() => {
      // Other requests may run while the hash is made, so the proof counts only here. If it no
      // longer holds, the refusal leaves the transaction and the old password stays.
      useProof()
      users.change(user.id, { ...hashed, guest: 0, token: null })
    })
    // The links are collected now and not after the 2 seconds, so that one which logs in with the
    // new password meanwhile stays open.
    const links = context.linksOf(user.id)
    setTimeout(() => {
      for (const link of links) link.close()
    }, 2000)
  }

  return {
    async ResetPSWD({ userId, token, oldPswdMD5, pswdMD5 }, link) {
      const user = authenticated(userId, token)
      // Builds what a client would send at a login with the old password, and `verify` gets it in
      // that form.
      const old = md5(user.tag + user.tagTime + oldPswdMD5)
      await passwords.requireValid(
        user,
        link.ip,
        -6,
        () => oldPswdMD5 !== '' && passwords.verify(user, old, link),
      )
      // When two requests name the same old password, only the first one succeeds.
      await setPassword(user, pswdMD5, link, () => known(userId).hash === user.hash || refuse(-6))
    },

    SendSMSCode({ phoneId }, { ip }) {
      const phone = phoneNumber(phoneId)
      const user = passwords.byPhone(phone, ip)
      if (!user || !phone) refuse(-1, 'noUser')
      if (!codes.send('password', phone, user.id, ip)) refuse(-2, 'rateLimited')
      return { userId: user.id }
    },

    async FindPSWD({ userId, codeMD5, pswdMD5 }, link) {
      const user = known(userId)
      const { phone } = user
      if (!phone) refuse(-3)
      const result = codes.check('password', phone, link.ip, code => constantTimeEqual(md5(code), codeMD5))
      if (result === 'wrong') refuse(-4)
      // Covers an expired code as well as none at all.
      if (result !== 'right') refuse(-5)
      await setPassword(user, pswdMD5, link, () => codes.use('password', phone) || refuse(-5))
    },

    SendBindPhoneSMSCode({ userId, token, phoneId }, { ip }) {
      const user = authenticated(userId, token)
      const phone = freeNumber(user, phoneId, ip)
      if (!codes.send('phone', phone, user.id, ip)) refuse(-8, 'rateLimited')
    },

    BindPhone({ userId, token, phoneId, code }, { ip }) {
      const user = authenticated(userId, token)
      const phone = freeNumber(user, phoneId, ip)
      // A repeated request succeeds here, although its code is already used up.
      if (user.phone === phone) return
      const result = codes.check('phone', phone, ip, sent => constantTimeEqual(sent, code.trim()))
      if (result === 'wrong') refuse(-4)
      if (result === 'expired') refuse(-5)
      if (result === 'none') refuse(-6)
      codes.use('phone', phone)
      users.change(user.id, { phone, infoTime: context.store.uniqueTime() })
    },

    BindFacebook: () => refuse(-5),
  }

  // Returns the number in the form in which it is stored, or refuses it: -7 if it is not usable or
  // belongs to somebody else, -3 if the user already has another one.
  function freeNumber(user: Readonly<User>, phoneId: string, ip: string): string {
    const phone = phoneNumber(phoneId)
    if (!phone) refuse(-7)
    if (user.phone && user.phone !== phone) refuse(-3)
    const owner = passwords.byPhone(phone, ip)
    return owner && owner.id !== user.id ? refuse(-7) : phone
  }
}
