/*
 * Builds an entry page whose aiming depends on `RandomVersion`.
 */
import data_cfg from './data/editions/data_cfg.ts'
import { entryPage } from './start.ts'

/** The main edition. */
const { imports, default: install } = entryPage(data_cfg)

export { imports, install as default }
