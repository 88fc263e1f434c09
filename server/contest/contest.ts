import type { RankEntry } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { award } from '../medals.ts'
import { give } from '../rewards.ts'
import type { Contest, ContestType } from '../store/contests.ts'
import type { Match } from '../store/matches.ts'
import { two } from '../time.ts'
import { locOf } from '../views.ts'

interface Terms {
  roundNum: number
  /** Free tries a day. Each further one costs `ticket` gems. */
  freePlay: number
  ticket: number
  /** Gems for places 1, 2, 3, and 4 to 10. `consolationPrize`: for others with more than half of the best score. */
  prizes: [number, number, number, number]
  consolationPrize: number
  title: string
  medal: string
}

export const terms: Record<ContestType, Terms> = {
  day: {
    roundNum: 10,
    freePlay: 3,
    ticket: 5,
    prizes: [50, 30, 20, 10],
    consolationPrize: 5,
    title: '每日挑战',
    medal: 'Day',
  },
  week: {
    roundNum: 12,
    freePlay: 3,
    ticket: 10,
    prizes: [100, 60, 40, 20],
    consolationPrize: 10,
    title: '周大奖赛挑战',
    medal: 'Week',
  },
  month: {
    roundNum: 15,
    freePlay: 3,
    ticket: 20,
    prizes: [300, 200, 100, 50],
    consolationPrize: 20,
    title: '月超级大奖赛挑战',
    medal: 'Month',
  },
}

/** Players who get their prizes in one transaction. */
const PAID_AT_ONCE = 100

export const isContestType = (name: string): name is ContestType => Object.hasOwn(terms, name)
/** The day, the week from Monday or the calendar month in which a time lies. */
export function periodOf(type: ContestType, time: number): { tag: string; begin: number; end: number } {
  const date = new Date(time)
  const [year, month, day] = [date.getFullYear(), date.getMonth(), date.getDate()]
  if (type === 'month') {
    const [begin, end] = [new Date(year, month), new Date(year, month + 1)]
    return { tag: `M${year}${two(month + 1)}`, begin: +begin, end: +end }
  }
  const first = type === 'week' ? day - ((date.getDay() + 6) % 7) : day
  const [begin, end] = [
    new Date(year, month, first),
    new Date(year, month, first + (type === 'week' ? 7 : 1)),
  ]
  const name = `${begin.getFullYear()}${two(begin.getMonth() + 1)}${two(begin.getDate())}`
  return { tag: `${type === 'week' ? 'W' : 'D'}${name}`, begin: +begin, end: +end }
}

/** The running contest of this type, created at its first use. Its random table is the same for everybody. */
export function current(context: ServerContext, type: ContestType): Contest {
  const { contests } = context.store
  const period = periodOf(type, context.now())
  const known = contests.get(period.tag)
  if (known) return known
  const rule = {
    mode: 'Dpa',
    aimAid: 2,
    uiIXO: 'Pool' as const,
    freeMaster: 0,
    roundNum: terms[type].roundNum,
    roundSeed: 1 + context.settings.randomInt(65_535),
  }
  const contest = { ...period, type, rule, settled: 0 }
  contests.add(contest)
  return contest
}

/**
 * Enters a player's total score into the rankings, and returns his places. Special ranks for his screen: -1 for no
 * points, -2 for no more than his best game, -3 when the contest is over.
 */
export function enterScore(
  context: ServerContext,
  match: Match,
  score: number,
): { rank: number; rank_loc?: number } {
  const { contests, users } = context.store
  const { tag, id } = match
  const [userId] = match.users
  const contest = contests.get(tag)
  if (score === 0) return { rank: -1 }
  if (!contest || context.now() >= contest.end) return { rank: -3 }
  const best = contests.best(tag, userId)
  if (best && best.gameId !== id && best.score >= score) return { rank: -2 }
  const entry =
    best && best.score >= score
      ? best
      : { userId, score, gameId: id, loc: locOf(users.getOrThrow(userId)), time: context.store.uniqueTime() }
  if (entry !== best) contests.setBest(tag, entry)
  const rank = contests.place(tag, entry, 'world')
  return entry.loc === 'World' ? { rank } : { rank, rank_loc: contests.place(tag, entry, 'region') }
}

/**
 * Pays prizes to the next players in the ranking of a finished contest: to each only the highest that he has earned.
 * Returns how many players it has looked at.
 */
export function payPrizes(context: ServerContext, tag: string): number {
  const { contests } = context.store
  const { type, settled } = contests.get(tag)!
  const { prizes, consolationPrize, title, medal } = terms[type]
  const highest = contests.ranks(tag, 1)[0]?.score
  /** Places of each region's first three players within their region, by player. */
  const locals = new Map<string, number>()
  for (const loc of contests.regions(tag, 10))
    for (const [i, { userId }] of contests.ranks(tag, 3, loc).entries()) locals.set(userId, i + 1)

  const win = ({ userId }: RankEntry, gem: number, rank: number, loc?: string) =>
    give(context, userId, {
      title: `${title}大奖`,
      rewards: [{ type: 'gem', num: gem }],
      days: 30,
      infoEx: { code: '挑战大奖', rank, gem, ...(loc && { loc }) },
    })
  const pay = (entry: RankEntry, i: number) => {
    const { userId, loc, score } = entry
    const local = locals.get(userId)
    if (i < 10) win(entry, prizes[Math.min(i, 3)], i + 1)
    else if (local) win(entry, prizes[3], local, loc)
    else if (score > highest / 2) {
      give(context, userId, {
        title: `${title}参与奖`,
        rewards: [{ type: 'gem', num: consolationPrize }],
        days: 30,
        infoEx: { code: '参与奖', gem: consolationPrize },
      })
    }
    const metal = ['Gold', 'Silver', 'Copper'][i]
    if (metal) award(context, userId, { [`${medal}${metal}`]: 1 })
  }
  const paid = -settled
  const next = contests.ranks(tag, PAID_AT_ONCE, undefined, paid)
  for (const [i, entry] of next.entries()) pay(entry, paid + i)
  contests.setSettled(tag, next.length === 0 ? 1 : -(paid + next.length))
  return next.length
}
