import type { Page } from '#host/types.ts'
import { languageOf } from '../language.ts'
import type { dataSubGame } from './dataSubGame.ts'

/** A famous match, in one language. */
interface MatchTexts {
  player1?: string
  player2?: string
  info?: string
  /** File of "video", without its ending. */
  miniVideo?: string
  /** Picture of "images/stages" where there is no film. */
  miniPic?: string
  videoUrl?: string
}
/** Names of the sounds with which a stage ends. */
interface EndSounds {
  win: string
  fail: string
}

/** A stage as its campaign lists it. */
export interface StageDef extends MatchTexts {
  codeName: string
  /** 0 is open from the start. */
  locked?: 0 | 1
  /** Never locked. */
  unlock?: 0 | 1
  /** The stage whose wins open this one, where it is not the one before, and how many it takes. */
  lockGame?: string
  lockWinNum?: number
  /** Its stars do not count. */
  isBox?: 0 | 1
  /** A famous match. */
  isClassic?: 0 | 1
  sound?: EndSounds
  CN?: MatchTexts
  EN?: MatchTexts
  TW?: MatchTexts
}

/** What a game screen starts a stage from. It also carries the loaded stage, and fields that only screens use. */
export interface StageInfo {
  codeName: string
  /** Kind of game; with "_Story" the name of the mode. */
  mode: string
  /** The layout. */
  rule?: object
  /** A position that the player has left. */
  saved?: unknown
  subGame?: dataSubGame
  isAR?: 0 | 1
  /** The next attempt begins. */
  resetGame?(): void
  /** The conditions for the second and third star. */
  getWinStar?(): [0 | 1, 0 | 1]
}

/** A campaign. Its script installs one on a `StoryReceiver`. */
export interface StoryDef {
  codeName: string
  /** Its name on the server. */
  uiName: string
  /** Price of a stage. */
  playCash: number
  games: readonly (string | StageDef)[]
  sound?: EndSounds
  /** Makes the start record of a stage that is only a layout. */
  subGameInfoClass: new (
    codeName: string,
    rule: object,
    page: Page,
  ) => StageInfo
}
export interface StoryReceiver {
  curStoryDef?: StoryDef
}
/** Takes what the script of a stage hands over: a layout, or a whole start record. */
export interface StageReceiver {
  rule?: object
  gameInfo?: StageInfo
}

const LANGUAGE_SUFFIX = { CN: '', EN: '_en', TW: '_tw' }

/** Path of the script of a stage: its layout, or its own script in the player's language or the next best. */
export function stagePath(page: Page, codeName: string) {
  const own = [LANGUAGE_SUFFIX[languageOf(page)], '', '_tw', '_en'].map(
    suffix => `data/dlc/game_${codeName}${suffix}`,
  )
  return [`data/dlc/${codeName}`, ...own].find(path => page.hasCode(path)) ?? `data/dlc/${codeName}`
}
