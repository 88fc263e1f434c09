import type { Camera, Placed, TouchBox, V3 } from '#host/scene/types.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { MoveVO } from '../../game/moves.ts'
import { Log } from '../../game/rules/log.ts'
import { isBall, isKind } from '../shot/bodies.ts'
import { passTurn, SHOT_CLOCK } from '../shot/passTurn.ts'
import { AimView } from './aimView.ts'
import { BallInHand } from './ballInHand.ts'
import { aimDirection, type CamMode, MOD_JUMP, MOD_STD, START_DISTANCE, TURN_GLIDE } from './camera.ts'
import { firstAzimuth } from './firstAim.ts'
import { PowerPull } from './powerPull.ts'
import { Steering } from './steering.ts'
import { aimInsetView, CENTRE_HIT, CUE_ANGLE, cueOffset, gaugeOf, strokeOf } from './stroke.ts'
import { Tips } from './tips.ts'
import { AimTouch, type Gesture } from './touch.ts'
import type { AimBox, AimEnterVO, AimingState, ShootVO } from './types.ts'
import { logFirstUse } from './usage.ts'
import { AimViews } from './views.ts'

/** Until the sound of a new turn, ms. */
const TURN_SOUND = 200

/**
 * The player at this device aims and strikes. This base runs the turn and owns the parts that all aiming variants
 * share; a variant adds its controls and says what a finger does.
 *
 * A turn: `enter`, touches, and the stroke, which leaves for the shot run. The hit-point dialog suspends the turn without a
 * switch of states.
 */
export abstract class Aiming extends AimView implements AimingState {
  readonly name = 'stAim'
  initVO: AimEnterVO = {}

  readonly touch = new AimTouch(this)
  readonly steering = new Steering(this)
  readonly ballInHand = new BallInHand(this)
  readonly views = new AimViews(this)
  readonly pull = new PowerPull(this)
  // From `init` on.
  uiBox!: AimBox
  tips!: Tips

  /** Hit point on the cue ball in its radii: x to the right, y down. */
  cuePos: V3 = CENTRE_HIT
  /** The stroke of this turn has been played. */
  isShooted: 0 | 1 = 0
  /** This game has had a stroke. */
  isGameShooted: 0 | 1 = 0
  /** The stage locks the aim: it snaps back after every drag. */
  forbidAim: 0 | 1 = 0
  /** The player's choice of how far a finger turns the aim: 0 fast, 1 normal, 2 accurate. */
  aimRate = 1
  /** Aim and pull of the last stroke, which a stage may keep in sight. */
  lastStroke: { azimuth: number; power: number } | null = null
  /** The aim line waits for the balls. */
  waitSimStop: 0 | 1 = 0
  /** The shot clock has run out: nothing goes to the other player any more. */
  timeOut: 0 | 1 = 0

  /** The hit-point dialog covers the turn. */
  #inDialog = false

  get viewCam(): Camera {
    return this.gameEnv.stage.getMajorView().getCamera()
  }
  get touchBox(): TouchBox {
    return this.gameEnv.stage.getTouchBox()
  }

  // ---------------------------------------------------------------------------------------- what a variant adds

  /** Builds the controls under the screen's own, hidden. */
  protected abstract buildControls(): AimBox
  /** Puts the controls into their places, at every entry. */
  protected abstract placeControls(): void
  protected abstract showControls(fmDlg: 0 | 1): void
  protected abstract hideControls(): void
  /** Applies a stage's locks and guides to the variant's own controls. */
  protected applyRule(_rule: AimRule) {}
  /** Shows the power gauge in place of the other controls, or the other way round. */
  abstract showPull(on: boolean): void
  /** The controls are hidden while the cue ball is dragged. */
  abstract showButtons(on: boolean): void
  showPower(power: number) {
    this.uiBox.barPow.setValue(gaugeOf(power))
  }

  /** The gesture that a press here begins; null to ignore it. */
  abstract gestureAt(x: number, y: number): Gesture | null
  /** How far the aim turns when the finger has moved `dx`, radians. */
  abstract angleOfDrag(dx: number): number
  moveUndecided(_dx: number, _dy: number, _x: number, _y: number) {}
  movePull(_dy: number) {}
  endPull(_dx: number, _dy: number, _cancelled: boolean) {}
  /** After every touch, before its aim is sent. */
  touchEnded() {}

  /** Each arranges the buttons and has `views` switch. */
  protected abstract toStd(): void
  protected abstract toMaster(): void
  protected abstract toJump(): void

  // -------------------------------------------------------------------------------------------- start and end

