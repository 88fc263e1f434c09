import type { Reward } from './records.ts'

/** What unlocks each table decal: a medal that was won `num` times. "Standard" is open to everybody. */
export const decals: Readonly<Record<string, readonly [medal: string, num: number]>> = {
  Combo2: ['combo5', 20],
  PowerBall: ['powerBall', 10],
  PowerBall2: ['powerBall', 100],
  PassPot: ['passPot', 10],
  PassPot2: ['passPot', 100],
  OneShootWin: ['oneShootWin', 5],
  Break2Win: ['break2Win', 5],
  Score100: ['score100', 1],
  WinCombo3: ['winCombo3', 5],
  WinCombo5: ['winCombo5', 5],
  WinCombo10: ['winCombo10', 5],
  PveStar3: ['pveStar3', 2],
  PveStar50: ['pveStar50', 1],
  PveStar300: ['pveStar300', 1],
  JustPot: ['justPot', 10],
  DayGold: ['DayGold', 1],
  WeekGold: ['WeekGold', 1],
  MonthGold: ['MonthGold', 1],
  SnkBlack8: ['snkBlack8', 1],
  SpeedMaster: ['speed10', 1],
  TimeMaster: ['timeMaster3', 1],
  FastMaster: ['fastMaster3', 1],
  GoldMaster: ['goldMaster3', 1],
  ByOrder: ['byOrder', 1],
}

export type SignInReward = Pick<Reward, 'type' | 'num'>

/** The reward of each day in a sign-in period. */
export const signInDays: readonly SignInReward[] = [
  ...[50, 100, 150, 200, 250, 300].map(num => ({ type: 'chip' as const, num })),
  { type: 'gem', num: 5 },
]
/** Extra gems for signing in on `day` days of one month. */
export const signInMonth: readonly { day: number; gem: number }[] = [
  { day: 7, gem: 5 },
  { day: 14, gem: 10 },
  { day: 21, gem: 20 },
]
