import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocket } from 'ws'
import { decodeFrame, type Field, MAX_BINARY_FRAME } from '#protocol/frame.ts'
import type { ServerContext } from './context.ts'
import type { Holder } from './heldBytes.ts'
import { alone, Intake, pauseReading } from './intake.ts'
import type { Role } from './settings.ts'

/** Token bucket of a link: messages a second, and burst size. */
const RATE = 200
const BURST = 2000
const MAX_QUEUED = 5000
/** No request that is allowed without a login is longer. */
const MAX_ANONYMOUS_SIZE = 16 * 1024
/** With so many bytes waiting to be parsed, or messages of that size to be handled, no more are read. */
const MAX_WAITING = { parse: 32 * 1024, handle: 1 << 20 }
/** What a message in the queue takes beside its content. */
const OVERHEAD = { text: 64, binary: 256 }
/** What else it takes there; small ones are read ahead all the same. */
const QUEUE_OVERHEAD = 150
/** What a client may still send when its link has been refused: more than was on its way. */
const MAX_REFUSED = 1 << 20
/** Bytes that are parsed in one turn: they may be thousands of small frames. */
const PIECE = 4 * 1024
/** After so long the others go on, ms. */
const TURN = 0.3
/** What a piece of an unfinished message takes beside its bytes. */
const CHUNK_OVERHEAD = 300
/** A message may come in so many fragments. Each takes much more than its bytes until the last one is there. */
export const MAX_FRAGMENTS = 64
const FRAGMENT = { overhead: 450, size: 7 }
/** Pongs that wait for the client to fetch them. */
const MAX_PONGS = 60
/** Bytes that a client has not fetched: above the first limit no further message is handled, above the second it ends. */
const UNSENT = { wait: 1 << 20, end: 16 << 20 }
/** Of a long message so many bytes are sent in one turn, for so long, ms; the next ones when no more than that wait. */
const LONG_PIECE = { size: 256 * 1024, time: 2 }
/** Frames that have waited for a long message, and are sent in one turn. */
const MAX_TOGETHER = 100
/** Records, lists, keys and ends of texts in one message. Many small parts take much longer to read than a long text. */
const MAX_PARTS = 25_000
const MAX_COMMAS = 50_000
/** Longer texts wait as bytes: the network counts characters of a text, and some take three bytes. */
const SHORT_TEXT = 256
/** What a frame takes beside its bytes until the client has fetched it, and the size of the smallest ones. */
const UNSENT_FRAME = { overhead: 350, size: 20 }
/** Without one Node makes an error, with its stack, for each frame that the client has not fetched. */
const ENDED = new Error('ended')
/** Until a link that has to wait looks again, ms. */
const RETRY = 50

/** Ping interval and idle timeout, in real ms. */
const heartbeat = (role: Role) =>
  role === 'room' ? { ping: 10_000, timeout: 25_000 } : { ping: 30_000, timeout: 75_000 }

/**
 * One WebSocket of one role. What comes waits for the player's turn on the main thread, and its messages are handled
 * one after the other, in order.
 */
export class Link implements Holder {
  /** The player who has logged in here; "" before. */
  player = ''
  token = ''
  /** The match that a room link is in. */
  gameId = ''
  /** Nothing when it has closed: its parser would keep an unfinished message for as long as the link is busy. */
  socket: WebSocket | undefined
  /** Handles one frame; a promise holds back the next one. */
  onFrame: (fields: Field[]) => void | Promise<void> = () => {}
  onClose = () => {}
  /** Runs every few seconds. */
  onWatch = () => {}
  /** Bytes of a running upload. */
  uploadSize = 0
  readonly #intake: Intake
  readonly #queue: { message: string | Uint8Array; size: number }[] = []
  #queuedSize = 0
  /** Bytes that were parsed and belong to no whole message yet, and the pieces in which they came. */
  #partSize = 0
  #partPieces = 0
  /** Bytes of the piece that was parsed last. */
  #pieceSize = 0
  #pongs = 0
  #tokens = BURST
  #refillTime: number
  /** What is left of a long message that is being sent, and the frames that follow it. */
  #long: Iterator<string | Uint8Array, undefined> | undefined
  /** What it keeps in memory until it goes on: the part that was made last, and what the following ones are made of. */
  #longSize = 0
  #longSource = 0
  #following: (string | Uint8Array)[] = []
  #followingSize = 0
  /** Frames sent since the client had fetched all. */
  #unsentFrames = 0
  /** The link has a turn to come. */
  #isWaiting = false
  /** A message is being handled. */
  #isBusy = false
  /** Ended from here: whatever the client still sends does nothing. */
  #isRefused = false
  #refusedSize = 0
  #isClosed = false
  #hasEnded = false
  #retry: NodeJS.Timeout | undefined
  #lastReceived = performance.now()
  #lastPing = performance.now()
  /** The last ping waits for the client to fetch it. */
  #isPinging = false

