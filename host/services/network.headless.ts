import { WebSocket } from 'ws'
import { decodeFrame, encodeFrame, type Field } from '#protocol/frame.ts'
import type { Link, OpenLink } from './channel.ts'
import type { Get } from './web.ts'

/** The game server that a test has started. */
export interface TestServer {
  addr(role: string): string
}

/** Ports that the game's configuration names. */
const ROLES: Readonly<Record<string, string>> = {
  6010: 'gate',
  6011: 'user',
  6012: 'match',
  6013: 'room',
  6050: 'picture',
  6051: 'clip',
  10071: 'web',
}

/** The network of a test: a real server, or frames that the test answers itself. */
export class TestNetwork {
  /** Plays the server: gets the fields of each frame, and may send any number of its own. */
  serve: ((address: string, fields: Field[], send: (...fields: Field[]) => void) => void) | null = null
  /** 1 keeps links from coming up. */
  down: 0 | 1 = 0
  #links = new Set<() => void>()

  /** Number of answers that the real server still owes to each link. The answer to the connection counts, too. */
  #owed = new Map<() => void, number>()

  constructor(readonly server: TestServer | null) {}

  /** While this is true, a test that runs faster than real time waits. */
  get isWaiting() {
    return [...this.#owed].some(([cut, count]) => count > 0 && this.#links.has(cut))
  }

  /** Cuts all links. */
  drop() {
    for (const cut of [...this.#links]) cut()
  }

  readonly open: OpenLink = (address, on) => {
    const cut = () => {
      if (this.#links.delete(cut)) on.down()
    }
    this.#links.add(cut)
    const forget = () => this.#links.delete(cut)
    if (this.down || (!this.serve && !this.server)) {
      cut()
      return { send() {}, close() {} }
    }
    return this.serve
      ? this.#play(address, on.message, on.up, forget)
      : this.#connect(address, on, cut, forget)
  }

  #play(address: string, tell: (message: string) => void, up: () => void, forget: () => void): Link {
    const send = (...fields: Field[]) => tell(encodeFrame(fields) as string)
    up()
    return {
      send: message => {
        const fields = decodeFrame(message)
        if (fields.length) this.serve?.(address, fields, send)
      },
      close: forget,
    }
  }

  #connect(address: string, on: Parameters<OpenLink>[1], cut: () => void, forget: () => void): Link {
    const socket = new WebSocket(`ws://${this.#real(address)}`)
    const owe = (count: number) => this.#owed.set(cut, (this.#owed.get(cut) ?? 0) + count)
    owe(1)
    socket.on('open', () => owe(-1))
    socket.on('open', on.up)
    socket.on('message', (data: Buffer) => data.toString('latin1', 0, 7) === '[1,"REQ' && owe(-1))
    socket.on('close', () => this.#owed.delete(cut))
    socket.on('message', (data: Buffer, binary) =>
      on.message(binary ? new Uint8Array(data) : data.toString()),
    )
    socket.on('close', cut)
    socket.on('error', cut)
    return {
      send: message => {
        if (typeof message === 'string' && message.includes('"reqId"')) owe(1)
        socket.send(message)
      },
      close: () => {
        forget()
        socket.close()
      },
    }
  }

  /** Where the test's server listens in place of an address that the game names. */
  #real(address: string) {
    const [, port = '', path = ''] = /^[^:/]+(?::(\d+))?(?:\/(\w+))?/.exec(address) ?? []
    const role = Object.values(ROLES).includes(path) ? path : ROLES[port]
    return role && this.server ? this.server.addr(role) : address
  }

  readonly get: Get = async (url, headers, ms) => {
    const { host = '', pathname = '', search = '' } = URL.canParse(url) ? new URL(url) : {}
    const nothing = { status: 0, bytes: new Uint8Array(), type: '' }
    if (!this.server || this.down || !host) return nothing
    try {
      const answer = await fetch(`http://${this.#real(host)}${pathname}${search}`, {
        headers,
        signal: AbortSignal.timeout(ms),
      })
      const bytes = new Uint8Array(await answer.arrayBuffer())
      return { status: answer.status, bytes, type: answer.headers.get('content-type') ?? '' }
    } catch {
      return nothing
    }
  }
}
