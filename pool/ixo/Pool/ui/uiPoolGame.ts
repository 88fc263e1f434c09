/*
 * Connects the game's rules, table and states with the parts of the match page. A `gameId` in
 * `startVO` decides the mode once, in the constructor: with it there are match data and an online
 * flow, without it the offline flow runs. The page comes up, `initGame` sets up the states and the
 * table a few ticks later, and `startGame` starts the flow. After each shot `chooseNewRoundState`
 * either asks the flow for the next turn or leads to `showOverState`. Closing is delayed as well,
 * so `#isClosing` guards the steps that could still arrive.
 */
import type { Item } from '../../../../host/hud/types.ts'
import type { Callback, Handle } from '../../../../host/types.ts'
import type { AppEnv } from '../../../ui/app_env.ts'
import { uiPadFrmStack } from '../../../ui/uiPadFrmStack.ts'
import { uiPadUIStd } from '../../../ui/uiPadUIStd.ts'
import type { GameState, Ixo } from '../game/ixo.ts'
import type { ChatLine, GameUI, StartVO } from '../game/neighbours.ts'
import { GMXS } from './aim/keys.ts'
import type { RoundLineVO } from './cssPoolGame.ts'
import { Banner } from './match/banner.ts'
import { BallBars } from './match/bars.ts'
import { findParts, type MatchBox } from './match/box.ts'
import { KickTimer, ShotClock } from './match/clocks.ts'
import { matchLook } from './match/look.ts'
import { type GameEnd, lobbyOf, type Match, newMatch } from './match/match.ts'
import { MatchMenu } from './match/menu.ts'
import { OfflineFlow } from './match/offline.ts'
import { OnlineFlow } from './match/online.ts'
import { type EarnedVO, POPUP_GAP, ScorePopups } from './match/popups.ts'
import { offlineResult } from './match/result.ts'
import { RoundList } from './match/rounds.ts'
import { Sharing } from './match/sharing.ts'
import { someStates } from './match/states.ts'
import { type ChatRecord, MatchTalk } from './match/talk.ts'
import { TopBar } from './match/top.ts'
import { logEnd, logRound } from './match/usage.ts'

/** Ticks until the game is set up, once the screen stands, and until it closes. */
const SETUP = 5
const CLOSING = 50
/** Steps of the table in one tick while the player cannot wait. */
const FAST = 6

/**
 * A match of two: against the computer, beside a friend, or online. It starts the game, chooses who plays next after each
 * shot, and ends in the result. Everything on the page has a file of its own in "match".
 */
export class uiPoolGame extends uiPadUIStd implements GameUI {
  /**
   * `null` means a game that is not online. It is set together with `#online`, so a test of either
   * tells the mode.
   */
  readonly dataGame: Match | null = null
  /**
   * Stays -2 until an offline result is known, and `_undoGame` sets it back to that.
   */
  gameResult = -2
  /** Wins in a row before this game. */
  curWinCombo = 0

  readonly #online: OnlineFlow | null = null
  /** The table's picture has been handed over. */
  #gameShowed = false
  #isClosing = false
  /**
   * The pending call of `showOverState` while the last pop-ups run. Both `showOverState` and
   * `closeGame` cancel it.
   */
  #overTimer: Handle = 0

  // Parts of the page, from `_createUI` on.
  #banner!: Banner
  #bars!: BallBars
  #clock!: ShotClock
  #kick!: KickTimer
  #menu!: MatchMenu
  #offline!: OfflineFlow
  #popups!: ScorePopups
  #rounds!: RoundList
  #sharing!: Sharing
  #talk!: MatchTalk
  #top!: TopBar

  constructor(
    readonly ixo: Ixo,
    appEnv: AppEnv,
    readonly startVO: StartVO,
  ) {
    super(appEnv)
    // Done before the early return below, since an offline game needs the reference as well.
    ixo.uiGameUI = this
    if (!startVO.gameId) return
    const match = newMatch(ixo, startVO.gameId)
    this.dataGame = match
    ixo.data.game = match
    // A missing or negative round becomes 0: -1 gives 0, 3 stays 3.
    this.#online = new OnlineFlow(this, match, Math.max(startVO.round ?? 0, 0))
    match.addHubView('User', this, this.OnUserMsg)
    match.addHubView('GameEnd', this, this.OnGameEndMsg)
    match.addHubView('GameChat', this, this.OnGameChatMsg)
  }

