import type { V3 } from '#host/scene/types.ts'
import type { Aiming } from './aiming.ts'
import { distanceAt, MOD_JUMP, START_ELEVATION } from './camera.ts'
import { draggedSpot } from './placing.ts'
import { logFirstUse } from './usage.ts'
import { RAISED_CUE_ALPHA } from './views.ts'

/** How far from the cue ball a finger still grabs it, in table units on each axis. */
const GRAB_RANGE = 1.5
/** A drag moves nothing within this many HUD units. */
const DEAD_ZONE = 10

/** The player drags a cue ball in hand to its place. */
export class BallInHand {
  /** Where the ball lay when the drag began. */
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
  /** Is the cue ball in hand, and under this point of the screen? */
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
