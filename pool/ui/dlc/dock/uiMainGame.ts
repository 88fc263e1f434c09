import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { EntryHost, uiIxoEntryUI } from '../../frames/uiIxoEntryUI.ts'
import { uiMainTab } from './tab.ts'

/** Delay until the menus' code is fetched, ms, so that the dock comes in first. */
const ENTRY_DELAY = 500

/** The first tab of the dock, which holds the entry screen of the game. */
export class uiMainGame extends uiMainTab implements EntryHost {
  /** The entry screen, once it has shown itself. */
  entryUI: uiIxoEntryUI | null = null
  isHiding = false

  constructor(appEnv: AppEnv) {
    super(appEnv)
    appEnv.form.setTimeout(ENTRY_DELAY, this.loadGameEntry, this)
  }
  protected _createUI() {
    const gameBox = { id: 'GameUIBox', w: 'FW', h: 'FH' }
    const box = this.newTabBox<EntryHost['uiBox']>({ id: 'CntBox', children: [gameBox] })
    box.gameBox = box.requireItem('GameUIBox')
    return box
  }
  override get uiBox() {
    return super.uiBox as Item & { gameBox: Item }
  }

  loadGameEntry() {
    this.appEnv.loadCodeLib('ixo/Pool', 'entryPoolUI', this.OnEntryLoad, this)
  }
  /** Builds the entry screen. Without it the app is empty, so after a failure the message leads to the next try. */
  OnEntryLoad(error: string | null) {
    const { appEnv, page } = this
    if (!error) {
      new page.uiPoolStart(appEnv, this)
      return
    }
    appEnv.mainUIDock?.hideSplash()
    appEnv.tellLoadError(() => this.loadGameEntry())
  }
  _showEntryUI(entry: uiIxoEntryUI) {
    this.entryUI = entry
    entry._OnUIShowed()
  }

  override _OnFrmHide() {
    if (this.isHiding) return
    this.isHiding = true
    this.entryUI?._OnFrmHide()
  }
  override _OnFrmUnhide() {
    if (!this.isHiding) return
    this.isHiding = false
    this.entryUI?._OnFrmUnhide()
  }
  override _releaseUI() {
    this.entryUI?._releaseUI()
    super._releaseUI()
  }
}

declare module '#host/types.ts' {
  interface Page {
    uiMainGame: typeof uiMainGame
  }
}
export default (page: Page) => {
  page.uiMainGame = uiMainGame
}
