import type { match as messages } from '#protocol/match.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { Position } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import type { Link } from '../link.ts'
import { botWait, DRAW, makeMatch } from '../matches.ts'
import { fieldOf } from '../places.ts'
import { RateLimiter } from '../rateLimiter.ts'
import { rateLimited, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { pay } from '../rewards.ts'
import type { Match } from '../store/matches.ts'
import { playerIdOf } from '../tokens.ts'
import { metres, positionOf } from '../views.ts'

/** Stakes of the rooms, and the most chips that a player may have to enter. */
const rooms = new Map([
  ['Pool-8Ball-1', { stake: 100, maxChips: 2000 }],
  ['Pool-8Ball-2', { stake: 500, maxChips: Infinity }],
  ['Pool-8Ball-3', { stake: 2000, maxChips: Infinity }],
  ['Pool-8Ball-5', { stake: 10_000, maxChips: Infinity }],
])
const SUPPORT = 100
const SUPPORTS_A_DAY = 3
/** A player who has not polled for this long leaves the queue, even with an open link. */
const POLL_TIMEOUT = 10_000

interface QueueEntry {
  player: string
  ip: string
  room: string
  stake: number
  isAR: 0 | 1
  /** Uptime when the search began, and at its last poll. */
  since: number
  lastPoll: number
  /** Largest distance of the opponent in metres; −1 for no limit. */
  maxDis: number
  /** The rounded position that others see. With exact ones, a player could be located by trying different distances. */
  position?: Position
  found?: Found
}

/** A match that was made for a player who has not been told of it yet. */
interface Found {
  match: Match
  /** Uptime when it was made. */
  since: number
  opponent: QueueEntry
}

/** Matchmaking. The queue is in memory only: after a restart everybody searches again. */
export class Search {
  /** Players in the queue by their link. Those who have waited longest come first. */
  #seekers = new Map<Link, QueueEntry>()
  readonly #positions = new WeakMap<Link, Position | undefined>()
  /** Links on which the player was offered chips for his stake. */
  readonly #offered = new WeakSet<Link>()
  readonly #leavings: Record<'player' | 'ip', RateLimiter>

  constructor(readonly context: ServerContext) {
    context.search = this
    const limiter = (count: number) => new RateLimiter(count, limits.leavings.window, () => context.now())
    this.#leavings = { player: limiter(limits.leavings.player), ip: limiter(limits.leavings.address) }
  }

  isUntold(player: string, id: string): boolean {
    for (const seeker of this.#seekers.values())
      if (seeker.player === player && seeker.found?.match.id === id)
        return !this.context.rooms.hasEntered(id, player)
    return false
  }

  /** Takes a player out of the queue. If he was paired but not told yet, a bot plays in his place. */
  leave(link: Link) {
    const seeker = this.#remove(link)
    if (seeker?.found) this.#replace(seeker.found, seeker.player)
  }

  /** Counts that a player has left a match right after it was made. `isEntered`: his opponent was in its room already. */
  countLeaving(player: string, isEntered: boolean) {
    const { context } = this
    // A player can search from one address and have the rest of the game open at another. Both are counted.
    const addresses = new Set(context.linksOf(player).map(({ ip }) => ip))
    for (let i = 0; i < (isEntered ? limits.leavings.player : 1); i++) {
      context.countFor(this.#leavings.player, player)
      for (const ip of addresses) context.countFor(this.#leavings.ip, ip)
    }
  }

  #remove(link: Link): QueueEntry | undefined {
    const seeker = this.#seekers.get(link)
    if (seeker) this.#keepOrder()
    this.#seekers.delete(link)
    return seeker
  }

  /** Restores the queue and its order if the open transaction fails. */
  #keepOrder() {
    const before = new Map(this.#seekers)
    this.context.onRollback(() => {
      this.#seekers = before
    })
  }

  /** Removes players who have stopped polling, and those who do not ask for the match that was made for them. */
  *overdue(): Generator<() => void> {
    for (const [link, seeker] of this.#seekers) if (this.#isDue(seeker)) yield () => this.leave(link)
  }

  #isDue({ lastPoll, found }: QueueEntry): boolean {
    return this.context.uptime() - Math.min(lastPoll, found?.since ?? lastPoll) > POLL_TIMEOUT
  }

  #replace({ match: { id }, opponent }: Found, player: string) {
    const { context } = this
    const { matches } = context.store
    const match = matches.get(id)
    // A player who has been in the room knows of his match already.
    if (!match || match.endTime > 0 || context.rooms.hasEntered(id, player)) return
    const other = match.users.find(user => user !== player)!
    const isEntered = context.rooms.hasEntered(id, other)
    this.countLeaving(player, isEntered)
    // The opponent is in the room, and his client cannot replace a player by a bot any more. So the match ends.
    if (isEntered) return context.rooms.end(id, DRAW)
    pay(context, player, { chip: match.chip })
    context.rooms.unload(match.id)
    // The opponent has left before, so no person is in this match.
    if (match.bot) return matches.delete(match.id)
    // The new time makes the job that watches live matches look at this one again.
    const time = context.store.uniqueTime()
    const beatableFrom = this.#beatableFrom(opponent)
    matches.update({ ...match, users: [other, this.#bot()], bot: 1, curUser: other, time, beatableFrom })
    matches.setRoundUser(match.id, 0, other)
  }

  /** Time until a bot steps into a player's search, ms. */
  #untilBot = ({ since, isAR }: QueueEntry) =>
    since + botWait(this.context, isAR).time - this.context.uptime()
  #beatableFrom = (seeker: QueueEntry) => Math.floor(this.context.now() + this.#untilBot(seeker))

  #bot(): string {
    const bots = this.context.store.users.bots()
    return bots[this.context.settings.randomInt(bots.length)]
  }

  #scan(player: string) {
    const { context } = this
    const isShown = (id: string) => id !== player && !context.store.relations.blocks(id, player)
    const ids = (list: string[], count: number) => {
      const shown: { userId: string }[] = []
      for (const userId of new Set(list)) {
        if (shown.length === count) break
        if (isShown(userId)) shown.push({ userId })
      }
      return shown
    }
    const online = ids(context.online(), 15)
    const bots = ids(context.store.users.bots(), Math.max(0, 12 - online.length))
    return {
      wait: ids(
        [...this.#seekers.values()].map(seeker => seeker.player),
        10,
      ),
      online: [...online, ...bots],
      games: context.store.matches
        .live(0, 6)
        // The order of the players shows who breaks, so a match is hidden until both have been told of it.
        .filter(({ id, users }) => users.every(user => isShown(user) && !this.isUntold(user, id)))
        .slice(0, 5)
        .map(({ users }) => ({ users: users.map(userId => ({ userId })) })),
    }
  }

  /**
   * Puts a player into the queue. Returns 2 to offer him chips for the stake; when he asks again on the same link, he
   * gets them. -3 (too few chips) and -4 (too many) are returned instead of thrown, since the changes from leaving his
   * last search must be kept.
   */
  #seek(link: Link, name: string, chip: number | undefined, isAR: 0 | 1): 0 | 2 | -3 | -4 {
    const { context } = this
    const { player } = link
    const room = rooms.get(name)
    if (!room || (chip !== undefined && chip !== room.stake)) refuse(-2)
    const running = context.store.matches.running(player).filter(({ kind }) => kind === 'live')
    if (running.length >= limits.liveMatches) rateLimited()
    context.requireStorageForMatch(link)
    this.leave(link)
    let { chip: chips } = context.store.users.getOrThrow(player)
    if (chips < room.stake) {
      const { daily } = context.store
      const isHelped =
        chips + SUPPORT >= room.stake && daily.get(player, context.today(), 'support') < SUPPORTS_A_DAY
      if (!isHelped) return -3
      const isAccepted = this.#offered.has(link)
      this.#offer(link, !isAccepted)
      if (!isAccepted) return 2
      daily.count(player, context.today(), 'support')
      pay(context, player, { chip: SUPPORT })
      chips += SUPPORT
    }
    if (chips > room.maxChips) return -4
    const now = context.uptime()
    const position = this.#positions.get(link)
    this.#keepOrder()
    this.#seekers.set(link, {
      player,
      ip: link.ip,
      room: name,
      stake: room.stake,
      isAR,
      since: now,
      lastPoll: now,
      maxDis: -1,
      position,
    })
    return 0
  }

  #offer(link: Link, isOffered: boolean) {
    const before = this.#offered.has(link)
    this.context.onRollback(() => this.#offer(link, before))
    if (isOffered) this.#offered.add(link)
    else this.#offered.delete(link)
  }

  /** Finds a player's match: the one that was made for him, one with who has waited longest, or one with a bot. */
  #find(link: Link, seeker: QueueEntry, count: number): Match | undefined {
    const { found } = seeker
    const made = found && this.context.store.matches.get(found.match.id)
    if (made?.endTime === 0) return this.#take(link, made)
    // No match was made for this player, or it has ended already, so he goes on searching.
    this.context.onRollback(() => {
      seeker.found = found
    })
    seeker.found = undefined
    if (this.context.store.users.getOrThrow(seeker.player).chip < seeker.stake) refuse(-5)
    const opponent = [...this.#seekers.values()].find(other => this.#canPair(seeker, other))
    if (opponent) return this.#take(link, this.#pair(seeker, opponent))
    // The client reports the number of its polls, so the time is checked as well.
    if (count < botWait(this.context, seeker.isAR).poll || this.#untilBot(seeker) > 0) return undefined
    return this.#take(link, this.#make(seeker, [seeker.player, this.#bot()], 1))
  }

  /** Tells a player of his match. Only now may his lobby list it. */
  #take(link: Link, match: Match): Match {
    this.#remove(link)
    this.context.push(link.player, { unit: 'IXOPool', msg: 'Update' })
    return match
  }

  /** Whether two players in the queue can play each other. Cheap checks come first, since thousands may be searching. */
  #canPair(seeker: QueueEntry, other: QueueEntry): boolean {
    const { relations, users } = this.context.store
    return (
      other.player !== seeker.player &&
      !other.found &&
      other.room === seeker.room &&
      other.isAR === seeker.isAR &&
      isNear(seeker, other) &&
      [seeker, other].every(
        ({ player, ip }) => !this.#leavings.player.isLimited(player) && !this.#leavings.ip.isLimited(ip),
      ) &&
      [seeker, other].every(({ player, stake }) => users.getOrThrow(player).chip >= stake) &&
      !relations.blocks(seeker.player, other.player) &&
      !relations.blocks(other.player, seeker.player)
    )
  }

  #pair(seeker: QueueEntry, opponent: QueueEntry): Match {
    const users = [seeker.player, opponent.player]
    const match = this.#make(seeker, this.context.settings.randomInt(2) ? users : users.reverse(), 0)
    this.#keep(match, opponent, seeker)
    return match
  }

  /** Keeps a match for a player until his next poll. */
  #keep(match: Match, seeker: QueueEntry, opponent: QueueEntry) {
    this.context.onRollback(() => {
      seeker.found = undefined
    })
    seeker.found = { match, since: this.context.uptime(), opponent }
  }

  #make(seeker: QueueEntry, users: string[], bot: 0 | 1): Match {
    const { win, lose, draw, streak } = this.context.store.users.getOrThrow(seeker.player)
    const isNew = win + lose + draw < 5
    const dizzy =
      bot && (isNew || (streak === 0 && this.context.store.matches.lostLast(seeker.player, 3))) ? 1 : 0
    const rule = { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' as const, freeMaster: 2 }
    return makeMatch(this.context, {
      kind: 'live',
      users,
      rule,
      chip: seeker.stake,
      bot,
      dizzy,
      ar: seeker.isAR,
      beatableFrom: bot && this.#beatableFrom(seeker),
    })
  }

  requests(): Handlers<typeof messages> {
    const { context } = this
    const seekerOf = (link: Link): QueueEntry => {
      const seeker = this.#seekers.get(link) ?? refuse(-5)
      seeker.lastPoll = context.uptime()
      return seeker
    }
    const login = (link: Link, userId: string, token: string) => {
      const player = playerIdOf(context, userId, token, -1)
      if (player !== link.player) this.leave(link)
      context.bindLink(link, player, token)
    }
    const address = (link: Link, match: Match) => ({
      gameSvr: context.address('room', link),
      gameId: match.id,
    })

    return {
      Login: ({ userId, token, geoPos }: RequestOf<typeof messages.Login>, link) => {
        login(link, userId, token)
        const before = this.#positions.get(link)
        const last = positionOf(context.store.users.getOrThrow(link.player))
        context.onRollback(() => this.#positions.set(link, before))
        this.#positions.set(link, geoPos && fieldOf([geoPos[1], geoPos[0]], last))
        return { scan: this.#scan(link.player) }
      },
      Scan: (_, { player }) => ({ scan: this.#scan(player) }),

      StartSeek: ({ chip, room, isAR }, link) => ({ code: this.#seek(link, room, chip, isAR) }),

      SeekGame: ({ maxDis, count }, link) => {
        const seeker = seekerOf(link)
        seeker.maxDis = maxDis
        const match = this.#find(link, seeker, count)
        if (!match) return { code: 1 }
        return { game: { gameId: match.id, users: match.users, bot: match.bot as 0 | 1 } }
      },

      CancelSeek: (_, link) => this.leave(link),

      GiveUpChip: (_, link) => {
        this.#offer(link, false)
      },

      PickPlayer: ({ oppId }, link) => {
        const seeker = seekerOf(link)
        const opponent = [...this.#seekers.values()].find(
          other => other.player === oppId && this.#canPair(seeker, other),
        )
        if (seeker.found || !opponent) refuse(-6)
        // The player is told at his next poll, like his opponent.
        this.#keep(this.#pair(seeker, opponent), seeker, opponent)
      },

      StartMatch: ({ userId, token, room }, link) => {
        if (!link.player || userId || token) login(link, userId, token)
        const code = this.#seek(link, room, undefined, 0)
        if (code !== 0) return { code: code === 2 ? 1 : code }
        const match = this.#find(link, seekerOf(link), 0)
        return match ? address(link, match) : {}
      },

      NextMatch: (_, link) => {
        const seeker = seekerOf(link)
        const match = this.#find(link, seeker, Math.floor((context.uptime() - seeker.since) / 2000))
        return match ? address(link, match) : {}
      },

      CancelMatch: (_, link) => {
        const found = this.#seekers.get(link)?.found
        if (!found) return this.leave(link)
        return { code: 1, ...address(link, this.#take(link, found.match)) }
      },
    }
  }
}

/** Whether two players are as near to each other as both want, by the positions that others can see. */
function isNear(one: QueueEntry, other: QueueEntry): boolean {
  const limits = [one.maxDis, other.maxDis].filter(limit => limit >= 0)
  if (limits.length === 0) return true
  return (
    Boolean(one.position && other.position) && metres(one.position!, other.position!) <= Math.min(...limits)
  )
}
