/*
 * Turns a table from decal name to motif into one sheet per decal and a small icon of the motif on
 * cloth. The sheets are described when the module loads; build then draws and writes them through
 * the given Output, followed by the icons. The keys become part of file and sprite names, so
 * changing one renames its files.
 */
import { GOLD } from '../draw/colours.ts'
import { coined, type MotifName, stamped } from '../draw/motifs.ts'
import { type Graphic, group } from '../draw/svg.ts'
import { type SheetSource, still, writeImage, writeSheet } from '../sheet.ts'
import type { Output } from '../target.ts'

/** What players can have printed on their table. */
const decals: Record<string, MotifName> = {
  Standard: 'house',
  Combo2: 'combo5',
  PowerBall: 'fast',
  PowerBall2: 'wall',
  PassPot: 'pass',
  PassPot2: 'chain',
  OneShootWin: 'allIn',
  Break2Win: 'burstFlag',
  Score100: 'hundredLaurel',
  WinCombo3: 'cups3',
  WinCombo5: 'cups5',
  WinCombo10: 'cups10',
  PveStar3: 'stars3',
  PveStar50: 'cluster',
  PveStar300: 'night',
  JustPot: 'lip',
  DayGold: 'day1',
  WeekGold: 'week1',
  MonthGold: 'month1',
  SnkBlack8: 'blacks8',
  SpeedMaster: 'comet',
  TimeMaster: 'wings',
  FastMaster: 'glassBolt',
  GoldMaster: 'halo',
  ByOrder: 'spiral',
}

/** In lists the decal lies on a piece of cloth. */
const onCloth = (motif: MotifName): Graphic =>
  group(
    d => {
      const cloth = d.rad(
        [
          [0, '#17876E'],
          [1, '#083F33'],
        ],
        'cx=".4" cy=".3" r=".85"',
      )
      return `<rect x="2" y="2" width="116" height="116" rx="22" fill="${cloth}" stroke="#D9AE62" stroke-opacity=".7" stroke-width="2.5"/>`
    },
    coined(motif, 60, 60, 86, GOLD, '#04201A'),
  )

/**
 * The sprite mark has the same name in each decal's sheet, while the other carries the decal's
 * own. At scale 3 they are 960 and 768 pixels wide, which fits a page of 2048.
 */
const sheetOf = (name: string, motif: MotifName): SheetSource => ({
  file: `ixo/Pool/images/marks/spl_${name}.spl`,
  // On the table a decal is wider than the page.
  scale: 3,
  quality: 30,
  sprites: [
    still('mark', 320, 320, stamped(motif, 160, 160, 318)),
    still(`mark_${name}`, 256, 256, coined(motif, 128, 128, 232, GOLD)),
  ],
})

export const decalSheets = Object.entries(decals).map(([name, motif]) => sheetOf(name, motif))

export async function build(out: Output): Promise<void> {
  // Awaited one by one, so that the large bitmaps of different decals are not in memory together.
  for (const sheet of decalSheets) await writeSheet(sheet, out)
  for (const [name, motif] of Object.entries(decals))
    await writeImage(`ixo/Pool/images/marks/icon_${name}.png`, 120, 120, onCloth(motif), out)
}
