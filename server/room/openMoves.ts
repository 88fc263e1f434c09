import type { Move } from '#protocol/records.ts'
import { MAX_MOVES_SIZE } from '#protocol/room.ts'
import { limits } from '../limits.ts'

/** The moves of a live match's open round. They end with the server: the shooter's client sends them again. */
export interface OpenMoves {
  /** As JSON, which takes least memory, by their ids. */
  readonly moves: readonly (string | undefined)[]
  /** Characters of them all. */
  readonly movesSize: number
  /** How many have been passed on: those before the first one that is missing. */
  readonly relayed: number
  /** Since when one has been missing, or 0. */
  readonly gapSince: number
}

export const noMoves: OpenMoves = { moves: [], movesSize: 0, relayed: 0, gapSince: 0 }

/** In the place of a move that was refused or is missing. */
export const noMove = (time: number): Move => ({ op: 'none', type: 'fx', time })

export const mostMoves = ({ relayed }: OpenMoves) => Math.min(limits.match.moves, relayed + limits.match.gap)

/** With one more move, or nothing when there is no room for it. */
export function withMove(open: OpenMoves, id: number, move: Move) {
  const json = JSON.stringify(move)
  const movesSize = open.movesSize + json.length
  if (id >= mostMoves(open) || movesSize > MAX_MOVES_SIZE) return undefined
  const moves = open.moves.slice()
  moves[id] = json
  return { moves, movesSize }
}

/** All moves, `count` at least, with an empty one in the place of each that is missing; the last ones at `time`. */
export function withGapsFilled({ moves }: OpenMoves, count: number, time: number): Move[] {
  const all: Move[] = []
  for (let id = Math.max(count, moves.length) - 1; id >= 0; id--) {
    const json = moves[id]
    all[id] = json ? JSON.parse(json) : noMove(all[id + 1]?.time ?? time)
  }
  return all
}
