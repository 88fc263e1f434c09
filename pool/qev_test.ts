import data_cfg_test from './data/editions/data_cfg_test.ts'
import { entryPage } from './start.ts'

/** The edition of those who test the game. */
const { imports, default: install } = entryPage(data_cfg_test)

export { imports, install as default }
