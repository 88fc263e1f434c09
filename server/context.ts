import type { Push, UserPush } from '#protocol/push.ts'
import type { Files } from './files.ts'
import { limits } from './limits.ts'
import type { Link } from './link.ts'
import { MainThread } from './mainThread.ts'
import { RateLimiter } from './rateLimiter.ts'
import { rateLimited } from './refusal.ts'
import { SlowHash } from './secrets.ts'
import type { Role, Settings } from './settings.ts'
import type { Client } from './slowWork.ts'
import { StorageQuota } from './storageQuota.ts'
import type { Store } from './store/index.ts'
import { dayOf, MINUTE } from './time.ts'

/** What other roles may ask of the rooms. */
interface RoomControl {
  /** A link has left its match, or its player may not be in it any more. */
  leave(link: Link): void
  /** Whether a player has been in the room of a live match. */
  hasEntered(id: string, player: string): boolean
  /** For how long a player of a running live match may do nothing, ms. */
  timeLeft(id: string, player: string): number | undefined
  /** Ends a match from outside. */
  end(id: string, winner: string): void
  /** Drops the cached room of a match that was changed before anybody entered it. */
  unload(id: string): void
}

/** What other roles may ask of the search. */
interface SearchControl {
  /** A link's player searches no more. */
  leave(link: Link): void
  /** Whether a player has been paired in this match and has not heard of it yet. */
  isUntold(player: string, id: string): boolean
  /** Notes that a player has left another one's match at its start. */
  countLeaving(player: string, isEntered: boolean): void
}

/** What all server roles share: the store, the clock, the open links and pushes to players. */
export class ServerContext {
  readonly mainThread: MainThread
  readonly slowHash = new SlowHash()
  /** Uploads that nothing shows any more are being deleted. */
  isRemoving = false
  readonly storageQuota = new StorageQuota(() => this.today())
  rooms!: RoomControl
  search!: SearchControl
  readonly #links = new Map<string, Set<Link>>()
  /** Pushes that wait until their transaction is committed and the reply is sent. */
  #outbox: { dedupeKey?: string; send: () => void }[] = []
  readonly #pushesFrom = new RateLimiter(limits.pushes, MINUTE, () => this.now())
  /** Replies to requests that may come again while they are being worked on, by what makes them the same. */
  readonly running = new Map<string, Promise<Record<string, unknown>>>()

  constructor(
    readonly settings: Settings,
    readonly store: Store,
    readonly files: Files,
    /** The ports that are open. */
    readonly ports: Partial<Record<Role, number>>,
  ) {
    this.mainThread = new MainThread(settings.log)
  }

  now(): number {
    return this.settings.now()
  }

  today(): string {
    return dayOf(this.now())
  }

  /** The address of a role as a client that came by this link reaches it. */
  address(role: Role, link: Link): string {
    if (link.byPath) return `${link.host}/${role}`
    return `${link.host.replace(/:\d+$/, '')}:${this.ports[role]}`
  }

