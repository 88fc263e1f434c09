import type { Item } from '../../../../host/hud/types.ts'
import type { Callback, Handle } from '../../../../host/types.ts'
import type { AppEnv } from '../../../ui/app_env.ts'
import { uiPadFrmStack } from '../../../ui/uiPadFrmStack.ts'
import { uiPadUIStd } from '../../../ui/uiPadUIStd.ts'
import type { GameState, Ixo } from '../game/ixo.ts'
import type { ChatLine, GameUI, StartVO } from '../game/neighbours.ts'
import { GMXS } from './aim/keys.ts'
import type { AimRule } from './aim/neighbours.ts'
import type { RoundLineVO } from './cssPoolGame.ts'
import { Banner } from './match/banner.ts'
import { BallBars } from './match/bars.ts'
import { findParts, type MatchBox } from './match/box.ts'
import { KickTimer, ShotClock } from './match/clocks.ts'
import { matchLook } from './match/look.ts'
import { type GameEnd, lobbyOf, type Match, newMatch } from './match/match.ts'
import { OnlineFlow } from './match/online.ts'
import { type EarnedVO, POPUP_GAP, ScorePopups } from './match/popups.ts'
import { offlineResult } from './match/result.ts'
import { RoundList } from './match/rounds.ts'
import { seatOffline } from './match/seats.ts'
import { Sharing } from './match/sharing.ts'
import { someStates, turnOf } from './match/states.ts'
import { type ChatRecord, MatchTalk, pauseState, resumeState } from './match/talk.ts'
import { logEnd, logRound, logStart } from './match/usage.ts'

/** Ticks until the game is set up, once the screen stands, and until it closes. */
const SETUP = 5
const CLOSING = 50
/** Steps of the table in one tick while the player cannot wait. */
const FAST = 6

/** Rules that can take a stroke back. */
interface Undoable {
  undoVO?: { placeCue?: 0 | 1; pickUpCue?: 0 | 1 } | null
  undoGame?(): void
  saveRoundToFile?(): void
}

/**
 * A match of two: against the computer, beside a friend, or online. It starts the game, chooses who plays next after each
 * shot, and ends in the result. Everything on the page has a file of its own in "match".
 */
export class uiPoolGame extends uiPadUIStd implements GameUI {
  readonly dataGame: Match | null = null
  gameResult = -2
  /** Wins in a row before this game. */
  curWinCombo = 0

  readonly #online: OnlineFlow | null = null
  /** The table's picture has been handed over. */
  #gameShowed = false
  /** A result has been shown: nobody cares any more who is online. */
  #isOverUIShowed = false
  #isClosing = false
  #overTimer: Handle = 0

  // Parts of the page, from `_createUI` on.
  #banner!: Banner
  #bars!: BallBars
  #clock!: ShotClock
  #kick!: KickTimer
  #popups!: ScorePopups
  #rounds!: RoundList
  #sharing!: Sharing
  #talk!: MatchTalk

  constructor(
    readonly ixo: Ixo,
    appEnv: AppEnv,
    readonly startVO: StartVO,
  ) {
    super(appEnv)
    ixo.uiGameUI = this
    if (!startVO.gameId) return
    const match = newMatch(ixo, startVO.gameId)
    this.dataGame = match
    ixo.data.game = match
    this.#online = new OnlineFlow(this, match, Math.max(startVO.round ?? 0, 0))
    match.addHubView('User', this, this.OnUserMsg)
    match.addHubView('GameEnd', this, this.OnGameEndMsg)
    match.addHubView('GameChat', this, this.OnGameChatMsg)
  }

  // ------------------------------------------------------------------------------------------------ the page

  get hud() {
    return this.uiBox as MatchBox
  }
  get vcrBox() {
    return this.hud.VcrBox
  }

