/*
 * Runs the match screen and ties the HUD parts to two flows, of which one drives the game. A start
 * value with a `gameId` creates a match, subscribes to its events and builds the online flow;
 * without one the offline flow decides the turns. After a shot, `chooseNewRoundState` either
 * starts the next turn or leads to `showOverState`, which hands over to a result state. Most other
 * methods only pass a call on to the part that owns that piece of the HUD. Parts and flows need
 * the finished HUD box, so the constructor looks that up first.
 */
import type { Flag } from '#host/hud/types.ts'
import type { Callback, Handle } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { EASE, GMXS } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameEnd, Match } from '../../game/match.ts'
import type { UserVO } from '../../game/rules/types.ts'
import { type ChatLine, GameUI, type StartVO } from '../../game/screen.ts'
import type { AimEnterVO } from '../aim/types.ts'
import type { RoundLineVO } from '../css/cssPoolGame.ts'
import { findParts, type MatchBox } from './box.ts'
import type { ChatRecord } from './chat.ts'
import { type MatchActions, matchLayout } from './layout.ts'
import { newMatch } from './match.ts'
import { OfflineFlow } from './offline.ts'
import { OnlineFlow } from './online.ts'
import { createMatchParts, type MatchParts } from './parts.ts'
import { POPUP_GAP } from './popups.ts'
import { offlineResult } from './result.ts'
import { MatchLog } from './usageLog.ts'

/**
 * The screen of a match between two players: against the computer, between people at one device, or online. It starts
 * the game, decides who plays after each shot, and shows the result. The parts in `parts.ts` control the HUD.
 */
export class uiPoolGame extends GameUI {
  protected override readonly initDelay: number = 5
  /** Whether pop-ups show the points for special shots and for several pots in a row. */
  protected readonly showsPopups: boolean = true
  /** How the first turn of an offline match begins. */
  protected readonly firstTurn: AimEnterVO = { placeCue: 0, pickUp: 0, tabMaxX: 42, showLine: 0 }
  /** Wins in a row before this game. */
  curWinCombo = 0
  readonly hud: MatchBox
  /**
   * Created right after `super()` returns, when `hud`, the parts and the flows do not exist yet.
   * That works because `MatchLog` only stores the screen here and reads it later.
   */
  readonly usage: MatchLog = new MatchLog(this)

