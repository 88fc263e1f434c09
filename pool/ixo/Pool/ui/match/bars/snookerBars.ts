import type { Item } from '#host/hud/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import { type BallBars, type BarItems, ballIcon, dim, isWide } from './ballBars.ts'

const REDS = 15
/** Balls 16 to 21 are the colours that count 2 to 7. */
const COLOR_SHIFT = 14

/** What the bars read of snooker rules. */
interface SnookerLogic extends RuleLogic {
  readonly st_hitRedBall: number
  readonly st_finColorBall: number
  readonly playerScores: readonly number[]
  readonly curCueScore: number
  getRedBallNum(): number
  getScoreLeft(): number
}

/** The reds or the colours, and both players' scores. A snooker mode sets it as `createBallBars`. */
export class SnookerBars implements BallBars {
  #reds: { box: Item; balls: readonly Item[] } | null = null
  #colors: { box: Item; balls: Readonly<Record<number, Item>> } | null = null
  /** How many reds are dimmed. */
  #dropped = 0
  readonly #wide: boolean

  constructor(
    readonly ixo: Ixo,
    readonly logic: SnookerLogic,
    readonly bars: BarItems,
  ) {
    this.#wide = isWide(ixo)
  }

  /** `value`: 1 red, 2 to 7 the colours. */
  cssSnkBall([x, y]: readonly number[], value: number) {
    return ballIcon(this.#wide ? 30 : 24, [x, y - (this.#wide ? 5 : 8), 0], `img_ballsnk_0${value}`)
  }

  show() {
    const { boxAllBall, boxLBalls, boxRBalls } = this.bars
    this.#mark(boxAllBall)
    boxAllBall.setDisplay(1)
    boxLBalls.setDisplay(0)
    boxRBalls.setDisplay(0)
  }
  /** The last shot counts towards the scores. */
  showFinal() {
    this.show()
  }

  #mark(bar: Item) {
    const { logic } = this
    const reds = this.#reds ?? this.#fillReds(bar)
    const colors = this.#colors ?? this.#fillColors(bar)
    const { curState, balls } = logic
    const redDue = curState === logic.st_hitRedBall
    reds.box.setDisplay(redDue ? 1 : 0)
    colors.box.setDisplay(redDue ? 0 : 1)
    if (redDue) {
      // They stand for no particular ball.
      this.#dropped = REDS - logic.getRedBallNum()
      for (const [i, red] of reds.balls.entries()) dim(red, i < this.#dropped)
    } else {
      const inOrder = curState === logic.st_finColorBall
      const dropped = (value: number) => balls[value + COLOR_SHIFT]?.dropped
      const due = [2, 3, 4, 5, 6, 7].find(value => !dropped(value))
      for (const [value, item] of Object.entries(colors.balls))
        dim(item, inOrder ? Number(value) !== due : dropped(Number(value)))
    }
    this.#showScore(logic)
  }
  #fillReds(bar: Item) {
    const box = bar.appendNewChild({})
    const step = this.#wide ? 30 : 24
    const balls = Array.from({ length: REDS }, (_, i) =>
      box.appendNewChild(this.cssSnkBall([(i - 7) * step, 0], 1)),
    )
    this.bars.topBox.hudScore.setDisplay(1)
    this.#reds = { box, balls }
    return this.#reds
  }
  #fillColors(bar: Item) {
    const box = bar.appendNewChild({})
    const step = this.#wide ? 30 : 24
    const balls: Record<number, Item> = {}
    for (let value = 2; value <= 7; value++)
      balls[value] = box.appendNewChild(this.cssSnkBall([(value - 5) * step, 0], value))
    this.#colors = { box, balls }
    return this.#colors
  }
  #showScore(logic: SnookerLogic) {
    const { txtScore1, txtScore2, txtSubScore1, txtSubScore2 } = this.bars.topBox
    const { snooker } = this.ixo.txtLib
    const [own, other] = logic.curPlayerIdx ? [txtSubScore2, txtSubScore1] : [txtSubScore1, txtSubScore2]
    txtScore1.setText(logic.playerScores[0])
    txtScore2.setText(logic.playerScores[1])
    own.setText(snooker.单杆分数(logic.curCueScore))
    other.setText(snooker.剩余分数(logic.getScoreLeft()))
  }

  ballDroped(ball: number) {
    if (ball <= 0) return
    if (ball <= REDS) dim(this.#reds?.balls[this.#dropped++], 1)
    else dim(this.#colors?.balls[ball - COLOR_SHIFT], 1)
  }
}
