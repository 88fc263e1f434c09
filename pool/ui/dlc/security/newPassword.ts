/*
 * Gives password forms their common rows, request and answers. A subclass puts passwordRows into
 * its page and supplies the proof of identity and the text for an empty password. submit shows the
 * busy notice and sends the proof with both entries; OnResetMsg then ends the notice and either
 * moves on to the login or tells what went wrong.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { dataResetPSWD, type Proof, type ResetOutcome } from '#pool/data/account/dataResetPSWD.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { refusalText } from './refusals.ts'

/** A form that sets a new password. Success ends the session and leads to the login. */
export abstract class NewPasswordForm<V extends object = object> extends uiFormPage<V> {
  protected abstract get proof(): Proof
  /** The message for a new password that was left empty. */
  protected abstract get emptyPassword(): string

  protected passwordRows(): ItemDesc[] {
    const { uiResetPswd: txt } = this.txt
    return [
      this.field('EdPassword', txt.输入新密码, { kind: 'newPassword' }),
      this.field('EdRepeat', txt.重复新密码, { kind: 'newPassword' }),
      this.submitButton('BtnSave', txt.修改),
    ]
  }
  /**
   * Looks at the repeated entry alone. An empty first entry passes here and is told through the
   * outcome PswdEmpty.
   */
  protected override canSubmit() {
    return this.textOf('EdRepeat') !== ''
  }
  protected submit() {
    const { appEnv } = this
    appEnv.busy(this.txt.请稍等)
    new dataResetPSWD(appEnv.data).NTStartReset(
      this.proof,
      this.textOf('EdPassword'),
      this.textOf('EdRepeat'),
      (...outcome) => this.OnResetMsg(...outcome),
    )
  }
  OnResetMsg(...outcome: ResetOutcome) {
    const { appEnv, txt } = this
    const { error } = txt
    appEnv.endBusy()
    // This outcome carries a code as its second element, so it is handled before the rest, which
    // are plain names that can index the texts below.
    if (outcome[0] === 'ResetError') return appEnv.inform(refusalText(txt, 'password', outcome[1]))
    const [result] = outcome
    if (result === 'DONE')
      return appEnv.data.main.resetPswdDone(() => appEnv.showUI('ui', 'uiLogin', uiPadFrmStack), appEnv)
    const texts = {
      NTError: error.检查网络,
      OldPswdEmpty: error.旧密码为空,
      PswdEmpty: this.emptyPassword,
      PswdDifferent: error.密码不一致,
    }
    appEnv.inform(texts[result])
  }
}
