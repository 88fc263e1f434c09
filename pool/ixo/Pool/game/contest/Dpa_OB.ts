/*
 * Describes a contest mode that differs from `Dpa_Offline` only in its last part, `stOverDPA`
 * instead of `stOverXSDPA`.
 */
import { base, mode } from '../modes.ts'
import type { ContestStart } from './start.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Dpa_OB: ContestStart
  }
}

/** Contest practice with the older result. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_dpa',
  screen: 'uiDpaGame',
  parts: [...base(), 'stOverDPA'],
})
