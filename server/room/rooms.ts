import type { RequestOf } from '#protocol/message.ts'
import type { room } from '#protocol/room.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import type { Link } from '../link.ts'
import { firstThatFit } from '../longLists.ts'
import { matchRecord, maySee } from '../matches.ts'
import { RateLimiter } from '../rateLimiter.ts'
import { invalidField, rateLimited, refuse, unsupported } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { DAY, HOUR, SECOND } from '../time.ts'
import { playerIdOf } from '../tokens.ts'
import { Room } from './room.ts'

/** The rooms of all matches that somebody is in, and of all running live matches. */
export class Rooms {
  readonly #rooms = new Map<string, Room>()
  /** Live matches that changed up to this time have been found. */
  #scannedUpTo = 0

  constructor(readonly context: ServerContext) {
    context.rooms = this
  }

  end(id: string, winner: string) {
    this.open(id)?.close(winner)
  }

  hasEntered(id: string, player: string) {
    return this.#rooms.get(id)?.hasEntered(player) === true
  }

  timeLeft(id: string, player: string) {
    return this.open(id)?.timeLeft(player)
  }

  unload(id: string) {
    const opened = this.#rooms.get(id)
    if (opened) this.context.onRollback(() => this.#rooms.set(id, opened))
    this.#rooms.delete(id)
  }

  /** The room of a match; undefined when the match is not in the database. */
  open(id: string): Room | undefined {
    const known = this.#rooms.get(id)
    if (known) return known
    const match = this.context.store.matches.get(id)
    if (!match) return undefined
    const opened = new Room(this.context, match)
    this.context.onRollback(() => this.#rooms.delete(id))
    this.#rooms.set(id, opened)
    return opened
  }

  leave(link: Link) {
    this.#rooms.get(link.gameId)?.leave(link)
  }

  /** Handles time limits of live matches that have passed, also in matches that nobody has entered. */
  *overdue(): Generator<() => void> {
    for (const { id, time } of this.context.store.matches.live(this.#scannedUpTo, 1_000_000)) {
      this.open(id)
      this.#scannedUpTo = Math.max(this.#scannedUpTo, time)
    }
    for (const [id, opened] of this.#rooms) {
      if (opened.links.length === 0 && (opened.isOver || !opened.isLive)) this.unload(id)
      else if (opened.isDue) yield () => opened.watch()
    }
  }

  /** Ends games in which nobody has played for too long. */
  *abandoned(): Generator<() => void> {
    const { matches } = this.context.store
    const now = this.context.now()
    // In a turn-by-turn match, the player who has not played for a week loses.
    for (const struck of [0, 1] as const)
      for (const { id, curUser } of matches.stale('turn', struck, now - 7 * DAY))
        yield () => this.open(id)?.lose(curUser, 'Timeout')
    // A contest game ends with the score that it has. Before the first stroke it waits for as long as its contest can
    // run.
    for (const [struck, time] of [
      [1, HOUR],
      [0, 32 * DAY],
    ] as const)
      for (const { id, users } of matches.stale('contest', struck, now - time))
        yield () => this.end(id, users[0])
  }

  requests(): Handlers<typeof room> {
    const { context } = this
    const roomOf = (link: Link): Room => this.open(link.gameId) ?? refuse(-91, 'unauthorized')

    /** One chat or voice message a second from each player. */
    const chatLines = new RateLimiter(1, SECOND, () => context.now())
    function limitChatRate({ player }: Link) {
      if (chatLines.isLimited(player)) rateLimited()
      context.countFor(chatLines, player)
    }

    const live = (
      { round, moveId, move }: RequestOf<typeof room.IXOGameMoveBOT>,
      link: Link,
      asBot: boolean,
    ) => roomOf(link).move(link, round, moveId, move, asBot)

    return {
      LoginIXOGame: ({ userId, token, gameId }, link) => {
        const player = playerIdOf(context, userId, token, -91)
        const opened = this.open(gameId)
        if (!opened) refuse(-1, 'noGame')
        const isPlayer = opened.match.users.includes(player)
        if (!isPlayer && !maySee(context, opened.match, player)) refuse(-1, 'noGame')
        const isFull =
          opened.links.length >= limits.match.links && !opened.isOver && !opened.links.includes(link)
        if (isFull && !isPlayer) rateLimited()
        if (link.gameId !== gameId || link.player !== player) this.leave(link)
        context.bindLink(link, player, token)
        const before = link.gameId
        context.onRollback(() => {
          link.gameId = before
        })
        link.gameId = gameId
        opened.enter(link)
        return matchRecord(context, opened.match, link)
      },

      GetIXOGameRound: ({ round, num }, link) => ({
        rounds: firstThatFit(roomOf(link).rounds(round, num)),
      }),

      IXOGameMove({ round, moveId, move, fx }, link) {
        const opened = roomOf(link)
        if (opened.isLive === Boolean(fx)) refuse(-5, 'notYourTurn')
        if (fx) return opened.show(link, round, move)
        return live({ round, moveId: moveId ?? invalidField(), move }, link, false)
      },
      IXOGameMoveBOT: (ask, link) => live(ask, link, true),

      IXOGameEndRound: (end, link) => roomOf(link).endRound(link, end),
      IXOGameEndRoundBOT: (end, link) => roomOf(link).endRound(link, end, true),
      IXOGameRoundACK: ({ round }, link) => roomOf(link).acknowledge(link.player, round),
      IXOGameForceEnd: ({ reason }, link) => roomOf(link).forceEnd(link, reason),
      IXOGameAboutKickWin: () => {},

      IXOGameChat({ textId, text }, link) {
        const opened = roomOf(link)
        opened.requirePlayer(link.player)
        limitChatRate(link)
        opened.sendToPlayers({ msg: 'GameChat', userId: link.player, textId, text })
      },

      IXOGameVoice({ fileURL, time }, link) {
        const opened = roomOf(link)
        opened.requirePlayer(link.player)
        if (!fileURL.startsWith('wav/') || !context.store.files.isOf(fileURL, link.player)) invalidField()
        limitChatRate(link)
        context.store.files.use(fileURL)
        opened.sendToPlayers({ msg: 'GameVoice', userId: link.player, fileURL, time })
      },

      IXOGameResetRound: unsupported,
      IXOGameApprove: unsupported,
    }
  }
}
