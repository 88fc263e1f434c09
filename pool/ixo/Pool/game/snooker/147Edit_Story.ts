/*
 * Combines the snooker table with rules that keep undo positions in memory only, and requires the
 * stage record to carry a layout in `rule`.
 */
import { ai, base, mode } from '../modes.ts'
import type { StageRecord } from '../story/stageRecord.ts'
import type { SnookerLayout } from './position.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '147Edit_Story': StageRecord & { rule: SnookerLayout }
  }
}

/** The snooker editor's test play. */
export const imports = mode({
  env: 'game_envsnk',
  logic: 'lgc_147Edit',
  screen: 'uiPool147Edit',
  parts: [...base(), 'dlgGuideCuePos', 'stOverXS', ...ai('game/ai/aiPlaceCueSnk')],
  flags: { isOfflineGame: 1 },
})
