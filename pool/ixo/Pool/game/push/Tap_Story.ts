/*
 * Describes the offline tap stage to the mode loader: its table, rules, screen and parts, with
 * `MiniGameStage` as its type.
 */
import { mode, VCR } from '../modes.ts'
import type { MiniGameStage } from '../story/miniGameStage.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Tap_Story: MiniGameStage
  }
}

/** A tap stage. */
export const imports = mode({
  env: 'game_env_tap',
  logic: 'lgc_tap',
  screen: 'uiTapStory',
  parts: ['utBages', 'stTapGame', ...VCR],
  flags: { isOfflineGame: 1 },
})
