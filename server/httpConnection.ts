import type { Socket } from 'node:net'
import type { ServerContext } from './context.ts'
import type { Holder } from './heldBytes.ts'
import { Intake } from './intake.ts'

/** Bytes that are parsed in one turn: they may be dozens of requests. */
const PIECE = 2 * 1024
/** With so many bytes waiting, no more are read until there is room. */
const MAX_WAITING = 32 * 1024

/** A connection of the web port that has not become a link: its requests are parsed when it is its address's turn. */
export class HttpConnection implements Holder {
  readonly #intake: Intake
  #isWaiting = false

  constructor(
    readonly socket: Socket,
    readonly ip: string,
    readonly server: Pick<ServerContext, 'mainThread' | 'heldBytes'>,
  ) {
    this.#intake = new Intake(socket, PIECE, bytes => {
      if (this.#intake.size > MAX_WAITING) socket.pause()
      server.heldBytes.grow(ip, bytes)
      this.#wait()
    })
  }

  /** As much as the client has not fetched is read ahead. */
  heldBytes(): number {
    return this.#intake.size + 2 * this.socket.writableLength
  }

  terminate() {
    this.#intake.drop()
    this.socket.destroy()
  }

  release() {
    this.#intake.release()
  }

  #wait() {
    if (this.#isWaiting || this.#intake.size === 0) return
    this.#isWaiting = true
    this.server.mainThread.share(this.ip, '', () => {
      this.#isWaiting = false
      if (this.socket.destroyed) return this.#intake.drop()
      if (this.#intake.size > 0) this.#intake.next()
      if (this.socket.isPaused() && this.#intake.size <= MAX_WAITING) this.socket.resume()
      this.#wait()
    })
  }
}
