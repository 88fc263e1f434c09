import type { Flag, TextureBox } from '#host/hud/types.ts'
import type { SceneVO } from '#host/scene/types.ts'
import type { Callback } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import { uiPadUIStd } from '#pool/ui/frames/uiPadUIStd.ts'
import type { Adviser } from './ai/types.ts'
import type { AimRule } from './aimRule.ts'
import type { Ixo } from './ixo.ts'
import type { Match, RoundEndVO, RoundReply } from './match.ts'
import type { LogicListener } from './rules/types.ts'
import type { StageInfo } from './stageInfo.ts'
import type { GameEnv } from './table/gameEnv.ts'

/** Physics steps a tick after a tap on the speed-up button. */
export const FAST_FORWARD = 6

/** Ticks from `closeGame` until the screen closes. */
const CLOSE_DELAY = 50

/**
 * Base of all game screens: their life cycle, and all that states, rules and tables call on `ixo.uiGameUI`. A screen
 * overrides what it has; the defaults do nothing, so callers never ask which screen is running.
 *
 * Shown → `initGame` → the table loads → `startGame` → `beginPlay` → … → `closeGame` → closed, module unloaded.
 */
export abstract class GameUI extends uiPadUIStd {
  /** -2 while open; 1 the player has won, -1 lost, 0 nobody has. For the log of the game's end. */
  gameResult = -2
  /** Ticks from the end of the fade-in to `initGame`. */
  protected readonly initDelay: number = 20
  /** Replayed rounds have a button that speeds them up. */
  readonly hasReplaySpeed: boolean = false
  #tableShown = false
  #isClosing = false

  constructor(
    readonly ixo: Ixo,
    appEnv: AppEnv,
    readonly startVO: StartVO,
  ) {
    super(appEnv)
    ixo.uiGameUI = this
  }

  /** The online match; null offline. */
  get dataGame(): Match | null {
    return this.ixo.data.game
  }
  /** Quests count it: the player neither only watches the game nor opens it again after its end. */
  get isOwnGame(): boolean {
    return true
  }
  /** Where the table is drawn while a video is recorded. */
  get vcrBox(): TextureBox | null {
    return null
  }

  // ---------------------------------------------------------------------------------------------- life cycle

