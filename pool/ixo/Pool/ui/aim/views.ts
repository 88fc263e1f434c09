import type { Aiming } from './aiming.ts'
import { type CamMode, MOD_JUMP, MOD_MASTER, MOD_STD } from './camera.ts'
import { allowsSpin } from './locks.ts'
import { STEEPEST_JUMP } from './steering.ts'
import { CENTRE_HIT, CUE_ANGLE } from './stroke.ts'

/** Angle of the cue in a jump shot, radians. */
export const RAISED_CUE = 1.45
/** A raised cue is see-through, since it stands between the camera and the target. */
export const RAISED_CUE_ALPHA = 0.4
const MODE_NAMES = ['Std', 'Master', 'Jump'] as const

/** Switches camera and cue between the standard, master and jump views. The buttons are the aiming variant's. */
export class AimViews {
  constructor(readonly aim: Aiming) {}

  /** Back behind the cue ball, with the same aim. */
  standard() {
    const { aim } = this
    const { aimObj } = aim.gameEnv
    const fromJump = aim.camMode === MOD_JUMP
    this.#switchTo(MOD_STD)
    if (fromJump) {
      aim.setCuePos(CENTRE_HIT)
      aim.uiBox.btnCuePos.setEnable(allowsSpin(aim))
    }
    aim.resetAim()
    aimObj.setCuePullAng(CUE_ANGLE, 1)
    aimObj.setCueAlpha(1)
    aim.lookAtCue()
    aim.updateCam()
  }
  /** Behind the object ball. */
  master(type: 'key' | 'fx') {
    const { aim } = this
    aim.screen.startVO.OnUseMaster?.()
    this.#switchTo(MOD_MASTER, type)
    aim.ixo.playAudio('Master')
    aim.tips.hide('power')
    aim.tips.hidePlaceTip()
    aim.resetAim()
    aim.gameEnv.aimObj.setCuePullAng(CUE_ANGLE, 1)
    aim.updateCam()
    this.#hideGuides()
  }
  /** The cue is raised as steeply as the camera looks down. */
  jump() {
    const { aim } = this
    const { aimObj } = aim.gameEnv
    this.#switchTo(MOD_JUMP)
    aim.tips.hidePlaceTip()
    aim.setCuePos(CENTRE_HIT)
    aim.ixo.dlgCuePos.resetCuePos(0)
    // Under a steeper cue the ball would only hop on the spot.
    if (aim.camAngleY > STEEPEST_JUMP) aim.steering.tilt(STEEPEST_JUMP)
    aim.updateCam()
    aim.resetAim()
    aimObj.setCuePullAng(RAISED_CUE, 1)
    aimObj.setCueAlpha(RAISED_CUE_ALPHA)
    aim.tips.use('jump')
    this.#hideGuides()
  }

  #switchTo(mode: CamMode, type: 'key' | 'fx' = 'fx') {
    const { aim } = this
    aim.report({ op: 'aimMode', type, mode: MODE_NAMES[mode] }, 1)
    aim.camMode = mode
    aim.camZDelta = 0
  }
  #hideGuides() {
    const { tips, screen } = this.aim
    tips.hideGuideBox()
    tips.hideGuideLight()
    screen.hidePlayTip()
  }
}
