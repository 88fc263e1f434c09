import { uiPadUI } from './uiPadUI.ts'
import type { uiPadUITabGrp } from './uiPadUITabGrp.ts'

/** A page of a screen with tabs. It gets `_OnFrmUnhide` and `_OnFrmHide` whenever it is shown or hidden. */
export abstract class uiPadUITab<V extends object = object> extends uiPadUI<V> {
  grpUI: uiPadUITabGrp | null = null
  tabIdx = -1

  _onTabSwitchOut(_next: uiPadUITab | null, _from: number, _to: number) {
    this.uiBox.setDisplay(0)
  }
  _onTabSwitchIn(_before: uiPadUITab | null, _from: number, _to: number) {
    this.uiBox.setDisplay(1)
    this.uiBox.setUIEvent(1)
  }
}
