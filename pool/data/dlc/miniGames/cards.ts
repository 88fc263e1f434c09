import type { StageDef } from '../../story/defs.ts'
import { puzzleStages } from '../puzzles/stages.ts'
import { shotLimitStages } from './shotLimitStages.ts'
import { tapStages } from './tapStages.ts'

/** Pictures of the games without an end. */
const ENDLESS: Readonly<Partial<Record<string, string>>> = {
  CTPux_1: 'icon_stage20',
  CTDif_1: 'icon_stage21',
  CTTest_1: 'icon_stage23',
}

/** A stage whose card shows the mini-game; null for other codes. */
export function miniGameCard(codeName: string): StageDef | null {
  const endless = ENDLESS[codeName]
  if (endless) return { codeName, picture: endless, isEndless: 1 }
  if (codeName in puzzleStages) return { codeName, picture: 'icon_stage19' }
  if (codeName in tapStages) return { codeName, picture: 'icon_stage22' }
  return codeName in shotLimitStages ? { codeName, picture: 'icon_stage03' } : null
}
