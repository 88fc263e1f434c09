import type { Duplex } from 'node:stream'

/** What a socket hands out is a view into all that was read with it, which would stay in memory as long. */
export function alone(data: Buffer): Buffer {
  if (data.length >= data.buffer.byteLength / 2) return data
  const copy = Buffer.allocUnsafeSlow(data.length)
  data.copy(copy)
  return copy
}

/** What Node keeps of a socket that is being read. */
interface Reading {
  _handle?: { reading: boolean; readStop(): void } | null
  _readableState: { reading: boolean }
}

/** Pauses a socket that is read without a buffer. Node alone would read up to 64 KB more, of each of a thousand. */
export function pauseReading(socket: Duplex) {
  const { _handle, _readableState } = socket.pause() as unknown as Reading
  if (!_handle?.reading) return
  _handle.reading = false
  _handle.readStop()
  // Else it would wait for that when it is resumed.
  _readableState.reading = false
}

/**
 * What comes from the network waits here, and goes to the stream's own listener in small pieces: that one parses at once
 * whatever it gets, however many others send at the same time.
 */
export class Intake {
  /** Bytes that wait. */
  size = 0
  #chunks: Buffer[] = []
  #isEnded = false
  #parse: (piece: Buffer) => void
  /** What the stream's own listeners hear of its end when everything before it has been parsed. */
  #atEnd: (() => void)[] = []

  constructor(
    readonly stream: Duplex,
    readonly pieceSize: number,
    readonly onData: (bytes: number) => void,
  ) {
    const [parse] = stream.listeners('data')
    this.#parse = piece => parse.call(stream, piece)
    stream.removeAllListeners('data').on('data', this.#receive)
  }

  /** The stream ends for its own listeners when all that came before has had its turns. */
  delayEnd() {
    const { stream } = this
    for (const event of ['end', 'close']) {
      const listeners = stream.rawListeners(event)
      stream.removeAllListeners(event).on(event, (...args) => {
        // What a paused stream has not handed out.
        const rest: Buffer | null = stream.read()
        if (rest) this.#receive(rest)
        this.#atEnd.push(() => {
          for (const listener of listeners) listener.apply(stream, args)
        })
        this.#endWhenEmpty()
      })
    }
  }

  #endWhenEmpty() {
    if (this.size > 0) return
    const ends = this.#atEnd
    this.#atEnd = []
    for (const end of ends) end()
  }

  get nextPiece(): Buffer {
    return this.#chunks[0].subarray(0, this.pieceSize)
  }

  /** All that waits, in one. */
  get all(): Buffer {
    if (this.#chunks.length > 1) this.#chunks = [Buffer.concat(this.#chunks)]
    return this.#chunks[0]
  }

  /** Hands on the next piece. */
  next(size = this.pieceSize) {
    const [chunk] = this.#chunks
    const piece = chunk.subarray(0, size)
    const isLast = piece.length === chunk.length
    if (isLast) this.#chunks.shift()
    else this.#chunks[0] = alone(chunk.subarray(piece.length))
    this.size -= piece.length
    // The beginning of a message may stay until the rest comes.
    this.#parse(alone(piece))
    this.#endWhenEmpty()
  }

  drop() {
    this.#chunks = []
    this.size = 0
    this.#endWhenEmpty()
  }

  /** Whatever still comes is thrown away. */
  end() {
    this.#isEnded = true
    this.drop()
  }

  /** Leaves the stream, and what has come of it, to somebody else. */
  release() {
    this.stream.off('data', this.#receive)
    if (this.size > 0) this.stream.unshift(Buffer.concat(this.#chunks))
    this.drop()
    // It would keep all that the other parser has.
    this.#parse = () => {}
  }

  readonly #receive = (chunk: Buffer) => {
    if (!this.#isEnded) {
      this.#chunks.push(chunk)
      this.size += chunk.length
    }
    this.onData(chunk.length)
  }
}
