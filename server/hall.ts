import type { Push, UserPush } from '../protocol/push.ts'
import { dayOf } from './days.ts'
import type { Files } from './files.ts'
import type { Link } from './link.ts'
import { SlowHash } from './secrets.ts'
import type { Role, Settings } from './settings.ts'
import type { Store } from './store/index.ts'

/** What other roles may ask of the rooms. */
interface RoomKeeper {
  /** Ends a match from outside. */
  end(id: string, winner: string): void
  /** Has a match read anew that was changed before anybody was in it. */
  forget(id: string): void
}

/** What all roles share: the store, the clock, the live links and the way to reach a player. */
export class Hall {
  readonly slowHash = new SlowHash()
  rooms!: RoomKeeper
  /** Replies to requests that must not be done twice, by token and request id. */
  readonly answered = new Newest<Record<string, unknown>>(1000)
  readonly #links = new Map<string, Set<Link>>()
  /** Pushes that wait until the change they tell of is stored and answered. */
  #outbox: { same?: string; send: () => void }[] = []

  constructor(
    readonly settings: Settings,
    readonly store: Store,
    readonly files: Files,
    /** The ports that are open. */
    readonly ports: Partial<Record<Role, number>>,
  ) {}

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

  /** Tells a player something on his user link, if he has one, after the present change is stored. */
  push(to: string, push: UserPush) {
    const same = push.msg === 'Update' ? `${to} ${push.unit}` : undefined
    if (same && this.#outbox.some(waiting => waiting.same === same)) return
    this.#outbox.push({ same, send: () => this.userLink(to)?.send([0, push satisfies Push]) })
  }

  /** Sends something after the present change is stored and answered. */
  later(send: () => void) {
    this.#outbox.push({ send })
  }

  /** Runs a change as one transaction. When it fails, nobody hears of it. */
  change<T>(work: () => T): T {
    const before = this.#outbox.length
    try {
      return this.store.write(work)
    } catch (error) {
      this.#outbox.length = before
      throw error
    }
  }

  /** Sends what waits. */
  tell() {
    if (this.#outbox.length === 0) return
    const outbox = this.#outbox
    this.#outbox = []
    for (const { send } of outbox) send()
  }

  /** Binds a link to its player. His earlier user link gives way to a new one, unless that is only a second one. */
  enter(link: Link, player: string, token: string, replaces = true) {
    if (link.role === 'user' && replaces) {
      const earlier = this.userLink(player)
      if (earlier !== link) earlier?.close()
    }
    this.leave(link)
    link.player = player
    link.token = token
    const links = this.#links.get(player)
    if (links) links.add(link)
    else this.#links.set(player, new Set([link]))
  }

  leave(link: Link) {
    const links = this.#links.get(link.player)
    links?.delete(link)
    if (links?.size === 0) this.#links.delete(link.player)
    link.player = link.token = ''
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

/** A map that forgets its oldest entries. */
class Newest<T> {
  readonly #entries = new Map<string, T>()

  constructor(readonly most: number) {}

  get(key: string): T | undefined {
    return this.#entries.get(key)
  }

  set(key: string, entry: T) {
    if (this.#entries.size >= this.most) this.#entries.delete(this.#entries.keys().next().value!)
    this.#entries.set(key, entry)
  }
}
