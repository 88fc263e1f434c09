import type { JsonRecord } from '#protocol/check.ts'
import type { RoomPush } from '#protocol/push.ts'
import type { Move, RoundEntry } from '#protocol/records.ts'
import { enterScore } from '../contest/contest.ts'
import { awardContest, noteStroke } from '../contest/rounds.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import type { Link } from '../link.ts'
import { DRAW, settle } from '../matches.ts'
import { refuse } from '../refusal.ts'
import { pay } from '../rewards.ts'
import type { Match } from '../store/matches.ts'
import { SECOND } from '../time.ts'
import { awardGame } from './medals.ts'
import { notifyEnd, notifyRound } from './notices.ts'
import { mostMoves, noMove, noMoves, type OpenMoves, withGapsFilled, withMove } from './openMoves.ts'
import { isPlausibleMove } from './plausible.ts'
import { isPlausibleResult, type RoundEnd } from './result.ts'
import { awaited, endTimeoutOf, maxDelay, timeoutOf, type Waiting } from './waiting.ts'

/** Time after which a missing move is given up, so that the match can go on. */
const MISSING_MOVE_TIMEOUT = 3 * SECOND

type WithoutUnit<T> = T extends unknown ? Omit<T, 'unit'> : never

/** What changes while a match is played. */
interface Progress extends OpenMoves, Waiting {
  match: Match
  /** Links of players and spectators. */
  links: readonly Link[]
  /** Players of the match who have been in its room. */
  visitors: readonly string[]
  /** In a live match, the player of the last finished round. */
  shooter: string
  /** Uptime when the last round ended; before that, when the match was made. */
  lastRoundEnd: number
}

/**
 * The room of a match. It exists while somebody is in it or the match waits for somebody. The moves of a live match's
 * current round are kept only here, in memory.
 */
export class Room {
  /** Changed only by `#set`, which restores it when a transaction fails. */
  #progress: Readonly<Progress>

