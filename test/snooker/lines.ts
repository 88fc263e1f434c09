import { readFileSync } from 'node:fs'
import { FAMOUS } from '#pool/data/dlc/snooker/famous.ts'
import { TRAINING } from '#pool/data/dlc/snooker/training.ts'
import type { SnookerLayout } from '#pool/ixo/Pool/game/snooker/position.ts'
import { isAllowed } from '../table/locks.ts'
import type { CueStroke } from '../table/shotRun.ts'
import type { Table147 } from './fixture.ts'

export const LAYOUTS: Readonly<Record<string, SnookerLayout>> = { ...TRAINING, ...FAMOUS }
/** A maximum break for each stage, written by `solve.ts`: "angle,power,draw" for each stroke. */
export const LINES_FILE = 'test/snooker/lines.json'

export const readLines = (): Partial<Record<string, string>> => JSON.parse(readFileSync(LINES_FILE, 'utf8'))
export const lineText = (line: readonly CueStroke[]) =>
  line.map(({ angle, power, spin }) => [angle, power, spin?.[1] ?? 0].join()).join(' ')

export function lineOf(code: string): CueStroke[] {
  const strokes = readLines()[code]?.split(' ') ?? []
  return strokes.map(stroke => {
    const [angle, power, draw] = stroke.split(',').map(Number)
    return { angle, power, spin: [0, draw] }
  })
}

/** The score with which a stage's line wins it; null when it does not, or when a player may not play it so. */
export function playLine({ logic, lay, strike }: Table147, code: string) {
  const layout = LAYOUTS[code]
  lay(layout)
  for (const [n, stroke] of lineOf(code).entries()) {
    if (!isAllowed(logic, layout, stroke, n > 0)) return null
    logic.getRoundSnap()
    if (strike(stroke).gameEnd) break
  }
  return logic.newRndVO.gameWin ? logic.playerScores[0] : null
}
