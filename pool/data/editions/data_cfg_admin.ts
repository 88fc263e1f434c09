import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The main edition for those who write its bulletins. */
export default (page: Page) => configure(page, { entryURL: 'qev', isAdmin: 1 })
