import type { Move } from '#protocol/records.ts'
import { MAX_MOVES_SIZE } from '#protocol/room.ts'
import { limits } from '../limits.ts'

/** The moves of a live match's current round. After a restart of the server, the shooter's client sends them again. */
export interface OpenMoves {
  /** Moves by id, as JSON, which takes the least memory. */
  readonly moves: readonly (string | undefined)[]
  /** Length of all moves together, characters. */
  readonly movesSize: number
  /** Number of moves that have been passed on: all before the first missing one. */
  readonly relayed: number
  /** Uptime since when a move is missing; 0 if none is. */
  readonly gapSince: number
}

export const noMoves: OpenMoves = { moves: [], movesSize: 0, relayed: 0, gapSince: 0 }

/** Stands in for a move that was refused or has not come. */
export const noMove = (time: number): Move => ({ op: 'none', type: 'fx', time })

export const mostMoves = ({ relayed }: OpenMoves) => Math.min(limits.match.moves, relayed + limits.match.gap)

/** Adds a move. Returns undefined when there is no room for it. */
export function withMove(open: OpenMoves, id: number, move: Move) {
  const json = JSON.stringify(move)
  const movesSize = open.movesSize + json.length
  if (id >= mostMoves(open) || movesSize > MAX_MOVES_SIZE) return undefined
  const moves = open.moves.slice()
  moves[id] = json
  return { moves, movesSize }
}

/** All moves, at least `count`, with an empty one for each that is missing. `time`: for missing moves at the end. */
export function withGapsFilled({ moves }: OpenMoves, count: number, time: number): Move[] {
  const all: Move[] = []
  for (let id = Math.max(count, moves.length) - 1; id >= 0; id--) {
    const json = moves[id]
    all[id] = json ? JSON.parse(json) : noMove(all[id + 1]?.time ?? time)
  }
  return all
}
