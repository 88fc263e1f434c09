import type { Placed, V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import { arEnvOf } from '../../game/ar/game_env_ar.ts'
import type { GameState } from '../../game/ixo.ts'
import { AimTurn } from '../aim/aimTurn.ts'
import { type CamMode, MOD_STD, START_ELEVATION } from '../aim/camera.ts'
import { longestPull } from '../aim/locks.ts'
import { cueOffset, FULL_POWER, strokeOf } from '../aim/stroke.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { logFirstUse } from '../aim/usage.ts'
import { type ARBox, BAR_REST, buildARControls } from './controls.ts'
import { type Sight, Standpoint } from './standpoint.ts'

/** Shortest pull that plays a stroke. */
export const WEAKEST_PULL = 10
/** Length of the pull that gives the same speed as full power in a game by touch. A pull can go on to 380. */
const FULL_PULL = 280
const GAUGE = 150
/** Value for placing the cue ball in the usage log, beside the camera modes. */
const MOD_PLACE = 3

/**
 * Base of aiming in AR, for the game and its lesson. The device stands for the cue: the aim follows it at each tick.
 * The player can also carry a cue ball in hand, and pulls the cue with a finger. Variants decide what is shown.
 */
export abstract class ARAiming extends AimTurn {
  declare uiBox: ARBox
  override readonly leftButtonsH = 262
  protected override readonly cueAngle = 0.2
  protected override readonly followsFastShoot = false
  readonly env = arEnvOf(this.ixo)
  readonly device = new Standpoint(this.env)
  /** Largest distance between player and cue ball, squared. */
  protected abstract readonly reach: number
  /** The hint that is shown. Null makes the next tick show one again. */
  aimHint: Sight | null = null
  /** Offset from the device to the cue ball while the player carries it. */
  placeDelta: V3 | null = null
  /** The player is pulling the cue. `isPowShooting`: far enough for a stroke. */
  isShooting = false
  isPowShooting = false
  #arTimer: Handle = 0

  /** Called when it changes whether the player can play the cue ball from where he stands. */
  protected abstract showHint(sight: Sight): void
  /** Called at each tick while the cue ball is visible and near enough. */
  protected abstract aimFromDevice(): void
  abstract override OnTestRayEvent(hit: Placed): void
  setCamMode(_mode: CamMode) {}

  // ----------------------------------------------------------------------------------------------- the turn

  protected buildControls() {
    return buildARControls(this.ixo, {
      jump: () => this.setCamMode(this.MOD_JUMP),
      back: () => this.setCamMode(MOD_STD),
      spin: () => this.showCuePosDlg(),
      moveCue: () => (this.placeDelta ? this.putDownCue() : this.liftCue()),
      resetAR: () => this.env.ar.realign(),
      dragStart: () => this.#arTimer && this.OnPowerDragStart(),
      drag: (pull, aside) => this.isShooting && this.OnPowerDraging(pull, aside),
      dragEnd: pull => this.isShooting && this.OnPowerDragEnd(pull),
    })
  }
  protected placeControls() {
    const { dragBox, dragBar, boxCue, boxPow, btnBack, jumpMark } = this.uiBox
    dragBox.setMaxDeltaY(longestPull(this))
    dragBar.setPos(BAR_REST)
    for (const item of [boxCue, boxPow, btnBack, jumpMark]) item.setDisplay(0)
  }

  override enter(before: GameState | null, vo: AimEnterVO, fmDlg: 0 | 1 = 0) {
    this.aimHint = null
    super.enter(before, vo, fmDlg)
    this.#arTimer ||= this.page.tqz.setInterval(0, this.followDevice, this)
  }
  protected override startTurn(vo: AimEnterVO) {
    super.startTurn(vo)
    const { placeCueObj } = this.gameEnv
    this.uiBox.btnMovCue.setDisplay(!!vo.placeCue)
    placeCueObj.setPos(this.cueBall.getPos())
    placeCueObj.setDisplay(!!vo.placeCue)
  }
  resetCam() {
    this.env.takeSeat()
    this.camMode = MOD_STD
    this.camAngleY = START_ELEVATION
    this.usedMaster = 0
    this.tgtBall = null
  }
  override leave(next: GameState | null, toDlg: 0 | 1 = 0) {
    if (this.placeDelta) this.#endPlacing()
    this.free()
    this.isShooting = this.isPowShooting = false
    super.leave(next, toDlg)
  }
  /** Stops following the device. */
  free() {
    this.page.tqz.clearTimeout(this.#arTimer)
    this.#arTimer = 0
  }

  protected followDevice() {
    this.device.update()
    if (this.isShooting || this.isShooted) return
    if (this.placeDelta) this.carryCue(this.placeDelta)
    else this.checkSight()
  }
  protected checkSight() {
    const sight = this.device.sightOf(this.cueBall.getPos(), this.reach)
    if (sight !== this.aimHint) this.showHint(sight)
    this.aimHint = sight
    if (sight === 'good') this.aimFromDevice()
  }

  // ------------------------------------------------------------------------------------------- ball in hand

  /** Lets the player carry the cue ball: it moves as far as he walks. */
  liftCue() {
    if (this.isShooting || this.isShooted) return
    const [x, y] = this.cueBall.getPos()
    const { camPos } = this.device
    logFirstUse(this.ixo, { mode: MOD_PLACE })
    this.placeDelta = [x - camPos[0], y - camPos[1]]
    this.gameEnv.aimObj.setDisplay(0)
    this.cueBall.startPlace()
    this.env.liftCue()
  }
  protected carryCue([dx, dy]: V3) {
    const [x, y] = this.device.camPos
    this.moveCueTo(x + dx, y + dy)
  }
  protected moveCueTo(x: number, y: number) {
    if (this.checkCuePos([x, y, this.ballRadius], 1, 0, 0))
      this.gameEnv.placeCueObj.setPos(this.cueBall.getPos())
  }
  putDownCue() {
    logFirstUse(this.ixo, { mode: MOD_STD })
    this.checkCuePos(this.cueBall.getPos(), 0, 1, 0)
    this.#endPlacing()
  }
  #endPlacing() {
    this.placeDelta = this.aimHint = null
    this.cueBall.endPlace()
    this.env.putDownCue()
  }

  // -------------------------------------------------------------------------------------------------- pull

  /**
   * Shows what the finger can do, beside the power gauge. Null hides the text, for example while another player shoots.
   */
  protected setCaption(pulling: boolean | null) {
    const { ARGame } = this.ixo.txtLib
    const { hudDragTxtTip, txtDragTxtTip } = this.uiBox
    hudDragTxtTip.setDisplay(pulling !== null)
    txtDragTxtTip.setText(pulling ? ARGame.左右滑动瞄准 : ARGame.下向滑动击球)
    hudDragTxtTip.requireAni(0).startAni(1, [0, pulling ? -130 : 0, 0], 0)
  }
  OnPowerDragStart() {
    const { barPow, boxPow, btnBox } = this.uiBox
    this.isShooting = true
    barPow.setValue(0)
    boxPow.fadeIn(10)
    btnBox.fadeOut(10)
  }
  OnPowerDraging(pull: number, _aside: number) {
    this.isPowShooting = pull >= WEAKEST_PULL
    this.uiBox.barPow.setValue(Math.min(Math.max(pull - WEAKEST_PULL, 0) / FULL_PULL, 1) * GAUGE)
    this.gameEnv.aimObj.setCuePullPos(cueOffset(pull), 0)
  }
  OnPowerDragEnd(pull: number) {
    this.isShooting = this.isPowShooting = false
    if (pull >= WEAKEST_PULL) this.strike(pull)
    else this.cancelPull()
  }
  protected cancelPull() {
    this.uiBox.dragBar.setPos(BAR_REST)
    this.uiBox.boxPow.fadeOut(10)
    this.aimHint = null
  }
  protected strike(pull: number) {
    this.launch(strokeOf(this, (pull / FULL_PULL) * FULL_POWER, this.cuePos))
  }
}
