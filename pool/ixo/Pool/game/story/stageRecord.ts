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
  /** The "C" forms are for a shot that has wasted coins. */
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

/** What they may use of the rules of a game for one. */
export interface SoloRules extends RuleLogic {
  curScore: number
  /** From 1. */
  curShot: number
  /** Coins that count, coins laid out, and coins touched in the last shot. */
  curCoin: number
  totalCoin: number
  shotCoin: number
  /** Shots that set a bomb off. */
  curBomb: number
  /** Shots left in which the pocket shields act. */
  shieldNum: number
}

/** What the character tells before the game. */
export interface RuleTexts {
  info?: string
  /** Stands above it, in place of the stars' conditions. */
  infoEx?: readonly TextRun[]
  /** He tells it by himself. */
  startShow?: Flag
}

/** The start record of any story screen: a stage's `gameInfo`, or a challenge that a menu makes up. */
export interface StageRecord<Rules extends RuleLogic = RuleLogic> extends StartVO {
  /** Key of its best score; the quick challenge has none. */
  codeName?: string
  /** Kind of game; with "_Story" the name of its mode. */
  mode?: string
  rule: AimRule & RuleTexts
  /** Replaces the rule's `info`. */
  ruleInfo?: string
  /** The character who comments, or plays. */
  aiUser?: UserVO & { photo?: string }
  infoUser?: string
  /** Keeps a best score. */
  hiScore?: Flag
  talks?: Partial<Record<TalkKey, readonly string[]>>
  /** Lists of the star conditions light all rows, whatever was achieved. */
  exStarInfo?: Flag

  // Set by whoever starts the stage, and by its screen.
  subGame?: dataSubGame
  ui?: StageScreen
  logic?: Rules

  /** The next attempt begins. */
  resetGame?(): void
  /** Asked when the stage has ended in time. */
  checkWin?(): Flag
  getWinStar?(): Stars
  /** The conditions as text; without `stars`, lit as far as they are met. */
  getStarInfo?(stars?: readonly number[]): readonly TextRun[] | null
  /** A line shown at each start. */
  getPlayTip?(ui: StageScreen): string
}

/** A stage for one player, with points and perhaps a clock. */
export interface CoinStage extends StageRecord<SoloRules> {
  rule: CoinLayout & RuleTexts
  /** Above 0 the clock counts down from it, ms. */
  timeLimit?: number
  /** Without a limit: the clock counts up. */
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
  /** Another room or table. */
  gameEnvInitVO?: Partial<MeshPaths>
  showTalk(key: TalkKey): void
  /** The balls lie ready, and the character has not spoken yet. */
  OnStartGame?(ui: StageScreen, logic: RuleLogic): void
}