  // ------------------------------------------------------------------------------------------------ the page

  get hud() {
    // The cast holds because `_createUI` returns the box that `findParts` made.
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
          // These functions reach for `#talk`, `#menu` and the other parts only at the tap, which
          // is why the layout can be built before the parts exist.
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
          surrender: () => this.#menu.showSrdrPmt(),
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
    // An online match starts without the menu button. Offline the button stays and gets the image
    // of a close button.
    if (dataGame) topBox.btnMenu.setDisplay(0)
    else topBox.btnMenu.setBtnImg(GMXS, 'btn_close')

    this.#banner = new Banner(box.infoFrm, ixo.ixoForm)
    this.#bars = new BallBars(ixo, box)
    // The counterpart of `hideButtons`, which may hide the bars in favour of a hint. They return
    // when the camera picture has faded out, unless a hole is still hinted; hole numbers start at
    // 0, so a negative one means no hint.
    box.camBox.getAni(0)!.OnFadeDone = shown => {
      if (!shown && ixo.gameEnv.hintCamHole < 0) this.#bars.show()
    }
    this.#clock = new ShotClock(ixo, box, [topBox.timeBox1, topBox.timeBox2])
    this.#kick = new KickTimer(ixo, box.waitBox, dataGame)
    this.#menu = new MatchMenu(ixo, dataGame, box.menuBG, () => this.closeGame())
    this.#offline = new OfflineFlow(ixo, this, topBox)
    this.#popups = new ScorePopups(ixo, box)
    // The order of these lines counts: `RoundList` takes the bars and `Sharing` takes the round
    // list, so each must be built before it is passed on.
    this.#rounds = new RoundList(ixo, box.rndListBG, this.#bars, dataGame)
    this.#sharing = new Sharing(ixo, dataGame, box, this.#rounds, this)
    this.#talk = new MatchTalk(ixo, dataGame, box, this)
    this.#top = new TopBar(box, dataGame)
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
    // The player may close the page during these ticks, and for that reason `initGame` checks
    // `#isClosing` first.
    ixo.ixoForm.setFrameout(SETUP, this.initGame, this)
  }
  override _OnFrmClosed() {
    const { ixo, appEnv } = this
    ixo.gameEnv.closeGame()
    super._OnFrmClosed()
    // Unloading comes last because the lines above still work with `ixo`.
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
    // Hands the table over early; `#gameShowed` then makes `startGame` skip that step.
    this.#showTable()
  }
  startGame() {
    const { appEnv, ixo, page } = this
    if (this.#isClosing) return
    page.tqz.DBOut('Will load game data!')
    appEnv.dlgWait.setInfo(ixo.txtLib.进入游戏)
    if (!this.#gameShowed) this.#showTable()
    // Exactly one flow takes over from here: the online one if there is a match, otherwise the
    // offline one.
    if (this.#online) this.#online.enter()
    else this.#offline.start()
  }
  #showTable() {
    const { gameFrame } = this.appEnv
    const view = this.ixo.stage.getMajorView()
    // The view is active and bound to the frame's image before the frame is told that the game can
    // be shown.
    view.setActive(1)
    view.bind2GraphicImg(gameFrame.gameImg)
    gameFrame.gameReady2Show()
    this.#gameShowed = true
  }

  // ------------------------------------------------------------------------------------------ from shot to shot

  roundStart() {
    const { gameLogic } = this.ixo
    this.#top.markSeat(gameLogic.curPlayerIdx)
    this.#bars.show()
    this.#top.checkOnline()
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
    // Must be reset before `showEarned`, because the pause before the result is worked out from
    // the value found here afterwards.
    popups.waitFX = 0
    page.tqz.DBOut(`>>>Choose new round: ${page.tqz.toJSON(vo)}`)
    // Ends a speed-up from `speedUpOn`, so the next shot runs at one step a tick again.
    gameEnv.game.setUpdateTime(1)
    popups.showEarned(vo, gameLogic.curCombo)
    if (vo.gameEnd) {
      // Leaves time for the pop-ups: with `waitFX` at 2 the result waits 3 gaps. At 0 it comes at
      // once, without a timer.
      const pause = (popups.waitFX + 1) * POPUP_GAP
      if (popups.waitFX) this.#overTimer = ixoForm.setTimeout(pause, () => this.showOverState(vo), this)
      else this.showOverState(vo)
      // A finished game starts no further round and asks no flow for a turn.
      return
    }
    this.roundStart()
    // If the online flow reports that the game ended here, only that is logged. Otherwise
    // `nextTurn` chooses who plays, and its return value goes into the log.
    if (this.#online?.endedHere()) logRound(ixo, { gameEnd: 1 })
    else logRound(ixo, { sync: (this.#online ?? this.#offline).nextTurn(vo) })
  }
  /** A word of praise, in characters of the picture font. */
  addScoreHud(text: string, _score?: number, _time?: number, func?: (() => unknown) | null, red?: unknown) {
    // The score and the time are accepted but not used; only the text, the callback and the colour
    // flag are passed on, in another order.
    this.#popups.addScoreHud(text, func, red)
  }

  enterWaitSyncState() {
    const { ixo, dataGame, page } = this
    const { stWaitSync } = someStates(ixo)
    // Waiting needs an online match and a registered `stWaitSync`. The caller gets 0 if the state
    // was entered and -1 if not.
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
    // The end can come from a shot, from the timer or from a `ForceEnd` message. If the message is
    // first, the timer would otherwise show the result a second time.
    ixoForm.clearTimeout(this.#overTimer)
    if (gameLogic.isSnk) this.#bars.initBoxAllBall()
    // With 0 steps a tick the table stands still behind the result.
    gameEnv.game.setUpdateTime(0)
    // Whatever is open over the page, such as the menu, the chat or the list of rounds, would
    // otherwise stay on top of the result.
    for (const item of [hud.btnSpeed, hud.menuBG, hud.chatBG, hud.rndListBG]) item.setDisplay(0)
    if (dataGame) {
      // `Object.assign` writes the wins in a row into the caller's `rndVO` itself, not into a
      // copy.
      if (stOverXSPvP) ixo.switchState(stOverXSPvP, 0, Object.assign(rndVO, { curWinCombo }))
    } else if (ixo.stOverXS) {
      hud.topBox.adFade.fadeOut(0, 3)
      const over = offlineResult(ixo, rndVO.winner ?? null, startVO)
      // Only this branch sets `gameResult`. The online state and `stOverOffline` are given the
      // plain data of the round instead.
      this.gameResult = over.gameResult
      ixo.switchState(ixo.stOverXS, 0, over)
    } else if (stOverOffline) ixo.switchState(stOverOffline, 0, rndVO)
  }

  /** Leaves the match; one that is online and not live goes on later. */
  closeGame() {
    const { ixo, hud, dataGame } = this
    if (this.#isClosing) return
    // Set at once, although the page closes only after the delay, so a second tap on leave does
    // nothing.
    this.#isClosing = true
    // A match closed before its setup was done may have no logic yet, and then there is nothing to
    // log.
    if (ixo.gameLogic) logEnd(ixo, dataGame, this)
    someStates(ixo).stVoice?.leave(null)
    if (hud.topBox.getDisplay()) hud.topBox.adFade.fadeOut(0, 3)
    ixo.switchState(null, 1)
    // A result still waiting for its pop-ups must not appear on a page that is closing.
    ixo.ixoForm.clearTimeout(this.#overTimer)
    const close = () => {
      // The backdrop was switched off in `_OnFrmShowed` and comes back before the page goes.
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
    // If the offline flow could take nothing back, the messages and the result stay as they are.
    if (!this.#offline.undo()) return
    this.#banner.infoList = []
    this.gameResult = -2
  }

  // ------------------------------------------------------------------------------------ what hides and shows

  showTopbox() {
    this.#top.setClear(false)
  }
  hideTopbox() {
    this.#top.setClear(true)
  }
  hideUserPic() {
    this.#top.setUserPics(0)
  }
  showUserPic() {
    this.#top.setUserPics(1)
  }
  hideButtons(hurry?: 0 | 1) {
    this.#top.hideButtons(hurry)
    const { hintHitBall, hintCamHole } = this.ixo.gameEnv
    // The bars give way only if the call is in a hurry and there is a hint. Balls count from 1
    // here and holes from 0, so ball 0 with hole -1 means no hint, while hole 0 is one.
    if (hurry && (hintHitBall > 0 || hintCamHole >= 0)) this.#bars.hide()
  }
  showButtons() {
    this.#top.showButtons()
  }
  hideOfflineInfo(overUI?: unknown) {
    this.#top.hideOfflineInfo(overUI)
  }
  showInfo(info: string) {
    this.#banner.showInfo(info)
  }

  speedUpOn() {
    this.hud.btnSpeed.setDisplay(0)
    // Lasts until the shot is over: `chooseNewRoundState` goes back to 1 step, and `showOverState`
    // stops the table.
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

  showMenu() {
    this.#menu.showMenu()
  }
  override goBack() {
    // The back key works as a switch, closing the menu if it is open and opening it if not.
    if (this.hud.menuBG.getDisplay()) this.hideMenu()
    else this.showMenu()
  }
  hideMenu() {
    this.#menu.hideMenu()
  }

  // ------------------------------------------------------------------------------------------ chat and players

  showChat() {
    // One button has two uses: while the top bar offers an undo, it takes the stroke back instead
    // of opening the chat.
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
    // Gives 0 only for a game line with this match's id while the match is online; every other
    // line gives 1.
    return type === 'game' && this.dataGame && gameId === this.startVO.gameId ? 0 : 1
  }
  openUserInfo(seat: 0 | 1) {
    const { hud, appEnv } = this
    const { userInfo } = hud.topBox.boxUsers[seat]
    // A seat that has no user yet ignores the tap.
    if (!userInfo) return
    // The computer player has no page to open, but `keepPosition` is called for it too.
    if (userInfo.userId !== 'AIPlayer')
      appEnv.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo, noSubUI: 1 })
    this.#offline.keepPosition()
  }
  OnUserMsg(event: string, { userId, idx }: { userId: string; idx: 0 | 1 }) {
    const known = event === 'Online' || event === 'Offline'
    // Messages about the player's own account are skipped, so only the other seat's mark changes.
    // Events other than these two do nothing.
    if (known && userId !== this.appEnv.data.main.userId) this.#top.setOnline(idx, event === 'Online')
  }
  showUserVoice(userId: string) {
    this.#setVoice(userId, 1)
  }
  hideUserVoice(userId: string) {
    this.#setVoice(userId, 0)
  }
  #setVoice(userId: string, on: 0 | 1) {
    const seat = this.#online?.userIdHash[userId]
    // Compared with `undefined` because seat 0 is valid and would fail a plain truth test. Offline
    // games and unknown users end up here without a seat.
    if (seat !== undefined) this.hud.topBox.boxUsers[seat].hudVoice.setDisplay(on)
  }

  // -------------------------------------------------------------------------------------------------- rounds

  gotoRound(round: number, waitStart?: unknown, isVCR?: unknown) {
    this.#online?.gotoRound(round, waitStart, isVCR)
  }
  gotoNextRound(): 0 | 1 {
    // Without an online flow there is no next round, and the answer is 0.
    return this.#online?.gotoNextRound() ?? 0
  }
  showRndList() {
    const { hud, ixo } = this
    this.#rounds.show({
      preBox: hud.menuBG,
      btnTxt: ixo.txtLib.播放,
      // Choosing a line in the list leads to `_OnGotoRnd`, which also closes the list.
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
    // Not every state can start a replay, hence the optional method in the cast. The button goes
    // away in either case.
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

/**
 * Tells the compiler about the property that the function below sets; it has no effect at run
 * time.
 */
declare module '../game/ixo.ts' {
  interface Ixo {
    uiPoolGame: typeof uiPoolGame
  }
}
export default (ixo: Ixo) => {
  ixo.uiPoolGame ??= uiPoolGame
  // Takes the general slot only if no other screen class, such as one of a story, has claimed it
  // already.
  ixo.uiGameUIClass ??= uiPoolGame
}
