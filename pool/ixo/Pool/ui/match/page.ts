/*
 * Connects the HUD of a match with the objects that run its parts. Building the page creates the
 * items first, then one controller for each concern, and the methods below mostly pass calls on to
 * these. Calls come from three sides: taps on the HUD, the states of the game through the
 * overridden methods, and events of the online match. Playing itself is left to subclasses, which
 * supply undo, the speed-up and the seats of the players. Without a game id there is no match
 * object, and the controllers that take one get an empty value.
 */
import type { Callback } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { GMXS } from '#pool/ui/css/style.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import { type ChatLine, GameUI, type StartVO } from '../../game/screen.ts'
import type { RoundLineVO } from '../css/cssPoolGame.ts'
import { Banner } from './banner.ts'
import { BallBars } from './bars.ts'
import { findParts, type MatchBox } from './box.ts'
import { KickTimer, ShotClock } from './clocks.ts'
import { matchLook } from './layout.ts'
import { newMatch } from './match.ts'
import { MatchMenu } from './menu.ts'
import { ScorePopups } from './popups.ts'
import { RoundList } from './rounds.ts'
import { Sharing } from './sharing.ts'
import { type ChatRecord, MatchTalk } from './talk.ts'
import { TopBar } from './top.ts'

/** What a match shows over the table, and what the player can do there besides playing. */
export abstract class MatchPage extends GameUI {
  // Each of these stands in a file of its own, and is there from `_createUI` on.
  protected banner!: Banner
  protected bars!: BallBars
  protected clock!: ShotClock
  protected kick!: KickTimer
  protected menu!: MatchMenu
  protected popups!: ScorePopups
  protected rounds!: RoundList
  protected sharing!: Sharing
  protected talk!: MatchTalk
  protected top!: TopBar

