import type { Placed } from '#host/scene/types.ts'
import type { AimSeeker } from '../../game/ai/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { MoveVO } from '../../game/moves.ts'
import type { Ball, Coin, Player } from '../../game/rules/types.ts'
import { passTurn } from '../shot/passTurn.ts'
import { MOD_JUMP, TURN_GLIDE, wayOf } from './camera.ts'
import { logFirstUse } from './game.ts'
import { limitPlacing } from './placing.ts'
import { aimInsetView, cueOffset, gaugeOf, isSlip, strokeOf } from './stroke.ts'
import { FIRST_PLACE_TIP, Tips } from './tips.ts'
import type { AimBox, AimEnterVO, AimingState, ShootVO } from './types.ts'
import { AimViews, CUE_ANGLE, MIDDLE } from './views.ts'

const SHOT_CLOCK = 30_000
/** Until the sound of a new turn, ms. */
const TURN_SOUND = 200

/**
 * The player at this device aims and strikes. What all ways of aiming share is here; a way of its own adds its controls
 * and what fingers do.
 *
 * A turn: `enter`, touches, and the stroke, which leaves for the shot run. The hit-point dialog suspends the turn without a
 * switch of states.
 */
export abstract class Aiming extends AimViews implements AimingState {
  readonly name = 'stAim'
  initVO: AimEnterVO = {}

  /** The player's choice of how far a finger turns the aim: 0 fast, 1 normal, 2 accurate. */
  aimRate = 1
  /** Aim and pull of the last stroke, which a stage may keep in sight. */
  lastStroke: { azimuth: number; power: number } | null = null
  /** The aim line waits for the balls. */
  waitSimStop: 0 | 1 = 0
  /** The shot clock has run out: nothing goes to the other player any more. */
  timeOut: 0 | 1 = 0

  /** When the pull began, ms. */
  dragTime = 0
  /** The hit-point dialog covers the turn. */
  #inDialog = false
  /** The cue is drawn. A bar may tell more of it when the turn is long over. */
  #pulls = false

