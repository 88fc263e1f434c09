import type { DragBox, Item } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RuleLogic } from '../../game/rules/types.ts'
import { LINE_COLOR } from '../aim/aimLine.ts'
import { AimTurn } from '../aim/aimTurn.ts'
import { AIM_MEMBERS, buildBox } from '../aim/buttons.ts'
import { above, azimuthTo, orbit, START_DISTANCE, START_ELEVATION, TURN_GLIDE } from '../aim/camera.ts'
import { barLook, CUE_REST } from '../aim/powerBarLayout.ts'
import { CENTRE_HIT, cueOffset, FULL_POWER, gaugeOf, strokeOf, WEAKEST } from '../aim/stroke.ts'
import type { AimBox } from '../aim/types.ts'
import { isCushion } from '../shot/bodies.ts'

interface PowerBox extends AimBox {
  dragBox: DragBox
  dragBar: Item
}

/** Point to aim at when no ball is left, on the diagonal of the table. */
const NO_TARGET: V3 = [50.5, 50.25, 0.55]
/** Places where a lost cue ball can come back: the centre of the table, or the next free one on the diagonal. */
const RETURN_SPOTS = [0, 1, -1, 2, -2, 3, -3].map((step): V3 => [50 + 1.1 * step, 50 + 0.55 * step, 0.55])

/** Azimuth of the camera when it looks straight at the next target. */
export function targetAzimuth(logic: RuleLogic) {
  const [target] = logic.getTgtBalls(logic.curHitType)
  return azimuthTo(logic.cueBall.getPos(), logic.balls[target]?.getPos?.() ?? NO_TARGET)
}

/** Aiming in shot-limit stages: the cue always points at the next target, and the player only chooses the power. */
class stAimShk extends AimTurn {
  declare uiBox: PowerBox

  // ----------------------------------------------------------------------------------------------- controls

  protected buildControls() {
    const power = () => this.uiBox.dragBar.getPos()[0] - CUE_REST[0]
    const look = barLook(this.ixo.cssLib, {
      master() {},
      jump() {},
      back() {},
      spin() {},
      dragStart: () => this.OnPowerDragStart(),
      drag: () => this.OnPowerDraging(power()),
      dragEnd: () => this.OnPowerDragEnd(power()),
    })
    const box = buildBox<PowerBox>(this.ixo, look, [...AIM_MEMBERS, 'dragBox', 'dragBar'])
    box.dragBox.setDragObj(box.dragBar)
    box.dragBox.setFactorYY(0)
    box.dragBox.setMinDeltaX(0)
    box.dragBox.setMaxDeltaX(FULL_POWER)
    box.cueMark.setDisplay(0)
    return box
  }
  protected placeControls() {
    this.touchBox.setOnPenEvent(null)
    this.uiBox.dragBar.setPos(CUE_REST)
    this.uiBox.boxPow.setDisplay(0)
  }
  protected showControls() {
    this.uiBox.boxCue.fadeIn(20)
  }
  protected hideControls() {
    this.uiBox.boxCue.fadeOut(20)
    this.uiBox.setUIEvent(0)
  }

  // ---------------------------------------------------------------------------------------------------- aim

  protected override pickUpCue() {
    this.cueBall.startPlace()
    RETURN_SPOTS.some(spot => this.checkCuePos(spot, 0, 1, 0))
    this.cueBall.endPlace()
  }
  resetCam() {
    const pos = this.cueBall.getPos()
    this.camAngleZ = targetAzimuth(this.logic)
    this.camAngleY = START_ELEVATION
    this.camDist = START_DISTANCE
    this.camTgt = above(pos)
    this.camPos = orbit(pos, this.camDist, this.camAngleZ, this.camAngleY)
    this.gameEnv.stage.setCamSpring(TURN_GLIDE)
    this.updateCam()
    this.resetAim()
  }
  /** Draws no rebound when the aim line hits a cushion. */
  override OnTestRayEvent(hit: Placed) {
    if (isCushion(hit)) this.gameEnv.aimObj.setSegColor(LINE_COLOR)
    else super.OnTestRayEvent(hit)
  }
  protected override fullHitShare(fullness: number) {
    return fullness ** 0.8
  }

  // --------------------------------------------------------------------------------------------------- pull

  /** Whether the player can still shoot. The power bar can send events after the end of the turn. */
  get #canShoot() {
    return this.ixo.curState === this && !this.isShooted
  }
  OnPowerDragStart() {
    this.uiBox.barPow.setValue(0)
    this.uiBox.boxPow.fadeIn(10)
  }
  OnPowerDraging(power: number) {
    if (!this.#canShoot) return
    this.uiBox.barPow.setValue(gaugeOf(power))
    this.gameEnv.aimObj.setCuePullPos(cueOffset(power), 0)
  }
  OnPowerDragEnd(power: number) {
    if (!this.#canShoot) return
    if (power < WEAKEST) {
      this.uiBox.dragBar.setPos(CUE_REST)
      this.uiBox.boxPow.fadeOut(10)
      return
    }
    this.gostVO = null
    this.launch(strokeOf(this, power, CENTRE_HIT))
  }
}

export default (ixo: Ixo) => ixo.addState('stAim', new stAimShk(ixo))
