import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The store edition. */
export default (page: Page) => configure(page, { entryURL: 'qev_kestrom', tags: 4, tag: 1 })
