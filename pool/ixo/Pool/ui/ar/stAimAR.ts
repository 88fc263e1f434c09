import type { Item } from '#host/hud/types.ts'
import type { Placed } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { LINE_COLOR, legalTarget, showContact } from '../aim/aimLine.ts'
import { azimuthTo, type CamMode, MOD_JUMP, MOD_MASTER, MOD_STD, START_ELEVATION } from '../aim/camera.ts'
import { CENTRE_HIT } from '../aim/stroke.ts'
import { showPlaceTip } from '../aim/tipLayout.ts'
import { logFirstUse } from '../aim/usage.ts'
import { isBall } from '../shot/bodies.ts'
import { ARAiming } from './arAiming.ts'
import { MasterView } from './masterView.ts'
import type { Sight } from './standpoint.ts'

/** How far the aim turns for each unit that the pulling finger moves to one side, radians. */
const FINE_TURN = 0.002
/** Delay of that turn, so that lifting the finger does not spoil the aim; ms. */
const FINE_LAG = 100
/** A jump shot rises `factor` times as steeply as the device looks down, between `low` and `high`. */
const JUMP = { factor: 3, low: 0.45, high: 1.15, cueAngle: 1.45, cueAlpha: 0.4, speed: 0.0136 }
/** How long an unchanged aim is sent again, ms. Not every move reaches the opponent, but the last one must. */
const REPORT_FOR = 700

function setShown(on: boolean, ...items: Item[]) {
  for (const item of items) {
    if (on) item.fadeIn(10)
    else item.fadeOut(10)
  }
}

/** Aiming in AR: the player aims by walking around the cue ball, and strikes by pulling a finger down. */
class stAimAR extends ARAiming {
  protected readonly reach = 4000
  override readonly showsJumpPath = true
  /** Set by `init`. */
  #master!: MasterView
  /** Azimuth of the aim when the pull began. */
  #aimBaseAngZ = 0
  #isJumpTipUsed = false
  /** The aim that was sent last, and the time since when it has not changed. */
  #reported = { angZ: Number.NaN, angY: Number.NaN, since: 0 }

  // ----------------------------------------------------------------------------------------------- controls

