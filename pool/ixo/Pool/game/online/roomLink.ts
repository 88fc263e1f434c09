import type { Handle } from '#host/types.ts'
import type { Answer, MsgVO, Success } from '#pool/nt/messages.ts'
import { tcpDataLink } from '#pool/nt/nt_tcplink.ts'
import type { AnyPush } from '#pool/nt/pushes.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { RoomPush } from '#protocol/push.ts'
import { room } from '#protocol/room.ts'
import type { MatchReply } from '../match.ts'

type Room = typeof room
type Name = keyof Room
/** `reply` is null when none has come in time. */
type OnReply<N extends Name> = (reply: Answer<Room[N]> | null) => void
export type RoomRecord = Success<Room['LoginIXOGame']>

/** Values of `gameState`. */
const GST_NONE = 0
const GST_LOGIN = 1
const GST_ONLINE = 3
const GST_BREAK = 4
const GST_RECONNECTING = 5
/** Logged in again, while the rounds are being brought up to date. */
export const GST_RECONNECTED = 6

/** Code of a login to a match that the server does not have. */
const NO_MATCH = -1
/** Seconds without a reply after which a connection counts as lost. */
const SILENCE = 10
/** Seconds for the first login, with all its retries. */
const LOGIN_LIMIT = 15

/** Time until the next try, after so many lost connections in a row, ms. */
const retryDelay = (drops: number) => (drops === 1 ? 0 : drops < 5 ? 2000 : 30_000)

export interface RoomListener {
  readonly gameId: string
  OnPushMsg(push: RoomPush): void
  /** Called when the connection was lost. The link tries to restore it. */
  OnLost(): void
  /** Called after a new login: fetches what was missed with `request`, then calls `resume`. */
  OnReconnected(record: RoomRecord): void
  /** Called instead when the server has no such match any more, as after a restored backup. The link stays down. */
  OnGone(reply: MatchReply): void
}

/**
 * The link of one match to its room server. It logs in again after every drop. Nothing leaves until the match has caught
 * up, so the server gets moves and round ends in order and without gaps.
 */
export class RoomLink {
  deadOut: 0 | 1 = 0
  gameState = GST_NONE
  /** Number of lost connections since the last login. */
  ntRetry = 0
  #link: tcpDataLink<Room> | null = null
  #retryTimer: Handle = 0
  /** Counts connections, so that an old one's time-outs are ignored. */
  #connection = 0
  #onLogin: OnReply<'LoginIXOGame'> | null = null
  /** Functions that send the requests that have no reply yet. */
  readonly #unanswered = new Set<() => void>()

  constructor(
    readonly data: AppData,
    readonly listener: RoomListener,
  ) {
    data.page.addEvent('retry', this.#retryNow, this)
  }

  get #form() {
    return this.data.appEnv.form
  }
  get isOnline() {
    return this.gameState === GST_ONLINE
  }

