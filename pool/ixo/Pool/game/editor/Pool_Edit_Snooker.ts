/*
 * Pairs the screen of `Pool_Edit` with a different environment, logic and state, and hands `ai()`
 * a module path that `Pool_Edit` leaves out.
 */
import type { NoRecord } from '#pool/ui/app/screens.ts'
import { ai, mode } from '../modes.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Pool_Edit_Snooker: NoRecord
  }
}

/** The editor of snooker positions. */
export const imports = mode({
  env: 'game_envsnk',
  logic: 'lgc_edit_snooker',
  screen: 'uiPoolEdit',
  parts: ['stEditTabSnk', ...ai('game/ai/aiPlaceCueSnk')],
})
