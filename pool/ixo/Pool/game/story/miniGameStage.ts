import type { Flag } from '#host/hud/types.ts'
import type { CoinStage, SoloRules, StageScreen } from './stageRecord.ts'

/** What an event scores in games without shots. */
export const LIVE_POINTS = { pot: 10, coin: 10, push: -1, cueBall: -20, bomb: -20, laserWall: -5 }

/** What rules and stages may use of a mini-game's screen. */
export interface MiniGameUI extends StageScreen {
  /** Ends the stage; only the first call counts. `timeOut` loses it, `videoDone` skips the best-score film. */
  showOverState(rndVO?: object, timeOut?: Flag, videoDone?: Flag): void
  getBombWall(): void
  /** In place of an end: the same game goes on with a new table. */
  layAgain(): void
}

export interface MiniGameRules extends SoloRules {
  curBallDropped: number
  /** 1 won, 2 lost, where the rules decide that. */
  gameEnd?: 0 | 1 | 2
}

/** A stage of a game without a cue, in which every contact scores at once. */
export interface MiniGameStage extends CoinStage {
  /** Opens the map editor instead of the game. */
  isEdit?: Flag
  /** The screen below, which is refreshed afterwards. */
  roomUI?: { loadInfo(): void }
  ui?: MiniGameUI
  logic?: MiniGameRules

  // Each runs after its pop-up has been queued, as `OnUserDrop` and `OnUserFoul` do.
  OnUserCoin?(): void
  OnUserBomb?(): void
  OnUserBombWall?(): void
}
