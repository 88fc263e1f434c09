/*
 * Draws rows of ball icons, dimming those that are down or not due, and for snooker also writes
 * the scores. `show` reads the game logic and picks either the bar of all balls or the two group
 * bars. Each bar gets its icons on its first fill and keeps them, so later calls change only
 * colour and visibility. Between two calls of `show`, `ballDroped` dims single icons in these same
 * stored rows, and the next `show` sets the colours again from the state of the logic.
 */
import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import { GMXS } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RuleLogic } from '../../game/rules/types.ts'
import type { TopBox } from './box.ts'

const BRIGHT: Color = [1, 1, 1, 1]
/** In a pocket, or not due yet. */
const DIM: Color = [0.3, 0.3, 0.3, 1]
const REDS = 15
/** Balls of that game, which has no groups. */
const NINE_BALL = 10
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
interface Bars {
  boxAllBall: Item
  boxLBalls: Item
  boxRBalls: Item
  topBox: Pick<TopBox, 'hudScore' | 'txtScore1' | 'txtScore2' | 'txtSubScore1' | 'txtSubScore2'>
}

const icon = (size: number, pos: readonly number[], image: string): ItemDesc => ({
  type: 'icon',
  pos,
  w: size,
  h: size,
  anchor_h: 1,
  anchor_v: 1,
  ui_event: 0,
  obj: { type: 'image', spl: GMXS, image },
})
/**
 * `on` may be undefined, as for a ball without a `dropped` flag, and then counts as bright. A
 * missing icon is skipped, so callers can pass a lookup that finds nothing.
 */
const dim = (ball: Item | undefined, on: unknown) => ball?.setColor(on ? DIM : BRIGHT)

/** Which balls are still on the table, under the players' pictures. */
export class BallBars {
  /** Icons of each bar by ball number, from its first fill on. */
  readonly #icons = new Map<Item, Record<number, Item>>()
  #reds: { box: Item; balls: readonly Item[] } | null = null
  #colors: { box: Item; balls: Readonly<Record<number, Item>> } | null = null
  /** How many reds are dimmed. */
  #dropped = 0
  readonly #wide: boolean

  constructor(
    readonly ixo: Ixo,
    readonly bars: Bars,
  ) {
    // Read once, because the icons are created once and keep their size and spacing.
    this.#wide = ixo.appEnv.scrSize[0] > 720
  }

  cssBall(pos: readonly number[], ball: number) {
    return icon(this.#wide ? 40 : 30, pos, `img_ball_${String(ball).padStart(2, '0')}`)
  }
  /** `value`: 1 red, 2 to 7 the colours. */
  cssSnkBall([x, y]: readonly number[], value: number) {
    return icon(this.#wide ? 30 : 24, [x!, y! - (this.#wide ? 5 : 8), 0], `img_ballsnk_0${value}`)
  }

  /** Shows the bars that fit the game as it stands. */
  show() {
    const { boxAllBall, boxLBalls, boxRBalls } = this.bars
    const { isSnk, curHitType, balls } = this.ixo.gameLogic
    // A `curHitType` of -1 means that no groups are set yet, so both players share one bar.
    const all = isSnk || balls.length === NINE_BALL || curHitType === -1
    if (all) this.initBoxAllBall()
    else {
      this.initBoxLRBalls(boxLBalls, 0)
      this.initBoxLRBalls(boxRBalls, 1)
    }
    boxAllBall.setDisplay(all ? 1 : 0)
    boxLBalls.setDisplay(all ? 0 : 1)
    boxRBalls.setDisplay(all ? 0 : 1)
  }

  /** Fills the bar of all balls. */
  initBoxAllBall() {
    const { gameLogic } = this.ixo
    const { boxAllBall } = this.bars
    if (gameLogic.isSnk) this.#markSnooker(gameLogic as SnookerLogic, boxAllBall)
    else {
      const icons =
        this.#icons.get(boxAllBall) ?? this.#fillAll(boxAllBall, gameLogic.balls.length === NINE_BALL)
      this.#mark(icons)
    }
    boxAllBall.setDisplay(1)
  }
  #fillAll(bar: Item, nine: boolean) {
    const step = this.#wide ? 42 : 32
    // Ball 8 has no icon in the longer row. Its 14 icons lie evenly around the middle: on a wide
    // screen from -6.5 * 42 = -273 to 273.
    const balls = nine ? [1, 2, 3, 4, 5, 6, 7, 8, 9] : [1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15]
    const first = nine ? -4.5 : -6.5
    const icons: Record<number, Item> = {}
    for (const [i, ball] of balls.entries())
      icons[ball] = bar.appendNewChild(this.cssBall([(first + i) * step, 0], ball))
    this.#icons.set(bar, icons)
    return icons
  }
  #mark(icons: Readonly<Record<number, Item>>) {
    // The index in `balls` is the ball number. Numbers that have no icon in this bar, such as 0,
    // are passed over by `dim`.
    for (const [i, ball] of this.ixo.gameLogic.balls.entries()) dim(icons[i], ball?.dropped)
  }

