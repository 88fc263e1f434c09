import type { Callback } from '#host/types.ts'
import { CODE } from '#protocol/message.ts'
import type { InviteRule } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Question, Refusal, Success } from '../../nt/messages.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub, isGone } from '../hub/data_viewhub.ts'
import { RELATION } from '../users/dataUserInfo.ts'
import type { LobbyTopics } from './dataIXOGameSys.ts'

type Name = keyof UserMessages & string
export type ReplyTo<N extends Name> = Answer<UserMessages[N]>
export type ContestOutcome<N extends Name> =
  [msg: 'DONE', reply: ReplyTo<N>] | [msg: 'NTError', reply: Refusal]
export type ScoreReply = Success<UserMessages['GetOfflineScore']>
type ScoreOutcome = [result: 'Done', reply: ScoreReply] | [result: 'NoUser' | 'NTError', reply: null]

/** Seconds */
const TIMEOUT = 10
/** Players on the score board of a stage. */
const MAX_RANKED = 50
const INVITE_EVENTS = {
  InviteIXO: 'GameInvite',
  AcceptIXOInvite: 'AcceptGameInvite',
  RejectIXOInvite: 'RejectGameInvite',
  CancelIXOInvite: 'CancelGameInvite',
} as const

/** The requests that other screens send through the lobby: invitations, prize contests and the stages' score board. */
export abstract class LobbyRequests extends dataViewHub<LobbyTopics> {
  /** The score board of each stage that has been asked for. It is kept while the page lives. */
  readonly gameScoreHash = new Map<string, ScoreReply>()
  /** The users whose scores are asked for; fixed by the first request. */
  rankUsers: string[] | null = null

  constructor(
    readonly data: AppData,
    /** Code name of the game module. */
    readonly ixoCodeName: 'Pool',
  ) {
    super(data.page)
  }
  abstract deleteInviteGame(inviter: string): void

  /** What callers get as a refusal when no reply has come. */
  get offlineReply(): Refusal {
    return { code: CODE.serverError, info: this.data.appEnv.cssLib.txt.error.没有连接 }
  }

  // ------------------------------------------------------------------------------------------------ invitations

