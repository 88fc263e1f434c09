import type { Duplex } from 'node:stream'

/** For what came just before the end of a connection, ms. */
const LAST_TURN = 1

/**
 * What comes from the network waits here, and goes to the stream's own listener in small pieces: that one parses at once
 * whatever it gets, however many others send at the same time.
 */
export class Intake {
  /** Bytes that wait. */
  size = 0
  #chunks: Buffer[] = []
  #isEnded = false
  readonly #parse: (piece: Buffer) => void

  constructor(
    readonly stream: Duplex,
    readonly pieceSize: number,
    readonly onData: (bytes: number) => void,
  ) {
    const [parse] = stream.listeners('data')
    this.#parse = piece => parse.call(stream, piece)
    stream.removeAllListeners('data').on('data', this.#receive)
    for (const event of ['end', 'close']) stream.prependListener(event, this.#parseLast)
  }

  /** Size of the next piece. */
  get nextSize(): number {
    return Math.min(this.#chunks[0].length, this.pieceSize)
  }

  /** Hands on the next piece. */
  next() {
    const [chunk] = this.#chunks
    const piece = chunk.subarray(0, this.nextSize)
    if (piece.length === chunk.length) this.#chunks.shift()
    else this.#chunks[0] = chunk.subarray(piece.length)
    this.size -= piece.length
    this.#parse(piece)
  }

  drop() {
    this.#chunks = []
    this.size = 0
  }

  /** Whatever still comes is thrown away. */
  end() {
    this.#isEnded = true
    this.drop()
  }

  /** Leaves the stream, and what has come of it, to somebody else. */
  release() {
    this.stream.off('data', this.#receive)
    for (const event of ['end', 'close']) this.stream.off(event, this.#parseLast)
    if (this.size > 0) this.stream.unshift(Buffer.concat(this.#chunks))
    this.drop()
  }

  readonly #receive = (chunk: Buffer) => {
    if (this.#isEnded) return
    this.#chunks.push(chunk)
    this.size += chunk.length
    this.onData(chunk.length)
  }

  /** What was sent before the end counts, unless it is a flood. */
  readonly #parseLast = () => {
    const end = performance.now() + LAST_TURN
    try {
      while (this.size > 0 && performance.now() < end) this.next()
    } catch {
      // The listener of a connection that has just ended may refuse.
      this.stream.destroy()
    }
    this.drop()
  }
}
