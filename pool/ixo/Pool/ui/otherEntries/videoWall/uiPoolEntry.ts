import type { ItemDesc, Key, ScrollBox } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import type { UnreadMark } from '#pool/ui/css/unreadMarks.ts'
import type { EntryHost } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { challenge } from '../../../dlc/quick/starts.ts'
import { OnlineEntry } from '../onlineEntry.ts'
import { GiftEffects } from './giftEffects.ts'
import { HotUsers, type UserSource } from './hotUsers.ts'
import { cover, foot, topBar } from './layout.ts'
import { addVideoWall } from './videoWall.ts'

/** Time that the screen is visible before the online items appear, ms. */
const SHOW_GAP = 1000
/** Index of the effect with sparks around a pressed button. */
const SPARKS = 1
const ROW_H = 130
const MODE_BUTTONS = ['BtnStory1', 'BtnQuick', 'BtnOffline', 'BtnOnline', 'BtnPrzGame']
const ONLINE_BUTTONS = ['BtnOnline', 'BtnPrzGame']

/** An entry screen with five mode buttons in front of video clips. The screen that contains it has to start the login. */
export class uiPoolEntry extends OnlineEntry {
  readonly #gift: GiftEffects

  constructor(appEnv: AppEnv, host: EntryHost) {
    super(appEnv, host)
    this.#gift = new GiftEffects(appEnv, this.btnAddChip)
    this.#setOnline(false)
    this.takeUser()
    this.showGiftsTip()
    this.#showMusicOption()
    addVideoWall(this.page, this.uiBox.requireItem('Cover'))
  }

  protected _createUI() {
    const { cssLib: css, appEnv } = this
    const box = this.newBox({
      id: 'UIBox',
      children: [
        ...cover(css),
        {
          type: 'listbox',
          id: 'ListBox',
          w: 'FW',
          h: 'FH',
          line_h: ROW_H,
          top_space: css.menuTop + 140,
          gap: 10,
        },
        topBar(css, { user: () => this.onInformation(), gifts: () => this.openGifts() }),
        ...foot(css, on => appEnv.setGameMusicOpts(on)),
        {
          css: css.btnHyper([css.scrW - 60, 'FH/2'], 'help', 'BtnDemo'),
          display: !!appEnv.bTest,
          ...onTap(() => this.startEditTab()),
        },
        this.mask(0.38),
      ],
    })
    box.requireItem<ScrollBox>('ListBox').addItems(this.#modeRows())
    return box
  }
  #modeRows(): ItemDesc[] {
    const { cssLib: css, appEnv } = this
    const modes = [
      ['btnGameType', 'story1', () => this.startStory(this.firstStory)],
      ['btnGameType', 'quick', () => this.quictStart()],
      ['btnMainUI', 'offline', () => this.startCustom()],
      ['btnMainUI', 'online', () => this.showOnlineSubUI()],
      ['btnMainUI', 'clearball', () => this.showDpaGamesUI()],
    ] as const
    return modes.map(([factory, pictures, start], i) => {
      const button: ItemDesc = {
        css: css[factory](['FW/2', ROW_H / 2], pictures, MODE_BUTTONS[i], 0.5, i % 2 ? 300 : -300),
        display: 0,
        OnClick(msg) {
          if (msg === 0) appEnv.effects.addEffectOn(SPARKS, this)
          else if (msg === 1) start()
        },
      }
      return { w: 'FW', h: ROW_H, children: [button] }
    })
  }
  /** Shows recommended players at the bottom of the page. Uncalled. */
  showHotUsers(source: UserSource) {
    return new HotUsers(this.appEnv, this.uiBox.requireItem('BtmBox'), source)
  }

