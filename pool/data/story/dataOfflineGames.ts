import type { Callback } from '#host/types.ts'
import type { AppTexts } from '../../txt/app.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'
import { dataGameStory } from './dataGameStory.ts'
import type { CampaignCode, StoryReceiver } from './defs.ts'
import { hasStory, openStory, renamePlayer, storyKey } from './place.ts'

/** A campaign as the player finds it in the list. */
export interface StoryGroup {
  name: string
  codeName: string
  /** Player level that unlocks the campaign. */
  unlock: number
  /** The player has opened the campaign. */
  touched: 0 | 1
}

/** The wallet gains 1 cash in this time, ms, until it holds `REFILL_LIMIT`. */
const REFILL_STEP = 2000
export const REFILL_LIMIT = 500

type Group = readonly [codeName: CampaignCode, text: keyof AppTexts['uiMu']]
const POOL: readonly Group[] = [
  ['ZellLife', '普通模式1'],
  ['ZellAdvance', '普通模式2'],
  ['ZellFancy', '普通模式3'],
]
const SNOOKER: readonly Group[] = [
  ['Zell147', '147大师模式'],
  ['Zell147King', '147经典模式'],
]
const CHARACTERS: readonly Group[] = [
  ['ZellGame', '挑战赛'],
  ['ZellXiaoLi', '小莉'],
  ['ZellXiaoYing', '小莹'],
  ['ZellAJian', '阿建'],
  ['ZellAiMa', '艾玛'],
  ['ZellMaLi', '玛丽'],
  ['ZellDaiJueYe', '戴爵爷'],
  ['ZellMatch', '群英会'],
  ['ZellMini', '小游戏'],
]

interface OfflineGamesTopics {
  OfflineStory: { Cash: dataOfflineGames }
}

/** The player's campaigns, and the cash that their stages cost. */
export class dataOfflineGames extends dataViewHub<OfflineGamesTopics> {
  readonly appEnv: AppEnv
  readonly db: dataStore
  cash: number
  /** When the wallet last gained cash, ms. */
  saveCashTime: number
  readonly storyDefs: readonly StoryGroup[]
  readonly storyHash: ReadonlyMap<string, StoryGroup>
  /** The campaign that was read last. */
  curStory: dataGameStory | null = null
  /** The device holds progress in an older form of the story. No version so far has had one. */
  hasOldGame: 0 | 1 = 0
  /** Finished campaigns, by code: 1 while the server does not know. */
  #finish: Record<string, 0 | 1>

