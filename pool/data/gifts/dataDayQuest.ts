import type { Callback } from '#host/types.ts'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import type { QuestState } from '#protocol/gifts.ts'
import type { AppData } from '../../ui/app/data.ts'
import { type LogRecord, type QuestDef, questDefs } from './questDefs.ts'

type StageVO = Pick<QuestState, 'codeName' | 'curStage' | 'counter'>
interface QuestVO {
  startTime: number
  questIdx: number
  curQuest: StageVO | null
}
/** "Done" with the quests, "VOError" with the server's refusal, "NTError", "QuestError". */
type Answered = Callback<object, [result: 'Done' | 'NTError' | 'QuestError' | 'VOError', record?: object]>

/** The quest of a day: three stages, each with a goal and a reward. */
export class dataDayQuest {
  /** The present stage, from 0; 3 once all rewards have been claimed. */
  curStage = 0
  counter = 0

  constructor(
    readonly def: QuestDef,
    { curStage, counter }: StageVO,
  ) {
    this.curStage = curStage
    this.counter = counter
  }
  get #goal() {
    const { counterGoal } = this.def
    return counterGoal[this.curStage] ?? counterGoal[2]
  }
  /** 1 while the reward of the present stage can be claimed. */
  get canClaemRewards(): 0 | 1 {
    return this.counter >= this.#goal ? 1 : 0
  }
  /** Goes on to the next stage. Uncalled. */
  claimRewards() {
    this.curStage++
    this.counter = 0
  }
  genSaveVO(): StageVO {
    const { def, curStage, counter } = this
    return { codeName: def.codeName, curStage, counter }
  }
  /** Counts what the player has done. True when it has advanced the present stage. */
  checkLog(key: LogKey, log: LogRecord) {
    const count = this.def.stages[this.curStage]
    if (!count || !this.def.keys.includes(key)) return false
    const more = Number(count(log, key)) || 0
    this.counter += more
    return more > 0
  }
}

/** The player's daily quests. The server assigns them; what the player does is counted here and kept on the device. */
export class dataDayQuestSys {
  /** When the quest began, ms by the server's clock; 0 without a quest. */
  startTime = 0
  questIdx = 0
  curQuest: dataDayQuest | null = null
  /** The last claim, if it got no reply. */
  #unconfirmedClaim: { startTime: number; stage: number } | null = null

  constructor(readonly data: AppData) {
    const { page, main } = data
    main.addHubView('Log', this, this.OnLogNotify)
    const saved = page.tqz.fromJSON<Partial<QuestVO>>(page.getCookie('QEV', 'DailyQuest'))
    if (saved) this.loadFmVO({ startTime: 0, questIdx: 0, curQuest: null, ...saved })
  }
  genSaveVO(): QuestVO {
    const { startTime, questIdx, curQuest } = this
    return { startTime, questIdx, curQuest: curQuest?.genSaveVO() ?? null }
  }
  /** A quest that this version does not know does not replace the present one. */
  loadFmVO({ startTime, questIdx, curQuest }: QuestVO) {
    const def = curQuest && questDefs.get(curQuest.codeName)
    this.startTime = startTime
    this.questIdx = questIdx
    if (def) this.curQuest = new dataDayQuest(def, curQuest)
  }
  save() {
    const { page } = this.data
    page.setCookie('QEV', 'DailyQuest', page.tqz.toJSON(this.genSaveVO()), 0)
  }

  OnLogNotify(key: LogKey, log: LogRecord) {
    if (!this.curQuest?.checkLog(key, log)) return
    this.save()
    this.NT_GetQuest()
  }

  /** Sends the quest's progress, and takes the server's if that is further. */
  NT_GetQuest(func?: Answered, funcObj?: object) {
    const { startTime, questIdx, curQuest, data } = this
    const stage = curQuest?.genSaveVO() ?? { codeName: '', curStage: 0, counter: 0 }
    const quest = startTime > 0 ? { startTime, questIdx, ...stage } : undefined
    data.main.ask(
      'GetQuest',
      { quest },
      20,
      reply => {
        if (reply?.code === 0) this.#take(reply)
        const result = !reply ? 'NTError' : reply.code === 0 ? 'Done' : 'VOError'
        if (func && funcObj) func.call(funcObj, result, result === 'Done' ? this : (reply ?? undefined))
      },
      this,
    )
  }
  #take({
    newQuest,
    curQuest,
  }: {
    newQuest?: Omit<QuestState, 'curStage' | 'counter'>
    curQuest?: QuestState
  }) {
    if (curQuest && !this.#isBehind(curQuest)) {
      this.#payIfClaimed(curQuest)
      this.loadFmVO({ ...curQuest, curQuest })
    }
    // A new quest does not replace one with an unclaimed reward.
    if (newQuest && !this.curQuest?.canClaemRewards)
      this.loadFmVO({ ...newQuest, curQuest: { ...newQuest, curStage: 0, counter: 0 } })
    this.save()
  }
  /** True when the player has done more since the server's state was asked for. */
  #isBehind({ startTime, curStage, counter }: QuestState) {
    const mine = this.curQuest
    if (!mine || startTime !== this.startTime) return false
    return curStage < mine.curStage || (curStage === mine.curStage && counter < mine.counter)
  }
  /** Pays a claim that the server has accepted although its reply was lost. */
  #payIfClaimed({ startTime, curStage }: QuestState) {
    const claimed = this.#unconfirmedClaim
    this.#unconfirmedClaim = null
    if (claimed?.startTime === startTime && claimed.stage < curStage) this.#pay(claimed.stage)
  }
  /** Pays the cash of a reward. The server adds its chips and gems. */
  #pay(stage: number) {
    const cash = this.curQuest?.def.rewards[stage]?.cash
    if (cash) this.data.appEnv.addCash(cash)
  }

  /** Claims the reward of the present stage, which advances after `func` was called. */
  NT_ClaimRewards(func: Answered, funcObj: object) {
    const { startTime, questIdx, curQuest, data } = this
    if (!curQuest?.canClaemRewards || curQuest.curStage > 2 || startTime <= 0) {
      func.call(funcObj, 'QuestError')
      return
    }
    const { codeName, curStage: stage } = curQuest.genSaveVO()
    const claimed = { startTime, stage }
    data.main.ask(
      'GetQuestRewards',
      { questTime: startTime, questIdx, codeName, stage },
      20,
      reply => {
        if (reply?.code !== 0) {
          if (!reply) this.#unconfirmedClaim = claimed
          func.call(funcObj, reply ? 'VOError' : 'NTError', reply ?? undefined)
          // The reward may have been claimed before.
          if (reply) this.NT_GetQuest()
          return
        }
        func.call(funcObj, 'Done', this)
        this.#pay(stage)
        this.loadFmVO({ startTime, questIdx, curQuest: { codeName, curStage: stage + 1, counter: 0 } })
        this.save()
      },
      this,
    )
  }
}
