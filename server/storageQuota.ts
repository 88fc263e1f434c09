import type { Client } from './slowWork.ts'

/** Bytes that may be stored on a day: uploads, rounds of matches and chat lines. What else there is has limits of its own. */
const MAX = { player: 100_000_000, address: 1_000_000_000 }
/** How much of it may be taken by uploads, and before a match begins, so that those who play can end theirs. */
export const SHARE = { upload: 0.9, other: 0.95 }

/** What players and addresses have stored today. */
export class StorageQuota {
  #day = ''
  readonly #bytes = new Map<string, number>()

  constructor(readonly today: () => string) {}

  /** Counts what is to be stored. False when the day has no room for it. */
  take({ ip, player }: Pick<Client, 'ip' | 'player'>, bytes: number, share = 1): boolean {
    const today = this.today()
    if (today !== this.#day) this.#bytes.clear()
    this.#day = today
    const [ofPlayer, ofAddress] = [player, `at ${ip}`].map(name => (this.#bytes.get(name) ?? 0) + bytes)
    // Who has not logged in has only his address's share.
    if ((player && ofPlayer > share * MAX.player) || ofAddress > share * MAX.address) return false
    this.#bytes.set(player, ofPlayer).set(`at ${ip}`, ofAddress)
    return true
  }
}
