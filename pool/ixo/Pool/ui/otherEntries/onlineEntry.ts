import type { Flag, ItemDesc } from '#host/hud/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataIXOGameSys } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { type EntryHost, uiIxoEntryUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { Plates } from './plates.ts'
import type { GiftButton } from './widgets/keys.ts'
import { type WidgetCss, widgetCss } from './widgets/library.ts'
import { fade } from './widgets/parts.ts'

/** Panels that have no script here. Opening one ends in a message. */
type PanelName = 'suOfflineCustom' | 'suOfflineStory' | 'suOnlineRooms' | 'suGameScan' | 'suDpaGames'

/**
 * Base of the two entry screens that can replace `uiPoolStart`. Their online items (name, chips, gift button and online
 * modes) only work while the lobby is online.
 */
export abstract class OnlineEntry extends uiIxoEntryUI<Record<PanelName, object>> {
  readonly ixoCodeName = 'Pool'
  readonly cssLib: WidgetCss
  user: dataUserInfo | null = null
  isIXOOnline: Flag = 0
  /** The screen has been visible for long enough to show its online items. */
  isShowGapPassed: Flag = 0
  isNTStuffShowed: Flag = 0

  /** A subclass must call `takeUser` when its own fields are set. */
  constructor(appEnv: AppEnv, host: EntryHost) {
    super(appEnv, host)
    this.cssLib = widgetCss(this.page)
    const { main, gifts, ixos } = appEnv.data
    ixos.Pool.addHubView('Login', this, this.OnIXOLogin)
    // The lobby has no connection of its own, so it is offline when the session is.
    main.addHubView('Login', this, event => {
      if (event !== 'NTOffline') return
      this.isIXOOnline = 0
      this.hideNTStuff()
    })
    gifts.addHubView('Item', this, event => {
      if (event === 'UserGifts' || event === 'ReceiveDone') this.showGiftsTip()
    })
  }

  abstract showNTStuff(): void
  abstract hideNTStuff(): void
  abstract showGiftsTip(): void
  abstract adjustNameSize(): void
  /** Starts or stops the animation of the gift button. */
  protected abstract animateGift(on: boolean): void
  /** Hides the menus while a sub-screen is open, or shows them again. */
  protected abstract showMenus(on: boolean): void

  protected get plates() {
    return new Plates(this.uiBox)
  }
  get btnAddChip() {
    return this.uiBox.requireItem<GiftButton>('BtnAddChip')
  }
  /** Code of the story's first campaign. */
  protected get firstStory() {
    return this.appEnv.data.offlineGame.storyDefs[0].codeName
  }
  /** Darkens the screen behind a sub-screen, and blocks its buttons. */
  protected mask(alpha: number): ItemDesc {
    const obj = { type: 'box', color: [0, 0, 0, alpha] } as const
    return {
      type: 'icon',
      id: 'HudMsk',
      w: 'FW',
      h: 'FH',
      display: 0,
      ui_event: 1,
      obj,
      anis: [fade(10)],
      OnClick() {},
    }
  }

  OnIXOLogin(event: HubEvent<dataIXOGameSys, 'Login'>) {
    if (event === 'Refresh') {
      this.plates.setCounts(this.appEnv.data.ixos.Pool)
      return
    }
    this.takeUser()
    this.isIXOOnline = 1
    this.showNTStuff()
  }
  /** Whether the online items can be shown. The lobby may have been online before this screen was created. */
  protected mayShowNTStuff() {
    const { main, ixos } = this.appEnv.data
    if (ixos.Pool.isIXOOnline && main.loginOK) this.isIXOOnline = 1
    return !!this.isIXOOnline && !!this.isShowGapPassed
  }
  /** Shows the player who is logged in now. */
  protected takeUser() {
    const { main, users } = this.appEnv.data
    const user = users.getUserInfo(main.userId)
    const show = () => {
      this.plates.setUser(user)
      this.adjustNameSize()
    }
    this.user?.removeHubView('Item', this)
    this.user = user
    user?.addHubView('Item', this, event => event === 'Update' && show())
    show()
  }

  /** Enables the gift button while the online items are shown and no sub-screen is open. */
  protected updateGiftButton() {
    const on = !!this.isNTStuffShowed && !this.curSubUI
    this.btnAddChip._setEnable(on)
    this.animateGift(on)
  }
  _OnFrmHide() {
    this.animateGift(false)
    this.curSubUI?._OnFrmHide?.()
  }
  _OnFrmUnhide() {
    this.updateGiftButton()
    this.curSubUI?._OnFrmUnhide?.()
  }
  protected override _OnSubUIAppear() {
    this.appEnv.mainUIDock?.hideDock()
    this.uiBox.requireItem('HudMsk').fadeIn(10)
    this.updateGiftButton()
    this.showMenus(false)
  }
  protected override _OnSubUIGone() {
    this.appEnv.mainUIDock?.showDock()
    this.uiBox.requireItem('HudMsk').fadeOut(10)
    this.updateGiftButton()
    this.showMenus(true)
  }

  protected openStory(code: string) {
    const { appEnv } = this
    const open = (story: object | null) =>
      story ? this.showSubUI('suOfflineStory', { story }) : appEnv.tellLoadError()
    appEnv.data.offlineGame.readDef(code, open, this)
  }
  protected openTutorial(startVO: object) {
    this.appEnv.openGame('Pool_Demo', startVO, 'uiDemoUIClass')
    this.appEnv.dlgWait.setInfo(this.cssLib.txt.进入指导)
  }
  startEditTab() {
    this.appEnv.openGame('Pool_Edit', {}, 'uiEditUIClass')
    this.appEnv.dlgWait.setInfo(this.cssLib.txt.正在进入编辑模式)
  }
}
