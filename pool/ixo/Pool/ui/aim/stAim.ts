import type { DragBox, Item } from '#host/hud/types.ts'
import { EASE, WHITE } from '#pool/ui/css/style.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball } from '../../game/rules/types.ts'
import { AdviserKey } from './adviser.ts'
import { Aiming } from './aiming.ts'
import { AIM_MEMBERS, buildBox } from './buttons.ts'
import { MOD_JUMP, MOD_MASTER, MOD_STD } from './camera.ts'
import { allowsSpin, longestPull } from './locks.ts'
import { showMasterPrice } from './masterPrice.ts'
import { MasterUse } from './masterUse.ts'
import { barLook, CUE_REST } from './powerBarLayout.ts'
import { labelRuler } from './tipLayout.ts'
import type { Gesture } from './touch.ts'
import type { AimBox } from './types.ts'
import { logFirstUse } from './usage.ts'

interface BarBox extends AimBox {
  btnMaster: Item
  hudGem: Item
  dragBox: DragBox
  dragBar: Item
  hudGuidePower: Item
}

/** Height of the ruler's upper edge above the bottom of the page, and that of the power bar. */
const RULER = 260
const BAR = 130
/** How far a finger must move to turn the aim by one radian, in HUD units. The index is `aimRate`. */
const TURN = [150, 450, 900]
const MASTER_TURN = [2500, 3750, 5000]

/** Aiming with a power bar: the player pulls the cue on a bar at the bottom of the page, and has three views. */
export class stAim extends Aiming {
  declare uiBox: BarBox
  /** The adviser's button, if the start record has an adviser. */
  adviser: AdviserKey | null = null
  readonly #master = new MasterUse()
  /** The finger is on the ruler, where the aim turns slowly. */
  #fine = false
  /** The stage was restarted since the last turn. */
  #restarted = false

  // ----------------------------------------------------------------------------------------------- controls

  override init(ixo: Ixo) {
    super.init(ixo)
    const { aiBot } = this.screen.startVO
    this.adviser = aiBot ? new AdviserKey(this, aiBot) : null
  }
  protected buildControls(): AimBox {
    const { ixo } = this
    const power = () => this.uiBox.dragBar.getPos()[0] - CUE_REST[0]
    const look = barLook(ixo.cssLib, {
      master: () => {
        if (!this.forbidAim) this.setCamMode(MOD_MASTER)
      },
      jump: () => this.setCamMode(MOD_JUMP),
      back: () => this.setCamMode(MOD_STD),
      spin: () => this.showCuePosDlg(),
      dragStart: () => this.pull.OnPowerDragStart(),
      drag: () => this.pull.OnPowerDraging(power()),
      dragEnd: () => this.pull.OnPowerDragEnd(power()),
    })
    const box = buildBox<BarBox>(ixo, look, [
      ...AIM_MEMBERS,
      'btnMaster',
      'hudGem',
      'dragBox',
      'dragBar',
      'hudGuidePower',
    ])
    labelRuler(ixo, box.boxRuler)
    box.dragBox.setDragObj(box.dragBar)
    box.dragBox.setFactorYY(0)
    box.dragBox.setFactorXX(2)
    box.dragBox.setMinDeltaX(0)
    return box
  }

