import { base, mode, VCR } from '../modes.ts'
import type { CoinStage } from '../story/stageRecord.ts'
import type { ShotLimit } from './lgc_shk.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Shk_Story: CoinStage & ShotLimit
  }
}

/** A shot-limit stage. It ends in the talk dialog. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_shk',
  screen: 'uiVovStory',
  parts: [...base('stAimShk'), ...VCR],
  flags: { isOfflineGame: 1 },
})
