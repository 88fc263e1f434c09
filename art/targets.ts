/*
 * Lists what the art build makes and what each result depends on. Sheets share one path: a sheet
 * target wraps its loader in a build function and passes it to the general helper, which adds the
 * common sources. Modules that have a build function of their own go to that helper directly.
 * Loading is put off until a target is built, so listing the targets draws none of these sheets.
 */
import { fonts } from './fonts/fonts.ts'
import { surfaces } from './mesh/index.ts'
import { people } from './people/index.ts'
import { invitation } from './people/invitation.ts'
import { type SheetSource, writeSheet } from './sheet.ts'
import { music, sounds } from './sound/index.ts'
import type { Target } from './target.ts'

/**
 * The target of `sheets/NAME.ts`. These modules draw while they load, so they are imported only to be built.
 * `more` lists what the module imports from outside `draw/` and `text/`.
 */
const drawnTarget = (
  name: string,
  load: () => Promise<Pick<Target, 'build'>>,
  more: string[] = [],
): Target => ({
  name,
  sources: [
    'art/draw',
    'art/text',
    'art/sheet.ts',
    'host/paint/scene/lamps.ts',
    `art/sheets/${name}.ts`,
    ...more,
  ],
  build: async out => (await load()).build(out),
})

function sheetTarget(
  name: string,
  load: () => Promise<SheetSource | SheetSource[]>,
  more?: string[],
): Target {
  const build: Target['build'] = async out => {
    // A module may give one sheet or a list; wrapping and flattening treats both alike. Sheets are
    // written one after another, and a failure stops those that follow.
    for (const sheet of [await load()].flat()) await writeSheet(sheet, out)
  }
  // The loader handed on here only returns the function above; the sheet's module is loaded when
  // that function runs.
  return drawnTarget(name, async () => ({ build }), more)
}

/** Everything that `npm run art` builds, in this order. */
export const targets: Target[] = [
  surfaces,
  fonts,
  sheetTarget('ui', async () => (await import('./sheets/ui.ts')).ui),
  sheetTarget('uixs', async () => (await import('./sheets/uixs.ts')).uixs),
  sheetTarget('ixoui', async () => (await import('./sheets/ixoui.ts')).ixoui),
  sheetTarget('gm_xs', async () => (await import('./sheets/gm_xs.ts')).gmXs),
  sheetTarget('pzgm', async () => (await import('./sheets/pzgm.ts')).pzgm),
  sheetTarget('fx', async () => (await import('./sheets/fx.ts')).fx),
  sheetTarget('gm', async () => (await import('./sheets/gm.ts')).gm, ['art/sheets/gm_xs.ts']),
  sheetTarget('lettering', async () => (await import('./sheets/lettering.ts')).lettering),
  sheetTarget('marks', async () => (await import('./sheets/marks.ts')).marks),
  sheetTarget('menus', async () => (await import('./sheets/menus.ts')).menus),
  drawnTarget('decals', () => import('./sheets/decals.ts')),
  drawnTarget('medals', () => import('./sheets/medals.ts')),
  drawnTarget('pictures', () => import('./sheets/pictures.ts'), ['art/sheets/lettering.ts']),
  drawnTarget('stages', () => import('./sheets/stages.ts'), ['art/mesh']),
  {
    name: 'videos',
    sources: ['art/draw', 'art/text', 'art/video'],
    // Loaded late like the sheets, but with its own sources, as it has no file in the sheets
    // folder.
    build: async out => (await import('./video/index.ts')).build(out),
  },
  drawnTarget('otherEntries', () => import('./sheets/otherEntries.ts')),
  sounds,
  music,
  ...people,
  invitation,
]
