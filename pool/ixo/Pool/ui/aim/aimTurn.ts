import type { Camera, Placed, TouchBox, V3 } from '#host/scene/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { MoveVO } from '../../game/moves.ts'
import { Log } from '../../game/rules/log.ts'
import { isBall, isKind } from '../shot/bodies.ts'
import { passTurn } from '../shot/passTurn.ts'
import { AimView } from './aimView.ts'
import { aimInsetView, CENTRE_HIT, CUE_ANGLE, cueOffset } from './stroke.ts'
import type { AimEnterVO, AimingState, ShootVO, TurnBox } from './types.ts'

/** Delay before the sound of a new turn, ms. */
export const TURN_SOUND = 200

/**
 * A turn of the player at this device, from `enter` to the stroke, which the shot run then plays. It is the base for
 * aiming by touch and in AR. While the hit-point dialog is open, the turn pauses, but its state stays current.
 */
export abstract class AimTurn extends AimView implements AimingState {
  readonly name = 'stAim'
  initVO: AimEnterVO = {}
  /** Set by `init`. */
  uiBox!: TurnBox
  readonly leftButtonsH: number = 138
  /** How steeply the cue points down, radians. */
  protected readonly cueAngle: number = CUE_ANGLE
  /** Whether the cue strikes almost at once when the rules want that. */
  protected readonly followsFastShoot: boolean = true

  /** Hit point on the cue ball, in ball radii from its centre: x to the right, y down. */
  cuePos: V3 = CENTRE_HIT
  /** The stroke of this turn has been played. */
  isShooted: 0 | 1 = 0
  /** At least one stroke of this game has been played. */
  isGameShooted: 0 | 1 = 0
  /** The aim line stays hidden until the balls rest. */
  waitSimStop: 0 | 1 = 0
  /** The shot clock has run out, so the player's moves are no longer sent to his opponent. */
  timeOut: 0 | 1 = 0

  /** The hit-point dialog is open, and the turn pauses. */
  #inDialog = false

  get viewCam(): Camera {
    return this.gameEnv.stage.getMajorView().getCamera()
  }
  get touchBox(): TouchBox {
    return this.gameEnv.stage.getTouchBox()
  }

  // ---------------------------------------------------------------------------------------- what a variant adds

  /** Builds the hidden controls, below those of the screen. */
  protected abstract buildControls(): TurnBox
  /** Moves the controls to their places. Called whenever the turn is entered. */
  protected abstract placeControls(): void
  protected abstract showControls(fmDlg: 0 | 1): void
  protected abstract hideControls(): void
  /** Sets the camera and the aim for the start of a turn. */
  abstract resetCam(): void

  // -------------------------------------------------------------------------------------------- start and end

  init(ixo: Ixo) {
    ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
    ixo.loadAudio('Master', 'ixo/Pool/audio/master.wav')
    this.uiBox = this.buildControls()
  }

  /** `fmDlg`: the player comes back from the hit-point dialog, in the same turn. */
  enter(_before: GameState | null, vo: AimEnterVO, fmDlg: 0 | 1 = 0) {
    const { ixo, gameEnv, uiBox } = this
    const { aimObj, simFeild } = gameEnv
    ixo.camBox?.setDisplay(0)
    this.touchBox.setOnGndEvent(null)
    this.touchBox.setOnRayEvent(null)
    this.placeControls()
    uiBox.setDisplay(1)
    uiBox.setUIEvent(1)
    this.isShooted = 0
    aimObj.setColideCallback(hit => this.OnTestRayEvent(hit))
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    simFeild.setObjColideCallback(this.OnObjColide, this)
    if (!fmDlg) this.startTurn(vo)
    this.showControls(fmDlg)
  }

  protected startTurn(vo: AimEnterVO) {
    const { ixo, logic } = this
    this.gameEnv.game.setUpdateTime(1)
    this.screen.startClock()
    this.initVO = vo
    this.startPlacing(vo)
    this.resetCam()
    this.#showCue()
    this.setCuePos(CENTRE_HIT)
    this.uiBox.btnCuePos.setEnable(1)
    ixo.dlgCuePos.resetCuePos(0)
    ixo.ixoForm.setTimeout(TURN_SOUND, logic.commitSwitch, logic)
    this.timeOut = 0
  }