  /**
   * Invites a user. `bidGem` buys a place in a full queue of invitations; the refusal -3 names the price in `minGem`.
   */
  NT_SendInvite<T extends object>(
    to: string,
    text: string,
    rule: InviteRule,
    bidGem: number,
    func?: Callback<T, [reply: ReplyTo<'InviteIXO'>]>,
    obj?: T,
  ) {
    const fields = { ixo: this.ixoCodeName, to, text, rule, bidGem }
    this.#askInvite('InviteIXO', fields, bound(func, obj))
  }
  NT_AcceptInvite<T extends object>(
    frm: string,
    func?: Callback<T, [reply: ReplyTo<'AcceptIXOInvite'>]>,
    obj?: T,
  ) {
    this.#askInvite('AcceptIXOInvite', { ixo: this.ixoCodeName, frm }, reply => {
      bound(func, obj)(reply)
      this.deleteInviteGame(frm)
    })
  }
  NT_RejectInvite<T extends object>(
    frm: string,
    func?: Callback<T, [reply: ReplyTo<'RejectIXOInvite'>]>,
    obj?: T,
  ) {
    this.#askInvite('RejectIXOInvite', { ixo: this.ixoCodeName, frm }, bound(func, obj))
  }
  NT_CancelInvite<T extends object>(
    to: string,
    func?: Callback<T, [reply: ReplyTo<'CancelIXOInvite'>]>,
    obj?: T,
  ) {
    this.#askInvite('CancelIXOInvite', { ixo: this.ixoCodeName, to }, bound(func, obj))
  }
  #askInvite<N extends keyof typeof INVITE_EVENTS>(
    msg: N,
    fields: Question<N>,
    done: (reply: ReplyTo<N>) => void,
  ) {
    const { main, appEnv } = this.data
    const failure = this.offlineReply
    if (main.loginOK && (msg === 'InviteIXO' || msg === 'AcceptIXOInvite'))
      failure.info = appEnv.cssLib.txt.error.网络错误
    const answered = (reply: ReplyTo<N> | null) => {
      if (reply?.code === 0) appEnv.createUserFBLogVO(INVITE_EVENTS[msg])
      done(reply ?? failure)
    }
    main.ask(msg, fields, TIMEOUT, answered, this)
  }

  // --------------------------------------------------------------------------------------------- prize contests

  /** Asks in which contests the player has taken part. */
  NT_LoginDPA<T extends object>(func?: Callback<T, ContestOutcome<'LoginDPA'>>, obj?: T) {
    const fields = { ixo: this.ixoCodeName, clientInfo: this.data.appEnv.clientInfo }
    this.#askContest('LoginDPA', fields, bound(func, obj))
  }
  /** Asks for a contest; without `gameTag`, for the period's current one. */
  NT_GetDPAGame<T extends object>(
    gameTag: string | null,
    gameType: string,
    func?: Callback<T, ContestOutcome<'GetDPAGame'>>,
    obj?: T,
  ) {
    const fields = { ixo: this.ixoCodeName, gameTag: gameTag ?? undefined, gameType }
    this.#askContest('GetDPAGame', fields, bound(func, obj))
  }
  /** Asks for the ranks in the last contest that has ended. The refusal -3 means that there was none. */
  NT_GetLastDPAGame<T extends object>(
    gameType: string,
    func?: Callback<T, ContestOutcome<'GetLastDPAGame'>>,
    obj?: T,
  ) {
    this.#askContest('GetLastDPAGame', { ixo: this.ixoCodeName, gameType }, bound(func, obj))
  }
  NT_StartDPAGame<T extends object>(
    gameTag: string,
    func?: Callback<T, ContestOutcome<'StartDPAGame'>>,
    obj?: T,
  ) {
    this.#askContest('StartDPAGame', { ixo: this.ixoCodeName, gameTag }, bound(func, obj))
  }
  #askContest<N extends Name>(msg: N, fields: Question<N>, done: (...outcome: ContestOutcome<N>) => void) {
    const answered = (reply: ReplyTo<N> | null) =>
      reply ? done('DONE', reply) : done('NTError', this.offlineReply)
    this.data.main.ask(msg, fields, TIMEOUT, answered, this)
  }

  // ------------------------------------------------------------------------------------------------ score board

  NT_SetOfflineScore(game: string, score: number, star: number) {
    const fields = { game, score, star }
    this.data.main.ask('SetOfflineScore', fields, TIMEOUT, () => {}, this)
  }
  /** The best scores of the player's friends on a stage. */
  NT_GetOfflineScore<T extends object>(game: string, func?: Callback<T, ScoreOutcome>, obj?: T) {
    const { main, appEnv } = this.data
    const done = bound(func, obj)
    const known = this.gameScoreHash.get(game)
    if (known) appEnv.form.setTimeout(10, () => done('Done', known), this)
    else if (!main.userId) done('NoUser', null)
    else if (!main.loginOK) done('NTError', null)
    else {
      this.rankUsers ??= this.#closestPlayers()
      const answered = (reply: ReplyTo<'GetOfflineScore'> | null) => {
        if (reply?.code !== 0) return done('NTError', null)
        this.gameScoreHash.set(reply.game, reply)
        done('Done', reply)
      }
      main.ask('GetOfflineScore', { game, users: this.rankUsers }, TIMEOUT, answered, this)
    }
  }
  /** Friends first, then those whom the player follows, then his fans. */
  #closestPlayers() {
    const { bdys } = this.data
    bdys.load()
    const others = [...bdys.likeList.list, ...bdys.fansList.list].filter(
      ({ userInfo }) => userInfo.relation !== RELATION.FRIENDS,
    )
    return [...bdys.bdysList.list, ...others].slice(0, MAX_RANKED).map(({ userInfo }) => userInfo.userId)
  }
}

/** An optional callback as a plain function. It does nothing once its object has been released. */
function bound<T extends object, A extends unknown[]>(func: Callback<T, A> | undefined, obj: T | undefined) {
  return (...args: A) => {
    if (func && !(obj && isGone(obj))) Reflect.apply(func, obj, args)
  }
}
