/*
 * Shows the login form and sends what was typed along one of two paths. With `isSwitch` and an
 * existing data link, `NT_CheckLogin` tries the account and answers to `OnCheckLogin`; otherwise
 * `fullLogin` starts a login whose outcome reaches the inherited `OnLoginMsg` through the 'Login'
 * hub view. Success on either path ends in `enterAccount`, which restarts the app.
 */
import type { Flag } from '#host/hud/types.ts'
import { CODE } from '#protocol/message.ts'
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { LoginScreen } from './loginScreen.ts'

interface LoginVO {
  /** Name of the screen that leads here. Without it there is no way back. */
  from?: string
  isSwitch?: Flag
}
const MAX_ID = 64

/** Logs in with an account's id or phone number and its password. */
class uiLogin extends LoginScreen<LoginVO> {
  protected _createUI() {
    const { uiLogin: txt } = this.txt
    const { userId, isGuest } = this.appEnv.data.main
    // A guest's own id has no password.
    const text = (!isGuest && userId) || ''
    const recover = () => this.appEnv.showUI('ui', 'uiFindPSWD', uiPadFrmStack)
    return this.newPage({
      title: txt.登录帐号,
      left: this.initVO.from ? undefined : null,
      rows: [
        this.field('EdAccount', txt.请输入帐号或手机号, {
          kind: 'account',
          text,
          limit: MAX_ID,
          clears: true,
        }),
        this.field('EdPassword', txt.请输入密码, { kind: 'password' }),
        this.submitButton('BtnLogin', txt.登录),
        ...(this.css.lan === 'CN' ? [this.link('BtnFind', txt.忘记密码, recover)] : []),
      ],
    })
  }
  override _OnFrmShowed() {
    // Without `from` the frame below must not come back into view, so it is dropped as soon as
    // this one shows.
    if (!this.initVO.from) this.appEnv.discardCoveredFrm()
  }
  override goBack() {
    if (this.initVO.from) this.closeUI()
  }
  protected get notVerified() {
    return this.txt.loginError.密码错误
  }

  protected submit() {
    const { appEnv } = this
    const { main } = appEnv.data
    const { error, tips } = this.txt
    // Spaces around the account are dropped, but those in a password count.
    const loginId = this.textOf('EdAccount').trim()
    const password = this.textOf('EdPassword')
    if (!loginId) return appEnv.inform(error.输入正确用户名)
    if (!password) return appEnv.inform(error.输入正确密码)
    appEnv.busy(tips.正在登录帐号)
    if (this.initVO.isSwitch && main.dataLink)
      main.NT_CheckLogin(loginId, password, this.OnCheckLogin, this, 1)
    else {
      // Listens before the login starts, so that an early outcome is not missed.
      this.awaitLogin()
      main.fullLogin({ loginId, pswdMD5: this.page.tqz.md5(password) })
    }
  }
  /**
   * A null reply means that the network failed. A refusal other than the rate limit is shown as a
   * wrong password.
   */
  OnCheckLogin(result: 'DONE' | 'NTError', reply: { code: number } | null) {
    const { error, loginError } = this.txt
    if (result === 'DONE') this.enterAccount()
    else if (!reply) this.appEnv.inform(error.检查网络)
    else this.appEnv.inform(reply.code === CODE.rateLimited ? error.不能频繁操作 : loginError.密码错误)
  }
  protected override enterAccount() {
    // Ends the social platform's session before the restart.
    this.page.CHANNEL.logout()
    super.enterAccount()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiLogin: LoginVO
  }
}
export default screen('uiLogin', uiLogin)
