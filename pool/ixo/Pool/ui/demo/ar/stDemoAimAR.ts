/*
 * Guides one AR stroke through three stages, move, aim and drag, which only ever advance. Carrying
 * the cue ball near the ring fixes it there, and putting it down starts the aim stage. Walking
 * around then turns the aim until it is close enough to the wanted azimuth, which locks it and
 * brings in the cue. Each step changes the tip, the mask and the hand of the tutorial's hint box,
 * and the release plays a stroke of fixed power.
 */
import type { Placed, V3 } from '#host/scene/types.ts'
import { EASE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../../game/ixo.ts'
import { CUE_SPOT } from '../../../game/lessons/lgc_demo.ts'
import { LINE_COLOR, showContact } from '../../aim/aimLine.ts'
import { azimuthTo } from '../../aim/camera.ts'
import { ARAiming, WEAKEST_PULL } from '../../ar/arAiming.ts'
import { moveButtonAt, pullAreaAt } from '../../ar/controls.ts'
import type { Sight } from '../../ar/standpoint.ts'
import { isBall } from '../../shot/bodies.ts'
import { tutorialOf } from '../tutorialScreen.ts'

/** Distance from the ring within which the carried ball jumps onto it, on each axis. */
const SPOT_RANGE = 1
/** The aim that pots the 8 in the corner pocket, and how near to it the player must come; radians. */
const AIM = { azimuth: -0.125, range: 0.08 }
/** Power of the lesson's stroke, whatever the pull. */
const PULL = 80
/** Height of the tips: below the back button, and lower while the player looks for the ball. */
const TOP = 150
const LOWER = 300

/** The AR lesson: carry the cue ball to the ring, walk around until the aim is right, pull the cue and release it. */
class stDemoAimAR extends ARAiming {
  protected readonly reach = 1000
  demoStage: 'move' | 'aim' | 'drag' = 'move'
  /**
   * Set once the ball has jumped onto the ring. The stage itself changes only when the ball is put
   * down.
   */
  isMoveDone = false
  #tip: keyof Ixo['demoTxt'] | null = null

  get #hints() {
    return tutorialOf(this.ixo).hints
  }
  /**
   * Writes a tip only when its key differs from the last one, since drag events may ask for the
   * same tip again and again. A new height with the same key has no effect.
   */
  #showTip(tip: keyof Ixo['demoTxt'], y = TOP) {
    if (tip !== this.#tip) this.#hints.showTip(y + this.ixo.cssLib.uiTopGap, this.ixo.demoTxt[tip])
    this.#tip = tip
  }
  #pointAt(control: 'moveButton' | 'pullArea' | null) {
    const hints = this.#hints
    const css = this.ixo.cssLib
    if (control === 'moveButton') {
      hints.showMask(moveButtonAt(css), 180, 180)
      hints.showHand(moveButtonAt(css))
    } else if (control === 'pullArea') {
      const [x, y] = pullAreaAt(css)
      hints.showMask([x, y], 180, 380)
      // The hand starts 130 above the centre and showHandV moves it down by 300, to 170 below.
      // That stays inside the window, which reaches 190 each way.
      hints.showHandV([x, y - 130])
    } else {
      hints.hideMask()
      hints.hideHand()
    }
  }

  protected showControls() {
    this.uiBox.btnJump.setDisplay(0)
    this.gameEnv.aimObj.setDisplay(0)
  }
  protected hideControls() {
    const { boxCue, btnBox } = this.uiBox
    for (const box of [boxCue, btnBox]) if (box.getDisplay()) box.fadeOut(20)
  }

  /** When the aim is right, it no longer follows the device. */
  protected override followDevice() {
    if (this.demoStage !== 'drag') super.followDevice()
  }
  protected showHint(sight: Sight) {
    const good = sight === 'good'
    // While aiming, a good view needs no tip from here, because aimFromDevice chooses it. A bad
    // view hides the aim line and tells the player how to stand.
    if (this.demoStage === 'aim') {
      this.gameEnv.aimObj.setDisplay(good)
      if (!good) this.#showTip(sight === 'tooFar' ? '请近白球' : '请看白球')
      return
    }
    const { btnBox } = this.uiBox
    if (good) btnBox.fadeIn(0, EASE.inOut)
    else if (btnBox.getDisplay()) btnBox.fadeOut(10)
    this.#pointAt(good ? 'moveButton' : null)
    this.#showTip(good ? '可以摆球' : sight === 'tooFar' ? '请近白球2' : '请看白球2', LOWER)
  }

  // ---------------------------------------------------------------------------------------------------- move

  override liftCue() {
    super.liftCue()
    this.#pointAt(null)
    this.#showTip('移动白球')
  }
  protected override carryCue(placeDelta: V3) {
    // The ball now rests on the ring, and further movement of the device must not drag it off
    // again.
    if (this.isMoveDone) return
    super.carryCue(placeDelta)
    const pos = this.cueBall.getPos()
    // Tests each axis by itself, after the ball has moved. Offsets of 0.9 on two axes pass,
    // although the distance is about 1.27; an offset of 1 on a single axis fails.
    if (CUE_SPOT.some((wanted, axis) => Math.abs(pos[axis] - wanted) >= SPOT_RANGE)) return
    this.moveCueTo(...CUE_SPOT)
    this.isMoveDone = true
    this.#pointAt('moveButton')
    this.#showTip('开始瞄准')
  }
  override putDownCue() {
    super.putDownCue()
    // A ball put down away from the ring leaves the lesson in the move stage.
    if (!this.isMoveDone) return
    this.demoStage = 'aim'
    this.#pointAt(null)
    for (const done of [this.ixo.lgcDemo.cueMark, this.gameEnv.placeCueObj, this.uiBox.btnMovCue])
      done?.setDisplay(0)
  }

  // ----------------------------------------------------------------------------------------------------- aim

  protected aimFromDevice() {
    if (this.demoStage !== 'aim') return
    const azimuth = azimuthTo(this.device.camPos, this.cueBall.getPos())
    // Accepts azimuths between -0.205 and -0.045. For example, -0.18 is 0.055 off and jumps to
    // -0.125, while -0.21 is 0.085 off and is kept as it is.
    const isRight = Math.abs(azimuth - AIM.azimuth) < AIM.range
    this.camAngleZ = isRight ? AIM.azimuth : azimuth
    this.resetAim()
    if (!isRight) {
      this.#showTip(this.runBallObj ? '瞄准袋口' : '瞄准黑球')
      return
    }
    // From here on followDevice does nothing, so the azimuth just set stays fixed while the player
    // pulls the cue.
    this.demoStage = 'drag'
    this.uiBox.boxCue.fadeIn(10, EASE.brake)
    this.#askForPull()
  }
  OnTestRayEvent(hit: Placed) {
    if (isBall(hit)) showContact(this, hit)
    else this.gameEnv.aimObj.setSegColor(LINE_COLOR)
  }
  override speedShare(fullness: number) {
    // Lifts the middle of the range and keeps its ends: half fullness gives about 0.57, while 0
    // and 1 stay as they are.
    return fullness ** 0.8
  }

  // ---------------------------------------------------------------------------------------------------- pull

  #askForPull() {
    this.setCaption(false)
    this.#pointAt('pullArea')
    this.#showTip('开始拉杆')
  }
  override OnPowerDragStart() {
    super.OnPowerDragStart()
    this.setCaption(null)
    this.#pointAt(null)
    this.#showTip('向下拉杆')
  }
  override OnPowerDraging(pull: number) {
    super.OnPowerDraging(pull, 0)
    // A pull of exactly 80 still asks for more; only above it does the tip tell the player to let
    // go.
    this.#showTip(pull > PULL ? '松手击球' : pull >= WEAKEST_PULL ? '向下拉杆2' : '向下拉杆')
  }
  protected override cancelPull() {
    super.cancelPull()
    // The stage stays at drag, so the player repeats only the pull and keeps the aim.
    this.#askForPull()
  }
  protected override strike() {
    this.#hints.hideTip()
    super.strike(PULL)
  }
}

/**
 * Registered as stAim, the state to which the AR tutorial screen switches when it starts the
 * lesson.
 */
export default (ixo: Ixo) => ixo.addState('stAim', new stDemoAimAR(ixo))