  constructor(
    readonly context: ServerContext,
    match: Match,
  ) {
    const hasShooter = match.kind === 'live' && match.round > 0
    const shooter = hasShooter ? context.store.matches.playerOf(match.id, match.round - 1) : ''
    this.#progress = {
      ...noMoves,
      match,
      links: [],
      visitors: [],
      shooter,
      // Each match gets a unique time, which can be ahead of the clock.
      lastRoundEnd: context.uptime() - Math.max(0, context.now() - match.time),
      waitsFor: awaited(match, shooter),
      waitBegan: context.uptime(),
      waitsSince: context.uptime(),
    }
  }

  /** Changes the room's state, and restores it if the open transaction fails. */
  #set(fields: Partial<Progress>) {
    const before = this.#progress
    this.context.onRollback(() => {
      this.#progress = before
    })
    this.#progress = { ...before, ...fields }
  }

  get links(): readonly Link[] {
    return this.#progress.links
  }

  hasEntered(player: string): boolean {
    return this.#progress.visitors.includes(player)
  }

  get match(): Match {
    return this.#progress.match
  }

  get isLive(): boolean {
    return this.match.kind === 'live'
  }

  get isOver(): boolean {
    return this.match.endTime > 0
  }

  isIn(player: string): boolean {
    return this.links.some(link => link.player === player)
  }

  broadcast(push: WithoutUnit<RoomPush>, except?: Link, onlyPlayers = false) {
    const { users } = this.match
    const to = this.links.filter(link => link !== except && (!onlyPlayers || users.includes(link.player)))
    if (to.length === 0) return
    this.context.afterCommit(() => {
      const frame = JSON.stringify([0, { unit: 'IXOGame', ...push }])
      for (const link of to) link.sendText(frame)
    })
  }

  /** Passes on what a player says to both players, but not to spectators or to an opponent who blocks him. */
  sendToPlayers(push: WithoutUnit<Extract<RoomPush, { msg: 'GameChat' | 'GameVoice' }>>) {
    const { relations } = this.context.store
    for (const link of this.links) {
      if (!this.match.users.includes(link.player) || relations.blocks(link.player, push.userId)) continue
      this.context.afterCommit(() => link.send([0, { unit: 'IXOGame', ...push }]))
    }
  }

  /** Changes the match record, also in the database. */
  #change(fields: Partial<Match>) {
    this.#set({ match: { ...this.match, ...fields } })
    this.context.store.matches.update(this.match)
  }

  enter(link: Link) {
    const { player } = link
    const wasHere = this.isIn(player)
    for (const other of this.links)
      if (other !== link && other.player === player) this.context.afterCommit(() => other.close())
    this.#set({ links: [...this.links.filter(other => other.player !== player), link] })
    if (this.match.users.includes(player)) {
      if (!this.hasEntered(player)) this.#set({ visitors: [...this.#progress.visitors, player] })
      if (!wasHere) this.broadcast({ msg: 'UserOnline', userId: player }, link, this.isOver)
    }
    this.#acted(player)
    // The player whose turn it is gets another week to play when he enters the room.
    if (this.match.kind === 'turn' && !this.isOver && player === this.match.curUser) {
      this.#change({ time: this.context.store.uniqueTime() })
    }
  }

  leave(link: Link) {
    if (!this.links.includes(link)) return
    this.#set({ links: this.links.filter(other => other !== link) })
    if (!this.match.users.includes(link.player)) return
    this.broadcast({ msg: 'UserOffline', userId: link.player }, undefined, this.isOver)
    this.#acknowledgeForAbsent()
  }

  /** Refuses the request unless it is this player's turn. Against a bot, he sends the bot's moves as well. */
  #requireTurn(player: string, round: number, asBot: boolean) {
    const { users, curUser, bot } = this.match
    const host = asBot ? bot && curUser === users[1] && player === users[0] : curUser === player
    if (this.isOver || round !== this.match.round || !host) refuse(-5, 'notYourTurn')
  }

  requirePlayer(player: string) {
    if (!this.match.users.includes(player)) refuse(-5, 'notYourTurn')
  }

  /** Takes a move of a live match. One that has come before changes nothing. */
  move(link: Link, round: number, id: number, move: Move, asBot = false) {
    this.requirePlayer(link.player)
    if (round < this.match.round || (round === this.match.round && this.#progress.moves[id])) return
    this.#requireTurn(link.player, round, asBot)
    const isValid = isPlausibleMove(move, asBot)
    const isPaid = isValid && (asBot || this.#payMaster(link.player, move))
    // A refused move is replaced by an empty one, so that it leaves no gap.
    const kept = isPaid ? move : noMove(move.time)
    this.#set(withMove(this.#progress, id, kept) ?? refuse(-6, 'implausible'))
    this.#acted(link.player)
    this.#relayMoves(asBot ? undefined : link)
    return isPaid ? undefined : { code: isValid ? -7 : -6 }
  }

  /** Shows a move of a turn-by-turn or contest match while it is made. The end of the round brings it again. */
  show(link: Link, round: number, move: Move) {
    this.requirePlayer(link.player)
    if (round < this.match.round) return
    this.#requireTurn(link.player, round, false)
    if (!isPlausibleMove(move, false)) refuse(-6, 'implausible')
    if (this.match.kind === 'contest' && move.op === 'shootCue') {
      this.#change({ struck: 1, time: this.context.store.uniqueTime() })
    }
    this.broadcast({ msg: 'GameMove', round, moveVO: move, fx: 1 }, link)
  }

  /** Passes on moves in order, up to the first missing one. */
  #relayMoves(except?: Link) {
    const { match, moves, gapSince } = this.#progress
    let { relayed } = this.#progress
    for (; moves[relayed]; relayed++) {
      const moveVO: Move = JSON.parse(moves[relayed]!)
      this.broadcast({ msg: 'GameMove', round: match.round, moveId: relayed, moveVO }, except)
    }
    this.#set({ relayed, gapSince: relayed < moves.length ? gapSince || this.context.uptime() : 0 })
  }

  /** Ends the current round. In a contest it returns the player's places. */
  endRound(link: Link, end: RoundEnd, asBot = false) {
    const { match, context, isLive } = this
    const isContest = match.kind === 'contest'
    this.requirePlayer(link.player)
    if (end.round < match.round) return isContest ? this.#placesAfter(end.round) : {}
    this.#requireTurn(link.player, end.round, asBot)
    const moves = isLive
      ? withGapsFilled(this.#progress, Math.min(end.moveId, mostMoves(this.#progress)), end.time)
      : (end.moves ?? [])
    const allMoves = isLive ? moves.map((move, moveId) => ({ ...move, moveId })) : moves
    const [stateJson, movesJson] = [JSON.stringify(end.nextState), JSON.stringify(allMoves)]
    // Each player has his own share of the match's size limit, so that he cannot use up the other's.
    const seat = match.users.indexOf(match.curUser)
    const growth = Buffer.byteLength(stateJson) + Buffer.byteLength(movesJson)
    const sizes = match.sizes.with(seat, match.sizes[seat] + growth)
    const isTooLong =
      sizes[seat] > limits.match.size[match.kind] / match.users.length || end.round >= limits.match.rounds
    if (isTooLong) refuse(-6, 'implausible')
    const before = context.store.matches.stateAt(match.id, end.round)
    const elapsed = context.uptime() - this.#progress.lastRoundEnd
    if (!isPlausibleResult(context, match, end, moves, before, elapsed)) refuse(-6, 'implausible')

    if (isLive) {
      this.#set({ moves: moves.map(move => JSON.stringify(move)) })
      this.#relayMoves(asBot ? undefined : link)
    } else {
      for (const move of moves) this.#payMaster(link.player, move, true)
    }
    const isSettled = !isLive || match.bot === 1
    const stored = context.store.matches.endRound(match.id, end.round, movesJson, isSettled ? 1 : 0)
    context.store.matches.addRound(match.id, end.round + 1, end.nextUser, stateJson)
    context.countStorage(link, stored + stateJson.length)
    this.#set({
      match: {
        ...this.match,
        round: end.round + 1,
        curUser: end.nextUser,
        lastAck: isSettled ? end.round : match.lastAck,
        time: context.store.uniqueTime(),
        struck: 1,
        sizes,
        ...(isContest && noteStroke(match, { before, after: end.nextState })),
      },
      shooter: match.curUser,
      lastRoundEnd: context.uptime(),
    })
    const places = isContest ? enterScore(context, match, end.score ?? 0) : {}
    if (end.gameEnd) this.#settle(end.winner, end.nextState)
    else context.store.matches.update(this.match)
    this.#set(noMoves)
    this.#updateWaiting()

    const roundVO: RoundEntry = {
      round: end.round + 1,
      user: end.nextUser,
      isSynced: 0,
      initState: end.nextState,
    }
    this.broadcast({ msg: 'NewRound', roundVO, ...(!isLive && { moves }) }, link)
    if (match.kind === 'turn')
      notifyRound(context, this.match, match.curUser, end.round, this.isIn(end.nextUser))
    this.#acknowledgeForAbsent()
    return places
  }

  /** Answers the repeated end of an earlier round, by the state that was stored then. */
  #placesAfter(round: number) {
    const next = this.context.store.matches.stateAt(this.match.id, round + 1)
    return enterScore(this.context, this.match, next.score as number)
  }

  /**
   * Takes the price of the master view when it is first used in a turn. Returns false if the player cannot pay it. With
   * `takeWhatIsThere`, he pays as much of it as he can.
   */
  #payMaster(player: string, move: Move, takeWhatIsThere = false): boolean {
    if (move.op !== 'aimMode' || move.type !== 'key' || move.mode !== 'Master') return true
    const { match, context } = this
    const seat = match.users.indexOf(player)
    const { freeMaster, roundNum } = match.rule
    const { uses, rounds } = match.master
    // After a restart of the server, the moves of the current round come again and must not be paid twice.
    if (this.isLive && uses[seat] > 0 && rounds[seat] === match.round) return true
    const beyond = uses[seat] - freeMaster
    const price = beyond < 0 ? 0 : roundNum === undefined ? 10 : Math.min(99, 2 ** beyond)
    const isOpen = roundNum !== undefined || beyond <= 0
    if (!takeWhatIsThere && (!isOpen || context.store.users.getOrThrow(player).gem < price)) return false
    if (price > 0) pay(context, player, { gem: -price })
    this.#change({
      master: { uses: uses.with(seat, uses[seat] + 1), rounds: rounds.with(seat, match.round) },
    })
    return true
  }

  /** Notes that the shooter's opponent has seen the end of the last round of a live match. */
  acknowledge(player: string, round: number) {
    const { match } = this
    const isAwaited = this.isLive && !match.bot && round === match.round - 1 && round > match.lastAck
    if (!isAwaited || player === this.#progress.shooter || !match.users.includes(player)) return
    this.context.store.matches.setSynced(match.id, round)
    this.#change({ lastAck: round })
    const shooter = this.#progress.shooter
    const link = this.links.find(other => other.player === shooter)
    this.#acted(player)
    this.#updateWaiting()
    if (link) this.context.afterCommit(() => link.send([0, { unit: 'IXOGame', msg: 'RoundACK', round }]))
  }

  /** Acknowledges the last round for an opponent who has left. Otherwise the player would go on waiting for him. */
  #acknowledgeForAbsent() {
    if (!this.isOver || !this.isLive || this.match.bot) return
    const other = this.match.users.find(user => user !== this.#progress.shooter)
    if (other && !this.isIn(other)) this.acknowledge(other, this.match.round - 1)
  }

  /** Ends the match because a player gives up, or because he claims that his opponent does not play on. */
  forceEnd(link: Link, reason: 'SURRENDER' | 'KICKTIMEOUT') {
    const { match, context } = this
    const { player } = link
    this.requirePlayer(player)
    if (this.isOver) {
      const { winner } = match
      return context.afterCommit(() => link.send([0, { unit: 'IXOGame', msg: 'GameForceEnd', winner }]))
    }
    const other = match.users.find(user => user !== player) ?? player
    if (reason === 'SURRENDER')
      return match.kind === 'contest' ? this.close(player) : this.lose(player, 'GiveUp')
    const holds =
      this.isLive && !match.bot && this.#progress.waitsFor === other && this.#waited() >= timeoutOf(match)
    if (!holds) refuse(-1, 'running')
    this.lose(other, 'Timeout')
  }

  /** Ends the match before its last shot. */
  close(winner: string) {
    if (this.isOver) return
    this.#settle(winner, this.context.store.matches.stateAt(this.match.id, this.match.round))
    this.broadcast({ msg: 'GameForceEnd', winner })
  }

  /** Ends the match because one player has given up or not played on. */
  lose(loser: string, why: 'GiveUp' | 'Timeout') {
    this.close(this.match.users.find(user => user !== loser)!)
    if (this.match.kind === 'turn') notifyEnd(this.context, this.match, loser, why)
  }

  #settle(claimed: string, state: JsonRecord) {
    const { context, match } = this
    // Nobody loses a match that he was not told of, and a player who ends it so early has only spoilt it.
    const untold = match.users.filter(user => context.search.isUntold(user, match.id))
    const winner = untold.length > 0 ? DRAW : claimed
    if (untold.length === 1)
      for (const user of match.users) if (user !== untold[0]) context.search.countLeaving(user, true)
    this.#set({ match: settle(this.context, this.match, winner) })
    if (this.match.kind === 'contest') awardContest(this.context, this.match, state)
    else if (winner !== DRAW) awardGame(this.context, this.match, state)
  }

  /** Whether a time limit has passed: for a missing move, or for the player whom the match waits for. */
  get isDue(): boolean {
    const { match } = this
    return this.isLive && !this.isOver && (this.#isMoveMissing || this.#waited() >= endTimeoutOf(match))
  }

  get #isMoveMissing(): boolean {
    const { gapSince } = this.#progress
    return gapSince > 0 && this.context.uptime() - gapSince >= MISSING_MOVE_TIMEOUT
  }

  watch() {
    if (!this.isDue) return
    const { waitsFor: loser } = this.#progress
    if (this.#isMoveMissing) {
      const moves = withGapsFilled(this.#progress, 0, 0).map(move => JSON.stringify(move))
      this.#set({ moves, movesSize: moves.join('').length })
      this.#relayMoves(this.links.find(link => link.player === this.match.curUser))
    }
    if (this.#waited() < endTimeoutOf(this.match)) return
    const other = this.match.users.find(user => user !== loser)!
    const isAlone = !this.match.bot && !this.isIn(other)
    this.close(isAlone ? DRAW : other)
  }

  #waited(): number {
    return this.context.uptime() - this.#progress.waitsSince
  }

  /** Time that a player has left to act, ms. When the match does not wait for him, it is the full limit. */
  timeLeft(player: string): number {
    const limit = this.match.bot ? endTimeoutOf(this.match) : timeoutOf(this.match)
    return player === this.#progress.waitsFor ? Math.max(0, limit - this.#waited()) : limit
  }

  #updateWaiting() {
    const { match, shooter } = this.#progress
    const now = this.context.uptime()
    this.#set({ waitsFor: awaited(match, shooter), waitBegan: now, waitsSince: now })
  }

  #acted(player: string) {
    const { match, waitsFor, waitBegan } = this.#progress
    const now = this.context.uptime()
    if (player === waitsFor && now - waitBegan < maxDelay(match)) this.#set({ waitsSince: now })
  }

  /**
   * Rounds as clients get them, each read when it is needed. The current round has the moves that have been passed on.
   */
  *rounds(first: number, count: number): Generator<RoundEntry> {
    const { match, moves: open, relayed } = this.#progress
    const passedOn = open.slice(0, this.isOver ? 0 : relayed)
    const curMoves = passedOn.map((json, moveId): Move => ({ ...JSON.parse(json!), moveId }))
    for (const { init, synced, moves, ...round } of this.context.store.matches.rounds(
      match.id,
      first,
      count,
    )) {
      const entry = { ...round, isSynced: synced, initState: init }
      yield moves ? { ...entry, moves } : { ...entry, curMoves }
    }
  }
}