  /** Connects and logs in. `done` is called once. */
  open(address: string, done: OnReply<'LoginIXOGame'>) {
    this.#link = new tcpDataLink(this.data.appEnv, '', address, room)
    this.#link.setMsgHandler(this)
    this.gameState = GST_LOGIN
    this.#onLogin = this.#once(LOGIN_LIMIT, (reply: Answer<Room['LoginIXOGame']> | null) => {
      if (reply?.code !== 0) this.close()
      done(reply)
    })
    this.#link.connect()
  }
  /** Closes the link for good. */
  close() {
    this.deadOut = 1
    this.data.page.removeEvent('retry', this.#retryNow, this)
    this.#cancelRetry()
    this.#link?.disconnect()
  }
  /** Closes the link without a retry, for tests by hand. */
  break() {
    if (!this.isOnline) return
    this.gameState = GST_BREAK
    this.#connection++
    this.#link?.disconnect()
  }

  // ------------------------------------------------------------------------------------------------ requests

  /** Sends now, or not at all while the link is down. */
  send<N extends Name>(msg: N, fields: RequestOf<Room[N]>) {
    if (this.isOnline) this.request(msg, fields, () => {})
  }
  /** Sends again after each reconnect until the reply comes, or until `seconds` have passed; 0 is no limit. */
  ask<N extends Name>(msg: N, fields: RequestOf<Room[N]>, seconds: number, done: OnReply<N>) {
    const finish = this.#once(seconds, (reply: Answer<Room[N]> | null) => {
      this.#unanswered.delete(send)
      done(reply)
    })
    const send = () => this.request(msg, fields, finish)
    this.#unanswered.add(send)
    if (this.isOnline) send()
  }
  /** Sends on the present connection. Without a reply that connection is given up, and `done` is not called. */
  request<N extends Name>(msg: N, fields: RequestOf<Room[N]>, done: (reply: Answer<Room[N]>) => void) {
    const { userId, userToken: token } = this.data.main
    const connection = this.#connection
    const vo = { msg, userId: userId ?? '', token, ...fields } as MsgVO<Room, N>
    this.#link?.sendReq(
      vo,
      (_, reply) => {
        if (connection !== this.#connection) return
        if (typeof reply === 'object') done(reply)
        else this.OnNtEvent(-1)
      },
      this,
      SILENCE,
    )
  }
  /** Wraps `done` so that it runs once: with the reply, or with null when the time is up. */
  #once<R>(seconds: number, done: (reply: R | null) => void) {
    let isDone = false
    const finish = (reply: R | null) => {
      if (isDone || this.deadOut) return
      isDone = true
      this.#form.clearTimeout(timer)
      done(reply)
    }
    const timer = seconds && this.#form.setFrameout(seconds * 60, () => finish(null), this)
    return finish
  }

  // ---------------------------------------------------------------------------------------- logins and drops

  OnNTMsg(push: AnyPush) {
    if (push.unit === 'IXOGame') this.listener.OnPushMsg(push)
    else this.data.page.tqz.DBOut(`ERROR: can't find push msg-unit: ${push.unit}`)
  }
  OnNtEvent(event: 1 | -1) {
    if (this.deadOut) return
    this.#connection++
    this.#cancelRetry()
    if (event === 1) {
      this.#login()
      return
    }
    this.data.page.tqz.DBOut(`NT disconnected, retry count: ${this.ntRetry}`)
    if (this.gameState !== GST_LOGIN) {
      this.gameState = GST_BREAK
      this.listener.OnLost()
    }
    this.#retryTimer = this.#form.setTimeout(retryDelay(++this.ntRetry), this.retryNT, this)
  }
  /** Reconnects without a further wait. If that fails, the next waits are short again. */
  #retryNow() {
    if (!this.#retryTimer) return
    this.ntRetry = 0
    this.retryNT()
  }
  #cancelRetry() {
    this.#form.clearTimeout(this.#retryTimer)
    this.#retryTimer = 0
  }
  retryNT() {
    this.#cancelRetry()
    if (this.gameState === GST_BREAK) this.gameState = GST_RECONNECTING
    this.#link?.connect()
  }
  /** Logs in again on the same connection, which brings the match up to date. */
  resync() {
    if (!this.isOnline) return
    this.gameState = GST_RECONNECTING
    this.#login()
  }
  #login() {
    const { main, appEnv } = this.data
    const fields = {
      userId: main.userId ?? '',
      token: main.userToken,
      ixo: 'Pool',
      gameId: this.listener.gameId,
      clientInfo: appEnv.clientInfo,
    } as const
    this.request('LoginIXOGame', fields, reply => {
      if (this.gameState === GST_LOGIN) {
        if (reply.code === 0) this.resume()
        this.#onLogin?.(reply)
      } else if (reply.code === 0) {
        this.gameState = GST_RECONNECTED
        this.listener.OnReconnected(reply)
      } else if (reply.code === NO_MATCH) {
        // Not `close`, after which requests would never end: a result may still ask for earlier rounds.
        this.#connection++
        this.#link?.disconnect()
        this.listener.OnGone(reply)
      } else this.OnNtEvent(-1)
    })
  }
  /** Called when the match is up to date: sends what has waited, and before that what `first` sends. */
  resume(first?: () => void) {
    const waiting = [...this.#unanswered]
    this.gameState = GST_ONLINE
    this.ntRetry = 0
    first?.()
    for (const send of waiting) send()
  }
}
