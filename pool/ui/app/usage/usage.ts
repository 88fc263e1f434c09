import type { HttpRequest } from '#host/types.ts'
import type { AppEnv } from '../app_env.ts'
import type { LogKey } from './keys.ts'

export type EventFields = { [field: string]: unknown }

/** What the status server wants to be hidden or shown. */
interface HiddenConfig {
  logLevel?: number
  showAd?: boolean
}

/** Events of what the player does. They stay on the device: quests and results listen for them on the session's hub. */
export class UsageLog {
  /** Id that ties the events of one game together. */
  ixoId = ''
  /** Settings from the status server. Nothing depends on them so far. */
  hiddenConfig: HiddenConfig = {}
  showExAdStuff = false
  maxMsgPackageLevel = 0
  #firstAct: Record<string, string> = {}

  constructor(readonly appEnv: AppEnv) {}

  send(key: LogKey, fields: EventFields) {
    const { gameId } = this.appEnv.clientInfo
    this.sendPlain(key, { ...fields, gameId, ixoId: this.ixoId })
  }
  /** Reports an event that belongs to no game. */
  sendPlain(key: LogKey, fields: EventFields = {}) {
    const { data, page } = this.appEnv
    const { System, now } = page.tqz
    const { main } = data
    main.NTSendLog(key, {
      ...fields,
      userId: main.userId,
      deviceType: System.getProperty('DeviceType'),
      deviceId: System.getProperty('DeviceID'),
      udid: System.getProperty('AppUDID'),
      idfa: System.getProperty('IDFA'),
      chnId: System.getProperty('ChannelID'),
      logTime: now(),
    })
  }

  createIxoId(old?: string) {
    this.ixoId = old || `${this.appEnv.data.main.userId}${this.appEnv.page.tqz.now()}`
  }

  /** Logs the first act of a category, once for each installation. */
  logFirstAct(category: string, act: string, fields: EventFields = {}) {
    const { page } = this.appEnv
    const key = `FirstAct_${category}` as const
    this.#firstAct[category] ||= page.getCookie('QEV', key)
    if (this.#firstAct[category]) return
    this.#firstAct[category] = act
    page.setCookie('QEV', key, act, 0)
    this.send(key, { ...fields, act })
  }

  /** Reports the start of a game. `fields.oldIxoId` is the id of a saved game that goes on. */
  logGameStart(mode: string, game: string, fields: EventFields & { oldIxoId?: string } = {}) {
    this.createIxoId(fields.oldIxoId)
    const { appStartCnt } = this.appEnv
    this.logFirstAct('StartGame', `${mode}_${game}`)
    this.send('GameStart', { ...fields, mode, game, appStartCnt })
  }

  /** Reports the end of a game. `result` is above 0 for a win; `starVO` tells of the second and the third star. */
  logGameEnd(mode: string, game: string, fields: GameEnd = {}) {
    const { result = 0, starVO, dis, score, ai } = fields
    const record = {
      ...fields,
      mode,
      game,
      ...(dis && { dis: Math.trunc(dis) }),
      score: score || 0,
      appStartCnt: this.appEnv.appStartCnt,
      star1: result > 0 ? 1 : 0,
      star2: starVO?.[0] ? 1 : 0,
      star3: starVO?.[1] ? 1 : 0,
      ai: ai || '',
      ixoId: this.ixoId,
    }
    this.logFirstAct('EndGame', `${mode}_${game}_${this.appEnv.page.tqz.toJSON(record)}`)
    this.send('GameEnd', record)
  }

  /** Asks the status server for the settings, once at each start. Without an answer the defaults stay. */
  requestHiddenCfg() {
    const { clientInfo, config, data, page } = this.appEnv
    const query = new URLSearchParams({
      deviceType: clientInfo.deviceType,
      deviceId: clientInfo.deviceId,
      version: clientInfo.appVsn,
      userId: String(data.main.userId),
    })
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' }
    page.tqz.System.httpGet(`${config.network.showFreeCash.addr}?${query}`, headers, this.#answered, this)
  }
  #answered({ status, text }: HttpRequest) {
    if (status !== 200) return
    const answer = this.appEnv.page.tqz.fromJSON<HiddenConfig>(text)
    if (!answer || typeof answer !== 'object') {
      // "yes", "no", or something unreadable, which counts as "yes".
      this.showExAdStuff = text !== 'no'
      return
    }
    this.showExAdStuff = answer.showAd === true
    this.maxMsgPackageLevel = Math.max(Number(answer.logLevel) || 0, 0)
    this.hiddenConfig = answer
    this.appEnv.notifyHubedView('HiddenCfg', 'Loaded', answer)
  }
}

interface GameEnd extends EventFields {
  result?: number
  starVO?: readonly unknown[] | null
  score?: number
  /** Distance between the two players, km. */
  dis?: number
  /** Code name of the computer opponent. */
  ai?: string
}

/** The topics of the hub on `appEnv`. */
export interface AppTopics {
  HiddenCfg: { Loaded: HiddenConfig }
}
