/** After so long the next address has its turn, and the network is looked at again; ms. */
const TURN = 2

/** What clients ask of the main thread waits here, so that nobody waits for more than one turn of each other address. */
export class MainThread {
  /** By address; the next one is the first. */
  readonly #queues = new Map<string, (() => void)[]>()
  /** Who had the last turn goes behind all who have come meanwhile. */
  #last = ''

  constructor(readonly log: (line: string) => void) {}

  /** Runs `work` when it is the turn of this address; "" is the server's own. */
  share(address: string, work: () => void) {
    const queue = this.#queues.get(address)
    if (queue) queue.push(work)
    else if (this.#queues.set(address, [work]).size === 1) setImmediate(this.#takeTurns)
  }

  readonly #takeTurns = () => {
    const end = performance.now() + TURN
    const unfinished = this.#queues.get(this.#last)
    if (unfinished) {
      this.#queues.delete(this.#last)
      this.#queues.set(this.#last, unfinished)
    }
    for (const [address, queue] of this.#queues) {
      if (performance.now() >= end) break
      this.#last = address
      while (queue.length > 0 && performance.now() < end) this.#run(queue.shift()!)
      if (queue.length === 0) this.#queues.delete(address)
    }
    if (this.#queues.size > 0) setImmediate(this.#takeTurns)
  }

  #run(work: () => void) {
    try {
      work()
    } catch (error) {
      this.log(`fault in a turn: ${(error as Error)?.stack ?? error}`)
    }
  }
}
