/*
 * Takes the password twice, checks it and starts the registration with everything gathered in
 * dataReg. The inherited register shows the final screen on success; the callback given to it
 * opens the error screen.
 */
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { RegistrationStep } from './steps.ts'

const MIN_LENGTH = 2
/**
 * Anchored at both ends, so a single space, sign or accented letter makes the whole password fail.
 */
const LETTERS_AND_DIGITS = /^[A-Za-z0-9]+$/

/** The last step of the registration: the password. */
class uiReg3 extends RegistrationStep {
  protected _createUI() {
    const { uiReg: txt, uiLogin } = this.txt
    return this.newPage({
      title: this.stepTitle(3),
      rows: [
        this.heading(txt.保护Title),
        this.note(txt.保护Way1),
        this.field('EdPassword', uiLogin.请输入密码, { kind: 'newPassword' }),
        this.field('EdRepeat', txt.确认密码, { kind: 'newPassword' }),
        this.submitButton('BtnReg', txt.使用密码),
        this.note(txt.注册tip2),
      ],
    })
  }
  protected override canSubmit() {
    // The length is tested only here: 'a' does not allow submitting, 'a1' does. The repeated entry
    // is compared later, in submit.
    return this.textOf('EdPassword').length >= MIN_LENGTH
  }
  protected submit() {
    const { appEnv } = this
    const { error } = this.txt
    const password = this.textOf('EdPassword')
    if (!LETTERS_AND_DIGITS.test(password)) return appEnv.inform(error.输入正确密码)
    if (password !== this.textOf('EdRepeat')) return appEnv.inform(error.密码不一致)
    // Must be set before register, which passes no password itself. dataReg receives the MD5 sum,
    // not the typed text.
    this.dataReg.pswdMD5 = this.page.tqz.md5(password)
    this.register(() => appEnv.showUI('ui', 'uiRegError', uiPadFrmStack))
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiReg3: NoRecord
  }
}
export default screen('uiReg3', uiReg3)
