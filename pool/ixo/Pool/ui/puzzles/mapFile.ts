import type { PuzMap } from '#host/scene/types.ts'
import { type BallMap, COLUMNS, Code, cellOf } from '../../game/puzzles/pieces.ts'

/** Far more rows than any stage has. */
const MAX_ROWS = 500

/** All lines of the field, the empty ones too. */
export const readField = (field: PuzMap): BallMap =>
  Array.from({ length: field.getLineNum() }, (_, line) =>
    Array.from({ length: COLUMNS }, (_, col) => {
      const ball = field.getBallAt(col, line)
      return ball && { color: ball.colorType }
    }),
  )

/** The map in a file's record, or null when there is none. What is not a cell counts as an empty place. */
export function asMap(record: unknown): BallMap | null {
  const rows = memberOf(record, 'map')
  if (!Array.isArray(rows) || rows.length > MAX_ROWS || !rows.every(Array.isArray)) return null
  return rows.map((row: unknown[]) =>
    row.slice(0, COLUMNS).map(cell => {
      const color = memberOf(cell, 'color')
      return typeof color === 'number' ? { color } : null
    }),
  )
}
const memberOf = (record: unknown, key: string): unknown =>
  typeof record === 'object' && record !== null ? Reflect.get(record, key) : undefined

/** Replaces as many lines as the map has. Bombs stay out; the result says how many. */
export function writeField(field: PuzMap, map: BallMap): number {
  map.forEach((row, line) => {
    for (let col = 0; col < COLUMNS; col++) {
      const cell = cellOf(row[col]?.color ?? 0)
      if (cell) field.initBallAt(col, line, cell)
      else field.removeBallAt(col, line)
    }
  })
  return map.flat().filter(cell => cell?.color === Code.bomb).length
}
