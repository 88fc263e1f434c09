/*
 * Builds an entry screen on which one side menu at a time is open, and turns each tap into a game,
 * a sub-screen or a dialog. `_createUI` fills both menus from lists of choices; when the screen
 * appears, `_OnUIShowed` opens the offline menu, puts the online items in their hidden state and
 * starts the login after a delay. Two fields steer the rest: `curMenu` decides how the two big
 * buttons change places, and `isNTStuffShowed` whether the plates, the online menu and the gift
 * pulse are active. Login failures arrive in `OnMainLogin`, while success becomes visible through
 * `showNTStuff`.
 */
import type { Flag, ScrollBox } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Modes } from '#pool/ui/app/games.ts'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import type { EntryHost } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { challenge, quickAR } from '../../../dlc/quick/starts.ts'
import { hasGifts } from '../../entry/gifts.ts'
import { openOwnCard } from '../../entry/ownCard.ts'
import { OnlineEntry } from '../onlineEntry.ts'
import type { ChallengeButton } from '../widgets/ballButtons.ts'
import type { LoginButton } from '../widgets/loginButtons.ts'
import { appear, endPulse, fade, handle, startPulse } from '../widgets/parts.ts'
import { backdrop, type Choice, geometry, PLATE_H, PLATE_OFF_W, sideMenu, topBar } from './layout.ts'
import { addTracers, cornerOf, type Side } from './tracers.ts'

/** Delay of the login, so that the menus appear first; ms. */
const LOGIN_DELAY = 1000
/**
 * Width of the box behind the chips while the online items are shown; otherwise it shrinks to
 * `PLATE_OFF_W`, like the name's box.
 */
const CHIP_PLATE_W = 330
/**
 * The ids repeat in both menus, so a button has to be looked up inside its own menu and not in the
 * whole screen. The order matches the lists of choices, four offline and three online.
 */
const BUTTONS = { MenuL: ['Btn01', 'Btn02', 'Btn03', 'Btn04'], MenuR: ['Btn01', 'Btn02', 'Btn03'] }
/**
 * Shared by several starts, which spread it into a new `rule` object, so that no game holds this
 * constant itself.
 */
const AGAINST_COMPUTER = { aimAid: 2, ai: 2, dizzy: 0.03 } as const

/**
 * An entry screen with a menu for offline games at the left, one for online games at the right, and a button for each.
 */
class uiPoolMain extends OnlineEntry {
  /** The open menu: 0 for none, 1 for offline, 2 for online. */
  curMenu: 0 | 1 | 2 = 0
  /** 1 at first, since `hideNTStuff` does nothing when the items are already hidden. */
  override isNTStuffShowed: Flag = 1
  /**
   * The effects are registered once per screen. `#openMenu` then attaches them by id each time a
   * menu opens.
   */
  readonly #tracers = addTracers(this.appEnv.effects)
  /** Width of the box behind the player's name while the name is shown. */
  #userPlateW = 320

  constructor(appEnv: AppEnv, host: EntryHost) {
    super(appEnv, host)
    appEnv.data.main.addHubView('Login', this, this.OnMainLogin)
    appEnv.data.dailySignGifts.addHubView('Item', this, event => {
      if (event === 'GetDailySignGifts') this.showGiftsTip()
    })
    this.takeUser()
    // These two indexes are the choices that differ in AR mode: the second offline one and the
    // third online one. They must move along if the order in `#offlineChoices` or `#onlineChoices`
    // changes.
    this.#buttons('MenuL')[1].setAR(this.cssLib.isAR)
    this.#buttons('MenuR')[2].setAR(this.cssLib.isAR)
    appEnv.uiPoolMain = this
  }