  protected placeControls() {
    const { dragBox, dragBar, boxPow } = this.uiBox
    dragBox.setMaxDeltaX(longestPull(this))
    dragBox.setUIEvent(1)
    dragBar.setPos(CUE_REST)
    boxPow.setDisplay(0)
  }
  protected override applyRule(rule: AimRule) {
    this.#markPower(this.#restarted ? rule.powerGuide : 0)
    this.#restarted = false
  }
  /** Marks on the bar how far the player should pull the cue. */
  #markPower(share = 0) {
    const { hudGuidePower } = this.uiBox
    hudGuidePower.setDisplay(share ? 1 : 0)
    if (!share) return
    const place = [Math.floor(520 * share), 58]
    hudGuidePower.setPos(place)
    hudGuidePower.setScale(1)
    hudGuidePower.setCurShowAlpha(1)
    const ani = hudGuidePower.requireAni(0)
    ani.startAniEx(place, 2.5, 0, 10, EASE.brake)
    ani.setRepeat(-1, 10)
  }

  protected showControls(fmDlg: 0 | 1) {
    const { uiBox, camMode } = this
    if (!fmDlg) this.#master.startTurn()
    if (!fmDlg) this.adviser?.startTurn()
    const std = camMode === MOD_STD
    this.adviser?.show(std)
    uiBox.btnCuePos.setUIEvent(1)
    uiBox.boxCue.fadeIn(20)
    uiBox.btnBox.fadeIn(5)
    uiBox.boxRuler.fadeIn(20)
    uiBox.btnMaster.setDisplay(std)
    uiBox.btnJump.setDisplay(std && this.logic.allowsJump)
    uiBox.btnBack.setDisplay(!std)
    uiBox.cueMark.setDisplay(camMode !== MOD_JUMP)
    uiBox.jumpMark.setDisplay(camMode === MOD_JUMP)
    this.targetChanged(this.tgtBall)
    if (this.dataGame || (this.rule?.limitGemNum ?? -1) < 0) return
    // When uses of the master view are limited, no hint should tempt the player to waste one.
    this.tips.hideGuideLight()
    this.screen.hidePlayTip()
  }
  protected hideControls() {
    const { uiBox } = this
    for (const box of [uiBox.boxCue, uiBox.btnBox, uiBox.boxRuler]) box.fadeOut(20)
    this.adviser?.show(false)
  }
  showButtons(on: boolean) {
    const { uiBox } = this
    for (const box of [uiBox.boxCue, uiBox.btnBox, uiBox.boxRuler]) {
      if (on) box.fadeIn(20)
      else box.fadeOut(20)
    }
  }
  showPull(on: boolean) {
    const { boxPow, btnBox, boxRuler, dragBar } = this.uiBox
    if (on) boxPow.fadeIn(10)
    else {
      boxPow.fadeOut(10)
      dragBar.setPos(CUE_REST)
    }
    for (const box of [btnBox, boxRuler]) {
      if (on) box.fadeOut(10)
      else box.fadeIn(10)
    }
  }

  /** Enables the button of the master view when the aim has a target ball, and a use is free or can be paid. */
  protected override targetChanged(ball: Ball | null) {
    if (this.camMode !== MOD_STD) return
    const { btnMaster, hudGem } = this.uiBox
    const offer = this.#master.offer(this.rule, this.dataGame, this.logic)
    const { open, gems } = offer
    btnMaster.setEnable(open && !!ball)
    showMasterPrice(hudGem, offer, this.#master.pays(this.dataGame), this.dataGame ? undefined : WHITE)
    const wanted = open && ball && !gems && !this.logic.breakShot && !this.tips.placeTipShow
    this.tips.showMaster(!!wanted)
  }

  // ----------------------------------------------------------------------------------------------- touches

  gestureAt(_x: number, y: number, onBall: boolean): Gesture | null {
    const { scrH, uiBottomGap } = this.ixo.cssLib
    const foot = scrH - uiBottomGap - y
    if (foot <= BAR) return null
    if (onBall) return 'place'
    this.#fine = foot < RULER
    this.touchBox.setAudioXGap(this.#fine ? 20 : 2000)
    logFirstUse(this.ixo, { touch: this.#fine ? 0 : 1 })
    return this.#fine ? 'fine' : 'aim'
  }
  angleOfDrag(dx: number) {
    const master = this.camMode === MOD_MASTER
    if (this.#fine) return dx / (master ? 10_000 : 5000)
    const units = master ? MASTER_TURN : TURN
    return dx / (units[this.aimRate] ?? units[0])
  }

  // -------------------------------------------------------------------------------------------------- views

  protected toStd() {
    const { uiBox } = this
    this.views.standard()
    this.#swapButtons(true)
    uiBox.jumpMark.setDisplay(0)
    uiBox.cueMark.setDisplay(1)
  }
  protected toMaster() {
    const { ixo, dataGame, logic, usedMaster } = this
    if (!this.#master.pays(dataGame)) {
      ixo.appEnv.tell(ixo.txtLib.大师没宝石, ixo.txtLib.大师没宝石Info)
      return
    }
    this.#master.use(dataGame, logic)
    this.usedMaster = 1
    this.views.master(usedMaster ? 'fx' : 'key')
    this.tips.use('master')
    this.#swapButtons(false, 175)
  }
  protected toJump() {
    const { uiBox } = this
    this.views.jump()
    uiBox.jumpMark.setDisplay(1)
    uiBox.cueMark.setDisplay(0)
    uiBox.btnCuePos.setEnable(allowsSpin(this))
    this.#swapButtons(false, 35)
  }
  /** Shows only the back button in the master and jump views. */
  #swapButtons(std: boolean, backY = 0) {
    const { btnMaster, btnJump, btnBack } = this.uiBox
    const { scrH, uiBottomGap } = this.ixo.cssLib
    for (const key of this.logic.allowsJump ? [btnMaster, btnJump] : [btnMaster]) {
      if (std) key.fadeIn(10, EASE.overshoot)
      else key.fadeOut(10)
    }
    this.adviser?.show(std)
    if (std) btnBack.fadeOut(10)
    else {
      btnBack.setPos([55, scrH - 360 - uiBottomGap + backY])
      btnBack.fadeIn(10, EASE.overshoot)
    }
  }

  override resetGame() {
    super.resetGame()
    this.#master.resetGame()
    this.#restarted = true
  }
}

export default (ixo: Ixo) => ixo.addState('stAim', new stAim(ixo))
