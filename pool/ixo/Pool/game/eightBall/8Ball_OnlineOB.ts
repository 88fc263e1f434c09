/*
 * Declares the mode's start record and hands `mode` a part list that names its online parts singly
 * instead of spreading `ONLINE`.
 */
import { ai, base, mode, POCKET } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_OnlineOB': StartVO
  }
}

/** 8-ball online, on the older match screen. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_8ball',
  screen: 'uiPoolOB',
  parts: [...base(), ...POCKET, 'game/dataIXOGame', 'stWaitSync', 'stOverOnline', ...ai()],
  flags: { needChooseHole: 1 },
})
