/*
 * Names the environment, rules, screen and parts of this offline mode, and types its stage as a
 * `PuzzleStage`.
 */
import { mode } from '../../modes.ts'
import type { PuzzleStage } from '../puzzleStage.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Dif_Story: PuzzleStage
  }
}

/** The odd ball, on a real surface. */
export const imports = mode({
  env: 'game_env_dif',
  logic: 'lgc_dif',
  screen: 'uiDifStory',
  parts: ['utBages', 'stDifGame'],
  flags: { isOfflineGame: 1 },
})
