import type { V3 } from '#host/scene/types.ts'
import type { Aiming } from './aiming.ts'
import { distanceAt, MOD_JUMP, START_ELEVATION } from './camera.ts'
import { draggedSpot } from './placing.ts'
import { logFirstUse } from './usage.ts'
import { RAISED_CUE_ALPHA } from './views.ts'

/** Distance from the cue ball within which a finger grabs it, in table units on each axis. */
const GRAB_RANGE = 1.5
/** Distance that a finger must move before it drags the ball, in HUD units. */
const DEAD_ZONE = 10

/** Lets the player drag a cue ball in hand. */
export class BallInHand {
  /** Position of the ball when the drag began. */
  #from: V3 = [0, 0, 0]

  constructor(readonly aim: Aiming) {}

  startTurn() {
    const { initVO, tips, gameEnv, cueBall } = this.aim
    tips.endPlaceTip()
    if (!initVO.placeCue) return
    gameEnv.placeCueObj.setPos(cueBall.getPos())
    gameEnv.placeCueObj.setDisplay(1)
    tips.offerPlaceTip()
  }
  /** Whether the player has the cue ball in hand, and it is at this point of the screen. */
  isAt(x: number, y: number) {
    const { aim } = this
    if (!aim.initVO.placeCue) return false
    const { dx, dy, unit } = aim.offsetOnScreen(aim.cueBall.getPos(), x, y)
    return Math.max(Math.abs(dx), Math.abs(dy)) * unit < GRAB_RANGE
  }

  startDrag() {
    const { aim } = this
    this.#from = aim.cueBall.getPos()
    aim.placing.moved = false
    aim.lookAtPlacing()
    aim.gameEnv.aimObj.setDisplay(0)
    aim.hideContact()
    aim.cueBall.startPlace()
    logFirstUse(aim.ixo, { touch: 2 })
  }
  drag(dx: number, dy: number) {
    const { aim } = this
    const { cueBall, camAngleZ } = aim
    if (!aim.placing.moved && Math.abs(dx) < DEAD_ZONE && Math.abs(dy) < DEAD_ZONE) return
    const unit = aim.viewCam.space2Screen(cueBall.getPos())
    if (!aim.checkCuePos(draggedSpot(this.#from, dx, dy, unit, camAngleZ), 1, 0, 0)) return
    aim.gameEnv.placeCueObj.setPos(cueBall.getPos())
    aim.lookAtPlacing()
    aim.tips.endPlaceTip()
  }
  endDrag() {
    const { aim } = this
    const { cueBall, gameEnv } = aim
    if (aim.placing.moved) {
      aim.checkCuePos(cueBall.getPos(), 0, 1, 0)
      gameEnv.placeCueObj.setPos(cueBall.getPos())
    }
    cueBall.endPlace()
    gameEnv.aimObj.setDisplay(1)
    if (aim.camMode === MOD_JUMP) gameEnv.aimObj.setCueAlpha(RAISED_CUE_ALPHA)
    aim.steering.lookFromStart(distanceAt(START_ELEVATION))
  }
}
