import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { dataGameStory } from '#pool/data/story/dataGameStory.ts'
import type { StoryGroup } from '#pool/data/story/dataOfflineGames.ts'
import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import { storyKey } from '#pool/data/story/place.ts'
import { openGame } from '#pool/ui/app/games.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { asPosition } from '../../game/snooker/saves.ts'
import { showGrowingCash } from '../../ui/css/growingCash.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { Menu, type MenuVO } from '../menu.ts'
import { type CardOwner, StageCard } from './card.ts'
import { groupRow, isNewGroup } from './groups.ts'
import { iconRuns, mapLayout, STRIP_MARGIN } from './layout.ts'
import { MiniVideo } from './miniVideo.ts'

const COOKIES = 'QEVStory'
const FAMOUS_MATCHES = 'Zell147King'
/** In the snooker edition a player with fewer wins is sent from the famous matches to the training. */
const TRAINED_WINS = 3
/** Cash for watching a video. */
const REWARD = 1000
const AR_MODES = ['Vov', 'Tap']
/** Offset of the play button from the middle of its card. */
const PLAY_OFFSET = [0, 122]
/** Place of the play button beside the AR key: both keep within their card, which may lie at the page's edge. */
const BESIDE_AR = -50
const SHORT_OF_CASH = [1, 0.3, 0.25, 1]
const PANEL_TICKS = 10
/** Wait before an empty map tries again, ms: long enough to leave it for another tab. */
const FILL_AGAIN = 3000

/** The stage map: one campaign as a strip of cards, with the chosen stage on the table behind it. */
export class muPuzzles extends Menu implements CardOwner {
  readonly name = 'muPuzzles'
  readonly modIdx = 0
  readonly dataOfflineGame = this.appEnv.data.offlineGame
  listBox!: ScrollBox
  /** The group that is shown or being loaded. */
  curGroup: StoryGroup | null = null
  gameStory: dataGameStory | null = null
  unlockedGameIdx = 0
  nextGameIdx = 0
  #cards: StageCard[] = []
  #hotCard: StageCard | null = null
  #miniVideo!: MiniVideo
  /** The card that the play button follows. */
  #linked: StageCard | null = null

