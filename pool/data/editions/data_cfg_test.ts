import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The edition of those who test the game and write its bulletins. */
export default (page: Page) => configure(page, { entryURL: 'qev_test', tags: 2, isAdmin: 1 })
