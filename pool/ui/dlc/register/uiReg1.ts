/*
 * Asks for the nickname, keeps it in dataReg and opens the second step. The field starts with the
 * name already held there, so an earlier entry appears again when the page is rebuilt.
 */
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { checkNickname, RegistrationStep } from './steps.ts'

/** The first step of the registration: the nickname. */
class uiReg1 extends RegistrationStep {
  protected _createUI() {
    const { uiReg: txt } = this.txt
    return this.newPage({
      title: this.stepTitle(1),
      rows: [
        this.field('EdName', txt.请输入您的称呼, { text: this.dataReg.userName, clears: true }),
        this.submitButton('BtnNext', txt.下一步),
        this.note(txt.注册tip),
      ],
    })
  }
  protected override canSubmit() {
    // Tests the text before trimming: a name of two spaces can be submitted, but submit trims it
    // to nothing and checkNickname refuses it.
    return this.textOf('EdName') !== ''
  }
  protected submit() {
    const name = this.textOf('EdName').trim()
    if (!checkNickname(this.appEnv, name)) return
    this.dataReg.userName = name
    this.appEnv.showUI('ui', 'uiReg2', uiPadFrmStack)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiReg1: NoRecord
  }
}
export default screen('uiReg1', uiReg1)
