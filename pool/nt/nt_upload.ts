import type { Callback, DataChannel, TQZFileObj } from '#host/types.ts'
import { BLOCK_BYTES } from '#protocol/upload.ts'
import { isGone } from '../data/hub/data_viewhub.ts'
import type { AppEnv } from '../ui/app/app_env.ts'
import { dataLink } from './nt_datalink.ts'

/** What becomes of an upload: blocks that have arrived, the name that the server gave, or "NTError". */
export type UploadReport =
  | [result: 'BlockACK', bytes: number]
  | [result: 'FileDone' | 'ResizeDone', name: string]
  | [result: 'NTError', none: undefined]

/** The caller sets these on the file that it uploads. */
export interface Upload extends TQZFileObj {
  func: Callback<object, UploadReport>
  funcObj: object
  /** What the file is for: avatar, album photo, picture in a chat, picture in a note, voice clip. */
  kind: 'avt' | 'wal' | 'cht' | 'nte' | 'wav'
}
/** A range of equivalent servers, of which one is picked at random. */
interface ServerInfo {
  start: number
  num: number
  port: number
}

/** Ticks */
const SECOND = 60
const IDLE = 30 * SECOND
/** An upload fails when the server is silent for this long. */
const TIMEOUT = 60 * SECOND

/** Connects when there is something to upload, and disconnects a while after the last one. */
export abstract class uploadLink<U extends Upload> extends dataLink {
  static readonly CLOSED = 0
  static readonly CONNECTING = 1
  static readonly CONNECTED = 2
  /** Connected, with nothing to upload. */
  static readonly IDLE = 3

  /** Uploads that have not been sent yet. */
  #queue: [reqId: string, upload: U][] = []
  /** Unfinished uploads by request id, in the order in which they were added. */
  readonly #pending = new Map<string, U>()
  #nextReqId = 1
  #curDC: DataChannel | null = null
  #timer = 0

  /** `svrOURL` holds "<i>" for the server's index and "<p>" for its port. */
  constructor(
    appEnv: AppEnv,
    linkName: string,
    readonly svrOURL: string,
    readonly svrInfo: ServerInfo,
  ) {
    super(appEnv, linkName, '')
  }

  /** Answer with which an upload is complete. */
  protected abstract readonly lastAnswer: 'FileDone' | 'ResizeDone'
  protected abstract packHead(channel: DataChannel, upload: U, reqId: string): void
  protected abstract sendTail(channel: DataChannel, upload: U, reqId: string): void

  protected add(upload: U) {
    const reqId = `REQ-${this.#nextReqId++}`
    this.#pending.set(reqId, upload)
    this.#queue.push([reqId, upload])
    if (this.state === uploadLink.IDLE) this.state = uploadLink.CONNECTED
    if (this.state === uploadLink.CLOSED) this.connect()
    else this.#flush()
    this.#setTimer(TIMEOUT, this.#failAll)
  }

  /** Withdraws an upload: it is not sent any more, and nobody is called back. Uncalled. */
  abortImage(upload: U) {
    this.#queue = this.#queue.filter(([, queued]) => queued !== upload)
    for (const [reqId, pending] of this.#pending) if (pending === upload) this.#pending.delete(reqId)
    if (this.state === uploadLink.CONNECTED) this.#idleIfDone()
  }
  #idleIfDone() {
    if (this.#pending.size) return
    this.state = uploadLink.IDLE
    this.#setTimer(IDLE, this.disconnect)
  }

  override connect() {
    this.disconnect()
    const { tqz } = this.appEnv.page
    const { start, num, port } = this.svrInfo
    const index = start + Math.floor(tqz.random() * num)
    this.setAddr(this.svrOURL.replace('<i>', String(index)).replace('<p>', String(index * 10 + port)))
    const channel = tqz.System.createDataChannel(this.linkName)
    channel.setEventHandler(event => this.#onEvent(channel, event), this)
    channel.setCallback(() => this.#onFrame(channel), this)
    this.#curDC = channel
    this.state = uploadLink.CONNECTING
    channel.connect(this.svrURL)
  }
  override disconnect() {
    super.disconnect()
    this.#curDC?.close()
    this.#curDC = null
    this.appEnv.form.clearTimeout(this.#timer)
  }

  #setTimer(ticks: number, then: () => void) {
    const { form } = this.appEnv
    form.clearTimeout(this.#timer)
    this.#timer = form.setFrameout(ticks, then, this)
  }

  #onEvent(channel: DataChannel, event: 1 | -1) {
    if (event === -1) {
      this.#failAll()
      return
    }
    const { userId, userToken } = this.appEnv.data.main
    this.state = uploadLink.CONNECTED
    channel.packStr('Login')
    channel.packStr(userId ?? '')
    channel.packStr(userToken)
    channel.send()
    this.#flush()
  }
  /** Fails all unfinished uploads. */
  #failAll() {
    this.disconnect()
    const lost = [...this.#pending.values()]
    this.#pending.clear()
    this.#queue = []
    for (const upload of lost) report(upload, 'NTError', undefined)
  }

  #flush() {
    const channel = this.#curDC
    if (!channel || this.state !== uploadLink.CONNECTED) return
    const queue = this.#queue
    this.#queue = []
    for (const [reqId, upload] of queue) this.#send(channel, upload, reqId)
  }
  #send(channel: DataChannel, upload: U, reqId: string) {
    const buf = new this.appEnv.page.tqz.TQZDataBuf()
    upload.loadToDataBuf(buf)
    this.packHead(channel, upload, reqId)
    channel.send()
    for (let at = 0; at < buf.bytes.length; at += BLOCK_BYTES) {
      const count = Math.min(BLOCK_BYTES, buf.bytes.length - at)
      channel.packStr('Block')
      channel.packStr(reqId)
      channel.packInt(count)
      channel.packBufData(buf, at, count)
      channel.send()
    }
    channel.packStr('End')
    channel.packStr(reqId)
    channel.send()
    this.sendTail(channel, upload, reqId)
  }

  #onFrame(channel: DataChannel) {
    const answer = channel.readStr()
    const reqId = channel.readStr()
    const upload = this.#pending.get(reqId)
    if (!upload) return
    this.#setTimer(TIMEOUT, this.#failAll)
    if (answer === 'BlockACK') report(upload, answer, channel.readInt())
    if (answer !== 'FileDone' && answer !== 'ResizeDone') return
    if (answer === this.lastAnswer) this.#pending.delete(reqId)
    this.#idleIfDone()
    report(upload, answer, channel.readStr())
  }
}

function report(upload: Upload, ...args: UploadReport) {
  if (!isGone(upload.funcObj)) upload.func.apply(upload.funcObj, args)
}
