import { createHash, randomBytes, randomInt, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { limits } from './limits.ts'
import { type Client, SlowWork } from './slowWork.ts'

const hex = (kind: 'md5' | 'sha256') => (text: string) => createHash(kind).update(text, 'utf8').digest('hex')
export const md5 = hex('md5')
export const sha256 = hex('sha256')

export const randomToken = () => randomBytes(32).toString('base64url')
export const randomTag = () => randomBytes(16).toString('hex')

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'
/** Random letters and digits for names that nobody can guess. */
export const randomName = (length: number) =>
  Array.from({ length }, () => letters[randomInt(letters.length)]).join('')
export const randomDigits = (length: number) => String(randomInt(10 ** length)).padStart(length, '0')

export function constantTimeEqual(a: string, b: string): boolean {
  const [x, y] = [Buffer.from(a), Buffer.from(b)]
  return x.length === y.length && timingSafeEqual(x, y)
}

/** Computes slow hashes, each of which takes a processor core and 32 MB. */
export class SlowHash {
  /** Computes one hash at a time, to save memory. */
  readonly #work = new SlowWork(1, limits.password.waiting)

  /** Hash of a secret, as hex. The work is done in the turn of this client's address. */
  of(secret: string, salt: string, client: Client): Promise<string> {
    const options = { N: 32_768, r: 8, p: 3, maxmem: 64 << 20 }
    return this.#work.run(client, async () => {
      const key = await promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt)(
        secret,
        Buffer.from(salt, 'hex'),
        32,
        options,
      )
      return key.toString('hex')
    })
  }
}
