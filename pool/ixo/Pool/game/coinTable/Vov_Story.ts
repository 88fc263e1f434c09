/*
 * Assembles one mode description that `Vov_Offline.ts` re-exports unchanged, which is why the type
 * declaration here has to cover both mode names.
 */
import { ai, base, mode, VCR } from '../modes.ts'
import type { CoinStage } from '../story/stageRecord.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Vov_Story: CoinStage
    Vov_Offline: CoinStage
  }
}

/** A coin table of a campaign. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_vov',
  screen: 'uiVovStory',
  parts: [...base(), 'dlgGuideCuePos', 'stOverXS', ...ai(), ...VCR],
  flags: { isOfflineGame: 1 },
})