  override _OnFrmShowed() {
    this.ixo.ixoForm.setFrameout(this.initDelay, this.initGame, this)
  }
  initGame() {
    if (this.#isClosing) return
    this.ixo.initStates()
    this.loadTable()
  }
  /** Override it to hand the table a record. */
  protected loadTable() {
    this.ixo.gameEnv.init()
  }
  /** The device looks for a surface. */
  startAR() {
    this.appEnv.dlgWait.setInfo(this.ixo.txtLib.检测平面)
    this.showTable()
  }
  /** The table has loaded. */
  startGame() {
    if (this.#isClosing) return
    this.page.tqz.DBOut('Will load game data!')
    this.appEnv.dlgWait.setInfo(this.ixo.txtLib.进入游戏)
    if (!this.#tableShown) this.showTable()
    this.beginPlay()
  }
  /** Replaces the menus' backdrop with the view of this game's table. */
  protected showTable() {
    const { gameFrame } = this.appEnv
    const view = this.ixo.stage.getMajorView()
    view.setActive(1)
    view.bind2GraphicImg(gameFrame.gameImg)
    gameFrame.gameReady2Show()
    this.#tableShown = true
  }
  /** Seats the players, lays the balls out, closes the busy dialog and enters the first state. */
  protected abstract beginPlay(): void

  closeGame() {
    if (this.#isClosing) return
    this.#isClosing = true
    // A tap during the fade would enter a state again.
    this.uiBox?.setUIEvent(0)
    this.endPlay()
    this.ixo.ixoForm.setFrameout(CLOSE_DELAY, this.closeScreen, this)
  }
  /** First step of closing; the place for the usage log and for fades. */
  protected endPlay() {
    this.ixo.switchState(null, 1)
  }
  /** Last step of closing, after the fades. */
  protected closeScreen() {
    this.closeUI()
  }
  override _OnFrmClosed() {
    this.ixo.gameEnv.closeGame()
    super._OnFrmClosed()
    this.appEnv.unloadIxo(this.ixo)
  }

  // --------------------------------------------------------------------------------------------------- shots

  roundStart() {
    this.ixo.gameLogic.logAimStart()
  }
  /** A ball has left the table. */
  ballDroped(_ball: number) {}
  /** A ball has taken a coin, `time` steps after the stroke; set a bomb off; met a pocket shield. */
  getCoin(_time: number) {}
  getBomb() {}
  getShield() {}
  /** The rules' score or counters have changed. */
  updateScore() {}
  /** Offline: the rules have judged a shot. A screen that ends its games itself always calls `chooseNewRoundState`. */
  shotJudged() {
    const { newRndVO, scoresLastShot } = this.ixo.gameLogic
    if (!newRndVO.gameEnd || scoresLastShot) this.chooseNewRoundState()
    else {
      this.page.tqz.DBOut('Game end!!')
      this.showOverState(newRndVO)
    }
  }
  /** The shot has been judged: on to the next state, or to the result. */
  chooseNewRoundState() {}
  showOverState(_rndVO: { winner?: string | null }) {}
  /** Online: waits until both tables agree. */
  enterWaitSyncState() {}
  /** Turn-based match: may change the round's record, and must call `send` sooner or later. */
  beforeRoundSent(_end: RoundEndVO, send: () => void) {
    send()
  }
  /** Turn-based match: the server has taken the round. */
  roundAccepted(_reply: RoundReply) {}

  // ----------------------------------------------------------------------------------------------------- HUD

  showInfo(_text: string) {}
  /** While a finger aims, the top bar is transparent. */
  showTopbox() {}
  hideTopbox() {}
  showUserPic() {}
  hideUserPic() {}
  /** Chat and menu, while no shot runs. In their place comes the button that speeds one up. */
  showButtons() {}
  hideButtons() {}
  /** The fast-forward button, which `hideButtons` may bring up for a shot. */
  hideSpeedButton() {}
  speedUpOn() {
    this.hideSpeedButton()
    this.ixo.gameEnv.game.setUpdateTime(FAST_FORWARD)
  }
  /** Uncalled. */
  speedUpOff() {
    const { game } = this.ixo.gameEnv
    if (game.getUpdateTime() === FAST_FORWARD) game.setUpdateTime(1)
  }
  /** Hides all controls that must not show over the result. */
  hideForResult() {
    this.hideButtons()
    this.hideSpeedButton()
  }
  /** `overUI`: for good. */
  hideOfflineInfo(_overUI?: Flag) {}
  /** The button that starts a waiting replay. */
  showStartRPBtn() {}
  hideStartRPBtn() {}
  showUserVoice(_userId: string) {}
  hideUserVoice(_userId: string) {}
  showUndoTip() {}
  hideUndoTip() {}
  /** The player has opened a special view or the spin dialog: the screen's own hint goes. */
  hidePlayTip() {}
  /** 0 keeps the banner of a chat line away. */
  checkChatDlgShow(_line: ChatLine): 0 | 1 {
    return 1
  }

  // -------------------------------------------------------------------------------------------------- clocks

  /** Shot clock of the player at the table. */
  startTimer<T extends object>(_ms: number, _func: Callback<T>, _obj: T) {}
  hideTimer() {}
  /** Online: the other player is away. */
  startKickTimer() {}
  cancelKickTimer() {}
  /** Time limit of a stage. */
  startClock() {}
  pauseClock() {}

  // ------------------------------------------------------------------------------------ rounds of online games

  /** `waitStart`: the player starts the replay. `isVCR`: it is recorded as a video. */
  gotoRound(_round: number, _waitStart?: Flag, _isVCR?: Flag) {}
  /** Whether a replay can go on to a further round, which `gotoNextRound` does at once. */
  get hasNextRound(): boolean {
    return false
  }
  gotoNextRound() {}
  hideRndList(_uiBack?: Flag) {}
  showMatchMenu() {}
  hideMenu() {}
  /** Opens the card of the player in a seat. */
  openSeat(_seat: 0 | 1) {}
  hideChat() {}
  showShareMenu() {}
  endVCR() {}

  // -------------------------------------------------------------------------------------------------- stages

  /** The result has a button for each of these that the screen defines. `type` 2: asked for on the result. */
  resetGame?(type: number): void
  undoGame?(type: number): void
  nextGame?(): void
}

export interface ChatLine {
  type: string
  gameId?: string
}

/** What a menu starts a game with. A stage record of a campaign can serve as one. */
export interface StartVO extends LogicListener, StageInfo {
  /** The match to enter, and the first round to show; without an id the game is played here. */
  gameId?: string
  round?: number
  isAR?: Flag
  rule?: AimRule | null
  /** In AR a hand points at the jump button. */
  jumpTip?: Flag
  aiBot?: Adviser
  /** A game to be continued. */
  saved?: unknown
  /** The player has used the master view. */
  OnUseMaster?(): void
  /** The running screen, from the first undo on. */
  ui?: GameUI
  /** May add to the scene before it is applied. */
  OnGameEnvVOInit?(env: GameEnv, vo: SceneVO): void
  /** The table's fixed parts have been placed. */
  OnGameEnvLoaded?(env: GameEnv): void
}

/** What a tutorial starts with. `subGame`: the stage that it stands for. */
export interface TutorialVO extends StartVO {
  /** The further lessons in place of the first. */
  demo?: Flag
  subGame?: (NonNullable<StartVO['subGame']> & { winGame(star2: 1, star3: 1): unknown }) | null
}

/** The player's session; table tests run without one. */
export const sessionOf = ({ data }: { data: Partial<AppData> }) => data.main

/** Code of the player's mark on the cloth. */
export function tabDecalOf(appEnv: AppEnv): string {
  const session = sessionOf(appEnv)
  return session?.userInfo?.tabDecal || session?.tabDecal || 'Standard'
}
