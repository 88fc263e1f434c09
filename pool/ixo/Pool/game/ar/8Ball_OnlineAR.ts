import { ai, base, mode, ONLINE } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_OnlineAR': StartVO
  }
}

/** A live match of 8-ball on a real surface: the two stand at opposite ends of the table. No pocket is called. */
export const imports = mode({
  env: 'game_env_ar',
  logic: 'lgc_8ball',
  screen: 'uiPoolGame',
  parts: [...base('stAimAR', 'stAimRPAR'), ...ONLINE, ...ai()],
})
