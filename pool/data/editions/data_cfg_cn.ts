import type { Page } from '#host/types.ts'
import { configure } from './data_cfg.ts'

/** The main edition on servers of its own, without variants. */
export default (page: Page) => configure(page, { entryURL: 'qev' })