  protected _createUI(): Item {
    const { ixo, dataGame } = this
    const box = findParts(
      this.newBox(
        matchLook(ixo.cssLib, {
          menu: () => this.showMenu(),
          chat: () => this.showChat(),
          speedUp: () => this.speedUpOn(),
          user: seat => this.openUserInfo(seat),
          startReplay: () => this.OnStartRPClick(),
          leave: () => this.closeGame(),
          hideChat: () => this.hideChat(),
          say: line => this.#talk.OnChatClick(line),
          hideMenu: () => this.hideMenu(),
          otherRounds: () => this.showRndList(),
          surrender: () => this.showSrdrPmt(),
          share: () => this.showShareMenu(),
          hideRounds: () => this.hideRndList(1),
        }),
      ),
    )
    ixo.gameUIBox = box
    ixo.camBox = box.camBox
    ixo.camImg = box.camImg
    ixo.boxMasterCam = box.boxMasterCam
    ixo.imgMasterCam = box.imgMasterCam
    ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
    ixo.loadAudio('Timeout', 'ixo/Pool/audio/wrong.wav')
    const { topBox } = box
    if (dataGame) topBox.btnMenu.setDisplay(0)
    else topBox.btnMenu.setBtnImg(GMXS, 'btn_close')

    this.#banner = new Banner(box.infoFrm, ixo.ixoForm)
    this.#bars = new BallBars(ixo, box)
    this.#clock = new ShotClock(ixo, box, [topBox.timeBox1, topBox.timeBox2])
    this.#kick = new KickTimer(ixo, box.waitBox, dataGame)
    this.#popups = new ScorePopups(ixo, box)
    this.#rounds = new RoundList(ixo, box.rndListBG, this.#bars, dataGame)
    this.#sharing = new Sharing(ixo, dataGame, box, this.#rounds, this)
    this.#talk = new MatchTalk(ixo, dataGame, box, this)
    return box
  }

  override showUI() {
    super.showUI()
    this.hud.bgBox.fadeIn(0, 3)
  }
  override _OnFrmShowed() {
    const { ixo, hud } = this
    this.curWinCombo = lobbyOf(ixo)?.curWinCombo ?? 0
    hud.bgBox.setDisplay(0)
    ixo.ixoForm.setFrameout(SETUP, this.initGame, this)
  }
  override _OnFrmClosed() {
    const { ixo, appEnv } = this
    ixo.gameEnv.closeGame()
    super._OnFrmClosed()
    appEnv.unloadIxo(ixo)
  }

  // -------------------------------------------------------------------------------------------------- start

