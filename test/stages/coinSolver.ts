import type { StageInfo } from '#pool/data/story/defs.ts'
import type { CoinStage } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import { openCoinTable, type Stroke } from '../coins/fixture.ts'
import { isAllowed } from '../table/locks.ts'
import { pointOf } from './bareTable.ts'
import { LineSearch } from './search.ts'
import type { Line, Solver } from './stages.ts'

/** Attempts at a line without a flaw, before one with a flaw will do. */
const ATTEMPTS = 8
/** Ticks of waiting that are tried where coins move: two turns of the slowest circle. */
const WAITS = Array.from({ length: 80 }, (_, i) => 8 * i)

/** The screen pays it. */
const ALL_COINS_BONUS = 50

const asCoinStage = (info: StageInfo): CoinStage => Object.assign(info, { rule: info.rule ?? {} })

/** Searches coin tables on the bare physics, and takes only lines that the real rules confirm. */
export async function openCoinSolver(): Promise<Solver> {
  const table = await openCoinTable()
  const { logic } = table

  /** With all stars; a line takes no time to aim. */
  function wins(stage: CoinStage, { strokes, flaw }: Line) {
    if (stage.rule.isOST && strokes.length > 1) return false
    table.start(stage)
    let isOver = false
    for (const [n, stroke] of strokes.entries()) {
      if (!isAllowed(logic, stage.rule, stroke, n > 0)) return false
      const { gameEnd, shotScore = 0 } = table.shoot(stroke)
      if (shotScore <= 0) return false
      isOver = !!gameEnd
    }
    if (logic.curCoin === logic.totalCoin) {
      logic.curScore += ALL_COINS_BONUS
      logic.playerBages[0].allCoins = 1
    } else if (flaw !== 'coins') return false
    return isOver && !stage.getWinStar?.().includes(0)
  }

  function attempt(stage: CoinStage, flaw: Line['flaw'], seed: number, rounds: number) {
    const { rule } = stage
    const hasMovers = rule.coins?.some(({ mover }) => mover)
    const replay = (strokes: readonly Stroke[]) => {
      table.start(stage)
      for (const stroke of strokes) table.shoot(stroke)
      const balls = logic.newRndVO.pickUpCue ? [null, ...logic.balls.slice(1)] : logic.balls
      return balls.slice(0, (rule.balls ?? rule.initBalls)?.length).map(pointOf)
    }
    const [first, ...others] =
      new LineSearch(rule, flaw, seed).find(rounds, hasMovers ? undefined : replay) ?? []
    if (!first) return undefined
    const timed = hasMovers ? WAITS.map(wait => ({ ...first, wait })) : [first]
    return timed.map(stroke => ({ strokes: [stroke, ...others], flaw })).find(line => wins(stage, line))
  }

  return {
    wins: (info, line) => wins(asCoinStage(info), line),
    search(info, effort) {
      for (const flaw of [undefined, 'aim', 'coins'] as const)
        for (let n = 0; n < (flaw ? 2 : ATTEMPTS) * effort; n++) {
          const line = attempt(asCoinStage(info), flaw, 7919 * (n + 1) + effort, 1 + Math.min(n, 3))
          if (line) return line
        }
      return null
    },
  }
}
