import type { Callback } from '#host/types.ts'
import type { lobby } from '#protocol/lobby.ts'
import type { Invitation, OverGame, Session } from '#protocol/records.ts'
import type { Answer, Success } from '../../nt/messages.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { DAY } from '../time.ts'
import { GameProgress } from './progress.ts'
import { LobbyRequests } from './requests.ts'

type LobbyReply = Success<(typeof lobby)['LoginIXO']>
export type GameInfo = Answer<(typeof lobby)['GetIXOGameInfo']>
/** `isNew` is 1 until the player has looked at the entry. */
type Marked<T> = T & { isNew: 0 | 1 }
export type LiveGame = Marked<Session>
export type EndedGame = Marked<OverGame>
export type GameInvite = Marked<Invitation>

const newestFirst = <T extends { time: number }>(list: readonly T[]) =>
  list.toSorted((a, b) => b.time - a.time)

export interface LobbyTopics {
  /** "Refresh": chips or gems have changed. */
  Login: { LoginDone: LobbyReply; Refresh: undefined; NTOffline: undefined }
  GamesEntry: { NewItemNum: { num: number } }
  SsnList: {
    Reload: dataIXOGameSys
    SsnUpdate: LiveGame | EndedGame
    DeleteIXOGameDone: undefined
    NTError: undefined
  }
}

/** The player's state in the online games: chips and gems, running and finished games, and invitations. */
export class dataIXOGameSys extends LobbyRequests {
  readonly appEnv: AppEnv
  readonly dataMain: dataMain
  chip = 0
  gem = 0
  dig = 0
  gamePlayed = 0
  gameWon = 0
  gameLose = 0
  gameDraw = 0
  /** Wins in a row. */
  curWinCombo = 0
  maxWinCombo = 0
  /** The lists have been received at least once. */
  isIXOLogined: 0 | 1 = 0
  isIXOOnline: 0 | 1 = 0
  /** Address of the match server. */
  matchSvr = ''

  /** The newest first, as in all lists here. */
  liveGames: LiveGame[] = []
  overGames: EndedGame[] = []
  allInvites: GameInvite[] = []
  /** Number of running games that the player has not looked at. */
  newGameNum = 0
  newOverNum = 0
  newInviteNum = 0
  readonly #progress: GameProgress

