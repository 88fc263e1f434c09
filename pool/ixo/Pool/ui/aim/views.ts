import type { Aiming } from './aiming.ts'
import { type CamMode, MOD_JUMP, MOD_MASTER, MOD_STD } from './camera.ts'
import { allowsSpin } from './locks.ts'
import { STEEPEST_JUMP } from './steering.ts'
import { CENTRE_HIT, CUE_ANGLE } from './stroke.ts'

/** Angle at which the cue points down in a jump shot, radians. */
export const RAISED_CUE = 1.45
/** Opacity of a raised cue, which stands between the camera and the target. */
export const RAISED_CUE_ALPHA = 0.4
const MODE_NAMES = ['Std', 'Master', 'Jump'] as const

/** Switches camera and cue between the standard, master and jump views. The buttons belong to the variants of aiming. */
export class AimViews {
  constructor(readonly aim: Aiming) {}

  /** Moves the camera back behind the cue ball, with the same aim. */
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
  /** Moves the camera behind the object ball. */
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
  /** Raises the cue for a jump shot, as steeply as the camera looks down. */
  jump() {
    const { aim } = this
    const { aimObj } = aim.gameEnv
    this.#switchTo(MOD_JUMP)
    aim.tips.hidePlaceTip()
    aim.setCuePos(CENTRE_HIT)
    aim.ixo.dlgCuePos.resetCuePos(0)
    // With a steeper cue, the ball would only jump up and down.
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
