/** Pauses before the second, third and fourth attempt, ms. The last one is repeated for all further attempts. */
const PAUSES = [1000, 3000, 9000]
/** A request is aborted when no download has received anything for this long, ms. */
const MAX_SILENCE = 10_000
/** The page says that it waits when a player has missed something for more than this many seconds without data. */
const PATIENCE_S = 3

/** The server has answered that there is no such file. */
export class NoSuchFile extends Error {}

interface Ports {
  fetch(url: string, signal: AbortSignal): Promise<Response>
  /** Any clock that does not jump, ms. */
  now(): number
  sleep(ms: number): Promise<void>
}

/** Downloads all files of the game, and tries again when the network fails. */
export class Downloads {
  readonly #ports: Ports
  /** Number of downloads under way, also of those that pause before the next attempt. */
  #underWay = 0
  /** Seconds in which the player missed something, and no download received data. */
  #missed = 0
  /** Time at which any download received data last. */
  #lastData = 0

  constructor(ports: Ports) {
    this.#ports = ports
  }

  /**
   * Whether a player who misses something waits for the network. Call it once a second: it counts the calls, because a
   * page that was busy for seconds has read nothing either.
   */
  checkWaiting(isMissed: () => boolean): boolean {
    this.#missed = this.#underWay && isMissed() ? this.#missed + 1 : 0
    return this.#missed > PATIENCE_S
  }

  /**
   * Repeats an attempt until it succeeds. Fails only when there is no such file or, if it `givesUp`, after four tries.
   */
  async retry<T>(attempt: () => Promise<T>, givesUp = false): Promise<T> {
    this.#underWay++
    try {
      for (let failures = 0; ; failures++) {
        try {
          return await attempt()
        } catch (error) {
          if (error instanceof NoSuchFile || (givesUp && failures === PAUSES.length)) throw error
        }
        await this.#ports.sleep(PAUSES[failures] ?? PAUSES.at(-1)!)
      }
    } finally {
      this.#underWay--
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
          this.#missed = 0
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
