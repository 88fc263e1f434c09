import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'

declare module '../../game/ixo.ts' {
  /** Roles that only some modes fill. */
  interface Ixo {
    stAimVCR?: GameState<AimEnterVO>
    stWaitSync?: GameState<object>
    stOverXSPvP?: GameState<object>
    stOverOffline?: GameState<object>
    /** Runs beside the current state, not in its place. */
    stVoice?: GameState<object>
  }
}

/** How the next turn begins. */
export const turnOf = ({ placeCue, pickUpCue: pickUp }: RndVO): AimEnterVO =>
  placeCue ? { placeCue: 1, pickUp } : {}
