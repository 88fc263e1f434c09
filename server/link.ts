import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { decodeFrame, encodeFrame, type Field, MAX_BINARY_FRAME } from '#protocol/frame.ts'
import type { Role } from './settings.ts'

/** Token bucket of a link: messages a second, and burst size. */
const RATE = 200
const BURST = 2000
const MAX_QUEUED = 5000
/** Characters of a reply that count as one more message: what is large takes long to make. */
const CHARS_PER_TOKEN = 20_000
/** The same for text that comes in and has to be parsed, after and before the login. */
const PARSED_PER_TOKEN = { player: 500, anonymous: 40 }
/** No request that is allowed without a login is longer. */
const MAX_ANONYMOUS_SIZE = 16 * 1024
/** With so many characters and bytes waiting, no more are read until there is room. */
const MAX_QUEUED_SIZE = 2 << 20
/** Bytes of replies that a client does not fetch. */
const MAX_UNSENT_BYTES = 32 << 20

/** Ping interval and idle timeout, in real ms. */
const heartbeat = (role: Role) =>
  role === 'room' ? { ping: 10_000, timeout: 25_000 } : { ping: 30_000, timeout: 75_000 }

/** One WebSocket of one role. Its messages are handled one after the other, in order. */
export class Link {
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
  readonly #queue: (string | Uint8Array)[] = []
  #queuedSize = 0
  #tokens = BURST
  #refillTime: number
  #busy = false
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
    readonly now: () => number,
  ) {
    this.#refillTime = now()
    socket.on('message', (data: Buffer, isBinary: boolean) =>
      this.#receive(isBinary ? data : data.toString()),
    )
    socket.on('pong', () => {
      this.#lastReceived = performance.now()
    })
    // Too large or broken messages: the socket closes itself with the fitting status.
    socket.on('error', () => {})
    socket.on('close', () => {
      clearTimeout(this.#retry)
      this.#queue.length = 0
      this.onClose()
    })
  }

  get open(): boolean {
    return this.socket.readyState === this.socket.OPEN
  }

  send(fields: readonly Field[]) {
    if (!this.open) return
    if (this.socket.bufferedAmount > MAX_UNSENT_BYTES) return this.socket.terminate()
    const frame = encodeFrame(fields)
    this.#tokens -= Math.floor(frame.length / CHARS_PER_TOKEN)
    this.socket.send(frame)
  }

  close(status = 1000) {
    // A paused socket would never read the client's close frame.
    if (this.socket.isPaused) this.socket.resume()
    this.socket.close(status)
  }

  /** Pings when it is time, and terminates a link that has timed out. */
  watch(now: number) {
    this.onWatch()
    const { ping, timeout } = heartbeat(this.role)
    if (now - this.#lastReceived > timeout) this.socket.terminate()
    else if (now - this.#lastPing >= ping && this.open) {
      this.#lastPing = now
      this.socket.ping()
    }
  }

  #receive(message: string | Uint8Array) {
    this.#lastReceived = performance.now()
    if (!this.open) return
    if (typeof message !== 'string' && message.length > MAX_BINARY_FRAME) return this.close(1009)
    this.#queuedSize += message.length
    this.#queue.push(message)
    if (this.#queue.length > MAX_QUEUED) {
      this.#queue.length = 0
      return this.close(1008)
    }
    if (this.#queuedSize > MAX_QUEUED_SIZE) this.socket.pause()
    this.#drainQueue()
  }

  #drainQueue() {
    while (!this.#busy && this.open && this.#queue.length > 0) {
      if (!this.#takeToken()) {
        this.#retry ??= setTimeout(() => {
          this.#retry = undefined
          this.#drainQueue()
        }, 50)
        return
      }
      const message = this.#queue.shift()!
      this.#queuedSize -= message.length
      if (this.socket.isPaused && this.#queuedSize <= MAX_QUEUED_SIZE) this.socket.resume()
      if (!this.player && message.length > MAX_ANONYMOUS_SIZE) return this.close(1009)
      if (typeof message === 'string')
        this.#tokens -= Math.floor(message.length / PARSED_PER_TOKEN[this.player ? 'player' : 'anonymous'])
      let done: void | Promise<void>
      try {
        const fields = decodeFrame(message)
        // An empty frame is the client's ping.
        done = fields.length > 0 ? this.onFrame(fields) : undefined
      } catch {
        return this.close(1007)
      }
      if (done) {
        this.#busy = true
        const next = () => {
          this.#busy = false
          this.#drainQueue()
        }
        done.then(next, () => this.close(1007))
      }
    }
  }

  #takeToken(): boolean {
    const now = this.now()
    this.#tokens = Math.min(BURST, this.#tokens + (Math.max(0, now - this.#refillTime) * RATE) / 1000)
    this.#refillTime = now
    if (this.#tokens < 1) return false
    this.#tokens--
    return true
  }
}

const hostPattern = /^(\[[0-9a-f:.]+\]|[a-z0-9]([a-z0-9.-]*[a-z0-9])?)(:\d{1,5})?$/i

/** The host by which a request came, or nothing when its header is none. */
export function hostOf(request: IncomingMessage): string | undefined {
  const host = request.headers.host ?? ''
  return host.length <= 255 && hostPattern.test(host) ? host : undefined
}
