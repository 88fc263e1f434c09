import type { Flag, TextRun } from '#host/hud/types.ts'
import type { CoinLayout } from '#pool/data/dlc/coinLayout.ts'
import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import type { AimRule } from '../aimRule.ts'
import type { RuleLogic, UserVO } from '../rules/types.ts'
import type { MeshPaths } from '../scenes/parts.ts'
import type { GameUI, StartVO } from '../screen.ts'

/** Whether the conditions of the second and of the third star are met. */
export type Stars = [0 | 1, 0 | 1]

export type TalkKey =
  | 'start'
  | 'userTurn'
  /** The keys that end in "C" are for a shot that has wasted coins. */
  | 'userTurnC'
  | 'userDrop'
  | 'userFoul'
  | 'userFoulC'
  | 'userBomb'
  | 'aiTurn'
  | 'aiDrop'
  | 'aiFoul'
  | 'userWin'
  | 'aiWin'

/** What a stage's callbacks may use of the running screen. */
export interface StageScreen extends GameUI {
  showTalk(text: string): void
  /** The stage's clock, ms: time left, or time used. */
  getTime(): number
}

/** What a stage's callbacks may use of the rules of a game for one player. */
export interface SoloRules extends RuleLogic {
  curScore: number
  /** Number of the present shot, from 1. */
  curShot: number
  /** Number of coins that count. `totalCoin` were laid out, and `shotCoin` were touched in the last shot. */
  curCoin: number
  totalCoin: number
  shotCoin: number
  /** Number of shots that have set off a bomb. */
  curBomb: number
  /** Number of shots left in which shields protect the pockets. */
  shieldNum: number
}

/** The rules, as the character tells them before the game. */
export interface RuleTexts {
  info?: string
  /** Shown above `info`, instead of the conditions of the stars. */
  infoEx?: readonly TextRun[]
  /** The character tells the rules without being asked. */
  startShow?: Flag
}

/** The start record of any story screen: a stage's `gameInfo`, or a challenge that a menu makes up. */
export interface StageRecord<Rules extends RuleLogic = RuleLogic> extends StartVO {
  /** Key of the stage's best score. The quick challenge has none. */
  codeName?: string
  /** Kind of game. With "_Story" after it, this is the name of the mode. */
  mode?: string
  rule: AimRule & RuleTexts
  /** Replaces the rule's `info`. */
  ruleInfo?: string
  /** The character who comments, or plays. */
  aiUser?: UserVO & { photo?: string }
  infoUser?: string
  /** The stage keeps a best score. */
  hiScore?: Flag
  talks?: Partial<Record<TalkKey, readonly string[]>>
  /** Lists of the star conditions light all rows, whatever was achieved. */
  exStarInfo?: Flag

  // Set by whoever starts the stage, and by its screen.
  subGame?: dataSubGame
  ui?: StageScreen
  logic?: Rules

  /** Called before each new attempt. */
  resetGame?(): void
  /** Whether the player has won. Called when the stage has ended in time. */
  checkWin?(): Flag
  getWinStar?(): Stars
  /** The conditions of the stars as text. Without `stars`, those that are met are lit. */
  getStarInfo?(stars?: readonly number[]): readonly TextRun[] | null
  /** A line shown at each start. */
  getPlayTip?(ui: StageScreen): string
}

/** A stage for one player, with points and perhaps a clock. */
export interface CoinStage extends StageRecord<SoloRules> {
  rule: CoinLayout & RuleTexts
  /** Time limit, ms. Above 0 the clock counts down from it. */
  timeLimit?: number
  /** Shows a clock that counts up, in a stage without a time limit. */
  showTime?: Flag
  /** Runs of pots add seconds. */
  timeBonus?: Flag
  /** Exactly 0: no points for the time left. */
  timeBonusScore?: number
  /** 1 shows coins taken and laid out, and pays `coinClearScore` for all; 2 only those taken. */
  showCoin?: 0 | 1 | 2
  coinClearScore?: number
  /** From a run of this length on, each scoring shot adds a coin. */
  genCoinCombo?: number
  /** Above 0 the score line counts the shots. */
  maxShot?: number
}

/** A match against a character. */
export interface MatchStage extends StageRecord {
  aiUser: NonNullable<StageRecord['aiUser']>
  rule: StageRecord['rule'] & {
    /** The first shot has the cue ball in hand; `showLine` keeps it behind the head string. */
    placeCue?: 0 | 1
    showLine?: 0 | 1
  }
  /** Meshes of another room or table. */
  gameEnvInitVO?: Partial<MeshPaths>
  showTalk(key: TalkKey): void
  /** Called when the balls lie ready, before the character speaks. */
  OnStartGame?(ui: StageScreen, logic: RuleLogic): void
}
