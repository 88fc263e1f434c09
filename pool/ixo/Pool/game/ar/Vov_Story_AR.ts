import { ai, base, mode, VCR } from '../modes.ts'
import type { CoinStage } from '../story/stageRecord.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Vov_Story_AR: CoinStage
  }
}

/** A coin table of a campaign, on a real surface. It ends in the talk dialog. */
export const imports = mode({
  env: 'game_env_ar',
  logic: 'lgc_vov',
  screen: 'uiVovStory',
  parts: [...base('stAimAR', 'stAimRPAR'), ...ai(), ...VCR],
  flags: { isOfflineGame: 1 },
})
