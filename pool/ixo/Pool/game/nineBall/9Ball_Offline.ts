import { ai, base, mode } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '9Ball_Offline': StartVO
  }
}

/** 9-ball on this device: against the computer, or two players taking turns. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_9ball',
  screen: 'uiPoolGame',
  parts: [...base(), 'stOverXS', ...ai()],
  flags: { isOfflineGame: 1 },
})
