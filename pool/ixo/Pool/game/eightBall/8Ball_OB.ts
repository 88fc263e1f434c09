import { ai, base, mode, POCKET } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_OB': StartVO
  }
}

/** 8-ball on this device, on the older match screen. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_8ball',
  screen: 'uiPoolOB',
  parts: [...base(), ...POCKET, 'stOverOffline', ...ai()],
  flags: { isOfflineGame: 1, needChooseHole: 1 },
})
