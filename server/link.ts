import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { decodeFrame, encodeFrame, type Field, MAX_BINARY_FRAME } from '#protocol/frame.ts'
import type { Role } from './settings.ts'

/** Messages a second that a link may send in the long run, and at once. */
const RATE = 200
const BURST = 2000
const WAITING = 5000
/** Characters of a reply that count as one more message: what is large takes long to make. */
const LARGE = 20_000
/** With so many characters and bytes waiting, no more are read until there is room. */
const WAITING_SIZE = 2 << 20
/** Bytes of replies that a client does not fetch. */
const UNREAD = 32 << 20

/** Real ms between pings, and after which silence a link is cut. */
const patience = (role: Role) =>
  role === 'room' ? { ping: 10_000, cut: 25_000 } : { ping: 30_000, cut: 75_000 }

/** One WebSocket of one role. Its messages are dealt with one after the other, in order. */
export class Link {
  /** The player who has logged in here; "" before. */
  player = ''
  token = ''
  /** The match that a room link is in. */
  gameId = ''
  /** Deals with one frame; a promise holds back the next one. */
  onFrame: (fields: Field[]) => void | Promise<void> = () => {}
  onClose = () => {}
  /** Runs every few seconds. */
  onWatch = () => {}
  readonly #waiting: (string | Uint8Array)[] = []
  #waitingSize = 0
  #budget = BURST
  #budgetTime: number
  #busy = false
  #retry: NodeJS.Timeout | undefined
  #heard = performance.now()
  #pinged = performance.now()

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
    this.#budgetTime = now()
    socket.on('message', (data: Buffer, isBinary: boolean) =>
      this.#receive(isBinary ? data : data.toString()),
    )
    socket.on('pong', () => {
      this.#heard = performance.now()
    })
    // Too large or broken messages: the socket closes itself with the fitting status.
    socket.on('error', () => {})
    socket.on('close', () => {
      clearTimeout(this.#retry)
      this.#waiting.length = 0
      this.onClose()
    })
  }

  get open(): boolean {
    return this.socket.readyState === this.socket.OPEN
  }

  send(fields: readonly Field[]) {
    if (!this.open) return
    if (this.socket.bufferedAmount > UNREAD) return this.socket.terminate()
    const frame = encodeFrame(fields)
    this.#budget -= Math.floor(frame.length / LARGE)
    this.socket.send(frame)
  }

  close(status = 1000) {
    // Without reading, the client's goodbye would not be heard.
    if (this.socket.isPaused) this.socket.resume()
    this.socket.close(status)
  }

  /** Asks for a sign of life when it is time, and cuts a link that gives none. */
  watch(now: number) {
    this.onWatch()
    const { ping, cut } = patience(this.role)
    if (now - this.#heard > cut) this.socket.terminate()
    else if (now - this.#pinged >= ping && this.open) {
      this.#pinged = now
      this.socket.ping()
    }
  }

  #receive(message: string | Uint8Array) {
    this.#heard = performance.now()
    if (!this.open) return
    if (typeof message !== 'string' && message.length > MAX_BINARY_FRAME) return this.close(1009)
    this.#waitingSize += message.length
    this.#waiting.push(message)
    if (this.#waiting.length > WAITING) {
      this.#waiting.length = 0
      return this.close(1008)
    }
    if (this.#waitingSize > WAITING_SIZE) this.socket.pause()
    this.#work()
  }

  #work() {
    while (!this.#busy && this.open && this.#waiting.length > 0) {
      if (!this.#spend()) {
        this.#retry ??= setTimeout(() => {
          this.#retry = undefined
          this.#work()
        }, 50)
        return
      }
      const message = this.#waiting.shift()!
      this.#waitingSize -= message.length
      if (this.socket.isPaused && this.#waitingSize <= WAITING_SIZE) this.socket.resume()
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
          this.#work()
        }
        done.then(next, () => this.close(1007))
      }
    }
  }

  #spend(): boolean {
    const now = this.now()
    this.#budget = Math.min(BURST, this.#budget + (Math.max(0, now - this.#budgetTime) * RATE) / 1000)
    this.#budgetTime = now
    if (this.#budget < 1) return false
    this.#budget--
    return true
  }
}

const hostPattern = /^(\[[0-9a-f:.]+\]|[a-z0-9]([a-z0-9.-]*[a-z0-9])?)(:\d{1,5})?$/i

/** The host by which a request came, or nothing when its header is none. */
export function hostOf(request: IncomingMessage): string | undefined {
  const host = request.headers.host ?? ''
  return host.length <= 255 && hostPattern.test(host) ? host : undefined
}
