import { seededRandom } from '#host/physics/fixture/strokes.ts'
import type { CoinLayout } from '#pool/data/dlc/coinLayout.ts'
import type { CueStroke } from '../table/shotRun.ts'
import { BareTable, type Outcome, type Position } from './bareTable.ts'
import type { Line } from './stages.ts'
import { Strokes } from './strokes.ts'

/** A stroke must do the same when its aim is off by these angles: it has 0.2 degrees of room. */
const AIM_ERRORS = [0.1, -0.1, 0.05, -0.05].map(degrees => (degrees * Math.PI) / 180)
/** Strokes that one round invents, then derives from its best ones. */
const INVENTED = 120
const VARIED = 240
const PARENTS = 4

interface Shot {
  stroke: CueStroke
  outcome: Outcome
  /** Grows with every pot and coin, and with every near miss. */
  value: number
}

const objectBalls = ({ balls }: Position) => balls.slice(1).filter(ball => ball !== null)
const nearness = (miss: number) => 0.7 / (1 + Math.max(0, miss - 1) / 2)

/** Looks for a line on the bare physics: each stroke by a small evolution, one after the other without a miss. */
export class LineSearch {
  readonly table: BareTable
  readonly #strokes: Strokes

  /** `flaw` is what the line may have. */
  constructor(
    readonly layout: CoinLayout,
    readonly flaw: Line['flaw'],
    seed: number,
  ) {
    const hasObstacles = !!layout.eWalls || !!layout.coins?.some(({ bomb, block }) => bomb || block)
    this.table = new BareTable(layout)
    this.#strokes = new Strokes(layout, seededRandom(seed), hasObstacles)
  }

  /**
   * One attempt; `rounds` tells how hard it tries for each stroke. `replay` says where the real table has the balls after
   * some strokes: over a long line the two would drift apart.
   */
  find(rounds: number, replay?: (strokes: readonly CueStroke[]) => Position['balls']): CueStroke[] | null {
    const strokes: CueStroke[] = []
    const positions = [this.table.start]
    let undos = 0
    while (objectBalls(positions[strokes.length]).length) {
      const shot = this.#bestShot(positions[strokes.length], rounds)
      if (shot) {
        strokes.push(shot.stroke)
        positions[strokes.length] = { ...shot.outcome, balls: replay?.(strokes) ?? shot.outcome.balls }
      } else if (++undos > 2 * (strokes.length - 3)) return null
      // A long line is too dear to give up at its first dead end.
      else strokes.pop()
    }
    return strokes
  }

  #bestShot(position: Position, rounds: number) {
    const [cue] = position.balls
    if (!cue) return null
    const targets = objectBalls(position)
    const isLast = this.layout.isOST || targets.length === 1
    let best: Shot | null = null
    for (let round = 0; round < (isLast ? 3 * rounds : rounds); round++) {
      const parents: Shot[] = []
      for (let n = 0; n < INVENTED + VARIED; n++) {
        const stroke =
          n < INVENTED ? this.#strokes.invent(cue, targets) : this.#strokes.vary(parents[n % PARENTS].stroke)
        const shot = this.#play(position, stroke)
        parents.push(shot)
        parents.sort((a, b) => b.value - a.value || (a === shot ? -1 : 1)).splice(PARENTS)
        if (best && shot.value <= best.value) continue
        if (!this.#advances(position, shot.outcome) || !this.#hasRoom(position, shot)) continue
        best = shot
        if (isLast || !shot.outcome.coins) return best
      }
    }
    return best
  }

  #play(position: Position, stroke: CueStroke): Shot {
    const outcome = this.table.shoot(position, stroke)
    const pots = outcome.pocketMisses.flatMap((miss, i) =>
      i && position.balls[i] ? (outcome.balls[i] ? nearness(miss) : 1) : [],
    )
    // Among many coins, near misses must not outweigh a coin that is taken.
    const nearShare = Math.min(1, 3 / outcome.coinMisses.length)
    const coins = outcome.coinMisses.map((miss, i) =>
      outcome.coins & (1 << i) ? nearShare * nearness(miss) : 1,
    )
    const sum = (values: number[]) => values.reduce((a, b) => a + b, 0)
    const extraPots = Math.max(pots.filter(pot => pot === 1).length - 1, 0)
    // Over several shots one pot is enough: the other balls are needed for the other coins.
    const potValue = this.layout.isOST ? sum(pots) : Math.max(...pots) - 0.2 * extraPots
    const coinValue = this.flaw === 'coins' ? 0 : sum(coins)
    return { stroke, outcome, value: outcome.isFoul ? -1 : (3 + coins.length / 2) * potValue + coinValue }
  }

  /** It pots without a foul, and when it ends the stage or has to, it leaves nothing behind. */
  #advances(before: Position, after: Outcome) {
    const left = objectBalls(after).length
    if (after.isFoul || left === objectBalls(before).length) return false
    return left ? !this.layout.isOST : !after.coins || this.flaw === 'coins'
  }

  #hasRoom(position: Position, { stroke, outcome }: Shot) {
    return (
      this.flaw === 'aim' ||
      AIM_ERRORS.every(error => {
        const other = this.table.shoot(position, { ...stroke, angle: stroke.angle + error })
        const sameCoins = other.coins === outcome.coins || this.flaw === 'coins'
        return !other.isFoul && sameCoins && other.balls.every((ball, i) => !ball === !outcome.balls[i])
      })
    )
  }
}
