import type { Page } from '#host/types.ts'
import type { ScriptName } from '../../scripts.ts'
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
export interface EndSounds {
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
  /** It ends only when the player leaves: it costs nothing, and has no stars. */
  isEndless?: 0 | 1
  /** On its card: a picture of "images/stages", and before it the character with this picture id. */
  picture?: string
  portrait?: string
  sound?: EndSounds
  /** Keys that a win would open; no screen has any. */
  unlockBtns?: readonly string[]
  CN?: MatchTexts
  EN?: MatchTexts
  TW?: MatchTexts
}

/** What a game screen starts a stage from. It also carries the loaded stage, and fields that only screens use. */
export interface StageInfo {
  codeName: string
  /** Kind of game; with "_Story" the name of the mode. */
  mode: string
  /** Number of its campaign in usage events. */
  groupId?: number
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

/** Makes the start record of a stage that is only a layout. Throws when the layout makes no sense. */
export type StageInfoClass = new (codeName: string, rule: object, page: Page) => StageInfo

/** What the stages of a campaign are made of. It is loaded with the campaign, in one file. */
interface StageContent {
  /** By stage code. */
  layouts?: Readonly<Partial<Record<string, object>>>
  /** Stages that make their own start record, by code; a copy for one language has "_en" or "_tw" after it. */
  scripts?: Readonly<Partial<Record<string, (page: Page) => StageInfo>>>
}

/** The campaigns that have a script. */
export type CampaignCode = ScriptName<'data/dlc/', '_xs'>

/** A campaign. Its script installs one on a `StoryReceiver`. */
export interface StoryDef extends StageContent {
  codeName: string
  /** Its name on the server. */
  uiName: string
  /** Price of a stage. */
  playCash: number
  games: readonly (string | StageDef)[]
  sound?: EndSounds
  /** Needed for `layouts`. */
  subGameInfoClass?: StageInfoClass
}
export interface StoryReceiver {
  curStoryDef?: StoryDef
}

const LANGUAGE_SUFFIX = { CN: '', EN: '_en', TW: '_tw' }

/** A new start record: from the stage's layout, or from its script in the player's language or the next best. */
export function createStageInfo(def: StoryDef, codeName: string, page: Page): StageInfo {
  const rule = def.layouts?.[codeName]
  if (rule && def.subGameInfoClass) {
    const info = new def.subGameInfoClass(codeName, rule, page)
    const saved = page.tqz.fromJSON(page.getCookie('QEVSaved', codeName))
    if (saved) info.saved = saved
    return info
  }
  for (const suffix of [LANGUAGE_SUFFIX[languageOf(page)], '', '_tw', '_en']) {
    const script = def.scripts?.[codeName + suffix]
    if (script) return script(page)
  }
  throw new Error(`the stage "${codeName}" has no content`)
}
