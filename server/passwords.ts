import type { ServerContext } from './context.ts'
import { limits } from './limits.ts'
import { RateLimiter } from './rateLimiter.ts'
import { rateLimited, refuse } from './refusal.ts'
import { constantTimeEqual, md5, randomTag, sha256 } from './secrets.ts'
import type { Client } from './slowWork.ts'
import type { User } from './store/users.ts'
import { HOUR } from './time.ts'

/**
 * Checks players' passwords. A client answers an account's `tag` and `tagTime` with a digest of the password. Only a
 * slow hash of that answer is stored, with which nobody can log in.
 */
export class Passwords {
  readonly #failures
  /** Counts by address: wrong passwords for any account, and look-ups of phone numbers. */
  readonly #failuresFrom
  readonly #numbersFrom

  constructor(readonly context: ServerContext) {
    const now = () => context.now()
    const { wrong, wrongFromAddress, window } = limits.password
    this.#failures = new RateLimiter(wrong, window, now)
    this.#failuresFrom = new RateLimiter(wrongFromAddress, window, now)
    this.#numbersFrom = new RateLimiter(limits.phoneNumbers, HOUR, now)
  }

  /** The account of a login name: a user id or a bound phone number. */
  find(loginName: string, ip: string): Readonly<User> | undefined {
    const user = this.context.store.users.get(loginName) ?? this.byPhone(phoneNumber(loginName), ip)
    return user?.bot ? undefined : user
  }

  /** The owner of a phone number. Look-ups are limited, so that nobody finds players' numbers by trying. */
  byPhone(phone: string | undefined, ip: string): Readonly<User> | undefined {
    if (!phone) return undefined
    if (this.#numbersFrom.isLimited(ip)) rateLimited()
    this.#numbersFrom.add(ip)
    return this.context.store.users.byPhone(phone)
  }

  /** The tag and time with which a client answers for a password. An account without a password gets random ones. */
  tag(loginName: string, ip: string): { tag: string; time: number } {
    const user = this.find(loginName, ip)
    if (user?.hash) return { tag: user.tag, time: user.tagTime }
    return { tag: randomTag(), time: Math.floor(this.context.now()) }
  }

  /** The fields of an account that store a new password. */
  async hash(pswdMD5: string, client: Client): Promise<Pick<User, 'tag' | 'tagTime' | 'salt' | 'hash'>> {
    const [tag, tagTime, salt] = [randomTag(), Math.floor(this.context.now()), randomTag()]
    return {
      tag,
      tagTime,
      salt,
      hash: await this.context.slowHash.of(md5(tag + tagTime + pswdMD5), salt, client),
    }
  }

  async verify(user: Readonly<User>, answer: string, client: Client): Promise<boolean> {
    if (!user.hash) return false
    const hash = await this.context.slowHash.of(answer, user.salt, client)
    // Read again, because the password may have been changed while the hash was waiting for its turn.
    return constantTimeEqual(hash, this.context.store.users.get(user.id)?.hash ?? '')
  }

  /** Refuses with `code` when the check fails; after too many failures it refuses without checking. */
  async requireValid(
    user: Readonly<User>,
    ip: string,
    code: number,
    check: () => boolean | Promise<boolean>,
  ) {
    const name = `${user.id} ${ip}`
    if (this.#failures.isLimited(name) || this.#failuresFrom.isLimited(ip)) rateLimited()
    // Counted before the slow check, so that many tries at once do not get past the limit.
    this.#failures.add(name)
    this.#failuresFrom.add(ip)
    let isWrong = false
    try {
      isWrong = !(await check())
    } finally {
      if (!isWrong) {
        this.#failures.undo(name)
        this.#failuresFrom.undo(ip)
      }
    }
    if (isWrong) refuse(code)
  }
}

/** How a guest's device is stored: its secret comes as a digest, of which only another digest is kept. */
export const guestKey = (digest: string) => sha256(digest)

/** A phone number reduced to its digits and an optional leading "+"; undefined if it is none. */
export function phoneNumber(typed: string): string | undefined {
  const number = typed.replace(/[\s().-]/g, '')
  return /^\+?\d{6,20}$/.test(number) ? number : undefined
}
