/*
 * Builds both rows of icons in the constructor, in boxes of their own, and afterwards only
 * switches their visibility and colour. `show` takes the whole state from the logic, while
 * `ballDroped` changes single icons until the next `show`.
 */
import type { Item } from '#host/hud/types.ts'
import type { SnookerLogic } from '#pool/ixo/Pool/game/snooker/snookerLogic.ts'
import { COLOURS, isColour, isRed, On, pointsOf, REDS, YELLOW } from '#pool/ixo/Pool/game/snooker/table.ts'
import { ballIcon, dim, isWide } from './ballBars.ts'

interface Row {
  box: Item
  icons: readonly Item[]
}

export const snookerIcon = (size: number, pos: readonly number[], ball: number) =>
  ballIcon(size, pos, `img_ballsnk_0${pointsOf(ball)}`)

/** The ball bar of snooker. It shows the reds or the colours, whichever are on. */
export class SnookerRows {
  readonly #reds: Row
  readonly #colours: Row
  /** Number of dimmed red icons. They don't belong to particular balls. */
  #dropped = 0

  constructor(
    private readonly logic: SnookerLogic,
    private readonly bar: Item,
  ) {
    const [size, y] = isWide(logic.ixo) ? [30, -5] : [24, -8]
    const row = (balls: readonly number[]): Row => {
      const box = bar.appendNewChild({})
      // For six balls of size 30, x runs from -3 * 30 = -90 to 2 * 30 = 60.
      const icon = (ball: number, i: number) =>
        snookerIcon(size, [(i - Math.floor(balls.length / 2)) * size, y, 0], ball)
      return { box, icons: balls.map((ball, i) => box.appendNewChild(icon(ball, i))) }
    }
    this.#reds = row(REDS)
    this.#colours = row(COLOURS)
  }

  show() {
    const { logic } = this
    const { curState, balls } = logic
    this.#reds.box.setDisplay(curState === On.red ? 1 : 0)
    this.#colours.box.setDisplay(curState === On.red ? 0 : 1)
    // Counted anew from the table, which replaces what `ballDroped` has added since the last call.
    this.#dropped = REDS.length - logic.getRedBallNum()
    for (const [i, icon] of this.#reds.icons.entries()) dim(icon, i < this.#dropped)
    const lowest = logic.getMinColorBall()
    for (const [i, colour] of COLOURS.entries())
      dim(this.#colours.icons[i], curState === On.coloursInOrder ? colour !== lowest : balls[colour]?.dropped)
    this.bar.setDisplay(1)
  }

  ballDroped(ball: number) {
    // Reds use up the icons from the left. A colour's icon is found by its distance from `YELLOW`,
    // so `COLOURS` must start there and have no gaps. Other balls change nothing.
    if (isRed(ball)) dim(this.#reds.icons[this.#dropped++], 1)
    else if (isColour(ball)) dim(this.#colours.icons[ball - YELLOW], 1)
  }
}