  override init(ixo: Ixo) {
    super.init(ixo)
    this.#master = new MasterView(this)
  }
  protected showControls(fmDlg: 0 | 1) {
    const { uiBox, camMode } = this
    if (!fmDlg) {
      this.#master.startTurn()
      this.#reported.angZ = Number.NaN
      uiBox.jumpTip.setDisplay(
        !!(this.rule?.jumpTip || this.ixo.uiGameUI.startVO.jumpTip) && !this.#isJumpTipUsed,
      )
    }
    uiBox.btnJump.setDisplay(camMode === MOD_STD && this.logic.allowsJump)
    this.#master.button.setDisplay(camMode === MOD_STD)
    uiBox.btnBack.setDisplay(camMode !== MOD_STD)
    uiBox.cueMark.setDisplay(1)
    this.setCaption(false)
    setShown(true, uiBox.boxCuePos, uiBox.btnBox, uiBox.boxResetAR)
    if (camMode === MOD_MASTER) setShown(true, uiBox.boxCue)
    this.touchBox.setOnPenEvent(this.#master.OnPenEvent, this.#master)
  }
  protected hideControls() {
    const { boxCuePos, boxCue, btnBox, boxResetAR, hudDisTip } = this.uiBox
    this.hidePlaceTip()
    setShown(false, ...[boxCuePos, boxCue, btnBox, boxResetAR].filter(item => item.getDisplay()))
    hudDisTip.setDisplay(0)
    this.setCaption(null)
  }

  protected showHint(sight: Sight) {
    const { boxCue, btnBox, hudDisTip } = this.uiBox
    const { ARGame } = this.ixo.txtLib
    const good = sight === 'good'
    this.gameEnv.aimObj.setDisplay(good && !this.waitSimStop)
    setShown(good, ...[boxCue, btnBox].filter(item => good || item.getDisplay()))
    boxCue.setUIEvent(good)
    hudDisTip.requireObj('TxtDisTip').setText(sight === 'tooFar' ? ARGame.提示靠近 : ARGame.提示对准)
    hudDisTip.setDisplay(!good)
    if (this.camMode === MOD_JUMP) this.#raiseCue(true)
  }

  /** Points at a cue ball in hand. The AR game has a button to move the ball instead. Uncalled. */
  showPlaceTip() {
    if (this.initVO.placeCue) showPlaceTip(this.ixo, this.uiBox.placeTip)
  }
  hidePlaceTip() {
    if (this.uiBox.placeTip.getDisplay()) setShown(false, this.uiBox.placeTip)
  }

  override resetGame() {
    super.resetGame()
    this.#master.resetGame()
    this.#isJumpTipUsed = false
  }

  // ---------------------------------------------------------------------------------------------------- aim

  protected override followDevice() {
    if (this.camMode === MOD_MASTER) return
    super.followDevice()
    if (this.isShooting && this.camMode === MOD_JUMP) this.#aim()
  }
  protected aimFromDevice() {
    this.camAngleZ = azimuthTo(this.device.camPos, this.cueBall.getPos())
    this.#aim()
  }
  #aim() {
    const down = Math.asin(Math.min(Math.max(-this.device.camDit[2], -1), 1))
    const jump = Math.min(Math.max(JUMP.factor * down, JUMP.low), JUMP.high)
    this.camAngleY = this.camMode === MOD_JUMP ? jump : START_ELEVATION
    this.resetAim()
    const { camAngleZ: angZ, camAngleY: angY } = this
    const now = this.page.tqz.now()
    if (angZ !== this.#reported.angZ || angY !== this.#reported.angY)
      this.#reported = { angZ, angY, since: now }
    if (now - this.#reported.since < REPORT_FOR) this.reportAim()
  }

  /** Shows the paths of the balls only while the player pulls the cue. */
  OnTestRayEvent(hit: Placed) {
    const { aimObj } = this.gameEnv
    const before = this.tgtBall
    if (this.isPowShooting && isBall(hit)) showContact(this, hit)
    else {
      aimObj.setSegColor(LINE_COLOR)
      aimObj.setSegFade(this.isPowShooting ? 0 : 1)
      if (!legalTarget(this, hit) && this.camMode === MOD_STD) this.tgtBall = null
    }
    if (this.tgtBall !== before) this.#master.updateButton()
  }
  protected override fullHitShare(fullness: number) {
    return fullness ** 0.8
  }

  // -------------------------------------------------------------------------------------------------- modes

  override setCamMode(mode: CamMode) {
    if (mode === this.camMode || this.placeDelta || this.isShooting) return
    const { uiBox, initVO } = this
    logFirstUse(this.ixo, { mode })
    if (mode === MOD_MASTER && !this.#master.open()) return
    if (this.camMode === MOD_MASTER) this.#master.close()
    if (mode === MOD_JUMP || this.camMode === MOD_JUMP) this.#setJump(mode === MOD_JUMP)
    if (mode !== MOD_MASTER)
      this.report({ op: 'aimMode', type: 'fx', mode: mode === MOD_JUMP ? 'Jump' : 'Std' }, 1)
    this.camMode = mode
    this.aimHint = null
    this.hidePlaceTip()
    setShown(mode === MOD_STD, ...this.#modeButtons, ...(initVO.placeCue ? [uiBox.btnMovCue] : []))
    setShown(mode !== MOD_STD, uiBox.btnBack)
  }
  get #modeButtons() {
    return [this.#master.button, ...(this.logic.allowsJump ? [this.uiBox.btnJump] : [])]
  }
  /** Switches to a jump shot or back. A jump shot has no spin. */
  #setJump(on: boolean) {
    this.setCuePos(CENTRE_HIT)
    this.ixo.dlgCuePos.resetCuePos(0)
    this.#raiseCue(on)
    setShown(!on, this.uiBox.boxCuePos)
    this.uiBox.jumpTip.setDisplay(0)
    this.#isJumpTipUsed = true
  }
  #raiseCue(on: boolean) {
    const { aimObj } = this.gameEnv
    aimObj.setCuePullAng(on ? JUMP.cueAngle : this.cueAngle, 1)
    aimObj.setCueAlpha(on ? JUMP.cueAlpha : 1)
  }

  override liftCue() {
    super.liftCue()
    const { boxCue, boxCuePos } = this.uiBox
    if (!this.placeDelta) return
    boxCue.setUIEvent(0)
    setShown(false, boxCue, boxCuePos, ...this.#modeButtons)
  }
  override putDownCue() {
    super.putDownCue()
    this.report({ op: 'aimMode', type: 'fx', mode: 'Std' }, 1)
    this.#reported.angZ = Number.NaN
    setShown(true, this.uiBox.boxCuePos, ...this.#modeButtons)
  }

  // --------------------------------------------------------------------------------------------------- pull

  override OnPowerDragStart() {
    super.OnPowerDragStart()
    this.report({ op: 'hitPowBegin', type: 'key', pow: 0 })
    this.#aimBaseAngZ = this.camAngleZ
    setShown(false, this.uiBox.boxResetAR)
    this.uiBox.btnCuePos.setUIEvent(0)
    this.setCaption(true)
    logFirstUse(this.ixo, { power: 0 })
  }
  override OnPowerDraging(pull: number, aside: number) {
    super.OnPowerDraging(pull, aside)
    const turn = () => {
      if (!this.isShooting) return
      this.camAngleZ = this.#aimBaseAngZ + FINE_TURN * aside
      this.#aim()
    }
    this.ixo.ixoForm.setTimeout(FINE_LAG, turn, this)
    this.report({ op: 'hitPow', type: 'fx', pow: pull, showFX: 1 })
    if (this.camMode === MOD_JUMP) this.gameEnv.aimObj.setBallSpeed(JUMP.speed * pull)
  }
  override OnPowerDragEnd(pull: number) {
    this.gameEnv.aimObj.setBallSpeed(0)
    this.uiBox.btnCuePos.setUIEvent(1)
    super.OnPowerDragEnd(pull)
  }
  protected override cancelPull() {
    super.cancelPull()
    this.report({ op: 'hitPowEnd', type: 'key', pow: 0 })
    setShown(true, this.uiBox.btnBox, this.uiBox.boxResetAR)
    this.setCaption(false)
  }
  protected override strike(pull: number) {
    if (this.camMode === MOD_MASTER) this.#master.close()
    super.strike(pull)
  }
}

export default (ixo: Ixo) => ixo.addState('stAim', new stAimAR(ixo))
