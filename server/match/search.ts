import { randomInt } from 'node:crypto'
import type { match as messages } from '#protocol/match.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { Position } from '#protocol/records.ts'
import { pay } from '../giving.ts'
import type { Hall } from '../hall.ts'
import type { Link } from '../link.ts'
import { DRAW, makeMatch } from '../matches.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import type { Match } from '../store/matches.ts'
import { playerOf } from '../tokens.ts'
import { metres } from '../views.ts'

/** Stakes of the rooms, and the most chips with which one may still enter. */
const rooms = new Map([
  ['Pool-8Ball-1', { stake: 100, most: 2000 }],
  ['Pool-8Ball-2', { stake: 500, most: Infinity }],
  ['Pool-8Ball-3', { stake: 2000, most: Infinity }],
  ['Pool-8Ball-5', { stake: 10_000, most: Infinity }],
])
const SUPPORT = 100
const SUPPORTS_A_DAY = 3
/** A searcher who has not asked for so long is gone, whatever his link says. */
const SILENT = 10_000
/** In AR the search waits longer for somebody near by. */
const AR_BOT_POLL = 14

interface Seeker {
  player: string
  room: string
  stake: number
  isAR: 0 | 1
  since: number
  asked: number
  /** Metres, −1 without a limit. */
  maxDis: number
  place?: Position
  /** The match that another's search has made for him and that he has not heard of yet. */
  found?: Match
}

/** Finds opponents. The queue is in memory alone: after a restart everybody searches anew. */
export class Search {
  /** By link, who has waited longest first. */
  readonly #seekers = new Map<Link, Seeker>()
  readonly #places = new WeakMap<Link, Position | undefined>()
  /** Links on which support chips have been offered. */
  readonly #offered = new WeakSet<Link>()

  constructor(readonly hall: Hall) {}

  /** Leaves the queue. A match that he has not heard of goes on with a bot in his place. */
  leave(link: Link) {
    const seeker = this.#seekers.get(link)
    this.#seekers.delete(link)
    if (seeker?.found) this.#replace(seeker.found, seeker.player)
  }

