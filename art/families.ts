import { fonts } from './fonts/fonts.ts'
import type { Family } from './forms.ts'
import { surfaces } from './mesh/index.ts'
import { people } from './people/index.ts'
import { invitation } from './people/invitation.ts'
import { sheetFamily } from './sheet.ts'
import { decalFamily } from './sheets/decals.ts'
import { fx } from './sheets/fx.ts'
import { gm } from './sheets/gm.ts'
import { gmXs } from './sheets/gm_xs.ts'
import { ixoui } from './sheets/ixoui.ts'
import { lettering } from './sheets/lettering.ts'
import { marks } from './sheets/marks.ts'
import { medalFamily } from './sheets/medals.ts'
import { menus } from './sheets/menus.ts'
import { pictures } from './sheets/pictures.ts'
import { pzgm } from './sheets/pzgm.ts'
import { stagePictures } from './sheets/stages.ts'
import { ui } from './sheets/ui.ts'
import { uixs } from './sheets/uixs.ts'
import { music, sounds } from './sound/index.ts'

/** Everything that `npm run art` builds. Whoever makes a new kind of art adds its module here. */
export const families: Family[] = [
  surfaces,
  fonts,
  sheetFamily('ui', ui),
  sheetFamily('uixs', uixs),
  sheetFamily('ixoui', ixoui),
  sheetFamily('gm_xs', gmXs),
  sheetFamily('pzgm', pzgm),
  sheetFamily('fx', fx),
  sheetFamily('gm', gm),
  sheetFamily('lettering', ...lettering),
  sheetFamily('marks', ...marks),
  sheetFamily('menus', ...menus),
  decalFamily,
  medalFamily,
  pictures,
  stagePictures,
  sounds,
  music,
  ...people,
  invitation,
]
