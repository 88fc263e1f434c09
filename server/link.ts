import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { decodeFrame, encodeFrame, type Field, MAX_BINARY_FRAME } from '#protocol/frame.ts'
import type { ServerContext } from './context.ts'
import type { Holder } from './heldBytes.ts'
import type { Role } from './settings.ts'

/** Token bucket of a link: messages a second, and burst size. */
const RATE = 200
const BURST = 2000
const MAX_QUEUED = 5000
/** No request that is allowed without a login is longer. */
const MAX_ANONYMOUS_SIZE = 16 * 1024
/** With so many bytes waiting, no more are read until there is room. */
const MAX_QUEUED_SIZE = 1 << 20
/** What a message in the queue takes beside its text. */
const MESSAGE_OVERHEAD = 64
/** Bytes that a client has not fetched: above the first limit no further message is handled, above the second it ends. */
const UNSENT = { wait: 1 << 20, end: 16 << 20 }
/** Until a link that has to wait looks again, ms. */
const RETRY = 50

/** Ping interval and idle timeout, in real ms. */
const heartbeat = (role: Role) =>
  role === 'room' ? { ping: 10_000, timeout: 25_000 } : { ping: 30_000, timeout: 75_000 }

/** One WebSocket of one role. Its messages are handled one after the other, in order. */
export class Link implements Holder {
  /** The player who has logged in here; "" before. */
  player = ''
  token = ''
  /** The match that a room link is in. */
  gameId = ''
  /** Handles one frame; a promise holds back the next one. */
  onFrame: (fields: Field[]) => void | Promise<void> = () => {}
  onClose = () => {}
  /** Runs every few seconds. */
  onWatch = () => {}
  /** Bytes of a running upload. */
  uploadSize = 0
  readonly #queue: (string | Uint8Array)[] = []
  #queuedSize = 0
  /** Bytes that have come and belong to no whole message yet. */
  #partSize = 0
  #tokens = BURST
  #refillTime: number
  /** A message waits for its turn, is being handled, or has to wait longer. */
  #isBusy = false
  #isClosed = false
  #ping: Buffer | undefined
  #retry: NodeJS.Timeout | undefined
  #lastReceived = performance.now()
  #lastPing = performance.now()

