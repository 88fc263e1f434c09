import { MOD_STD } from './camera.ts'
import { AimHand } from './hand.ts'

/** The aim follows the finger after this time, so that lifting it does not shake the aim; ms. */
const LAG = 30
const TAP = { way: 30, time: 500 }

/** What a finger does: not known yet, aim, aim on the ruler, pull the cue, move the cue ball. */
export type Gesture = 'open' | 'aim' | 'fine' | 'pull' | 'place'

/** One finger on the table, from its press to its end. */
export abstract class AimTouch extends AimHand {
  /** Null while no finger is down. */
  protected gesture: Gesture | null = null
  /** The stage leaves the player no aim of his own. */
  forbidAim: 0 | 1 = 0
  /** Counts fingers: what is late for one must not reach the next. */
  #touches = 0

  /** Says what the finger wants, as far as that is known; null when it wants nothing. */
  protected abstract press(x: number, y: number): Gesture | null
  /** The finger moves and has not decided yet. */
  protected moveOpen(_dx: number, _dy: number, _x: number, _y: number) {}
  protected movePull(_dy: number) {}
  protected endPull(_dx: number, _dy: number, _cancelled: boolean) {}
  /** After every finger, before its aim is settled. */
  protected lifted() {}
  /** A cue ball in the hand needs the whole page. */
  protected abstract showOthers(on: boolean): void

  OnPenEvent(msg: number, x: number, y: number, way: number): 0 | 1 {
    if (msg === 0) {
      if (way !== 1) return 0
      if (this.penDown) this.#lift(this.penDownX, this.penDownY, true)
      this.#touches++
      this.gesture = this.press(x, y)
      if (this.gesture) this.startTouch(x, y)
      if (this.gesture === 'place') this.grabCue()
      return 1
    }
    if (!this.penDown) return 0
    if (msg === 1) this.#move(x, y)
    else this.#lift(x, y, msg === 3)
    return msg === 1 ? 1 : 0
  }

  #move(x: number, y: number) {
    const [dx, dy] = [x - this.penDownX, y - this.penDownY]
    if (this.gesture === 'place') {
      this.movePlacing(dx, dy)
      return
    }
    this.tips.use('drag', 'aim')
    if (this.gesture === 'open') this.moveOpen(dx, dy, x, y)
    else if (this.gesture === 'pull') this.later(() => this.movePull(dy))
    else this.later(() => this.adjustTouchAim(dx, dy, 1))
  }
  /** What was meant for one finger or one gesture never reaches another. */
  protected later(step: () => void) {
    const [touch, gesture] = [this.#touches, this.gesture]
    const run = () => {
      if (touch === this.#touches && gesture === this.gesture) step()
    }
    this.appEnv.form.setTimeout(LAG, run, this)
  }

  protected grabCue() {
    this.gesture = 'place'
    this.startPlacing()
    this.showOthers(false)
  }

  /** `cancelled`: the system has taken the finger away, as a call does. Then nothing is struck. */
  #lift(x: number, y: number, cancelled: boolean) {
    const [dx, dy] = [x - this.penDownX, y - this.penDownY]
    const { gesture } = this
    this.gesture = null
    this.endTouch()
    const stays = Math.abs(dx) < TAP.way && Math.abs(dy) < TAP.way && this.camMode === MOD_STD
    let undone = false
    if (gesture === 'place') {
      this.endPlacing()
      this.showOthers(true)
    } else if (gesture === 'pull') this.endPull(dx, dy, cancelled)
    else if (stays) {
      const short = !cancelled && this.page.tqz.now() - this.penDownTime < TAP.time
      undone = short && this.tapToAim(x, y) && !!this.forbidAim
    } else undone = gesture === 'aim' && !!this.forbidAim
    this.lifted()
    if (undone) this.resetCam()
    else this.settleAim()
  }
  /** Whatever the finger was doing is over, since the turn is. */
  protected dropTouch() {
    if (!this.penDown) return
    const { gesture } = this
    this.gesture = null
    this.endTouch()
    if (gesture === 'place') this.cueBall.endPlace()
    if (gesture === 'pull') this.gameEnv.aimObj.setBallSpeed(0)
  }
}
