import { FairQueue } from './fairQueue.ts'

/** After so long the network is looked at again, so that nobody's message is overlooked; ms. */
const SLICE = 4
/** The same while connections wait. */
const SHORT_SLICE = 0.5
/** Connections may take so many times as long as what was before them, and no longer than the other number, ms. */
const ACCEPTING = 3
const MAX_ACCEPTING = 50
/** For so long what somebody has had of the main thread counts against him, ms. */
const LATELY = 300

/** Everything that clients ask of the main thread waits here for its turn, and is measured. */
export class MainThread {
  readonly #queue = new FairQueue<() => void>(LATELY)
  #isAwake = false
  /** Until then connections that wait are accepted first, and only who needs little has turns meanwhile. */
  #acceptsUntil = 0
  /** When what is now read from the network began to be. */
  #reads = 0
  /** A connection has come since the network was looked at. */
  hasConnection = false

  constructor(readonly log: (line: string) => void) {}

  /** Runs `work` when it is the turn of this player at this address; at once when nobody else waits. */
  share(address: string, player: string, work: () => void) {
    this.#queue.add(address, player, work)
    if (this.#isAwake) return
    this.#isAwake = true
    this.#reads = performance.now()
    setImmediate(this.#takeTurns)
  }

  /** The same to be awaited. What follows the wait is not measured. */
  run<T>(address: string, work: () => T): Promise<T> {
    return new Promise((done, failed) =>
      this.share(address, '', () => {
        try {
          done(work())
        } catch (error) {
          failed(error)
        }
      }),
    )
  }

  readonly #takeTurns = () => {
    const start = performance.now()
    // Only one connection is accepted at a time, and others may wait behind it.
    const isAccepting = this.hasConnection && start < this.#acceptsUntil
    this.hasConnection = false
    const end = start + (isAccepting ? SHORT_SLICE : SLICE)
    let now = start
    while (now < end && (!isAccepting || this.#queue.hasModest)) {
      const work = this.#queue.next()
      if (!work) {
        this.#isAwake = false
        break
      }
      const began = now
      try {
        work()
      } catch (error) {
        this.log(`fault in a turn: ${(error as Error)?.stack ?? error}`)
      }
      now = performance.now()
      this.#queue.end(now - began)
    }
    if (!isAccepting) this.#acceptsUntil = now + Math.min(MAX_ACCEPTING, ACCEPTING * (now - this.#reads))
    this.#reads = now
    if (this.#isAwake) setImmediate(this.#takeTurns)
  }
}
