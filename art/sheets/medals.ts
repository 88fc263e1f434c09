/*
 * Draws the medals and writes each as a PNG of 140 by 140 under the folders of the three
 * languages. A table gives each medal its metal and its motif; `build` walks through it, lays the
 * motif over a toothed disc and passes the drawing on with its three paths. Disc and motif take
 * their colours from the same list of stops, so they look like one piece of metal. They also share
 * a centre, which is written down in both places.
 */
import { BRONZE, GOLD, SILVER } from '../draw/colours.ts'
import { coined, type MotifName } from '../draw/motifs.ts'
import { type Graphic, group, round, type Stop } from '../draw/svg.ts'
import { writeImage } from '../sheet.ts'
import type { Output } from '../target.ts'

/**
 * A name added here must get its stops in `METALS` too, as the `Record` type demands an entry for
 * each.
 */
type Metal = 'bronze' | 'silver' | 'gold'
/**
 * Medals of one metal share one list, so nothing may change it in place. `disc` reads the fifth
 * stop for its outlines, so each list needs at least five.
 */
const METALS: Record<Metal, Stop[]> = { bronze: BRONZE, silver: SILVER, gold: GOLD }

/** Medals by the end of their file's name. */
const medals: Record<string, [Metal, MotifName]> = {
  combo3: ['bronze', 'combo3'],
  combo5: ['bronze', 'combo5'],
  combo7: ['bronze', 'combo7'],
  combo10: ['silver', 'combo10'],
  powerBall: ['bronze', 'fast'],
  passPot: ['bronze', 'pass'],
  wallPot: ['silver', 'bounce'],
  oneShotMoreBalls: ['silver', 'twoIn'],
  oneShootWin: ['silver', 'cleared'],
  oneShootWinSnk: ['gold', 'clearedSnooker'],
  break2Win: ['silver', 'burst'],
  score50: ['silver', 'fifty'],
  score100: ['gold', 'hundred'],
  score147: ['gold', 'flames147'],
  winSolo8Ball: ['silver', 'eight'],
  winSolo9Ball: ['silver', 'nine'],
  winSoloSnk: ['gold', 'snooker'],
  justPot: ['bronze', 'straight'],
  stopPot: ['silver', 'lip'],
  shortCut: ['silver', 'shortcut'],
  byOrder: ['gold', 'order'],
  snkBlack3: ['silver', 'blacks3'],
  snkBlack8: ['silver', 'blacks8'],
  snkBlack15: ['gold', 'blacks15'],
  speed3: ['bronze', 'speedLow'],
  speed5: ['silver', 'speedMiddle'],
  speed10: ['gold', 'speedFull'],
  timeMaster1: ['bronze', 'watch'],
  timeMaster2: ['silver', 'watch'],
  timeMaster3: ['gold', 'watch'],
  fastMaster1: ['bronze', 'glass'],
  fastMaster2: ['silver', 'glass'],
  fastMaster3: ['gold', 'glass'],
  goldMaster1: ['gold', 'power5'],
  goldMaster2: ['gold', 'power10'],
  goldMaster3: ['gold', 'power20'],
  prixMaster1: ['silver', 'sunTable'],
  prixMaster2: ['gold', 'weekTable'],
  prixMaster3: ['gold', 'moonTable'],
  allCoins: ['silver', 'coins'],
  newRecord: ['silver', 'record'],
  pveStar3: ['silver', 'stars3'],
  pveStar50: ['gold', 'stars50'],
  pveStar150: ['gold', 'stars150'],
  pveStar300: ['gold', 'stars300'],
  winCombo3: ['silver', 'cup3'],
  winCombo5: ['gold', 'cup5'],
  winCombo10: ['gold', 'cup10'],
  GeoPos: ['gold', 'pin'],
  PushMsg: ['gold', 'bell'],
  Friend: ['gold', 'friends'],
  oneDay: ['bronze', 'today'],
  buddyGame8: ['silver', 'hands8'],
  buddyGame9: ['silver', 'hands9'],
  buddyGameSnk: ['silver', 'handsRed'],
  DayGold: ['gold', 'day1'],
  DaySilver: ['silver', 'day2'],
  DayCopper: ['bronze', 'day3'],
  WeekGold: ['gold', 'week1'],
  WeekSilver: ['silver', 'week2'],
  WeekCopper: ['bronze', 'week3'],
  MonthGold: ['gold', 'month1'],
  MonthSilver: ['silver', 'month2'],
  MonthCopper: ['bronze', 'month3'],
  pveARStar: ['gold', 'phoneStar'],
}

