import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../../game/ixo.ts'
import { GameUI, type StartVO, sessionOf } from '../../game/screen.ts'

/** The screen of both table editors. All that is seen on it belongs to the editing state. */
export class uiPoolEdit extends GameUI {
  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    ixo.gameUIBox = this.uiBox
  }
  protected _createUI() {
    return this.newBox({ id: 'UIBox' })
  }

  protected beginPlay() {
    const { ixo, appEnv } = this
    const user = sessionOf(appEnv)?.userInfo ?? { userId: '', userName: '玩家' }
    ixo.data.gameUsers = [user, user]
    appEnv.closePmt()
    ixo.gameLogic.initGame()
    ixo.gameLogic.initEdit()
    ixo.switchState(ixo.stEditTab)
  }
  /** A stray Escape must not throw the table away. */
  override goBack() {
    if (this.page.tqz.Dialogs.confirm(`${this.ixo.txtLib.退出}?`)) this.closeUI()
  }
}

export default (ixo: Ixo) => {
  ixo.uiEditUIClass ??= uiPoolEdit
}
