/** Pauses before the second, third and fourth attempt, ms. The last one is repeated for all further attempts. */
const PAUSES = [1000, 3000, 9000]
/** A request is aborted when no download has received anything for this long, ms. */
const MAX_SILENCE = 10_000

/** The server has answered that there is no such file. */
export class NoSuchFile extends Error {}

interface Ports {
  fetch(url: string, signal: AbortSignal): Promise<Response>
  /** Any clock that does not jump, ms. */
  now(): number
  sleep(ms: number): Promise<void>
  /** Called with true when the game begins to wait for the network, and with false when no download waits any more. */
  onWaiting(isWaiting: boolean): void
}

/** Downloads all files of the game, and tries again when the network fails. */
export class Downloads {
  readonly #ports: Ports
  /** Number of downloads that have failed more than once. */
  #waiting = 0
  /** Time at which any download received data last. */
  #lastData = 0

  constructor(ports: Ports) {
    this.#ports = ports
  }

  get isWaiting() {
    return this.#waiting > 0
  }

  /**
   * Repeats an attempt until it succeeds. Fails only when there is no such file or, if it `givesUp`, after four tries.
   */
  async retry<T>(attempt: () => Promise<T>, givesUp = false): Promise<T> {
    let failures = 0
    try {
      for (;;) {
        try {
          return await attempt()
        } catch (error) {
          if (error instanceof NoSuchFile || (givesUp && failures === PAUSES.length)) throw error
        }
        failures++
        // One failure is common, so players hear of the network only after the second.
        if (failures === 2 && this.#waiting++ === 0) this.#ports.onWaiting(true)
        await this.#ports.sleep(PAUSES[failures - 1] ?? PAUSES.at(-1)!)
      }
    } finally {
      if (failures > 1 && --this.#waiting === 0) this.#ports.onWaiting(false)
    }
  }

  /** Downloads a file with its whole content. */
  file(url: string, givesUp = false): Promise<Response> {
    return this.retry(() => this.#fetch(url), givesUp)
  }

  async #fetch(url: string) {
    const { fetch, now } = this.#ports
    const request = new AbortController()
    let isOver = false
    const begun = now()
    const watch = async () => {
      while (!isOver && now() - Math.max(begun, this.#lastData) < MAX_SILENCE) await this.#ports.sleep(1000)
      request.abort()
    }
    void watch()
    try {
      const answer = await fetch(url, request.signal)
      const { ok, status, headers } = answer
      if (!ok) throw new (status < 500 && status !== 429 ? NoSuchFile : Error)(`"${url}": status ${status}`)
      const pieces = new TransformStream<Uint8Array, Uint8Array>({
        transform: (piece, file) => {
          this.#lastData = now()
          file.enqueue(piece)
        },
      })
      const bytes = await new Response(answer.body?.pipeThrough(pieces)).arrayBuffer()
      return new Response(bytes, { headers })
    } finally {
      isOver = true
    }
  }
}
