import { base, mode } from '../modes.ts'
import type { ContestStart } from './start.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Dpa_Offline: ContestStart
  }
}

/** Practice for the prize contests; it needs no server. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_dpa',
  screen: 'uiDpaGame',
  parts: [...base(), 'stOverXSDPA'],
})
