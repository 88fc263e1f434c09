import { ai, base, mode, ONLINE, POCKET } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_Online': StartVO
  }
}

/** An online match of 8-ball: live, turn by turn, or watched again. Its record tells whether a bot plays. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_8ball',
  screen: 'uiPoolGame',
  parts: [...base(), ...POCKET, ...ONLINE, ...ai()],
  flags: { needChooseHole: 1 },
})
