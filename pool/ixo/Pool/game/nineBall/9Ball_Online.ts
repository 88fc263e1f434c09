import { ai, base, mode, ONLINE } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '9Ball_Online': StartVO
  }
}

/** An online match of 9-ball: live, turn by turn, or watched again. Its record tells whether a bot plays. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_9ball',
  screen: 'uiPoolGame',
  parts: [...base(), ...ONLINE, ...ai()],
})
