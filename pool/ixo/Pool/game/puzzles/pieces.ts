import type { FieldBall, PuzMap } from '#host/scene/types.ts'

/** Codes of a map's cells; 1 to 7 are the colours. The laser is never part of a map. */
export const Code = {
  stone: -1,
  bubble: 11,
  star: 12,
  up: 13,
  down: 14,
  coin: 15,
  bomb: 16,
  laser: 17,
} as const
export const COLUMNS = 10
/** Distance from one row to the next, in table units. */
export const ROW_GAP = 1.2

type MapCell = { readonly color: number } | null
/** The rows of a map, from the ceiling on. */
export type BallMap = readonly (readonly MapCell[])[]

type Target = 'Star' | 'Coin' | 'Up' | 'Down'

/** A ball of a puzzle, with the marks of its definition. */
export interface Piece extends FieldBall {
  /** 1 for a target: balls pass through it, and it counts once. */
  trigger?: 1
  subType?: Target
  triggered?: 1
  laser?: 1
  bomb?: 1
}

/** Scene object, mesh and marks of each piece, by its code. */
export const PIECES = new Map<number, { def: number; mesh: string; marks?: Partial<Piece> }>([
  ...['blue', 'red', 'green', 'yellow', 'pink', 'orange', 'sky'].map(
    (mesh, i) => [i + 1, { def: 28 + i, mesh }] as const,
  ),
  [Code.laser, { def: 27, mesh: 'power', marks: { laser: 1 } }],
  [Code.stone, { def: 35, mesh: 'stone' }],
  [Code.up, { def: 36, mesh: 'up', marks: { trigger: 1, subType: 'Up' } }],
  [Code.down, { def: 37, mesh: 'down', marks: { trigger: 1, subType: 'Down' } }],
  [Code.coin, { def: 40, mesh: 'coin', marks: { trigger: 1, subType: 'Coin' } }],
  [Code.star, { def: 41, mesh: 'star', marks: { trigger: 1, subType: 'Star' } }],
  [Code.bubble, { def: 42, mesh: 'empty' }],
  [Code.bomb, { def: 43, mesh: 'bomb', marks: { bomb: 1 } }],
])

/** What the field needs to make a piece; null for a code that a map may not hold. */
export function cellOf(code: number, allowsBombs = false): { def_id: number } | null {
  const piece = PIECES.get(code)
  if (!piece || code === Code.laser || (code === Code.bomb && !allowsBombs)) return null
  return { def_id: piece.def }
}

/** The balls that the field's last query has found. */
export const foundBalls = (field: PuzMap, count: number): Piece[] =>
  Array.from({ length: count }, (_, i) => field.getPopBallAt(i))
