import type { Flag } from '#host/hud/types.ts'
import { EASE, GMXS } from '#pool/ui/css/style.ts'
import { isRunningLive, type Match, type MatchReply } from '../../game/match.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { GameUI } from '../../game/screen.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { resumeRound } from '../online/resume.ts'
import type { MatchBox } from './box.ts'
import { entryOf, faultOfRound } from './match.ts'
import { showSeat } from './seats.ts'
import { turnOf } from './states.ts'
import type { MatchLog } from './usageLog.ts'

/** Runs an online match, from round to round. */
export class OnlineFlow {
  /** Seats of the players by user id. */
  readonly userIdHash: Record<string, 0 | 1> = {}
  /** The screen is closing, so everything that still arrives is ignored. */
  deadOut: 0 | 1 = 0
  /** The table has been set up for a round. */
  hasBegun = false
  /** The match was over before the player opened it. */
  wasOver = false
  /** The player sees the match's end for the first time. */
  isFirstLook = false
  /** The first round to show. */
  tgtRound = 0

  constructor(
    readonly screen: GameUI & { readonly hud: MatchBox; readonly usage: MatchLog },
    readonly match: Match,
  ) {
    match.addHubView('Game', this, (event, reply) => {
      // In a turn-based match, the state of the running shot handles this reply itself.
      if (event === 'RoundRefused' && isRunningLive(match)) this.#giveUp(reply.info)
      if (event === 'Gone' && !match.gameInfo?.endTime) {
        // Otherwise the end of the shot clock would close the message.
        screen.ixo.switchState(null, 1)
        this.#giveUp(reply.info)
      }
      if (event === 'RoundRestart' && !match.gameInfo?.endTime) {
        screen.ixo.switchState(null, 1)
        this.gotoRound(match.curRound)
        screen.ixo._switchState()
      }
    })
  }

