import type { Item } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { Aiming } from './aiming.ts'
import { MOD_MASTER, MOD_STD } from './camera.ts'
import { buildTips, showPlaceTip, type TipItems, type TipName, travelAni } from './tipLayout.ts'

/** Delays before tips appear: the first two in ms, the others in ticks. */
const PLACE_TIP = 1000
const PLACE_TIP_AGAIN = 500
const POWER_TIP = 90
const BULB = 120
/** Tips that are hidden during the hit-point dialog, since its ball is in the same place. */
const UNDER_DIALOG: readonly TipName[] = ['aim', 'acc']

/** Tutorial hints over the aiming controls: pointing hands, labels, the light bulb and the forced guide. */
export class Tips {
  /** The cue ball is in hand, and the player has not placed it yet. */
  placeTipShow = false
  /** The forced guide is shown: only one button can be pressed. */
  guideBoxIsShow = false
  readonly #items: TipItems
  /** Controls that the player has used already, and that need no more tips. */
  readonly #used = new Set<TipName>()
  /** Tips that are hidden while the dialog is open. */
  #covered: readonly TipName[] = []
  /** The light bulb and the forced guide appear only once in a series of games. */
  #lightShowed = false
  #guideUsed = false
  #masterTip = false
  /** The player is new, and learns in any game how to aim and then how to strike. */
  #isFirst = false
  #placeTimer: Handle = 0
  #powerTimer: Handle = 0
  #bulbTimer: Handle = 0

  constructor(readonly aim: Aiming) {
    this.#items = buildTips(aim.ixo, aim.uiBox)
  }

