/*
 * Builds the closing page of a registration from the portrait, the account's id and one start
 * button. The button and the way back both end in submit, which restarts the app, so neither leads
 * to the earlier steps again.
 */
import { screen } from '../../app/screens.ts'
import { portrait } from '../../lists/rowParts.ts'
import { RegistrationStep } from './steps.ts'

/** Tells the new account's id. Every way out restarts the app as the registered player. */
class uiRegFin extends RegistrationStep {
  protected _createUI() {
    const { uiReg: txt } = this.txt
    const { main, editUserInfo } = this.appEnv.data
    return this.newPage({
      title: txt.帐号注册完成,
      left: null,
      rows: [
        { w: 'FW', h: 300, children: [portrait(this.css, ['FW/2', 160], 220, editUserInfo.user)] },
        this.heading(txt.账号(main.userId ?? ''), 'TxtAccount'),
        this.note(txt.牢记账号, 1),
        this.submitButton('BtnStart', txt.进入游戏),
      ],
    })
  }
  override _OnFrmShowed() {
    this.appEnv.discardCoveredFrm()
  }
  protected submit() {
    this.appEnv.restart()
  }
  /**
   * Going back does what the button does, as the account already exists at this point.
   */
  override goBack() {
    this.submit()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiRegFin: NoRecord
  }
}
export default screen('uiRegFin', uiRegFin)
