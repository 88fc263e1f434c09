import type { V3 } from '#host/scene/types.ts'
import { type CamMode, MOD_JUMP, MOD_MASTER, MOD_STD } from './camera.ts'
import { logFirstUse } from './game.ts'
import { STEEPEST_JUMP } from './hand.ts'
import { AimTouch } from './touch.ts'

/** How steeply the cue comes down. */
export const CUE_ANGLE = 0.3
const RAISED_CUE = 1.45
/** A raised cue stands between the player and what he aims at. */
const CLEAR_CUE = 0.4
export const MIDDLE: V3 = [0, 0, 0]

/** Three ways to look at a shot: from behind the cue ball, from behind the ball to be struck, and under a raised cue. */
export abstract class AimViews extends AimTouch {
  /** Hit point on the cue ball in its radii: x to the right, y down. */
  cuePos: V3 = MIDDLE

  /** `report`: the player has just chosen it. */
  setCuePos(pos: V3, report: 0 | 1 = 0) {
    this.cuePos = pos
    const [x, y] = pos
    this.uiBox.cueMark.setPos([x * 26, y * 26])
    if (report) this.report({ op: 'hitPos', type: 'fx', pos: [x, y] })
  }

  protected abstract toStd(): void
  protected abstract toMaster(): void
  protected abstract toJump(): void
  setCamMode(mode: CamMode) {
    if (mode === this.camMode) return
    logFirstUse(this.ixo, { mode })
    if (mode === MOD_STD) this.toStd()
    else if (mode === MOD_JUMP) this.toJump()
    else if (this.tgtBall) this.toMaster()
  }
  protected changeView(mode: 'Std' | 'Master' | 'Jump', type: 'key' | 'fx' = 'fx') {
    this.report({ op: 'aimMode', type, mode }, 1)
  }
  /** Back behind the cue ball, with the same aim. */
  protected viewStd() {
    const { uiBox, gameEnv, rule } = this
    const fromJump = this.camMode === MOD_JUMP
    this.changeView('Std')
    this.camMode = MOD_STD
    this.camZDelta = 0
    if (fromJump) {
      this.setCuePos(MIDDLE)
      uiBox.btnCuePos.setEnable(!rule?.lockSpin)
    }
    this.resetAim()
    gameEnv.aimObj.setCuePullAng(CUE_ANGLE, 1)
    gameEnv.aimObj.setCueAlpha(1)
    this.lookAtCue()
    this.updateCam()
  }
  /** Behind the ball to be struck. */
  protected viewMaster(type: 'key' | 'fx') {
    const { ixo, screen, gameEnv, tips } = this
    screen.startVO.OnUseMaster?.()
    this.changeView('Master', type)
    ixo.playAudio('Master')
    tips.hidePlaceTip()
    this.camMode = MOD_MASTER
    this.camZDelta = 0
    this.resetAim()
    gameEnv.aimObj.setCuePullAng(CUE_ANGLE, 1)
    this.updateCam()
    this.#hideGuides()
  }
  /** The cue is raised as steeply as the camera looks down. */
  protected viewJump() {
    const { ixo, gameEnv, tips } = this
    this.changeView('Jump')
    this.camMode = MOD_JUMP
    this.camZDelta = 0
    tips.hidePlaceTip()
    this.setCuePos(MIDDLE)
    ixo.dlgCuePos.resetCuePos(0)
    // Under a steeper cue the ball would only hop on the spot.
    if (this.camAngleY > STEEPEST_JUMP) this.tilt(STEEPEST_JUMP)
    this.updateCam()
    this.resetAim()
    gameEnv.aimObj.setCuePullAng(RAISED_CUE, 1)
    gameEnv.aimObj.setCueAlpha(CLEAR_CUE)
    tips.use('jump')
    this.#hideGuides()
  }
  #hideGuides() {
    const { tips } = this
    tips.hideGuideBox()
    tips.hideGuideLight()
    tips.hidePlayTip()
  }
}
