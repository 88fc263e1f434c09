import { wrongAnswers } from './attempts.ts'
import type { Hall } from './hall.ts'
import { refuse, tooOften } from './refusal.ts'
import { md5, randomTag, sameSecret, sha256 } from './secrets.ts'
import type { User } from './store/users.ts'

/**
 * Proofs of players. A password is kept as the slow hash of the answer that a client gives to the account's
 * `tag` and `tagTime`: what is stored logs nobody in.
 */
export class Passwords {
  readonly #wrong

  constructor(readonly hall: Hall) {
    this.#wrong = wrongAnswers(() => hall.now())
  }

  /** The account of a login name: a user id or a bound phone number. */
  find(loginName: string): Readonly<User> | undefined {
    const { users } = this.hall.store
    const user = users.get(loginName) ?? users.byPhone(loginName)
    return user?.bot ? undefined : user
  }

  /** What a client needs to answer for a password; made up for whoever has none. */
  tag(loginName: string): { tag: string; time: number } {
    const user = this.find(loginName)
    if (user?.hash) return { tag: user.tag, time: user.tagTime }
    return { tag: randomTag(), time: Math.floor(this.hall.now()) }
  }

  /** The stored form of a password. */
  async seal(pswdMD5: string): Promise<Pick<User, 'tag' | 'tagTime' | 'salt' | 'hash'>> {
    const [tag, tagTime, salt] = [randomTag(), Math.floor(this.hall.now()), randomTag()]
    return { tag, tagTime, salt, hash: await this.hall.slowHash.of(md5(tag + tagTime + pswdMD5), salt) }
  }

  async fits(user: Readonly<User>, answer: string): Promise<boolean> {
    if (!user.hash) return false
    return sameSecret(await this.hall.slowHash.of(answer, user.salt), user.hash)
  }

  /** Refuses with a code when the answer is wrong; after some of them without a look. */
  async demand(user: Readonly<User>, ip: string, code: number, right: () => boolean | Promise<boolean>) {
    const name = `${user.id} ${ip}`
    if (this.#wrong.full(name)) tooOften()
    // Counted before the slow check, so that many at once do not slip through.
    this.#wrong.add(name)
    const fits = await Promise.resolve(right()).finally(() => this.#wrong.forgive(name))
    if (fits) return
    this.#wrong.add(name)
    refuse(code)
  }
}

/** How a guest's device is known: the digest of its secret is itself only kept as a digest. */
export const guestKey = (digest: string) => sha256(digest)
