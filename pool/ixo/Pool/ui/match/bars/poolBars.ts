import type { Item } from '#host/hud/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { type BallBars, type BarItems, ballIcon, ballImage, dim, isWide } from './ballBars.ts'

/** The ball bars of pool: one for all balls, or one for each player after the groups have been decided. */
export class PoolBars implements BallBars {
  /** Icons of each bar by ball number. They are created when the bar is first shown. */
  readonly #icons = new Map<Item, Record<number, Item>>()
  /** Distance between two icons. */
  protected readonly step: number

  constructor(
    readonly ixo: Ixo,
    readonly bars: Omit<BarItems, 'topBox'>,
  ) {
    this.step = isWide(ixo) ? 42 : 32
  }

  cssBall(pos: readonly number[], ball: number) {
    return ballIcon(isWide(this.ixo) ? 40 : 30, pos, ballImage(ball))
  }

  show() {
    const { boxAllBall, boxLBalls, boxRBalls } = this.bars
    const { hasGroups, curHitType } = this.ixo.gameLogic
    const all = !hasGroups || curHitType === -1
    if (all) this.initBoxAllBall()
    else {
      this.initBoxLRBalls(boxLBalls, 0)
      this.initBoxLRBalls(boxRBalls, 1)
    }
    boxAllBall.setDisplay(all ? 1 : 0)
    boxLBalls.setDisplay(all ? 0 : 1)
    boxRBalls.setDisplay(all ? 0 : 1)
  }

  showFinal() {}
  ballDroped(ball: number) {
    for (const icons of this.#icons.values()) dim(icons[ball], 1)
  }

  /** Shows the bar with all balls. */
  initBoxAllBall() {
    const { boxAllBall } = this.bars
    this.#mark(this.#icons.get(boxAllBall) ?? this.#fillAll(boxAllBall))
    boxAllBall.setDisplay(1)
  }
  #fillAll(bar: Item) {
    const balls = this.ixo.gameLogic.barBalls()
    const first = 0.5 - Math.ceil(balls.length / 2)
    const icons: Record<number, Item> = {}
    for (const [i, ball] of balls.entries())
      icons[ball] = bar.appendNewChild(this.cssBall([(first + i) * this.step, 0], ball))
    this.#icons.set(bar, icons)
    return icons
  }
  #mark(icons: Readonly<Record<number, Item>>) {
    for (const [i, ball] of this.ixo.gameLogic.balls.entries()) dim(icons[i], ball?.dropped)
  }

  /** Shows the bar with a player's group of seven balls, or only the last ball when those have been potted. */
  initBoxLRBalls(bar: Item, seat: 0 | 1) {
    const type = this.ixo.gameLogic.players[seat]?.hitBallType ?? -1
    if (type === -1) return
    const icons = this.#icons.get(bar) ?? this.#fillGroup(bar, seat)
    for (const [ball, item] of Object.entries(icons)) {
      const group = Number(ball) === 8 ? 2 : Number(ball) > 8 ? 1 : 0
      item.setDisplay(group === type ? 1 : 0)
    }
    this.#mark(icons)
    bar.setDisplay(1)
  }
  #fillGroup(bar: Item, seat: 0 | 1) {
    const icons: Record<number, Item> = {}
    const add = (ball: number, x: number) => {
      icons[ball] = bar.appendNewChild(this.cssBall([x, 0], ball))
    }
    for (let i = 0; i < 7; i++) {
      const x = (seat ? i : i - 6) * this.step
      add(i + 1, x)
      add(i + 9, x)
    }
    add(8, 0)
    this.#icons.set(bar, icons)
    return icons
  }
}
