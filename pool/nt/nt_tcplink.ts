import type { Callback, DataChannel, Handle } from '#host/types.ts'
import { type Messages, replyHead } from '#protocol/message.ts'
import { isGone } from '../data/hub/data_viewhub.ts'
import type { AppEnv } from '../ui/app/app_env.ts'
import type { Answer, MsgVO } from './messages.ts'
import { dataLink } from './nt_datalink.ts'
import { type AnyPush, checkPush } from './pushes.ts'

/** Ticks */
const SECOND = 60
const PING_EVERY = 30 * SECOND

const FRAME_PUSH = 0
const FRAME_REPLY = 1

/** How a request ended. "OfflineChk" means that no reply came in time; it is missing when the link was closed. */
type Outcome<M> = [result: 'DONE', reply: Answer<M>] | [result: 'NTError', why: 'OfflineChk' | undefined]

interface Request {
  msg: string
  reqId: string
  func: Callback<object, Outcome<never>>
  obj: object
  /** Seconds until the request fails; infinite when it has no time limit. */
  left: number
}
interface Queued {
  vo: object
  /** Missing when no reply is wanted. */
  request?: Request
}

/**
 * A link for requests, replies and pushes. Requests made before it is connected are queued.
 * `M` are the messages that its server knows.
 */
export class tcpDataLink<M extends Messages> extends dataLink<AnyPush> {
  static readonly IDLE = 0
  static readonly CONNECTING = 1
  static readonly CONNECTED = 2
  static readonly CLOSED = -1

  /** Messages that have not been sent yet. */
  msgBuf: Queued[] = []
  readonly pendingReqs = new Map<string, Request>()
  nextReqId = 1
  curDC: DataChannel | null = null
  #sweep: Handle = 0
  #ping: Handle = 0

  constructor(
    appEnv: AppEnv,
    linkName: string,
    svrURL: string,
    readonly messages: M,
  ) {
    super(appEnv, linkName, svrURL)
  }

