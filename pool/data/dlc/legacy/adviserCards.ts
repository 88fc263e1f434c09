/*
 * Builds what the player reads about an adviser: a card of styled text runs, the reply when he is
 * tapped, and a short list of his present powers. The card shows how powers change from level to
 * level, while the short list picks the value for the current number of stars. Both read the same
 * powers, in which a plain number holds at all levels and a list has one entry per level, starting
 * with level 1.
 */
import type { Color, TextRun } from '#host/hud/types.ts'
import { cashIcon, END, lineGap, separator, spacer, star, text } from './runs.ts'
import type { Adviser, AdviserView, CardContext, Power } from './types.ts'

/**
 * Indexed by an adviser's `quality`, so a further quality needs a further colour.
 */
const NAME_COLORS: readonly Color[] = [
  [0, 0.8, 0, 1],
  [0, 0.6, 0.8, 1],
  [0.7, 0, 0.8, 1],
]
/**
 * Indexed by the `dizzy` value, best first: 0 is the most accurate, and a list that falls from 3
 * to 1 is an improvement.
 */
const GRADES = ['精准', '优秀', '良好', '一般']
const ABILITY_LINE = { ...END, line_h: 48 }

const grade = (value: number) => GRADES[value]
const times = (value: number) => `${value}次`
const has = (value: number) => (value ? '有' : '无')
const divider = (appEnv: CardContext, line_h = 10, oy = 5) => separator(appEnv, { ox: 0, av: 0, line_h, oy })

/** A star for each level. They overlap more the more there are. */
const levelMark = (level: number) =>
  Array.from({ length: level }, (_, i) => star(i === level - 1 ? 32 : level > 3 ? 12 : 24))

/** A power with its value at each level that changes it. `after` gives what follows the value. */
function byLevel(label: string, power: Power, word: typeof grade, after: (level: number) => string) {
  if (typeof power === 'number') return [text(label + word(power), END)]
  // An entry equal to the one before it is skipped. The first is always kept, since `power[-1]` is
  // undefined. From [2, 2, 1, 1, 1, 0] remain level 1 with 2, level 3 with 1 and level 6 with 0.
  const changes = power.flatMap((value, i) =>
    value === power[i - 1] ? [] : [...levelMark(i + 1), text(`:${word(value)}${after(i + 1)}`)],
  )
  return [text(label, END), lineGap(-20), spacer(30, 48), ...changes, spacer(0, 48, END)]
}

/** A power that an adviser has or lacks, with the level from which he has it. */
function ability(label: string, power: Power, mark = levelMark): TextRun[] {
  if (typeof power === 'number') return [text(label + has(power), ABILITY_LINE)]
  // The search starts at index 1 because a list is taken to begin with 0; an adviser who has the
  // power from the start is given a plain 1. [0, 0, 1] yields index 2, thus level 3. Without a 1
  // the result is -1 + 1 = 0, and only the "无" part appears.
  const level = power.indexOf(1, 1) + 1
  return [text(label), star(), text(':无  '), ...(level ? [...mark(level), text(':有', END)] : [])]
}

function unlocking(bot: Adviser, cash: number): TextRun[] {
  const { name, unlockWinNum, unlockCost } = bot.def
  const condition = `解锁条件：累计战胜${name}${unlockWinNum}次，还差${unlockWinNum - bot.winNum}次。`
  // The line with the missing wins disappears once the adviser can be unlocked, but the price
  // stays. It turns red when the cash falls short; an exact match is enough.
  return [
    ...(bot.isUnlockable() ? [] : [text(condition, END)]),
    text('解锁花费：'),
    text(String(unlockCost), { color: cash >= unlockCost ? [1, 1, 1, 1] : [0.85, 0, 0, 1] }),
    cashIcon({ ow: 32, dw: 48, ox: -8, oy: -2, av: 1, ...END }),
    lineGap(10),
    lineGap(-20),
  ]
}

/** The adviser's card. */
export const botInfoFunc: AdviserView<TextRun[]> = (appEnv, bot, { cash }) => {
  const { name, quality, powerInfo } = bot.def
  const { dizzy, aimNum, idrt, rct, workTimeTxt, restTimeTxt } = powerInfo
  const stars = Array.from({ length: bot.winStar }, () => star())
  // A locked adviser shows his unlock terms where others show their stars, and the powers follow
  // in either case. `rct` gained at level 2 is marked by two stars of default spacing instead of
  // the narrower ones from `levelMark`.
  return [
    text(name, { font: 'c3', color: NAME_COLORS[quality], ah: 1, ...END }),
    ...(bot.locked
      ? [...unlocking(bot, cash), divider(appEnv)]
      : [text('完成度：'), ...stars, spacer(10, 10, END), divider(appEnv, 20, 0)]),
    ...byLevel('准确度：', dizzy, grade, level => (level === 1 ? ' ' : level < 6 ? '  ' : '')),
    divider(appEnv),
    ...byLevel('每场计策数：', aimNum, times, level => (level === 1 ? '，' : '  ')),
    divider(appEnv),
    ...ability('组合打击：', idrt),
    ...ability('翻库救球：', rct, level => (level === 2 ? [star(), star()] : levelMark(level))),
    divider(appEnv),
    text(`在职时间：${workTimeTxt}`),
    text(`，休整时间：${restTimeTxt}`, END),
  ]
}

/** The text of the dialog that opens when the player taps an adviser. */
export const botTalkFunc: AdviserView<string> = (_appEnv, bot, { cash, hiredBot }) => {
  const { name, unlockWinNum, unlockCost } = bot.def
  if (bot.locked) {
    if (!bot.isUnlockable()) return `${name}还未解锁。战胜${unlockWinNum}次后可解锁。`
    return cash >= unlockCost
      ? `${name}还未解锁, 是否现在就解锁？`
      : `${name}的解锁条件已满足，但您还需更多资金才可以解锁。`
  }
  // Runs before the questions about hire and rest, and is reached only by unlocked advisers.
  bot.checkState()
  if (bot.isHired) return `${name}现在是您的军师，目前在职时间还剩${bot.getHireTimeLeft()}。`
  if (bot.isResting()) return `${name}现在正在休整，还需要${bot.getRestTimeLeft()}。`
  const question = `是否立刻指派${name}作为您的军师？`
  if (!hiredBot) return `您现在还没有军师，${question}`
  // The rest time quoted is that of the adviser being replaced, not of the one tapped.
  const { def } = hiredBot
  return `${question}您现在的军师${def.name}将进入休整，休整时间${def.powerInfo.restTimeTxt}。`
}

/** The powers of the player's present adviser. One without stars has those of the first level. */
export const curBotFunc: AdviserView<TextRun[]> = (_appEnv, bot) => {
  const { dizzy, aimNum, idrt, rct } = bot.def.powerInfo
  // Level n sits at index n - 1, and the maximum keeps zero stars from reading index -1. With 4
  // stars [1, 2, 2, 3, 3, 5] gives 3, and with none it gives 1.
  const now = (power: Power) => (typeof power === 'number' ? power : power[Math.max(bot.winStar, 1) - 1])
  return [
    { t: `准确度：${grade(now(dizzy))}`, ...END },
    { t: `每场计策数：${times(now(aimNum))}`, ...END },
    { t: `组合打击：${has(now(idrt))}`, ...ABILITY_LINE },
    { t: `翻库救球：${has(now(rct))}`, ...ABILITY_LINE },
    { t: `时间剩余：${bot.getHireTimeLeft()}` },
  ].map(run => ({ ...run, av: 1 }))
}
