import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The test edition on a server of one's own machine. */
export default (page: Page) => configure(page, { entryURL: 'qev_test', tags: 4, tag: 1, isAdmin: 1 })
