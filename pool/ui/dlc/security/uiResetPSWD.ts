/*
 * Adds a field for the current password to the common password rows and offers that entry as the
 * proof. Sending and answering are left to the base form.
 */
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { NewPasswordForm } from './newPassword.ts'

/** Changes the password of a player who knows the current one. */
class uiResetPSWD extends NewPasswordForm {
  protected _createUI() {
    const { uiResetPswd: txt, uiSet } = this.txt
    // Leads to the recovery by phone. The link appears only when the language is CN.
    const recover = () => this.appEnv.showUI('ui', 'uiFindPSWD', uiPadFrmStack)
    return this.newPage({
      title: uiSet.修改密码,
      rows: [
        this.field('EdOld', txt.输入旧密码, { kind: 'password' }),
        ...this.passwordRows(),
        ...(this.css.lan === 'CN' ? [this.link('BtnFind', txt.忘记密码, recover)] : []),
      ],
    })
  }
  /**
   * Read at submit, so it holds what the field contains at that moment.
   */
  protected get proof() {
    return { oldPassword: this.textOf('EdOld') }
  }
  protected get emptyPassword() {
    return this.txt.error.新密码为空
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiResetPSWD: NoRecord
  }
}
export default screen('uiResetPSWD', uiResetPSWD)
