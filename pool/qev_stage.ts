import type { Page } from '#host/types.ts'
import data_cfg_kestrom from './data/editions/data_cfg_kestrom.ts'
import { entryPage } from './start.ts'

const { imports, default: installEdition } = entryPage(data_cfg_kestrom)

/** The table editors' test play: the store edition without a server, which starts the editor's current file. */
function install(page: Page) {
  installEdition(page)
  page.isDemoStageMode = 1
  page.startDemoStagePath = page.getCookie('QEVPoolPath', 'TAB')
  page.startDemoStageCodeName = page.getCookie('QEVPoolPath', 'TABName')
}

export { imports, install as default }
