import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../../game/ixo.ts'
import { azimuthTo, distanceAt, MOD_MASTER, START_ELEVATION } from '../../aim/camera.ts'
import { draggedSpot, placeCueBall } from '../../aim/placing.ts'
import { awaitAim, awaitGesture } from './gestures.ts'
import { Lesson, type LessonTable } from './lesson.ts'

/** Where the player must place the cue ball. Within `SPOT_RANGE` on each axis it jumps there. */
const SPOT: V3 = [40, 50, 0.55]
const SPOT_RANGE = 1
const BLACK: V3 = [45, 57, 0.55]
/** Distance from the cue ball, and from the 8, within which a press counts as on the ball; table units on each axis. */
const GRAB_RANGE = 1.5
const TAP_RANGE = 1.2
/** A deep blue. The aim line draws lighter colours as ivory. */
const BLUE = [0, 0.2, 0.85, 1]

/** The second lesson: place the cue ball, aim by a tap, then finely in the master view. */
class stDemoAim2 extends Lesson {
  readonly name = 'stDemoAim2'
  protected readonly table: LessonTable = { 0: [50, 50] }
  /** At the top, since the balls are in the lower half of the master view. */
  protected override readonly tipPlace = 'head'

  override init(ixo: Ixo) {
    super.init(ixo)
    ixo.loadAudio('Master', 'ixo/Pool/audio/master.wav')
  }
  protected override resetCam() {
    this.camLow = 5
    super.resetCam()
  }
  #isAt(pos: V3, range: number, x: number, y: number) {
    const { point, unit } = this.onScreen(pos)
    return Math.max(Math.abs(point[0] - x), Math.abs(point[1] - y)) * unit < range
  }

  /** Shows an inset with the mark around a ball in hand, which the first tip explains. */
  protected begin() {
    const { gameEnv, hints } = this
    gameEnv.placeCueObj.setPos(this.cueBall.getPos())
    gameEnv.placeCueObj.setDisplay(1)
    const view = gameEnv.stage.getExView(0)
    view?.getCamera().placeAtAndViewAt([46, 50, 4], [50, 50, 0], [0, 0, 1])
    view?.setActive(1)
    view?.bind2GraphicImg(hints.camImg)
    hints.camBox.fadeIn(30)
    hints.readOut('aboveInset', this.ixo.txtLib.Demo.摆球提示1, () => {
      view?.setActive(0)
      hints.camBox.fadeOut(30)
      this.#placeCueBall()
    })
  }

  // --------------------------------------------------------------------------------------------------- place

  #placeCueBall() {
    const marker = this.gameEnv.placeCross(1.2, BLUE)
    marker.setPos(SPOT)
    marker.setDisplay(1)
    this.showTip('摆球提示2')
    const press = (x: number, y: number) =>
      this.#isAt(this.cueBall.getPos(), GRAB_RANGE, x, y) ? this.#grab(marker) : { release: () => false }
    awaitGesture(this, press, () => this.#tapBlack())
  }
  #grab(marker: Placed) {
    const { cueBall, gameEnv } = this
    const from = cueBall.getPos()
    let placed = false
    this.lookAtPlacing()
    cueBall.startPlace()
    this.hints.hideHintBox()
    const move = (dx: number, dy: number) => {
      if (placed) return
      const wanted = draggedSpot(from, dx, dy, this.onScreen(cueBall.getPos()).unit, this.camAngleZ)
      const spot = placeCueBall(this.logic, this.placing, wanted, false) ?? cueBall.getPos()
      placed = SPOT.every((n, axis) => Math.abs(spot[axis] - n) < SPOT_RANGE)
      if (placed) {
        cueBall.placeAt(SPOT)
        for (const mark of [marker, gameEnv.placeCueObj]) mark.setDisplay(0)
        this.praise()
      } else gameEnv.placeCueObj.setPos(spot)
      this.camTgt = cueBall.getPos()
      this.camAngleY = START_ELEVATION
      this.camDist = distanceAt(START_ELEVATION)
      this.followAim()
      this.updateCam()
    }
    const release = () => {
      cueBall.endPlace()
      return placed
    }
    return { move, release }
  }

  // ----------------------------------------------------------------------------------------------------- aim

  #tapBlack() {
    const black = this.ixo.lgcDemo.addEditBall(8, BLACK[0], BLACK[1])
    this.showTip('点球提示')
    if (black?.getPos) this.hints.showTap(black)
    const press = (x: number, y: number) => {
      const hit = this.#isAt(BLACK, TAP_RANGE, x, y)
      if (hit) this.hints.hideTap()
      return { release: () => hit }
    }
    awaitGesture(this, press, () => this.#offerMaster())
  }
  #offerMaster() {
    const { btnMaster } = this.uiBox
    this.camAngleZ = azimuthTo(this.cueBall.getPos(), BLACK)
    this.followAim()
    this.updateCam()
    this.showAim()
    btnMaster.fadeIn(20)
    this.hints.showTap(btnMaster)
    this.showTip('点大师提示')
  }
  protected override OnMasterButton() {
    if (this.camMode === MOD_MASTER || !this.tgtBall) return
    const { ixo, hints } = this
    const { scrW, scrH, uiBottomGap } = ixo.cssLib
    ixo.playAudio('Master')
    this.camMode = MOD_MASTER
    this.lookAlongTarget()
    this.updateCam()
    this.uiBox.btnMaster.fadeOut(10)
    hints.hideTap()
    hints.pointAtLane([scrW / 2, scrH - 300 - uiBottomGap], 500, 200)
    this.showTip('大师瞄准提示')
    awaitAim(this, { azimuth: -2.0810458, range: 0.01, dragPerRadian: () => 5000 }, () => this.power.start())
  }

  protected speedOf(pull: number) {
    return pull / 15
  }
}

declare module '../../../game/ixo.ts' {
  interface Ixo {
    stDemoAim2: stDemoAim2
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoAim2', new stDemoAim2(ixo))