  /** Shows the cue as soon as no ball moves. */
  #showCue() {
    const { aimObj, simFeild } = this.gameEnv
    this.waitSimStop = simFeild.getMoveObjNum() > 0 ? 1 : 0
    if (this.waitSimStop) {
      aimObj.setDisplay(0)
      this.hideContact()
    } else this.restCue()
  }
  protected restCue() {
    const { aimObj } = this.gameEnv
    aimObj.setDisplay(1)
    aimObj.setCuePullAng(this.cueAngle, 1)
    aimObj.setCuePullPos(cueOffset(0), 1)
  }
  OnSimMotion(moving: 0 | 1) {
    if (!this.waitSimStop || moving) return
    // The cue ball may have moved since the aim line was drawn.
    this.resetAim()
    this.#showCue()
  }

  /** `toDlg`: the player only opens the hit-point dialog, and the turn goes on afterwards. */
  leave(_next: GameState | null, toDlg: 0 | 1 = 0) {
    const { ixo, gameEnv, touchBox, screen } = this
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
  }
  nextGame() {
    this.isGameShooted = 0
  }
  undoGame() {
    this.gameEnv.aimObj.setDisplay(0)
  }

  /** The shot clock has run out, so the turn is passed. */
  OnTimer() {
    if (this.timeOut) return
    passTurn(this.ixo)
    this.timeOut = 1
  }

  override report(move: MoveVO, noMerge?: 0 | 1) {
    // The position of the cue ball is sent even after the time has run out, since both devices must have the same
    // table.
    if (!this.timeOut || move.op === 'cuePos') this.dataGame?.NT_SubmitMove(move, 0, noMerge)
  }
  reportAim(type: 'key' | 'fx' = 'fx', noMerge?: 0 | 1) {
    const { camAngleZ: angZ, camAngleY: angY, camDist: dist } = this
    this.report({ op: 'cueAim', type, showFX: 1, cuePos: this.cueBall.getPos(), angZ, angY, dist }, noMerge)
  }

  // --------------------------------------------------------------------------------------------------- stroke

  /** Passes the stroke on to the pocket call or the shot run. */
  protected launch({ speed, trq }: Pick<ShootVO, 'speed' | 'trq'>) {
    const { ixo, gameEnv, logic, screen, camAngleZ, gostVO } = this
    logic.logDragCueEnd(gameEnv.aimObj.getCuePullPos())
    const cuePos = this.cueBall.getPos()
    this.reportAim('key')
    this.report({ op: 'shootCue', type: 'key', showFX: 1, speed, trq, cuePos, gostVO })
    this.page.tqz.DBOut(`Shoot: ${camAngleZ}`)
    aimInsetView(this)
    this.isShooted = this.isGameShooted = 1
    screen.hideTimer()
    const shot: ShootVO = { speed, trq, cuePos, gostVO }
    if (logic.newRndVO.chooseHole) {
      ixo.switchState(ixo.stChooseHole, 0, shot)
      return
    }
    if (this.followsFastShoot && logic.fastShoot) shot.fastShoot = 1
    logic.saveShootVO({ ...shot, camAngleZ })
    ixo.switchState(ixo.stShootRun, 0, shot)
  }

  /** Reports collisions with coins, since a moving coin can run into a ball while the player aims. */
  OnObjColide(a: Placed, b: Placed) {
    const { logic } = this
    if (!isKind(a, 'coin') && !isKind(b, 'coin')) return
    if (isBall(a)) logic.aimCldLog(Log.coin, a, b)
    else logic.aimCldLog(Log.coin, b, a)
  }

  // ---------------------------------------------------------------------------------------------- hit point

  /** Shows a new hit point. `report`: the player has just chosen it, so it is sent to his opponent. */
  setCuePos(pos: V3, report: 0 | 1 = 0) {
    this.cuePos = pos
    const [x, y] = pos
    this.uiBox.cueMark.setPos([x * 26, y * 26])
    if (report) this.report({ op: 'hitPos', type: 'fx', pos: [x, y] })
  }
  showCuePosDlg() {
    const { ixo, rule } = this
    this.leave(null, 1)
    this.screen.hidePlayTip()
    const vo = { replay: 0, callback: this.setCuePos.bind(this), callObj: this } as const
    if (rule?.cuePosGuide && ixo.dlgGuideCuePos)
      ixo.dlgGuideCuePos.show({ ...vo, cuePosGuide: rule.cuePosGuide })
    else ixo.dlgCuePos.show(vo)
    this.report({ op: 'hitPosBegin', type: 'key' })
  }
  /** Called when the hit-point dialog has closed. */
  OnCuePosDone() {
    // The turn may have ended while the dialog was open.
    if (!this.#inDialog) return
    this.#inDialog = false
    this.enter(null, this.initVO, 1)
    const [x, y] = this.cuePos
    this.report({ op: 'hitPosEnd', type: 'key', pos: [x, y] })
  }
}
