import data_cfg from './data/editions/data_cfg.ts'
import { entryPage } from './start.ts'

/** The main edition for pool alone, which always aims by pulling. */
const { imports, default: install } = entryPage(data_cfg, true)

export { imports, install as default }
