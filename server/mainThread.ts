/** Longest turn of one address, ms. Then the next address has its turn, and the server reads from the network. */
const TURN = 2

/** Shares the main thread fairly between addresses: work for one waits no longer than one turn of each other. */
export class MainThread {
  /** Waiting work by address. The first address has the next turn. */
  readonly #queues = new Map<string, (() => void)[]>()
  /** The address that had the last turn. If it still has work, it goes to the end. */
  #last = ''

  constructor(readonly log: (line: string) => void) {}

  /** Runs `work` when this address has its turn. The address "" stands for the server itself. */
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
