import type { GameState, Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'

/** States that only some modes load. */
interface SomeStates {
  stAimVCR?: GameState<AimEnterVO>
  stWaitSync?: GameState<object>
  stOverXSPvP?: GameState<object>
  stOverOffline?: GameState<object>
  /** Beside the running state, not in its place. */
  stVoice?: { enter(before: null, vo: object): void; leave(next: null): void }
}
export const someStates = (ixo: Ixo) => ixo as object as SomeStates

/** How the next turn begins. */
export const turnOf = ({ placeCue, pickUpCue: pickUp }: RndVO): AimEnterVO =>
  placeCue ? { placeCue: 1, pickUp } : {}