  /** Drops those who have gone without a word. */
  watch() {
    for (const [link, { asked }] of this.#seekers) if (this.hall.now() - asked > SILENT) this.leave(link)
  }

  #replace(found: Match, player: string) {
    const { hall } = this
    const { matches } = hall.store
    const match = matches.get(found.id)
    const other = found.users.find(user => user !== player)!
    if (!match || match.endTime > 0) return
    // A client that is in the room already would not know that it has to play a bot.
    const isInside = hall.linksOf(other).some(link => link.gameId === match.id)
    if (isInside || match.round > 0) return hall.rooms.end(match.id, DRAW)
    pay(hall, player, { chip: match.chip })
    matches.update({ ...match, users: [other, this.#bot()], bot: 1, curUser: other })
    matches.setRoundUser(match.id, 0, other)
    hall.rooms.forget(match.id)
  }

  #bot(): string {
    const bots = this.hall.store.users.bots()
    return bots[randomInt(bots.length)]
  }

  #scan(player: string) {
    const { hall } = this
    const ids = (list: string[], count: number) =>
      [...new Set(list)]
        .filter(id => id !== player)
        .slice(0, count)
        .map(userId => ({ userId }))
    const online = ids(hall.online(), 15)
    const bots = ids(hall.store.users.bots(), Math.max(0, 12 - online.length))
    return {
      wait: ids(
        [...this.#seekers.values()].map(seeker => seeker.player),
        10,
      ),
      online: [...online, ...bots],
      games: hall.store.matches
        .live(0, 6)
        .filter(({ users }) => !users.includes(player))
        .slice(0, 5)
        .map(({ users }) => ({ users: users.map(userId => ({ userId })) })),
    }
  }

  /** Puts a player into the queue. 2 offers him support chips; asking again on the same link accepts them. */
  #seek(link: Link, name: string, chip: number | undefined, isAR: 0 | 1): 0 | 2 {
    const { hall } = this
    const { player } = link
    const room = rooms.get(name)
    if (!room || (chip !== undefined && chip !== room.stake)) refuse(-2)
    this.leave(link)
    let { chip: chips } = hall.store.users.sure(player)
    if (chips < room.stake) {
      const { daily } = hall.store
      const isHelped =
        chips + SUPPORT >= room.stake && daily.get(player, hall.today(), 'support') < SUPPORTS_A_DAY
      if (!isHelped) refuse(-3)
      if (!this.#offered.has(link)) {
        this.#offered.add(link)
        return 2
      }
      this.#offered.delete(link)
      daily.count(player, hall.today(), 'support')
      pay(hall, player, { chip: SUPPORT })
      chips += SUPPORT
    }
    if (chips > room.most) refuse(-4)
    const now = hall.now()
    const place = this.#places.get(link)
    this.#seekers.set(link, {
      player,
      room: name,
      stake: room.stake,
      isAR,
      since: now,
      asked: now,
      maxDis: -1,
      place,
    })
    return 0
  }

  /** The match of a searcher: one that was made for him, one with who has waited longest, or one with a bot. */
  #find(link: Link, seeker: Seeker, count: number): Match | undefined {
    if (seeker.found) return this.#take(link, seeker.found)
    if (this.#chips(seeker.player) < seeker.stake) {
      this.#seekers.delete(link)
      refuse(-5)
    }
    const opponent = [...this.#seekers.values()].find(other => this.#fits(seeker, other))
    if (opponent) return this.#take(link, this.#pair(seeker, opponent))
    if (count < (seeker.isAR ? AR_BOT_POLL : this.hall.settings.botPoll)) return undefined
    return this.#take(link, this.#make(seeker, [seeker.player, this.#bot()], 1))
  }

  #take(link: Link, match: Match): Match {
    this.#seekers.delete(link)
    return match
  }

  #chips = (player: string) => this.hall.store.users.sure(player).chip

  #fits(seeker: Seeker, other: Seeker): boolean {
    const { relations } = this.hall.store
    const isFit =
      other.player !== seeker.player &&
      !other.found &&
      other.room === seeker.room &&
      other.isAR === seeker.isAR &&
      [seeker, other].every(({ player, stake }) => this.#chips(player) >= stake) &&
      !relations.blocks(seeker.player, other.player) &&
      !relations.blocks(other.player, seeker.player)
    if (!isFit) return false
    const limits = [seeker.maxDis, other.maxDis].filter(limit => limit >= 0)
    if (limits.length === 0) return true
    return Boolean(seeker.place && other.place) && metres(seeker.place!, other.place!) <= Math.min(...limits)
  }

  #pair(seeker: Seeker, opponent: Seeker): Match {
    const users = [seeker.player, opponent.player]
    opponent.found = this.#make(seeker, randomInt(2) ? users : users.reverse(), 0)
    return opponent.found
  }

  #make(seeker: Seeker, users: string[], bot: 0 | 1): Match {
    const { win, lose, draw, streak } = this.hall.store.users.sure(seeker.player)
    const isNew = win + lose + draw < 5
    const dizzy =
      bot && (isNew || (streak === 0 && this.hall.store.matches.lostLast(seeker.player, 3))) ? 1 : 0
    const rule = { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' as const, freeMaster: 2 }
    return makeMatch(this.hall, {
      kind: 'live',
      users,
      rule,
      chip: seeker.stake,
      bot,
      dizzy,
      ar: seeker.isAR,
    })
  }

  requests(): Handlers<typeof messages> {
    const { hall } = this
    const seekerOf = (link: Link): Seeker => {
      const seeker = this.#seekers.get(link) ?? refuse(-5)
      seeker.asked = hall.now()
      return seeker
    }
    const address = (link: Link, match: Match) => ({ gameSvr: hall.address('room', link), gameId: match.id })

    return {
      Login: ({ userId, token, geoPos }: RequestOf<typeof messages.Login>, link) => {
        hall.enter(link, playerFor(hall, userId, token), token)
        this.#places.set(link, geoPos && [geoPos[1], geoPos[0]])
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
        this.#offered.delete(link)
      },

      PickPlayer: ({ oppId }, link) => {
        const seeker = seekerOf(link)
        const opponent = [...this.#seekers.values()].find(
          other => other.player === oppId && this.#fits(seeker, other),
        )
        if (seeker.found || !opponent) refuse(-6)
        // He hears of it by his next question, like the other one.
        seeker.found = this.#pair(seeker, opponent)
      },

      StartMatch: ({ room }, link) => {
        if (this.#seek(link, room, undefined, 0) === 2) return { code: 1 }
        const match = this.#find(link, seekerOf(link), 0)
        return match ? address(link, match) : {}
      },

      NextMatch: (_, link) => {
        const seeker = seekerOf(link)
        const match = this.#find(link, seeker, Math.floor((hall.now() - seeker.since) / 2000))
        return match ? address(link, match) : {}
      },

      CancelMatch: (_, link) => {
        const found = this.#seekers.get(link)?.found
        if (!found) return this.leave(link)
        return { code: 1, ...address(link, this.#take(link, found)) }
      },
    }
  }
}

function playerFor(hall: Hall, userId: string, token: string): string {
  try {
    return playerOf(hall, userId, token).id
  } catch {
    return refuse(-1, 'foreign')
  }
}
