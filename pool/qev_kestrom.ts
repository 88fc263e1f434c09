/*
 * Joins the store edition's settings to the start in `entryPage`.
 */
import data_cfg_kestrom from './data/editions/data_cfg_kestrom.ts'
import { entryPage } from './start.ts'

/** The store edition. */
const { imports, default: install } = entryPage(data_cfg_kestrom)

export { imports, install as default }
