/*
 * Runs the rules and screen of the plain tap stage on the `game_env_ar` table, with `stTapGameAR`
 * as its stage.
 */
import { mode, VCR } from '../modes.ts'
import type { MiniGameStage } from '../story/miniGameStage.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Tap_Story_AR: MiniGameStage
  }
}

/** A tap stage on a real surface. */
export const imports = mode({
  env: 'game_env_ar',
  logic: 'lgc_tap',
  screen: 'uiTapStory',
  parts: ['utBages', 'stTapGameAR', ...VCR],
  flags: { isOfflineGame: 1 },
})
