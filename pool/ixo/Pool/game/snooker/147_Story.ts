/*
 * Combines the snooker table with rules that store each turn for resuming and undo, and requires
 * the stage record to carry a `rule` layout.
 */
import { ai, base, mode } from '../modes.ts'
import type { StageRecord } from '../story/stageRecord.ts'
import type { SnookerLayout } from './position.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '147_Story': StageRecord & { rule: SnookerLayout }
  }
}

/** A stage of the 147 challenge. */
export const imports = mode({
  env: 'game_envsnk',
  logic: 'lgc_147',
  screen: 'uiPool147',
  parts: [...base(), 'dlgGuideCuePos', 'stOverXS', ...ai('game/ai/aiPlaceCueSnk')],
  flags: { isOfflineGame: 1 },
})
