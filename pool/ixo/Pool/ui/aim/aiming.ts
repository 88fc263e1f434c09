import type { V3 } from '#host/scene/types.ts'
import { SHOT_CLOCK } from '#protocol/shotClock.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { AimTurn } from './aimTurn.ts'
import { BallInHand } from './ballInHand.ts'
import { aimDirection, type CamMode, MOD_JUMP, MOD_STD, START_DISTANCE, TURN_GLIDE } from './camera.ts'
import { firstAzimuth } from './firstAim.ts'
import { allowsJump, allowsSpin } from './locks.ts'
import { PowerPull } from './powerPull.ts'
import { Steering } from './steering.ts'
import { cueOffset, gaugeOf, strokeOf } from './stroke.ts'
import { Tips } from './tips.ts'
import { AimTouch, type Gesture } from './touch.ts'
import type { AimBox, AimEnterVO } from './types.ts'
import { logFirstUse } from './usage.ts'
import { AimViews } from './views.ts'

/** Base of aiming by touch. Each variant adds its own controls, and decides what a finger does. */
export abstract class Aiming extends AimTurn {
  readonly touch = new AimTouch(this)
  readonly steering = new Steering(this)
  readonly ballInHand = new BallInHand(this)
  readonly views = new AimViews(this)
  readonly pull = new PowerPull(this)
  // Set by `init`.
  declare uiBox: AimBox
  tips!: Tips

  /** The stage locks the aim, so it jumps back after every drag. */
  forbidAim: 0 | 1 = 0
  /** The player's choice of how far a finger turns the aim: 0 fast, 1 normal, 2 accurate. */
  aimRate = 1
  /** Aim and power of the last stroke, which some stages show again in the next turn. */
  lastStroke: { azimuth: number; power: number } | null = null

  // ---------------------------------------------------------------------------------------- what a variant adds

  protected abstract override buildControls(): AimBox
  /** Applies a stage's locks and guides to the variant's own controls. */
  protected applyRule(_rule: AimRule) {}
  /** Shows the power gauge instead of the other controls, or the controls again. */
  abstract showPull(on: boolean): void
  /** Shows or hides the buttons. They are hidden while the player drags the cue ball. */
  abstract showButtons(on: boolean): void
  showPower(power: number) {
    this.uiBox.barPow.setValue(gaugeOf(power))
  }

  /** The gesture that begins with a press at this point, or null. `onBall`: the finger is on a cue ball in hand. */
  abstract gestureAt(x: number, y: number, onBall: boolean): Gesture | null
  /** Decides what an undecided gesture becomes, once the finger has moved this far. */
  decideGesture(_dx: number, _dy: number, _onBall: boolean): Gesture {
    return 'undecided'
  }
  /** How far the aim turns when the finger has moved `dx`, radians. */
  abstract angleOfDrag(dx: number): number
  startPull() {}
  movePull(_dy: number) {}
  endPull(_dx: number, _dy: number, _cancelled: boolean) {}
  /** Called after each touch, before the new aim is sent. */
  touchEnded() {}

  /** Switch to another view. Each arranges the buttons, and calls `views` for the camera. */
  protected abstract toStd(): void
  protected abstract toMaster(): void
  protected abstract toJump(): void

  // -------------------------------------------------------------------------------------------- start and end

  override init(ixo: Ixo) {
    super.init(ixo)
    this.aimRate = ixo.appEnv.getGameAimOpts()
    this.tips = new Tips(this)
  }

  override enter(before: GameState | null, vo: AimEnterVO, fmDlg: 0 | 1 = 0) {
    this.touch.listen()
    super.enter(before, vo, fmDlg)
    if (fmDlg) this.tips.resume()
    if (this.logic.suggestsUndo) this.checkUndoTip()
  }

