import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocket } from 'ws'
import { decodeFrame, type Field, MAX_BINARY_FRAME, MAX_TEXT_FRAME } from '#protocol/frame.ts'
import { hostOf } from './addresses.ts'
import type { ServerContext } from './context.ts'
import { limits } from './limits.ts'
import type { Role } from './settings.ts'

/** Longest turn of one link, ms. Then other links of the same address have theirs. */
const TURN = 0.3
/** Delay until a link that has reached a limit is checked again, ms. */
const RETRY = 50
const COMMA = ','.charCodeAt(0)

/** Interval between pings, and silence after which a link is cut. Both in real ms, even with a test's clock. */
const heartbeat = (role: Role) =>
  role === 'room' ? { ping: 10_000, timeout: 25_000 } : { ping: 30_000, timeout: 75_000 }

interface Message {
  data: Buffer
  isBinary: boolean
}

/** A WebSocket connection to one role. Its messages are handled in order, each when its address has a turn. */
export class Link {
  /** Id of the player who has logged in here; "" before the login. */
  player = ''
  token = ''
  /** Id of the match whose room the link is in. */
  gameId = ''
  /** Handles a frame. The next frame waits until the returned promise is settled. */
  onFrame: (fields: Field[]) => void | Promise<void> = () => {}
  /** Called when the link has ended and all earlier messages have been handled. */
  onClose = () => {}
  readonly #queue: Message[] = []
  #queuedBytes = 0
  /** Whether a message is being handled or waits for its turn. */
  #isBusy = false
  #hasClosed = false
  /** Whether the server has ended the link. Whatever the client still sends is ignored. */
  #isRefused = false
  #tokens = limits.link.burst
  #refillTime: number

  /** Host name, with its port if there is one, by which the client has reached the server. */
  readonly host: string
  /** Beginning of the browser's list of languages, long enough for the first one. */
  readonly languages: string
  /** The network connection below the WebSocket. */
  readonly #stream: Duplex

  constructor(
    readonly socket: WebSocket,
    request: IncomingMessage,
    readonly role: Role,
    /** Whether the role was given by the path of the address. */
    readonly byPath: boolean,
    readonly ip: string,
    readonly server: Pick<ServerContext, 'now' | 'mainThread'>,
  ) {
    this.host = hostOf(request) ?? ''
    this.languages = String(request.headers['accept-language'] ?? '').slice(0, 12)
    this.#stream = request.socket
    this.#refillTime = server.now()
    const { ping, timeout } = heartbeat(role)
    const pings = setInterval(() => socket.ping(), ping)
    const silence = setTimeout(() => this.terminate(), timeout)
    for (const event of ['message', 'ping', 'pong']) socket.on(event, () => silence.refresh())
    socket.on('message', (data: Buffer, isBinary) => this.#receive({ data, isBinary }))
    // On a broken or too large message, the socket closes itself with the right status.
    socket.on('error', () => this.#refuse())
    socket.on('close', () => {
      clearInterval(pings)
      clearTimeout(silence)
      this.#hasClosed = true
      this.#goOn()
    })
  }

  get open(): boolean {
    return this.socket.readyState === WebSocket.OPEN
  }

  send(fields: readonly Field[]) {
    this.sendText(JSON.stringify(fields))
  }

  /** Sends fields that are JSON already. So a frame for several links is encoded only once. */
  sendText(text: string) {
    if (!this.open) return
    if (this.socket.bufferedAmount > limits.link.maxUnsent) return this.terminate()
    this.socket.send(text, { binary: false })
  }

  close(status = 1000) {
    this.#refuse()
    // A paused socket would never read the client's close frame.
    this.socket.resume()
    this.socket.close(status)
  }

  terminate() {
    this.#refuse()
    this.socket.terminate()
  }

  #refuse() {
    this.#isRefused = true
    this.#queue.length = 0
    this.#queuedBytes = 0
  }

  #receive(message: Message) {
    if (this.#isRefused) return
    this.#queue.push(message)
    this.#queuedBytes += sizeOf(message)
    if (this.#queuedBytes > limits.link.queued) this.socket.pause()
    this.#goOn()
  }

  readonly #goOn = () => {
    if (this.#isBusy || (this.#queue.length === 0 && !this.#hasClosed)) return
    this.#isBusy = true
    if (this.#queue.length === 0) this.server.mainThread.share(this.ip, () => this.onClose())
    else if (this.#mayHandle()) this.server.mainThread.share(this.ip, this.#takeTurn)
    else setTimeout(this.#endTurn, RETRY)
  }

  readonly #endTurn = () => {
    this.#isBusy = false
    this.#goOn()
  }

  readonly #takeTurn = () => {
    const end = performance.now() + TURN
    let unfinished: Promise<void> | undefined
    // Replies to messages that came together are sent together, in one write.
    this.#stream.cork()
    while (!unfinished && this.#queue.length > 0 && this.#mayHandle() && performance.now() < end)
      unfinished = this.#handle(this.#queue.shift()!)
    this.#stream.uncork()
    if (this.socket.isPaused && this.#queuedBytes <= limits.link.queued) this.socket.resume()
    if (unfinished) unfinished.catch(() => this.close(1007)).then(this.#endTurn)
    else this.#endTurn()
  }

  #handle(message: Message): Promise<void> | undefined {
    const { data, isBinary } = message
    this.#queuedBytes -= sizeOf(message)
    this.#tokens--
    const most = this.player ? (isBinary ? MAX_BINARY_FRAME : MAX_TEXT_FRAME) : limits.link.anonymousMessage
    if (data.length > most || (!isBinary && commasIn(data) > limits.link.fields)) {
      this.close(1009)
      return
    }
    try {
      const fields = decodeFrame(isBinary ? data : data.toString())
      // An empty frame is the client's ping.
      if (fields.length > 0) return this.onFrame(fields) || undefined
    } catch {
      this.close(1007)
    }
  }

  /**
   * Whether the link is within its limits. They don't matter once the client has gone, and his end must not be delayed.
   */
  #mayHandle(): boolean {
    return this.#hasClosed || (this.socket.bufferedAmount <= limits.link.unsent && this.#hasToken())
  }

  #hasToken(): boolean {
    const now = this.server.now()
    const refill = (Math.max(0, now - this.#refillTime) * limits.link.rate) / 1000
    this.#tokens = Math.min(limits.link.burst, this.#tokens + refill)
    this.#refillTime = now
    return this.#tokens >= 1
  }
}

function commasIn(data: Buffer): number {
  let count = 0
  for (const byte of data) if (byte === COMMA) count++
  return count
}

/** Estimated memory of a waiting message. Even a small one takes more than its bytes. */
const sizeOf = ({ data }: Message) => data.length + 100
