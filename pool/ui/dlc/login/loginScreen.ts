import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import type { Refusal } from '#pool/nt/messages.ts'
import { CODE } from '#protocol/message.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'

const MAINTENANCE = -100

/** A screen that starts a login through the gate. Success restarts the app as the new account. */
export abstract class LoginScreen<V extends object> extends uiFormPage<V> {
  /** Message for an account and password that the gate could not verify. */
  protected abstract get notVerified(): string

  constructor(appEnv: AppEnv, vo: V) {
    super(appEnv)
    this.initVO = vo
  }

  protected enterAccount() {
    this.appEnv.closePmt()
    this.appEnv.restart()
  }
  protected awaitLogin() {
    const { main } = this.appEnv.data
    main.removeHubView('Login', this)
    main.addHubView('Login', this, this.OnLoginMsg)
  }
  OnLoginMsg(...[event, record]: HubNotice<dataMain, 'Login'>) {
    const { appEnv } = this
    if (event === 'LoginDone') this.enterAccount()
    else if (event === 'NTError') appEnv.inform(this.txt.error.检查网络)
    else if (event === 'AccountError') appEnv.inform(this.#refusalText(record))
    else return
    // During maintenance the session keeps trying by itself, so the screen keeps listening.
    if (event !== 'AccountError' || record.code !== MAINTENANCE) appEnv.data.main.removeHubView('Login', this)
  }
  override _OnFrmClosed() {
    // During maintenance what was typed would log in much later, behind the player's back.
    this.appEnv.data.main.leaveLoginForm()
    super._OnFrmClosed()
  }
  #refusalText({ code, info, loginId }: Refusal) {
    const { loginError } = this.txt
    const texts: Partial<Record<number, string>> = {
      [-1]: loginError.时间戳过期,
      [-2]: loginError.密码错误,
      [-3]: loginError.用户x不存在(typeof loginId === 'string' ? loginId : ''),
      [-4]: loginError.没LoginId,
      [-5]: loginError.没token,
      [-6]: loginError.注册失败,
      [-7]: this.notVerified,
      [CODE.rateLimited]: this.txt.error.不能频繁操作,
      [MAINTENANCE]: loginError.服务器维护(),
    }
    return texts[code] ?? (info || loginError.登录失败)
  }
}
