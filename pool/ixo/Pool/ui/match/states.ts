import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'
import type { CupResult } from '../cupResult/cupResult.ts'

/** The record with which the result of an online match is entered. */
export interface MatchOverVO {
  winner: string | null
  /** Wins in a row before this match. Null if the match was over before it was opened. */
  curWinCombo: number | null
}

declare module '../../game/ixo.ts' {
  /** States that only exist in some modes. */
  interface Ixo {
    stAimVCR?: GameState<AimEnterVO>
    stWaitSync?: GameState<object>
    stOverXSPvP?: GameState<MatchOverVO>
    stOverOnline?: GameState<MatchOverVO>
    stOverOffline?: CupResult
  }
}

/** How the next turn begins after a shot. */
export const turnOf = ({ placeCue, pickUpCue: pickUp }: RndVO): AimEnterVO =>
  placeCue ? { placeCue: 1, pickUp } : {}
