import type { ServerContext } from './context.ts'
import { Refusal, refuse } from './refusal.ts'
import { constantTimeEqual, sha256 } from './secrets.ts'
import type { User } from './store/users.ts'
import { DAY, HOUR } from './time.ts'

/** Time after which an unused token expires. */
const TOKEN_LIFE = 30 * DAY

export function isTokenValid(context: ServerContext, user: Readonly<User>, token: string): boolean {
  return (
    user.token !== null &&
    constantTimeEqual(user.token, sha256(token)) &&
    user.tokenTime > context.now() - TOKEN_LIFE
  )
}

/**
 * The player with this user id and token. Refuses with −2 for an unknown player, and with −1 for an invalid token.
 * `sameDevice` in that refusal means that the account's last login came from this `device`.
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

/** Like `playerOf`, for screens that have only a single `code` for failed logins. */
export function playerIdOf(context: ServerContext, userId: string, token: string, code: number): string {
  try {
    return playerOf(context, userId, token).id
  } catch (error) {
    throw error instanceof Refusal ? new Refusal(code, 'unauthorized') : error
  }
}
