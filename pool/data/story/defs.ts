import type { Page } from '#host/types.ts'
import type { ScriptName } from '../../scripts.ts'
import { languageOf } from '../language.ts'
import type { dataSubGame } from './dataSubGame.ts'
import { storyKey } from './place.ts'

/** Texts and clip of a famous match, in one language. */
interface MatchTexts {
  player1?: string
  player2?: string
  info?: string
  /** File of "video", without its ending. */
  miniVideo?: string
  /** Picture of "images/stages" for a match without a clip. */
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
  /** 0 for a stage that is open from the start. */
  locked?: 0 | 1
  /** 1 for a stage that is never locked. */
  unlock?: 0 | 1
  /** The stage that has to be won `lockWinNum` times to unlock this one; by default the one before it. */
  lockGame?: string
  lockWinNum?: number
  /** 1 for a stage whose stars do not count. */
  isBox?: 0 | 1
  /** 1 for a famous match. */
  isClassic?: 0 | 1
  /** 1 for a stage that ends only when the player leaves. It costs nothing, and has no stars. */
  isEndless?: 0 | 1
  /** Picture of "images/stages" on the stage's card. `portrait` is the picture id of a character in front of it. */
  picture?: string
  portrait?: string
  sound?: EndSounds
  /** Ids of buttons that a win would unlock. No screen has any. */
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
  /** The campaign's number in usage events. */
  groupId?: number
  /** The stage's layout. */
  rule?: object
  /** The position in which the player has left the stage. */
  saved?: unknown
  subGame?: dataSubGame
  isAR?: 0 | 1
  /** Called before each new attempt. */
  resetGame?(): void
  /** Whether the conditions for the second and the third star are met. */
  getWinStar?(): [0 | 1, 0 | 1]
}

/** Makes the start record of a stage that consists of a layout only. Throws for a layout that cannot be played. */
export type StageInfoClass = new (codeName: string, rule: object, page: Page) => StageInfo

/** The stages of a campaign. They are loaded with it, in one file. */
interface StageContent {
  /** Layouts by the codes of their stages. */
  layouts?: Readonly<Partial<Record<string, object>>>
  /** Stages that make their own start record, by code; a copy for one language has "_en" or "_tw" after it. */
  scripts?: Readonly<Partial<Record<string, (page: Page) => StageInfo>>>
}

/** The campaigns that have a script. */
export type CampaignCode = ScriptName<'data/dlc/', '_xs'>

/** A campaign. Its script installs one on a `StoryReceiver`. */
export interface StoryDef extends StageContent {
  codeName: string
  /** The campaign's name on the server. */
  uiName: string
  /** Price of a stage. */
  playCash: number
  games: readonly (string | StageDef)[]
  sound?: EndSounds
  /** Makes the start records of the stages in `layouts`, which need it. */
  subGameInfoClass?: StageInfoClass
}
export interface StoryReceiver {
  curStoryDef?: StoryDef
}

const LANGUAGE_SUFFIX = { CN: '', EN: '_en', TW: '_tw' }

/** Makes a start record from the stage's layout, or from its script in the player's language or the next best. */
export function createStageInfo(def: StoryDef, codeName: string, page: Page): StageInfo {
  const rule = def.layouts?.[codeName]
  if (rule && def.subGameInfoClass) {
    const info = new def.subGameInfoClass(codeName, rule, page)
    const saved = page.tqz.fromJSON(page.getCookie('QEVSaved', storyKey(page, codeName)))
    if (saved) info.saved = saved
    return info
  }
  for (const suffix of [LANGUAGE_SUFFIX[languageOf(page)], '', '_tw', '_en']) {
    const script = def.scripts?.[codeName + suffix]
    if (script) return script(page)
  }
  throw new Error(`the stage "${codeName}" has no content`)
}