  use(...names: readonly TipName[]) {
    for (const name of names) this.#used.add(name)
    this.hide(...names)
  }
  hide(...names: readonly TipName[]) {
    for (const name of names) this.#items[name]?.setDisplay(0)
    if (names.includes('drag')) this.#items.dragText.setDisplay(0)
  }
  /** Called when the same game starts again. */
  resetGame() {
    const power = this.#used.has('power')
    this.#used.clear()
    if (power) this.#used.add('power')
  }
  nextGame() {
    this.#used.delete('power')
    this.#lightShowed = this.#guideUsed = false
  }
  /** Hides the tips. `toDlg`: only while the hit-point dialog is open. */
  leave(toDlg: 0 | 1) {
    const { form } = this.aim.appEnv
    this.hidePlaceTip()
    if (this.guideBoxIsShow) this.hideGuideBox()
    form.clearTimeout(this.#powerTimer)
    this.hide('power')
    this.#covered = toDlg ? UNDER_DIALOG.filter(name => this.#items[name]?.getDisplay()) : []
    if (toDlg) this.hide(...UNDER_DIALOG)
    else this.hide('spin', 'jump', 'master', 'acc', 'drag', 'aim')
    this.aim.ixo.ixoForm.clearTimeout(this.#bulbTimer)
    this.hideGuideLight()
  }
  /** Shows the tips again when the dialog has closed. */
  resume() {
    for (const name of this.#covered) this.#items[name]?.setDisplay(1)
  }

  // ------------------------------------------------------------------------------------- tips of a stage

  /** Shows the tips that the stage wants for this turn. */
  offer(rule: AimRule) {
    const { btnCuePos, btnJump, btnMaster } = this.aim.uiBox
    let button: Item | null = null
    const offer = (name: TipName, wanted: number | undefined, at?: Item) => {
      const shown = !!wanted && !this.#used.has(name)
      this.#items[name]?.setDisplay(shown)
      if (shown && at) button = at
      return shown
    }
    this.#masterTip = offer('master', rule.masterTip, btnMaster)
    offer('spin', rule.spinTip, btnCuePos)
    offer('acc', rule.accTip)
    const forced: [number | undefined, Item | undefined][] = [
      [rule.masterTip, btnMaster],
      [rule.spinTip, btnCuePos],
      [rule.jumpTip, btnJump],
    ]
    const guided = forced.find(([wanted, at]) => wanted === 2 && at)?.[1]
    if (guided && !this.#guideUsed) this.showGuideBox(guided)
    else this.hideGuideBox()
    offer('jump', rule.jumpTip, btnJump)
    this.#items.dragText.setDisplay(offer('drag', rule.dragTip))
    const { appEnv, dataGame, uiBox } = this.aim
    const teaches = Object.entries(rule).some(([name, wanted]) => wanted && name.endsWith('Tip'))
    const busy = teaches || this.placeTipShow || dataGame
    this.#isFirst = !!appEnv.isNewDevice && !busy && !!uiBox.boxCueV
    const aimTip = rule.aimTip || (this.#isFirst ? 1 : 0)
    if (offer('aim', aimTip)) this.#sweep(aimTip)
    this.#items.power.setDisplay(0)
    // This tip shows how to pull the cue down from the cue ball, which is not possible with a power bar.
    if (rule.dragPowerTip && uiBox.boxCueV) this.#powerTipIn()
    if (button && !this.#lightShowed) this.showGuideLight(button)
  }
  /** Called when the player has turned the aim. */
  aimed() {
    if (this.#isFirst) this.#powerTipIn()
  }
  #powerTipIn() {
    const { form } = this.aim.appEnv
    form.clearTimeout(this.#powerTimer)
    if (!this.#used.has('power')) this.#powerTimer = form.setFrameout(POWER_TIP, this.#showPower, this)
  }
  #sweep(direction: number) {
    const { scrW, scrH } = this.aim.ixo.cssLib
    const y = Math.floor((scrH * 3) / 4)
    const aside = direction > 0 ? 100 : -100
    this.#slide(this.#items.aim, [scrW / 2 - aside, y], [scrW / 2 + aside, y], 2, 60)
  }
  #showPower() {
    // In the master view, the cue is not visible.
    if (this.#used.has('power') || this.aim.camMode === MOD_MASTER) return
    const { scrW, scrH, uiBottomGap } = this.aim.ixo.cssLib
    const power = this.#items.power
    this.#slide(power, [scrW / 2, scrH - 430 - uiBottomGap], [scrW / 2, scrH - 100 - uiBottomGap], 1, 80)
    power.setDisplay(1)
  }
  /** Lets a hand move from one point to another and fade, again and again. */
  #slide(hand: Item, from: readonly number[], to: readonly number[], alpha: number, every: number) {
    hand.setPos(from)
    hand.setScale(1)
    hand.setCurShowAlpha(alpha)
    travelAni(hand).startAniEx(to, 1, 0, 80)
    travelAni(hand).setRepeat(-1, every)
  }

  /** Shows the tip for the master view only while that can be used. */
  showMaster(on: boolean) {
    this.#items.master?.setDisplay(on && this.#masterTip && !this.#used.has('master'))
  }

  // ------------------------------------------------------------------------------------- placing the cue ball

  /** After a while, a hand points at the cue ball, until the player touches the table. */
  offerPlaceTip() {
    this.placeTipShow = true
    this.#placeTimer = this.aim.ixo.ixoForm.setTimeout(PLACE_TIP, this.showPlaceTip, this)
  }
  /** In the standard view the hand comes back after a touch or a dialog, until the player has moved the cue ball. */
  resumePlaceTip() {
    const { ixoForm } = this.aim.ixo
    ixoForm.clearTimeout(this.#placeTimer)
    if (this.placeTipShow && this.aim.camMode === MOD_STD)
      this.#placeTimer = ixoForm.setTimeout(PLACE_TIP_AGAIN, this.showPlaceTip, this)
  }
  /** Uncalled. */
  adjustPlaceTip() {
    this.showPlaceTip()
  }
  showPlaceTip() {
    const { place } = this.#items
    if (!this.placeTipShow) return
    // Its words would show through a dialog, and one can open at any time.
    if (this.aim.appEnv.curPmt) this.hidePlaceTip()
    else if (!place.getDisplay()) showPlaceTip(this.aim.ixo, place)
    this.resumePlaceTip()
  }
  hidePlaceTip() {
    this.aim.ixo.ixoForm.clearTimeout(this.#placeTimer)
    if (this.#items.place.getDisplay()) this.#items.place.fadeOut(10)
  }
  /** Called when the cue ball has been placed or struck. */
  endPlaceTip() {
    this.hidePlaceTip()
    this.placeTipShow = false
  }

  // ------------------------------------------------------------------------------------- forced guide, bulb

  /** Darkens the page except for one button, which alone can be pressed. */
  showGuideBox(button: Item) {
    const { page, touchBox, appEnv } = this.aim
    const { guideBox, guideObj } = this.#items
    page.form.setUseCallbackFilter(1)
    // A dialog can still open, by the back key or by the server, and must work.
    const dialogs = [appEnv.dlgTalk, appEnv.dlgAsk, appEnv.dlgInfo].map(dialog => dialog.uiBox)
    for (const item of [button, ...dialogs]) page.form.addCallbackFilter(item)
    guideObj.setInnerPos(button.local2Scr([0, 0]))
    guideObj.setInnerW(button.getW())
    guideObj.setInnerH(button.getH())
    touchBox.setOnPenEvent(null)
    this.#guideUsed = this.guideBoxIsShow = true
    guideBox.fadeIn(20)
    guideBox.requireAni(0).setPause(10)
  }
  hideGuideBox() {
    if (!this.guideBoxIsShow) return
    const { page, touch } = this.aim
    page.form.setUseCallbackFilter(0)
    page.form.clearCallbackFilters()
    touch.listen()
    this.guideBoxIsShow = false
    this.#items.guideBox.fadeOut(10)
    this.hideGuideLight()
  }

  showGuideLight(button: Item) {
    const { scrW, scrH } = this.aim.ixo.cssLib
    const { ixoForm } = this.aim.ixo
    const { bulb } = this.#items
    const fade = bulb.requireAni(0)
    fade.setFadeInPos([scrW / 2, Math.floor((scrH * 3) / 5)])
    fade.setFadeOutPos(button.local2Scr([0, 0]))
    fade.fadeIn()
    bulb.requireAni(1).startPlay()
    ixoForm.clearTimeout(this.#bulbTimer)
    this.#bulbTimer = ixoForm.setFrameout(BULB, this.hideGuideLight, this)
    this.#lightShowed = true
  }
  hideGuideLight() {
    if (this.#items.bulb.getDisplay()) this.#items.bulb.fadeOut(40)
  }
}
