import { ai, base, mode } from '../modes.ts'
import type { CoinStage } from '../story/stageRecord.ts'

export interface TimeAttack extends CoinStage {
  /** The character `infoUser` tells the rules before the first shot. */
  showRules?: 0 | 1
  /** The screen below the game, which is refreshed afterwards. */
  roomUI?: { loadInfo?(): void }
}

/** Without a rule, the game has two random tables. */
export type TimeAttackStart = Omit<TimeAttack, 'rule'> & Partial<Pick<TimeAttack, 'rule'>>

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Vov_TimeAttack: TimeAttackStart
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