  readonly #parts: MatchParts
  readonly #offline: OfflineFlow
  /**
   * Null in an offline match. The `?.` calls on it below therefore do nothing offline, and their
   * `??` fallbacks give the offline answer.
   */
  readonly #online: OnlineFlow | null = null
  /**
   * Runs while the last pop-ups delay the result. Both `showOverState` and `endPlay` clear it.
   */
  #overTimer: Handle = 0

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    // The `gameId` alone decides between online and offline. The match is stored in
    // `ixo.data.game` before the flow is built, and the result state reads it from there too.
    if (startVO.gameId) {
      const match = newMatch(ixo, startVO.gameId)
      ixo.data.game = match
      match.addHubView('User', this, this.OnUserMsg)
      match.addHubView('GameChat', this, this.OnGameChatMsg)
      match.addHubView('GameEnd', this, this.OnGameEndMsg)
      this.#online = new OnlineFlow(this, match)
    }
    this.hud = findParts(this.uiBox)
    this.#parts = createMatchParts(this, this.hud)
    // Built for online matches as well, since `_undoGame` calls it without a check.
    this.#offline = new OfflineFlow(ixo, this, this.hud.topBox)
  }
  protected _createUI() {
    return this.newBox(
      this.layout({
        // Each action is a closure that looks up its part when it is tapped. The layout can
        // therefore be built before the constructor has filled `#parts`.
        menu: () => this.showMenu(),
        chat: () => this.showChat(),
        speedUp: () => this.speedUpOn(),
        user: seat => this.openUserInfo(seat),
        startReplay: () => this.OnStartRPClick(),
        leave: () => this.closeGame(),
        hideChat: () => this.hideChat(),
        say: line => this.#parts.chat.OnChatClick(line),
        hideMenu: () => this.hideMenu(),
        otherRounds: () => this.showRndList(),
        surrender: () => this.#parts.menu.showSrdrPmt(),
        share: () => this.showShareMenu(),
        hideRounds: () => this.hideRndList(1),
      }),
    )
  }
  /**
   * A subclass can replace the look here and keep the actions wired by `_createUI`.
   */
  protected layout(actions: MatchActions) {
    return matchLayout(this.ixo.cssLib, actions)
  }
  override get vcrBox() {
    return this.hud.VcrBox
  }

  override showUI() {
    super.showUI()
    this.hud.bgBox.fadeIn(0, EASE.brake)
  }
  override _OnFrmShowed() {
    const { ixo, hud } = this
    // Copied when the screen opens, so that `showOverState` can still pass on the streak from
    // before this result.
    this.curWinCombo = ixo.appEnv.data.ixos.Pool.curWinCombo
    // The backdrop only covers the opening. It fades in with the screen, goes once the frame is
    // shown, and `closeScreen` brings it back.
    hud.bgBox.setDisplay(0)
    super._OnFrmShowed()
  }

  // -------------------------------------------------------------------------------------------------- start

  override startAR() {
    this.hud.bgBox.fadeOut(0, EASE.brake)
    super.startAR()
  }
  protected beginPlay() {
    if (this.#online) this.#online.enter()
    else this.#offline.start(this.firstTurn, this.ownUser())
  }
  /** The player in the first seat of an offline match. Null for a player without a name. */
  protected ownUser(): UserVO | null {
    // This null goes to the offline flow as the first player; a subclass can return a user
    // instead.
    return null
  }

  // ------------------------------------------------------------------------------------------ from shot to shot

  override roundStart() {
    const { gameLogic } = this.ixo
    this.#parts.top.markSeat(gameLogic.curPlayerIdx)
    // Forgets the last banner text, so that the new turn does not start with the message of the
    // previous one.
    this.#parts.banner.lastInfo = ''
    this.#parts.bars.show()
    this.#parts.top.checkOnline()
    this.ixo.stVoice?.makeRoom(!!this.dataGame?.isHostUser)
    gameLogic.logAimStart()
  }
  override ballDroped(ball: number) {
    this.#parts.bars.ballDroped(ball)
  }

  override chooseNewRoundState() {
    const { ixo, page } = this
    const { gameLogic, gameEnv, ixoForm } = ixo
    const vo = gameLogic.newRndVO
    const { popups } = this.#parts
    // Must be reset before `showEarned`, because the count is read below to time the result. A
    // leftover count would delay the end of the game for pop-ups of an earlier shot.
    popups.waitFX = 0
    page.tqz.DBOut(`>>>Choose new round: ${page.tqz.toJSON(vo)}`)
    gameEnv.game.setUpdateTime(1)
    if (this.showsPopups) popups.showEarned(vo, gameLogic.curCombo)
    if (vo.gameEnd) {
      // One gap more than the number of waiting pop-ups, so the last one has its time too: with
      // `waitFX` at 2, the result comes after three gaps. With 0 it comes at once, without a
      // timer.
      const pause = (popups.waitFX + 1) * POPUP_GAP
      if (popups.waitFX) this.#overTimer = ixoForm.setTimeout(pause, () => this.showOverState(vo), this)
      else this.showOverState(vo)
      // Leaves before `roundStart`, so that no new turn is marked or logged once the game has
      // ended.
      return
    }
    this.roundStart()
    // If the online flow says that play ended here, the round is logged as the end and `nextTurn`
    // is not called. Otherwise the flow in charge picks the next state, and its answer is logged
    // as `sync`.
    if (this.#online?.endedHere()) this.usage.round({ gameEnd: 1 })
    else this.usage.round({ sync: (this.#online ?? this.#offline).nextTurn(vo) })
  }
  /** Queues a pop-up. `text` may only contain characters of the picture font. Uncalled. */
  addScoreHud(text: string, _score?: number, _time?: number, func?: (() => unknown) | null, red?: Flag) {
    // `_score` and `_time` are ignored; only the text, the callback and the colour flag reach the
    // pop-ups.
    this.#parts.popups.addScoreHud(text, func, red)
  }

  override enterWaitSyncState() {
    const { ixo, dataGame, page } = this
    const { stWaitSync } = ixo
    // Waiting needs both an online match and a registered waiting state. Without either one, the
    // present state stays and the trap reports it.
    if (dataGame && stWaitSync) {
      ixo.switchState(stWaitSync, 0, {})
    } else page.tqz.trap('there is nobody to wait for')
  }

  // ---------------------------------------------------------------------------------------------------- end

  override showOverState(rndVO: { winner?: string | null }) {
    const { ixo, hud, startVO, dataGame, curWinCombo } = this
    const { gameEnv, ixoForm, stOverOffline } = ixo
    // The result can also come from `OnGameEndMsg` during the pause for pop-ups. Clearing the
    // timer keeps it from being shown a second time.
    ixoForm.clearTimeout(this.#overTimer)
    this.#parts.sharing.stopRecording()
    this.#parts.bars.showFinal()
    gameEnv.game.setUpdateTime(0)
    for (const item of [hud.btnSpeed, hud.menuBG, hud.chatBG, hud.rndListBG]) item.setDisplay(0)
    if (dataGame) {
      const winner = rndVO.winner ?? null
      dataGame.markEnded(winner)
      // The answer tells whether this end is news to the player's data. Only then does an online
      // match count as a first look at the result.
      const isNew = this.appEnv.data.ixos.Pool.markGameOver(dataGame.gameId, dataGame.rounds.length)
      if (this.#online && isNew) this.#online.isFirstLook = true
      // Switched at once, since the present state could still choose another one when it ends.
      ixo.switchState(null, 1)
      this.appEnv.closePmt()
      ixo.stVoice?.leave()
      this.hideOfflineInfo(1)
      hud.topBox.adFade.fadeOut(10)
      hud.btnMenu.setBtnImg(GMXS, 'btn_menu')
      // A match that was over already passes null in place of the streak, so the result state can
      // tell a look back from a fresh win.
      const over = { winner, curWinCombo: this.#online?.wasOver ? null : curWinCombo }
      // Takes the first result state that is registered. With neither of them, the screen is left
      // without a state.
      ixo.switchState(ixo.stOverXSPvP ?? ixo.stOverOnline ?? null, 0, over)
    } else if (ixo.stOverXS) {
      hud.topBox.adFade.fadeOut(0, EASE.brake)
      const over = offlineResult(ixo, rndVO.winner ?? null, startVO)
      // Set before the switch, so that the result state finds the outcome on the screen when it is
      // entered.
      this.gameResult = over.gameResult
      ixo.switchState(ixo.stOverXS, 0, over)
      // Puts the banner just above the bottom gap: a screen 720 high with a gap of 20 gives 670.
      this.#parts.banner.pin(ixo.cssLib.scrH - ixo.cssLib.uiBottomGap - 30)
    } else if (stOverOffline) ixo.switchState(stOverOffline, 0, rndVO)
  }

  override get isOwnGame() {
    // An offline match always counts as the player's own.
    return this.#online?.isOwn ?? true
  }
  /** Leaves the match. A turn-based online match can be continued later. */
  protected override endPlay() {
    const { ixo, hud } = this
    // Logged first, while match, result and rules can still be read. The check is needed because
    // the log takes the game's name from `gameLogic` and would throw without it.
    if (ixo.gameLogic) this.usage.end()
    this.#online?.close()
    if (hud.topBox.getDisplay()) hud.topBox.adFade.fadeOut(0, EASE.brake)
    super.endPlay()
    // Without this, a result still waiting for its pop-ups would appear after the player has left.
    ixo.ixoForm.clearTimeout(this.#overTimer)
  }
  protected override closeScreen() {
    this.hud.bgBox.setDisplay(1)
    super.closeScreen()
  }
  OnGameEndMsg(event: HubEvent<Match, 'GameEnd'>, vo: GameEnd) {
    const online = this.#online
    // Only a forced end is handled here, and only once play has begun. An end by the last shot
    // arrives through `chooseNewRoundState`.
    if (event === 'ForceEnd' && online?.hasBegun && !online.deadOut) this.showOverState(vo)
  }

  /** Undoes the last stroke, if the rules support it. */
  _undoGame(_type: number) {
    // When nothing could be taken back, banner and result stay as they are.
    if (!this.#offline.undo()) return
    this.#parts.banner.clear()
    this.gameResult = -2
  }

  // ------------------------------------------------------------------------------------ what hides and shows

  override showTopbox() {
    this.#parts.top.setClear(false)
  }
  override hideTopbox() {
    this.#parts.top.setClear(true)
  }
  override hideUserPic() {
    this.#parts.top.setUserPics(0)
  }
  override showUserPic() {
    this.#parts.top.setUserPics(1)
  }
  override hideButtons() {
    this.#parts.top.hideButtons()
  }
  override hideSpeedButton() {
    this.hud.btnSpeed.setDisplay(0)
  }
  override showButtons() {
    this.#parts.top.showButtons()
  }
  override hideOfflineInfo(overUI?: Flag) {
    this.#parts.top.hideOfflineInfo(overUI)
  }
  override showInfo(info: string) {
    this.#parts.banner.showInfo(info)
  }

  override startTimer<T extends object>(ms: number, func: Callback<T>, obj: T) {
    this.#parts.clock.startTimer(ms, func, obj)
  }
  override hideTimer() {
    this.#parts.clock.hideTimer()
  }
  override startKickTimer() {
    this.#parts.kick.start()
  }
  override cancelKickTimer() {
    this.#parts.kick.cancel()
  }

  showMenu() {
    this.#parts.menu.showMenu()
  }
  override showMatchMenu() {
    this.showMenu()
  }
  override goBack() {
    const { curState, stOverXS } = this.ixo
    const { rndListBG, chatBG, menuBG } = this.hud
    // Going back is ignored while the screen is closing or a recording runs.
    if (this.isClosing || this.#parts.sharing.isRecording) return
    // The first case that fits wins, so one press undoes one step: a search is left, a shown
    // offline result closes the game, then the list of rounds, the chat or the menu is closed.
    // With nothing open, the menu appears.
    if (!curState && this.leaveSearch) this.leaveSearch()
    else if (curState && curState === stOverXS) this.closeGame()
    else if (rndListBG.getDisplay()) this.hideRndList(1)
    else if (chatBG.getDisplay()) this.hideChat()
    else if (menuBG.getDisplay()) this.hideMenu()
    else this.showMenu()
  }
  override hideMenu() {
    this.#parts.menu.hideMenu()
  }

  // ------------------------------------------------------------------------------------------ chat and players

  showChat() {
    // The same button serves two purposes. Where the top box offers undo, a tap takes back a
    // stroke instead of opening the chat.
    if (this.hud.topBox.hasUndo) this._undoGame(0)
    else this.#parts.chat.showChat()
  }
  override hideChat() {
    this.#parts.chat.hideChat()
  }
  OnGameChatMsg(event: HubEvent<Match, 'GameChat'>, vo: ChatRecord) {
    this.#parts.chat.OnGameChatMsg(event, vo)
  }
  /** Whether a new chat line needs a notice. Lines about this match don't, while it is visible. */
  override checkChatDlgShow({ type, gameId }: ChatLine): 0 | 1 {
    // Offline, or for a line with another `gameId`, the result is 1 and the notice appears.
    return type === 'game' && this.dataGame && gameId === this.startVO.gameId ? 0 : 1
  }
  override openSeat(seat: 0 | 1) {
    this.openUserInfo(seat)
  }
  openUserInfo(seat: 0 | 1) {
    const { hud, appEnv } = this
    const { userInfo } = hud.topBox.boxUsers[seat]
    // In an offline match, the players have no profile to open.
    if (!this.dataGame) this.#offline.savePosition()
    else if (userInfo) appEnv.showUserCard(appEnv.data.users.getUserInfo(userInfo.userId), 1)
  }
  OnUserMsg(event: HubEvent<Match, 'User'>, { userId, idx }: { userId: string; idx: 0 | 1 }) {
    // The same hub sends other user events, which have no effect on the online marks.
    if (event !== 'Online' && event !== 'Offline') return
    const isOwn = userId === this.appEnv.data.main.userId
    this.#parts.top.setOnline(idx, event === 'Online', isOwn)
    if (isOwn) this.#parts.kick.showReason()
  }
  override showUserVoice(userId: string) {
    this.#setVoice(userId, 1)
  }
  override hideUserVoice(userId: string) {
    this.#setVoice(userId, 0)
  }
  #setVoice(userId: string, on: 0 | 1) {
    const seat = this.#online?.userIdHash[userId]
    // Compared with undefined because seat 0 is valid and would fail a plain truth test. Users
    // without a seat, such as spectators, are skipped.
    if (seat !== undefined) this.hud.topBox.boxUsers[seat].hudVoice.setDisplay(on)
  }

  // -------------------------------------------------------------------------------------------------- rounds

  override gotoRound(round: number, waitStart?: Flag, isVCR?: Flag) {
    this.#online?.gotoRound(round, waitStart, isVCR)
  }
  override get hasNextRound() {
    return !!this.#online?.hasNextRound
  }
  override gotoNextRound() {
    this.#online?.gotoNextRound()
  }
  showRndList() {
    const { hud, ixo } = this
    this.#parts.rounds.show({
      preBox: hud.menuBG,
      btnTxt: ixo.txtLib.播放,
      // The list calls this with the chosen line. `menuBG` is passed along as the box that the
      // list was opened from.
      func: vo => this._OnGotoRnd(vo),
    })
  }
  override hideRndList(uiBack?: Flag) {
    this.#parts.rounds.hide(uiBack)
  }
  _OnGotoRnd({ round }: RoundLineVO) {
    // The present state is left first, so that it cannot go on acting on the table while another
    // round is loaded.
    this.ixo.switchState(null, 1)
    this.gotoRound(round - 1, 1)
    this.hideRndList()
  }
  override showStartRPBtn() {
    this.hud.btnStartRP.setDisplay(1)
  }
  override hideStartRPBtn() {
    this.hud.btnStartRP.setDisplay(0)
  }
  OnStartRPClick() {
    // Only some states can start a replay; for the others the tap just hides the button.
    this.ixo.curState?.startRP?.()
    this.hideStartRPBtn()
  }
  override showShareMenu() {
    this.#parts.sharing.showShareMenu()
  }
  override endVCR() {
    this.#parts.sharing.endVCR()
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    uiPoolGame: typeof uiPoolGame
  }
}
export default (ixo: Ixo) => {
  // `??=` keeps a class that was registered earlier. A module that brings its own screen must
  // therefore run before this one.
  ixo.uiPoolGame ??= uiPoolGame
  ixo.uiGameUIClass ??= uiPoolGame
}