  init(ixo: Ixo) {
    ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
    ixo.loadAudio('Master', 'ixo/Pool/audio/master.wav')
    this.uiBox = this.buildControls()
    this.aimRate = ixo.appEnv.getGameAimOpts()
    this.tips = new Tips(this)
  }

  /** `fmDlg`: back from the hit-point dialog, in the same turn. */
  enter(_before: GameState | null, vo: AimEnterVO, fmDlg: 0 | 1 = 0) {
    const { ixo, gameEnv, uiBox } = this
    const { aimObj, simFeild } = gameEnv
    ixo.camBox?.setDisplay(0)
    this.touchBox.setOnGndEvent(null)
    this.touchBox.setOnRayEvent(null)
    this.touch.listen()
    this.placeControls()
    uiBox.setDisplay(1)
    uiBox.setUIEvent(1)
    this.isShooted = 0
    aimObj.setColideCallback(hit => this.OnTestRayEvent(hit))
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    simFeild.setObjColideCallback(this.OnObjColide, this)
    if (!fmDlg) this.#startTurn(vo)
    this.showControls(fmDlg)
    if (this.logic.suggestsUndo) this.checkUndoTip()
  }

  #startTurn(vo: AimEnterVO) {
    const { ixo, logic, screen, rule, uiBox, tips } = this
    const { ixoForm } = ixo
    this.gameEnv.game.setUpdateTime(1)
    this.gameEnv.stage.setCamSpring(TURN_GLIDE)
    screen.startClock()
    this.initVO = vo
    this.startPlacing(vo)
    this.resetCam()
    this.#showCue()
    this.setCuePos(CENTRE_HIT)
    uiBox.btnCuePos.setEnable(1)
    ixo.dlgCuePos.resetCuePos(0)
    ixoForm.setTimeout(TURN_SOUND, logic.commitSwitch, logic)
    this.timeOut = 0
    if (this.dataGame?.gameInfo?.fastGame) screen.startTimer(SHOT_CLOCK, this.OnTimer, this)

