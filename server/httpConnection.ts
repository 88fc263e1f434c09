import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import type { ServerContext } from './context.ts'
import type { Holder } from './heldBytes.ts'
import { Intake, pauseReading } from './intake.ts'

/** Bytes and lines of a request's header. */
export const MAX_HEADER = 8 * 1024
const MAX_LINES = 100
const END_OF_HEADER = '\r\n\r\n'
/** What a request takes until its answer is complete: each character of its header, and each name and value beside that. */
const OPEN_OVERHEAD = { request: 4000, character: 2, text: 60 }

/** A connection of the web port that has not become a link: its requests are parsed when it is its address's turn. */
export class HttpConnection implements Holder {
  readonly #intake: Intake
  #isWaiting = false
  /** What has come is no whole header yet. */
  #isPartial = false
  /** Each request waits until the one before it is answered: browsers ask for no more than one at once. */
  #isAnswering = false
  /** What the request that is being answered takes, bytes. */
  #openSize = 0

  constructor(
    readonly socket: Socket,
    readonly ip: string,
    readonly server: Pick<ServerContext, 'mainThread' | 'heldBytes'>,
  ) {
    // Nothing is read ahead while it is paused.
    const { _readableState } = socket as unknown as { _readableState: { highWaterMark: number } }
    _readableState.highWaterMark = 0
    this.#intake = new Intake(socket, MAX_HEADER, bytes => {
      this.#isPartial = false
      pauseReading(socket)
      server.heldBytes.grow(ip, bytes)
      this.#wait()
    })
    // Who has gone gets no more answers.
    for (const event of ['end', 'close']) socket.prependListener(event, () => this.#intake.drop())
  }

  /** As much as the client has not fetched is read ahead. */
  heldBytes(): number {
    const { readableLength, writableLength } = this.socket
    return this.#intake.size + readableLength + this.#openSize + 2 * writableLength
  }

  get hasGone(): boolean {
    return this.socket.destroyed
  }

  /** Counts a request until its answer is complete. */
  begin(request: IncomingMessage, response: ServerResponse) {
    // One that is not read to its end gets an error, with its stack, when the connection ends.
    request.resume()
    const { url = '', rawHeaders } = request
    const { character, text } = OPEN_OVERHEAD
    this.#isAnswering = true
    this.#openSize =
      OPEN_OVERHEAD.request + text * rawHeaders.length + character * (url + rawHeaders.join('')).length
    response.once('close', () => {
      // It may still wait in a queue.
      if (this.hasGone) return
      this.#isAnswering = false
      this.#openSize = 0
      this.#wait()
    })
    this.server.heldBytes.grow(this.ip, this.#openSize)
  }

  terminate() {
    this.#intake.drop()
    this.socket.destroy()
  }

  /** Answers what has been asked for, and reads no more. */
  stopReading() {
    this.#intake.end()
    this.socket.on('resume', () => pauseReading(this.socket)).pause()
  }

  release() {
    this.#intake.release()
  }

  #wait() {
    if (this.#isWaiting || this.#isPartial || this.#intake.size === 0 || this.#isAnswering) return
    this.#isWaiting = true
    this.server.mainThread.share(this.ip, '', () => {
      this.#isWaiting = false
      if (this.socket.destroyed) return this.#intake.drop()
      this.#isPartial = !this.#parseRequest()
      if (this.#isPartial || this.#intake.size === 0) this.socket.resume()
      else this.#wait()
    })
  }

  /**
   * Hands one request to the parser, with its whole header: of one that comes in pieces the parser keeps copies, even for
   * later connections. False when more has to come first, or never.
   */
  #parseRequest(): boolean {
    const { all } = this.#intake
    const end = all.indexOf(END_OF_HEADER)
    const header = all.toString('latin1', 0, end < 0 ? all.length : end)
    if (header.length > MAX_HEADER || isTooMuch(header)) this.terminate()
    else if (end >= 0) this.#intake.next(end + END_OF_HEADER.length)
    return end >= 0 && !this.socket.destroyed
  }
}

/**
 * What is no request, or takes much more memory than bytes: each line does, and one that is named by a number takes as much
 * as a list of that length.
 */
const isTooMuch = (header: string) =>
  !/^[A-Z\r]/.test(header) || header.split('\n').length > MAX_LINES || /\n\d+:/.test(header)

export const hasBody = ({ headers }: IncomingMessage) =>
  headers['transfer-encoding'] !== undefined || Number(headers['content-length'] ?? 0) !== 0
