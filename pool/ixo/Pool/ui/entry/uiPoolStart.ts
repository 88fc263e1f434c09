import type { Flag, Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { dataGifts } from '#pool/data/gifts/dataGifts.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataIXOGameSys } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { dataOfflineGames } from '#pool/data/story/dataOfflineGames.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { ScriptName } from '#pool/scripts.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'
import { EASE, UIXS } from '#pool/ui/css/style.ts'
import type { ModeTag } from '#pool/ui/dlc/dock/buttons.ts'
import { type EntryHost, uiIxoEntryUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { MenuVO } from '../../dlc/menu.ts'
import type { EntryTexts } from '../../txt/entry.ts'
import { type EntryCss, entryCss } from './cssPoolEntry.ts'
import { hasGifts } from './gifts.ts'
import { MatchReturn } from './matchReturn.ts'
import { openOwnCard } from './ownCard.ts'
import { findTopBar, type ModeMark, resLine, type TopBar, topBar } from './topBar.ts'

/** The menus and panels, with the type of record that each is opened with. Panels add theirs beside their class. */
export interface Panels extends Record<ScriptName<'ixo/Pool/dlc/'> & `mu${string}`, MenuVO> {}

/** Menus of the modes. The first one is also used for unknown tags. */
const MODES = [
  { tag: 'Puzzle', menu: 'muPuzzles', image: 'btn100_puzzles2', caption: '闯关游戏' },
  { tag: 'Quick', menu: 'muQuick', image: 'btn100_quick', caption: '快速练习' },
  { tag: 'Online', menu: 'muOnline', image: 'btn100_vs', caption: '在线游戏' },
  { tag: 'Prix', menu: 'muPrix', image: 'btn100_prix', caption: '大奖赛' },
] as const satisfies readonly (ModeMark & { menu: keyof Panels })[]
const modeOf = (tag: string) => MODES.find(mode => mode.tag === tag) ?? MODES[0]

/** Duration of the switch between two menus, ticks. */
const SWITCHING = 10
/** Delay of the first login, so that the menus appear first; ms. */
const LOGIN_DELAY = 1000
/** Height of the shadow behind the logo and the top bar. */
const SHADE_H = 280

/**
 * The start screen of the game, in the first tab of the dock. It has the top bar, and below it the menu of one of four
 * modes. A panel can cover everything. This screen also starts the first login.
 */
export class uiPoolStart extends uiIxoEntryUI<Panels> {
  /** Set by the script with the texts. */
  static txtLib: EntryTexts
  readonly ixoCodeName = 'Pool'
  readonly cssLib: EntryCss
  /** Contains the menus, between the top bar and the dock. */
  muUIBox!: Item
  user: dataUserInfo | null = null
  #topBar!: TopBar

  constructor(appEnv: AppEnv, host: EntryHost) {
    super(appEnv, host)
    this.cssLib = entryCss(this.page, this.page.uiPoolStart.txtLib)
    const { main, gifts, offlineGame, ixos } = appEnv.data
    ixos.Pool.addHubView('Login', this, this.OnIXOLogin)
    gifts.addHubView('Item', this)
    offlineGame.addHubView('OfflineStory', this, this.OnOfflineGameDataNotify)
    main.addHubView('Login', this, (event, record) => {
      if (event === 'LoginDone') this.#takeUser()
      // The login is tried again and again, but the reason is shown once, and never over a game.
      const isFree = !appEnv.curPmt && !appEnv.stack.isPlaying
      if (event === 'AccountError' && main.retryFullLogin && main.needPmtManInfo && isFree) {
        main.needPmtManInfo = 0
        appEnv.inform(record.info)
      }
    })
    this.#showEditors()
    // After a logout, the device still knows the player's id.
    if (main.isLogin()) this.#takeUser()
    this.showGiftsTip()
    this.updateResNum()
    appEnv.uiPoolStart = this
    new MatchReturn(this)
  }

  protected _createUI() {
    const { cssLib: css } = this
    const { scrW } = css
    const box = this.newBox({
      id: 'UIBox',
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 10 }],
      children: [
        {
          type: 'icon',
          id: 'HudTopMask',
          w: scrW,
          h: css.menuTop - 100 + SHADE_H,
          ui_event: 0,
          obj: {
            type: 'image',
            spl: UIXS,
            image: 'img_sidemask_t',
            color: [0.03, 0.02, 0.015, 0.85],
          },
        },
        { id: 'HudMuBox', pos: [0, css.menuTop], w: scrW, h: css.menuH },
        topBar(css, MODES, { user: () => this.onInformation(), gifts: () => this.openGifts() }),
        // Beside the headings of the menus, where no menu has a control.
        css.btnQuickEntry([scrW - 84, css.menuTop + 42], 'BtnEdit', css.txt.台球编辑器, 156, 46, 0),
        css.btnQuickEntry([scrW - 84, css.menuTop + 92], 'BtnEditSnk', css.txt.斯诺克编辑器, 156, 46, 0),
      ],
    })
    this.muUIBox = box.requireItem('HudMuBox')
    this.#topBar = findTopBar(
      box,
      MODES.map(({ tag }) => tag),
    )
    return box
  }

  override _OnUIShowed() {
    const { appEnv, page } = this
    const { main } = appEnv.data
    appEnv.playMusic('music.mp3')
    appEnv.form.setTimeout(LOGIN_DELAY, () => main.startLogin(), this)
    appEnv.mainUIDock?.setCurTab(0, page.getCookie('QEVStart', 'CurMode') || 'Quick')
  }
  _OnFrmHide() {
    this.curSubUI?._OnFrmHide?.()
    this.curModUI?._OnFrmHide?.()
  }
  _OnFrmUnhide() {
    this.showGiftsTip()
    this.curSubUI?._OnFrmUnhide?.()
    this.curModUI?._OnFrmUnhide?.()
  }
  protected override _OnSubUIAppear() {
    this.appEnv.mainUIDock?.hideDock()
    this.uiBox.fadeOut(SWITCHING, EASE.inOut)
  }
  protected override _OnSubUIGone() {
    this.appEnv.mainUIDock?.showDock()
    this.uiBox.fadeIn(SWITCHING, EASE.inOut)
  }

  // -------------------------------------------------------------------------------------------------- modes

  /** Tag of the current mode; "" until the first menu is loaded. */
  get curMode(): ModeTag | '' {
    return MODES.find(({ menu }) => menu === this.curModUI?.name)?.tag ?? ''
  }
  /** Loads the menu of a mode. `missing` is the path of its script if that fails, and null otherwise. */
  loadMode(tag: string, func: (missing: string | null) => void) {
    const { menu } = modeOf(tag)
    if (this.panels[menu]) func(null)
    else this.loadUI(menu, error => func(error && this.pathOf(menu)), this)
  }
  /** Shows the menu of a mode. With `still`, the menu itself does not slide, since the whole tab does. */
  showMode(tag: string, still: Flag) {
    const mode = modeOf(tag)
    const { appEnv, curMode } = this
    if (mode.tag === curMode) return
    const { modes } = this.#topBar
    if (curMode) modes[curMode].fadeOut(SWITCHING)
    modes[mode.tag].fadeIn(SWITCHING)
    this.showModUI(mode.menu, {}, still)
    appEnv.uiFrmBox.setUIEvent(0)
    appEnv.form.setFrameout(SWITCHING, () => appEnv.uiFrmBox.setUIEvent(1), appEnv)
  }

  // ------------------------------------------------------------------------------------------------ top bar

  updateResNum() {
    const { chip, gem, isIXOLogined } = this.appEnv.data.ixos.Pool
    // Until the server has sent the numbers, dashes are shown. With a 0, the player would think that all is lost.
    const shown = (count: number) => (isIXOLogined ? grouped(count) : '--')
    this.#topBar.resNum.setTextEx(resLine(this.cssLib.roundFont, shown(chip), shown(gem)))
  }
  /** Shows or hides the marks for new gifts. They stay hidden during the first start on a device. */
  showGiftsTip() {
    const { appEnv, page } = this
    const on = !appEnv.isNewDevice && hasGifts(appEnv.data.gifts, page.tqz.now())
    for (const mark of this.#topBar.giftMarks) mark.setDisplay(on)
  }
  openGifts() {
    this.appEnv.showUI('ui', 'uiUserGifts', uiPadFrmStack)
  }
  onInformation() {
    openOwnCard(this.appEnv)
  }
  #takeUser() {
    const { main, users } = this.appEnv.data
    const user = users.getUserInfo(main.userId)
    if (!user || user === this.user) return
    this.user?.removeHubView('Item', this)
    this.user = user
    user.addHubView('Item', this, this.OnUserHubNotify)
    this.#showUser()
  }
  #showUser() {
    const { user } = this
    this.#topBar.userPic.setUser(user)
    this.#topBar.userName.setText(user?.userName)
  }

  // ------------------------------------------------------------------------------------------ what data tell

  OnUserHubNotify(event: HubEvent<dataUserInfo, 'Item'>) {
    if (event === 'Update') this.#showUser()
  }
  OnIXOLogin(event: HubEvent<dataIXOGameSys, 'Login'>) {
    if (event === 'LoginDone' || event === 'Refresh') this.updateResNum()
  }
  OnOfflineGameDataNotify(event: HubEvent<dataOfflineGames, 'OfflineStory'>) {
    if (event === 'Cash') this.updateResNum()
  }
  /** Called when the player's gifts have changed. */
  OnDataHubNotify(event: HubEvent<dataGifts, 'Item'>) {
    if (event === 'UserGifts') this.showGiftsTip()
  }

  // ------------------------------------------------------------------------------------------ table editors

  #showEditors() {
    const { appEnv, page, uiBox } = this
    const on = appEnv.bTest || page.tqz.System.getProperty('DeviceType') === 'PC'
    for (const [id, mode] of [
      ['BtnEdit', ''],
      ['BtnEditSnk', 'Snooker'],
    ] as const) {
      const button = uiBox.requireItem(id)
      button.setDisplay(on)
      button.OnClick = msg => msg === 1 && this.startEditTab(mode)
    }
  }
  startEditTab(mode: '' | 'Snooker') {
    const { appEnv } = this
    appEnv.openGame(mode ? 'Pool_Edit_Snooker' : 'Pool_Edit', {}, 'uiEditUIClass')
    appEnv.dlgWait.setInfo(this.cssLib.txt.正在进入编辑模式)
  }
}

declare module '#pool/ui/app/app_env.ts' {
  interface AppEnv {
    /** The start screen of the game, while it exists. */
    uiPoolStart?: uiPoolStart | null
  }
}
declare module '#host/types.ts' {
  interface Page {
    uiPoolStart: typeof uiPoolStart
  }
}
export default (page: Page) => {
  // Each page has a class of its own, since the texts are stored on the class.
  page.uiPoolStart = class extends uiPoolStart {}
}
