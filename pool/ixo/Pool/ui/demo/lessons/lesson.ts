import type { DragBox, Item, Vec } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { GameState, Ixo } from '../../../game/ixo.ts'
import { TURN_SOUND } from '../../aim/aimTurn.ts'
import { AimView } from '../../aim/aimView.ts'
import { AIM_MEMBERS, buildBox } from '../../aim/buttons.ts'
import { above, DRAG_GLIDE, MOD_STD, START_DISTANCE, START_ELEVATION } from '../../aim/camera.ts'
import { barLook } from '../../aim/powerBarLayout.ts'
import { aimInsetView, CUE_ANGLE, cueOffset } from '../../aim/stroke.ts'
import type { AimBox } from '../../aim/types.ts'
import { detachTable } from '../../shot/detach.ts'
import type { TipPlace } from '../hintBox.ts'
import { tutorialOf } from '../tutorialScreen.ts'
import { showPaths } from './paths.ts'
import { PowerStep } from './powerStep.ts'

/** Speed of the cue ball in lessons where the pull does not matter. */
export const LESSON_SPEED = 250 / 15

type TipKey = keyof Ixo['txtLib']['Demo']
/** Position of each ball, by its number. */
export type LessonTable = Record<number, readonly [x: number, y: number]>
interface LessonBox extends AimBox {
  btnMaster: Item
  dragBox: DragBox
  dragBar: Item
}

/**
 * Base of the lessons at the table. It sets up the balls, the aiming controls, which appear one by one, and the stroke.
 */
export abstract class Lesson extends AimView implements GameState<object> {
  abstract readonly name: string
  protected abstract readonly table: LessonTable
  /** Place of the tips, unless a step chooses another. */
  protected readonly tipPlace: TipPlace = 'foot'
  readonly hasRuler: boolean = false
  /** Whether the aim line also shows the cue ball's path after the contact. */
  protected readonly showsCuePath: boolean = true
  /** Set by `init`. */
  uiBox!: LessonBox
  readonly power = new PowerStep(this)

  /** Shows the first hint. */
  protected abstract begin(): void
  /** Speed of the cue ball for a cue that was pulled this far. */
  protected abstract speedOf(pull: number): number
  protected OnMasterButton() {}
  protected OnJumpButton() {}

  get hints() {
    return tutorialOf(this.ixo).hints
  }

  init(ixo: Ixo) {
    const { power } = this
    const look = barLook(ixo.cssLib, {
      master: () => this.OnMasterButton(),
      jump: () => this.OnJumpButton(),
      back() {},
      spin() {},
      dragStart: () => power.OnPowerDragStart(),
      drag: () => power.OnPowerDraging(),
      dragEnd: () => power.OnPowerDragEnd(),
    })
    this.uiBox = buildBox<LessonBox>(ixo, look, [...AIM_MEMBERS, 'btnMaster', 'dragBox', 'dragBar'])
  }

  enter() {
    const { ixo, gameEnv, uiBox } = this
    const { aimObj } = gameEnv
    const balls = Object.entries(this.table).map(([n, [x, y]]) => ({ ballId: Number(n), pos: [x, y, 0.55] }))
    ixo.lgcDemo.loadStateFmVO({ balls })
    ixo.lgcDemo.playAtBlack()
    ixo.ixoForm.setTimeout(TURN_SOUND, ixo.lgcDemo.commitSwitch, ixo.lgcDemo)
    detachTable(ixo)
    aimObj.setColideCallback(hit => this.OnTestRayEvent(hit))
    aimObj.setDisplay(0)
    uiBox.setDisplay(1)
    for (const control of [uiBox.boxCue, uiBox.cueMark]) control.setDisplay(0)
    gameEnv.stage.setCamSpring(DRAG_GLIDE)
    this.resetCam()
    this.updateCam()
    this.begin()
  }
  leave() {
    const { boxCue, btnBox } = this.uiBox
    detachTable(this.ixo)
    for (const box of [boxCue, btnBox]) if (box.getDisplay()) box.fadeOut(20)
  }

  /** Puts the camera behind the cue ball, looking along the table. */
  protected resetCam() {
    this.camAngleZ = Math.PI
    this.camAngleY = START_ELEVATION
    this.camDist = START_DISTANCE
    this.camTgt = above(this.cueBall.getPos())
    this.followAim()
  }
  /** Shows the cue and the aim line. */
  protected showAim(cueAngle = CUE_ANGLE, cueAlpha = 1) {
    const { aimObj } = this.gameEnv
    aimObj.setDisplay(1)
    aimObj.setCueAlpha(cueAlpha)
    aimObj.setCuePullAng(cueAngle, 1)
    aimObj.setCuePullPos(cueOffset(0), 1)
    this.resetAim()
  }
  override OnTestRayEvent(hit: Placed) {
    const ball = showPaths(this, hit, this.showsCuePath)
    if (this.camMode === MOD_STD) this.uiBox.btnMaster.setEnable(!!ball)
  }
  override speedShare(fullness: number) {
    return fullness ** 0.8
  }

  showTip(key: TipKey, place: TipPlace = this.tipPlace) {
    this.hints.showTip(place, this.ixo.txtLib.Demo[key])
    this.hints.showHintBox()
  }
  /** Called when the finger has done enough, and can lift. */
  praise() {
    this.hints.stopPointing()
    this.showTip('力度提示2')
  }
  /** Where a point of the table is on the screen. `unit` is the size of a HUD unit there, in table units. */
  protected onScreen(pos: V3): { point: Vec; unit: number } {
    const [w, h] = this.appEnv.scrSize
    const share = [...pos]
    const unit = this.gameEnv.stage.getMajorView().getCamera().space2Screen(share)
    return { point: [share[0] * w, share[1] * h], unit }
  }
  protected isBelowCueBall(y: number) {
    return y > this.onScreen(this.cueBall.getPos()).point[1]
  }

  /** Plays a stroke along the aim, without spin. */
  strike(pull: number) {
    const { ixo } = this
    const speed = this.aimDit.map(n => n * this.speedOf(pull))
    aimInsetView(this)
    this.hints.hideHintBox()
    ixo.switchState(ixo.stDemoRun, 0, { speed, trq: [0, 0, 0] })
  }
}
