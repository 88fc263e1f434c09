import type { Aiming } from './aiming.ts'
import { MOD_JUMP } from './camera.ts'
import { cueOffset, isSlip } from './stroke.ts'
import { logFirstUse } from './usage.ts'

/** Lets the player pull the cue back and release it for a stroke. Power goes from 0 to `FULL_POWER`. */
export class PowerPull {
  /** Time when the pull began, ms. */
  dragTime = 0
  /** Events count only during the turn, since the power bar can still send some afterwards. */
  #active = false

  constructor(readonly aim: Aiming) {}

  OnPowerDragStart() {
    const { aim } = this
    this.#active = true
    this.dragTime = aim.page.tqz.now()
    aim.report({ op: 'hitPowBegin', type: 'key', pow: 0 })
    aim.showPower(0)
    aim.showPull(true)
    aim.tips.use('power')
    aim.screen.hideUndoTip()
    aim.uiBox.btnCuePos.setUIEvent(0)
    if (aim.camMode === MOD_JUMP) {
      // From the side, the player can see how high the ball will fly.
      aim.camZDelta = 0.5
      aim.lookAtCue(0.65)
      aim.updateCam()
    }
    logFirstUse(aim.ixo, { power: 0 })
    aim.screen.hideTopbox()
  }
  OnPowerDraging(power: number) {
    if (!this.#active) return
    const { aim } = this
    const { aimObj } = aim.gameEnv
    aim.report({ op: 'hitPow', type: 'fx', pow: power, showFX: 1 })
    aim.showPower(power)
    aimObj.setCuePullPos(cueOffset(power), 0)
    if (aim.camMode === MOD_JUMP) aimObj.setBallSpeed(power * 0.01)
  }
  /** Plays the stroke, unless the pull was too short or the shot clock has run out. */
  OnPowerDragEnd(power: number) {
    if (!this.#active) return
    this.#active = false
    const { aim } = this
    const { tqz } = aim.page
    const ms = tqz.now() - this.dragTime
    tqz.DBOut(`Drag time: ${ms}, pos: ${power}`)
    aim.tips.hidePlaceTip()
    aim.tips.hide('spin', 'jump')
    if (aim.camMode === MOD_JUMP) aim.gameEnv.aimObj.setBallSpeed(0)
    aim.screen.showTopbox()
    if (aim.timeOut || isSlip(power, ms)) this.#cancel()
    else aim.strike(power)
  }
  /** Called when the turn has ended. */
  abort() {
    this.#active = false
  }

  #cancel() {
    const { aim } = this
    aim.report({ op: 'hitPowEnd', type: 'key', pow: 0 })
    aim.gameEnv.aimObj.setCuePullPos(cueOffset(0), 0)
    aim.showPull(false)
    aim.uiBox.btnCuePos.setUIEvent(1)
    if (aim.camMode !== MOD_JUMP) return
    aim.camZDelta = 0
    aim.lookAtCue()
    aim.updateCam()
    aim.resetAim()
  }
}