    this.ballInHand.startTurn()
    // A resumed stage has no locks and no tips.
    if (!rule || screen.startVO.saved) return
    uiBox.btnJump.setEnable(!rule.lockJump)
    uiBox.btnCuePos.setEnable(!rule.lockSpin)
    uiBox.cueMark.setShader(rule.lockSpin ? 'shader://ImageGray' : 'shader://Image')
    this.forbidAim = rule.forbidAim ? 1 : 0
    this.applyRule(rule)
    tips.offer(rule)
  }

  /** The cue comes out as soon as no ball moves. */
  #showCue() {
    const { aimObj, simFeild } = this.gameEnv
    this.waitSimStop = simFeild.getMoveObjNum() > 0 ? 1 : 0
    if (this.waitSimStop) {
      aimObj.setDisplay(0)
      this.hideContact()
      return
    }
    aimObj.setDisplay(1)
    aimObj.setCuePullAng(CUE_ANGLE, 1)
    aimObj.setCuePullPos(cueOffset(0), 1)
    this.#showLastStroke()
  }
  OnSimMotion(moving: 0 | 1) {
    if (!this.waitSimStop || moving) return
    // The line was drawn from where the cue ball lay before.
    this.resetAim()
    this.#showCue()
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

  /** `toDlg`: only for the hit-point dialog. */
  leave(_next: GameState | null, toDlg: 0 | 1 = 0) {
    const { ixo, gameEnv, touchBox, screen, tips } = this
    this.touch.abort()
    this.pull.abort()
    tips.leave(toDlg)
    gameEnv.aimObj.setColideCallback(null)
    gameEnv.simFeild.setObjMotionOverallCallback(null)
    touchBox.setOnPenEvent(null)
    touchBox.setOnGndEvent(null)
    touchBox.setOnRayEvent(null)
    this.hideControls()
    const fromDialog = this.#inDialog
    this.#inDialog = !!toDlg
    if (toDlg) return
    if (fromDialog) {
      ixo.dlgCuePos.close()
      ixo.dlgGuideCuePos?.close()
    }
    gameEnv.simFeild.setObjColideCallback(null)
    screen.hideTimer()
    gameEnv.placeLineObj.setDisplay(0)
    gameEnv.placeCueObj.setDisplay(0)
    screen.pauseClock()
  }

  resetGame() {
    this.gameEnv.aimObj.setDisplay(0)
    this.isShooted = this.isGameShooted = 0
    this.tips.resetGame()
  }
  nextGame() {
    this.isGameShooted = this.forbidAim = 0
    this.lastStroke = null
    this.tips.nextGame()
  }
  undoGame() {
    this.gameEnv.aimObj.setDisplay(0)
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

  /** The shot clock has run out. */
  OnTimer() {
    if (this.timeOut) return
    passTurn(this.ixo)
    this.timeOut = 1
  }

  override report(move: MoveVO, noMerge?: 0 | 1) {
    // The place of the cue ball counts even then: both tables must agree.
    if (!this.timeOut || move.op === 'cuePos') this.dataGame?.NT_SubmitMove(move, 0, noMerge)
  }
  reportAim(type: 'key' | 'fx' = 'fx', noMerge?: 0 | 1) {
    const { camAngleZ: angZ, camAngleY: angY, camDist: dist } = this
    this.report({ op: 'cueAim', type, showFX: 1, cuePos: this.cueBall.getPos(), angZ, angY, dist }, noMerge)
  }

  // --------------------------------------------------------------------------------------------------- camera

  /** The view and the aim with which a turn begins. */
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
  /** From a point of the screen to where `pos` is drawn, in HUD units; `unit` turns those into table units. */
  offsetOnScreen(pos: V3, x: number, y: number) {
    const [w, h] = this.appEnv.scrSize
    const point = [...pos]
    const unit = this.viewCam.space2Screen(point)
    return { dx: point[0] * w - x, dy: point[1] * h - y, unit }
  }

  // --------------------------------------------------------------------------------------------------- stroke

  /** Hands the stroke to the pocket call or the shot run. */
  strike(power: number) {
    const { ixo, gameEnv, logic, rule, screen, camAngleZ, tips } = this
    // What a flying ball meets depends on its strength.
    const gostVO = this.camMode === MOD_JUMP ? null : this.gostVO
    logic.logDragCueEnd(gameEnv.aimObj.getCuePullPos())
    this.lastStroke = { azimuth: camAngleZ, power }
    gameEnv.preAimObj?.setDisplay(0)
    const { speed, trq } = strokeOf(this, power, this.cuePos, rule?.powerGuide)
    const cuePos = this.cueBall.getPos()
    this.reportAim('key')
    this.report({ op: 'shootCue', type: 'key', showFX: 1, speed, trq, cuePos, gostVO })
    this.page.tqz.DBOut(`Shoot: ${camAngleZ}`)
    aimInsetView(this)
    tips.endPlaceTip()
    this.isShooted = this.isGameShooted = 1
    screen.hideTimer()
    const shot: ShootVO = { speed, trq, cuePos, gostVO }
    if (logic.newRndVO.chooseHole) {
      ixo.switchState(ixo.stChooseHole, 0, shot)
      return
    }
    if (logic.fastShoot) shot.fastShoot = 1
    logic.saveShootVO({ ...shot, camAngleZ })
    ixo.switchState(ixo.stShootRun, 0, shot)
  }

  /** A coin may run into a ball while the player aims. */
  OnObjColide(a: Placed, b: Placed) {
    const { logic } = this
    if (!isKind(a, 'coin') && !isKind(b, 'coin')) return
    if (isBall(a)) logic.aimCldLog(Log.coin, a, b)
    else logic.aimCldLog(Log.coin, b, a)
  }

  // ---------------------------------------------------------------------------------------------- hit point

  /** `report`: the player has just chosen it. */
  setCuePos(pos: V3, report: 0 | 1 = 0) {
    this.cuePos = pos
    const [x, y] = pos
    this.uiBox.cueMark.setPos([x * 26, y * 26])
    if (report) this.report({ op: 'hitPos', type: 'fx', pos: [x, y] })
  }
  showCuePosDlg() {
    const { ixo, rule, tips } = this
    this.leave(null, 1)
    tips.use('spin')
    this.screen.hidePlayTip()
    const vo = { replay: 0, callback: this.setCuePos.bind(this), callObj: this } as const
    if (rule?.cuePosGuide && ixo.dlgGuideCuePos)
      ixo.dlgGuideCuePos.show({ ...vo, cuePosGuide: rule.cuePosGuide })
    else ixo.dlgCuePos.show(vo)
    this.report({ op: 'hitPosBegin', type: 'key' })
  }
  /** The dialog has closed. */
  OnCuePosDone() {
    // The turn may have ended behind the dialog.
    if (!this.#inDialog) return
    this.#inDialog = false
    this.enter(null, this.initVO, 1)
    const [x, y] = this.cuePos
    this.report({ op: 'hitPosEnd', type: 'key', pos: [x, y] })
  }
}
