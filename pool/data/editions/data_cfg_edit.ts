import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The edition of those who design tables. */
export default (page: Page) => configure(page, { entryURL: 'qev_test', tags: 4, isAdmin: 1, bTest: 1 })
