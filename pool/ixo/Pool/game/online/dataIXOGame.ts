import type { Callback } from '#host/types.ts'
import type { JsonRecord } from '#protocol/check.ts'
import type { RoomPush } from '#protocol/push.ts'
import type { Move, RoundEntry } from '#protocol/records.ts'
import type { ComputerMove } from '../ai/moves.ts'
import type { Ixo } from '../ixo.ts'
import type { Match, MatchReply, RoundEndVO, RoundReply } from '../match.ts'
import type { MoveVO, PlayedMove } from '../moves.ts'
import { MatchRoom } from './matchRoom.ts'
import { Outbox } from './outbox.ts'
import { GST_RECONNECTED, type RoomRecord } from './roomLink.ts'
import { addMove, type Round, readMove, readRound } from './roundEntries.ts'
import { roundStart } from './roundStart.ts'
import { SavedStroke } from './savedStroke.ts'

/** Codes of failures that this device reports itself. */
const NO_LINK = -10_001
const NOT_YOUR_TURN = -10_002
/** The most rounds that one request may ask for. */
const ALL_ROUNDS = 10_000

type PushOf<M> = Extract<RoomPush, { msg: M }>

/**
 * One online match: its rounds with their moves, and who may act in the current one.
 *
 * In a live match (`fastGame`) every move goes out at once, and the other player acknowledges each round's end. In a
 * turn-based one the moves travel with the round's end, which the server's reply settles. A bot is played by this device.
 */
export class dataIXOGame extends MatchRoom implements Match {
  /** The rounds by their numbers. Those before the first fetched one are missing. */
  readonly rounds: (Round | undefined)[] = []
  dpaRank?: number

  curRound = -1
  roundStartTime = 0
  isSyncGame: 0 | 1 = 0
  isHostUser: 0 | 1 = 0
  isGameForceEnd: 0 | 1 = 0
  /** The end of a round for which the server's reply is still to come. */
  pendRoundEndVO: RoundEndVO | null = null

  /** Index of the next move to hand out. */
  #nextMove = 0
  /** Set while this device makes the moves of the current round. */
  #outbox: Outbox | null = null
  /** Turn-based match: the current round's stroke, once it has come as a display move. */
  #shownStroke: Move | null = null

