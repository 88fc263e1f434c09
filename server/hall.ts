import { CheckError } from '#protocol/check.ts'
import type { Push, UserPush } from '#protocol/push.ts'
import { dayOf } from './days.ts'
import type { Files } from './files.ts'
import type { Link } from './link.ts'
import { Refusal } from './refusal.ts'
import { SlowHash } from './secrets.ts'
import type { Role, Settings } from './settings.ts'
import type { Store } from './store/index.ts'

/** What other roles may ask of the rooms. */
interface RoomKeeper {
  /** A link has left its match, or its player may not be in it any more. */
  leave(link: Link): void
  /** Ends a match from outside. */
  end(id: string, winner: string): void
  /** Has a match read anew that was changed before anybody was in it. */
  forget(id: string): void
  /** What the rooms know may not have been stored. */
  reread(): void
}

/** What all roles share: the store, the clock, the live links and the way to reach a player. */
export class Hall {
  readonly slowHash = new SlowHash()
  rooms!: RoomKeeper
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
      // Refusals come before anything has changed, faults at any time.
      if (!(error instanceof Refusal || error instanceof CheckError)) this.rooms?.reread()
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

  /**
   * Binds a link to its player. An earlier one to the same server gives way to it, but a player may be in several
   * matches, and `isSecond` says that he wants two.
   */
  enter(link: Link, player: string, token: string, isSecond = false) {
    if (link.role !== 'room' && !isSecond) {
      for (const other of this.linksOf(player)) if (other !== link && other.role === link.role) other.close()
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

  /** The player's token has ended: his links are nobody's from now on, and are closed once they have heard it. */
  expel(player: string, push?: UserPush) {
    const links = this.linksOf(player)
    for (const link of links) {
      this.rooms.leave(link)
      this.leave(link)
    }
    this.later(() => {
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
