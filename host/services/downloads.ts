/** Pauses before the next tries, ms. All further ones take the last. */
const PAUSES = [1000, 3000, 9000]
/** A request is given up when nothing has come, for it or any other, for this long, ms. */
const MAX_SILENCE = 10_000

/** The server answers that there is no such file. */
class NoSuchFile extends Error {}

interface Ports {
  fetch(url: string, signal: AbortSignal): Promise<Response>
  /** ms */
  now(): number
  sleep(ms: number): Promise<void>
  /** Told whenever the first download begins to wait for the network, and when none does any more. */
  onWaiting(isWaiting: boolean): void
}

/** All that the game fetches comes this way: what the network loses is asked for again. */
export class Downloads {
  readonly #ports: Ports
  /** Number of downloads that have failed more than once. */
  #waiting = 0
  /** When the last piece of any file came. */
  #heard = 0

  constructor(ports: Ports) {
    this.#ports = ports
  }

  get isWaiting() {
    return this.#waiting > 0
  }

  /** Tries until it succeeds. It fails only when there is no such file and, if it `givesUp`, after the third pause. */
  async persist<T>(attempt: () => Promise<T>, givesUp = false): Promise<T> {
    let failures = 0
    try {
      for (;;) {
        try {
          return await attempt()
        } catch (error) {
          if (error instanceof NoSuchFile || (givesUp && failures === PAUSES.length)) throw error
        }
        failures++
        // A file that is lost only once is no reason to speak of the network.
        if (failures === 2 && this.#waiting++ === 0) this.#ports.onWaiting(true)
        await this.#ports.sleep(PAUSES[failures - 1] ?? PAUSES.at(-1)!)
      }
    } finally {
      if (failures > 1 && --this.#waiting === 0) this.#ports.onWaiting(false)
    }
  }

  /** A whole file. */
  file(url: string, givesUp = false): Promise<Response> {
    return this.persist(() => this.#fetch(url), givesUp)
  }

  async #fetch(url: string) {
    const { fetch, now } = this.#ports
    const request = new AbortController()
    let isOver = false
    const begun = now()
    const watch = async () => {
      while (!isOver && now() - Math.max(begun, this.#heard) < MAX_SILENCE) await this.#ports.sleep(1000)
      request.abort()
    }
    void watch()
    try {
      const answer = await fetch(url, request.signal)
      const { ok, status, headers } = answer
      if (!ok) throw new (status < 500 && status !== 429 ? NoSuchFile : Error)(`"${url}": status ${status}`)
      const pieces = new TransformStream<Uint8Array, Uint8Array>({
        transform: (piece, file) => {
          this.#heard = now()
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
