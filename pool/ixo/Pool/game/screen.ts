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

/** Physics steps in each tick after a tap on the speed-up button. */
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
  /**
   * For the log of the game's end: 1 the player has won, -1 he has lost, 0 nobody has won. -2 while the game is
   * running.
   */
  gameResult = -2
  /** Ticks from the end of the fade-in to `initGame`. */
  protected readonly initDelay: number = 20
  /** True for a screen with a button that speeds up replayed rounds. */
  readonly hasReplaySpeed: boolean = false
  /** Set in AR: what the back key does until the first turn begins. */
  leaveSearch: (() => void) | null = null
  #tableShown = false
  /** The player has left, and the screen fades. */
  protected isClosing = false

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
  /** True when quests count the game: the player does not only watch it, nor opens it again after its end. */
  get isOwnGame(): boolean {
    return true
  }
  /** The box in which the table is drawn while a video is recorded. */
  get vcrBox(): TextureBox | null {
    return null
  }

  // ---------------------------------------------------------------------------------------------- life cycle

  override _OnFrmShowed() {
    this.ixo.ixoForm.setFrameout(this.initDelay, this.initGame, this)
  }
  initGame() {
    if (this.isClosing) return
    this.ixo.initStates()
    this.loadTable()
  }
  /** Loads the table. A screen that hands it a record overrides this. */
  protected loadTable() {
    this.ixo.gameEnv.init()
  }
  /** Called while the device looks for a surface. */
  startAR() {
    this.appEnv.dlgWait.setInfo(this.ixo.txtLib.检测平面)
    this.showTable()
  }
  /** Called when the table has loaded. */
  startGame() {
    if (this.isClosing) return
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
    if (this.isClosing) return
    this.isClosing = true
    // A tap during the fade would enter a state again.
    this.uiBox?.setUIEvent(0)
    this.endPlay()
    this.ixo.ixoForm.setFrameout(CLOSE_DELAY, this.closeScreen, this)
  }
  /** First step of closing. Screens write the usage log here, and start their fades. */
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
  /** Called when a ball has left the table. */
  ballDroped(_ball: number) {}
  /** Called when a ball has taken a coin, `time` physics steps after the stroke. */
  getCoin(_time: number) {}
  getBomb() {}
  getShield() {}
  /** Called when the rules have changed the score or a counter. */
  updateScore() {}
  /**
   * Called offline when the rules have judged a shot. A screen that ends its games itself always calls
   * `chooseNewRoundState`.
   */
  shotJudged() {
    const { newRndVO, scoresLastShot } = this.ixo.gameLogic
    if (!newRndVO.gameEnd || scoresLastShot) this.chooseNewRoundState()
    else {
      this.page.tqz.DBOut('Game end!!')
      this.showOverState(newRndVO)
    }
  }
  /** Called after a shot was judged: enters the next state, or shows the result. */
  chooseNewRoundState() {}
  showOverState(_rndVO: { winner?: string | null }) {}
  /** For online matches: waits until both tables agree. */
  enterWaitSyncState() {}
  /** For turn-based matches: may change the round's record, and must call `send` sooner or later. */
  beforeRoundSent(_end: RoundEndVO, send: () => void) {
    send()
  }
  /** For turn-based matches: called when the server has accepted the round. */
  roundAccepted(_reply: RoundReply) {}

  // ----------------------------------------------------------------------------------------------------- HUD

  showInfo(_text: string) {}
  /** Shows the top bar, which is transparent while a finger aims. */
  showTopbox() {}
  hideTopbox() {}
  showUserPic() {}
  hideUserPic() {}
  /** Shows the buttons for chat and menu. While a shot runs, a button that speeds it up takes their place. */
  showButtons() {}
  hideButtons() {}
  /** Hides the speed-up button, which `hideButtons` may show during a shot. */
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
  /** Hides all controls that must not cover the result. */
  hideForResult() {
    this.hideButtons()
    this.hideSpeedButton()
  }
  /** With `overUI`, hides it for good. */
  hideOfflineInfo(_overUI?: Flag) {}
  /** Shows the button that starts a waiting replay. */
  showStartRPBtn() {}
  hideStartRPBtn() {}
  showUserVoice(_userId: string) {}
  hideUserVoice(_userId: string) {}
  showUndoTip() {}
  hideUndoTip() {}
  /** Called when the player has opened a special view or the spin dialog: hides the screen's own hint. */
  hidePlayTip() {}
  /** Returns 0 to suppress the banner of a chat line. */
  checkChatDlgShow(_line: ChatLine): 0 | 1 {
    return 1
  }

  // -------------------------------------------------------------------------------------------------- clocks

  /** Starts the shot clock of the player at the table. */
  startTimer<T extends object>(_ms: number, _func: Callback<T>, _obj: T) {}
  hideTimer() {}
  /** For online matches: starts the clock for a player who is away. */
  startKickTimer() {}
  cancelKickTimer() {}
  /** Starts the clock of a stage with a time limit. */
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
  /** Opens the card of the player in this seat. */
  openSeat(_seat: 0 | 1) {}
  hideChat() {}
  showShareMenu() {}
  endVCR() {}

  // -------------------------------------------------------------------------------------------------- stages

  /**
   * The result has a button for each of these three that a screen defines. `type` 2 means that it was pressed there.
   */
  resetGame?(type: number): void
  undoGame?(type: number): void
  nextGame?(): void
}

export interface ChatLine {
  type: string
  gameId?: string
}

/** The start record of a game. A stage of a campaign can serve as one. */
export interface StartVO extends LogicListener, StageInfo {
  /** Id of the match to enter; without one the game is played on this device. `round` is the first round to show. */
  gameId?: string
  round?: number
  isAR?: Flag
  rule?: AimRule | null
  /** Shows a hand that points at the jump button, in AR. */
  jumpTip?: Flag
  aiBot?: Adviser
  /** The saved game to continue. */
  saved?: unknown
  /** Called when the player has used the master view. */
  OnUseMaster?(): void
  /** The running game screen, set by the first undo. */
  ui?: GameUI
  /** Called before the scene is applied, and may add to it. */
  OnGameEnvVOInit?(env: GameEnv, vo: SceneVO): void
  /** Called when the table's fixed parts have been placed. */
  OnGameEnvLoaded?(env: GameEnv): void
}

/** The start record of a tutorial. `subGame` is the stage that it stands for. */
export interface TutorialVO extends StartVO {
  /** 1 for the further lessons, instead of the first ones. */
  demo?: Flag
  subGame?: (NonNullable<StartVO['subGame']> & { winGame(star2: 1, star3: 1): unknown }) | null
}

/** The player's session. Missing in tests that run a table alone. */
export const sessionOf = ({ data }: { data: Partial<AppData> }) => data.main

/** Code of the player's mark on the cloth. */
export function tabDecalOf(appEnv: AppEnv): string {
  const session = sessionOf(appEnv)
  return session?.userInfo?.tabDecal || session?.tabDecal || 'Standard'
}
