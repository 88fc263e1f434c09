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

/** What other server roles may call on the match rooms. */
interface RoomControl {
  /** Takes a link out of its room: it has ended, or its player may not be in the match any more. */
  leave(link: Link): void
  /** Whether a player has been in the room of a live match. */
  hasEntered(id: string, player: string): boolean
  /** Time that a player of a running live match has left to act, ms. */
  timeLeft(id: string, player: string): number | undefined
  /** Ends a match with this winner, a user id or `DRAW`. */
  end(id: string, winner: string): void
  /** Drops the cached room of a match that was changed before anybody entered it. */
  unload(id: string): void
}

/** What other server roles may call on the opponent search. */
interface SearchControl {
  /** Takes the player of this link out of the queue. */
  leave(link: Link): void
  /** Whether a player has been paired for this match and has not been told yet. */
  isUntold(player: string, id: string): boolean
  /** Counts that a player has left a match right after it was made. `isEntered`: his opponent was in its room. */
  countLeaving(player: string, isEntered: boolean): void
}

/** What all server roles share: the store, the clock, the open links and pushes to players. */
export class ServerContext {
  readonly mainThread: MainThread
  readonly slowHash = new SlowHash()
  /** Unused uploads are being deleted at this moment. */
  isRemoving = false
  readonly storageQuota = new StorageQuota(() => this.today())
  rooms!: RoomControl
  search!: SearchControl
  readonly #links = new Map<string, Set<Link>>()
  /** Pushes that wait until their transaction is committed and the reply is sent. */
  #outbox: { dedupeKey?: string; send: () => void }[] = []
  readonly #pushesFrom = new RateLimiter(limits.pushes, MINUTE, () => this.now())
  /** Requests in progress by their hash, so that a repeated one waits for the same reply. */
  readonly running = new Map<string, Promise<Record<string, unknown>>>()

  constructor(
    readonly settings: Settings,
    readonly store: Store,
    readonly files: Files,
    /** Port of each role that is listening. */
    readonly ports: Partial<Record<Role, number>>,
  ) {
    this.mainThread = new MainThread(settings.log)
  }

  now(): number {
    return this.settings.now()
  }

  /** For how long somebody is waited for: unlike `now`, it never jumps when the machine's clock is set. */
  uptime(): number {
    return this.settings.uptime()
  }

  today(): string {
    return dayOf(this.now())
  }

  /** Address of a server role, by the host name through which the client of this link has come. */
  address(role: Role, link: Link): string {
    if (link.byPath) return `${link.host}/${role}`
    return `${link.host.replace(/:\d+$/, '')}:${this.ports[role]}`
  }

  /** Sends a push to a player's user link, if he has one, after the commit. */
  push(to: string, push: UserPush) {
    const dedupeKey = push.msg === 'Update' ? `${to} ${push.unit}` : undefined
    if (dedupeKey && this.#outbox.some(waiting => waiting.dedupeKey === dedupeKey)) return
    this.#outbox.push({ dedupeKey, send: () => this.userLink(to)?.send([0, push satisfies Push]) })
  }

  /** Like `push`, for what `player` can do again and again. Above a limit, `to` hears no more of it for a minute. */
  pushFrom(player: string, to: string, push: UserPush) {
    const name = `${player} ${to}`
    if (this.#pushesFrom.isLimited(name)) return
    this.countFor(this.#pushesFrom, name)
    this.push(to, push)
  }

  /** Calls `send` after the transaction is committed and the reply is sent. */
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

  /** Counts something that a player may do `max` times a day, and refuses the request beyond that. */
  countToday(player: string, kind: string, max: number, by = 1) {
    const { daily } = this.store
    if (daily.get(player, this.today(), kind) + by > max) rateLimited()
    daily.count(player, this.today(), kind, by)
  }

  /** Counts the bytes that are stored for a client, and refuses the request when his daily quota is used up. */
  countStorage(client: Pick<Client, 'ip' | 'player'>, bytes: number, share = 1) {
    if (!this.storageQuota.take(client, bytes, share)) rateLimited()
    this.onRollback(() => this.storageQuota.take(client, -bytes))
  }

  /** Refuses to start a match when the client's daily quota might not last until its end. */
  requireStorageForMatch(client: Pick<Client, 'ip' | 'player'>) {
    if (!this.storageQuota.take(client, 0, limits.storage.share.other)) rateLimited()
  }

  /** Counts an event for a rate limit. The count is taken back if the open transaction fails. */
  countFor(limiter: RateLimiter, name: string) {
    limiter.add(name)
    this.onRollback(() => limiter.undo(name))
  }

  /** Registers how to undo a change in memory if the open transaction fails. */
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
   * Binds a link to its player, and closes his earlier one to the same role. A player may be in several matches,
   * though, and `isSecond` keeps a few links open.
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
      // Pushes go to the player's first user link, so the order of his links is restored, too.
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

  /** Logs out all links of a player whose token is revoked. They are closed a second later, after the push. */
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

  /** Ids of the players who have a user link, and so are online. */
  online(): string[] {
    return [...this.#links.keys()].filter(player => this.userLink(player))
  }
}