/** Disc of 24 teeth with a background of green enamel, on two red ribbons. */
const disc = (metal: Stop[]): Graphic => {
  // Centre and radius. The disc reaches from 4 to 116 in height, which leaves the lower part of
  // the picture to the ribbons. `build` puts the motif at 70, 60 as well; move both together.
  const [x, y, r] = [70, 60, 56]
  // Two points for each tooth, a tip and a gap, so 48 points a twenty-fourth of a half turn apart
  // close the circle.
  const teeth = Array.from({ length: 48 }, (_, i) => {
    // The angle starts at the top and runs clockwise: point 0 is at 70, 4 and point 12 at 126, 60.
    const a = (i * Math.PI) / 24
    // Even points are tips at 56, odd ones are gaps at 51.52.
    const far = i % 2 ? r * 0.92 : r
    return `${round(x + far * Math.sin(a))} ${round(y - far * Math.cos(a))}`
  }).join(' ')
  // `side` is -1 or 1 and mirrors the ribbon about the middle. Its upper end starts behind the
  // disc, and the point at 127 between 137 and 139 cuts the notch at its tail.
  const ribbon = (side: number) =>
    `M${x + side * 8} 100L${x + side * 42} 92L${x + side * 47} 137L${x + side * 30} 127L${x + side * 14} 139Z`
  return d => {
    const cloth = d.lin([
      [0, '#7C1014'],
      [0.35, '#C0282A'],
      [1, '#8E161A'],
    ])
    // The light spot sits up and to the left of the middle, so the enamel looks domed.
    const enamel = d.rad(
      [
        [0, '#1C8A70'],
        [0.7, '#0C5242'],
        [1, '#063026'],
      ],
      'cx=".45" cy=".35" r=".7"',
    )
    const face = d.lin(metal)
    // The metal's gradient upside down, so that the ring inside the teeth looks sunken. Turning
    // the offsets alone would leave them falling, so the order is turned too: stops at 0, 0.3 and
    // 1 become 0, 0.7 and 1. The copy matters, because `reverse` works in place and the list is
    // shared.
    const back = d.lin([...metal].reverse().map(([o, c]): Stop => [round(1 - o), c]))
    // Painted from back to front: ribbons, a blurred shadow 2.5 units lower, the toothed disc, the
    // ring, the enamel. The ring shows only between the radii 43.68 and 40.32.
    return (
      `<g fill="${cloth}"><path d="${ribbon(-1)}"/><path d="${ribbon(1)}"/></g>` +
      `<polygon points="${teeth}" transform="translate(0 2.5)" opacity=".5" ${d.blur(1.8)}/>` +
      `<polygon points="${teeth}" fill="${face}" stroke="${metal[4][1]}" stroke-width=".8" stroke-linejoin="round"/>` +
      `<circle cx="${x}" cy="${y}" r="${r * 0.78}" fill="${back}"/><circle cx="${x}" cy="${y}" r="${r * 0.72}" fill="${enamel}" stroke="${metal[4][1]}" stroke-width="1.2"/>`
    )
  }
}

/**
 * The keys of `medals` go straight into the file names, so renaming one renames three files.
 */
export async function build(out: Output): Promise<void> {
  for (const [name, [metal, motif]] of Object.entries(medals)) {
    const medal = group(disc(METALS[metal]), coined(motif, 70, 60, 64, METALS[metal], '#04201A'))
    // Nothing is written on them, so the three languages have the same pictures.
    const files = ['cn', 'en', 'tw'].map(lang => `images/medal_${lang}/medal_${name}.png`)
    // One drawing goes to all three paths, such as `images/medal_en/medal_combo3.png`, so it is
    // composed only once for each medal.
    await writeImage(files, 140, 140, medal, out)
  }
}
