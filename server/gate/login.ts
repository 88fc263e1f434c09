import type { gate } from '#protocol/gate.ts'
import type { ClientInfo } from '#protocol/message.ts'
import { Attempts } from '../attempts.ts'
import { HOUR, MINUTE } from '../days.ts'
import type { Hall } from '../hall.ts'
import type { Link } from '../link.ts'
import { guestKey, type Passwords } from '../passwords.ts'
import { refuse, wrongField } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { randomToken, sha256 } from '../secrets.ts'
import type { User } from '../store/users.ts'

const digest = /^[0-9a-f]{32}$/

/** Logins of guests and registered players: who it is, and where he goes on. */
export function logins(
  hall: Hall,
  passwords: Passwords,
): Pick<Handlers<typeof gate>, 'GetLoginTag' | 'LoginMd5' | 'LoginChannel'> {
  const newGuests = new Attempts(hall.settings.guestsPerHour, HOUR, () => hall.now())
  const { users } = hall.store

  function guest(key: string, link: Link): Readonly<User> {
    const known = users.byGuestKey(key)
    if (known) return known
    if (newGuests.full(link.ip)) refuse(-6, 'often')
    newGuests.add(link.ip)
    const id = hall.store.nextUserId()
    const now = hall.store.tick()
    return users.add(id, {
      guestKey: key,
      name: `Guest${id.slice(-4)}`,
      regTime: now,
      activeTime: now,
      infoTime: now,
    })
  }

  /** Gives the account a new token, which ends the old one and what hangs on it. */
  function enter(user: Readonly<User>, info: ClientInfo, link: Link, fields: Partial<User> = {}) {
    const token = randomToken()
    const { id } = users.change(user.id, {
      ...fields,
      token: sha256(token),
      tokenTime: Math.floor(hall.now()),
      device: info.openUDID,
      deviceType: info.deviceType,
      deviceId: info.deviceId,
      lang: info.language,
      region: regionOf(link.languages, info.language),
    })
    hall.expel(id, { unit: 'SysMsg', msg: 'kickDown', deviceType: info.deviceType })
    return {
      userId: id,
      userSvr: hall.address('user', link),
      token,
      isGuest: (user.guest ? 1 : 0) as 0 | 1,
      regTime: user.regTime,
    }
  }

  return {
    GetLoginTag: ({ userId }) => passwords.tag(userId),

    async LoginMd5({ loginId, tagTime, pswdMD5, clientInfo, isGuest }, link) {
      if (hall.settings.maintenance) {
        refuse(-100, 'maintenance', { status: 3, time: hall.now() + 10 * MINUTE })
      }
      if (isGuest || !loginId) {
        if (!digest.test(pswdMD5)) wrongField()
        return hall.change(() => enter(guest(guestKey(pswdMD5), link), clientInfo, link))
      }
      const user = passwords.find(loginId)
      if (!user) refuse(-3, 'noUser', { loginId })
      const byKey = user.guestKey !== null && user.guestKey === guestKey(pswdMD5)
      if (!byKey && user.hash && tagTime !== user.tagTime) refuse(-1)
      await passwords.demand(user, link.ip, -2, () => byKey || passwords.fits(user, pswdMD5))
      // From the first password login on, the device's secret no longer opens the account.
      return hall.change(() => enter(user, clientInfo, link, byKey ? {} : { guestKey: null }))
    },

    LoginChannel: () => refuse(-7, 'unknown'),
  }
}

/** The country of the browser's first language, else that of the game's. */
function regionOf(languages: string, language: string): string {
  const country = /^[a-z]{2,3}(?:-[A-Za-z]{4})?-([A-Za-z]{2})\b/.exec(languages)?.[1]
  if (country) return country.toUpperCase()
  return language === 'EN' ? '' : language
}
