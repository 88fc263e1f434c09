import { storyKey } from '#pool/data/story/place.ts'
import type { Ixo } from '../../game/ixo.ts'

/** The player is asked to rate the game after `least` won stages, whenever their number is a multiple of `every`. */
const ASKS = { pool: { least: 15, every: 10 }, snooker: { least: 1, every: 5 } }
const REWARD = 500

interface MarkVO {
  appVersion: string
  /** Whether the player has agreed to rate the game. */
  recievedTag: 0 | 1
  time: number
}

/** Number of stages that the player has won for the first time on this device. */
export const winsOf = ({ page }: Ixo) =>
  Number.parseInt(page.getCookie('QEVStory', storyKey(page, 'WinGameCount')), 10) || 0

/** Asks players who have won often enough to rate the game. After a yes, it asks again only for a new version. */
export class RatePrompt {
  constructor(
    readonly ixo: Ixo,
    readonly reward: (act: string, cash: number) => void,
  ) {}

  get #isDue() {
    const { ixo } = this
    const { System, fromJSON } = ixo.page.tqz
    const wins = winsOf(ixo)
    const { least, every } = ASKS[ixo.page.isSnkMode ? 'snooker' : 'pool']
    if (wins < least || wins % every) return false
    const version = System.getProperty('AppVersion')
    const newest =
      System.getProperty('DeviceType') === 'ANDROID' ? version : ixo.appEnv.data.main.maxAppVersion
    if (!newest || Number.parseFloat(newest) < Number.parseFloat(version)) return false
    const before = fromJSON<MarkVO>(ixo.page.getCookie('QEV', 'ShowMark'))
    return !(before?.appVersion === version && before.recievedTag)
  }

  /** Asks if it is time to. Returns 1 in that case, and calls `then` after the answer. */
  checkShow2Mark(then: () => void): 0 | 1 {
    if (!this.#isDue) return 0
    const { appEnv } = this.ixo
    const { txt } = appEnv.cssLib
    appEnv.showPmt(appEnv.dlgAsk, {
      title: txt.翠柠台球,
      info: txt.tips.打分提示,
      btn1: txt.确定,
      btn2: txt.取消,
      func: choice => this.#answered(choice === 1, then),
      funcObj: this,
    })
    return 1
  }
  #answered(yes: boolean, then: () => void) {
    const { page } = this.ixo
    const { System, now, toJSON } = page.tqz
    if (yes) this.reward('Go2Mark', REWARD)
    const mark: MarkVO = {
      appVersion: System.getProperty('AppVersion'),
      recievedTag: yes ? 1 : 0,
      time: now(),
    }
    page.setCookie('QEV', 'ShowMark', toJSON(mark), 0)
    const { addr } = this.ixo.appEnv.config.network.appStore
    if (yes && addr) page.tqz.shellExec(addr)
    then()
  }
}
