import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'
import type { CupResult } from '../cupResult/cupResult.ts'

/** What the result of an online match is entered with. */
export interface MatchOverVO {
  winner: string | null
  /** The player's streak before this match; null when the match had ended before it was opened. */
  curWinCombo: number | null
}

declare module '../../game/ixo.ts' {
  /** Roles that only some modes fill. */
  interface Ixo {
    stAimVCR?: GameState<AimEnterVO>
    stWaitSync?: GameState<object>
    stOverXSPvP?: GameState<MatchOverVO>
    stOverOnline?: GameState<MatchOverVO>
    stOverOffline?: CupResult
  }
}

/** How the next turn begins. */
export const turnOf = ({ placeCue, pickUpCue: pickUp }: RndVO): AimEnterVO =>
  placeCue ? { placeCue: 1, pickUp } : {}
