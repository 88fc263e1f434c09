import type { Move } from '#protocol/records.ts'
import type { PlayedMove } from '../moves.ts'
import type { RoomLink } from './roomLink.ts'

/** A display move is dropped when one of its kind was made less long ago, ms. */
const FX_GAP = 300
/** Beyond so many moves a round's list loses its display moves. */
const LONG_LIST = 100
/** The server takes 1,000 live moves a round; the rest is kept for those that count. */
const FX_LIMIT = 900

/** The moves that this device makes in the open round, the player's own or the bot's, and their way to the server. */
export class Outbox {
  /** Of a live round, by their ids. Never thinned out, so any of them can be sent again. */
  readonly #sent: PlayedMove[]
  #lastFx: PlayedMove | null = null
  /** Moves made in this round, which is the id of the next one. */
  count: number

  /** `known`: what the server has of the round, after the page was loaded anew. */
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
  /** Turn-based match: the list goes with the round's end; only some moves are shown at once. */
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
  /** All that was sent in a live round. */
  get moves(): readonly PlayedMove[] {
    return this.#sent
  }
}
