/*
 * Describes the story 9-ball mode as an offline game, naming its rules, screen and parts, and
 * types its start record.
 */
import { ai, base, mode } from '../modes.ts'
import type { MatchStage } from '../story/stageRecord.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '9Ball_Story': MatchStage
  }
}

/** 9-ball against a character of a campaign. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_9ballstory',
  screen: 'uiStoryGame',
  parts: [...base(), ...ai()],
  flags: { isOfflineGame: 1 },
})
