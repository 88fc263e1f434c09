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

/** Whoever uploads a file hangs these on it. */
export interface Upload extends TQZFileObj {
  func: Callback<object, UploadReport>
  funcObj: object
  /** What it is for. */
  kind: 'avt' | 'wal' | 'cht' | 'nte' | 'wav'
}
/** Address of one of several like servers. */
interface ServerInfo {
  start: number
  num: number
  port: number
}

/** Ticks */
const SECOND = 60
const IDLE = 30 * SECOND
/** Without a sign from the server for so long, an upload has failed. */
const PATIENCE = 60 * SECOND

/** Connects when there is something to upload, and leaves a while after the last one. */
export abstract class uploadLink<U extends Upload> extends dataLink {
  static readonly CLOSED = 0
  static readonly CONNECTING = 1
  static readonly CONNECTED = 2
  /** Up, with nothing to do. */
  static readonly IDLE = 3

  /** Not sent yet. */
  #queue: string[] = []
  /** By request id, in order. */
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
    this.#queue.push(reqId)
    if (this.state === uploadLink.IDLE) this.state = uploadLink.CONNECTED
    if (this.state === uploadLink.CLOSED) this.connect()
    else this.#flush()
    this.#wait(PATIENCE, this.#lose)
  }

  override connect() {
    this.disconnect()
    const { tqz } = this.appEnv.page
    const { start, num, port } = this.svrInfo
    const index = start + Math.floor(tqz.random() * num)
    this.setAddr(this.svrOURL.replace('<i>', String(index)).replace('<p>', String(index * 10 + port)))
    const channel = tqz.System.createDataChannel(this.linkName)
    channel.setEventHandler(this.#onEvent, this)
    channel.setCallback(this.#onFrame, this)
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

  #wait(ticks: number, then: () => void) {
    const { form } = this.appEnv
    form.clearTimeout(this.#timer)
    this.#timer = form.setFrameout(ticks, then, this)
  }

  #onEvent(event: 1 | -1) {
    if (event === -1) {
      this.#lose()
      return
    }
    const { userId, userToken } = this.appEnv.data.main
    const channel = this.#curDC!
    this.state = uploadLink.CONNECTED
    channel.packStr('Login')
    channel.packStr(userId ?? '')
    channel.packStr(userToken)
    channel.send()
    this.#flush()
  }
  /** Whatever is not complete has failed. */
  #lose() {
    this.disconnect()
    const lost = [...this.#pending.values()]
    this.#pending.clear()
    this.#queue = []
    for (const upload of lost) tell(upload, 'NTError', undefined)
  }

  #flush() {
    if (this.state !== uploadLink.CONNECTED) return
    const queue = this.#queue
    this.#queue = []
    for (const reqId of queue) this.#send(this.#curDC!, this.#pending.get(reqId)!, reqId)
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

  #onFrame() {
    const channel = this.#curDC!
    const answer = channel.readStr()
    const reqId = channel.readStr()
    const upload = this.#pending.get(reqId)
    if (!upload) return
    this.#wait(PATIENCE, this.#lose)
    if (answer === 'BlockACK') tell(upload, answer, channel.readInt())
    if (answer !== 'FileDone' && answer !== 'ResizeDone') return
    if (answer === this.lastAnswer) this.#pending.delete(reqId)
    if (!this.#pending.size) {
      this.state = uploadLink.IDLE
      this.#wait(IDLE, this.disconnect)
    }
    tell(upload, answer, channel.readStr())
  }
}

function tell(upload: Upload, ...report: UploadReport) {
  if (!isGone(upload.funcObj)) upload.func.apply(upload.funcObj, report)
}