  /**
   * Calls private methods, which an instance gets only once `super()` has returned, so this must
   * not run inside the base constructor.
   */
  protected _createUI() {
    const { cssLib: css } = this
    const { bigOffline, bigOnline } = geometry(css)
    // The big offline button starts hidden, because the offline menu opens first. The online one
    // starts at the middle of the screen, and the first `#openMenu` moves it to its place from
    // `geometry`.
    const root = {
      id: 'HudMenuRoot',
      w: css.scrW,
      h: 950,
      anis: [fade(10, -100)],
      children: [
        sideMenu(css, 'MenuL', this.#offlineChoices()),
        sideMenu(css, 'MenuR', this.#onlineChoices()),
        {
          css: css.boxCRBtnBig(bigOffline, 'BigOfflineGame', 'offline', '', 'mark1'),
          display: 0 as const,
          _OnClick: () => this.showOfflineMenu(),
        },
        {
          css: css.boxCRBtnBig([css.scrW / 2, bigOnline[1]], 'BigOnlineGame', 'online', '', 'mark2'),
          _OnClick: () => this.showOnlineMenu(),
        },
      ],
    }
    const box = this.newBox({
      id: 'UIBox',
      children: [
        { type: 'scrollbox', id: 'HudMenuDock', w: 'FW', h: 'FH', bottom_space: css.dockH + 100 },
        ...backdrop(css),
        topBar(css, { user: () => this.onInformation(), gifts: () => this.openGifts() }),
        {
          css: css.btnHyper([css.scrW - 70, 'FH/2'], 'help', 'BtnDemo'),
          display: 0,
          ...onTap(() => this.startEditTab()),
        },
        this.mask(0.1),
      ],
    })
    // The menus go into the scroll box once it exists, and `HudMenuRoot` can be found through
    // `uiBox` from then on.
    const list = box.requireItem<ScrollBox>('HudMenuDock')
    list.addItem(root)
    list.setSideIcon(1, box.requireItem('HudArrowD'))
    return box
  }
  /**
   * In AR mode the second choice gets another mark and starts `quictStart` instead of a random
   * game. The fourth passes the rule of `challenge` itself, so the default rule of
   * `quictStart_Old` does not apply there.
   */
  #offlineChoices(): Choice[] {
    const { isAR } = this.cssLib
    return [
      this.#choice([1, 0.8, 0, 1], '1', '', () => this.startStory(this.firstStory)),
      this.#choice([0, 0.3, 1, 1], isAR ? '8' : '2', '2', () =>
        isAR ? this.quictStart() : this.quictRandomStart(),
      ),
      this.#choice([1, 0, 0, 1], '3', '', () => this.startCustom()),
      this.#choice([1, 0, 1, 1], '4', '', () => this.quictStart_Old(challenge(this.cssLib.txt).rule)),
    ]
  }
  #onlineChoices(): Choice[] {
    const { isAR } = this.cssLib
    return [
      this.#choice([0.95, 0.4, 0, 1], '5', '', () => this.showOnlineSubUI()),
      this.#choice([0, 0.75, 0, 1], '6', '6', () => this.showDpaGamesUI()),
      this.#choice([0.4, 0, 0, 1], isAR ? '9' : '7', '7', () =>
        isAR ? this.showAROnlineSubUI() : this.OnMyGames(),
      ),
    ]
  }
  #choice(color: Choice['color'], mark: string, ball: string, start: () => void): Choice {
    const refuse = () => this.showUnlockTalk()
    // A plain function, because `this` has to be the tapped button. `locked` is read at the tap,
    // so a button unlocked later works without being rebuilt. The arrow functions around it keep
    // `this` as the screen.
    function _OnClick(this: ChallengeButton) {
      if (this.locked) refuse()
      else start()
    }
    return { color, mark, ball, _OnClick }
  }
  #buttons(side: Side) {
    const menu = this.uiBox.requireItem(side)
    return BUTTONS[side].map(id => menu.requireItem<ChallengeButton>(id))
  }
  get #bigOnline() {
    return this.uiBox.requireItem<LoginButton>('BigOnlineGame')
  }
  get #bigOffline() {
    return this.uiBox.requireItem<LoginButton>('BigOfflineGame')
  }

  override _OnUIShowed() {
    const { appEnv } = this
    const { main } = appEnv.data
    this.isShowGapPassed = 1
    appEnv.playMusic('music.mp3')
    // The menu is opened before the online items are hidden. On a later call `showOfflineMenu`
    // returns early if the offline menu is still open.
    this.showOfflineMenu()
    this.hideNTStuff()
    if (main.isLogin()) this.#bigOnline.startLogin()
    else this.#bigOnline.showOffline()
    appEnv.form.setTimeout(LOGIN_DELAY, () => main.startLogin(), this)
  }
  /**
   * Handles failures only. After a successful login the big button is updated by `loginDone` in
   * `showNTStuff`.
   */
  OnMainLogin(event: HubEvent<dataMain, 'Login'>) {
    const { error } = this.cssLib.txt
    if (event === 'NTError') this.#bigOnline.loginError(error.检查网络)
    else if (event === 'AccountError') this.#bigOnline.loginError(error.游戏未登陆成功)
  }

  // --------------------------------------------------------------------------------------------- side menus

  showOfflineMenu() {
    if (this.curMenu === 1) return
    // `curMenu` is set after this call, since `#openMenu` reads the old value to tell the first
    // opening from a switch.
    this.#openMenu('MenuL', this.#bigOffline, this.#bigOnline, geometry(this.cssLib).bigOnline)
    this.curMenu = 1
  }
  showOnlineMenu() {
    // The login is checked only if the menu is not open yet. Without a login the offline menu
    // stays, and the login menu opens over this screen.
    if (this.curMenu === 2 || !this.#requireLogin()) return
    this.#openMenu('MenuR', this.#bigOnline, this.#bigOffline, geometry(this.cssLib).bigOffline)
    // The guard keeps a button that is already expanded from being expanded again on later
    // switches.
    if (!this.#bigOffline.expanded) this.#bigOffline.expand()
    if (!this.isNTStuffShowed) appear(this.uiBox.requireItem('HudHint'), 10, 40)
    this.curMenu = 2
  }
  /** Opens a menu, which replaces its `own` big button. The `other` big button moves to `place`. */
  #openMenu(side: Side, own: LoginButton, other: LoginButton, place: number[]) {
    const { effects } = this.appEnv
    const menu = this.uiBox.requireItem(side)
    const tracers = this.#tracers[side]
    this.uiBox.requireItem(side === 'MenuL' ? 'MenuR' : 'MenuL').setDisplay(0)
    handle(other, 'AdFade').setFadeInPos(place)
    // On the first opening `curMenu` is 0 and the other button is already visible, so it slides to
    // `place`. On a switch it had been moved out earlier, so it fades in there instead.
    if (this.curMenu) other.fadeIn(20)
    else handle(other, 'AdMove').startAniEx(place, 1, 1, 10)
    own.moveOut()
    menu.setDisplay(1)
    appear(menu.requireItem('HudPanel'), 20, 20)
    appear(menu.requireItem('HudTitle'), 20, 40)
    // The delays grow by 10 per button, which makes the buttons come one after another. The first
    // has its ball light at 20, itself at 30 and its line light at 40; the fourth offline button
    // has 50, 60 and 70.
    this.#buttons(side).forEach((button, i) => {
      effects.addPauseEftOn(tracers.ball, button, cornerOf(button), 0, 20 + 10 * i)
      effects.addPauseEftOn(tracers.line, button, cornerOf(button), 0, 40 + 10 * i)
      button.show(30 + 10 * i)
    })
    effects.addEffectOn(tracers.panel, menu, cornerOf(menu))
  }
  /**
   * The list ignores touches while the menus are faded out, so that hidden buttons cannot be
   * tapped.
   */
  protected showMenus(on: boolean) {
    const { uiBox } = this
    uiBox.requireItem('HudMenuDock').setUIEvent(on)
    uiBox.requireItem('BoxArrowD').setDisplay(on)
    for (const id of ['HudMenuRoot', 'TopBox']) uiBox.requireItem(id)[on ? 'fadeIn' : 'fadeOut'](10)
  }

  // ------------------------------------------------------------------------------------------- online items

  showNTStuff() {
    // The counts are set before the check, so they are refreshed even if the items are already
    // shown or may not be shown yet.
    this.plates.setCounts(this.appEnv.data.ixos.Pool)
    if (!this.mayShowNTStuff() || this.isNTStuffShowed) return
    this.#bigOnline.loginDone()
    this.#setOnline(true)
  }
  hideNTStuff() {
    if (this.isNTStuffShowed) this.#setOnline(false)
  }
  #setOnline(on: boolean) {
    const { uiBox } = this
    // The flag changes first, because `showGiftsTip` and `adjustNameSize` read it to choose their
    // state.
    this.isNTStuffShowed = on ? 1 : 0
    this.updateGiftButton()
    this.plates.slide(on)
    this.#resize('HudUserBG', on ? this.#userPlateW : PLATE_OFF_W, 10)
    this.#resize('HudChipBG', on ? CHIP_PLATE_W : PLATE_OFF_W, 20)
    uiBox.requireItem('HudHint')[on ? 'fadeOut' : 'fadeIn'](10)
    // Being offline both blocks the touches of the online menu and greys its buttons; the hint is
    // visible in the same state.
    uiBox.requireItem('MenuR').setUIEvent(on)
    for (const button of this.#buttons('MenuR')) button.setGray(!on)
  }
  #resize(id: string, w: number, ticks: number) {
    handle(this.uiBox.requireItem(id), 'AdSize').startSize(w, PLATE_H, ticks)
  }
  adjustNameSize() {
    const shown = !!this.isNTStuffShowed
    // The width is stored even while the name is hidden, so that `#setOnline` can open the box to
    // the right size later. A fitted name of 200 gives a box of 240.
    this.#userPlateW = this.plates.fitName(this.cssLib.scrW - 320, shown) + 40
    this.#resize('HudUserBG', shown && this.isShowGapPassed ? this.#userPlateW : PLATE_OFF_W, 10)
  }

  showGiftsTip() {
    const on = hasGifts(this.appEnv.data.gifts, this.page.tqz.now())
    this.uiBox.requireItem('giftTip').setDisplay(on)
    // The mark shows that there are gifts in any state, but the icon pulses only with the online
    // items shown and no sub-screen open.
    this.#pulse(on && !!this.isNTStuffShowed && !this.curSubUI)
  }
  protected animateGift(on: boolean) {
    if (on) this.showGiftsTip()
    else this.#pulse(false)
  }
  #pulse(on: boolean) {
    const adSize = handle(this.uiBox.requireItem('BtnIcon'), 'AdSize')
    if (on) startPulse(adSize)
    else endPulse(adSize)
  }

  // -------------------------------------------------------------------------------------------------- starts

  #log(act: string, event: LogKey, fields = {}) {
    // One act can cover several starts: `OfflineQuick` stands for the random, the AR and the
    // challenge game, which only `event` tells apart.
    this.appEnv.userActLogs.logFirstAct('Menu', act)
    this.appEnv.createUserFBLogVO(event, fields)
  }
  /** Whether the player is logged in. If not, the login menu opens. */
  #requireLogin() {
    const isLogin = this.appEnv.data.main.isLogin()
    // The caller gets false at once and drops its action; nothing here resumes it after the login.
    if (!isLogin) this.appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
    return isLogin
  }

  quictRandomStart() {
    this.#log('OfflineQuick', 'MenuStartRandomQuick')
    // Values below 0.5 give 8-ball and the others 9-ball, so both are equally likely.
    const mode = this.page.tqz.random() < 0.5 ? '8Ball_Offline' : '9Ball_Offline'
    this.appEnv.openGame(mode, { rule: { ...AGAINST_COMPUTER, codeName: 'Quick' } })
  }
  quictStart() {
    this.#log('OfflineQuick', 'MenuStartARQuick')
    this.appEnv.openGame('8Ball_AR', quickAR())
  }
  /** Starts a quick challenge, with one minute on the clock. */
  quictStart_Old(rule: ChallengeRule = { aimAid: 3, ai: 2, dizzy: 0.03, codeName: 'Quick' }) {
    this.#log('OfflineQuick', 'MenuStartQuick')
    // `rule` comes after the spread and so replaces the one from `challenge`, while its other
    // settings stay.
    this.appEnv.openGame('Vov_Offline', { ...challenge(this.cssLib.txt), rule })
  }
  /** Uncalled. */
  quictStart_ARStart() {
    this.appEnv.showUI('ui', 'uiARStart', uiPadFrmStack, {})
  }
  /** Uncalled. */
  startARDemo(subGame?: Modes['Pool_Demo_AR']['subGame']) {
    const startVO = { rule: { ...AGAINST_COMPUTER }, subGame }
    this.#log('OfflineQuick', 'MenuStartARDemo')
    this.appEnv.openGame('Pool_Demo_AR', startVO, 'uiDemoUIClass')
    this.appEnv.createUserFBLogVO('StartARDemo')
  }
  /** Uncalled. */
  startDemoTab(subGame?: Modes['Pool_Demo_AR']['subGame']) {
    this.openTutorial({ subGame })
    this.appEnv.createUserFBLogVO('StartDemo')
  }
  startStory(codeName: string) {
    this.#log('OfflineStory', 'MenuStartStory', { codeName })
    this.openStory(codeName)
  }
  startCustom() {
    this.#log('OfflineCustom', 'MenuStartCustom')
    this.showSubUI('suOfflineCustom', {})
    this.appEnv.gameFrame.showGame('9Ball')
  }
  showOnlineSubUI() {
    this.#log('OnlineVS', 'MenuStartOnline')
    this.showSubUI('suGameScan', { game: '8Ball' })
  }
  showAROnlineSubUI() {
    this.#log('OnlineVS', 'MenuStartOnline')
    this.showSubUI('suGameScan', { game: '8Ball', AR: 1 })
  }
  showDpaGamesUI() {
    this.#log('OnlineDPA', 'MenuStartDPA')
    this.showSubUI('suDpaGames', {})
  }
  OnMyGames() {
    const { appEnv } = this
    const { error } = this.cssLib.txt
    appEnv.userActLogs.logFirstAct('Menu', 'MyGames')
    // This asks for the login of the `Pool` session, not for `main.isLogin()`, and answers with a
    // message instead of the login menu.
    if (appEnv.data.ixos.Pool.isIXOLogined) appEnv.showUI('ui', 'uiMyGames', uiPadFrmStack, { ixo: 'Pool' })
    else appEnv.tell(error.提示, error.游戏未登陆成功)
  }
  openGifts() {
    if (this.#requireLogin()) this.appEnv.showUI('ui', 'uiUserGifts', uiPadFrmStack)
  }
  onInformation() {
    openOwnCard(this.appEnv)
  }
  showUnlockTalk() {
    const { appEnv } = this
    appEnv.showPmt(appEnv.dlgTalk, { codeName: 'Ch5', talk: this.cssLib.txt.tips.游戏未解锁, btn1: '确定' })
  }
}
/**
 * Widens `dizzy` to any number, so that a rule may differ from the value that `challenge` uses.
 */
type ChallengeRule = Omit<ReturnType<typeof challenge>['rule'], 'dizzy'> & { dizzy: number }

/**
 * Optional, because the field is empty until a constructor of the screen has run.
 */
declare module '#pool/ui/app/app_env.ts' {
  interface AppEnv {
    uiPoolMain?: uiPoolMain
  }
}
declare module '#host/types.ts' {
  interface Page {
    uiPoolMain: typeof uiPoolMain
  }
}
export const imports = () => ['ixo/Pool/dlc/entryPoolUI']
/**
 * The class itself is not exported, so other code gets it from the page.
 */
export default (page: Page) => {
  page.uiPoolMain = uiPoolMain
}