  override connect() {
    this.#close()
    const { page, form } = this.appEnv
    if (page.isDemoStageMode) return
    this.#sweep ||= form.setFrameout(SECOND, this.offlineChk, this)
    const channel = page.tqz.System.createDataChannel()
    channel.setEventHandler(this.#onEvent, this)
    channel.setCallback(() => this.#onFrame(channel), this)
    this.state = tcpDataLink.CONNECTING
    this.curDC = channel
    channel.connect(this.svrURL)
  }

  /** Closes until the next `connect`: everything that waits for a reply fails on the next tick. */
  override disconnect() {
    this.#close()
    this.appEnv.form.setFrameout(0, this.#failIfClosed, this)
  }

  #close() {
    const { form } = this.appEnv
    this.state = tcpDataLink.CLOSED
    this.curDC?.close()
    this.curDC = null
    form.clearTimeout(this.#ping)
  }

  /** A message without a reply. */
  sendMsg<N extends keyof M & string>(vo: MsgVO<M, N>) {
    this.msgBuf.push({ vo })
    this.#flush()
  }

  /** Asks the server. `func` is called once with the result; 0 seconds is no limit. */
  sendReq<N extends keyof M & string, T extends object>(
    vo: MsgVO<M, N>,
    func: Callback<T, Outcome<M[N]>>,
    obj: T,
    seconds = 0,
  ) {
    const queued = this.#request(vo, func, obj, seconds)
    this.msgBuf.push(queued)
    this.#flush()
    return queued
  }
  /** Cancels a request by what `sendReq` returned: it is not sent any more, and nobody is called back. Uncalled. */
  abortMsg({ request }: Queued) {
    if (request) this.pendingReqs.delete(request.reqId)
  }

  /**
   * Like `sendReq`, but puts the request at the head of the queue. With `once` it does nothing while the same request
   * is there.
   */
  sendReq1st<N extends keyof M & string, T extends object>(
    vo: MsgVO<M, N>,
    func: Callback<T, Outcome<M[N]>>,
    obj: T,
    seconds: number,
    once?: 0 | 1,
  ) {
    const first = this.msgBuf[0]?.request
    if (once && first?.msg === vo.msg && first.left < Number.POSITIVE_INFINITY) return
    this.msgBuf.unshift(this.#request(vo, func, obj, seconds))
    this.#flush()
  }

  #request(vo: { msg: string }, func: unknown, obj: object, seconds: number): Queued {
    const reqId = `REQ${this.nextReqId++}`
    const request: Request = {
      msg: vo.msg,
      reqId,
      func: func as Request['func'],
      obj,
      // One more, because the first check of the time limits may come less than a second from now.
      left: seconds > 0 ? seconds + 1 : Number.POSITIVE_INFINITY,
    }
    this.pendingReqs.set(reqId, request)
    if (!this.#sweep && this.state !== tcpDataLink.CLOSED)
      this.#sweep = this.appEnv.form.setFrameout(SECOND, this.offlineChk, this)
    return { vo: { ...vo, reqId }, request }
  }

  #flush() {
    if (this.state === tcpDataLink.CLOSED) this.#failIfClosed()
    while (this.state === tcpDataLink.CONNECTED && this.curDC) {
      const queued = this.msgBuf.shift()
      if (!queued) return
      const { vo, request } = queued
      if (request && !this.pendingReqs.has(request.reqId)) continue
      this.curDC.packInt(FRAME_PUSH)
      this.curDC.packJSON(vo)
      this.curDC.send()
    }
  }

  #failIfClosed() {
    if (this.state !== tcpDataLink.CLOSED) return
    this.msgBuf = this.msgBuf.filter(({ request }) => !request)
    for (const request of [...this.pendingReqs.values()]) this.#end(request, 'NTError', undefined)
  }

  #end(request: Request, ...outcome: Outcome<never>) {
    if (!this.pendingReqs.delete(request.reqId)) return
    if (!isGone(request.obj)) request.func.apply(request.obj, outcome)
  }

  /** Every second: fails requests that have timed out. Counts ticks, so a changed clock does not affect it. */
  offlineChk() {
    this.#sweep = 0
    if (this.pendingReqs.size || this.msgBuf.length)
      this.#sweep = this.appEnv.form.setFrameout(SECOND, this.offlineChk, this)
    for (const request of [...this.pendingReqs.values()])
      if (--request.left <= 0) this.#end(request, 'NTError', 'OfflineChk')
  }

  #onEvent(event: 1 | -1) {
    const { form } = this.appEnv
    form.clearTimeout(this.#ping)
    if (event === 1) {
      this.state = tcpDataLink.CONNECTED
      this.#ping = form.setFrameout(PING_EVERY, this.doPing, this)
      this.msgHandler?.OnNtEvent(1)
      this.#flush()
      return
    }
    this.state = tcpDataLink.IDLE
    this.curDC = null
    // Requests without a timeout are dropped: their callers send them again.
    this.msgBuf = this.msgBuf.filter(({ request }) => {
      if (request?.left !== Number.POSITIVE_INFINITY) return request
      this.pendingReqs.delete(request.reqId)
      return false
    })
    this.msgHandler?.OnNtEvent(-1)
  }

  doPing() {
    this.#ping = this.appEnv.form.setFrameout(PING_EVERY, this.doPing, this)
    this.curDC?.ping(0)
  }

  #onFrame(channel: DataChannel) {
    const kind = channel.readInt()
    if (kind === FRAME_PUSH) this.#onPush(channel.readJSON())
    else if (kind === FRAME_REPLY) {
      const request = this.pendingReqs.get(channel.readStr())
      if (request) this.#onReply(request, channel.readJSON())
    }
  }

  #onPush(record: unknown) {
    let push: AnyPush
    try {
      push = checkPush(record)
    } catch (error) {
      this.appEnv.page.tqz.DBOut(`push: ${(error as Error).message}`)
      return
    }
    this.msgHandler?.OnNTMsg(push)
  }

  /** A reply that cannot be used counts as none. */
  #onReply(request: Request, record: unknown) {
    let reply: Answer<never>
    try {
      const head = replyHead(record, request.msg)
      const fields =
        head.code < 0
          ? { ...(record as object), ...head }
          : (this.messages[request.msg]!.reply(record, request.msg) as object)
      reply = { ...head, ...fields } as Answer<never>
    } catch (error) {
      this.appEnv.page.tqz.DBOut(`reply to ${request.msg}: ${(error as Error).message}`)
      this.#end(request, 'NTError', undefined)
      return
    }
    this.#end(request, 'DONE', reply)
  }
}