  constructor(readonly data: AppData) {
    super(data.page)
    this.appEnv = data.appEnv
    this.db = new dataStore(this.page, 'QEV/StoryGame')
    openStory(this.page, data.main.userId, this.#formerOwner())
    this.storyDefs = this.#groups()
    this.storyHash = new Map(this.storyDefs.map(group => [group.codeName, group]))
    this.saveCashTime = this.#number('SaveCashTime') || this.page.tqz.now()
    this.cash = this.#savedCash()
    this.updateCashByTime()
    this.#finish = this.#json('QEV', 'FinishStory')
    data.main.addHubView('Login', this)
  }
  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event !== 'LoginDone') return
    const { userId } = this.data.main
    const mustWait = this.appEnv.stack.isPlaying && hasStory(this.page, userId)
    // The page has opened the story of somebody who was new here, but this player has one already.
    if (!mustWait && openStory(this.page, userId)) {
      this.appEnv.restart()
      return
    }
    this.syncFinishStory()
    this.curStory?.syncStars()
  }
  /** The player whose stars an earlier version has stored. Of several it is the present one. */
  #formerOwner() {
    const { userId } = this.data.main
    const owners = [...POOL, ...SNOOKER, ...CHARACTERS].flatMap(
      ([codeName]) => this.db.read<{ userId: string }>(`Story_${codeName}`)?.userId ?? [],
    )
    return owners.find(owner => owner === userId) ?? owners[0]
  }

  #number(name: string) {
    return Number.parseInt(this.page.getCookie('QEVStory', storyKey(this.page, name)), 10)
  }
  #json<T extends object>(group: string, name: string) {
    const saved = this.page.tqz.fromJSON<T | null>(this.page.getCookie(group, storyKey(this.page, name)))
    return saved && typeof saved === 'object' ? saved : ({} as T)
  }
  #save(group: string, name: string, value: string) {
    this.page.setCookie(group, storyKey(this.page, name), value, 0)
  }

  // ---------------------------------------------------------------------------------------------------- the groups

  #groups(): StoryGroup[] {
    const { isSnkMode, cssLib } = this.page
    const saved = this.#json<Partial<Record<string, { touched?: 0 | 1 }>>>('QEVStory', 'Groups')
    const groups = isSnkMode ? [...SNOOKER, ...POOL] : [...POOL, ...SNOOKER]
    return [...groups, ...CHARACTERS].map(([codeName, text], i) => ({
      name: cssLib.txt.uiMu[text],
      codeName,
      unlock: 0,
      touched: saved[codeName]?.touched ?? (i === 0 ? 1 : 0),
    }))
  }
  /** Called when the player has opened a campaign. */
  storyTouched(group: StoryGroup) {
    group.touched = 1
    this.saveGames()
  }

  // ------------------------------------------------------------------------------------------------------ the cash

  #savedCash() {
    const { page, appEnv, db } = this
    const cash = this.#number('Cash')
    if (cash >= 0) return cash
    // Earlier versions stored the cash with a campaign.
    const old = db.read<{ cash: number }>(storyKey(page, 'Story_ZellLife'))?.cash
    if (old !== undefined && old >= 0) {
      this.#save('QEVStory', 'Cash', String(old))
      return old
    }
    return page.isSnkMode ? 1000 : appEnv.RandomVersion === 1 ? 2000 : 10_000
  }
  /** Adds what the wallet has gained since the last call. A partial step is lost. */
  updateCashByTime() {
    const now = this.page.tqz.now()
    if (this.cash >= REFILL_LIMIT) return this.cash
    // A time in the future comes from a clock that was wrong.
    const steps = Math.max(0, Math.floor((now - this.saveCashTime) / REFILL_STEP))
    this.cash = Math.min(REFILL_LIMIT, this.cash + steps)
    if (this.cash < REFILL_LIMIT) this.saveCashTime = now
    return this.cash
  }
  /** Adds to the cash or, below 0, takes from it. The caller checks that there is enough. */
  updateCash(change = 0) {
    if (change) {
      const before = this.updateCashByTime()
      this.cash += change
      if (before >= REFILL_LIMIT && this.cash < REFILL_LIMIT)
        this.appEnv.addGrowthCashPush(REFILL_LIMIT - this.cash)
    }
    this.notifyHubedView('OfflineStory', 'Cash', this)
    this.saveGames()
  }
  saveGames() {
    const { page, cash, storyDefs } = this
    const groups = Object.fromEntries(storyDefs.map(({ codeName, touched }) => [codeName, { touched }]))
    this.saveCashTime = page.tqz.now()
    this.#save('QEVStory', 'Cash', String(cash))
    this.#save('QEVStory', 'SaveCashTime', String(this.saveCashTime))
    this.#save('QEVStory', 'Groups', page.tqz.toJSON(groups))
  }

  // ------------------------------------------------------------------------------------------------- the campaigns

  /** Reads a campaign anew. On failure `func` gets null and the error. */
  readDef<T extends object>(
    codeName: string,
    func: Callback<T, [story: dataGameStory | null, error: string | null]>,
    funcObj: T,
  ) {
    const receiver: StoryReceiver = {}
    this.page.execFileCode(
      `data/dlc/${codeName}_xs`,
      error => {
        const { curStoryDef } = receiver
        if (error || !curStoryDef) {
          func.call(funcObj, null, error ?? `the campaign "${codeName}" has no content`)
          return
        }
        this.curStory = new dataGameStory(this, curStoryDef)
        func.call(funcObj, this.curStory, null)
      },
      funcObj,
      receiver,
    )
  }
  /** Called when a player gets another id: his progress is kept. */
  changeOwner(oldId: string, newId: string) {
    renamePlayer(this.page, oldId, newId)
    for (const { codeName } of this.storyDefs) {
      const tag = storyKey(this.page, `Story_${codeName}`)
      const record = this.db.read<{ userId: string }>(tag)
      if (record?.userId === oldId) this.db.write(tag, { ...record, userId: newId })
    }
  }
  /** Called when a stage was won for the first time. */
  countWin() {
    this.#save('QEVStory', 'WinGameCount', String((this.#number('WinGameCount') || 0) + 1))
  }
  checkFinishStory({ subGames }: dataGameStory) {
    return subGames.every(({ winNum, def }) => winNum > 0 || def.isEndless)
  }
  /** Tells the server of a finished campaign; `mark` remembers it until that has worked. */
  finishStory(codeName: string, mark?: 0 | 1) {
    if (mark) this.#markFinish(codeName, 1)
    this.data.main.ask(
      'FinishStory',
      { story: codeName },
      15,
      reply => reply?.code === 0 && this.#markFinish(reply.story, 0),
      this,
    )
  }
  #markFinish(codeName: string, isDue: 0 | 1) {
    this.#finish[codeName] = isDue
    this.#save('QEV', 'FinishStory', this.page.tqz.toJSON(this.#finish))
  }
  syncFinishStory() {
    for (const [codeName, isDue] of Object.entries(this.#finish)) if (isDue) this.finishStory(codeName)
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    offlineGame: dataOfflineGames
  }
}
export const atStart = dataObject('offlineGame', {
  after: ['pushOpts'],
  create: data => new dataOfflineGames(data),
})
