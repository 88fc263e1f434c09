import type { Page } from '#host/types.ts'
import type { ScriptName } from '../../scripts.ts'
import type { FrameClass } from '../frames/uiPadFrm.ts'
import { uiPadFrmFloat } from '../frames/uiPadFrmFloat.ts'
import type { uiPadUI } from '../frames/uiPadUI.ts'
import type { AppEnv } from './app_env.ts'
import { classOf } from './modules.ts'

/** The start record of each screen that `showUI` opens, by name. A screen's file adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface Screens {}

/** The start record of a screen or mode that takes none. */
export type NoRecord = Record<string, never>
/** A start record as last argument; it may be left out when none of its fields is required. */
export type RecordArgument<V> = NoRecord extends V ? [vo?: V] : [vo: V]

type ScreenClass<V = object> = new (appEnv: AppEnv, vo: V) => uiPadUI

/** The default export of a screen's file, which has the same name. */
export const screen =
  <N extends keyof Screens & ScriptName<'ui/dlc/'>>(name: N, Screen: ScreenClass<Screens[N]>) =>
  (page: Page) => {
    Object.assign(page, { [name]: Screen })
  }

/** Ticks after which the busy dialog appears while a screen's code is loading. */
const BUSY_DELAY = 15

/** Opens screens by name. Touches are blocked until the screen is shown, so that it opens once. */
export class ScreenOpener {
  constructor(readonly appEnv: AppEnv) {}

  open(path: string, name: string, frame: FrameClass, vo: object, failed?: () => unknown) {
    const { appEnv } = this
    appEnv.prompt.holdTouches()
    let waits = false
    const slow = appEnv.form.setFrameout(
      BUSY_DELAY,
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

  /** Shows the screen that `make` builds. When `make` throws, `failed` runs first, so that no busy dialog stays. */
  show(make: () => uiPadUI, frame: FrameClass, vo: object, failed: () => unknown) {
    let built = false
    let made: uiPadUI
    try {
      made = make()
      made.initUI(this.appEnv.allocUIFrm(frame), vo)
      built = true
    } finally {
      if (!built) failed()
    }
    made.showUI()
  }

  /** Opens the dock. Without it there is nothing to tap, so after a failure the message leads to the next try. */
  openFirst() {
    if (!this.appEnv.stack.top) this.open('ui', 'uiMainDock', uiPadFrmFloat, {}, () => this.openFirst())
  }
}