  enter() {
    this.tgtRound = Math.max(this.screen.startVO.round ?? 0, 0)
    this.match.enterGame(this.OnEnterGameDone, this)
  }
  close() {
    const { ixo } = this.screen
    this.deadOut = 1
    if (this.hasBegun) ixo.stVoice?.leave()
    else ixo.appEnv.endBusy()
  }
  #refused(reply: MatchReply | null | undefined) {
    if (this.deadOut) return true
    if (reply?.code === 0 && this.match.gameInfo) return false
    this.#giveUp(reply?.info)
    return true
  }
  #giveUp(why?: string) {
    const { appEnv } = this.screen.ixo
    const { error } = appEnv.cssLib.txt
    appEnv.tell(error.提示, why || error.网络错误, () => this.screen.closeGame())
  }

  OnEnterGameDone(reply: MatchReply) {
    const { screen, match } = this
    const { ixo, hud } = screen
    const { appEnv, gameEnv, gameLogic, txtLib, page } = ixo
    if (this.#refused(reply) || !match.gameInfo) return
    page.tqz.DBOut('Game data loaded!')
    const { users, fastGame, endTime = 0, rule } = match.gameInfo
    ixo.data.gameUsers = users.map((userId, i) => {
      const seat = i ? 1 : 0
      const user = appEnv.data.users.getUserInfo(userId)
      this.userIdHash[userId] = seat
      const show = () => showSeat(hud.topBox, seat, user, !match.onlineFlag[seat])
      show()
      // If the player is not known yet, his name and picture arrive later.
      user.addHubView('Item', this, show)
      return user
    })
    const { topBox } = hud
    topBox.hasChat = 1
    topBox.btnChat.setDisplay(1)
    topBox.adFade.fadeIn(0, EASE.brake)
    topBox.btnMenu.setDisplay(1)
    // When a live match is over, the button opens the menu for its rounds, since there is nothing to give up.
    topBox.btnMenu.setBtnImg(GMXS, fastGame && endTime <= 0 ? 'btn_close' : 'btn_menu')
    gameEnv.gameRule = rule ?? { aimAid: 2 }
    gameLogic.initGame()
    screen.usage.start()
    appEnv.dlgWait.setInfo(txtLib.加载回合)
    const open = reply.round ?? 0
    this.wasOver = endTime > 0
    // While the player's time is running, he is only shown the last shot that he has missed.
    if (this.#isAwaited) this.tgtRound = Math.max(this.tgtRound, match.lastAckRound + 1)
    this.tgtRound = Math.min(this.tgtRound, open)
    match.NT_GetRounds(this.tgtRound, open - this.tgtRound + 1, this.OnRoundLoaded, this)
  }
  get #isPlayer() {
    return (this.screen.appEnv.data.main.userId ?? '') in this.userIdHash
  }
  /** The match counts for the player's quest. One that was over before the quest began does not. */
  get isOwn() {
    const { startTime } = this.screen.appEnv.data.gifts.dataQuest
    const isNew = this.isFirstLook && (this.match.gameInfo?.endTime ?? 0) > startTime
    return this.#isPlayer && (!this.wasOver || isNew)
  }
  get #isAwaited() {
    return isRunningLive(this.match) && this.#isPlayer
  }
  OnRoundLoaded(reply: MatchReply) {
    const { ixo } = this.screen
    if (this.#refused(reply)) return
    ixo.page.tqz.DBOut('Round data loaded!')
    this.gotoRound(this.tgtRound, this.#isAwaited ? 0 : 1)
    if (this.#isPlayer && this.hasBegun && !this.match.gameInfo?.endTime) ixo.stVoice?.enter()
  }

  /** Sets up the table of a round to play or to replay it. `waitStart`: the replay waits for the player. */
  gotoRound(round: number, waitStart?: Flag, isVCR?: Flag) {
    const { screen, match } = this
    const { ixo } = screen
    const fault = faultOfRound(ixo, match, round)
    if (fault) {
      ixo.page.tqz.DBOut(`Round ${round} cannot be laid out: ${fault}`)
      this.#giveUp()
      return
    }
    this.hasBegun = true
    match.enterRound(round)
    ixo.appEnv.closePmt()
    // The result may have stopped the table and hidden the top bar.
    ixo.gameEnv.game.setUpdateTime(1)
    const { topBox } = screen.hud
    if (!topBox.getDisplay()) topBox.adFade.fadeIn(0, EASE.brake)
    screen.showButtons()
    const vo = ixo.gameLogic.initRound(entryOf(match))
    screen.roundStart()
    if (this.endedHere()) return
    const turn = turnOf(vo)
    const isDecided = resumeRound(ixo, match, vo)
    if (match.isHostUser && !isDecided) {
      const { tabMaxX, showLine } = vo
      const limits = { ...(tabMaxX !== undefined && { tabMaxX }), ...(showLine && { showLine }) }
      ixo.switchState(ixo.stAim, 0, turn.placeCue ? { ...turn, ...limits } : turn)
      return
    }
    const { stAimVCR } = ixo
    if (match.isSyncGame) ixo.switchState(ixo.stAimRP, 0, turn)
    else if (isVCR && stAimVCR) ixo.switchState<AimEnterVO>(stAimVCR, 0, turn)
    else ixo.switchState(ixo.stAimRP, 0, { ...turn, waitStart: waitStart ? 1 : 0 })
  }

  /** Starts the turn after a shot. Returns 1 if the player at this device plays it. */
  nextTurn(vo: RndVO): 0 | 1 {
    const { match, screen } = this
    const { ixo } = screen
    const isDecided = resumeRound(ixo, match, vo)
    const own = match.isHostUser && !isDecided
    ixo.switchState<AimEnterVO>(own ? ixo.stAim : ixo.stAimRP, 0, turnOf(vo))
    return own ? 1 : 0
  }

  /** Shows the result if a player has given up in this round. Then nothing more is played. */
  endedHere() {
    const { match, screen } = this
    if (!match.isGameForceEnd || !((match.gameInfo?.endTime ?? 0) > 0)) return false
    screen.showOverState({ winner: match.gameInfo?.winner ?? null })
    return true
  }

  get hasNextRound() {
    // The last entry is the current round, which is not finished.
    return this.match.curRound + 2 < this.match.rounds.length
  }
  gotoNextRound() {
    this.screen.ixo.switchState(null, 1)
    this.gotoRound(this.match.curRound + 1, 1)
  }
}
