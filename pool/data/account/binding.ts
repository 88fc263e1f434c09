import type { Page } from '#host/types.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { HubNotice } from '../hub/data_viewhub.ts'
import type { BindResult } from '../session/account.ts'
import { dataFill } from './dataFill.ts'

/** Polls of the social profile, one a second, before the app restarts without it. */
const TRIES = 11
const PICTURE = 'userPic.jpg'

/**
 * Links the player's account to one of the social platform, or switches to the one that is linked already. Whatever
 * changes the account ends in a restart.
 */
class Binding {
  #tries = 0

  constructor(readonly appEnv: AppEnv) {}

  get #main() {
    return this.appEnv.data.main
  }
  get #channel() {
    return this.appEnv.page.CHANNEL
  }
  get #txt() {
    return this.appEnv.cssLib.txt
  }

  start(isSwitch: 0 | 1, isChange: 0 | 1) {
    const { appEnv } = this
    const channel = this.#channel
    channel.init('Facebook')
    if (isSwitch && channel.platform?.isLogined?.()) channel.logout()
    appEnv.busy(this.#txt.请稍等)
    channel.login(
      () => appEnv.tellUnsupported(),
      this,
      () => {
        if (!channel.platform?.isLogined?.()) {
          appEnv.endBusy()
          return
        }
        channel.requestProfile()
        this.#main.NTBindFacebook(this.#onBindResult, this, isChange)
      },
    )
  }

  #onBindResult(result: BindResult, reply?: { userId?: unknown }) {
    const { appEnv } = this
    const { tips, error, bindphoneError } = this.#txt
    const other = typeof reply?.userId === 'string' ? reply.userId : ''
    if (result === 'BindOK' || result === 'BindDone') appEnv.createUserFBLogVO('BindFBAccount')
    switch (result) {
      case 'BindOK':
        if (this.#main.isGuest) {
          this.#tries = 0
          this.#fill()
          return
        }
        this.#saveAndRestart()
        return
      case 'BindDone':
        this.#saveAndRestart()
        return
      case 'AskSwitch':
        this.#ask(tips.是否切换账号, tips.FB是否切换账号(other), { userId: other })
        return
      case 'FBNoQuorl':
        this.#ask(error.Facebook登录失败, bindphoneError.Facebook号没翠柠号, { isGuest: 1 })
        return
      case 'WrongFB':
        appEnv.tell(error.Facebook登录失败, bindphoneError.帐号已绑定Facebook号, () =>
          this.#logoutAndRestart(),
        )
        return
      default:
        appEnv.tell(error.网络错误, error.检查网络)
    }
  }
  #ask(title: string, info: string, account: { userId: string } | { isGuest: 1 }) {
    const { appEnv } = this
    const func = (choice: 0 | 1 | 2) => {
      if (choice === 1) this.#saveAndRestart(account)
      else this.#logoutAndRestart()
    }
    appEnv.showPmt(appEnv.dlgAsk, { title, info, func, funcObj: this })
  }
  /** From the next start on, the player logs in through the social platform. */
  #saveAndRestart(account: object = {}) {
    Object.assign(this.#main, account, { loginType: this.#channel.getType() })
    this.#main.saveLoginInfo()
    this.appEnv.restart()
  }
  #logoutAndRestart() {
    if (this.#main.loginType) this.#main.channelLogout()
    else this.#channel.logout()
    this.appEnv.restart()
  }

  /** Fills in the guest's profile with the name and picture of the social one, once that has loaded. */
  #fill() {
    const { appEnv } = this
    const profile = this.#channel.getProfile()
    if (!profile) {
      if (++this.#tries < TRIES) appEnv.form.setTimeout(1000, this.#fill, this)
      else appEnv.restart()
      return
    }
    const fill = new dataFill(appEnv.data)
    fill.addHubView('Fill', this, (...notice) => this.#onFillEvent(fill, ...notice))
    if (profile.name) fill.userName = profile.name
    if (profile.gender) fill.gender = profile.gender === 'female' ? 'F' : 'M'
    if (profile.picurl) fill.downloadPic(profile.picurl, PICTURE)
    else fill.fillUserInfo()
  }
  #onFillEvent(fill: dataFill, ...[event, record]: HubNotice<dataFill, 'Fill'>) {
    const { appEnv } = this
    const { error } = this.#txt
    const { System, TQZFileObjImage } = appEnv.page.tqz
    switch (event) {
      case 'DownloadDone':
        fill.picObj = new TQZFileObjImage({
          value: System.getAbsolutePath(`temp://${PICTURE}`),
          filename: PICTURE,
        })
        fill.fillUserInfo()
        return
      case 'DownloadFailed':
        fill.fillUserInfo()
        return
      case 'DONE':
        appEnv.restart()
        return
      case 'PicError':
        appEnv.tell(error.提示, error.头像上传失败, () => appEnv.restart())
        return
      case 'Error':
        appEnv.tell(error.提示, record)
        return
      default:
        appEnv.tell(error.提示, error.检查网络)
    }
  }
}

declare module '../../ui/app/app_env.ts' {
  interface AppEnv {
    /** Links the account to a social one; `isChange` only switches to that. */
    bindFB(isSwitch: 0 | 1, isChange: 0 | 1): void
    /** Adds to the cash that the stages of the campaigns cost. */
    addCash(cash: number): void
  }
}
export const atStart = ({ appEnv }: Page) => {
  const binding = new Binding(appEnv)
  appEnv.bindFB = (isSwitch, isChange) => binding.start(isSwitch, isChange)
  appEnv.addCash = cash => appEnv.data.offlineGame.updateCash(cash)
}