  initGame() {
    const { ixo } = this
    if (this.#isClosing) return
    ixo.initStates()
    ixo.gameEnv.init()
  }
  startAR() {
    const { appEnv, ixo, hud } = this
    appEnv.dlgWait.setInfo(ixo.txtLib.检测平面)
    hud.bgBox.fadeOut(0, 3)
    this.#showTable()
  }
  startGame() {
    const { appEnv, ixo, page } = this
    if (this.#isClosing) return
    page.tqz.DBOut('Will load game data!')
    appEnv.dlgWait.setInfo(ixo.txtLib.进入游戏)
    if (!this.#gameShowed) this.#showTable()
    if (this.#online) this.#online.enter()
    else this.#startOffline()
  }
  #showTable() {
    const { gameFrame } = this.appEnv
    const view = this.ixo.stage.getMajorView()
    view.setActive(1)
    view.bind2GraphicImg(gameFrame.gameImg)
    gameFrame.gameReady2Show()
    this.#gameShowed = true
  }

  #startOffline() {
    const { ixo, appEnv, startVO, hud, page } = this
    const { gameEnv, gameLogic } = ixo
    const { topBox } = hud
    const { rule } = startVO
    page.tqz.DBOut('Game data loaded!')
    seatOffline(ixo, topBox, (rule?.ai ?? 0) > 0)
    gameEnv.gameRule = rule ?? DEFAULT_RULE
    gameLogic.listener = startVO
    startVO.logic = gameLogic
    gameLogic.initGame()
    topBox.hasChat = 0
    topBox.hasUndo = this.#isDesktopSnooker ? 1 : 0
    topBox.btnChat.setDisplay(topBox.hasUndo)
    appEnv.closePmt()
    gameLogic.initRound({ round: 0, initState: { seed: Math.floor(page.tqz.random() * 65_536) } })
    topBox.adFade.fadeIn(0, 3)
    logStart(ixo, null, this)
    this.roundStart()
    ixo.switchState(ixo.stAim, 0, { placeCue: 0, pickUp: 0, tabMaxX: 42, showLine: 0 })
  }
  get #isDesktopSnooker() {
    const { ixo, page } = this
    return !!ixo.gameLogic.isSnk && page.tqz.System.getProperty('DeviceType') === 'MacOSX'
  }

  // ------------------------------------------------------------------------------------------ from shot to shot

  roundStart() {
    const { ixo, hud, dataGame } = this
    const { gameLogic } = ixo
    const { hotBoxP1, hotBoxP2 } = hud.topBox
    const [now, other] = gameLogic.curPlayerIdx ? [hotBoxP2, hotBoxP1] : [hotBoxP1, hotBoxP2]
    if (!now.getDisplay()) now.fadeIn(20)
    if (other.getDisplay()) other.fadeOut(20)
    this.#bars.show()
    if (dataGame && !dataGame.gameInfo?.fastGame) {
      if (dataGame.isSyncGame && !dataGame.isHostUser && !dataGame.isCurUserOnline) this.showOfflineInfo()
      else this.hideOfflineInfo()
    }
    gameLogic.logAimStart()
  }
  ballDroped(ball: number) {
    this.#bars.ballDroped(ball)
  }

  chooseNewRoundState() {
    const { ixo, page } = this
    const { gameLogic, gameEnv, ixoForm } = ixo
    const vo: EarnedVO = gameLogic.newRndVO
    const popups = this.#popups
    popups.waitFX = 0
    page.tqz.DBOut(`>>>Choose new round: ${page.tqz.toJSON(vo)}`)
    gameEnv.game.setUpdateTime(1)
    popups.showEarned(vo, gameLogic.curCombo)
    if (vo.gameEnd) {
      const pause = (popups.waitFX + 1) * POPUP_GAP
      if (popups.waitFX) this.#overTimer = ixoForm.setTimeout(pause, () => this.showOverState(vo), this)
      else this.showOverState(vo)
      return
    }
    this.roundStart()
    if (this.#online?.endedHere()) logRound(ixo, { gameEnd: 1 })
    else logRound(ixo, { sync: this.#online ? this.#online.nextTurn(vo) : this.#nextOffline() })
  }
  #nextOffline(): 0 | 1 {
    const { ixo } = this
    const { curPlayer, newRndVO } = ixo.gameLogic
    ixo.switchState(curPlayer.isAI ? ixo.stAimRP : ixo.stAim, 0, turnOf(newRndVO))
    return curPlayer.isAI ? 0 : 1
  }
  /** A word of praise, in characters of the picture font. */
  addScoreHud(text: string, _score?: number, _time?: number, func?: (() => unknown) | null, red?: unknown) {
    this.#popups.addScoreHud(text, func, red)
  }

  enterWaitSyncState() {
    const { ixo, dataGame, page } = this
    const { stWaitSync } = someStates(ixo)
    if (dataGame && stWaitSync) {
      ixo.switchState(stWaitSync, 0, {})
      return 0
    }
    page.tqz.trap('there is nobody to wait for')
    return -1
  }

  // ---------------------------------------------------------------------------------------------------- end

  showOverState(rndVO: { winner?: string | null }) {
    const { ixo, hud, startVO, dataGame, curWinCombo } = this
    const { gameLogic, gameEnv, ixoForm } = ixo
    const { stOverXSPvP, stOverOffline } = someStates(ixo)
    ixoForm.clearTimeout(this.#overTimer)
    if (gameLogic.isSnk) this.#bars.initBoxAllBall()
    gameEnv.game.setUpdateTime(0)
    for (const item of [hud.btnSpeed, hud.menuBG, hud.chatBG, hud.rndListBG]) item.setDisplay(0)
    if (dataGame) {
      if (stOverXSPvP) ixo.switchState(stOverXSPvP, 0, Object.assign(rndVO, { curWinCombo }))
    } else if (ixo.stOverXS) {
      hud.topBox.adFade.fadeOut(0, 3)
      const over = offlineResult(ixo, rndVO.winner ?? null, startVO)
      this.gameResult = over.gameResult
      ixo.switchState(ixo.stOverXS, 0, over)
    } else if (stOverOffline) ixo.switchState(stOverOffline, 0, rndVO)
  }

  /** Leaves the match; one that is online and not live goes on later. */
  closeGame() {
    const { ixo, hud, dataGame } = this
    if (this.#isClosing) return
    this.#isClosing = true
    if (ixo.gameLogic) logEnd(ixo, dataGame, this)
    someStates(ixo).stVoice?.leave(null)
    if (hud.topBox.getDisplay()) hud.topBox.adFade.fadeOut(0, 3)
    ixo.switchState(null, 1)
    ixo.ixoForm.clearTimeout(this.#overTimer)
    const close = () => {
      hud.bgBox.setDisplay(1)
      this.closeUI()
    }
    ixo.ixoForm.setFrameout(CLOSING, close, this)
  }
  OnGameEndMsg(event: string, vo: GameEnd) {
    if (event === 'ForceEnd') this.showOverState(vo)
  }

  /** Takes the last stroke of snooker back. */
  _undoGame(_type: number) {
    const { ixo, startVO, hud } = this
    const logic = ixo.gameLogic as object as Undoable
    const { undoVO } = logic
    if (!undoVO) return
    this.#banner.infoList = []
    startVO.ui = this
    this.gameResult = -2
    this.#popups.freeScoreHuds = []
    ixo.stShootRun.resetGame()
    logic.undoGame?.()
    ixo.stAim.resetGame()
    hud.topBox.adFade.fadeIn(0, 3)
    logStart(ixo, null, this)
    this.roundStart()
    ixo.switchState(null)
    const { placeCue = 0, pickUpCue: pickUp = 0 } = undoVO
    ixo.ixoForm.setFrameout(CLOSING, () => ixo.switchState(ixo.stAim, 0, { placeCue, pickUp }), this)
  }

  // ------------------------------------------------------------------------------------ what hides and shows

  showTopbox() {
    const { topBox } = this.hud
    topBox.adShow.startAniEx([0, 0, 0], 1, 1, 10, 3)
    topBox.setUIEvent(1)
  }
  hideTopbox() {
    const { topBox } = this.hud
    topBox.adShow.startAniEx([0, 0, 0], 1, 0, 10, 3)
    topBox.setUIEvent(0)
  }
  hideUserPic() {
    this.#setUserPic(0)
  }
  showUserPic() {
    this.#setUserPic(1)
  }
  #setUserPic(on: 0 | 1) {
    const { boxP1, boxP2, imgVS } = this.hud.topBox
    for (const item of [boxP1, boxP2, imgVS]) item.setDisplay(on)
  }
  hideButtons() {
    const { topBox, btnSpeed } = this.hud
    topBox.btnChat.setDisplay(0)
    topBox.btnMenu.setDisplay(0)
    if (!this.dataGame) btnSpeed.setDisplay(1)
  }
  showButtons() {
    const { topBox, btnSpeed } = this.hud
    topBox.setUIEvent(1)
    if (topBox.hasChat || topBox.hasUndo) topBox.btnChat.setDisplay(1)
    topBox.btnMenu.setDisplay(1)
    btnSpeed.setDisplay(0)
  }
  showOfflineInfo() {
    if (!this.#isOverUIShowed) this.hud.boxOfflineInfo.setDisplay(1)
  }
  hideOfflineInfo(overUI?: unknown) {
    if (overUI) this.#isOverUIShowed = true
    this.hud.boxOfflineInfo.setDisplay(0)
  }
  showInfo(info: string) {
    this.#banner.showInfo(info)
  }

  speedUpOn() {
    this.hud.btnSpeed.setDisplay(0)
    this.ixo.gameEnv.game.setUpdateTime(FAST)
  }

  startTimer<T extends object>(ms: number, func: Callback<T>, obj: T) {
    this.#clock.startTimer(ms, func, obj)
  }
  hideTimer() {
    this.#clock.hideTimer()
  }
  startKickTimer() {
    this.#kick.start()
  }
  cancelKickTimer() {
    this.#kick.cancel()
  }

  // --------------------------------------------------------------------------------------------------- menu

  showMenu() {
    const { dataGame, hud, ixo } = this
    const { fastGame, endTime = 0 } = dataGame?.gameInfo ?? {}
    if (!dataGame) this.#ask(this.OnQuitPmt)
    else if (fastGame && endTime <= 0) this.showSrdrPmt()
    else if (!hud.menuBG.getDisplay()) {
      pauseState(ixo)
      hud.menuBG.btnGG.setEnable(endTime <= 0)
      // In front of the controls that states have added.
      hud.menuBG.toFront()
      hud.menuBG.adFade.fadeIn(30, 3)
    }
  }
  hideMenu() {
    const { ixo, hud } = this
    if (!hud.menuBG.getDisplay()) return
    hud.menuBG.adFade.fadeOut(30, 3)
    resumeState(ixo)
  }
  #ask(func: (choice: number) => void) {
    const { appEnv, ixo } = this
    const { txt } = appEnv.cssLib
    const words = { title: txt.翠柠台球, info: ixo.txtLib.Ask退出, btn1: txt.是, btn2: txt.否 }
    appEnv.showPmt(appEnv.dlgAsk, { ...words, func, funcObj: this })
  }
  OnQuitPmt(choice: number) {
    if (choice === 1) this.closeGame()
  }
  showSrdrPmt() {
    this.#ask(this.OnSrdrPmt)
  }
  OnSrdrPmt(choice: number) {
    if (choice === 1) this.giveUpGame()
  }
  giveUpGame() {
    const { appEnv, dataGame, ixo } = this
    if (!dataGame) return
    appEnv.busy(ixo.txtLib.正在退出)
    dataGame.NT_ForceEnd('SURRENDER', () => appEnv.endBusy(), this)
  }

  // ------------------------------------------------------------------------------------------ chat and players

  showChat() {
    if (this.hud.topBox.hasUndo) this._undoGame(0)
    else this.#talk.showChat()
  }
  hideChat() {
    this.#talk.hideChat()
  }
  OnGameChatMsg(event: string, vo: ChatRecord) {
    this.#talk.OnGameChatMsg(event, vo)
  }
  /** Lines about this match are no news here. */
  checkChatDlgShow({ type, gameId }: ChatLine): 0 | 1 {
    return type === 'game' && this.dataGame && gameId === this.startVO.gameId ? 0 : 1
  }
  openUserInfo(seat: 0 | 1) {
    const { hud, appEnv, ixo } = this
    const { userInfo } = hud.topBox.boxUsers[seat]
    if (!userInfo) return
    if (userInfo.userId !== 'AIPlayer')
      appEnv.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo, noSubUI: 1 })
    if (this.#isDesktopSnooker) (ixo.gameLogic as object as Undoable).saveRoundToFile?.()
  }
  OnUserMsg(event: string, { userId, idx }: { userId: string; idx: 0 | 1 }) {
    const { appEnv, dataGame, hud } = this
    if (userId === appEnv.data.main.userId) return
    const { imgOffline } = hud.topBox.boxUsers[idx]
    const turnByTurn = dataGame?.gameInfo && !dataGame.gameInfo.fastGame
    if (event === 'Online') {
      imgOffline.fadeOut()
      if (turnByTurn) this.hideOfflineInfo()
    } else if (event === 'Offline') {
      imgOffline.fadeIn()
      if (turnByTurn && dataGame.isSyncGame && !dataGame.isHostUser) this.showOfflineInfo()
    }
  }
  showUserVoice(userId: string) {
    this.#setVoice(userId, 1)
  }
  hideUserVoice(userId: string) {
    this.#setVoice(userId, 0)
  }
  #setVoice(userId: string, on: 0 | 1) {
    const seat = this.#online?.userIdHash[userId]
    if (seat !== undefined) this.hud.topBox.boxUsers[seat].hudVoice.setDisplay(on)
  }

  // -------------------------------------------------------------------------------------------------- rounds

  gotoRound(round: number, waitStart?: unknown, isVCR?: unknown) {
    this.#online?.gotoRound(round, waitStart, isVCR)
  }
  gotoNextRound(): 0 | 1 {
    return this.#online?.gotoNextRound() ?? 0
  }
  showRndList() {
    const { hud, ixo } = this
    this.#rounds.show({
      preBox: hud.menuBG,
      btnTxt: ixo.txtLib.播放,
      func: vo => this._OnGotoRnd(vo),
    })
  }
  hideRndList(uiBack?: unknown) {
    this.#rounds.hide(uiBack)
  }
  _OnGotoRnd({ round }: RoundLineVO) {
    this.ixo.switchState(null, 1)
    this.gotoRound(round - 1, 1)
    this.hideRndList()
  }
  showStartRPBtn() {
    this.hud.btnStartRP.setDisplay(1)
  }
  hideStartRPBtn() {
    this.hud.btnStartRP.setDisplay(0)
  }
  OnStartRPClick() {
    const state = this.ixo.curState as (GameState & { startRP?(): void }) | null
    state?.startRP?.()
    this.hideStartRPBtn()
  }
  showShareMenu() {
    this.#sharing.showShareMenu()
  }
  endVCR() {
    this.#sharing.endVCR()
  }
}
const DEFAULT_RULE: AimRule = { aimAid: 2 }

declare module '../game/ixo.ts' {
  interface Ixo {
    uiPoolGame: typeof uiPoolGame
  }
}
export default (ixo: Ixo) => {
  ixo.uiPoolGame ??= uiPoolGame
  ixo.uiGameUIClass ??= uiPoolGame
}
