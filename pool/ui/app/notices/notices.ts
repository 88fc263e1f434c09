import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import type { Refusal } from '#pool/nt/messages.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { AppEnv } from '../app_env.ts'

/** What the server demands when this version is too old. */
export interface UpdateDemand {
  /** What is too old: the scripts, or the installed package that brought them. */
  type: 'hotSvn' | 'package'
  url?: string
  /** The message to show: plain text, or JSON with a text for each language. */
  info?: string
}
/** Pushes of the unit "SysMsg". */
export type SysMsg =
  | ({ msg: 'forced2Update' } & UpdateDemand)
  /** The account is now used on another device, or in another window of this one. */
  | { msg: 'kickDown'; deviceType?: string; sameDevice?: 0 | 1 }

/** Longest wait for the answer to an update, ms. */
const UPDATE_TIMEOUT = 30_000

/** What the app does when the session's login fails, and when the server wants a newer version or another device. */
export class Notices {
  /** True while an update is being downloaded. */
  #updating = false
  #deadline = 0

  constructor(readonly appEnv: AppEnv) {}

  get #txt() {
    return this.appEnv.cssLib.txt
  }

  /** Handles the events of the session's topic "Login". */
  login(...[event, record]: HubNotice<dataMain, 'Login'>) {
    const { tips } = this.#txt
    switch (event) {
      case 'LoginError':
        this.#loginFailed(record)
        break
      case 'StartHotSvn':
        this.#updating = true
        this.#busy(tips.正连接)
        break
      case 'StartDownload':
        this.#busy(tips.正在更新x(1))
        break
      case 'DownloadDone':
        this.#downloaded(record.cur, record.num)
        break
      case 'DownloadFailed':
        this.#updateFailed(this.#txt.error.下载失败网络)
        break
      case 'NotHaveHotSvn':
        this.#updateOver()
        break
      case 'GetHotSvnError':
      case 'NTError':
        if (this.#updating) this.#updateOver()
        break
    }
  }

  /**
   * Tells the player why the login has failed. Then the app restarts, if the saved login still opens the account;
   * otherwise the player has to log in.
   */
  #loginFailed({ code, userId, sameDevice }: Refusal) {
    const { appEnv } = this
    const { loginError } = this.#txt
    const texts: Record<number, string> = {
      [-1]: loginError.别的地方被登录,
      [-2]: loginError.用户x不存在(typeof userId === 'string' ? userId : ''),
    }
    appEnv.tell(loginError.登录失败, texts[code] ?? '', () => {
      if (sameDevice || (appEnv.data.main.isGuest && code in texts)) appEnv.restart()
      else appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
    })
  }

  // ------------------------------------------------------------------------------------------- updates

  /** Shows the update's progress and restarts its timeout. */
  #busy(info: string) {
    const { appEnv } = this
    appEnv.busy(info)
    appEnv.form.clearTimeout(this.#deadline)
    this.#deadline = appEnv.form.setTimeout(UPDATE_TIMEOUT, this.#updateOver, this)
  }
  #downloaded(cur: number, num: number) {
    if (cur < num) {
      this.#busy(this.#txt.tips.正在更新x(Math.floor((cur * 100) / num)))
      return
    }
    this.#setPending('')
    this.appEnv.closePmt()
    this.appEnv.restart()
  }
  /** Tells the player that the update has failed. It stays pending, so the next start tries again. */
  #updateFailed(info: string) {
    this.#end()
    this.appEnv.tell(this.#txt.error.提示, info, () => this.appEnv.showFirstUI())
  }
  /** Called when an update has ended without a restart: the game goes on as it is. */
  #updateOver() {
    this.#end()
    this.#setPending('')
    this.appEnv.endBusy()
    this.appEnv.showFirstUI()
  }
  #end() {
    this.#updating = false
    this.appEnv.form.clearTimeout(this.#deadline)
  }
  #setPending(value: '1' | '') {
    this.appEnv.page.setCookie('QEV', 'HaveHotSvn', value, 0)
  }

  // --------------------------------------------------------------------------------- demands of the server

  sysMsg(message: SysMsg) {
    if (message.msg === 'forced2Update') this.forcedUpdate(message)
    else if (message.msg === 'kickDown') this.kickDown(message.deviceType ?? '', message.sameDevice)
  }

  forcedUpdate({ type, url, info }: UpdateDemand) {
    const { appEnv } = this
    const { Dialogs } = appEnv.page.tqz
    const { tips, 确定 } = this.#txt
    if (type === 'hotSvn') {
      Dialogs.alert(tips.需要立刻更新, 确定)
      this.#setPending('1')
    } else if (type === 'package') {
      Dialogs.alert(this.#inLanguage(info) || tips.需要马上下载, 确定)
      this.#open(url)
    } else return
    appEnv.restart()
  }
  #inLanguage(info?: string) {
    if (!info?.startsWith('{')) return info
    const { tqz } = this.appEnv.page
    const texts = tqz.fromJSON<Record<string, string>>(info)
    return texts?.[tqz.System.getProperty('Language')] ?? texts?.EN
  }
  /** An address from the server is opened only if it is http(s). */
  #open(url?: string) {
    if (url && /^https?:\/\//.test(url)) this.appEnv.page.tqz.shellExec(url)
  }

  /** Offers an optional update. */
  offerUpdate(url?: string) {
    if (this.appEnv.page.tqz.Dialogs.confirm(this.#txt.tips.是否更新)) this.#open(url)
  }

  kickDown(deviceType: string, sameDevice?: 0 | 1) {
    const { appEnv } = this
    const { main } = appEnv.data
    const info = this.#txt.tips.另外x设备登录(deviceType)
    // A page that logs in by itself at the restart would throw the other window out in turn. So it waits for a tap,
    // in our own dialog: the browser skips its alerts in a hidden window.
    const restartAtTap = () => appEnv.tell(this.#txt.error.提示, info, () => appEnv.restart())
    if (sameDevice) {
      // Both windows share the saved login, so a logout would end the other one's too.
      main.loginOK = 0
      main.closeLinks()
      restartAtTap()
    } else if (main.isGuest) main.logout(restartAtTap, appEnv, 1)
    else {
      appEnv.page.tqz.Dialogs.alert(info, this.#txt.确定)
      main.logout(appEnv.restart, appEnv, 1)
    }
  }
}
