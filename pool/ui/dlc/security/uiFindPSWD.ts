/*
 * Asks for a phone number and the code sent to it, then hands over to the page for the new
 * password. sendCode has dataReset request the code, and submit needs the userId held by that same
 * object, so both steps must use one instance. The code goes on as an MD5 digest, not as typed.
 */
import { dataResetPSWD, type SMSOutcome } from '#pool/data/account/dataResetPSWD.ts'
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { SmsForm } from './smsForm.ts'

/** The first step of a recovery: a code for the account's phone. */
class uiFindPSWD extends SmsForm {
  readonly dataReset = new dataResetPSWD(this.appEnv.data)

  protected _createUI() {
    const { uiResetPswd, uiBindingPhone } = this.txt
    return this.newPage({
      title: uiResetPswd.忘记密码,
      rows: [...this.smsFields(), this.submitButton('BtnNext', uiBindingPhone.下一步)],
    })
  }

  protected sendCode() {
    // Starts before the request, so the button takes no second tap while the answer is pending. A
    // failure ends it again.
    this.countDown()
    this.dataReset.NTStartSendSMS(this.phone, (...outcome) => this.OnResetMsg(...outcome))
  }
  OnResetMsg(...[result, code]: SMSOutcome) {
    // After success the countdown simply runs on. A page that is gone has nothing left to update.
    if (result === 'DONE' || this.deadOut) return
    const { error, bindphoneError } = this.txt
    const refusal = code === -1 ? error.用户不存在 : bindphoneError.频繁发送验证码
    this.countDown(0)
    this.appEnv.inform(
      { NTError: error.检查网络, NeedPhone: error.输入绑定手机号, SMSError: refusal }[result],
    )
  }
  protected submit() {
    const { appEnv, code } = this
    const { userId } = this.dataReset
    if (!userId || !code) appEnv.inform(this.txt.error.验证码不正确)
    else appEnv.showUI('ui', 'uiFindPSWD2', uiPadFrmStack, { userId, codeMD5: this.page.tqz.md5(code) })
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiFindPSWD: NoRecord
  }
}
export default screen('uiFindPSWD', uiFindPSWD)