  constructor(
    socket: WebSocket,
    /** What the socket reads from. */
    readonly stream: Duplex,
    readonly role: Role,
    /** Host name, and port where there is one, by which the client got here. */
    readonly host: string,
    /** Whether the role stood in the address's path. */
    readonly byPath: boolean,
    readonly ip: string,
    readonly languages: string,
    readonly server: Pick<ServerContext, 'now' | 'mainThread' | 'heldBytes' | 'logTimes'>,
  ) {
    this.socket = socket
    const { destroy } = stream
    stream.destroy = error => destroy.call(stream, error ?? (stream.writableLength > 0 ? ENDED : undefined))
    this.#refillTime = server.now()
    this.#intake = new Intake(stream, PIECE, this.#receive)
    this.#intake.delayEnd()

    socket.on('message', (data: Buffer, isBinary: boolean) => {
      // A few bytes too many stay when it came in fragments, since each had a head.
      const rest = this.#partSize - data.length - headSize(data)
      this.#partSize = Math.min(rest, this.#pieceSize)
      this.#partPieces = 1
      if (isBinary) return this.#enqueue(alone(data), data.length + OVERHEAD.binary)
      const text = data.toString()
      // One wide character doubles what the whole text takes.
      this.#enqueue(text, text.length * (text.length < data.length ? 2 : 1) + OVERHEAD.text)
    })
    for (const event of ['ping', 'pong'] as const) {
      socket.on(event, data => {
        this.#partSize -= data.length + headSize(data)
        if (event === 'ping') this.#answerPing(alone(data))
      })
    }
    // Too large or broken messages: the socket closes itself with the fitting status, and parses no more.
    socket.on('error', () => {
      this.#isRefused = true
      this.#intake.end()
    })
    socket.on('close', () => {
      this.socket = undefined
      this.#partSize = 0
      this.#partPieces = 0
      this.#isClosed = true
      this.#dropLong()
      this.#goOn()
    })
  }

  get open(): boolean {
    return this.socket?.readyState === WebSocket.OPEN
  }

