import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The edition of the developers: with the table editors, and always with the newest files. */
export default (page: Page) => configure(page, { entryURL: 'qev_test', bTest: 1, bDevTest: 1 })
