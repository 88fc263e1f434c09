import type { Aiming } from './aiming.ts'
import { DRAG_GLIDE, MOD_STD } from './camera.ts'

/** Delay with which the aim follows the finger, so that lifting the finger does not spoil it; ms. */
const LAG = 30
/** Longest distance and duration (ms) of a tap. */
const TAP = { distance: 30, time: 500 }

/** Types of touch events. */
export const PRESS = 0
export const MOVE = 1
const CANCEL = 3

/** What a finger does: not decided yet, aim, aim on the ruler, pull the cue, or move the cue ball. */
export type Gesture = 'undecided' | 'aim' | 'fine' | 'pull' | 'place'

/** Follows one finger on the table from press to release, and carries out its gesture. */
export class AimTouch {
  /** Null while no finger is down. */
  gesture: Gesture | null = null
  penDown: 0 | 1 = 0
  penDownX = 0
  penDownY = 0
  penDownTime = 0
  /** True when the finger came down on a cue ball in hand. */
  #onBall = false
  /** Number of touches so far. It keeps a delayed move of one touch from affecting the next. */
  #touches = 0

  constructor(readonly aim: Aiming) {}

  listen() {
    this.aim.touchBox.setOnPenEvent(this.OnPenEvent, this)
  }
  OnPenEvent(msg: number, x: number, y: number, way: number): 0 | 1 {
    if (msg === PRESS) {
      if (way !== 1) return 0
      this.#press(x, y)
      return 1
    }
    if (!this.penDown) return 0
    if (msg === MOVE) this.#move(x, y)
    else this.#release(x, y, msg === CANCEL)
    return msg === MOVE ? 1 : 0
  }

  #press(x: number, y: number) {
    const { aim } = this
    this.cancel()
    this.#touches++
    this.#onBall = aim.ballInHand.isAt(x, y)
    this.gesture = aim.gestureAt(x, y, this.#onBall)
    if (!this.gesture) return
    aim.gameEnv.stage.setCamSpring(DRAG_GLIDE)
    this.penDown = 1
    this.penDownX = x
    this.penDownY = y
    this.penDownTime = aim.page.tqz.now()
    aim.steering.startDrag()
    aim.tips.hidePlaceTip()
    aim.screen.hideTopbox()
    aim.logic.hideCoin()
    if (this.gesture === 'place') this.#grabCueBall()
  }

  #move(x: number, y: number) {
    const { aim } = this
    const [dx, dy] = [x - this.penDownX, y - this.penDownY]
    if (this.gesture === 'place') {
      aim.ballInHand.drag(dx, dy)
      return
    }
    aim.tips.use('drag', 'aim')
    if (this.gesture === 'undecided') this.#decide(dx, dy)
    else if (this.gesture === 'pull') this.#delay(() => aim.movePull(dy))
    else this.#delay(() => aim.steering.adjustTouchAim(dx, dy, 1))
  }
  #decide(dx: number, dy: number) {
    const { aim } = this
    this.gesture = aim.decideGesture(dx, dy, this.#onBall)
    if (this.gesture === 'place') this.#grabCueBall()
    else if (this.gesture === 'pull') aim.startPull()
    else if (this.gesture === 'aim') {
      // The aim turns from this point on, so it does not jump.
      this.penDownX += dx
      this.penDownY += dy
    } else if (this.#onBall) this.#delay(() => aim.steering.adjustTouchAim(dx, dy, 0))
  }
  /** Runs `step` after a short delay, unless the touch or its gesture has changed by then. */
  #delay(step: () => void) {
    const [touch, gesture] = [this.#touches, this.gesture]
    const run = () => {
      if (touch === this.#touches && gesture === this.gesture) step()
    }
    this.aim.appEnv.form.setTimeout(LAG, run, this)
  }

  #grabCueBall() {
    this.aim.ballInHand.startDrag()
    this.aim.showButtons(false)
  }

  /** Ends a touch. `cancelled`: the system has ended it, for example for an incoming call, so no stroke is played. */
  #release(x: number, y: number, cancelled: boolean) {
    const { aim } = this
    const [dx, dy] = [x - this.penDownX, y - this.penDownY]
    const gesture = this.#end()
    const still = Math.abs(dx) < TAP.distance && Math.abs(dy) < TAP.distance && aim.camMode === MOD_STD
    let aimed = false
    if (gesture === 'place') {
      aim.ballInHand.endDrag()
      aim.showButtons(true)
    } else if (gesture === 'pull') aim.endPull(dx, dy, cancelled)
    else if (still) {
      const tap = !cancelled && aim.page.tqz.now() - this.penDownTime < TAP.time
      aimed = tap && aim.steering.tapToAim(x, y)
    } else aimed = gesture === 'aim'
    aim.touchEnded()
    if (aimed && aim.forbidAim) {
      aim.resetCam()
      return
    }
    aim.steering.settle()
    aim.tips.resumePlaceTip()
  }
  /** Ends the gesture without a stroke. The turn goes on. */
  cancel() {
    if (this.penDown) this.#release(this.penDownX, this.penDownY, true)
  }
  /** Called when the turn ends while a finger is down. */
  abort() {
    if (!this.penDown) return
    const gesture = this.#end()
    if (gesture === 'place') this.aim.cueBall.endPlace()
    if (gesture === 'pull') this.aim.gameEnv.aimObj.setBallSpeed(0)
  }
  #end() {
    const { aim, gesture } = this
    this.gesture = null
    this.penDown = 0
    aim.screen.showTopbox()
    aim.logic.unhideCoin()
    return gesture
  }
}
