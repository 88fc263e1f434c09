import { type Check, integer, object, optional, orElse, text } from '#protocol/check.ts'
import { time } from '#protocol/message.ts'
import { position } from '#protocol/records.ts'
import type { dataMain } from './dataMain.ts'
import { touch, touchedNames } from './features.ts'

const flag =
  (absent: 0 | 1): Check<0 | 1> =>
  value =>
    value === undefined ? absent : value ? 1 : 0

/** The saved login, for the next start. The host encrypts token and digest on the disk. */
const savedLogin = object({
  userId: orElse(text(64), ''),
  userLevel: orElse(integer(-1000, 1000), 0),
  isGuest: flag(1),
  userToken: orElse(text(1000), ''),
  serverAddr: orElse(text(300), ''),
  loginType: orElse(text(40), ''),
  pswdMD5: orElse(text(64), ''),
  loginTime: orElse(time, 0),
  isNewLogin: flag(0),
  tabDecal: orElse(text(40), ''),
  distance: optional(position),
})

/** Reads the saved login. A missing or damaged one changes nothing. */
export function readLogin(main: dataMain) {
  const record = main.db.read('login')
  if (!record) return
  try {
    const { userId, userLevel, distance, ...saved } = savedLogin(record, 'login')
    Object.assign(main, saved)
    main.userId = userId || null
    main.loginId = userId
    main.userLevel = userLevel > 0 ? userLevel : 1
    main.distance = distance ?? null
  } catch (error) {
    main.page.tqz.DBOut(`saved login: ${(error as Error).message}`)
    return
  }
  const marks = main.db.read<Record<string, { touched?: 0 | 1 }>>('touchs') ?? {}
  touch(
    main.featureLocks,
    Object.keys(marks).filter(name => marks[name]?.touched),
  )
}

export function writeLogin(main: dataMain) {
  const { userId, userLevel, isGuest, userToken, serverAddr, loginType } = main
  const { pswdMD5, loginTime, isNewLogin, tabDecal, distance } = main
  main.db.write('login', {
    userId,
    userLevel,
    isGuest,
    userToken,
    serverAddr,
    loginType,
    pswdMD5,
    loginTime,
    isNewLogin,
    tabDecal,
    distance,
  })
  const touched = touchedNames(main.featureLocks).map(name => [name, { touched: 1 }])
  main.db.write('touchs', Object.fromEntries(touched))
}

/** The id stays until the gate gives the guest his own, so that his story goes over to that. */
export function writeGuest(main: dataMain) {
  const nothing = { userToken: '', serverAddr: '', loginType: '', pswdMD5: '' }
  main.db.write('login', { userId: main.userId, isGuest: 1, ...nothing, loginTime: 0 })
}

/** The guest's secret, made at the first start and never sent. Its digest is his password. */
export function guestSecret(main: dataMain): string {
  const { random } = main.page.tqz
  const stored = main.db.read<{ secret: string }>('guest')?.secret
  if (typeof stored === 'string' && stored) return stored
  const secret = Array.from({ length: 32 }, () => Math.floor(random() * 16).toString(16)).join('')
  main.db.write('guest', { secret })
  return secret
}