  /**
   * With a game id, this throws if the game has no online mode, because `newMatch` refuses to
   * create the match. Without one, nothing is created and no events are heard.
   */
  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    if (!startVO.gameId) return
    const match = newMatch(ixo, startVO.gameId)
    ixo.data.game = match
    // The handlers are passed unbound together with the page, on which they rely as `this`.
    match.addHubView('User', this, this.OnUserMsg)
    match.addHubView('GameChat', this, this.OnGameChatMsg)
  }

  abstract speedUpOn(): void
  /** Takes the last stroke of snooker back. */
  abstract _undoGame(type: number): void
  /** Designers keep positions that way. */
  protected abstract keepPosition(): void
  /**
   * Returns undefined for somebody who has no seat, such as a spectator.
   */
  protected abstract seatOf(userId: string): 0 | 1 | undefined

  // ------------------------------------------------------------------------------------------------ the page

  get hud() {
    // The cast holds only for the box that `_createUI` returns, so this must not be read before
    // the page has been built.
    return this.uiBox as MatchBox
  }
  override get vcrBox() {
    return this.hud.VcrBox
  }

  /**
   * The order matters: the items must exist before the controllers, which keep references to them,
   * and some controllers need others.
   */
  protected _createUI(): MatchBox {
    const { ixo, dataGame } = this
    const box = findParts(
      this.newBox(
        matchLook(ixo.cssLib, {
          // These functions look up `talk` and `menu` only when they are tapped, so they can go
          // into the layout before those objects exist.
          menu: () => this.showMenu(),
          chat: () => this.showChat(),
          speedUp: () => this.speedUpOn(),
          user: seat => this.openUserInfo(seat),
          startReplay: () => this.OnStartRPClick(),
          leave: () => this.closeGame(),
          hideChat: () => this.hideChat(),
          say: line => this.talk.OnChatClick(line),
          hideMenu: () => this.hideMenu(),
          otherRounds: () => this.showRndList(),
          surrender: () => this.menu.showSrdrPmt(),
          share: () => this.showShareMenu(),
          // The 1 marks a tap on the background. Choosing a round hides the list without it.
          hideRounds: () => this.hideRndList(1),
        }),
      ),
    )
    // The game's states reach the HUD and the camera views through `ixo`, not through this page.
    ixo.gameUIBox = box
    ixo.camBox = box.camBox
    ixo.camImg = box.camImg
    ixo.boxMasterCam = box.boxMasterCam
    ixo.imgMasterCam = box.imgMasterCam
    ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
    ixo.loadAudio('Timeout', 'ixo/Pool/audio/wrong.wav')
    const { topBox } = box
    // In an online match the menu button stays hidden until the game data has arrived, and
    // `OnlineFlow` then chooses its picture. Offline the button can only ask whether to quit, so
    // it shows the closing picture at once.
    if (dataGame) topBox.btnMenu.setDisplay(0)
    else topBox.btnMenu.setBtnImg(GMXS, 'btn_close')

    this.banner = new Banner(box.infoFrm, ixo.ixoForm)
    this.bars = new BallBars(ixo, box)
    this.clock = new ShotClock(ixo, box, [topBox.timeBox1, topBox.timeBox2])
    this.kick = new KickTimer(ixo, box.waitBox, dataGame)
    this.menu = new MatchMenu(ixo, dataGame, box.menuBG, () => this.closeGame())
    this.popups = new ScorePopups(ixo, box)
    // The list shares the ball bars, and `Sharing` uses the list, so these three are created in
    // this order.
    this.rounds = new RoundList(ixo, box.rndListBG, this.bars, dataGame)
    this.sharing = new Sharing(ixo, dataGame, box, this.rounds, this)
    this.talk = new MatchTalk(ixo, dataGame, box, this)
    this.top = new TopBar(box, dataGame)
    return box
  }

  // ------------------------------------------------------------------------------------ what hides and shows

  override showTopbox() {
    // The argument has the opposite sense: true clears the bar away.
    this.top.setClear(false)
  }
  override hideTopbox() {
    this.top.setClear(true)
  }
  override hideUserPic() {
    this.top.setUserPics(0)
  }
  override showUserPic() {
    this.top.setUserPics(1)
  }
  override hideButtons() {
    this.top.hideButtons()
  }
  override showButtons() {
    this.top.showButtons()
  }
  override hideOfflineInfo(overUI?: unknown) {
    this.top.hideOfflineInfo(overUI)
  }
  override showInfo(info: string) {
    this.banner.showInfo(info)
  }

  override startTimer<T extends object>(ms: number, func: Callback<T>, obj: T) {
    this.clock.startTimer(ms, func, obj)
  }
  override hideTimer() {
    this.clock.hideTimer()
  }
  override startKickTimer() {
    this.kick.start()
  }
  override cancelKickTimer() {
    this.kick.cancel()
  }

  showMenu() {
    this.menu.showMenu()
  }
  override goBack() {
    // An open menu is closed first. Otherwise this acts like the menu button, which offline or in
    // a live match asks a question and opens no menu.
    if (this.hud.menuBG.getDisplay()) this.hideMenu()
    else this.showMenu()
  }
  override hideMenu() {
    // Does nothing while the menu is closed, so a state is not resumed without need.
    this.menu.hideMenu()
  }

  // ------------------------------------------------------------------------------------------ chat and players

  showChat() {
    // One button has two uses. `OfflineFlow` sets `hasUndo` on a desktop device if the game has
    // such tools, and then the button takes a stroke back.
    if (this.hud.topBox.hasUndo) this._undoGame(0)
    else this.talk.showChat()
  }
  override hideChat() {
    this.talk.hideChat()
  }
  OnGameChatMsg(event: HubEvent<Match, 'GameChat'>, vo: ChatRecord) {
    this.talk.OnGameChatMsg(event, vo)
  }
  /** Lines about this match are no news here. */
  override checkChatDlgShow({ type, gameId }: ChatLine): 0 | 1 {
    // Without an online match the answer is 1, even if both ids are undefined and therefore equal.
    return type === 'game' && this.dataGame && gameId === this.startVO.gameId ? 0 : 1
  }
  openUserInfo(seat: 0 | 1) {
    const { hud, appEnv } = this
    const { userInfo } = hud.topBox.boxUsers[seat]
    // An empty seat ends the method here, before the position is kept.
    if (!userInfo) return
    // The condition covers only the profile window, since the computer has none. The position is
    // kept after a tap on either kind of player.
    if (userInfo.userId !== 'AIPlayer')
      appEnv.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo, noSubUI: 1 })
    this.keepPosition()
  }
  OnUserMsg(event: HubEvent<Match, 'User'>, { userId, idx }: { userId: string; idx: 0 | 1 }) {
    // Other user events are ignored, and so are those about the player at this device.
    const known = event === 'Online' || event === 'Offline'
    if (known && userId !== this.appEnv.data.main.userId) this.top.setOnline(idx, event === 'Online')
  }
  override showUserVoice(userId: string) {
    this.#setVoice(userId, 1)
  }
  override hideUserVoice(userId: string) {
    this.#setVoice(userId, 0)
  }
  #setVoice(userId: string, on: 0 | 1) {
    const seat = this.seatOf(userId)
    // Seat 0 is valid, so the test must be against undefined and not for a true value.
    if (seat !== undefined) this.hud.topBox.boxUsers[seat].hudVoice.setDisplay(on)
  }

  // -------------------------------------------------------------------------------------------------- rounds

  showRndList() {
    const { hud, ixo } = this
    this.rounds.show({
      preBox: hud.menuBG,
      btnTxt: ixo.txtLib.播放,
      func: vo => this._OnGotoRnd(vo),
    })
  }
  override hideRndList(uiBack?: unknown) {
    this.rounds.hide(uiBack)
  }
  _OnGotoRnd({ round }: RoundLineVO) {
    // The running state is left first, so that it does not act on the table of the new round.
    this.ixo.switchState(null, 1)
    // Rows count rounds from 1, but `gotoRound` counts from 0: choosing row 5 opens round 4.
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
    const state = this.ixo.curState as (GameState & { startRP?(): void }) | null
    // There may be no current state, or one without a replay to start. The button disappears in
    // either case.
    state?.startRP?.()
    this.hideStartRPBtn()
  }
  override showShareMenu() {
    this.sharing.showShareMenu()
  }
  override endVCR() {
    this.sharing.endVCR()
  }
}
