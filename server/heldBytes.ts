/** A connection for which bytes wait in memory: parts of messages, uploads, and what the client does not fetch. */
export interface Holder {
  readonly ip: string
  heldBytes(): number
  /** It has ended, and what waits of it goes at its turn. */
  readonly hasGone?: boolean
  terminate(): void
}

/** Of one address. Two of the largest clips at once fit in. */
const MAX_HELD = 24 << 20
/**
 * What one address may send and receive in a second, how far it may be ahead, and how long it waits at most, ms. Faster
 * than that, memory is taken sooner than the engine gives back what is no longer used.
 */
const PACE = { size: 48 << 20, ahead: 250, longest: 1000 }
/** The sum is made anew after so much growth. */
const STEP = 2 << 20
/**
 * Connections of one address that are read, and further ones for each player who is logged in there: all may send or end
 * at the same moment. More may wait.
 */
const MAX_CONNECTIONS = { all: 300, player: 3, waiting: 500 }

interface Address {
  readonly holders: Set<Holder>
  /** What begins to read the connections that wait. */
  readonly waiting: (() => void)[]
  /** Links by player. */
  readonly players: Map<string, number>
  /** Since the last sum. */
  growth: number
  allowed: number
  /** When its bytes so far would have passed at the highest pace. */
  passed: number
}

/** Bounds the memory that the clients of one address can take. */
export class HeldBytes {
  readonly #addresses = new Map<string, Address>()

  /** So many players of an address have connections of their own. */
  constructor(readonly maxPlayers: number) {}

  #maxRead({ players }: Address): number {
    return MAX_CONNECTIONS.all + MAX_CONNECTIONS.player * Math.min(players.size, this.maxPlayers)
  }

  /** False when the address has too many connections. With `begin` one may wait, and begins when another has ended. */
  add(holder: Holder, begin?: () => void): boolean {
    let address = this.#addresses.get(holder.ip)
    if (!address) {
      address = {
        holders: new Set(),
        waiting: [],
        players: new Map(),
        growth: 0,
        allowed: MAX_HELD,
        passed: 0,
      }
      this.#addresses.set(holder.ip, address)
    }
    if (address.holders.size < this.#maxRead(address)) {
      address.holders.add(holder)
      begin?.()
      return true
    }
    if (!begin || address.waiting.length >= MAX_CONNECTIONS.waiting) return false
    address.waiting.push(() => this.add(holder, begin))
    return true
  }

  /** A connection goes on as another one. False when it is not known. */
  replace(holder: Holder, other: Holder): boolean {
    const holders = this.#addresses.get(holder.ip)?.holders
    if (!holders?.delete(holder)) return false
    holders.add(other)
    return true
  }

  remove(holder: Holder) {
    const address = this.#addresses.get(holder.ip)
    if (!address?.holders.delete(holder)) return
    if (address.waiting.length > 0) setImmediate(() => this.#beginWaiting(holder.ip))
    else if (address.holders.size === 0) this.#addresses.delete(holder.ip)
  }

  /** Begins as many of those that wait as there is room for. */
  #beginWaiting(ip: string) {
    const address = this.#addresses.get(ip)
    while (address && address.waiting.length > 0 && address.holders.size < this.#maxRead(address))
      address.waiting.shift()!()
  }

  /** A link of this address belongs to another player, or to none (""). */
  setPlayer(ip: string, before: string, player: string) {
    const players = this.#addresses.get(ip)?.players
    if (!players) return
    const left = (players.get(before) ?? 0) - 1
    if (left > 0) players.set(before, left)
    else players.delete(before)
    if (player) players.set(player, (players.get(player) ?? 0) + 1)
    this.#beginWaiting(ip)
  }

  /** Whether the address has to wait until it sends or gets more. */
  isAhead(ip: string): boolean {
    return (this.#addresses.get(ip)?.passed ?? 0) > performance.now() + PACE.ahead
  }

  /** More bytes wait for one of this address. Where they are too many, the connection that holds most ends. */
  grow(ip: string, bytes: number) {
    const address = this.#addresses.get(ip)
    if (!address) return
    address.growth += bytes
    const now = performance.now()
    const passed = Math.max(address.passed, now) + (bytes / PACE.size) * 1000
    address.passed = Math.min(passed, now + PACE.longest)
    if (address.growth < address.allowed) return
    const held = [...address.holders].map(holder => ({ holder, bytes: holder.heldBytes() }))
    let sum = held.reduce((total, one) => total + one.bytes, 0)
    if (sum > MAX_HELD) held.sort((a, b) => b.bytes - a.bytes)
    for (const { holder, bytes } of held) {
      if (sum <= MAX_HELD) break
      if (holder.hasGone) continue
      sum -= bytes
      holder.terminate()
    }
    address.growth = 0
    address.allowed = Math.max(STEP, MAX_HELD - sum)
  }
}
