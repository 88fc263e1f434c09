import type { Page } from '#host/types.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { dataOfflineGames } from './dataOfflineGames.ts'
import { dataSubGame } from './dataSubGame.ts'
import type { StoryDef } from './defs.ts'
import { storyKey } from './place.ts'
import { stageScore } from './scores.ts'
import { isStageVO, mergeStage, packStars, type StageVO, unpackStars } from './stars.ts'

/** The progress in each stage, by its code. Earlier versions kept only the number of wins. */
type SavedStory = { userId?: string | null; [codeName: string]: StageVO | number | string | null | undefined }

/** Stages whose stars do not count. */
const LESSONS = ['Demo1', 'Demo2']
/** Most round trips for syncing stars. */
const ROUNDS = 3

/** One campaign with its stages and the player's progress. */
export class dataGameStory {
  readonly page: Page
  readonly appEnv: AppEnv
  readonly codeName: string
  readonly subGames: dataSubGame[] = []
  readonly subHash = new Map<string, dataSubGame>()
  totalStars = 0

  constructor(
    readonly games: dataOfflineGames,
    readonly def: StoryDef,
  ) {
    this.page = games.page
    this.appEnv = games.appEnv
    this.codeName = def.codeName
    for (const entry of def.games) {
      const stage = new dataSubGame(this, entry)
      this.subGames.push(stage)
      this.subHash.set(stage.codeName, stage)
    }
    this.#take(this.#saved())
    // Stages may have changed places since the player won them.
    const last = this.subGames.findLastIndex(({ locked }) => !locked)
    for (const stage of this.subGames.slice(0, last)) stage.locked = 0
    this.#uploadScores()
    this.syncStars()
  }

  /** Opens what can be opened, and counts the stars. */
  updateLock() {
    for (const stage of this.subGames) stage.checkUnlock()
    const counted = this.subGames.filter(
      ({ def, codeName }) => !def.isBox && !def.isEndless && !LESSONS.includes(codeName),
    )
    this.totalStars = counted.flatMap(({ winStar }) => winStar).filter(star => star).length
  }

  // ------------------------------------------------------------------------------------------------ on the device

  get #tag() {
    return storyKey(this.page, `Story_${this.codeName}`)
  }
  get #record() {
    return this.games.db.read<SavedStory>(this.#tag)
  }
  /** The stored progress is another player's. Earlier versions kept only one story on a device. */
  get #isForeign() {
    const own = this.games.data.main.userId
    const { userId } = this.#record ?? {}
    return !!own && !!userId && userId !== own
  }
  /** A stage whose record is damaged counts as never won. */
  #saved(): Partial<Record<string, StageVO>> {
    const record = (!this.#isForeign && this.#record) || {}
    return Object.fromEntries(
      this.subGames.flatMap(({ codeName }) => {
        const stage = record[codeName]
        if (typeof stage === 'number' && stage > 0) return [[codeName, { winNum: stage, winStar: [] }]]
        return isStageVO(stage) ? [[codeName, stage]] : []
      }),
    )
  }
  #take(stages: Partial<Record<string, StageVO>>) {
    for (const stage of this.subGames) {
      const vo = stages[stage.codeName]
      if (vo) stage.loadSaveVO(vo)
    }
    this.updateLock()
  }
  saveStory() {
    const { userId } = this.games.data.main
    const stages = this.subGames.map(stage => [stage.codeName, stage.genSaveVO()])
    this.games.db.write(this.#tag, { ...Object.fromEntries(stages), userId })
  }

  // ---------------------------------------------------------------------------------------------------- the server

  /** Uploads best scores from the time before the server kept them, once. */
  #uploadScores() {
    const { page, codeName, games } = this
    const mark = storyKey(page, `SyncScore_${codeName}`)
    if (page.getCookie('ZUVOziv', mark)) return
    const scores = Object.fromEntries(
      this.subGames
        .map(({ codeName }) => [codeName, stageScore(page, codeName)] as const)
        .filter(([, score]) => score > 0),
    )
    if (!Object.keys(scores).length) return
    games.data.main.ask(
      'SetOfflineScore',
      { scores },
      10,
      reply => reply?.code === 0 && page.setCookie('ZUVOziv', mark, '1', 0),
      this,
    )
  }

  /** Clears another player's progress, which must not be sent as the present one's. */
  #empty() {
    for (const stage of this.subGames) {
      stage.loadSaveVO({ winNum: 0, winStar: [] })
      stage.locked = stage.def.locked ?? 1
    }
    this.saveStory()
    this.#tellAll()
  }
  #tellAll() {
    this.updateLock()
    for (const stage of this.subGames) stage.notifyHubedView('StoryGame', 'UpdateAll', stage)
  }

  /** Merges the stars of this and other devices, until the server has no more. */
  syncStars(rounds = ROUNDS) {
    const { main } = this.games.data
    if (!rounds || !main.loginOK) return
    if (this.#isForeign) this.#empty()
    const { subGames, totalStars } = this
    main.ask(
      'UpdateOfflineStars',
      { story: this.def.uiName, ...packStars(subGames.map(stage => stage.genSaveVO())), totalStars },
      10,
      reply => {
        // Ignored when the campaign was reloaded meanwhile.
        if (reply?.code !== 0 || this.games.curStory !== this) return
        if (!reply.stars) return this.syncStars(rounds - 1)
        const theirs = unpackStars(subGames.length, reply.stars, reply.exInfos ?? [])
        for (const [i, stage] of subGames.entries())
          stage.loadSaveVO(mergeStage(stage.genSaveVO(), theirs[i]!))
        this.saveStory()
        this.#tellAll()
        this.syncStars(rounds - 1)
      },
      this,
    )
  }
}