  /** Bytes that the client has not fetched. */
  get #unsent(): number {
    return this.socket?.bufferedAmount ?? 0
  }

  heldBytes(): number {
    const parts = this.#partSize + CHUNK_OVERHEAD * this.#partPieces + this.#fragmentOverhead
    const queued = this.#queuedSize + this.#queue.length * QUEUE_OVERHEAD
    const read = this.#intake.size + this.stream.readableLength
    const waiting = read + queued + this.#followingSize + this.#longSize
    const unsent = this.#unsent
    const frames = this.#pongs + Math.min(this.#unsentFrames, unsent / UNSENT_FRAME.size)
    return waiting + parts + this.uploadSize + unsent + frames * UNSENT_FRAME.overhead
  }

  /** What the fragments of an unfinished message take at most beside their bytes. */
  get #fragmentOverhead(): number {
    return FRAGMENT.overhead * Math.min(MAX_FRAGMENTS, this.#partSize / FRAGMENT.size)
  }

  send(fields: readonly Field[]) {
    this.sendText(JSON.stringify(fields))
  }

  /** JSON, or the same in UTF-8. */
  sendText(text: string | Uint8Array) {
    if (!this.open) return
    const frame = typeof text === 'string' && text.length > SHORT_TEXT ? Buffer.from(text) : text
    const unsent = this.#unsent
    if (unsent + this.#followingSize > UNSENT.end) return this.terminate()
    this.#unsentFrames = unsent > 0 ? this.#unsentFrames + 1 : 0
    if (this.#isSending) {
      this.#following.push(frame)
      this.#followingSize += frame.length + UNSENT_FRAME.overhead
    } else this.socket?.send(frame, { binary: false })
    this.server.heldBytes.grow(this.ip, frame.length + (unsent > 0 ? UNSENT_FRAME.overhead : 0))
  }

  /** Sends a text whose parts are made as fast as the client fetches them, from `source` bytes that stay until its end. */
  sendLong(parts: Iterator<string | Uint8Array, undefined>, source = 0) {
    this.server.heldBytes.grow(this.ip, source)
    this.#long = parts
    this.#longSource = source
    this.#sendMore()
  }

  /** A long message, or what has come after it, is not sent yet. */
  get #isSending(): boolean {
    return this.#long !== undefined || this.#following.length > 0
  }

  #sendMore() {
    const long = this.#long
    if (!long) return this.#sendFollowing()
    let isLast = false
    let size = 0
    const pieces: Uint8Array[] = []
    try {
      const end = performance.now() + LONG_PIECE.time
      while (size < LONG_PIECE.size && !isLast && performance.now() < end) {
        const { value = '', done = false } = long.next()
        pieces.push(typeof value === 'string' ? Buffer.from(value) : value)
        size += value.length
        isLast = done
      }
    } catch (error) {
      // Half a message cannot be taken back.
      this.terminate()
      throw error
    }
    // Together: each frame, and each small buffer, takes much more than its bytes until the client has fetched it.
    this.socket?.send(Buffer.concat(pieces), { binary: false, fin: isLast })
    this.#longSize = this.#longSource + Math.max(...pieces.map(piece => piece.length))
    this.server.heldBytes.grow(this.ip, size)
    if (isLast) this.#endLong()
  }

  /** Some of what has come after a long message: all may be thousands. */
  #sendFollowing() {
    for (const frame of this.#following.splice(0, MAX_TOGETHER)) {
      this.#followingSize -= frame.length + UNSENT_FRAME.overhead
      this.socket?.send(frame, { binary: false })
    }
  }

  #endLong() {
    this.#long = undefined
    this.#longSize = 0
  }

  #dropLong() {
    this.#endLong()
    this.#following = []
    this.#followingSize = 0
  }

  /** Refuses what still waits. */
  close(status = 1000) {
    this.#isRefused = true
    this.#drop()
    // A paused socket would never read the client's close frame.
    if (this.socket?.isPaused) this.socket.resume()
    this.socket?.close(status)
  }

  terminate() {
    this.#drop()
    this.#intake.end()
    this.socket?.terminate()
  }

  /** Pings when it is time, and terminates a link that has timed out. */
  watch(now: number) {
    this.onWatch()
    const { ping, timeout } = heartbeat(this.role)
    if (now - this.#lastReceived > timeout) this.terminate()
    else if (now - this.#lastPing >= ping && this.open && !this.#isPinging) {
      this.#lastPing = now
      this.#isPinging = true
      this.socket?.ping('', false, () => {
        this.#isPinging = false
      })
    }
  }

  readonly #receive = (bytes: number) => {
    this.#lastReceived = performance.now()
    if (this.#isRefused) {
      this.#refusedSize += bytes
      if (this.#refusedSize > MAX_REFUSED) return this.terminate()
    }
    // What comes byte by byte is read together when there is a turn for it.
    this.socket?.pause()
    pauseReading(this.stream)
    this.server.heldBytes.grow(this.ip, Math.max(bytes, CHUNK_OVERHEAD))
    this.#goOn()
  }

  #answerPing(data: Uint8Array) {
    if (!this.open) return
    if (this.#pongs === MAX_PONGS) return this.terminate()
    this.#pongs++
    this.socket?.pong(data, false, () => {
      this.#pongs--
    })
  }

  get #isFull(): boolean {
    return this.#intake.size > MAX_WAITING.parse || this.#queuedSize > MAX_WAITING.handle
  }

  #enqueue(message: string | Uint8Array, size: number) {
    if (this.#isRefused || !this.socket) return
    if (typeof message !== 'string' && message.length > MAX_BINARY_FRAME) return this.close(1009)
    this.#queuedSize += size
    this.#queue.push({ message, size })
    if (this.#queue.length > MAX_QUEUED) this.close(1008)
  }

  /** Waits for the next turn when there is something to do in it. */
  #goOn() {
    if (this.#isWaiting || this.#isBusy || this.#retry || this.#hasEnded) return
    const mayRead = this.socket?.isPaused && !this.#isFull
    if (!this.#isSending && this.#intake.size === 0 && this.#queue.length === 0 && !mayRead) {
      if (this.#isClosed) this.#end()
      return
    }
    if (this.#intake.size > 0 || mayRead || this.#canHandle()) {
      this.#isWaiting = true
      this.server.mainThread.share(this.ip, this.player, this.#takeTurn)
    } else if (this.#isClosed) this.#end()
    else {
      this.#retry = setTimeout(() => {
        this.#retry = undefined
        this.#goOn()
      }, RETRY)
    }
  }

  readonly #takeTurn = () => {
    this.#isWaiting = false
    const end = performance.now() + TURN
    if (this.#intake.size > 0) {
      const before = this.#fragmentOverhead
      this.#pieceSize = this.#intake.nextPiece.length
      this.#partSize += this.#pieceSize
      this.#partPieces++
      this.#intake.next()
      if (this.#partSize === 0) this.#partPieces = 0
      const growth = this.#fragmentOverhead - before
      if (growth > 0) this.server.heldBytes.grow(this.ip, growth)
      if (!this.player && this.#queue.length === 0 && this.#partSize > MAX_ANONYMOUS_SIZE) this.#refuseLarge()
    }
    if (this.#isSending && this.#canSend) this.#sendMore()
    // Small messages that came together are answered together, in one write.
    this.stream.cork()
    while (this.#queue.length > 0 && !this.#isBusy && !this.#isSending && this.#canHandle()) {
      this.#handleNext()
      if (performance.now() > end) break
    }
    this.stream.uncork()
    if (this.socket?.isPaused && !this.#isFull) this.socket.resume()
    this.#goOn()
  }

  #handleNext() {
    const { message, size } = this.#queue.shift()!
    this.#tokens--
    this.#queuedSize -= size
    if (!this.player && message.length > MAX_ANONYMOUS_SIZE) return this.close(1009)
    const done = this.#handle(message)
    if (!done) return
    this.#isBusy = true
    const next = () => {
      this.#isBusy = false
      this.#goOn()
    }
    done.then(next, () => {
      this.close(1007)
      next()
    })
  }

  /** At first with a word. */
  #refuseLarge() {
    if (this.open) this.close(1009)
    else this.terminate()
  }

  #handle(message: string | Uint8Array): void | Promise<void> {
    try {
      if (hasManyParts(message)) return this.close(1007)
      const fields = decodeFrame(message)
      // An empty frame is the client's ping.
      return fields.length > 0 ? this.onFrame(fields) : undefined
    } catch {
      this.close(1007)
    }
  }

  get #canSend(): boolean {
    if (this.server.heldBytes.isAhead(this.ip)) return false
    return this.#unsent <= (this.#long ? LONG_PIECE.size : UNSENT.wait)
  }

  #canHandle(): boolean {
    return this.#canSend && (this.#isSending || (this.server.logTimes.mayWrite(this.ip) && this.#hasToken()))
  }

  #drop() {
    this.#dropLong()
    this.#queue.length = 0
    this.#intake.drop()
    this.#queuedSize = 0
  }

  /** In a turn of its own: thousands of links may end at once. */
  #end() {
    this.#hasEnded = true
    this.#drop()
    this.server.mainThread.share(this.ip, this.player, () => this.onClose())
  }

  #hasToken(): boolean {
    const now = this.server.now()
    this.#tokens = Math.min(BURST, this.#tokens + (Math.max(0, now - this.#refillTime) * RATE) / 1000)
    this.#refillTime = now
    return this.#tokens >= 1
  }
}

/** Bytes before the content of a client's frame. */
function headSize({ length }: Uint8Array): number {
  return length < 126 ? 6 : length < 1 << 16 ? 8 : 14
}

function hasManyParts(message: string | Uint8Array): boolean {
  let left = MAX_PARTS
  let commas = MAX_COMMAS
  for (let i = 0; i < message.length && left >= 0 && commas >= 0; i++) {
    const code = typeof message === 'string' ? message.charCodeAt(i) : message[i]
    if (code === COMMA) commas--
    else if (code === QUOTE || code === COLON || code === BRACKET || code === BRACE) left--
  }
  return left < 0 || commas < 0
}
const [QUOTE, COLON, BRACKET, BRACE, COMMA] = Buffer.from('":[{,')

const hostPattern = /^(\[[0-9a-f:.]+\]|[a-z0-9]([a-z0-9.-]*[a-z0-9])?)(:\d{1,5})?$/i

/** The host by which a request came, or nothing when its header is none. */
export function hostOf(request: IncomingMessage): string | undefined {
  const host = request.headers.host ?? ''
  return host.length <= 255 && hostPattern.test(host) ? host : undefined
}
