import type { TextRun } from '#host/hud/types.ts'

/** The stage that was played, where the game belongs to a campaign. */
interface SubGame {
  stageIdx: number
  codeName: string
  story: { def: { playCash: number }; subGames: readonly object[] }
}

/** What the result reads of a stage's start record. */
export interface StageInfo {
  subGame?: SubGame | null
  groupId?: number
  starInfo?: readonly TextRun[]
  exStarInfo?: unknown
  getStarInfo?(stars?: readonly number[]): readonly TextRun[] | null
}