  protected override startTurn(vo: AimEnterVO) {
    const { screen, rule, uiBox, tips } = this
    this.gameEnv.stage.setCamSpring(TURN_GLIDE)
    super.startTurn(vo)
    if (this.dataGame?.gameInfo?.fastGame) screen.startTimer(SHOT_CLOCK, this.OnTimer, this)

    this.ballInHand.startTurn()
    // A stage that goes on from a saved position has no locks or tips.
    if (!rule || screen.startVO.saved) return
    uiBox.btnJump.setEnable(allowsJump(this))
    uiBox.btnCuePos.setEnable(allowsSpin(this))
    uiBox.cueMark.setShader(rule.lockSpin ? 'shader://ImageGray' : 'shader://Image')
    this.forbidAim = rule.forbidAim ? 1 : 0
    this.applyRule(rule)
    tips.offer(rule)
  }

  protected override restCue() {
    super.restCue()
    this.#showLastStroke()
  }
  #showLastStroke() {
    const { preAimObj } = this.gameEnv
    if (!this.rule?.isOST || !this.lastStroke || !preAimObj) return
    const { azimuth, power } = this.lastStroke
    preAimObj.setDisplay(1)
    preAimObj.setAimMode(0)
    preAimObj.setAim(this.cueBall.getPos(), aimDirection(azimuth), 50, 0, 1)
    preAimObj.setSegColor([1, 0, 0, 1])
    preAimObj.setSegAddBlend(1)
    preAimObj.setSegFade(1)
    preAimObj.setSegEndMark(0)
    preAimObj.setCueAlpha(0.3)
    preAimObj.setCuePullPos(cueOffset(power), 0)
  }

  override leave(next: GameState | null, toDlg: 0 | 1 = 0) {
    this.touch.abort()
    this.pull.abort()
    this.tips.leave(toDlg)
    super.leave(next, toDlg)
  }

  override resetGame() {
    super.resetGame()
    this.tips.resetGame()
  }
  override nextGame() {
    super.nextGame()
    this.forbidAim = 0
    this.lastStroke = null
    this.tips.nextGame()
  }
  /** Suggests an undo when no ball can be potted. */
  checkUndoTip() {
    const { ixo, logic, screen, page } = this
    const { aiAimCue }: Partial<Ixo> = ixo
    if (!aiAimCue) return
    const seeker = { hitBallType: logic.curPlayer.hitBallType, setAIAim() {} }
    const { length } = new aiAimCue(logic, seeker).getShootDownBalls()
    page.tqz.DBOut(`checkUndoTip: ${length}`)
    if (!length) screen.showUndoTip()
  }

  // --------------------------------------------------------------------------------------------------- camera

  /** Sets the camera and the aim for the start of a turn. */
  resetCam() {
    this.camMode = MOD_STD
    this.camZDelta = this.usedMaster = 0
    this.tgtBall = null
    this.camAngleZ = firstAzimuth(this, !!this.isGameShooted)
    this.steering.lookFromStart(START_DISTANCE)
  }
  setCamMode(mode: CamMode) {
    if (mode === this.camMode) return
    logFirstUse(this.ixo, { mode })
    if (mode === MOD_STD) this.toStd()
    else if (mode === MOD_JUMP) this.toJump()
    else if (this.tgtBall) this.toMaster()
  }
  /**
   * Distance from a point on the screen to where `pos` is drawn, in HUD units. `unit`: table units in a HUD unit there.
   */
  offsetOnScreen(pos: V3, x: number, y: number) {
    const [w, h] = this.appEnv.scrSize
    const point = [...pos]
    const unit = this.viewCam.space2Screen(point)
    return { dx: point[0] * w - x, dy: point[1] * h - y, unit }
  }

  // --------------------------------------------------------------------------------------------------- stroke

  strike(power: number) {
    this.lastStroke = { azimuth: this.camAngleZ, power }
    this.gameEnv.preAimObj?.setDisplay(0)
    this.tips.endPlaceTip()
    this.launch(strokeOf(this, power, this.cuePos, this.rule?.powerGuide))
  }

  override showCuePosDlg() {
    // Another finger may still hold the cue or the cue ball.
    this.touch.cancel()
    this.tips.use('spin')
    super.showCuePosDlg()
  }
}
