import { screen } from '../../app/screens.ts'
import { UI } from '../../css/style.ts'
import { RegistrationStep } from './steps.ts'

/** A retry that fails at once still shows the busy dialog this long, ms. */
const RETRY_DELAY = 600

/** The registration has failed; everything typed is kept for another try. */
class uiRegError extends RegistrationStep {
  protected _createUI() {
    const { uiReg: txt, 取消 } = this.txt
    return this.newPage({
      title: txt.帐号注册失败,
      left: { id: 'BtnCancel', text: 取消, onTap: () => this.goBack() },
      rows: [
        this.emblem(UI, 'ui_icon_err'),
        this.heading(txt.网络错误),
        this.note(txt.确认网络环境, 1),
        this.submitButton('BtnRetry', txt.重试),
      ],
    })
  }
  protected submit() {
    const { appEnv } = this
    appEnv.busy(this.txt.tips.正在注册帐号)
    appEnv.form.setTimeout(RETRY_DELAY, () => this.register(() => {}), appEnv)
  }
  override goBack() {
    if (this.appEnv.mainUIDock) this.closeUI()
    else this.appEnv.restart()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiRegError: NoRecord
  }
}
export default screen('uiRegError', uiRegError)
