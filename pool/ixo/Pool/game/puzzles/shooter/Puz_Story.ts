/*
 * Lists by name what the shooter's offline mode is built from, and adds its stage type to `Modes`.
 */
import { mode } from '../../modes.ts'
import type { PuzzleStage } from '../puzzleStage.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Puz_Story: PuzzleStage
  }
}

/** The ball shooter. */
export const imports = mode({
  env: 'game_env_puz',
  logic: 'lgc_puz',
  screen: 'uiPuzStory',
  parts: ['utBages', 'stPuzGame'],
  flags: { isOfflineGame: 1 },
})
