import type { Link } from './link.ts'
import { rateLimited } from './refusal.ts'

/** For whom something is done: it is given up when his link has ended before it begins. */
export type Client = Pick<Link, 'ip' | 'player' | 'open'>

/** Work that takes long, but not on the main thread: a few pieces at once, one of each address in turn. */
export class SlowWork {
  /** By address; the next one is the first. */
  readonly #queues = new Map<string, (() => Promise<void>)[]>()
  #running = 0

  /** `concurrent`: pieces at once. `maxWaiting`: those that may wait for one address. */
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
    // Behind all others.
    if (queue.length > 0) this.#queues.set(address, queue)
    this.#running++
    // Thousands that end at once would let nobody else have a turn.
    void work().finally(() =>
      setImmediate(() => {
        this.#running--
        this.#next()
      }),
    )
  }
}
