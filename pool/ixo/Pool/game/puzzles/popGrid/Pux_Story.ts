/*
 * Binds the pop grid's environment and rules to a screen and parts, as an offline mode.
 */
import { mode } from '../../modes.ts'
import type { PuzzleStage } from '../puzzleStage.ts'

/**
 * Merged into `Modes` for type checking only; it emits no code.
 */
declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Pux_Story: PuzzleStage
  }
}

/** The pop grid, on a real surface. */
export const imports = mode({
  env: 'game_env_pux',
  logic: 'lgc_pux',
  screen: 'uiPuxStory',
  parts: ['utBages', 'stPuxGame'],
  flags: { isOfflineGame: 1 },
})
