import type { ServerContext } from './context.ts'
import { Refusal, refuse } from './refusal.ts'
import { constantTimeEqual, sha256 } from './secrets.ts'
import type { User } from './store/users.ts'
import { DAY, HOUR } from './time.ts'

/** A token that nobody has used for so long has ended. */
const TOKEN_LIFE = 30 * DAY

export function isTokenValid(context: ServerContext, user: Readonly<User>, token: string): boolean {
  return (
    user.token !== null &&
    constantTimeEqual(user.token, sha256(token)) &&
    user.tokenTime > context.now() - TOKEN_LIFE
  )
}

/**
 * The player of a user id and token. Refuses with −2 when there is none and with −1 when the token has ended;
 * `sameDevice` then says that the account's last login came from this `device`, too.
 */
export function playerOf(
  context: ServerContext,
  userId: string,
  token: string,
  device?: string,
): Readonly<User> {
  const user = context.store.users.get(userId)
  if (!user || user.bot) refuse(-2, 'noUser', { userId })
  if (!isTokenValid(context, user, token))
    refuse(-1, 'unauthorized', user.token && device && user.device === device ? { sameDevice: 1 } : {})
  const now = Math.floor(context.now())
  return user.tokenTime > now - HOUR ? user : context.store.users.change(userId, { tokenTime: now })
}

/** The same for screens that know a single `code` for every failed login. */
export function playerIdOf(context: ServerContext, userId: string, token: string, code: number): string {
  try {
    return playerOf(context, userId, token).id
  } catch (error) {
    throw error instanceof Refusal ? new Refusal(code, 'unauthorized') : error
  }
}
