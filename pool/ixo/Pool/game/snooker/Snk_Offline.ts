import { ai, base, mode } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Snk_Offline: StartVO
  }
}

/** Snooker on this device: against the computer, or two players taking turns. */
export const imports = mode({
  env: 'game_envsnk',
  logic: 'lgc_Snk',
  screen: 'uiPoolGame',
  parts: [...base(), 'snookerBars', 'stOverXS', ...ai('game/ai/aiPlaceCueSnk')],
  flags: { isOfflineGame: 1 },
})
