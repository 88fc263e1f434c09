import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto'
import { rateLimited } from './refusal.ts'

const hex = (kind: 'md5' | 'sha256') => (text: string) => createHash(kind).update(text, 'utf8').digest('hex')
export const md5 = hex('md5')
export const sha256 = hex('sha256')

export const randomToken = () => randomBytes(32).toString('base64url')
export const randomTag = () => randomBytes(16).toString('hex')

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'
/** Letters and digits that nobody can guess. */
export const randomName = (length: number) =>
  Array.from({ length }, () => letters[randomInt(letters.length)]).join('')
export const randomDigits = (length: number) => String(randomInt(10 ** length)).padStart(length, '0')

export function constantTimeEqual(a: string, b: string): boolean {
  const [x, y] = [Buffer.from(a), Buffer.from(b)]
  return x.length === y.length && timingSafeEqual(x, y)
}

/**
 * Slow hashes take a core and 32 MB each. Three at a time leave one of the four threads for files; no more may wait
 * than can finish within the login timeout.
 */
const MAX_CONCURRENT = 3
const MAX_QUEUED = 40
/** Running or waiting, so that one address cannot fill the queue. */
const MAX_PER_ADDRESS = 6

export class SlowHash {
  #running = 0
  readonly #waiting: (() => void)[] = []
  readonly #pending = new Map<string, number>()

  /** Hash of a secret, as hex. `ip` is the address of who asks for it. */
  async of(secret: string, salt: string, ip: string): Promise<string> {
    if ((this.#pending.get(ip) ?? 0) >= MAX_PER_ADDRESS) rateLimited()
    this.#count(ip, 1)
    return this.#hash(secret, salt).finally(() => this.#count(ip, -1))
  }

  #count(ip: string, change: number) {
    const count = (this.#pending.get(ip) ?? 0) + change
    if (count > 0) this.#pending.set(ip, count)
    else this.#pending.delete(ip)
  }

  async #hash(secret: string, salt: string): Promise<string> {
    if (this.#running >= MAX_CONCURRENT) {
      if (this.#waiting.length >= MAX_QUEUED) rateLimited()
      await new Promise<void>(free => this.#waiting.push(free))
    } else {
      this.#running++
    }
    try {
      return await new Promise((done, failed) =>
        scrypt(
          secret,
          Buffer.from(salt, 'hex'),
          32,
          { N: 32_768, r: 8, p: 3, maxmem: 64 << 20 },
          (error, key) => (error ? failed(error) : done(key.toString('hex'))),
        ),
      )
    } finally {
      const next = this.#waiting.shift()
      if (next) next()
      else this.#running--
    }
  }
}
