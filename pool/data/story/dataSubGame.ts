import type { Callback } from '#host/types.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import { languageOf } from '../language.ts'
import type { dataGameStory } from './dataGameStory.ts'
import { createStageInfo, type StageDef, type StageInfo } from './defs.ts'
import type { StageVO } from './stars.ts'

type Flag = 0 | 1

interface StageTopics {
  StoryGame: {
    Unlock: dataSubGame
    UpdateAll: dataSubGame
    AddStar: 1 | 2 | 3
    WinGame: { game: dataSubGame; cash: number }
    /** A running game has gone on to this stage. */
    StartNext: dataSubGame | undefined
  }
}

/** One stage of a campaign. */
export class dataSubGame extends dataViewHub<StageTopics> {
  readonly def: StageDef
  readonly codeName: string
  /** The stage's index in its campaign. */
  readonly stageIdx: number
  winNum = 0
  winStar: [Flag, Flag, Flag] = [0, 0, 0]
  winAR: Flag = 0
  winPerfect: Flag = 0
  star3Unlock: Flag = 0
  locked: Flag
  /** The stage's start record; null until it has been loaded. */
  gameInfo: StageInfo | null = null

  constructor(
    readonly story: dataGameStory,
    entry: string | StageDef,
  ) {
    super(story.page)
    const def = typeof entry === 'string' ? { codeName: entry } : entry
    this.def = { ...def, ...def[languageOf(story.page)] }
    this.codeName = this.def.codeName
    this.locked = this.def.locked ?? 1
    this.stageIdx = story.subGames.length
  }

  get playCash() {
    return this.def.isEndless ? 0 : this.story.def.playCash
  }

  /** Unlocks the stage if the one before it, or the one that it names, has been won often enough. */
  checkUnlock() {
    const { def, story, stageIdx } = this
    if (stageIdx === 0 || def.unlock) this.locked = 0
    if (!this.locked) return
    const key = def.lockGame ? story.subHash.get(def.lockGame) : story.subGames[stageIdx - 1]
    if (!key || key.winNum < (def.lockWinNum ?? 1)) return
    this.locked = 0
    this.notifyHubedView('StoryGame', 'Unlock', this)
  }

  /** One star for the win, one for either condition, and one for both conditions in the same game. */
  winGame(s2: unknown, s3: unknown, isAR?: unknown, isPerfect?: unknown) {
    const { story } = this
    if (this.#addStar(1, true)) story.games.countWin()
    this.#addStar(2, s2 || s3)
    this.#addStar(3, s2 && s3)
    if (isAR) this.winAR = 1
    if (isPerfect) this.winPerfect = 1
    this.winNum++
    story.updateLock()
    story.saveStory()
    story.syncStars()
    this.notifyHubedView('StoryGame', 'WinGame', { game: this, cash: 0 })
    if (story.games.checkFinishStory(story)) story.games.finishStory(story.codeName, 1)
  }
  #addStar(star: 1 | 2 | 3, isWon: unknown) {
    if (!isWon || this.winStar[star - 1]) return false
    this.winStar[star - 1] = 1
    this.notifyHubedView('StoryGame', 'AddStar', star)
    return true
  }

  loadSaveVO(vo: StageVO) {
    const flag = (value: unknown): Flag => (value ? 1 : 0)
    const [one, two, three] = vo.winStar
    this.winNum = vo.winNum
    this.winStar = [flag(one), flag(two), flag(three)]
    this.winAR = flag(vo.winAR)
    this.winPerfect = flag(vo.winPerfect)
    this.star3Unlock = flag(vo.star3Unlock)
  }
  genSaveVO(): StageVO {
    const { winNum, winStar, star3Unlock, winAR, winPerfect } = this
    const [one, two, three] = winStar
    return { winNum, winStar: [one, two || three, two && three], star3Unlock, winAR, winPerfect }
  }

  /** Makes the start record, or resets it, and calls back in the next tick. After a failure `gameInfo` is null. */
  loadGameInfo<T extends object>(func: Callback<T, [stage: dataSubGame, error: string | null]>, funcObj: T) {
    const { page, appEnv, def } = this.story
    let error: string | null = null
    try {
      if (this.gameInfo) this.gameInfo.resetGame?.()
      else this.gameInfo = createStageInfo(def, this.codeName, page)
    } catch (cause) {
      error = cause instanceof Error ? cause.message : String(cause)
    }
    appEnv.form.setTimeout(0, () => func.call(funcObj, this, error), funcObj)
  }
}
