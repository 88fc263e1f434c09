import type { Move } from '#protocol/records.ts'
import type { PlayedMove } from '../moves.ts'
import type { RoomLink } from './roomLink.ts'

/** A display move is dropped when the last one of its kind is younger than this, ms. */
const FX_GAP = 300
/** A list of moves that is longer than this loses its display moves. */
const LONG_LIST = 100
/** The server takes 1,000 live moves a round; the rest is kept for those that count. */
const FX_LIMIT = 900

/** The moves that this device makes in the open round, the player's own or the bot's, and their way to the server. */
export class Outbox {
  /** The moves of a live round, by their ids. They are never thinned out, so any of them can be sent again. */
  readonly #sent: PlayedMove[]
  #lastFx: PlayedMove | null = null
  /** Number of moves in this round, which is also the id of the next one. */
  count: number

  /** `known`: the moves that the server has, after the page was reloaded. */
  constructor(
    readonly link: RoomLink,
    readonly round: number,
    readonly msg: 'IXOGameMove' | 'IXOGameMoveBOT',
    known: readonly PlayedMove[],
  ) {
    this.#sent = [...known]
    this.count = known.length
  }

  /** Adds one of the player's moves to the round's list. False when it is dropped. */
  record(list: PlayedMove[], move: PlayedMove & { time: number }, noMerge?: 0 | 1): boolean {
    if (move.type === 'fx') {
      const last = this.#lastFx
      const isRepeat = last?.op === move.op && move.time - (last.time ?? 0) < FX_GAP
      if ((isRepeat && !noMerge) || this.#sent.length >= FX_LIMIT) return false
      this.#lastFx = move
    }
    list.push(move)
    if (list.length > LONG_LIST) list.splice(0, list.length, ...list.filter(({ type }) => type !== 'fx'))
    return true
  }

  sendLive(move: PlayedMove) {
    this.#sent.push(move)
    this.resend(this.count++)
  }
  /**
   * For turn-based matches: sends a move only if it is to be shown at once. The whole list goes with the round's end.
   */
  sendIfShown(move: PlayedMove & { showFX?: 1 }) {
    this.count++
    if (move.showFX) this.link.send('IXOGameMove', { round: this.round, move: move as Move, fx: 1 })
  }
  /** Sends the live moves from this id on. */
  resend(from: number) {
    for (let moveId = from; moveId < this.#sent.length; moveId++) {
      const fields = { round: this.round, moveId, move: this.#sent[moveId] as Move, gem: 0 }
      this.link.send(this.msg, fields)
    }
  }
  /** All moves that were sent in a live round. */
  get moves(): readonly PlayedMove[] {
    return this.#sent
  }
}
