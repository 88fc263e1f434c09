import type { CoinLayout } from '#pool/data/dlc/coinLayout.ts'
import { openCoinTable } from '../coins/fixture.ts'
import { LineSearch } from './search.ts'
import type { Line, Solver } from './stages.ts'

/** Attempts at a line without a flaw, before one with a flaw will do. */
const ATTEMPTS = 8
/** Ticks of waiting that are tried where coins move: two turns of the slowest circle. */
const WAITS = Array.from({ length: 80 }, (_, i) => 8 * i)

/** Searches coin tables on the bare physics, and takes only lines that the real rules confirm. */
export async function openCoinSolver(): Promise<Solver> {
  const table = await openCoinTable()
  const { logic } = table

  function wins(rule: CoinLayout, { strokes, flaw }: Line) {
    if (rule.isOST && strokes.length > 1) return false
    table.start({ rule })
    let isOver = false
    for (const stroke of strokes) {
      const { gameEnd, shotScore = 0 } = table.shoot(stroke)
      if (shotScore <= 0) return false
      isOver = !!gameEnd
    }
    return isOver && (flaw === 'coins' || logic.curCoin === logic.totalCoin)
  }

  function attempt(rule: CoinLayout, flaw: Line['flaw'], seed: number, rounds: number) {
    const [first, ...others] = new LineSearch(rule, flaw, seed).find(rounds) ?? []
    if (!first) return undefined
    const timed = rule.coins?.some(({ mover }) => mover) ? WAITS.map(wait => ({ ...first, wait })) : [first]
    return timed.map(stroke => ({ strokes: [stroke, ...others], flaw })).find(line => wins(rule, line))
  }

  return {
    wins: ({ rule = {} }, line) => wins(rule, line),
    search({ rule = {} }, effort) {
      for (const flaw of [undefined, 'aim', 'coins'] as const)
        for (let n = 0; n < (flaw ? 2 : ATTEMPTS) * effort; n++) {
          const line = attempt(rule, flaw, 7919 * (n + 1) + effort, 1 + Math.min(n, 3))
          if (line) return line
        }
      return null
    },
  }
}
