import type { Page } from '#host/types.ts'
import type { dataChatSys } from '#pool/data/chats/dataChats.ts'
import type { dataBdys } from '#pool/data/friends/dataBdys.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataNote } from '#pool/data/notes/dataNote.ts'
import type { ScriptName } from '#pool/scripts.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { classOf } from '../../app/modules.ts'
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { uiPadUITab } from '../../frames/uiPadUITab.ts'
import { uiPadUITabGrp } from '../../frames/uiPadUITabGrp.ts'
import { type DockParts, dockBar, findDockParts } from './bar.ts'
import { BUTTON_W, BUTTONS, type DockBar, type DockButton, type ModeTag } from './buttons.ts'
import { DockLights } from './lights.ts'

type TabScript = ScriptName<'ui/dlc/'> & `uiMain${string}`
type TabClass = new (appEnv: AppEnv) => uiPadUITab
/** Class names of the tabs' pages. */
const PAGES = ['uiMainGame', 'uiMainChats', 'uiMainBdys', 'uiMainHome'] as const satisfies TabScript[]
const GAME = 0
const CHATS = 1
const PLAYERS = 2
const ME = 3

/** Ticks from the first menu until the splash screen is hidden. */
const SPLASH_TICKS = 5

const isMode = (tag: string): tag is ModeTag => BUTTONS.some(button => button.tag && button.tag === tag)

/**
 * The home screen, at the bottom of the stack as long as the app runs: four tabs, and the bar that leads to them and to
 * the modes of the first one.
 */
class uiMainDock extends uiPadUITabGrp implements DockBar {
  /** The buttons of the modes, in the order of the bar. */
  readonly tagBtns: readonly DockButton[]
  readonly #parts: DockParts
  readonly #lights: DockLights
  /** True once a tab has been chosen. */
  #started = false
  /** Counts tab requests; only the latest one is carried out. */
  #asked = 0

  constructor(appEnv: AppEnv) {
    super(appEnv)
    const box = this.uiBox
    this.#parts = findDockParts(box)
    this.#lights = new DockLights(this.#parts, appEnv.cssLib.scrW)
    this.tagBtns = BUTTONS.filter(({ tag }) => tag).map(({ id }) => box.requireItem<DockButton>(id))
    this.#lights.bind(this.#tabButtons)
    this.#watchUnread()
    PAGES.forEach((name, i) => {
      const Tab = classOf<TabClass>(this.page, name)
      if (Tab) this.setTabUI(i, new Tab(appEnv))
    })
    appEnv.mainUIDock = this
  }

  protected _createUI() {
    const css = this.appEnv.cssLib
    const move = { left: () => this.moveMenuLeft(), right: () => this.moveMenuRight() }
    return this.newBox({ id: 'MainDock', children: [{ id: 'TabUIBox' }, dockBar(this, css, move)] })
  }
  /** The button of each tab, by the tab's index. The first tab has none of its own. */
  get #tabButtons() {
    return PAGES.map((_, i) => this.#parts.dockBox.findItemById<DockButton>(`btnTab${i + 1}`))
  }

  override _OnFrmShowed() {
    const { appEnv, page } = this
    appEnv.endBusy()
    appEnv.discardCoveredFrm()
    if (page.isDemoStageMode) appEnv.startDemoStage()
  }
  override _releaseUI() {
    const { appEnv } = this
    super._releaseUI()
    appEnv.mainUIDock = appEnv.uiPoolStart = appEnv.mainHomeUI = null
  }

  /** Hides the splash screen. Call it as soon as there is something to see. */
  hideSplash() {
    const { System } = this.page.tqz
    this.appEnv.form.setFrameout(SPLASH_TICKS, () => System.hideSplashScreen(), this)
  }

  // ---------------------------------------------------------------------------------------------- choosing

  /** Chooses the tab of a button. The bar's buttons call it, and screens that lead to another tab. */
  override OnTabCheck(button: { tabIdx: number }, tag: ModeTag | '' = '') {
    if (tag) this.setCurTab(GAME, tag)
    else if (button.tabIdx !== this.curTabIdx) this.setCurTab(button.tabIdx)
  }