  /** Fills the bar of one player's group: seven balls, or the last one alone once they are down. */
  initBoxLRBalls(bar: Item, seat: 0 | 1) {
    const type = this.ixo.gameLogic.players[seat]?.hitBallType ?? -1
    // Without a group there is nothing to choose from, so the bar stays as it is.
    if (type === -1) return
    const icons = this.#icons.get(bar) ?? this.#fillGroup(bar, seat)
    for (const [ball, item] of Object.entries(icons)) {
      // Type 0 stands for balls 1 to 7, type 1 for 9 to 15 and type 2 for the 8 alone. The bar
      // holds the icons of all three, so a change of type only switches which are visible.
      const group = Number(ball) === 8 ? 2 : Number(ball) > 8 ? 1 : 0
      item.setDisplay(group === type ? 1 : 0)
    }
    this.#mark(icons)
    bar.setDisplay(1)
  }
  #fillGroup(bar: Item, seat: 0 | 1) {
    const step = this.#wide ? 42 : 32
    const icons: Record<number, Item> = {}
    const add = (ball: number, x: number) => {
      icons[ball] = bar.appendNewChild(this.cssBall([x, 0], ball))
    }
    for (let i = 0; i < 7; i++) {
      // Seat 0 fills from -6 steps up to 0 and seat 1 from 0 up to 6. Balls `i + 1` and `i + 9`
      // share a place, which works because only one group is visible at a time.
      const x = (seat ? i : i - 6) * step
      add(i + 1, x)
      add(i + 9, x)
    }
    add(8, 0)
    this.#icons.set(bar, icons)
    return icons
  }

  #markSnooker(logic: SnookerLogic, bar: Item) {
    const reds = this.#reds ?? this.#fillReds(bar)
    const colors = this.#colors ?? this.#fillColors(bar)
    const { curState, balls } = logic
    const redDue = curState === logic.st_hitRedBall
    reds.box.setDisplay(redDue ? 1 : 0)
    colors.box.setDisplay(redDue ? 0 : 1)
    if (redDue) {
      // They stand for no particular ball.
      this.#dropped = REDS - logic.getRedBallNum()
      // With 12 reds left, `#dropped` is 15 - 12 = 3 and the icons 0 to 2 are dimmed.
      for (const [i, red] of reds.balls.entries()) dim(red, i < this.#dropped)
    } else {
      const inOrder = curState === logic.st_finColorBall
      const dropped = (value: number) => balls[value + COLOR_SHIFT]?.dropped
      // The lowest colour still on the table: if 2 and 3 are down, it is 4. Once all are down it
      // is undefined, which matches no icon, so the whole row is dimmed.
      const due = [2, 3, 4, 5, 6, 7].find(value => !dropped(value))
      // In the final order only the due colour stays bright. Before that, any colour may be
      // played, so only those that are down are dimmed.
      for (const [value, item] of Object.entries(colors.balls))
        dim(item, inOrder ? Number(value) !== due : dropped(Number(value)))
    }
    this.#showScore(logic)
  }
  #fillReds(bar: Item) {
    const box = bar.appendNewChild({})
    const step = this.#wide ? 30 : 24
    // Fifteen icons from -7 to 7 steps, with the eighth in the middle.
    const balls = Array.from({ length: REDS }, (_, i) =>
      box.appendNewChild(this.cssSnkBall([(i - 7) * step, 0], 1)),
    )
    // Runs only once, together with the creation of the reds, which is the first time a snooker
    // bar is filled.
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
    // The player at the table gets his current break, and the other one the points that are left.
    const [own, other] = logic.curPlayerIdx ? [txtSubScore2, txtSubScore1] : [txtSubScore1, txtSubScore2]
    txtScore1.setText(logic.playerScores[0])
    txtScore2.setText(logic.playerScores[1])
    own.setText(snooker.单杆分数(logic.curCueScore))
    other.setText(snooker.剩余分数(logic.getScoreLeft()))
  }

  /** Dims a ball at once, while the others still run. */
  ballDroped(ball: number) {
    if (!this.ixo.gameLogic.isSnk) {
      // Covers each bar filled so far, including hidden ones.
      for (const icons of this.#icons.values()) dim(icons[ball], 1)
      return
    }
    if (ball <= 0) return
    // Takes the next bright icon, whichever red it was: with three dimmed, icon 3 follows, then 4.
    // Before the row exists, the optional chain stops early and the counter doesn't move either.
    if (ball <= REDS) dim(this.#reds?.balls[this.#dropped++], 1)
    else dim(this.#colors?.balls[ball - COLOR_SHIFT], 1)
  }
}
