import type { Link } from './link.ts'
import { rateLimited } from './refusal.ts'

/** The client for whom slow work is done. If his link ends before the work begins, it is dropped. */
export type Client = Pick<Link, 'ip' | 'player' | 'open'>

/** Runs slow work outside the main thread: a few tasks at a time, with addresses taking turns. */
export class SlowWork {
  /** Waiting tasks by address. The first address is the next one. */
  readonly #queues = new Map<string, (() => Promise<void>)[]>()
  #running = 0

  /** `concurrent`: tasks that run at a time. `maxWaiting`: tasks that may wait for one address. */
  constructor(
    readonly concurrent: number,
    readonly maxWaiting = Infinity,
  ) {}

  async run<T>(client: Client, work: () => Promise<T>): Promise<T> {
    const queue = this.#queues.get(client.ip) ?? []
    if (queue.length >= this.maxWaiting || !client.open) rateLimited()
    return new Promise((done, failed) => {
      queue.push(async () => {
        try {
          if (!client.open) rateLimited()
          done(await work())
        } catch (error) {
          failed(error)
        }
      })
      this.#queues.set(client.ip, queue)
      this.#next()
    })
  }

  #next() {
    const [first] = this.#queues
    if (!first || this.#running >= this.concurrent) return
    const [address, queue] = first
    const work = queue.shift()!
    this.#queues.delete(address)
    // If the address has more tasks, it goes to the end.
    if (queue.length > 0) this.#queues.set(address, queue)
    this.#running++
    // Without this delay, thousands of tasks that end at once would block the main thread.
    void work().finally(() =>
      setImmediate(() => {
        this.#running--
        this.#next()
      }),
    )
  }
}
