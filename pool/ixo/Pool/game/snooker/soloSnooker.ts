import type { AimTarget } from '../rules/shotHooks.ts'
import type { RoundEntry } from '../rules/types.ts'
import type { Position } from './position.ts'
import { SnookerLogic, type SnookerShot } from './snookerLogic.ts'
import { BLACK, COLOURS, On, UNDOS } from './table.ts'

/**
 * Snooker for one, who must clear the table in a single break: a miss or a foul loses the frame, the last black wins
 * it. A variant says how a frame starts from a position, and where an undo finds the position before.
 */
export abstract class SoloSnooker extends SnookerLogic {
  readonly name = 'lgc147'
  override readonly suggestsUndo: boolean = true
  override undoCount = UNDOS
  /** Number of undos used in this attempt. */
  userUndoCount = 0
  /** The stroke that was last played from this position. */
  shootVO: Position['shootVO']

  /** Sets the table up for an attempt. */
  protected abstract startFrom(position: Position): void

  /** Starts a frame from a position, or from the rack when the state has no balls. */
  override initRound(entry: RoundEntry | { round: number; initState: Position }) {
    const { initState } = entry
    if ('playerScores' in initState) this.startFrom(initState)
    else super.initRound({ round: 0, initState })
    return this.newRndVO
  }
  /** Lays out the balls, and takes the state and the scores as they stand. */
  protected layOut(position: Position) {
    const { placeCue = 0, pickUpCue = 0 } = position
    this.initRoundX({ ...position, placeCue, pickUpCue, userId: this.players[0].userId })
    this.setScores(position)
    this.shootVO = position.shootVO
  }

  /** Prepares another attempt, which begins with `initRound`. */
  resetGame() {
    this.clearBalls()
    this.gameEnv.simFeild.resetMotionCounter()
    this.playerBages = this.newBages()
    this.shootLogs = []
    this.curState = -1
    this.curCombo = this.userUndoCount = 0
    this.undoCount = UNDOS
    this.undoVO = this.curUndoVO = null
    this.ixo.uiGameUI.startVO.saved = null
  }
  /** Goes back to a position. That costs an undo, and the break so far. */
  protected undoTo(position: Position) {
    this.layOut(position)
    this.undoVO = null
    this.curCueScore = this.maxCueScore[0] = 0
    Object.assign(this.playerBages[0], { maxCueScore: 0, curBlack: 0, maxBlack: 0 })
    this.undoCount--
    this.userUndoCount++
  }

  /** The shooter never changes. */
  override switchPlayer() {}
  protected chooseNext(shot: SnookerShot) {
    const isClear = shot.state === On.coloursInOrder && this.getMinColorBall() < 0
    if (!shot.points || isClear) shot.endGame = true
  }
  protected endFrame(shot: SnookerShot) {
    this.newRndVO.gameEnd = 1
    this.newRndVO.gameWin = this.endsWithBlack(shot) ? 1 : 0
    this.undoVO = this.curUndoVO
  }

  /** Number of shots that a clearance still needs, beginning with a red. */
  getRoundNumLeft() {
    const reds = this.getRedBallNum()
    return reds ? 2 * reds + COLOURS.length : this.left(COLOURS).length
  }

  /** Aims where the player aimed last from this position, or at the ball that he probably wants. */
  override firstAim(stageAim: AimTarget | null, struck: boolean): AimTarget | null {
    const { curState } = this
    const placeOf = (ball: number) => this.balls[ball]?.getPos?.() ?? null
    const colour = curState === On.red ? null : placeOf(curState === On.anyColour ? BLACK : this.curColorBall)
    if (this.shootVO?.camAngleZ) return this.shootVO.camAngleZ
    if (this.curRound && colour) return colour
    return struck ? null : (stageAim ?? colour)
  }
}