  /** The stroke that this device keeps. Null where the player cannot return to a round whose moves the server lacks. */
  get #savedStroke() {
    if (this.isLive || this.gameInfo?.dpaGame) return null
    return new SavedStroke(this.data.page, this.data.main.userId ?? '', this.gameId)
  }

  // ------------------------------------------------------------------------------------------------------ rounds

  NT_GetRounds<T extends object>(round: number, num: number, func: Callback<T, [reply: MatchReply]>, obj: T) {
    this.gameDLink.ask('GetIXOGameRound', { round, num }, 10, reply => {
      if (reply?.code !== 0) {
        func.call(obj, reply ?? this.failure())
        return
      }
      this._mergeNTRounds(reply.rounds)
      // A long match comes in several replies, and its open round may have ended since the login.
      if (reply.rounds.length && this.rounds.at(-1)?.moves)
        this.NT_GetRounds(this.rounds.length, ALL_ROUNDS, func, obj)
      else func.call(obj, reply)
    })
  }
  _mergeNTRounds(entries: readonly RoundEntry[]) {
    for (const fetched of entries.map(readRound)) {
      const { round, moves, curMoves } = fetched
      const known = this.rounds[round]
      if (!known) {
        this.rounds[round] = fetched
        // The shooter need not wait until his shot has been watched here.
        if (round > 0 && round === this.curRound + 1) this.NT_RoundACK(this.curRound)
        continue
      }
      known.isSynced ||= fetched.isSynced ?? 0
      if (known.moves || (round === this.curRound && this.isHostUser)) continue
      for (const [id, move] of curMoves.entries()) this.#addMove(known, id, move)
      if (moves) this.#finish(known, moves)
    }
    if (entries.length) this.#movesChanged()
  }

  get curRoundInfo(): Round {
    const round = this.rounds[this.curRound]
    if (!round) throw new Error(`the match ${this.gameId} has entered no round`)
    return round
  }
  get isCurUserOnline(): 0 | 1 {
    const { user } = this.curRoundInfo
    if (user === this.data.main.userId) return 1
    return this.onlineFlag[this.gameInfo?.users.indexOf(user) ?? 0] ?? 0
  }

  enterRound(round: number) {
    const entry = this.rounds[round]
    this.isGameForceEnd = this.gameInfo?.endTime && round >= this.rounds.length - 1 ? 1 : 0
    if (!entry) {
      this.tqz.DBOut(`回合数据未加载: ${round}`)
      return -1
    }
    const isOpen = !entry.moves
    this.curRound = round
    this.#nextMove = 0
    this.#shownStroke = null
    this.isSyncGame = isOpen ? 1 : 0
    this.isHostUser = isOpen && entry.user === this.data.main.userId ? 1 : 0
    if (this.isHostUser && !entry.curMoves.length) entry.curMoves = this.#savedStroke?.movesOf(round) ?? []
    // An open round began before its last move was made.
    const latest = this.tqz.now() - ((isOpen && entry.curMoves.at(-1)?.time) || 0)
    this.roundStartTime =
      isOpen && this.isLive ? roundStart(this.data.page, this.gameId, round, latest) : latest
    const msg = this.isHostUser ? 'IXOGameMove' : 'IXOGameMoveBOT'
    const isPlayedHere = this.isHostUser || (isOpen && this.isBotGame)
    this.#outbox = isPlayedHere ? new Outbox(this.gameDLink, round, msg, entry.curMoves) : null
    this.#acknowledgeMissed()
    return 0
  }
  nextRound() {
    this.enterRound(this.curRound + 1)
  }

  /** 1: both sides have the end of the current round. -1: there is no current round. */
  isRoundSynced() {
    const entry = this.rounds[this.curRound]
    if (!entry) return -1
    const next = this.rounds[this.curRound + 1]
    if (!next || this.pendRoundEndVO) return 0
    // A player who plays on has seen the shot, even if his acknowledgement was lost.
    const hasGoneOn = next.curMoves.length > 0 || this.gameInfo?.endTime
    return !this.isHostUser || entry.isSynced || hasGoneOn ? 1 : 0
  }
  NT_RoundACK(round: number) {
    const entry = this.rounds[round]
    if (!this.isLive || round <= this.lastAckRound || entry?.user === this.data.main.userId) return
    this.gameDLink.send('IXOGameRoundACK', { round })
  }
  /** After a lost connection or a reload, the other player may still wait for the last round's acknowledgement. */
  #acknowledgeMissed() {
    this.NT_RoundACK(this.curRound - 1)
  }
  #acknowledged(round: number) {
    const entry = this.rounds[round]
    if (!entry) return
    entry.isSynced = 1
    this.lastAckRound = Math.max(this.lastAckRound, round)
    this.notifyHubedView('Game', 'RoundACK', this)
  }

  // ------------------------------------------------------------------------------------------------------- moves

  getNextMove() {
    const move = this.curRoundInfo.curMoves.at(this.#nextMove)
    if (move) this.#nextMove++
    return move
  }
  holdsMove(op: string) {
    return (this.#outbox?.moves ?? this.curRoundInfo.curMoves).some(move => move.op === op)
  }

  NT_SubmitMove(made: MoveVO, _gem: 0, noMerge?: 0 | 1) {
    const outbox = this.#outbox
    if (!outbox || !this.isHostUser || this.curRoundInfo.moves) return
    // A copy, because the aiming states reuse their vectors.
    const move = { ...this.tqz.System.cloneObject(made), time: this.#roundTime, _gem }
    if (!outbox.record(this.curRoundInfo.curMoves, move, noMerge)) return
    if (this.isLive) outbox.sendLive(move)
    else outbox.sendIfShown(move)
    this.#savedStroke?.save(this.curRound, this.curRoundInfo.curMoves)
  }
  /** Sends a move of the bot. The server hands it back, and it is played at `time`. */
  NT_SubmitMoveBOT(time: number, move: ComputerMove, _gem: 0) {
    if (this.isHostUser || this.rounds[this.curRound]?.moves) return
    const planned = { ...move, time, _gem }
    this.#outbox?.sendLive(planned)
  }
  get #roundTime() {
    return this.tqz.now() - this.roundStartTime
  }
  #addMove(round: Round, id: number, move: PlayedMove) {
    if (round.moves || !addMove(round, id, move)) return false
    if (round.round === this.curRound && id < this.#nextMove) this.#restartRound()
    return true
  }
  /** Called when the shooter has lost the moves that were shown here: he begins his turn again. */
  #restartRound() {
    this.#nextMove = 0
    this.#shownStroke = null
    this.notifyHubedView('Game', 'RoundRestart', this)
  }
  #movesChanged() {
    if (this.curRound >= 0) this.notifyHubedView('Game', 'GameMove', this)
  }

  // ------------------------------------------------------------------------------------------- the end of a round

  /** Sends the end of the round, again after every reconnect, until the reply comes. `func` gets it. */
  NT_EndRound<T extends object>(end: RoundEndVO, func?: Callback<T, [reply: RoundReply]> | null, obj?: T) {
    const done = func && obj ? (reply: RoundReply) => func.call(obj, reply) : null
    if (!this.isHostUser || this.curRoundInfo.moves) {
      done?.({ code: NOT_YOUR_TURN, info: this.txt.gameError.没有球权 })
      return
    }
    const { curRound, curRoundInfo } = this
    const fields = {
      ...this.#closeRound(end),
      ...(!this.isLive && { moves: curRoundInfo.curMoves as Move[] }),
      ...(this.gameInfo?.dpaGame && { score: end.score ?? 0 }),
    }
    this.gameDLink.ask('IXOGameEndRound', fields, 0, answer => {
      const reply = answer ?? this.failure(NO_LINK)
      // Cleared after a refusal, too, since the same stroke would be refused again.
      this.#savedStroke?.clear()
      this.#endAnswered(curRound, reply)
      done?.({ ...reply, info: reply.info || this.txt.error.网络错误 })
    })
  }
  NT_EndRoundBOT(end: RoundEndVO) {
    const { curRound } = this
    if (!this.#outbox || this.curRoundInfo.moves) return
    this.gameDLink.ask('IXOGameEndRoundBOT', this.#closeRound(end), 0, reply =>
      this.#endAnswered(curRound, reply ?? this.failure(NO_LINK)),
    )
  }
  /** Finishes the current round on this device, and returns the fields that tell the server. */
  #closeRound(end: RoundEndVO) {
    const { curRound: round, curRoundInfo } = this
    const { nextUser, gameEnd, winner } = end
    const initState = this.tqz.System.cloneObject(end.nextState)
    this.pendRoundEndVO = end
    this.#finish(curRoundInfo)
    this.rounds[round + 1] = { round: round + 1, user: nextUser, initState, curMoves: [] }
    const nextState = initState as object as JsonRecord
    const moveId = Math.min(this.#outbox?.count ?? 0, 1000)
    return { round, time: this.#roundTime, moveId, nextState, nextUser, gameEnd, winner: winner ?? '' }
  }
  #finish(round: Round, moves = round.curMoves) {
    round.moves = round.curMoves = moves
    const shown = round.round === this.curRound && this.#shownStroke
    if (shown && !moves.some(({ op, time }) => op === shown.op && time === shown.time)) this.#restartRound()
  }
  #endAnswered(round: number, { code, info }: MatchReply) {
    this.pendRoundEndVO = null
    if (code !== 0) {
      this.tqz.DBOut(`The end of round ${round} has failed: ${code} ${info}`)
      this.notifyHubedView('Game', 'RoundRefused', { code, info: info || this.txt.error.网络错误 })
    } else if (this.isBotGame) this.#acknowledged(round)
  }

  // ------------------------------------------------------------------------------------- pushes and reconnects

  OnPushMsg(push: RoomPush) {
    switch (push.msg) {
      case 'UserOnline':
      case 'UserOffline':
        return this.setOnline(push.userId, push.msg === 'UserOnline' ? 1 : 0)
      case 'GameMove':
        return this.#onMove(push)
      case 'NewRound':
        return this.#onNewRound(push)
      case 'RoundACK':
        return this.#acknowledged(push.round)
      case 'GameForceEnd':
        return this.forceEnd(push.winner)
      case 'GameChat':
        return this.notifyHubedView('GameChat', 'Chat', push)
      case 'GameVoice':
        return this.notifyHubedView('Voice', 'GotVoice', push)
    }
  }
  #onMove({ round, moveId = 0, moveVO, fx }: PushOf<'GameMove'>) {
    const entry = this.rounds[round]
    if (!fx) {
      if (entry && this.#addMove(entry, moveId, readMove(moveVO))) this.#movesChanged()
    } else if (round === this.curRound) {
      if (this.#shownStroke) this.#restartRound()
      if (moveVO.op === 'shootCue') this.#shownStroke = moveVO
      this.notifyHubedView('Game', 'GameMoveFX', readMove(moveVO))
    }
  }
  #onNewRound({ roundVO, moves }: PushOf<'NewRound'>) {
    const last = this.rounds.at(-1)
    // While the match catches up, the round that has ended may lack moves. The next fetch brings both.
    if (!last || !this.gameDLink.isOnline || roundVO.round !== this.rounds.length) {
      this.tqz.DBOut(`Round ID Error: ${roundVO.round} ${this.rounds.length}`)
      return
    }
    this.#finish(last, moves?.map(readMove))
    this.rounds.push(readRound(roundVO))
    this.#movesChanged()
    this.notifyHubedView('Game', 'NewRound', this)
  }
  OnReconnected(record: RoomRecord) {
    const link = this.gameDLink
    for (const [seat, user] of record.users.entries()) this.setOnline(user, record.onlineFlag[seat])
    if (!this.rounds.length) {
      link.resume()
      return
    }
    // The server may not know the last round yet.
    this.#fetchMissed(Math.max(this.rounds.length - 2, 0), missed => {
      link.resume(() => {
        const outbox = this.#outbox
        const open = missed.find(entry => entry.round === outbox?.round)?.curMoves
        if (open && !record.endTime) outbox?.resend(open.length)
        this._mergeNTRounds(missed)
        this.#acknowledged(record.lastAckRound)
        this.#acknowledgeMissed()
      })
      // If this device has ended a turn-based match, the reply to its round leads to the result by itself.
      const hasEndedIt = !this.isLive && this.pendRoundEndVO?.gameEnd && record.round > this.curRound
      if (record.endTime && !hasEndedIt) this.forceEnd(record.winner)
    })
  }
  /** Fetches all rounds from this number on, in several requests if they are many. The last round has not ended. */
  #fetchMissed(round: number, done: (missed: RoundEntry[]) => void, fetched: RoundEntry[] = []) {
    const link = this.gameDLink
    link.request('GetIXOGameRound', { round, num: ALL_ROUNDS }, reply => {
      if (link.gameState !== GST_RECONNECTED) return
      if (reply.code !== 0) {
        link.OnNtEvent(-1)
        return
      }
      const missed = [...fetched, ...reply.rounds]
      const last = reply.rounds.at(-1)
      if (last?.moves) this.#fetchMissed(last.round + 1, done, missed)
      else done(missed)
    })
  }
  /** Our server refuses this request, and `NT_ApproveGame`. Uncalled. */
  NT_ResetRound() {
    this.gameDLink.send('IXOGameResetRound', { round: this.curRound })
  }
  /** Uncalled. */
  NT_ApproveGame(approve: 0 | 1) {
    const fields = { round: this.curRound, approve }
    this.gameDLink.send('IXOGameApprove', fields)
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    /** Only there in online modes. */
    dataIXOGame?: typeof dataIXOGame
  }
}
export default (ixo: Ixo) => {
  ixo.dataIXOGame ??= dataIXOGame
}