  /** Builds the controls under the screen's own, hidden. */
  protected abstract buildControls(): AimBox
  /** Puts the controls into their places, at every entry. */
  protected abstract placeControls(): void
  protected abstract showControls(fmDlg: 0 | 1): void
  protected abstract hideControls(): void
  /** A pull covers the other controls. */
  protected abstract showPull(on: boolean): void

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
    const { aimObj, simFeild, stage } = gameEnv
    ixo.camBox?.setDisplay(0)
    this.viewCam = stage.getMajorView().getCamera()
    this.touchBox = stage.getTouchBox()
    this.touchBox.setOnGndEvent(null)
    this.touchBox.setOnRayEvent(null)
    this.touchBox.setOnPenEvent(this.OnPenEvent, this)
    this.placeControls()
    uiBox.setDisplay(1)
    uiBox.setUIEvent(1)
    this.isShooted = 0
    aimObj.setColideCallback(met => this.OnTestRayEvent(met))
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    simFeild.setObjColideCallback(this.OnObjColide, this)
    if (!fmDlg) this.#startTurn(vo)
    this.showControls(fmDlg)
    if (this.logic.name === 'lgc147') this.checkUndoTip()
  }

  #startTurn(vo: AimEnterVO) {
    const { ixo, logic, screen, rule, uiBox, tips } = this
    const { ixoForm } = ixo
    this.gameEnv.game.setUpdateTime(1)
    this.gameEnv.stage.setCamSpring(TURN_GLIDE)
    screen.startClock?.()
    this.initVO = vo
    limitPlacing(this.placing, vo)
    if (vo.pickUp) this.pickUpCue()
    this.resetCam()
    this.#showCue()
    this.setCuePos(MIDDLE)
    uiBox.btnCuePos.setEnable(1)
    ixo.dlgCuePos.resetCuePos(0)
    ixoForm.setTimeout(TURN_SOUND, logic.commitSwitch, logic)
    this.timeOut = 0
    if (this.dataGame?.gameInfo?.fastGame) screen.startTimer?.(SHOT_CLOCK, this.OnTimer, this)

    tips.placeTipShow = !!vo.placeCue
    if (vo.placeCue) {
      const { placeCueObj } = this.gameEnv
      placeCueObj.setPos(this.cueBall.getPos())
      placeCueObj.setDisplay(1)
      tips.placeTipIn(FIRST_PLACE_TIP)
    }
    // A stage that goes on from where the player left it teaches nothing.
    if (!rule || screen.startVO.saved) return
    uiBox.btnJump.setEnable(!rule.lockJump)
    uiBox.btnCuePos.setEnable(!rule.lockSpin)
    uiBox.cueMark.setShader(rule.lockSpin ? 'shader://ImageGray' : 'shader://Image')
    this.forbidAim = rule.forbidAim ? 1 : 0
    this.applyRule()
    tips.offer(rule)
  }
  /** What a stage asks of a variant's own controls. */
  protected applyRule() {}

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
    preAimObj.setAim(this.cueBall.getPos(), wayOf(azimuth), 50, 0, 1)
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
    this.dropTouch()
    this.#pulls = false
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
    screen.hideTimer?.()
    gameEnv.placeLineObj.setDisplay(0)
    gameEnv.placeCueObj.setDisplay(0)
    screen.pauseClock?.()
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
  /** Tells a player of the 147 challenge when no ball can be potted. */
  checkUndoTip() {
    const { ixo, logic, screen, page } = this
    const { aiAimCue }: Partial<Ixo> = ixo
    if (!aiAimCue) return
    const { length } = new aiAimCue(logic, logic.curPlayer as Player & AimSeeker).getShootDownBalls()
    page.tqz.DBOut(`checkUndoTip: ${length}`)
    if (!length) screen.showUndoTip?.()
  }

  /** The shot clock has run out. */
  OnTimer() {
    if (this.timeOut) return
    passTurn(this.ixo)
    this.timeOut = 1
  }

  protected override report(move: MoveVO, noMerge?: 0 | 1) {
    // The place of the cue ball counts even then: both tables must agree.
    if (!this.timeOut || move.op === 'cuePos') this.dataGame?.NT_SubmitMove(move, 0, noMerge)
  }

  // ------------------------------------------------------------------------------------------ pull and stroke

  OnPowerDragStart() {
    this.#pulls = true
    const { uiBox, screen, tips } = this
    this.dragTime = this.page.tqz.now()
    this.report({ op: 'hitPowBegin', type: 'key', pow: 0 })
    this.showPower(0)
    this.showPull(true)
    tips.use('power')
    screen.hideUndoTip?.()
    uiBox.btnCuePos.setUIEvent(0)
    if (this.camMode === MOD_JUMP) {
      // From the side one sees how high the ball will fly.
      this.camZDelta = 0.5
      this.lookAtCue(0.65)
      this.updateCam()
    }
    logFirstUse(this.ixo, { power: 0 })
    screen.hideTopbox?.()
  }
  OnPowerDraging(power: number) {
    if (!this.#pulls) return
    this.report({ op: 'hitPow', type: 'fx', pow: power, showFX: 1 })
    this.showPower(power)
    this.gameEnv.aimObj.setCuePullPos(cueOffset(power), 0)
    if (this.camMode === MOD_JUMP) this.gameEnv.aimObj.setBallSpeed(power * 0.01)
  }
  protected showPower(power: number) {
    this.uiBox.barPow.setValue(gaugeOf(power))
  }
  /** Plays the stroke, or none when the pull was too short or comes too late. */
  OnPowerDragEnd(power: number) {
    if (!this.#pulls) return
    this.#pulls = false
    const ms = this.page.tqz.now() - this.dragTime
    this.page.tqz.DBOut(`Drag time: ${ms}, pos: ${power}`)
    this.tips.hidePlaceTip()
    this.tips.hide('spin', 'jump')
    if (this.camMode === MOD_JUMP) this.gameEnv.aimObj.setBallSpeed(0)
    this.screen.showTopbox?.()
    if (this.timeOut || isSlip(power, ms)) this.#giveUpPull()
    else this.#strike(power)
  }

  #giveUpPull() {
    this.report({ op: 'hitPowEnd', type: 'key', pow: 0 })
    this.gameEnv.aimObj.setCuePullPos(cueOffset(0), 0)
    this.showPull(false)
    this.uiBox.btnCuePos.setUIEvent(1)
    if (this.camMode !== MOD_JUMP) return
    this.camZDelta = 0
    this.lookAtCue()
    this.updateCam()
    this.resetAim()
  }

  #strike(power: number) {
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
    screen.hideTimer?.()
    const shot: ShootVO = { speed, trq, cuePos, gostVO }
    if (logic.newRndVO?.chooseHole) {
      ixo.switchState(ixo.stChooseHole, 0, shot)
      return
    }
    if (logic.fastShoot) shot.fastShoot = 1
    logic.saveShootVO?.({ ...shot, camAngleZ })
    ixo.switchState(ixo.stShootRun, 0, shot)
  }

  /** On a coin table a coin may run into a ball while the player aims. */
  OnObjColide(a: Placed, b: Placed) {
    const { logic } = this
    const [coinA, coinB] = [a, b].map(obj => (obj as Partial<Coin> | null)?.coin)
    if (!logic.aimCldLog || !(coinA || coinB)) return
    if ((a as Partial<Ball>).ball) logic.aimCldLog(logic.log_cldBvC, a, b)
    else logic.aimCldLog(logic.log_cldBvC, b, a)
  }

  // ---------------------------------------------------------------------------------------------- hit point

  showCuePosDlg() {
    const { ixo, rule, tips } = this
    this.leave(null, 1)
    tips.use('spin')
    tips.hidePlayTip()
    const vo = { replay: 0, callback: this.setCuePos, callObj: this } as const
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
