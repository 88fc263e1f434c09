import type { PuzMap } from '#host/scene/types.ts'
import { type BallMap, COLUMNS, Code, cellOf } from '../../game/puzzles/pieces.ts'

/** Largest number of rows that is accepted, far more than any stage has. */
const MAX_ROWS = 500

/** The map of a field, including empty lines. */
export const readField = (field: PuzMap): BallMap =>
  Array.from({ length: field.getLineNum() }, (_, line) =>
    Array.from({ length: COLUMNS }, (_, col) => {
      const ball = field.getBallAt(col, line)
      return ball && { color: ball.colorType }
    }),
  )

/** Reads the map from a file's record; null if there is none. Invalid cells count as empty. */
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

/** Writes a map to the field, from the first line on. Bombs are left out, and their number is returned. */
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
