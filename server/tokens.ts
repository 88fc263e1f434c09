import { DAY, HOUR } from './days.ts'
import type { Hall } from './hall.ts'
import { refuse } from './refusal.ts'
import { sameSecret, sha256 } from './secrets.ts'
import type { User } from './store/users.ts'

/** A token that nobody has used for so long has ended. */
const TOKEN_LIFE = 30 * DAY

export function holdsToken(hall: Hall, user: Readonly<User>, token: string): boolean {
  return (
    user.token !== null && sameSecret(user.token, sha256(token)) && user.tokenTime > hall.now() - TOKEN_LIFE
  )
}

/** The player of a user id and token. Refuses with −2 when there is none and with −1 when the token has ended. */
export function playerOf(hall: Hall, userId: string, token: string): Readonly<User> {
  const user = hall.store.users.get(userId)
  if (!user || user.bot) refuse(-2, 'noUser', { userId })
  if (!holdsToken(hall, user, token)) refuse(-1, 'foreign')
  const now = Math.floor(hall.now())
  return user.tokenTime > now - HOUR ? user : hall.store.users.change(userId, { tokenTime: now })
}
