import type { ServerResponse } from 'node:http'

/** So many answers of one address are sent at once. The others wait in order, and leave when their client has gone. */
export class Senders {
  #free: number
  readonly #waiting = new Set<() => void>()

  constructor(count: number) {
    this.#free = count
  }

  /** Does nothing when the client goes before it is his turn. */
  async run(response: ServerResponse, send: () => Promise<unknown>) {
    if (this.#free > 0) this.#free--
    else if (!(await this.#turn(response))) return
    try {
      await send()
    } finally {
      const [next] = this.#waiting
      if (next) next()
      else this.#free++
    }
  }

  #turn(response: ServerResponse): Promise<boolean> {
    return new Promise(settle => {
      const end = (isTurn: boolean) => {
        this.#waiting.delete(begin)
        response.off('close', leave)
        settle(isTurn)
      }
      const begin = () => end(true)
      const leave = () => end(false)
      this.#waiting.add(begin)
      response.once('close', leave)
    })
  }
}