  get curStage() {
    return this.#hotCard?.stage ?? null
  }
  #item(id: string): Item {
    return this.uiBox.requireItem(id)
  }

  protected layout(): ItemDesc[] {
    return mapLayout(this.cssLib, {
      showGroups: () => this.showGroups(),
      closeGroups: () => this.closeGroupList(),
      play: isAR => this.startStage(isAR),
      addCash: () => this.OnAddCashClick(),
      openVideo: () => this.#miniVideo.openFullVideo(),
    })
  }
  override init() {
    super.init()
    this.listBox = this.uiBox.requireItem<ScrollBox>('HudStages')
    this.listBox.setSideIcon(0, this.#item('HudEndL'))
    this.listBox.setSideIcon(1, this.#item('HudEndR'))
    this.#miniVideo = new MiniVideo(this.appEnv, this.#item('HudMiniVideo'))
    this.#item('BoxPlay').OnFadeDone = shown => shown || this.#linkPlayButton()
    this.dataOfflineGame.addHubView('OfflineStory', this.uiBox, () => this.checkShowCash())
  }

  override enter(previous: entryModUI | null, vo: MenuVO) {
    super.enter(previous, vo)
    this.page.setCookie('QEVStart', 'CurMode', 'Puzzle', 0)
    this.appEnv.gameFrame.ownerUI = this
    this.#fillMap()
    this.#refresh()
  }
  /** False while another menu, tab or screen is in its place. */
  get #isShown() {
    return this.appEnv.gameFrame.ownerUI === this && !this.ixoEntry.gameUI.isHiding
  }
  /** Loads the campaign that the player has seen last, if the map is shown without one. */
  #fillMap() {
    const { page } = this
    if (this.curGroup || !this.#isShown) return
    const { storyHash } = this.dataOfflineGame
    const first = page.isSnkMode ? FAMOUS_MATCHES : 'ZellLife'
    const group = storyHash.get(page.getCookie(COOKIES, 'HotGroup')) ?? storyHash.get(first)
    if (group) this.#loadGroup(group)
  }
  override leave(next: string | null, fadeDir?: number) {
    const { gameFrame } = this.appEnv
    if (gameFrame.ownerUI === this) gameFrame.ownerUI = null
    this.#miniVideo.hide()
    super.leave(next, fadeDir)
  }
  _OnFrmHide() {
    this.#miniVideo.hide()
  }
  _OnFrmUnhide() {
    this.#fillMap()
    this.#refresh()
  }
  #refresh() {
    this.updateStarRate()
    this.checkShowCash()
    this.#showStage()
  }

  /** A game has closed: chooses the stage that it went on to, or else the one that it opened. */
  OnAppGameFrameBack() {
    const index = this.nextGameIdx || this.unlockedGameIdx
    this.nextGameIdx = this.unlockedGameIdx = 0
    if (index) this.setHotStage(index)
    return index > 0
  }

  // --------------------------------------------------------------------------------------------------- groups

  showGroups() {
    const list = this.uiBox.requireItem<ScrollBox>('HudGroups')
    const { pos } = list
    const choose = (group: StoryGroup) => {
      this.closeGroupList()
      this.showGroupById(group.codeName)
    }
    list.clearItems()
    list.addItems(
      this.dataOfflineGame.storyDefs.map(group => groupRow(this.appEnv, group, () => choose(group))),
    )
    list.setShowPos(pos, 1)
    this.#item('BoxPickStory').fadeIn(PANEL_TICKS)
    this.#item('BoxPickStage').fadeOut(PANEL_TICKS)
  }
  closeGroupList() {
    this.#item('BoxPickStory').fadeOut(PANEL_TICKS)
    this.#item('BoxPickStage').fadeIn(PANEL_TICKS)
  }
  closeList() {
    const list = this.#item('BoxPickStory')
    const isOpen = !!list.getDisplay() && list.requireAni(0).isFading() !== 2
    if (isOpen) this.closeGroupList()
    return isOpen
  }
  get #userLevel() {
    return this.appEnv.data.main.userLevel
  }

  showGroupById(codeName: string, atFirstStage?: 0 | 1) {
    const group = this.dataOfflineGame.storyHash.get(codeName)
    if (!group) return
    if (!group.touched) this.dataOfflineGame.storyTouched(group)
    if (group !== this.curGroup) {
      if (atFirstStage) this.page.setCookie(COOKIES, `${codeName}_HotStage`, '0', 0)
      this.#loadGroup(group)
    }
    this.#showGroupBar()
  }
  #loadGroup(group: StoryGroup) {
    this.curGroup = group
    this.#showGroupBar()
    this.dataOfflineGame.readDef(
      group.codeName,
      story => {
        if (group !== this.curGroup) return
        if (story) this.OnStoryLoad(story)
        else {
          // The campaign that was shown before stays, and the next tap tries again. Without one, the map tries again. It
          // tells nothing to a player who has left it.
          this.curGroup = this.dataOfflineGame.storyHash.get(this.gameStory?.codeName ?? '') ?? null
          this.#showGroupBar()
          const { form } = this.appEnv
          if (this.#isShown) this.appEnv.tellLoadError(() => form.setTimeout(FILL_AGAIN, this.#fillMap, this))
        }
      },
      this.uiBox,
    )
  }
  #showGroupBar() {
    const hasNew = this.dataOfflineGame.storyDefs.some(group => isNewGroup(group, this.#userLevel))
    this.#item('TxtGroup').setText(this.curGroup?.name ?? this.cssLib.txt.uiMu.选择模式)
    this.#item('HudNewGroup').setDisplay(hasNew)
  }

  OnStoryLoad(story: dataGameStory) {
    const { page, listBox } = this
    this.gameStory = story
    this.#hotCard = this.#linked = null
    this.nextGameIdx = this.unlockedGameIdx = 0
    this.#cards = story.subGames.map(stage => new StageCard(this, stage))
    listBox.clearItems()
    listBox.addItems(this.#cards.map(card => card.describe()))
    page.setCookie(COOKIES, 'HotGroup', story.codeName, 0)
    const saved = Number.parseInt(page.getCookie(COOKIES, `${story.codeName}_HotStage`), 10)
    this.setHotStage(story.subGames[saved]?.locked === 0 ? saved : 0)
    this.#centreHotCard(1)
    this.updateStarRate()
  }
  updateStarRate() {
    if (!this.gameStory) return
    const { codeName, totalStars, subGames } = this.gameStory
    const withStars = subGames.filter(({ def }) => !def.isEndless)
    const sprite = codeName === FAMOUS_MATCHES ? 'img_crown_01' : 'img40_stagestar'
    this.#item('TxtStarRate').setTextEx(iconRuns(sprite, 40, `${totalStars}/${3 * withStars.length}`))
  }

  // --------------------------------------------------------------------------------------------------- stages

  setHotStage(index: number) {
    const card = this.#cards.at(index)
    if (card) this.OnStageClick(card)
  }
  OnStageClick(card: StageCard) {
    if (card === this.#hotCard) return
    this.#hotCard?.setHot(false)
    this.#hotCard = card
    card.setHot(true, this.page.tqz.random())
    const { playCash } = card.stage
    this.#item('TxtCashNum').setTextEx(playCash ? iconRuns('img64_cash', 30, String(playCash)) : [])
    this.#item('TxtPlay').setPos([-86, playCash ? -17 : -3])
    this.#remember(card.stage)
    this.#centreHotCard(0)
    this.#showStage()
    this.checkShowCash()
  }
  /** The running game has gone on to this stage; the page may be closed before it returns to the map. */
  OnStartNext(stage: dataSubGame) {
    this.nextGameIdx = stage.stageIdx
    this.#remember(stage)
  }
  #remember({ story, stageIdx }: dataSubGame) {
    this.page.setCookie(COOKIES, `${story.codeName}_HotStage`, String(stageIdx), 0)
  }
  #centreHotCard(now: 0 | 1) {
    const { listBox } = this
    const card = this.#hotCard
    if (!card) return
    listBox.setShowPos(
      (listBox.getW() - card.uiBox.getW()) / 2 - STRIP_MARGIN - listBox.getItemPos(card.stage.stageIdx),
      now,
    )
  }

  /** Puts the chosen stage on the table behind the map, unless another menu has taken that over meanwhile. */
  #showStage() {
    const card = this.#hotCard
    const { gameFrame } = this.appEnv
    if (!card || gameFrame.ownerUI !== this) return
    const show = ({ gameInfo }: dataSubGame) => {
      if (card !== this.#hotCard || gameFrame.ownerUI !== this) return
      const saved = asPosition(gameInfo?.saved)
      gameFrame.showGame(gameInfo?.mode ?? 'None', saved ?? gameInfo?.rule)
      card.showSaved(!!saved)
      const isAR = !!this.cssLib.isAR && AR_MODES.includes(gameInfo?.mode ?? '')
      this.#item('BtnPlayAR').setDisplay(isAR)
      this.#item('BtnPlay').setPos([isAR ? BESIDE_AR : 0, 0])
    }
    if (card.stage.gameInfo) show(card.stage)
    else card.stage.loadGameInfo(show, this.uiBox)
    this.#miniVideo.show(card.stage)
  }

  startStage(isAR: boolean) {
    const { appEnv, page, dataOfflineGame, curStage: stage } = this
    if (!stage) return
    const { codeName } = stage.story
    const wins = Number.parseInt(page.getCookie(COOKIES, storyKey(page, 'WinGameCount')), 10) || 0
    if (page.isSnkMode && codeName === FAMOUS_MATCHES && wins < TRAINED_WINS) {
      const { txt } = this.cssLib
      appEnv.tell(txt.翠柠台球, txt.引导147, () => this.showGroupById('Zell147'))
      return
    }
    if (dataOfflineGame.updateCashByTime() < stage.playCash) return
    const { gameInfo } = stage
    if (!gameInfo) {
      appEnv.tellLoadError()
      return
    }
    this.nextGameIdx = this.unlockedGameIdx = 0
    gameInfo.resetGame?.()
    gameInfo.subGame = stage
    gameInfo.isAR = isAR ? 1 : 0
    appEnv.createUserFBLogVO('StartStoryGame')
    const entry = `${gameInfo.mode}_Story${isAR ? '_AR' : ''}`
    openGame(appEnv, entry, gameInfo, 'uiGameUIClass', undefined, () =>
      dataOfflineGame.updateCash(-stage.playCash),
    )
  }

  // ----------------------------------------------------------------------------------------------------- cash

  /** Shows the wallet, and either the play button or the way to more cash. */
  checkShowCash() {
    const cash = this.dataOfflineGame.updateCashByTime()
    const price = this.curStage?.playCash ?? 0
    const number = this.uiBox.requireObj('ObjCashValue')
    number.setColor(cash < price ? SHORT_OF_CASH : WHITE)
    showGrowingCash(number, cash, price, () => this.checkShowCash())
    this.#item('HudAddCash').setDisplay(cash < price)
    this.#item('HudBtnPlay').setDisplay(cash >= price)
    if (this.#linked === this.#hotCard) return
    if (this.#linked) this.#item('BoxPlay').fadeOut(5)
    else this.#linkPlayButton()
  }
  #linkPlayButton() {
    this.#linked = this.#hotCard
    if (!this.#linked) return
    this.#item('HudBtnPlay').requireAni(0).startAni(this.#linked.uiBox, PLAY_OFFSET)
    this.#item('BoxPlay').fadeIn(10)
  }

  /** Where there are no rewarded videos, the player gets the cash without one. */
  OnAddCashClick() {
    const { appEnv, dataOfflineGame } = this
    const ads = this.page.tqz.AdSystem
    const log = (act: string) =>
      appEnv.createUserFBLogVO('StoryCash', { act, cash: dataOfflineGame.cash, add: REWARD })
    if (ads?.hasRewardedVideo?.()) {
      ads.onRewarded = () => {
        log('VideoAD')
        dataOfflineGame.updateCash(REWARD)
      }
      ads.showRewardedVideo?.()
      return
    }
    if (ads) log('WallAD')
    ads?.popup?.()
    dataOfflineGame.updateCash(REWARD)
  }
}

export default (entry: uiPoolStart) => {
  entry.addPanel(new muPuzzles(entry))
}