  /** Pushes to a player's user link, if he has one, after the commit. */
  push(to: string, push: UserPush) {
    const dedupeKey = push.msg === 'Update' ? `${to} ${push.unit}` : undefined
    if (dedupeKey && this.#outbox.some(waiting => waiting.dedupeKey === dedupeKey)) return
    this.#outbox.push({ dedupeKey, send: () => this.userLink(to)?.send([0, push satisfies Push]) })
  }

  /** The same for what somebody can do again and again: after some times in a minute the other one hears no more of it. */
  pushFrom(player: string, to: string, push: UserPush) {
    const name = `${player} ${to}`
    if (this.#pushesFrom.isLimited(name)) return
    this.countFor(this.#pushesFrom, name)
    this.push(to, push)
  }

  /** Sends something after the transaction is committed and the reply is sent. */
  afterCommit(send: () => void) {
    this.#outbox.push({ send })
  }

  /** Runs `work` as one transaction. If it fails, its pushes are dropped and its changes in memory taken back. */
  transaction<T>(work: () => T): T {
    return this.store.write(() => {
      const before = this.#outbox.length
      this.onRollback(() => {
        this.#outbox.length = before
      })
      return work()
    })
  }

  /** Counts what a player may do so many times a day, and refuses what is more. */
  countToday(player: string, kind: string, max: number, by = 1) {
    const { daily } = this.store
    if (daily.get(player, this.today(), kind) + by > max) rateLimited()
    daily.count(player, this.today(), kind, by)
  }

  /** Counts what is stored for a client, and refuses what his day has no room for. */
  countStorage(client: Pick<Client, 'ip' | 'player'>, bytes: number, share = 1) {
    if (!this.storageQuota.take(client, bytes, share)) rateLimited()
    this.onRollback(() => this.storageQuota.take(client, -bytes))
  }

  /** Refuses to begin a match when its end might find no room. */
  requireStorageForMatch(client: Pick<Client, 'ip' | 'player'>) {
    if (!this.storageQuota.take(client, 0, limits.storage.share.other)) rateLimited()
  }

  /** Counts something for a limit, unless the open transaction fails. */
  countFor(limiter: RateLimiter, name: string) {
    limiter.add(name)
    this.onRollback(() => limiter.undo(name))
  }

  /** Says how to take back a change in memory that the open transaction has made. */
  onRollback(restore: () => void) {
    this.store.sql.onRollback(restore)
  }

  /** Sends the queued pushes. */
  flushPushes() {
    if (this.#outbox.length === 0) return
    const outbox = this.#outbox
    this.#outbox = []
    for (const { send } of outbox) send()
  }

  /**
   * Binds a link to its player. It replaces an earlier one to the same role, but a player may be in several
   * matches, and `isSecond` says that he wants two.
   */
  bindLink(link: Link, player: string, token: string, isSecond = false) {
    const others = this.linksOf(player).filter(other => other !== link && other.role === link.role)
    const kept = link.role === 'room' ? limits.olderLinks.rooms : isSecond ? limits.olderLinks.second : 0
    for (const other of others.slice(0, Math.max(0, others.length - kept))) {
      this.search.leave(other)
      this.afterCommit(() => other.close())
    }
    this.#setPlayer(link, player, token)
  }

  unbindLink(link: Link) {
    this.#setPlayer(link, '', '')
  }

  #setPlayer(link: Link, player: string, token: string) {
    const before = { player: link.player, token: link.token }
    const order = [...(this.#links.get(before.player) ?? [])]
    this.onRollback(() => {
      this.#setPlayer(link, before.player, before.token)
      // His first link is the one that gets his pushes.
      if (before.player) this.#links.set(before.player, new Set(order))
    })
    const links = this.#links.get(before.player)
    links?.delete(link)
    if (links?.size === 0) this.#links.delete(before.player)
    link.player = player
    link.token = token
    if (!player) return
    const own = this.#links.get(player)
    if (own) own.add(link)
    else this.#links.set(player, new Set([link]))
  }

  /** The player's token is revoked: his links are logged out at once, and closed after the push. */
  kick(player: string, push?: UserPush) {
    const links = this.linksOf(player)
    for (const link of links) {
      this.rooms.leave(link)
      this.search.leave(link)
      this.unbindLink(link)
    }
    this.afterCommit(() => {
      for (const link of links) {
        if (push && link.role === 'user') link.send([0, push])
        setTimeout(() => link.close(), 1000)
      }
    })
  }

  userLink(player: string): Link | undefined {
    for (const link of this.#links.get(player) ?? []) if (link.role === 'user' && link.open) return link
    return undefined
  }

  linksOf(player: string): Link[] {
    return [...(this.#links.get(player) ?? [])]
  }

  /** Players with a user link. */
  online(): string[] {
    return [...this.#links.keys()].filter(player => this.userLink(player))
  }
}