  override _OnUIShowed() {
    const { appEnv } = this
    const passGap = () => {
      this.isShowGapPassed = 1
      this.showNTStuff()
    }
    this.showMenus(true)
    appEnv.form.setTimeout(SHOW_GAP, passGap, this)
    appEnv.playMusic('music.mp3')
  }
  override _OnFrmUnhide() {
    super._OnFrmUnhide()
    this.#showMusicOption()
  }
  protected showMenus(on: boolean) {
    const { uiBox } = this
    uiBox.requireItem('BtnDemo').setDisplay(on && !!this.appEnv.bTest)
    uiBox.requireItem('BtnMoreGames').setEnable(on)
    for (const id of MODE_BUTTONS) uiBox.requireItem(id)[on ? 'fadeIn' : 'fadeOut'](20)
  }
  #showMusicOption() {
    this.uiBox.requireItem<Key>('BtnMusic').setChecked(!!this.appEnv.getGameMusicOpts())
  }

  // ------------------------------------------------------------------------------------------- online items

  showNTStuff() {
    if (!this.mayShowNTStuff()) return
    this.plates.setCounts(this.appEnv.data.ixos.Pool)
    this.#setOnline(true)
  }
  hideNTStuff() {
    this.#setOnline(false)
  }
  #setOnline(on: boolean) {
    this.isNTStuffShowed = on ? 1 : 0
    for (const id of ONLINE_BUTTONS) this.uiBox.requireItem(id).setEnable(on)
    this.updateGiftButton()
    this.plates.slide(on)
  }
  adjustNameSize() {
    this.plates.fitName(this.cssLib.scrW - 300, !!this.isNTStuffShowed)
  }

  /** Shows the number of gifts. The timed gift is not in that number, but lets the button jump. */
  showGiftsTip() {
    const { userGifts, videoGemGift } = this.appEnv.data.gifts
    const now = this.page.tqz.now()
    const count = userGifts.filter(({ endtime }) => !endtime || endtime >= now).length
    const mark = this.uiBox.requireItem<UnreadMark>('giftTip')
    mark.setNum(count)
    if (count > 99) mark.objText.setText('..')
    if ((count > 0 || videoGemGift) && this.isNTStuffShowed && !this.curSubUI) this.#gift.playJump()
    else this.#gift.stopJump()
  }
  protected animateGift(on: boolean) {
    if (on) {
      this.#gift.showEffect()
      this.showGiftsTip()
    } else {
      this.#gift.hideEffect()
      this.#gift.stopJump()
    }
  }

  // -------------------------------------------------------------------------------------------------- starts

  /** Starts a quick challenge, one minute on the clock. The computer aims better after each of the first six wins. */
  quictStart() {
    const wins = Number.parseInt(this.page.getCookie('QuickGame', 'WinNum'), 10) || 0
    const rule = { aimAid: 3, ai: 2, dizzy: Math.max(0, 30 - 5 * wins) / 1000 }
    this.appEnv.openGame('Vov_Offline', { ...challenge(this.cssLib.txt), rule })
  }
  /** Opens a campaign. If the player has progress in an older version of the story, he is asked which one he wants. */
  startStory(codeName: string) {
    const { appEnv } = this
    const { txt } = this.cssLib
    if (!appEnv.data.offlineGame.hasOldGame) {
      this.openStory(codeName)
      return
    }
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName: 'Ch15',
      talk: txt.新版本询问,
      btnTexts: txt,
      btn1: '新版本',
      btn2: '旧版本',
      func: answer => this.OnAskOldGame(answer, codeName),
      funcObj: this,
    })
  }
  /** Opens the campaign. Both versions have the same definition, so the answer makes no difference. */
  OnAskOldGame(_answer: number, codeName: string) {
    this.openStory(codeName)
  }
  startCustom() {
    this.showSubUI('suOfflineCustom', {})
  }
  showOnlineSubUI() {
    this.showSubUI('suOnlineRooms', { game: '8Ball' })
  }
  showDpaGamesUI() {
    this.showSubUI('suDpaGames', {})
  }
  /** Uncalled. */
  startDemoTab() {
    this.openTutorial({})
  }
  openGifts() {
    const { appEnv } = this
    if (appEnv.data.main.isLogin()) appEnv.showUI('ui', 'uiUserGifts', uiPadFrmStack)
  }
  /** Opens the player's profile, or the registration for a guest. */
  onInformation() {
    const { appEnv } = this
    const { main } = appEnv.data
    if (main.isLogin()) appEnv.showUI('ui', main.isGuest ? 'uiReg1' : 'uiInformation', uiPadFrmStack)
  }
}

declare module '#host/types.ts' {
  interface Page {
    uiPoolEntry: typeof uiPoolEntry
  }
}
export const imports = () => ['ixo/Pool/dlc/entryPoolUI']
export default (page: Page) => {
  page.uiPoolEntry = uiPoolEntry
}
