import { limits } from './limits.ts'
import type { Client } from './slowWork.ts'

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
    if ((player && ofPlayer > share * limits.storage.player) || ofAddress > share * limits.storage.address)
      return false
    this.#bytes.set(player, ofPlayer).set(`at ${ip}`, ofAddress)
    return true
  }
}
