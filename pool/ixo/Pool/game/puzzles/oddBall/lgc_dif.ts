import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../ixo.ts'
import { pickSpark } from '../effects.ts'
import { PuzzleLogic } from '../puzzleLogic.ts'

const FIGURE = 0
const PLACES: readonly V3[] = [
  [50, 50, 0],
  [45, 50, 0],
  [55, 50, 0],
]
/** The figures look at the place where the player starts. */
const FACING = Math.PI / 2
/** A figure's marks are its bones from this number on. The odd one shows three, the others two of those. */
const FIRST_MARK = 101
const MARKS = 10
const SHOWN = 3
/** Distance at which the camera picks a figure. */
const REACH = 2
/** The player has stepped back once he has left this area. */
const PLAY_AREA = { x: [40, 60], y: [45, 55] }
const POINTS = { first: 10, step: 5 }

interface Figure extends Placed {
  isDiff: boolean
}
interface PickListener {
  /** Called when a figure was picked. `legal` is 1 for the odd one. */
  OnBallTap(legal: 0 | 1, points: number): void
  /** Called when new figures have been placed. */
  OnLgcReset(): void
}

/** The odd ball: of three figures one has a mark more, and the player picks it by carrying the device there. */
class lgcDif extends PuzzleLogic {
  readonly name = 'lgcDif'
  stDifGame: PickListener | null = null
  figures: Figure[] = []
  /** The device has vibrated already for the figure that it is near. */
  #pickOnBall = false

  protected override layTable() {
    for (const figure of this.figures) figure.signAsDead()
    const left = Array.from({ length: MARKS }, (_, mark) => mark)
    const marks = Array.from({ length: SHOWN }, () => left.splice(this.draw(left.length), 1)[0])
    const odd = this.draw(PLACES.length)
    this.figures = PLACES.map((pos, i) => this.addDiffBall(pos, marks, i === odd))
  }
  /** With `oddHasMore` false, the odd figure has one mark less than the others, instead of one more. */
  addDiffBall(pos: V3, marks: readonly number[], isDiff: boolean, oddHasMore = true): Figure {
    const figure = Object.assign(this.stage.addActiveObj(FIGURE, pos, FACING), { isDiff })
    const shown = isDiff === oddHasMore ? marks : marks.slice(0, -1)
    const body = figure.getBodyNode()
    for (let mark = 0; mark < MARKS; mark++)
      body?.findBone(FIRST_MARK + mark)?.setDisplay(shown.includes(mark))
    return figure
  }

  checkPick(camera: V3) {
    const picked = this.figures.find(
      figure => Math.hypot(...figure.getPos().map((v, i) => v - camera[i])) < REACH,
    )
    if (picked && !this.#pickOnBall) this.page.tqz.System.vibra(1)
    this.#pickOnBall = !!picked
    if (!picked) return
    this.curCombo = picked.isDiff ? this.curCombo + 1 : 0
    const points = picked.isDiff ? POINTS.first + (this.curCombo - 1) * POINTS.step : 0
    this.curScore += points
    if (points) this.playEffect(pickSpark, picked.getPos())
    this.stDifGame?.OnBallTap(points ? 1 : 0, points)
  }

  checkReset([x, y]: V3) {
    const within = (v: number, [min, max]: number[]) => v >= min && v <= max
    if (within(x, PLAY_AREA.x) && within(y, PLAY_AREA.y)) return
    this.layTable()
    this.stDifGame?.OnLgcReset()
  }
}

declare module '../../ixo.ts' {
  interface Ixo {
    lgcDif: lgcDif
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcDif', new lgcDif(ixo))
