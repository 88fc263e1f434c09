import type { FrameClass } from '../frames/uiPadFrm.ts'
import { uiPadFrmFloat } from '../frames/uiPadFrmFloat.ts'
import type { uiPadUI } from '../frames/uiPadUI.ts'
import type { AppEnv } from './app_env.ts'
import { classOf } from './modules.ts'

type ScreenClass = new (appEnv: AppEnv, vo: object) => uiPadUI

/** Code that takes longer than this shows the busy dialog, ticks. */
const PATIENCE = 15

/** Opens screens by name. From the tap until the screen stands no other tap counts, so that it opens once. */
export class ScreenOpener {
  constructor(readonly appEnv: AppEnv) {}

  open(path: string, name: string, frame: FrameClass, vo: object, failed?: () => unknown) {
    const { appEnv } = this
    appEnv.prompt.holdTouches()
    let waits = false
    const slow = appEnv.form.setFrameout(
      PATIENCE,
      () => {
        waits = !appEnv.curPmt
        if (waits) appEnv.busy(appEnv.cssLib.txt.正在加载)
      },
      this,
    )
    appEnv.loadCodeLib(
      path,
      name,
      error => {
        appEnv.form.clearTimeout(slow)
        appEnv.prompt.giveTouches()
        if (waits) appEnv.endBusy()
        const Screen = classOf<ScreenClass>(appEnv.page, name)
        const giveUp = () => appEnv.tellLoadError(failed)
        if (error || !Screen) giveUp()
        else this.show(() => new Screen(appEnv, vo), frame, vo, giveUp)
      },
      this,
    )
  }

  /** Shows what `make` builds. When that throws, `failed` runs first, so that no busy dialog stays. */
  show(make: () => uiPadUI, frame: FrameClass, vo: object, failed: () => unknown) {
    let stands = false
    let screen: uiPadUI
    try {
      screen = make()
      screen.initUI(this.appEnv.allocUIFrm(frame), vo)
      stands = true
    } finally {
      if (!stands) failed()
    }
    screen.showUI()
  }

  /** The dock. Without it there is nothing to tap, so the message leads to the next try. */
  openFirst() {
    if (!this.appEnv.stack.top) this.open('ui', 'uiMainDock', uiPadFrmFloat, {}, () => this.openFirst())
  }
}
