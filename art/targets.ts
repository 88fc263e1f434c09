import { fonts } from './fonts/fonts.ts'
import { surfaces } from './mesh/index.ts'
import { people } from './people/index.ts'
import { invitation } from './people/invitation.ts'
import { sheetTarget } from './sheet.ts'
import { decalTarget } from './sheets/decals.ts'
import { fx } from './sheets/fx.ts'
import { gm } from './sheets/gm.ts'
import { gmXs } from './sheets/gm_xs.ts'
import { ixoui } from './sheets/ixoui.ts'
import { lettering } from './sheets/lettering.ts'
import { marks } from './sheets/marks.ts'
import { medalTarget } from './sheets/medals.ts'
import { menus } from './sheets/menus.ts'
import { pictures } from './sheets/pictures.ts'
import { pzgm } from './sheets/pzgm.ts'
import { stagePictures } from './sheets/stages.ts'
import { ui } from './sheets/ui.ts'
import { uixs } from './sheets/uixs.ts'
import { music, sounds } from './sound/index.ts'
import type { Target } from './target.ts'

/** Everything that `npm run art` builds. Whoever makes a new kind of art adds its module here. */
export const targets: Target[] = [
  surfaces,
  fonts,
  sheetTarget('ui', ui),
  sheetTarget('uixs', uixs),
  sheetTarget('ixoui', ixoui),
  sheetTarget('gm_xs', gmXs),
  sheetTarget('pzgm', pzgm),
  sheetTarget('fx', fx),
  sheetTarget('gm', gm),
  sheetTarget('lettering', ...lettering),
  sheetTarget('marks', ...marks),
  sheetTarget('menus', ...menus),
  decalTarget,
  medalTarget,
  pictures,
  stagePictures,
  sounds,
  music,
  ...people,
  invitation,
]
