import { type BallMap, Code, cellOf, ROW_GAP } from './pieces.ts'
import { PuzzleLogic } from './puzzleLogic.ts'

/** The game is lost when the front of the field passes this x. */
export const LOSE_LINE = 56
/** Rows on the table at the start. `NEXT_ROWS` more come when it is nearly cleared. */
const FIRST_ROWS = 5
const NEXT_ROWS = 3
const EDITOR_MAP: BallMap = [[null, null, null, null, { color: Code.star }]]

/** The play state, as the rules see it. */
export interface FieldListener {
  /** Called when the field has settled and the game goes on. */
  OnBallPutInMap(): void
}

/** Rules of the puzzles that are played on the host's ball field. */
export abstract class FieldLogic extends PuzzleLogic {
  /** Points of the last move. */
  shootScore = 0
  shootCoin = 0
  /** When the field's front lies before `front`, the field advances until it is three rows beyond `to`. */
  protected abstract readonly advance: { front: number; to: number }
  protected abstract get playState(): FieldListener | null

  get puzMap() {
    return this.stage.getPuzMap()
  }

  /** Cells with an unknown code are left out, so that the rest of their row moves up. */
  protected layMap(stageMap: BallMap, allowsBombs: boolean) {
    const { puzMap, rule } = this
    const isEdit = this.listener?.isEdit
    const map = isEdit ? EDITOR_MAP : stageMap
    for (const row of map) {
      const known = row.filter(cell => !cell || cellOf(cell.color, allowsBombs))
      puzMap.addLineWithBalls(known.map(cell => cell && cellOf(cell.color, allowsBombs)))
    }
    puzMap.addLineWithBalls([])
    const { initPos = 0 } = rule
    const hiddenRows = initPos > 0 && !isEdit ? initPos : Math.max(map.length - FIRST_ROWS, 0)
    puzMap.setCurPos(0 - hiddenRows * ROW_GAP)
    puzMap.setTgtPos(0 - hiddenRows * ROW_GAP)
  }

  /** A star that was hit wins, even when the field has passed the line. */
  checkGameEnd() {
    const { puzMap, advance } = this
    const front = puzMap.getMaxBallPos()
    if (!this.gameEnd && front > LOSE_LINE) this.gameEnd = 2
    if (this.gameEnd) {
      this.ixo.uiGameUI.showOverState({})
      return
    }
    if (front < advance.front) {
      puzMap.setTgtPos(Math.min(puzMap.getTgtPos() + advance.to - front + NEXT_ROWS * ROW_GAP, 0))
    }
    this.playState?.OnBallPutInMap()
  }
}
