import { mode, VCR } from '../modes.ts'
import type { MiniGameStage } from '../story/miniGameStage.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Grv_Story: MiniGameStage
  }
}

/** A gravity stage: a tap stage on which the balls never come to rest. */
export const imports = mode({
  env: 'game_env_grv',
  logic: 'lgc_grv',
  screen: 'uiGrvStory',
  parts: ['utBages', 'stGrvGame', ...VCR],
  flags: { isOfflineGame: 1 },
})
