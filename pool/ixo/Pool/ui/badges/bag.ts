import type { Bages } from '../../game/rules/types.ts'

/** Badges of a game by their code: how often each was earned, or 0. They are shown in the order of their keys. */
export type BageBag = Record<string, number>

type Steps = Readonly<Record<string, number>>

const flag = (on: unknown) => (on ? 1 : 0)
const count = (value = 0) => Math.max(value, 0)
const each = (steps: Steps, test: (from: number, to: number) => boolean): BageBag => {
  const list = Object.entries(steps)
  return Object.fromEntries(
    list.map(([code, from], i) => [code, flag(test(from, list[i + 1]?.[1] ?? Infinity))]),
  )
}
/** For badges where a higher step includes all lower ones. */
const atLeast = (value = 0, steps: Steps) => each(steps, from => value >= from)
/** For badges where only the highest step counts. */
const highest = (value = 0, steps: Steps) => each(steps, (from, to) => value >= from && value < to)
export const exactly = (value: number, steps: Steps) => each(steps, from => value === from)

/** Turns what the rules have counted for a player into badges. */
export const bagOf = (of: Partial<Bages>, countsBreaks: unknown): BageBag => ({
  ...atLeast(of.maxCombo, { combo3: 3, combo5: 5, combo7: 7, combo10: 10 }),
  powerBall: count(of.powerBall),
  passPot: count(of.passPot),
  wallPot: count(of.wallPot),
  oneShotMoreBalls: count(of.oneShotMoreBalls),
  oneShootWin: flag(of.oneShootWin),
  oneShootWinSnk: flag(of.oneShootWinSnk),
  break2Win: flag(of.break2Win),
  allCoins: flag(of.allCoins),
  newRecord: flag(of.newRecord),
  winSolo8Ball: flag(of.winSolo8Ball),
  winSolo9Ball: flag(of.winSolo9Ball),
  winSoloSnk: flag(of.winSoloSnk),
  stopPot: count(of.stopBall),
  justPot: count(of.justBall),
  shortCut: flag(of.shortCut),
  byOrder: flag(of.byOrder),
  ...atLeast(of.maxBlack, { snkBlack3: 3, snkBlack8: 8, snkBlack15: 15 }),
  ...atLeast(of.powerBall, { speed3: 3, speed5: 5, speed10: 10 }),
  ...highest(of.quickScore, { timeMaster1: 600, timeMaster2: 1000, timeMaster3: 1200 }),
  ...highest(of.quickTime, { fastMaster1: 30, fastMaster2: 45, fastMaster3: 60 }),
  ...atLeast(of.maxGold, { goldMaster1: 5, goldMaster2: 10, goldMaster3: 20 }),
  prixMaster1: flag(of.winPrix === 'D'),
  prixMaster2: flag(of.winPrix === 'W'),
  prixMaster3: flag(of.winPrix === 'M'),
  pveStar3: flag(of.pveStar3),
  pveARStar: flag(of.pveARStar),
  buddyGame8: 0,
  buddyGame9: 0,
  buddyGameSnk: 0,
  ...(countsBreaks ? atLeast(of.maxCueScore, { score50: 50, score100: 100, score147: 147 }) : {}),
})
