/*
 * The players tab loads its list data when constructed but builds PlayerTabs on the first unhide.
 * After that it passes unhide, hide and release on to that one instance.
 */
import type { Page } from '#host/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { uiMainTab } from '../dock/tab.ts'
import { PlayerTabs } from './playerTabs.ts'

/** The dock's players tab. Its content is built when it is first shown. */
class uiMainBdys extends uiMainTab {
  tabs: PlayerTabs | null = null

  constructor(appEnv: AppEnv) {
    super(appEnv)
    appEnv.data.bdys.load()
  }
  protected _createUI() {
    return this.newTabBox({ id: 'Players' })
  }

  override _OnFrmUnhide() {
    if (!this.tabs) {
      this.tabs = new PlayerTabs(this.appEnv)
      this.uiBox.appendChild(this.tabs.uiBox)
    }
    // This also runs right after the build, so new tabs get the same unhide call as on later
    // showings.
    this.tabs._OnFrmUnhide()
  }
  override _OnFrmHide() {
    // A tab that was never shown has no tabs yet, so the call is skipped.
    this.tabs?._OnFrmHide()
  }
  override _releaseUI() {
    this.tabs?._releaseUI()
    super._releaseUI()
  }
}

declare module '#host/types.ts' {
  interface Page {
    uiMainBdys: typeof uiMainBdys
  }
}
export default (page: Page) => {
  page.uiMainBdys = uiMainBdys
}
