import type { Drawable, Item } from '#host/hud/types.ts'
import { EASE, WHITE } from '#pool/ui/css/style.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball } from '../../game/rules/types.ts'
import { Aiming } from './aiming.ts'
import { AIM_MEMBERS, buildBox } from './buttons.ts'
import { type CamMode, DRAG_GLIDE, MOD_JUMP, MOD_MASTER, MOD_STD, TOP_ELEVATION } from './camera.ts'
import { longestPull } from './locks.ts'
import { showMasterPrice } from './masterPrice.ts'
import { MasterUse } from './masterUse.ts'
import { pullLook } from './pullLayout.ts'
import { FULL_POWER, gaugeOf } from './stroke.ts'
import type { Gesture } from './touch.ts'
import type { AimBox } from './types.ts'
import { logFirstUse } from './usage.ts'

interface PullBox extends AimBox {
  boxCueV: Item
  btnTopView: Item
  /** The button of the master view, which only some stages show. */
  btnMasterView: Item
  frmDragV: Item
  /** The track along which the player pulls the cue, and the gauge beside the ball. */
  hudDragTrk: Item
  boxPowV: Item
  barPowV: Drawable
}

/** How far a finger pulls the cue, as shares of the screen's height: before it counts, and from there to full power. */
export const PULL = { dead: 30 / 1334, reach: 120 / 1334 }
/** Distance of the finger from its press up to which it turns the aim slowly. */
const FINE = 75

/** Aiming without a power bar: the player pulls the cue down from the cue ball, and releases it. */
export class stAimX extends Aiming {
  declare uiBox: PullBox
  noRuler = false
  /** The ruler has switched to the master view, until the finger lifts. */
  rulerMaster = false

  readonly #master = new MasterUse()
  #inPullArea = false

  // ----------------------------------------------------------------------------------------------- controls

  protected buildControls(): AimBox {
    const { ixo } = this
    const css = ixo.cssLib
    const { scrW, scrH, uiTopGap, uiBottomGap } = css
    const look = pullLook(css, {
      master: () => this.setCamMode(MOD_MASTER),
      jump: () => this.setCamMode(MOD_JUMP),
      back: () => this.setCamMode(MOD_STD),
      top: () => this.switchViewAng(),
      spin: () => this.showCuePosDlg(),
    })
    const box = buildBox<PullBox>(ixo, look, [
      ...AIM_MEMBERS,
      'btnTopView',
      'btnMasterView',
      'frmDragV',
      'boxCueV',
      'hudDragTrk',
      'boxPowV',
      'barPowV',
    ])
    if (this.#isTall) box.boxRuler.setPos([scrW / 4, scrH - 260 - uiBottomGap])
    const link = box.boxCueV.requireAni(0)
    link.setMinPos([50, 0.4 * scrH])
    link.setMaxPos([scrW - 50, scrH - uiTopGap - 400])
    return box
  }
  /** Some tall phones have system buttons at the bottom of the page. */
  get #isTall() {
    const { scrW, scrH } = this.ixo.cssLib
    return this.page.tqz.System.getProperty('DeviceType') === 'ANDROID' && scrH / scrW >= 1.85
  }

  protected placeControls() {
    const { uiBox } = this
    const { scrH, uiBottomGap } = this.ixo.cssLib
    const alone = !this.logic.allowsJump
    const { btnTopView, boxCueV, boxPowV, hudDragTrk } = uiBox
    // Without a jump button, the view button takes the whole corner.
    btnTopView.setPos([alone ? 110 : 176, scrH - 80 - uiBottomGap])
    btnTopView.setW(alone ? 128 : 96)
    btnTopView.setH(alone ? 128 : 96)
    boxCueV.setDisplay(1)
    boxPowV.setDisplay(0)
    hudDragTrk.setDisplay(1)
    this.rulerMaster = false
  }
  protected override applyRule(rule: AimRule) {
    this.uiBox.btnTopView.setEnable(!rule.lockTopView)
    this.noRuler = !!rule.noRuler
  }

