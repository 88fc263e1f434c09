import type { Client } from './slowWork.ts'

/** Bytes a day that may be stored for uploads, rounds of matches and chat lines. Other data has limits of its own. */
const MAX = { player: 100_000_000, address: 1_000_000_000 }
/** Share of the daily bytes for uploads, and for chat lines and new matches. The rest is for ending running matches. */
export const SHARE = { upload: 0.9, other: 0.95 }

/** What players and addresses have stored today. */
export class StorageQuota {
  #day = ''
  readonly #bytes = new Map<string, number>()

  constructor(readonly today: () => string) {}

  /** Counts bytes that are to be stored. Returns false when they exceed the quota. */
  take({ ip, player }: Pick<Client, 'ip' | 'player'>, bytes: number, share = 1): boolean {
    const today = this.today()
    if (today !== this.#day) this.#bytes.clear()
    this.#day = today
    const [ofPlayer, ofAddress] = [player, `at ${ip}`].map(name => (this.#bytes.get(name) ?? 0) + bytes)
    // Without a login, only the quota of the address counts.
    if ((player && ofPlayer > share * MAX.player) || ofAddress > share * MAX.address) return false
    this.#bytes.set(player, ofPlayer).set(`at ${ip}`, ofAddress)
    return true
  }
}
