/*
 * Drives a contest from loading to its result, with or without a match behind it. Practice starts
 * at once, while a match first waits for the server's entry reply and then for its rounds. Both
 * paths go through #seat, which sets up rules and logging, and #beginRound, which leads to
 * #nextTurn. From there a turn goes to aiming or to the result, and a judged shot comes back
 * through chooseNewRoundState after its pop-ups. The phase guards these steps, because server
 * replies and game-end events can arrive at any time.
 */
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { EASE } from '#pool/ui/css/style.ts'
import type { ContestRule } from '../../game/contest/lgc_dpa.ts'
import { type ContestStart, practiceRule } from '../../game/contest/start.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match, MatchReply, RoundEndVO, RoundReply } from '../../game/match.ts'
import type { UserVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { entryOf, faultOfRound, newMatch } from '../match/match.ts'
import { turnOf } from '../match/states.ts'
import { earnedAwards } from '../story/awards.ts'
import { topLine } from '../story/layout.ts'
import { pulse, showCueBallLost } from '../story/pulse.ts'
import { ScoreQueue } from '../story/scoreQueue.ts'
import { TopBarScreen } from '../story/topBarScreen.ts'
import { ContestRounds } from './contestRounds.ts'

/**
 * The screen for a contest game, for the replay of one from the ranking, and for practice. Only practice has no match.
 */
export class uiDpaGame extends TopBarScreen {
  /**
   * "declare" narrows the type without creating a field. A real field could be initialised after
   * super() and wipe out the value set there.
   */
  declare startVO: ContestStart
  override readonly hasReplaySpeed = true
  /** The score that is shown. It is behind the real one until all pop-ups have ended. */
  showScore = 0
  /** The table whose number is shown beside the score. It changes after the pop-ups. */
  #shownTable = 1
  /**
   * #seat moves it to "playing", showOverState or giveUpGame to "over", and endPlay to "closing"
   * from whatever phase it finds.
   */
  #phase: 'loading' | 'playing' | 'over' | 'closing' = 'loading'
  /** Speed of a replay, which is restored after a shot that runs faster. */
  #replaySpeed = 0
  readonly #rounds = new ContestRounds(this.ixo)
  readonly #queue = new ScoreQueue(this.ixo, this.uiBox, ({ points = 0 }) => this.addScore(points), {
    fade: 15,
  })

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: ContestStart) {
    super(ixo, appEnv, startVO)
    appEnv.loadAudio('GetScore', 'audio/score_get.wav')
    this.item('BtnReset').setDisplay(0)
    // Without a game id no match is created, and the methods below take a missing dataGame as the
    // sign of practice.
    if (!startVO.gameId) return
    ixo.data.game = newMatch(ixo, startVO.gameId)
    ixo.data.game.addHubView('GameEnd', this, () => this.#endedElsewhere())
  }
  protected topItems() {
    return [topLine('HudScore', 50, 48, { style: 'b', shader: 'shader://FontShdow2' })]
  }

  override get isOwnGame() {
    return !this.startVO.isVCR
  }
  get #logic() {
    return this.ixo.lgcDpa
  }
  /** Type of the contest: "D" for a day, "W" for a week, "M" for a month. */
  get #period() {
    return this.dataGame?.gameInfo?.dpaGameTag?.[0]
  }
  /**
   * A daily contest gives ["DPA", "Game_D"], and practice gives ["DPA", "Offline"]. The fixed
   * tuple can be spread into the arguments of both log calls.
   */
  get #logNames() {
    return [
      this.startVO.isVCR ? 'DPAVCR' : 'DPA',
      this.dataGame ? `Game_${this.#period}` : 'Offline',
    ] as const
  }

  // ---------------------------------------------------------------------------------------------------- start

  protected beginPlay() {
    const { ixo, appEnv, page, dataGame, startVO } = this
    if (dataGame) {
      dataGame.enterGame(reply => this.OnEnterGameDone(dataGame, reply), this)
      return
    }
    const user = appEnv.data.main.userInfo ?? { userId: 'NewPlayer', userName: ixo.txtLib.玩家 }
    this.#seat(user, startVO.rule ?? practiceRule(page, 2))
    this.#logic.initRound({ round: 0, initState: { seed: 0 } })
    this.#beginRound()
  }
  #seat(user: UserVO, rule: ContestRule) {
    const { ixo, appEnv } = this
    const logic = this.#logic
    ixo.data.gameUsers = [user]
    ixo.gameEnv.gameRule = logic.gameRule = rule
    logic.initGame()
    logic.prixMode = this.#period
    // Shots and results are ignored in other phases, so this must be set before the first round
    // begins.
    this.#phase = 'playing'
    appEnv.userActLogs.logGameStart(...this.#logNames)
    this.updateScore()
    this.parts.topBox.fadeIn(0, EASE.brake)
    this.showButtons()
  }

  OnEnterGameDone(match: Match, reply: MatchReply) {
    const { ixo, appEnv, startVO } = this
    const { gameInfo } = match
    if (this.#refused(reply) || !gameInfo) return
    const first = Math.max(startVO.round ?? 0, 0)
    this.#seat(appEnv.data.users.getUserInfo(gameInfo.users[0]), gameInfo.rule ?? { aimAid: 2 })
    appEnv.dlgWait.setInfo(ixo.txtLib.加载回合)
    // Both ends count: from round 3 to a current round 7, five rounds are requested. At least one
    // is requested, even if the start lies beyond the current round.
    const count = Math.max((reply.round ?? 0) - first + 1, 1)
    // #refused reports a failure itself and returns true, in which case the round is not entered.
    match.NT_GetRounds(first, count, rounds => this.#refused(rounds) || this.gotoRound(first), this)
  }
  #refused({ code, info }: MatchReply) {
    // Comes first, so that a reply arriving after the screen has begun to close stops the caller
    // without showing a message.
    if (this.#phase === 'closing') return true
    if (code !== 0) this.#giveUp(info)
    return code !== 0
  }
  #giveUp(why?: string) {
    const { appEnv } = this
    appEnv.inform(why || appEnv.cssLib.txt.error.网络错误, () => this.closeGame())
  }

  // --------------------------------------------------------------------------------------------------- rounds

  override gotoRound(round: number) {
    const { ixo, dataGame } = this
    if (!dataGame) return
    // Checked before the round is entered, so that a faulty one does not reach the rules.
    if (faultOfRound(ixo, dataGame, round)) {
      this.#giveUp()
      return
    }
    dataGame.enterRound(round)
    this.#logic.initRound(entryOf(dataGame))
    this.#beginRound()
  }
  override get hasNextRound() {
    const { dataGame } = this
    // Counts just the rounds that are in the list: at round 3 of a list of 5, 4 < 5 gives true,
    // and at round 4 there is no next one.
    return !!dataGame && dataGame.curRound + 1 < dataGame.rounds.length
  }
  override gotoNextRound() {
    this.ixo.switchState(null, 1)
    this.gotoRound((this.dataGame?.curRound ?? 0) + 1)
  }
  #beginRound() {
    this.appEnv.closePmt()
    this.roundStart()
    this.#nextTurn()
  }
  #nextTurn() {
    const { ixo, dataGame } = this
    const { newRndVO } = this.#logic
    this.updateScore()
    // Zero means that no speed was saved. It is cleared afterwards, so that a speed is restored
    // once and later turns keep what is set then.
    if (this.#replaySpeed) ixo.gameEnv.game.setUpdateTime(this.#replaySpeed)
    this.#replaySpeed = 0
    if (newRndVO.gameEnd || dataGame?.isGameForceEnd || this.#isAbandoned) this.showOverState()
    else {
      // In practice and for the host the player aims himself. Anyone else watches the strokes
      // through stAimRP.
      const state = !dataGame || dataGame.isHostUser ? ixo.stAim : ixo.stAimRP
      ixo.switchState<AimEnterVO>(state, 0, turnOf(newRndVO))
    }
  }
  /** Whether a replay has reached the current round of a game that nobody plays any more. It cannot go on from there. */
  get #isAbandoned() {
    const match = this.dataGame
    // The replay has caught up with the match, and then either the viewer is the host, who is
    // watching instead of playing, or the player is offline.
    return !!this.startVO.isVCR && !!match?.isSyncGame && (!!match.isHostUser || !match.isCurUserOnline)
  }
  /** Called when the server has ended the game. A replay shows the result only after its last round. */
  #endedElsewhere() {
    const { dataGame, ixo } = this
    // A replay that is still behind ignores the event. #nextTurn checks isGameForceEnd itself.
    if (!dataGame?.isSyncGame) return
    const { moves, isSynced } = dataGame.curRoundInfo
    // The score already contains the last shot, which has come too late to count.
    if (dataGame.isHostUser && moves && !isSynced) this.#giveUp(ixo.txtLib.没排名3)
    else this.showOverState()
  }

  override beforeRoundSent(end: RoundEndVO, send: () => void) {
    this.#rounds.beforeRoundSent(end, send)
  }
  override roundAccepted(reply: RoundReply) {
    this.#rounds.roundAccepted(reply)
  }
  override enterWaitSyncState() {
    const { stWaitSync } = this.ixo
    if (stWaitSync) this.ixo.switchState(stWaitSync, 0, {})
    else this.page.tqz.trap('practice has nobody to wait for')
  }

  // ---------------------------------------------------------------------------------------------------- shots

  override speedUpOn() {
    // Must be read before super changes the speed. #nextTurn puts it back after the shot.
    if (this.startVO.isVCR) this.#replaySpeed = this.ixo.gameEnv.game.getUpdateTime()
    super.speedUpOn()
  }
  override ballDroped(ball: number) {
    // Ball 0 is the cue ball.
    if (!ball) showCueBallLost(this.appEnv)
  }
  override shotJudged() {
    this.chooseNewRoundState()
  }
  /** Shows what the shot has earned. The next turn or the result comes after the last pop-up. */
  override chooseNewRoundState() {
    const { ixo } = this
    const queue = this.#queue
    // A shot may be judged after the game has ended or the player has given up, and must not start
    // another turn then.
    if (this.#phase !== 'playing') return
    queue.begin()
    for (const award of earnedAwards(ixo.txtLib.ZUVOziv, this.#logic.newRndVO, 0)) queue.add(award)
    this.roundStart()
    ixo.switchState(null, 1)
    queue.whenDone(() => this.#nextTurn())
  }

  override updateScore() {
    const { curScore, curTabSet, roundNum } = this.#logic
    // curTabSet counts from 0. With 3 tables, index 2 shows table 3, and an index of 3 after the
    // last table still shows 3.
    this.#shownTable = Math.min(curTabSet + 1, roundNum)
    this.#showScore(curScore)
  }
  addScore(points: number) {
    // The queue calls this for its awards, and those without points make no sound. Just the shown
    // number grows here; #nextTurn later sets it to the real score.
    if (!points) return
    this.appEnv.playAudio('GetScore')
    this.#showScore(this.showScore + points)
    pulse(this.appEnv, this.item('HudScore'))
  }
  #showScore(score: number) {
    this.showScore = score
    this.item('HudScore').setText(this.ixo.txtLib.回合得分(this.#shownTable, score))
  }

  // ------------------------------------------------------------------------------------------------------ end

  override showOverState() {
    const { ixo } = this
    // Both #nextTurn and the server's end event can lead here, and the second call must do
    // nothing.
    if (this.#phase !== 'playing') return
    this.#phase = 'over'
    this.#queue.abandon()
    // Since the pop-ups were dropped, the shown score may lag behind, and endPlay logs the shown
    // one.
    this.updateScore()
    ixo.switchState(null, 1)
    ixo.gameEnv.game.setUpdateTime(0)
    ixo.stAimRP.showSpeedBtn(0)
    this.hideForResult()
    this.hideTop()
    ixo.switchState<{ isReplay: boolean }>(ixo.stOverDPA ?? ixo.stOverXSDPA, 0, {
      isReplay: !!this.startVO.isVCR,
    })
    this.parts.banner.pin(ixo.cssLib.scrH - ixo.cssLib.uiBottomGap - 30)
  }

  showMenu() {
    this.askToQuit(() => this.giveUpGame())
  }
  override goBack() {
    if (this.#phase === 'playing') this.showMenu()
    else this.closeGame()
  }
  /** Ends the game. The score so far counts. */
  giveUpGame() {
    const { appEnv, dataGame } = this
    // Practice, replays and games that are not in play have nothing to surrender on the server, so
    // they just close.
    if (!dataGame || this.startVO.isVCR || this.#phase !== 'playing') {
      this.closeGame()
      return
    }
    // Set before the request, so that showOverState ignores an end event that arrives before the
    // screen closes.
    this.#phase = 'over'
    this.#queue.abandon()
    appEnv.busy(this.ixo.txtLib.退出提示)
    dataGame.NT_ForceEnd('SURRENDER', this.closeGame, this)
  }

  protected override endPlay() {
    const { appEnv } = this
    // The start is logged in #seat, so a screen closed while loading must not log an end without
    // one.
    if (this.#phase !== 'loading') appEnv.userActLogs.logGameEnd(...this.#logNames, { score: this.showScore })
    // From here on, #refused stops server replies that are still on their way.
    this.#phase = 'closing'
    this.#queue.abandon()
    // Ends the wait notice that giveUpGame may have opened.
    appEnv.endBusy()
    this.parts.banner.clear()
    this.hideTop()
    super.endPlay()
  }
  protected override closeScreen() {
    this.startVO.roomUI?.loadInfo()
    super.closeScreen()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiDpaGame
}
