import { ai, base, mode, POCKET } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_Offline': StartVO
  }
}

/** 8-ball on this device: against the computer, or two players taking turns. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_8ball',
  screen: 'uiPoolGame',
  parts: [...base(), ...POCKET, 'stOverXS', ...ai()],
  flags: { isOfflineGame: 1, needChooseHole: 1 },
})
