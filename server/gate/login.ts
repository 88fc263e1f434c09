import type { gate } from '#protocol/gate.ts'
import type { ClientInfo } from '#protocol/message.ts'
import type { ServerContext } from '../context.ts'
import type { Link } from '../link.ts'
import { guestKey, type Passwords } from '../passwords.ts'
import { RateLimiter } from '../rateLimiter.ts'
import { invalidField, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { randomToken, sha256 } from '../secrets.ts'
import type { User } from '../store/users.ts'
import { HOUR, MINUTE } from '../time.ts'

const digest = /^[0-9a-f]{32}$/

/** Logins of guests and registered players. The reply names the user server and a new token. */
export function logins(
  context: ServerContext,
  passwords: Passwords,
): Pick<Handlers<typeof gate>, 'GetLoginTag' | 'LoginMd5' | 'LoginChannel'> {
  const newGuests = new RateLimiter(context.settings.guestsPerHour, HOUR, () => context.now())
  const { users } = context.store

  function guest(key: string, link: Link): Readonly<User> {
    const known = users.byGuestKey(key)
    if (known) return known
    if (newGuests.isLimited(link.ip)) refuse(-6, 'guests')
    context.countFor(newGuests, link.ip)
    const id = context.store.nextUserId()
    const now = context.store.uniqueTime()
    return users.add(id, {
      guestKey: key,
      name: `Guest${id.slice(-4)}`,
      regTime: now,
      activeTime: now,
      infoTime: now,
    })
  }

  /** Gives the account a new token, which revokes the old one and kicks its links. */
  function enter(user: Readonly<User>, info: ClientInfo, link: Link, fields: Partial<User> = {}) {
    const token = randomToken()
    const sameDevice = user.device === info.openUDID ? 1 : 0
    const { id } = users.change(user.id, {
      ...fields,
      token: sha256(token),
      tokenTime: Math.floor(context.now()),
      device: info.openUDID,
      lang: info.language,
      region: regionOf(link.languages, info.language),
      deviceType: info.deviceType,
      deviceId: info.deviceId,
    })
    context.kick(id, { unit: 'SysMsg', msg: 'kickDown', deviceType: info.deviceType, sameDevice })
    return {
      userId: id,
      userSvr: context.address('user', link),
      token,
      isGuest: (user.guest ? 1 : 0) as 0 | 1,
      regTime: user.regTime,
    }
  }

  return {
    GetLoginTag: ({ userId }, { ip }) => passwords.tag(userId, ip),

    async LoginMd5({ loginId, tagTime, pswdMD5, clientInfo, isGuest }, link) {
      if (context.settings.maintenance) {
        refuse(-100, 'maintenance', { status: 3, time: context.now() + 10 * MINUTE })
      }
      if (isGuest || !loginId) {
        if (!digest.test(pswdMD5)) invalidField()
        return context.transaction(() => enter(guest(guestKey(pswdMD5), link), clientInfo, link))
      }
      const user = passwords.find(loginId, link.ip)
      const byKey = !!user?.guestKey && user.guestKey === guestKey(pswdMD5)
      // A guest has no password. After a loss of data, his id may have been that of a player who knows one.
      if (!user || (user.guest && !byKey)) refuse(-3, 'noUser', { loginId })
      if (!byKey && user.hash && tagTime !== user.tagTime) refuse(-1)
      await passwords.requireValid(user, link.ip, -2, () => byKey || passwords.verify(user, pswdMD5, link))
      // From the first password login on, the device's secret no longer opens the account.
      const fields = byKey ? {} : { guestKey: null }
      const proof = byKey ? 'guestKey' : 'hash'
      // The password may have been changed while this request was waiting.
      if (users.get(user.id)?.[proof] !== user[proof]) refuse(-2)
      return context.transaction(() => enter(user, clientInfo, link, fields))
    },

    LoginChannel: () => refuse(-7, 'unknown'),
  }
}

/** The player's region: the country in the browser's first language, or else the one of the game's language. */
function regionOf(languages: string, language: string): string {
  const country = /^[a-z]{2,3}(?:-[A-Za-z]{4})?-([A-Za-z]{2})\b/.exec(languages)?.[1]
  if (country) return country.toUpperCase()
  return language === 'EN' ? '' : language
}
