/*
 * Describes a mode built from `stEditTab` and the `ai()` parts, without the `base()` set that the
 * contest modes spread in.
 */
import type { NoRecord } from '#pool/ui/app/screens.ts'
import { ai, mode } from '../modes.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Pool_Edit: NoRecord
  }
}

/** The editor of coin tables. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_edit',
  screen: 'uiPoolEdit',
  parts: ['stEditTab', ...ai()],
})
