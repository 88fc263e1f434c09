import type { Family } from './forms.ts'
import { sheetFamily } from './sheet.ts'
import { ui } from './sheets/ui.ts'
import { uixs } from './sheets/uixs.ts'

/** Everything that `npm run art` builds. Whoever makes a new kind of art adds its module here. */
export const families: Family[] = [sheetFamily('ui', ui), sheetFamily('uixs', uixs)]
