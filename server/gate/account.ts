import type { gate } from '#protocol/gate.ts'
import type { Hall } from '../hall.ts'
import type { Passwords } from '../passwords.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { md5, sameSecret } from '../secrets.ts'
import type { User } from '../store/users.ts'
import { holdsToken } from '../tokens.ts'
import type { SmsCodes } from './sms.ts'

type Messages = Pick<
  typeof gate,
  'ResetPSWD' | 'SendSMSCode' | 'FindPSWD' | 'SendBindPhoneSMSCode' | 'BindPhone' | 'BindFacebook'
>

/** Password changes and phone numbers. */
export function accountSafety(hall: Hall, passwords: Passwords, codes: SmsCodes): Handlers<Messages> {
  const { users } = hall.store

  const known = (id: string): Readonly<User> => {
    const user = users.get(id)
    return user && !user.bot ? user : refuse(-1, 'noUser')
  }
  const proven = (id: string, token: string): Readonly<User> => {
    const user = known(id)
    return holdsToken(hall, user, token) ? user : refuse(-2, 'foreign')
  }

  /** The new password holds at once; whoever is still in with the old one is out 2 s later. */
  async function setPassword(user: Readonly<User>, pswdMD5: string) {
    const sealed = await passwords.seal(pswdMD5)
    hall.change(() => users.change(user.id, { ...sealed, guest: 0, token: null }))
    const links = hall.linksOf(user.id)
    setTimeout(() => {
      for (const link of links) link.close()
    }, 2000)
  }

  return {
    async ResetPSWD({ userId, token, oldPswdMD5, pswdMD5 }, link) {
      const user = proven(userId, token)
      const old = md5(user.tag + user.tagTime + oldPswdMD5)
      await passwords.demand(user, link.ip, -6, () => oldPswdMD5 !== '' && passwords.fits(user, old))
      await setPassword(user, pswdMD5)
    },

    SendSMSCode({ phoneId }) {
      const phone = phoneNumber(phoneId)
      const user = phone && users.byPhone(phone)
      if (!user) refuse(-1, 'noUser')
      if (!codes.send('password', phone, user.id)) refuse(-2, 'often')
      return { userId: user.id }
    },

    async FindPSWD({ userId, codeMD5, pswdMD5 }) {
      const user = known(userId)
      if (!user.phone) refuse(-3)
      const result = codes.check('password', user.phone, code => sameSecret(md5(code), codeMD5))
      if (result === 'wrong') refuse(-4)
      if (result !== 'right') refuse(-5)
      await setPassword(user, pswdMD5)
    },

    SendBindPhoneSMSCode({ userId, token, phoneId }) {
      const user = proven(userId, token)
      const phone = freeNumber(user, phoneId)
      if (!codes.send('phone', phone, user.id)) refuse(-8, 'often')
    },

    BindPhone({ userId, token, phoneId, code }) {
      const user = proven(userId, token)
      const phone = freeNumber(user, phoneId)
      if (user.phone === phone) return
      const result = codes.check('phone', phone, sent => sameSecret(sent, code.trim()))
      if (result === 'wrong') refuse(-4)
      if (result === 'expired') refuse(-5)
      if (result === 'none') refuse(-6)
      users.change(user.id, { phone, infoTime: hall.store.tick() })
    },

    BindFacebook: () => refuse(-5),
  }

  function freeNumber(user: Readonly<User>, phoneId: string): string {
    const phone = phoneNumber(phoneId)
    if (!phone) refuse(-7)
    if (user.phone && user.phone !== phone) refuse(-3)
    const owner = users.byPhone(phone)
    return owner && owner.id !== user.id ? refuse(-7) : phone
  }
}

/** The digits of a number with an optional leading "+", or nothing. */
function phoneNumber(typed: string): string | undefined {
  const number = typed.replace(/[\s().-]/g, '')
  return /^\+?\d{6,20}$/.test(number) ? number : undefined
}
