import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The edition for fairs. */
export default (page: Page) => configure(page, { entryURL: 'qev' })
