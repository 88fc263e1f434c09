import { FairQueue } from './fairQueue.ts'
import type { Link } from './link.ts'
import { rateLimited } from './refusal.ts'

/** For whom something is done: it is given up when his link has ended before it begins. */
export type Client = Pick<Link, 'ip' | 'player' | 'open'>

/** So many pieces ago somebody's turn still counts against him. */
const LATELY = 3

/** Work that takes long, but not on the main thread: a few pieces at once, by the order of a fair queue. */
export class SlowWork {
  readonly #queue = new FairQueue<() => Promise<void>>(LATELY)
  /** By address. */
  readonly #waiting = new Map<string, number>()
  #running = 0

  /** `concurrent`: pieces at once. `maxWaiting`: those that may wait for one address. */
  constructor(
    readonly concurrent: number,
    readonly maxWaiting: number,
  ) {}

  async run<T>(client: Client, work: () => Promise<T>): Promise<T> {
    const { ip } = client
    const waiting = this.#waiting.get(ip) ?? 0
    if (waiting >= this.maxWaiting || !client.open) rateLimited()
    this.#waiting.set(ip, waiting + 1)
    return new Promise((done, failed) => {
      this.#queue.add(ip, client.player, async () => {
        this.#leave(ip)
        try {
          if (!client.open) rateLimited()
          done(await work())
        } catch (error) {
          failed(error)
        }
      })
      this.#next()
    })
  }

  #leave(ip: string) {
    const waiting = this.#waiting.get(ip)! - 1
    if (waiting > 0) this.#waiting.set(ip, waiting)
    else this.#waiting.delete(ip)
  }

  #next() {
    if (this.#running >= this.concurrent) return
    const work = this.#queue.next()
    if (!work) return
    this.#running++
    // One address may have several at once, so a piece counts when it begins.
    this.#queue.end(1)
    // Thousands that end at once would let nobody else have a turn.
    void work().finally(() =>
      setImmediate(() => {
        this.#running--
        this.#next()
      }),
    )
  }
}
