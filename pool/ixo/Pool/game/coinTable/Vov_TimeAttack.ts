import { ai, base, mode } from '../modes.ts'
import type { CoinStage } from '../story/stageRecord.ts'

export interface TimeAttack extends CoinStage {
  /** `infoUser` tells the rules before the first shot: `ruleInfo`. */
  showRules?: 0 | 1
  ruleInfo?: string
  /** The screen below, which is refreshed afterwards. */
  roomUI?: { loadInfo?(): void }
}

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Vov_TimeAttack: TimeAttack
  }
}

/** The older time attack. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_vov',
  screen: 'uiZuvOziv',
  parts: [...base(), 'stOverVOV', ...ai()],
  flags: { isOfflineGame: 1 },
})
