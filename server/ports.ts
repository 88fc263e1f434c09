import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { type ServerOptions, type WebSocket, WebSocketServer } from 'ws'
import { MAX_TEXT_FRAME } from '#protocol/frame.ts'
import { hostOf, household } from './addresses.ts'
import { limits } from './limits.ts'
import { type Role, roles, type Settings } from './settings.ts'

type LinkRole = Exclude<Role, 'web'>

interface Listeners {
  /** Called for each request to the web port. */
  onRequest(request: IncomingMessage, response: ServerResponse): void
  /** Called for a new WebSocket link. `byPath`: the role was given by the path of the address. */
  onLink(socket: WebSocket, request: IncomingMessage, role: LinkRole, byPath: boolean): void
}

// Messages are not compressed: that would wait in the thread pool behind password hashes.
const socketOptions: ServerOptions & { closeTimeout: number } = {
  noServer: true,
  clientTracking: false,
  maxPayload: MAX_TEXT_FRAME,
  maxFragments: limits.link.fragments,
  closeTimeout: limits.link.closing,
}

/** The ports on which the server listens, one for each role. The web port also takes the other roles, by their path. */
export class Ports {
  readonly #servers: Server[] = []
  /** Number of open connections by address. */
  readonly #connections = new Map<string, number>()
  readonly #sockets = new WebSocketServer(socketOptions)

  constructor(
    readonly settings: Settings,
    /** Port of each role that is listening. */
    readonly numbers: Partial<Record<Role, number>>,
    readonly listeners: Listeners,
  ) {}

  async open() {
    for (const role of roles) if (role === 'web' || !this.settings.onePort) await this.#listen(role)
  }

  /** Accepts no further connections, and waits until the open ones have ended. */
  async close() {
    const ended = this.#servers.map(server => new Promise(done => server.close(done)))
    for (const server of this.#servers) server.closeIdleConnections()
    await Promise.all(ended)
  }

  /** Cuts all requests. WebSocket links are not affected. */
  cut() {
    for (const server of this.#servers) server.closeAllConnections()
  }

  async #listen(role: Role) {
    /** Connections whose request is being answered. Browsers send no second one before that. */
    const answering = new WeakSet<Duplex>()
    const server = createServer((request, response) => {
      const { socket } = request
      if (answering.has(socket)) return socket.destroy()
      answering.add(socket)
      response.once('close', () => answering.delete(socket))
      if (role === 'web') this.listeners.onRequest(request, response)
      else response.writeHead(426, { Connection: 'close' }).end()
    })
    server.timeout = limits.idleDownload
    // A proxy limits the connections of its clients by itself.
    if (!this.settings.proxy) server.on('connection', socket => this.#count(socket))
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      socket.on('error', () => socket.destroy())
      if (answering.has(socket)) return socket.destroy()
      const asked = role === 'web' ? (request.url ?? '').split('?')[0].slice(1) : role
      if (!hostOf(request) || !isLinkRole(asked))
        return socket.end('HTTP/1.1 400 Bad Request\r\n\r\n', () => socket.destroy())
      this.#sockets.handleUpgrade(request, socket, head, opened =>
        this.listeners.onLink(opened, request, asked, role === 'web'),
      )
    })
    await new Promise<void>((done, failed) => {
      server.once('error', failed).listen(this.settings.ports[role], done)
    })
    this.numbers[role] = (server.address() as AddressInfo).port
    this.#servers.push(server)
  }

  #count(socket: Socket) {
    const ip = household(socket.remoteAddress)
    const count = this.#connections.get(ip) ?? 0
    if (count >= this.settings.connections) return socket.destroy()
    this.#connections.set(ip, count + 1)
    socket.once('close', () => {
      const left = this.#connections.get(ip)! - 1
      if (left > 0) this.#connections.set(ip, left)
      else this.#connections.delete(ip)
    })
  }
}

const isLinkRole = (name: string): name is LinkRole => name !== 'web' && roles.includes(name as Role)
