import type { JsonRecord } from '#protocol/check.ts'
import type { ServerContext } from '../context.ts'
import { award } from '../medals.ts'
import { shotMedals } from '../room/medals.ts'
import { MAX_POTTED, readTable, type Table } from '../room/plausible.ts'
import type { Match } from '../store/matches.ts'

const objects = ({ balls }: Table) => [...balls].filter(ball => ball > 0)
function count(state: JsonRecord, name: string) {
  const value = state[name]
  return typeof value === 'number' ? value : 0
}

interface Stroke {
  /** State before the stroke. For the first table it lists no balls, since its only ball follows from the seed. */
  before: JsonRecord
  after: JsonRecord
}

function lying(state: JsonRecord): number[] {
  const table = readTable(state)
  return table ? objects(table) : [1]
}

/** Object balls that a stroke has potted. When the next table has been laid out, that is all of them. */
function taken({ before, after }: Stroke): number[] {
  const all = lying(before)
  if (count(after, 'curTabSet') > count(before, 'curTabSet')) return all
  const is = readTable(after)
  return all.filter(ball => !is?.balls.has(ball))
}

/**
 * Within a table no ball comes back. Each table has one ball more than the last, up to 15; after the last it is empty.
 */
function isPlausibleLayout({ before, after }: Stroke, roundNum: number): boolean {
  const table = readTable(after)
  if (!table?.balls.has(0)) return false
  const balls = objects(table)
  const set = count(after, 'curTabSet')
  const step = set - count(before, 'curTabSet')
  if (step === 0) return balls.length > 0 && balls.every(ball => lying(before).includes(ball))
  const size = set < roundNum ? Math.min(set + 1, 15) : 0
  return step === 1 && set <= roundNum && balls.length === size && balls.every(ball => ball <= size)
}

/** Whether a stroke in a contest of `roundNum` tables can bring this score, and then end the game or not. */
export function isPlausibleStroke(
  stroke: Stroke,
  end: { score: number; gameEnd: 0 | 1; roundNum: number; hasStroke: boolean; hadSecondChance: boolean },
): boolean {
  const { before, after } = stroke
  const rise = end.score - count(before, 'score')
  const balls = taken(stroke).length
  if (!isPlausibleLayout(stroke, end.roundNum) || balls > (end.hasStroke ? MAX_POTTED : 0)) return false
  if (!Number.isInteger(end.score) || after.score !== end.score) return false
  if (rise < 0 || rise > (balls === 0 ? 0 : 35 * balls + 10)) return false
  if (after.curTabSet === end.roundNum) return end.gameEnd === 1
  if (after.cheated) return !end.hadSecondChance
  return balls > 0 || end.gameEnd === 1
}

/** What a stroke changes in the match: the count of strokes with a golden ball, and the use of the second chance. */
export function noteStroke({ golden, cheated }: Match, stroke: Stroke): Pick<Match, 'golden' | 'cheated'> {
  const gold = readTable(stroke.before)?.gold
  const isGolden = gold !== undefined && taken(stroke).some(ball => gold.has(ball))
  return { golden: golden + (isGolden ? 1 : 0), cheated: stroke.after.cheated ? 1 : cheated }
}

/** Gives the medals for a finished contest game. `last` is the final state of its table. */
export function awardContest(context: ServerContext, match: Match, last: JsonRecord) {
  const { golden } = match
  const isWon = count(last, 'curTabSet') === match.rule.roundNum
  award(context, match.users[0], {
    ...shotMedals(last, 0, match.round),
    ...(isWon && { [`prixMaster${'DWM'.indexOf(match.tag[0]) + 1}`]: 1 }),
    ...Object.fromEntries(
      [5, 10, 20].flatMap((limit, i) => (golden >= limit ? [[`goldMaster${i + 1}`, 1]] : [])),
    ),
  })
}