  constructor(data: AppData, ixoCodeName: 'Pool') {
    super(data, ixoCodeName)
    this.appEnv = data.appEnv
    this.dataMain = data.main
    this.#progress = new GameProgress(this)
    this.#progress.load()
    this.dataMain.setMsgUnit(`IXO${ixoCodeName}`, this.NT_OnPushMsg, this)
    this.dataMain.addHubView('Login', this)
  }
  get newItemNum() {
    return this.newGameNum + this.newOverNum + this.newInviteNum
  }
  #notifyNewCount() {
    this.notifyHubedView('GamesEntry', 'NewItemNum', { num: this.newItemNum })
  }

  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event === 'LoginDone') this.#progress.load()
  }
  /** Not subscribed to the topic "Login": the server says "Update" after each login. Uncalled. */
  OnMainLogin(event: HubEvent<dataMain, 'Login'>) {
    if (event === 'LoginDone') this.loginIXO()
    if (event !== 'NTOffline') return
    this.isIXOOnline = 0
    this.notifyHubedView('Login', 'NTOffline')
  }
  NT_OnPushMsg(push: { msg: 'Update' } | { msg: 'UpdateSsn'; ssn: GameTurn }) {
    if (push.msg === 'Update') this.loginIXO()
    else this.updateGameSsn(push.ssn)
  }

  // ------------------------------------------------------------------------------------------------ full reload

  loginIXO() {
    const { ixoCodeName: ixo, dataMain } = this
    dataMain.ask('LoginIXO', { ixo }, 20, reply => reply?.code === 0 && this.#take(reply), this)
  }
  #take(reply: LobbyReply) {
    const { userId } = this.dataMain
    const progress = this.#progress
    this.isIXOLogined = 1
    this.isIXOOnline = 1
    this.matchSvr = reply.matchSvr
    this.chip = reply.chip
    this.gem = reply.gem
    this.dig = reply.dig
    this.gamePlayed = reply.game
    this.gameWon = reply.win
    this.gameLose = reply.lose
    this.gameDraw = reply.draw
    this.curWinCombo = reply.curWinCombo
    this.maxWinCombo = reply.maxWinCombo
    const isAhead = ({ gameId, round }: { gameId: string; round: number }) =>
      round > progress.getGameTipRound(gameId)
    this.liveGames = mark(reply.session, game => isAhead(game) && game.curUser === userId)
    this.overGames = mark(reply.overGames, isAhead)
    const { acstInvite, bdyInvite, outInvite } = reply
    const invites = [...acstInvite, ...bdyInvite, ...outInvite]
    this.allInvites = mark(invites, ({ frm }) => frm !== userId && !progress.isInviterSeen(frm))
    this.newGameNum = countNew(this.liveGames)
    this.newOverNum = countNew(this.overGames)
    this.newInviteNum = countNew(this.allInvites)
    this.notifyHubedView('Login', 'LoginDone', reply)
    this.#notifyNewCount()
    this.notifyHubedView('SsnList', 'Reload', this)
    this.#logDay()
  }
  /** Logs the player's state for usage statistics, once a day. */
  #logDay() {
    const { page, appEnv, chip, gem, gameWon: win } = this
    const { regTime, loginType } = this.dataMain
    const now = page.tqz.now()
    const today = page.tqz.getDateText(now)
    if (page.getCookie('QEV', 'IXOLoginDate') === today) return
    page.setCookie('QEV', 'IXOLoginDate', today, 0)
    const life = regTime > 0 ? (now - regTime) / DAY : 0
    appEnv.createUserFBLogVO('DailyLogin', { life, chip, gem, win, loginType })
  }

  /** Called when a round of a running game has ended. */
  updateGameSsn({ gameId, time, round, curUser }: GameTurn) {
    const game = this.liveGames.find(one => one.gameId === gameId)
    if (!game) return
    const isNew = round > this.getGamePrg(gameId) || curUser === this.dataMain.userId ? 1 : 0
    const change = isNew - game.isNew
    Object.assign(game, { time, round, curUser, isNew })
    this.newGameNum += change
    if (change) this.#notifyNewCount()
    this.notifyHubedView('SsnList', 'SsnUpdate', game)
  }

  // ----------------------------------------------------------------------------------- what the player has seen

  /** Called when the player looks at his running games. */
  doLiveGamesData() {
    this.newGameNum = 0
    this.#seen(this.liveGames)
  }
  doOverGamesData() {
    this.newOverNum = 0
    this.#seen(this.overGames)
  }
  #seen(games: readonly (LiveGame | EndedGame)[]) {
    for (const game of games) {
      game.isNew = 0
      this.#progress.saveGameTipRound(game.gameId, game.round)
    }
    this.#notifyNewCount()
  }
  /**
   * Called when the player has seen the end of a game with this many rounds. Returns true if the game is on his list, and
   * he sees its end for the first time.
   */
  markGameOver(gameId: string, rounds: number): boolean {
    const isFirst = this.#progress.getGameTipRound(gameId) < rounds
    this.#progress.saveGameTipRound(gameId, rounds)
    const game = this.overGames.find(one => one.gameId === gameId)
    if (game?.isNew) {
      game.isNew = 0
      this.newOverNum--
      this.#notifyNewCount()
      this.notifyHubedView('SsnList', 'SsnUpdate', game)
    }
    return !!game && isFirst
  }
  doInviteGamesData() {
    for (const invite of this.allInvites) {
      if (invite.isNew) this.#progress.markInviter(invite.frm, 1)
      invite.isNew = 0
    }
    this.newInviteNum = 0
    this.#notifyNewCount()
  }
  /** Marks the inviter's next invitation as new again. */
  deleteInviteGame(inviter: string) {
    this.#progress.markInviter(inviter, null)
  }
  /** Called when the player has watched a shot of this round. */
  markGamePrg(gameId: string, round: number) {
    this.#progress.markGamePrg(gameId, round)
  }
  /** The last round that the player has seen; -1 for none. */
  getGamePrg(gameId: string) {
    return this.#progress.getGamePrg(gameId)
  }

  // ---------------------------------------------------------------------------------------------------- one game

  /** Fetches the record of a match. `func` gets a refusal when there is no connection. */
  NT_GetGameInfo<T extends object>(gameId: string, func: Callback<T, [reply: GameInfo]>, obj: T) {
    const { ixoCodeName: ixo, dataMain } = this
    dataMain.ask(
      'GetIXOGameInfo',
      { ixo, gameId },
      10,
      reply => func.call(obj, reply ?? this.offlineReply),
      obj,
    )
  }
  /** Takes a finished game off the player's list. */
  NT_DeleteGameSsn(gameId: string) {
    const { ixoCodeName: ixo, dataMain } = this
    dataMain.ask(
      'DelIXOOverGame',
      { ixo, gameId },
      10,
      reply => {
        if (reply?.code !== 0) {
          this.notifyHubedView('SsnList', 'NTError')
          return
        }
        this.overGames = this.overGames.filter(game => game.gameId !== gameId)
        this.newOverNum = countNew(this.overGames)
        this.notifyHubedView('SsnList', 'DeleteIXOGameDone')
        this.#notifyNewCount()
      },
      this,
    )
  }
}
type GameTurn = Pick<Session, 'gameId' | 'time' | 'round' | 'curUser'>

function mark<T extends { time: number }>(list: readonly T[], isNew: (entry: T) => boolean): Marked<T>[] {
  return newestFirst(list).map(entry => ({ ...entry, isNew: isNew(entry) ? 1 : 0 }))
}
const countNew = (list: readonly { isNew: 0 | 1 }[]) => list.filter(({ isNew }) => isNew).length

declare module '../../ui/app/data.ts' {
  interface AppData {
    /** The lobby of each game module. */
    ixos: { Pool: dataIXOGameSys }
  }
}
export const atStart = dataObject('ixos', {
  after: ['dataShowUsers'],
  create: data => ({ Pool: new dataIXOGameSys(data, 'Pool') }),
})
