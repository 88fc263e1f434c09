import { screen } from '../../app/screens.ts'
import { NewPasswordForm } from './newPassword.ts'

interface RecoveryVO {
  userId: string
  codeMD5: string
}

/** The second step of a recovery: the new password. Only now does the server judge the code. */
class uiFindPSWD2 extends NewPasswordForm<RecoveryVO> {
  protected _createUI() {
    return this.newPage({
      title: this.txt.uiSet.修改密码,
      left: { id: 'BtnCancel', text: this.txt.取消, onTap: () => this.closeUI() },
      rows: this.passwordRows(),
    })
  }
  protected get proof() {
    return this.initVO
  }
  protected get emptyPassword() {
    return this.txt.error.密码不能为空
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiFindPSWD2: RecoveryVO
  }
}
export default screen('uiFindPSWD2', uiFindPSWD2)
