import type { Item } from '#host/hud/types.ts'
import { countBadge, fade, roundButton } from '../aim/buttons.ts'
import { MOD_MASTER } from '../aim/camera.ts'
import { showMasterPrice } from '../aim/masterPrice.ts'
import { MasterUse } from '../aim/masterUse.ts'
import { startSway, tipLabel } from '../aim/tipLayout.ts'
import type { ARAiming } from './arAiming.ts'
import { addButtonTip } from './controls.ts'

/** How far a finger must move to turn the aim by one radian, in HUD units. */
const FINE_TURN = 3750
/** Height of the area at the bottom of the page in which a press belongs to the controls. */
const CONTROLS_H = 460
/** Cookie with the number of games in which the player has followed the button's tip. It is shown for `TIP_GAMES`. */
const TIP_COOKIE = ['QEVPool', 'MasterTipNum'] as const
const TIP_GAMES = 3

/**
 * The master view of aiming in AR: an inset with the view from behind the object ball. The aim stands still, and a
 * finger turns it finely. The button is in `BoxMaster`, which the AR game keeps hidden.
 */
export class MasterView {
  readonly button: Item
  readonly #use = new MasterUse()
  readonly #tip: Item
  #isTipUsed: boolean
  #press: { x: number; angZ: number } | null = null

  constructor(readonly aim: ARAiming) {
    const { ixo } = aim
    const css = ixo.cssLib
    const button = roundButton('BtnMaster', 'btn_aim', () => aim.setCamMode(MOD_MASTER), {
      pos: [75, css.scrH - css.uiBottomGap - 305],
      anis: [fade(20, 0, 0, 0.75)],
      children: [countBadge(css)],
    })
    const box = aim.uiBox.btnBox.appendNewChild({ id: 'BoxMaster', display: 0, children: [button] })
    this.button = box.requireItem('BtnMaster')
    this.#tip = addButtonTip(ixo, this.button, '大师瞄准')
    this.#isTipUsed = this.#tipsFollowed >= TIP_GAMES
    const inset = ixo.boxMasterCam
    const fineTip = inset?.appendNewChild(tipLabel(ixo, '精细瞄准', [0, inset.getH() + 60]))
    if (fineTip) startSway(fineTip, [-30, 0], [30, 0], 0.03)
  }

  get #tipsFollowed() {
    return Math.max(Number.parseInt(this.aim.page.getCookie(...TIP_COOKIE), 10) || 0, 0)
  }
  get #view() {
    return this.aim.gameEnv.stage.getExView(1)
  }

  resetGame() {
    this.#use.resetGame()
    this.#isTipUsed = this.#tipsFollowed >= TIP_GAMES
  }
  startTurn() {
    this.#use.startTurn()
    this.updateButton()
  }
  /** Enables the button when the aim has a target ball and the rules allow another use. */
  updateButton() {
    const { rule, dataGame, logic, tgtBall, initVO } = this.aim
    const offer = this.#use.offer(rule, dataGame, logic)
    const isOpen = offer.open && !!tgtBall
    this.button.setEnable(isOpen)
    showMasterPrice(this.button.requireItem('HudGem'), offer, this.#use.pays(dataGame))
    this.#tip.setDisplay(isOpen && !this.#isTipUsed && !offer.gems && !logic.breakShot && !initVO.placeCue)
  }

  /** Opens the view. Returns false without a target ball, a free use or enough gems. */
  open(): boolean {
    const { aim } = this
    const use = this.#use
    const { ixo, dataGame, logic } = aim
    if (!aim.tgtBall || !use.offer(aim.rule, dataGame, logic).open) return false
    if (!use.pays(dataGame)) {
      ixo.appEnv.tell(ixo.txtLib.大师没宝石, ixo.txtLib.大师没宝石Info)
      return false
    }
    aim.screen.startVO.OnUseMaster?.()
    use.use(dataGame, logic)
    aim.report({ op: 'aimMode', type: aim.usedMaster ? 'fx' : 'key', mode: 'Master' }, 1)
    aim.usedMaster = 1
    if (this.#tip.getDisplay()) {
      this.#isTipUsed = true
      aim.page.setCookie(...TIP_COOKIE, String(this.#tipsFollowed + 1), 0)
    }
    this.updateButton()
    ixo.playAudio('Master')
    this.#view?.setActive(1)
    this.#view?.bind2GraphicImg(ixo.imgMasterCam ?? null)
    ixo.boxMasterCam?.fadeIn(30)
    const [x, y, z] = aim.tgtBall.getPos()
    const [dx, dy] = aim.tgtBallDit
    const eye = [x - 15 * dx, y - 15 * dy, z + 8]
    this.#view?.getCamera().placeAtAndViewAt(eye, [x + 10 * dx, y + 10 * dy, z], [0, 0, 1])
    return true
  }
  close() {
    this.#view?.setActive(0)
    this.aim.ixo.boxMasterCam?.fadeOut(10)
  }

  /** Turns the aim during a drag. Outside of this view, drags are left to the host, which turns the camera. */
  OnPenEvent(msg: number, x: number, y: number): 0 | 1 {
    const { aim } = this
    const { scrH, uiBottomGap } = aim.ixo.cssLib
    if (msg === 0 && aim.camMode === MOD_MASTER && y < scrH - CONTROLS_H - uiBottomGap)
      this.#press = { x, angZ: aim.camAngleZ }
    else if (msg !== 1) this.#press = null
    else if (this.#press) {
      aim.camAngleZ = this.#press.angZ - (x - this.#press.x) / FINE_TURN
      aim.resetAim()
    }
    return this.#press ? 1 : 0
  }
}
