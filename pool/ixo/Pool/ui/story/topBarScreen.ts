/*
 * Builds the HUD from `storyLayout` and puts the common show and hide calls of the game on top of
 * it. A subclass supplies the items of the top bar and what the menu button does, and may change
 * the button's image and the bar's place. `_OnUICreated` publishes the page's camera items on
 * `ixo`, while the talk strip and the banner are made on first use. Showing and hiding work on
 * items looked up by id, so the layout must contain those ids.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { GameUI } from '../../game/screen.ts'
import { askYesNo } from '../askYesNo.ts'
import { Banner } from '../match/banner.ts'
import { storyLayout } from './layout.ts'
import { TalkStrip } from './talkStrip.ts'

/**
 * Base of the screens for stages and contests. Their HUD has a top bar between two buttons, comments of characters,
 * notices, a hint and a speed button.
 */
export abstract class TopBarScreen extends GameUI {
  /**
   * Filled by the `parts` getter and then kept. The talk strip holds its own timer, so a new one
   * for each call could not cancel the comment before it.
   */
  #parts: { topBox: Item; talk: TalkStrip; banner: Banner } | null = null

  abstract showMenu(): void
  protected restartTapped() {}
  /** Items that a screen adds to the top bar, between its two buttons. */
  protected abstract topItems(): ItemDesc[]
  protected menuImage() {
    return 'btn_menu'
  }
  /** Whether the bar is at the bottom of the page instead. */
  protected barAtBottom() {
    return false
  }
  protected _createUI() {
    // The arrow functions call through `this` at the tap, so the overrides of a subclass are the
    // ones that run.
    const actions = {
      menu: () => this.showMenu(),
      restart: () => this.restartTapped(),
      speedUp: () => this.speedUpOn(),
    }
    return this.newBox(
      storyLayout(this.ixo.cssLib, actions, this.menuImage(), this.topItems(), this.barAtBottom()),
    )
  }
  protected override _OnUICreated(box: Item) {
    const { ixo } = this
    ixo.gameUIBox = box
    ixo.camBox = box.requireItem('CamBox')
    ixo.camImg = box.requireObj('CamImg')
    ixo.boxMasterCam = box.requireItem('BoxMasterCam')
    ixo.imgMasterCam = box.requireObj('ImgMasterCam')
  }
  protected get parts() {
    const { uiBox, ixo } = this
    this.#parts ??= {
      topBox: uiBox.requireItem('TopBox'),
      talk: new TalkStrip(uiBox.requireItem('TalkFrm'), ixo.ixoForm),
      banner: new Banner(uiBox.requireItem('InfoFrm'), ixo.ixoForm),
    }
    return this.#parts
  }
  protected item(id: string) {
    return this.uiBox.requireItem(id)
  }

  override showUI() {
    super.showUI()
    this.item('BGBox').fadeIn(0, EASE.brake)
  }
  override _OnFrmShowed() {
    // The backdrop goes off once the screen stands, and `closeScreen` turns it on again before the
    // screen closes.
    this.item('BGBox').setDisplay(0)
    super._OnFrmShowed()
  }
  protected override closeScreen() {
    this.item('BGBox').setDisplay(1)
    super.closeScreen()
  }
  protected askToQuit(quit: () => void) {
    askYesNo(this.appEnv, this.ixo.txtLib.退出询问, quit, this)
  }

  showTalk(text: string) {
    this.parts.talk.show(text)
  }
  /** Uncalled. */
  showBotTalk(text: string) {
    this.parts.talk.show(text, true)
  }
  override showInfo(text: string) {
    this.parts.banner.showInfo(text)
  }
  override hideTopbox() {
    this.setTopClear(true)
    this.hidePlayTip()
  }
  override showTopbox() {
    this.setTopClear(false)
  }
  protected setTopClear(clear: boolean) {
    const { topBox } = this.parts
    // Clearing animates the bar over 10 ticks and stops its taps but leaves its display flag on,
    // so `showTopbox` can bring it back by the same animation.
    topBox.requireAni(1).startAniEx([0, 0, 0], 1, clear ? 0 : 1, 10, EASE.brake)
    topBox.setUIEvent(!clear)
  }
  protected hideTop() {
    const { topBox, talk } = this.parts
    talk.hide()
    this.hidePlayTip()
    topBox.setUIEvent(0)
    if (topBox.getDisplay()) topBox.fadeOut(10)
  }
  override hidePlayTip() {
    const tip = this.item('HudPlayTip')
    // `hideTopbox`, `hideTop` and `hideButtons` all come here, so a tip that is already hidden
    // must not start another fade.
    if (tip.getDisplay() && tip.requireAni(0).isFading() !== 2) tip.fadeOut(30)
  }
  override hideButtons() {
    this.hidePlayTip()
    this.item('BtnMenu').setDisplay(0)
    // The speed button takes over while the menu button is away. A subclass that does not want it
    // has to hide it after calling this method.
    this.item('BtnSpeed').setDisplay(1)
  }
  override showButtons() {
    // Gives back the taps that `hideTopbox` or `hideTop` switched off; it does not undo their
    // fading.
    this.parts.topBox.setUIEvent(1)
    this.item('BtnMenu').setDisplay(1)
    this.item('BtnSpeed').setDisplay(0)
  }
  override hideSpeedButton() {
    this.item('BtnSpeed').setDisplay(0)
  }
  override hideForResult() {
    this.hideSpeedButton()
  }
}
