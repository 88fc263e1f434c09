import type { FieldBall, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../ixo.ts'
import { blueLine, hotBall } from '../effects.ts'
import { type FieldListener, FieldLogic } from '../fieldLogic.ts'
import { cellOf } from '../pieces.ts'

const SIDE = 7
const MIN_COLOURS = 3
const MIN_CHAIN = 3
/** Ticks from one pop to the next. `FILL_TICKS` pass from the last one to the refill. */
const POP_TICKS = 5
const FILL_TICKS = 15
/** A new ball starts this far from its cell for each ball that its column lacks, and for three more. */
const FILL_DISTANCE = 1.6
const GROW_TICKS = 30
const CENTRE: V3 = [0, 0, 0]

interface GridListener extends FieldListener {
  /** Called when the grid is full again. */
  OnGridFill(): void
}
/** A ball of the chain. */
interface Link {
  ball: FieldBall
  /** Ends the ball's glow, and its line to the ball before it. */
  unmark(): void
}

const touches = (a: FieldBall, b: FieldBall) =>
  Math.abs(a.getGridX() - b.getGridX()) <= 1 && Math.abs(a.getGridY() - b.getGridY()) <= 1

/** The pop grid: a chain of one colour pops when it can grow no further. It has no score and no end. */
class lgcPux extends FieldLogic {
  readonly name = 'lgcPux'
  protected readonly advance = { front: 34, to: 34 }
  puxUI: GridListener | null = null
  #chain: Link[] = []

  protected get playState() {
    return this.puxUI
  }
  /** The balls of the chain, in the order in which they were touched. */
  get hotBalls() {
    return this.#chain.map(link => link.ball)
  }

  protected override layTable() {
    const { puzMap, rule } = this
    if (rule.map) {
      this.layMap(rule.map, false)
      return
    }
    for (let line = 0; line < SIDE; line++) {
      puzMap.addLineWithBalls(Array.from({ length: SIDE }, () => this.#anyOf(this.#firstColours)))
    }
    puzMap.addLineWithBalls([])
  }
  get #firstColours() {
    return Math.max(this.rule.colorNum ?? 0, MIN_COLOURS)
  }
  #anyOf(colours: number) {
    return cellOf(1 + this.draw(colours))
  }

  /** Handles a touched ball. Returns 1 when that made the chain pop. A touch that breaks a chain starts none. */
  popBall(ball: FieldBall): 0 | 1 {
    const last = this.hotBalls.at(-1)
    if (this.hotBalls.includes(ball)) return 0
    if (last && (last.puz_color !== ball.puz_color || !touches(last, ball))) {
      this.clearHotBalls()
      return 0
    }
    this.#link(ball, last)
    if (!last || this.#canGrow(ball)) return 0
    if (this.#chain.length < MIN_CHAIN) {
      this.clearHotBalls()
      return 0
    }
    this.popHotBalls()
    return 1
  }
  #link(ball: FieldBall, last?: FieldBall) {
    const { effects } = this.gameEnv
    const runs = [effects.addEffectOn(this.effect(hotBall), ball, CENTRE, CENTRE)]
    if (last) runs.push(effects.addEffectOnAt(this.effect(blueLine), ball, CENTRE, last, CENTRE))
    const tags = runs.map(run => effects.getEffectTag(run))
    const unmark = () => {
      for (const [i, run] of runs.entries()) effects.endEffect(run, tags[i])
    }
    this.#chain.push({ ball, unmark })
  }
  #canGrow(end: FieldBall) {
    const chain = this.hotBalls
    return [-1, 0, 1].some(dx =>
      [-1, 0, 1].some(dy => {
        const ball = this.puzMap.getBallAt(end.getGridX() + dx, end.getGridY() + dy)
        return ball?.puz_color === end.puz_color && !chain.includes(ball)
      }),
    )
  }

  clearHotBalls() {
    for (const { unmark } of this.#chain.splice(0)) unmark()
  }
  popHotBalls() {
    const chain = this.#chain.splice(0)
    chain.forEach(({ ball, unmark }, i) => {
      ball.popOut(1 + POP_TICKS * i)
      this.after(1 + POP_TICKS * i, unmark)
    })
    this.after(FILL_TICKS + POP_TICKS * chain.length, () => this.fillGrid())
  }

  /** Lets the balls settle, and new ones roll in from beyond the far end. */
  fillGrid() {
    const { puzMap, rule } = this
    puzMap.startHoverDrop()
    for (let col = 0; col < SIDE; col++) {
      let missing = 0
      while (missing < SIDE && !puzMap.getBallAt(col, missing)) missing++
      for (let line = 0; line < missing; line++) {
        const cell = this.#anyOf(rule.newColorNum || this.#firstColours)
        if (cell) rollIn(puzMap.initBallAt(col, line, cell), (missing + 3) * FILL_DISTANCE)
      }
    }
    this.puxUI?.OnGridFill()
  }
}

function rollIn(ball: FieldBall, distance: number) {
  const [x, y, z] = ball.getPos()
  ball.resetPose([x - distance, y, z])
  const grow = ball.getBodyNode()?.newAni({ type: 'tmfx', mode: 'scale' })
  grow?.setCurValue([0.7, 0.7, 0.7])
  grow?.startAni(3, [1, 1, 1], GROW_TICKS)
}

declare module '../../ixo.ts' {
  interface Ixo {
    lgcPux: lgcPux
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcPux', new lgcPux(ixo))