  /**
   * Chooses a tab. `tag` is the mode that the first tab is to show; the other tabs need a login. When something cannot
   * be loaded, a message says so and everything stays as it is.
   */
  override setCurTab(index: number, tag = '') {
    const { appEnv } = this
    const asked = ++this.#asked
    if (this.#started && !isMode(tag) && !appEnv.data.main.isLogin()) {
      for (const button of [...this.tagBtns, ...this.#tabButtons]) button?.tabUp()
      appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
      return
    }
    const entry = index === GAME ? appEnv.uiPoolStart : null
    if (!this.tabUIs[index]) appEnv.tellLoadError()
    else if (!entry) this.#switch(index, tag)
    else
      entry.loadMode(tag, missing => {
        if (this.deadOut || asked !== this.#asked) return
        if (!missing) this.#switch(index, tag)
        else if (this.#started) appEnv.tellLoadError()
        else {
          // No menu is shown yet, so this starts with quick practice, which needs no server and no progress.
          this.hideSplash()
          appEnv.tellLoadError(() => this.setCurTab(GAME, 'Quick'))
        }
      })
  }

  #switch(index: number, tag: string) {
    const { appEnv, curTabIdx } = this
    for (const button of this.tagBtns) light(button, index === GAME && button.tag === tag)
    for (const button of this.#tabButtons) if (button) light(button, button.tabIdx === index)
    if (!this.#started) this.hideSplash()
    this.#started = true
    const next = this.tabUIs[index]
    if (next && next !== this.curTabUI) this.#changePage(next, index)
    this.isLightBG = index === GAME ? 1 : 0
    appEnv.setVideoDim(index === GAME ? 0 : 1)
    // A dimmed table is frozen, and so is its blurred copy behind the bar.
    this.#parts.background.setFreezed(index !== GAME)
    if (index === GAME) appEnv.uiPoolStart?.showMode(tag, curTabIdx === GAME ? 0 : 1)
    this.curTabIdx = index
  }
  #changePage(next: uiPadUITab, index: number) {
    const { curTabUI: before, curTabIdx: from, isHiding } = this
    before?._onTabSwitchOut(next, from, index)
    if (!isHiding) before?._OnFrmHide()
    this.curTabUI = next
    next._onTabSwitchIn(before, from, index)
    if (!isHiding) next._OnFrmUnhide()
  }

  // ----------------------------------------------------------------------------------------------- the bar

  hideDock() {
    this.#parts.dockBox.fadeOut(10)
  }
  showDock() {
    this.#parts.dockBox.fadeIn(10)
  }
  moveMenuLeft() {
    this.#parts.hudList.showItem(0, 0)
  }
  moveMenuRight() {
    this.#parts.hudList.showItem(BUTTONS.length - 1, 0)
  }
  highlight(button: DockButton) {
    const { hudList } = this.#parts
    // Brings the button to the middle, as far as the list's ends allow, so that its neighbours can be reached.
    const middle = hudList.getItemPos(BUTTONS.findIndex(({ id }) => id === button.id)) + BUTTON_W / 2
    const last = Math.min(0, hudList.getW() - hudList.getContentH())
    hudList.setShowPos(Math.min(0, Math.max(last, hudList.getW() / 2 - middle)), 0)
    this.#lights.follow(button)
  }
  /** Turns taps off while one page slides over another. */
  override OnTabSlideStart() {
    this.uiBox.setUIEvent(0)
  }
  override OnTabSlideDone() {
    this.uiBox.setUIEvent(1)
  }
  updateHotPointPos() {
    this.#lights.placePoints()
  }

  // -------------------------------------------------------------------------------------------------- news

  #watchUnread() {
    const { note, chats, bdys } = this.appEnv.data
    for (const topic of ['FeedEntry', 'CmntList', 'LaudList'] as const) note.addHubView(topic, this)
    chats.addHubView('NewRed', this, this.OnChatRedNumNotify)
    bdys.addHubView('NewRed', this, this.OnBdyRedNumNotify)
  }
  #mark(tab: number, on: unknown) {
    this.#tabButtons[tab]?.setDisplayMark(on ? 1 : 0)
  }

  /** Shows whether the player's notes have news for him. */
  OnDataHubNotify(event: HubEvent<dataNote, 'FeedEntry' | 'CmntList' | 'LaudList'>) {
    if (event === 'NewComment' || event === 'NewLaud' || event === 'NewFeed') this.#mark(ME, 1)
    else if (event === 'OpenNoteList') this.#mark(ME, 0)
  }
  OnBdyRedNumNotify(event: HubEvent<dataBdys, 'NewRed'>, bdys: { newRedNum: number }) {
    if (event === 'num') this.#mark(PLAYERS, bdys.newRedNum > 0)
  }
  OnChatRedNumNotify(event: HubEvent<dataChatSys, 'NewRed'>, chats: dataChatSys) {
    if (event !== 'num') return
    const { bulletinTime = 0 } = this.appEnv.data.main.loginRetVO ?? {}
    const hasBulletin = bulletinTime > 0 && bulletinTime > chats.readBulletinTime
    this.#mark(CHATS, chats.newRedNum > 0 || chats.newAcstNum > 0 || hasBulletin)
  }
  /** Shows whether the player has won decals that he has not seen yet. */
  OnNewCueMarksNum(count: number) {
    this.#mark(ME, count > 0)
  }
}

const light = (button: DockButton, on: boolean) => (on ? button.tabDown() : button.tabUp())

declare module '../../app/app_env.ts' {
  interface AppEnv {
    /** The home screen, as long as there is one. */
    mainUIDock?: uiMainDock | null
  }
}
declare module '../../app/screens.ts' {
  interface Screens {
    uiMainDock: NoRecord
  }
}

/** A tab without a script is left out; its button answers with a message. */
export const imports = (page: Page) =>
  [
    'uiMainGame',
    'uiMainChats',
    'uiMainBdys',
    page.tqz.System.getProperty('Language') === 'CN' ? 'uiMainHomeCN' : 'uiMainHome',
  ]
    .map(name => `ui/dlc/${name}`)
    .filter(path => page.hasCode(path))

export default screen('uiMainDock', uiMainDock)