  protected showControls(fmDlg: 0 | 1) {
    const { uiBox, camMode } = this
    uiBox.frmDragV.fadeIn(0, fmDlg ? EASE.inOut : EASE.brake)
    if (!fmDlg) uiBox.frmDragV.requireAni(0).setPause(20)
    this.#linkPull()
    uiBox.btnCuePos.setUIEvent(1)
    uiBox.btnCuePos.setDisplay(camMode === MOD_STD)
    uiBox.boxCue.fadeIn(20)
    uiBox.btnBox.fadeIn(5)
    if (!this.noRuler) uiBox.boxRuler.fadeIn(10)
    const std = camMode === MOD_STD
    uiBox.btnBack.setDisplay(camMode === MOD_JUMP)
    uiBox.btnTopView.setDisplay(std)
    uiBox.btnMasterView.setDisplay(std && this.#hasMasterButton)
    if (!fmDlg) this.#master.startTurn()
    this.#offerMaster(this.tgtBall)
    uiBox.btnJump.setDisplay(std && this.logic.allowsJump)
    uiBox.jumpMark.setDisplay(0)
    uiBox.boxPow.setDisplay(0)
    uiBox.cueMark.setDisplay(1)
  }
  protected hideControls() {
    const { uiBox } = this
    uiBox.frmDragV.fadeOut(10)
    for (const box of [uiBox.boxCue, uiBox.btnBox, uiBox.boxRuler]) box.fadeOut(20)
  }
  /** Keeps the control for pulling the cue on the cue ball. */
  #linkPull() {
    const link = this.uiBox.boxCueV.requireAni(0)
    link.setCamera(this.viewCam, ...this.appEnv.scrSize)
    link.startAni(this.cueBall, [0, 0])
  }

