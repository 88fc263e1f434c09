import type { Flag } from '#host/hud/types.ts'
import type { CoinStage, SoloRules, StageScreen } from './stageRecord.ts'

/** Points for each event in games without shots. */
export const LIVE_POINTS = { pot: 10, coin: 10, push: -1, cueBall: -20, bomb: -20, laserWall: -5 }

/** What rules and stages may use of a mini-game's screen. */
export interface MiniGameUI extends StageScreen {
  /** Ends the stage; only the first call counts. `timeOut` loses it, `videoDone` skips the best-score film. */
  showOverState(rndVO?: object, timeOut?: Flag, videoDone?: Flag): void
  getBombWall(): void
  /** Lays out a new table instead of ending the stage: the same game goes on. */
  layAgain(): void
}

export interface MiniGameRules extends SoloRules {
  curBallDropped: number
  /** The result, where the rules decide it: 1 won, 2 lost. */
  gameEnd?: 0 | 1 | 2
}

/** A stage of a game without a cue, in which every contact scores at once. */
export interface MiniGameStage extends CoinStage {
  /** Opens the map editor instead of the game. */
  isEdit?: Flag
  /** The screen below the game, which is refreshed afterwards. */
  roomUI?: { loadInfo(): void }
  ui?: MiniGameUI
  logic?: MiniGameRules

  // Like `OnUserDrop` and `OnUserFoul`, these are called once the event's pop-up has been queued.
  OnUserCoin?(): void
  OnUserBomb?(): void
  OnUserBombWall?(): void
}
