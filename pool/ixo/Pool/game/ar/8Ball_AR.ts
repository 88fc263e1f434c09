import { ai, base, mode } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_AR': StartVO
  }
}

/** 8-ball against the computer, on a real surface. No pocket is called. */
export const imports = mode({
  env: 'game_env_ar',
  logic: 'lgc_8ball',
  screen: 'uiPoolGame',
  parts: [...base('stAimAR', 'stAimRPAR'), 'stOverXS', ...ai()],
  flags: { isOfflineGame: 1 },
})