  get #hasMasterButton() {
    return !!this.rule?.masterButton
  }
  #offerMaster(ball: Ball | null) {
    const { btnMasterView } = this.uiBox
    const offer = this.#master.offer(this.rule, this.dataGame, this.logic)
    btnMasterView.setEnable(offer.open && !!ball)
    showMasterPrice(btnMasterView.requireItem('HudGem'), offer, true, WHITE)
  }

  /** The ruler only shows while the aim has a target ball. */
  protected override targetChanged(ball: Ball | null) {
    const { boxRuler } = this.uiBox
    this.#offerMaster(ball)
    if (this.camMode === MOD_JUMP) return
    // During a drag on the ruler it stays, so that the player can turn back to a ball that he has just passed.
    if (!ball && this.camMode === MOD_STD && this.touch.gesture === 'aim') boxRuler.setDisplay(0)
    if (!ball) return
    if (this.noRuler) boxRuler.fadeOut()
    else if (!boxRuler.getDisplay() || boxRuler.requireAni(0).isFading() === 2) boxRuler.fadeIn()
  }

  // ----------------------------------------------------------------------------------------------- touches

  gestureAt(x: number, y: number, onBall: boolean): Gesture {
    const { uiBox } = this
    const [w] = this.appEnv.scrSize
    const [px, py] = uiBox.boxCueV.getPos()
    const below = y - py - 50
    this.#inPullArea = below > 0 && below < 480 && Math.abs(x - px) < 0.1 * w
    uiBox.hudDragTrk.fadeOut()
    if (!onBall && this.#isOnRuler(y)) {
      this.tips.use('acc')
      if (this.#hasMasterButton || !this.tgtBall) return 'fine'
      this.rulerMaster = true
      this.setCamMode(MOD_MASTER)
      return 'aim'
    }
    if (onBall || this.#inPullArea) return 'undecided'
    this.touchBox.setAudioXGap(2000)
    logFirstUse(this.ixo, { touch: 1 })
    return 'aim'
  }
  #isOnRuler(y: number) {
    const { scrH, uiBottomGap } = this.ixo.cssLib
    const top = scrH - (this.#isTall ? 260 : 130) - uiBottomGap
    const isOffered = !this.noRuler && this.camMode !== MOD_JUMP && !!this.uiBox.boxRuler.getDisplay()
    return isOffered && y > top && y < top + 130
  }

  override decideGesture(dx: number, dy: number, onBall: boolean): Gesture {
    const gap = this.appEnv.scrSize[0] / 40
    // A fast swipe has moved far by its first event already.
    const pulls = dy > gap && Math.abs(dx) < Math.max(gap, dy) / 2
    const leaves = !pulls && (Math.abs(dx) > gap || dy < -gap)
    if (onBall && (leaves || (!this.#inPullArea && dy > gap))) return 'place'
    if (this.#inPullArea && pulls) return 'pull'
    return leaves ? 'aim' : 'undecided'
  }
  override touchEnded() {
    const { hudDragTrk } = this.uiBox
    hudDragTrk.fadeIn()
    hudDragTrk.requireAni(0).setPause(10)
    if (!this.rulerMaster) return
    this.rulerMaster = false
    this.setCamMode(MOD_STD)
  }
  showButtons(on: boolean) {
    for (const box of [this.uiBox.boxCue, this.uiBox.btnBox]) {
      if (on) box.fadeIn()
      else box.fadeOut()
    }
  }

  angleOfDrag(dx: number) {
    const isMaster = this.camMode === MOD_MASTER
    if (this.touch.gesture === 'fine') return dx / (isMaster ? 10_000 : 5000)
    if (isMaster) return dx / ([2500, 3750, 5000][this.aimRate] ?? 2500)
    const far = Math.abs(dx) - FINE
    return (far > 0 ? Math.sign(dx) * (FINE + far ** 1.42) : dx) / 5000
  }

  // -------------------------------------------------------------------------------------------------- pull

  override startPull() {
    this.steering.adjustTouchAim(0, 0, 1)
    this.pull.OnPowerDragStart()
  }
  /** Pulls the cue without changing the aim. The distance that the finger has moved down gives the power. */
  override movePull(dy: number) {
    this.camAngleZ = this.steering.penDownCamZ
    this.followAim()
    // In a jump shot, the aim line would show a contact that the flying ball may miss.
    if (this.camMode === MOD_JUMP) this.hideContact()
    else this.resetAim()
    this.reportAim()
    this.updateCam()
    this.pull.OnPowerDraging(this.#allowed(this.#pullPower(dy)))
  }
  #pullPower(dy: number) {
    const h = this.appEnv.scrSize[1]
    return Math.min(Math.max(((dy - PULL.dead * h) / (PULL.reach * h)) * FULL_POWER, 0), FULL_POWER)
  }
  #allowed(power: number) {
    return Math.min(power, longestPull(this))
  }
  /** Plays the stroke, unless the finger has moved too far to one side. */
  override endPull(dx: number, dy: number, cancelled: boolean) {
    const power = this.#pullPower(dy)
    this.pull.OnPowerDragEnd(cancelled || Math.abs(dx) > power / 2 ? 0 : this.#allowed(power))
  }

  showPull(on: boolean) {
    const { boxPowV, hudDragTrk } = this.uiBox
    if (on) {
      boxPowV.fadeIn()
      hudDragTrk.fadeIn()
    } else boxPowV.fadeOut()
    this.showButtons(!on)
  }
  override showPower(power: number) {
    super.showPower(power)
    this.uiBox.barPowV.setValue(gaugeOf(power))
  }

  // -------------------------------------------------------------------------------------------------- views

  /** Switches between the view straight from above and the usual one. */
  switchViewAng() {
    this.steering.tilt(this.camAngleY > 1.5 ? 0.7 : TOP_ELEVATION)
    this.updateCam()
  }

  override setCamMode(mode: CamMode) {
    this.gameEnv.stage.setCamSpring(DRAG_GLIDE)
    super.setCamMode(mode)
  }
  protected toStd() {
    const { uiBox } = this
    if (this.logic.allowsJump) uiBox.btnJump.fadeIn(10)
    uiBox.btnTopView.fadeIn(10)
    if (this.#hasMasterButton) uiBox.btnMasterView.fadeIn(10)
    uiBox.btnBack.fadeOut(10)
    this.views.standard()
    uiBox.cueMark.setDisplay(1)
    uiBox.btnCuePos.setDisplay(1)
    this.#linkPull()
  }
  protected toMaster() {
    const { uiBox, appEnv } = this
    const [w, h] = appEnv.scrSize
    uiBox.boxCueV.requireAni(0).stop()
    uiBox.boxCueV.setPos([0.5 * w, 0.7 * h])
    uiBox.btnCuePos.setDisplay(0)
    if (this.logic.allowsJump) uiBox.btnJump.fadeOut(10)
    uiBox.btnTopView.setDisplay(0)
    if (this.#hasMasterButton) {
      this.#master.use(this.dataGame, this.logic)
      this.usedMaster = 1
      uiBox.btnMasterView.fadeOut(10)
      uiBox.btnBack.fadeIn(10)
    }
    // The ruler's master view is free. A move of type "key" would make the server charge gems.
    this.views.master('fx')
  }
  protected toJump() {
    const { uiBox } = this
    uiBox.btnCuePos.setDisplay(0)
    uiBox.btnJump.fadeOut(10)
    uiBox.btnTopView.fadeOut(10)
    if (this.#hasMasterButton) uiBox.btnMasterView.fadeOut(10)
    uiBox.btnBack.fadeIn(10)
    uiBox.boxRuler.fadeOut()
    this.views.jump()
  }

  override resetGame() {
    super.resetGame()
    this.#master.resetGame()
  }
}

export default (ixo: Ixo) => ixo.addState('stAim', new stAimX(ixo))
