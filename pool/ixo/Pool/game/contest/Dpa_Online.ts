import { base, mode } from '../modes.ts'
import type { ContestStart } from './start.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Dpa_Online: ContestStart
  }
}

/** A game of a prize contest, or the replay of one. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_dpa',
  screen: 'uiDpaGame',
  parts: [...base(), 'game/dataIXOGame', 'stWaitSync', 'stOverXSDPA'],
})
