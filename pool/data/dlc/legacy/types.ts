/** The older form of a campaign: a ladder of matches with prices, bonuses and advisers. No menu offers one. */
import type { Color, TextRun } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { EndSounds, StageDef } from '../../story/defs.ts'

type Flag = 0 | 1

/** What cards need of the app. */
export interface CardContext {
  scrSize: readonly number[]
  page: Pick<Page, 'getCookie'>
}
export interface StageProgress {
  def: LegacyStage
  winNum: number
}
export type ChallengeCard = (appEnv: CardContext, game: StageProgress, userCash: number) => TextRun[]

type Line = string | readonly [string]
interface StageLines {
  /** What the character says once he was beaten. */
  A: Line
  /** What the character says until he is beaten. */
  B: Line
  /** What the character says while the stage is locked, with the condition that unlocks it. */
  C: Line
  /** On the stage's card: describes the character, or the rules. */
  D: Line
  /** The beaten character asks for one more game. */
  E?: Line
}

export interface Prices {
  /** Price of the stage; from `passWinNum` wins on it is `cash2`. */
  cash: number
  cash2: number
  /** Bonus for each of the first five wins; `bonus2` for the next five, `bonus3` from then on. */
  bonus1: number
  bonus2: number
  bonus3: number
}

export interface LegacyStage extends Omit<StageDef, 'info'> {
  name: string
  /** Portrait; by default that of the stage's code. */
  pic?: string
  /** Column of the map, 0 to 2. */
  pos: number
  /** 1 for the last stage in a row of the map. */
  lineEnd: Flag
  /** Line on the map from the stage `lockGame`: "v" from a row above or "h" within the row, then both columns. */
  mark?: string
  /** Game mode; by default the one that the stage's record names. */
  mode?: string
  passWinNum: number
  botCodeName?: string
  getCost(game: StageProgress): number
  winBonus(winNum: number, info: Prices): number
  info: Prices & StageLines & { infoEx: ChallengeCard; showHighScore?: Flag }
}

/** One value for all levels, or one for each. */
export type Power = number | readonly number[]

export interface AdviserDef {
  name: string
  codeName: string
  pic: string
  /** Colour of the name, 0 to 2. */
  quality: number
  unlockWinNum: number
  unlockCost: number
  /** Number of levels. */
  fullStar: number
  powerInfo: {
    /** Number of suggestions in a match. */
    aimNum: Power
    /** Accuracy, from 0 (best) to 3. */
    dizzy: Power
    /** Suggests combination pots, and contacts off a cushion. */
    idrt: Power
    rct: Power
    /** ms */
    workTime: number
    restTime: number
    workTimeTxt: string
    restTimeTxt: string
  }
}

/** An adviser with the player's progress, as its cards read it. */
export interface Adviser {
  def: AdviserDef
  locked: Flag
  winNum: number
  /** The adviser's level. */
  winStar: number
  isHired: Flag
  isUnlockable(): boolean
  checkState(): void
  isResting(): boolean
  getHireTimeLeft(): string
  getRestTimeLeft(): string
}
export type AdviserView<T> = (
  appEnv: CardContext,
  bot: Adviser,
  story: { cash: number; hiredBot?: Adviser | null },
) => T

export interface LegacyCampaign {
  codeName: string
  uiName?: string
  name: string
  /** The campaign's word for an adviser. */
  botCallName?: string
  locked: Flag
  spl?: string
  cashColor: Color
  /** The character who offers free cash. */
  freeCashGuide: string
  winBonusFunc: LegacyStage['winBonus']
  music: string
  sound: EndSounds
  hideFreeCashMenu?: Flag
  botInfoFunc?: AdviserView<TextRun[]>
  curBotFunc?: AdviserView<TextRun[]>
  botTalkFunc?: AdviserView<string>
  noAibotTalk?: string
  /** Offers cash for watching a video; `adCashTalkNoAd` says that there is none. */
  adCashTalk?: string
  adCashTalkNoAd?: string
  games: readonly LegacyStage[]
  bots: readonly AdviserDef[]
  /** What the adviser says to a shot that he suggests, by the phase of the search that found it. */
  botTalk: Record<'AimHole' | 'AimIdrt' | 'AimTouch' | 'AimReflect' | 'AimRnd', string>
  txt: Readonly<Record<string, string | ((name: string) => string)>>
}
