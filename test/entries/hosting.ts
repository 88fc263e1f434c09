import type { Page } from '#host/types.ts'
import * as edition from '#pool/qev_kestrom.ts'
import { uiMainGame } from '#pool/ui/dlc/dock/uiMainGame.ts'
import type { uiIxoEntryUI } from '#pool/ui/frames/uiIxoEntryUI.ts'

/** A page of the game whose first tab holds another entry screen in the place of `uiPoolStart`. */
export const gameWithEntry = (name: 'uiPoolMain' | 'uiPoolEntry') => (page: Page) => {
  class GameTab extends uiMainGame {
    override loadGameEntry() {
      page.execFileCode(`ixo/Pool/ui/${name}`, () => new page[name](this.appEnv, this), this, page)
    }
    override _showEntryUI(entry: uiIxoEntryUI) {
      super._showEntryUI(entry)
      this.appEnv.mainUIDock?.setCurTab(0)
      if (name === 'uiPoolEntry') this.appEnv.data.main.startLogin()
    }
  }
  // The tab's script, which runs later, must not put its own class back.
  Object.defineProperty(page, 'uiMainGame', { get: () => GameTab, set() {} })
  edition.default(page)
}