  constructor(
    readonly socket: WebSocket,
    readonly role: Role,
    /** Host name, and port where there is one, by which the client got here. */
    readonly host: string,
    /** Whether the role stood in the address's path. */
    readonly byPath: boolean,
    readonly ip: string,
    readonly languages: string,
    readonly server: Pick<ServerContext, 'now' | 'mainThread' | 'heldBytes'>,
  ) {
    this.#refillTime = server.now()
    socket.on('message', (data: Buffer, isBinary: boolean) => {
      this.#partSize -= frameSize(data.length)
      this.#receive(isBinary ? data : data.toString())
    })
    socket.on('ping', (data: Buffer) => {
      this.#partSize -= frameSize(data.length)
      this.#answerPing(data)
    })
    socket.on('pong', (data: Buffer) => {
      this.#partSize -= frameSize(data.length)
      this.#lastReceived = performance.now()
    })
    // Too large or broken messages: the socket closes itself with the fitting status.
    socket.on('error', () => {})
    socket.on('close', () => {
      clearTimeout(this.#retry)
      this.#isClosed = true
      // What was sent before the end counts.
      if (!this.#isBusy || this.#retry) this.#end()
    })
  }

  get open(): boolean {
    return this.socket.readyState === this.socket.OPEN
  }

  /** Bytes have come from the network; they are a whole message later, or never. */
  received(bytes: number) {
    this.#partSize += bytes
    this.server.heldBytes.grow(this.ip, bytes)
  }

  heldBytes(): number {
    return this.#partSize + this.#queuedSize + this.uploadSize + this.socket.bufferedAmount
  }

  terminate() {
    this.#drop()
    this.socket.terminate()
  }

  send(fields: readonly Field[]) {
    this.sendFrame(encodeFrame(fields))
  }

  sendFrame(frame: string | Uint8Array) {
    if (!this.open) return
    if (this.socket.bufferedAmount > UNSENT.end) return this.terminate()
    this.socket.send(frame)
    this.server.heldBytes.grow(this.ip, frame.length)
  }

  /** Refuses what still waits. */
  close(status = 1000) {
    this.#drop()
    // A paused socket would never read the client's close frame.
    if (this.socket.isPaused) this.socket.resume()
    this.socket.close(status)
  }

  /** Pings when it is time, and terminates a link that has timed out. */
  watch(now: number) {
    this.onWatch()
    const { ping, timeout } = heartbeat(this.role)
    if (now - this.#lastReceived > timeout) this.terminate()
    else if (now - this.#lastPing >= ping && this.open) {
      this.#lastPing = now
      this.socket.ping()
    }
  }

  /** Of several pings only the newest one needs an answer. */
  #answerPing(data: Buffer) {
    this.#lastReceived = performance.now()
    const isWaiting = this.#ping !== undefined
    this.#ping = data
    if (isWaiting) return
    this.server.mainThread.share(this.ip, this.player, () => {
      if (this.open) this.socket.pong(this.#ping)
      this.#ping = undefined
    })
  }

  #receive(message: string | Uint8Array) {
    this.#lastReceived = performance.now()
    if (!this.open) return
    if (typeof message !== 'string' && message.length > MAX_BINARY_FRAME) return this.close(1009)
    this.#queuedSize += message.length + MESSAGE_OVERHEAD
    this.#queue.push(message)
    if (this.#queue.length > MAX_QUEUED) return this.close(1008)
    if (this.#queuedSize > MAX_QUEUED_SIZE) this.socket.pause()
    if (!this.#isBusy) this.#wait()
  }

  /** Waits until the next message may be handled. */
  readonly #wait = () => {
    this.#isBusy = true
    this.#retry = undefined
    const isReady = this.#hasToken() && this.socket.bufferedAmount <= UNSENT.wait
    if (isReady) this.server.mainThread.share(this.ip, this.player, this.#handleNext)
    else if (this.#isClosed) this.#end()
    else this.#retry = setTimeout(this.#wait, RETRY)
  }

  readonly #handleNext = () => {
    const message = this.#queue.shift()
    if (message === undefined) return this.#goOn()
    this.#tokens--
    this.#queuedSize -= message.length + MESSAGE_OVERHEAD
    if (this.socket.isPaused && this.#queuedSize <= MAX_QUEUED_SIZE) this.socket.resume()
    if (!this.player && message.length > MAX_ANONYMOUS_SIZE) this.close(1009)
    if (!this.open && !this.#isClosed) return this.#goOn()
    const done = this.#handle(message)
    if (!done) return this.#goOn()
    done.then(this.#goOn, () => {
      this.close(1007)
      this.#goOn()
    })
  }

  #handle(message: string | Uint8Array): void | Promise<void> {
    try {
      const fields = decodeFrame(message)
      // An empty frame is the client's ping.
      return fields.length > 0 ? this.onFrame(fields) : undefined
    } catch {
      this.close(1007)
    }
  }

  readonly #goOn = () => {
    this.#isBusy = false
    if (this.#queue.length > 0) this.#wait()
    else if (this.#isClosed) this.#end()
  }

  #drop() {
    this.#queue.length = 0
    this.#queuedSize = 0
  }

  #end() {
    this.#drop()
    this.onClose()
  }

  #hasToken(): boolean {
    const now = this.server.now()
    this.#tokens = Math.min(BURST, this.#tokens + (Math.max(0, now - this.#refillTime) * RATE) / 1000)
    this.#refillTime = now
    return this.#tokens >= 1
  }
}

/** A client's message with its head, as it came from the network. */
const frameSize = (length: number) => length + (length < 126 ? 6 : length < 65_536 ? 8 : 14)

const hostPattern = /^(\[[0-9a-f:.]+\]|[a-z0-9]([a-z0-9.-]*[a-z0-9])?)(:\d{1,5})?$/i

/** The host by which a request came, or nothing when its header is none. */
export function hostOf(request: IncomingMessage): string | undefined {
  const host = request.headers.host ?? ''
  return host.length <= 255 && hostPattern.test(host) ? host : undefined
}
