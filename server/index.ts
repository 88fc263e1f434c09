import { mkdirSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server } from 'node:http'
import { type AddressInfo, isIPv6, type Socket } from 'node:net'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { type WebSocket, WebSocketServer } from 'ws'
import { account } from '#protocol/account.ts'
import { chat, news } from '#protocol/chat.ts'
import { MAX_TEXT_FRAME } from '#protocol/frame.ts'
import { gate } from '#protocol/gate.ts'
import { gifts, quest, signIn } from '#protocol/gifts.ts'
import { contests, lobby } from '#protocol/lobby.ts'
import { match } from '#protocol/match.ts'
import { notes } from '#protocol/notes.ts'
import { people, relations } from '#protocol/people.ts'
import { room } from '#protocol/room.ts'
import { story } from '#protocol/story.ts'
import { addBots } from './bots.ts'
import { ServerContext } from './context.ts'
import { FolderFiles, MemoryFiles } from './files.ts'
import { accountSecurity } from './gate/account.ts'
import { logins } from './gate/login.ts'
import { type Sms, SmsCodes } from './gate/sms.ts'
import { HttpConnection, hasBody, MAX_HEADER } from './httpConnection.ts'
import { startJobs } from './jobs.ts'
import { hostOf, Link, MAX_FRAGMENTS } from './link.ts'
import { Search } from './match/search.ts'
import { Passwords } from './passwords.ts'
import { handleRequest, type Services, services } from './requests.ts'
import { Rooms } from './room/rooms.ts'
import { type Options, type Role, roles, type Settings, withDefaults } from './settings.ts'
import { inSteps } from './steps.ts'
import { Store } from './store/index.ts'
import { MINUTE, SECOND } from './time.ts'
import { takeUploads, UploadWork } from './upload/uploads.ts'
import { accounts } from './user/account.ts'
import { chats } from './user/chat.ts'
import { prizeContests } from './user/contests.ts'
import { calendar, giftBox, quests } from './user/gifts.ts'
import { lobbies } from './user/lobby.ts'
import { bulletins } from './user/news.ts'
import { noteBoard } from './user/notes.ts'
import { lookUps } from './user/people.ts'
import { friendships } from './user/relations.ts'
import { storyProgress } from './user/story.ts'
import { Web } from './web/web.ts'

export type { Options, Role } from './settings.ts'

/** Refused connections that wait to be ended: each takes some memory, and a file descriptor. */
const MAX_REFUSED = 500

export interface GameServer {
  /** Address of a role as channels open it: host and port, with one port for all also the role's path. */
  addr(role: Role): string
  /** The newest text messages. */
  mailbox: readonly Sms[]
  /** Ends all links and writes what is open. */
  close(): Promise<void>
}

/** Starts all server roles in this process. Several may run side by side, each with its own data. */
export async function startServer(options: Options = {}): Promise<GameServer> {
  // Small buffers share a piece of memory, which stays as long as one of them waits for its client: 8 KB for each frame.
  Buffer.poolSize = 512
  const settings = withDefaults(options)
  const inMemory = settings.data === ':memory:'
  if (!inMemory) mkdirSync(settings.data, { recursive: true })
  const store = new Store(inMemory ? ':memory:' : join(settings.data, 'game.db'), settings.now)
  const files = inMemory ? new MemoryFiles() : new FolderFiles(join(settings.data, 'files'))
  const ports: Partial<Record<Role, number>> = {}
  const context = new ServerContext(settings, store, files, ports)
  context.transaction(() => addBots(context))

  const mailbox: Sms[] = []
  const web = new Web(context, mailbox)
  const rooms = new Rooms(context)
  const search = new Search(context)
  const uploads = new UploadWork(context)
  const requests = requestServices(context, mailbox, rooms, search)
  const links = new Set<Link>()
  // No compression: it would wait in the thread pool behind pictures and password hashes.
  const sockets = new WebSocketServer({
    noServer: true,
    clientTracking: false,
    maxPayload: MAX_TEXT_FRAME,
    // Chromium sends 512 KB in 16 at most.
    maxFragments: MAX_FRAGMENTS,
    maxBufferedChunks: 1024,
    // Its pongs would keep all that was read with the ping; links answer by themselves.
    autoPong: false,
    // The client has none, and a name of some KB would stay with the link.
    handleProtocols: () => false,
  })

  function open(socket: WebSocket, stream: Duplex, request: IncomingMessage, role: Role, byPath: boolean) {
    // Only the first one counts. So short a text does not keep the whole header in memory.
    const languages = String(request.headers['accept-language'] ?? '').slice(0, 12)
    const link = new Link(
      socket,
      stream,
      role,
      hostOf(request)!,
      byPath,
      ipOf(request, settings),
      languages,
      context,
    )
    const connection = connections.get(stream)
    const isKnown = connection !== undefined && context.heldBytes.replace(connection, link)
    if (!isKnown && !context.heldBytes.add(link)) return socket.terminate()
    const known = requests[role]
    link.onFrame = known
      ? fields => handleRequest(context, known, link, fields)
      : takeUploads(context, uploads, link)
    link.onClose = () => {
      links.delete(link)
      context.heldBytes.remove(link)
      leave(link)
    }
    links.add(link)
  }

  /** A link has ended. What the disk has no room for is tried again, so that nobody waits for who has gone. */
  function leave(link: Link, tries = 100) {
    try {
      context.transaction(() => {
        search.leave(link)
        rooms.leave(link)
      })
    } catch (error) {
      settings.log(`fault when a link ended: ${(error as Error).stack}`)
      if (tries > 1) return void setTimeout(() => isClosing || leave(link, tries - 1), SECOND).unref()
    }
    context.unbindLink(link)
    context.flushPushes()
  }

  const connections = new Map<Duplex, HttpConnection>()
  /** Those for which there is no room, until they are ended. */
  let refused = 0
  function connect(socket: Socket) {
    context.mainThread.hasConnection = true
    // It has ended before it was accepted, and nobody knows whose it was.
    if (!socket.remoteAddress) return socket.destroy()
    const connection = new HttpConnection(socket, addressOf(socket.remoteAddress), context)
    const begin = () => {
      if (socket.destroyed) context.heldBytes.remove(connection)
      else socket.resume()
    }
    // Behind a proxy all connections have its address.
    if (settings.proxy) begin()
    else if (!context.heldBytes.add(connection, begin)) {
      // Not at once, if possible: whoever then opened the next one would be accepted for ever.
      if (refused === MAX_REFUSED) return connection.terminate()
      refused++
      return context.mainThread.share(connection.ip, '', () => {
        refused--
        connection.terminate()
      })
    }
    connections.set(socket, connection)
    socket.once('close', () => {
      connections.delete(socket)
      // What it has waiting in queues keeps it in memory.
      context.mainThread.share(connection.ip, '', async () => {
        await web.answered(connection.ip)
        context.heldBytes.remove(connection)
      })
    })
  }

  const servers: Server[] = []
  async function listen(role: Role) {
    const server = createServer({ maxHeaderSize: MAX_HEADER }, (request, response) => {
      // A body would be read to its end, however long it is.
      if (hasBody(request)) {
        response.setHeader('Connection', 'close')
        connections.get(request.socket)?.stopReading()
      }
      if (role !== 'web') return response.writeHead(426).end()
      connections.get(request.socket)?.begin(request, response)
      web.answer(request, response, ipOf(request, settings))
    })
    // Node would answer by itself, however many come.
    server.on('checkExpectation', ({ socket }: IncomingMessage) => socket.destroy())
    // Nobody who has stopped reading keeps a file open.
    server.timeout = MINUTE
    // While a browser keeps connections that it does not use, others at its address may wait. A proxy keeps its own.
    if (!settings.proxy) server.keepAliveTimeout = SECOND
    server.on('connection', connect)
    // Nothing is read before `connect` says so.
    Object.assign(server, { pauseOnConnect: true })
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      socket.on('error', destroy)
      connections.get(socket)?.release()
      const asked = role === 'web' ? (request.url ?? '').split('?')[0].slice(1) : role
      if (!hostOf(request) || !isLinkRole(asked))
        return socket.end('HTTP/1.1 400 Bad Request\r\n\r\n', () => socket.destroy())
      sockets.handleUpgrade(request, socket, head, opened =>
        open(opened, socket, request, asked, role === 'web'),
      )
    })
    await new Promise<void>((done, failed) => {
      server.once('error', failed)
      // Connections that no longer fit in are tried again by the client after one second, and then after three.
      server.listen({ port: settings.ports[role], backlog: 4096 }, done)
    })
    ports[role] = (server.address() as AddressInfo).port
    servers.push(server)
  }

  let isClosing = false
  async function close() {
    isClosing = true
    stopJobs()
    clearInterval(watch)
    // That includes the connections of links.
    const closed = servers.map(server => new Promise(done => server.close(done)))
    for (const link of links) link.close(1001)
    for (const server of servers) server.closeIdleConnections()
    // What does not close within a second is cut, also what is neither a link nor a request any more.
    const cut = setInterval(() => {
      for (const socket of connections.keys()) socket.destroy()
    }, 1000)
    await Promise.all(closed)
    clearInterval(cut)
    uploads.decoder.end()
    // A message that is being handled needs the store.
    for (let waits = 0; links.size > 0 && waits < 100; waits++) await sleep(10)
    store.close()
  }

  const stopJobs = startJobs(context, rooms, search)
  // A fiftieth of them at a time: thousands of pings take a while.
  const watched = inSteps(links, 50)
  const watch = setInterval(() => {
    for (const link of watched.next().value) link.watch(performance.now())
  }, 100)
  try {
    for (const role of roles) if (role === 'web' || !settings.onePort) await listen(role)
  } catch (error) {
    await close()
    throw error
  }
  return {
    addr: role =>
      settings.onePort && role !== 'web' ? `localhost:${ports.web}/${role}` : `localhost:${ports[role]}`,
    mailbox,
    close,
  }
}

/** A function of its own, so that it keeps nothing of the request in memory. */
function destroy(this: Duplex) {
  this.destroy()
}

const isLinkRole = (name: string): name is Exclude<Role, 'web'> =>
  name !== 'web' && roles.includes(name as Role)

/** Which messages each role answers. The upload roles have frames of their own. */
function requestServices(
  context: ServerContext,
  mailbox: Sms[],
  rooms: Rooms,
  search: Search,
): Partial<Record<Role, Services>> {
  const passwords = new Passwords(context)
  const codes = new SmsCodes(context, mailbox)
  return {
    gate: new Map(
      services(gate, { ...logins(context, passwords), ...accountSecurity(context, passwords, codes) }),
    ),
    user: new Map([
      ...services(account, accounts(context, passwords)),
      ...services(people, lookUps(context)),
      ...services(relations, friendships(context)),
      ...services(lobby, lobbies(context)),
      ...services(story, storyProgress(context)),
      ...services(chat, chats(context)),
      ...services(news, bulletins(context)),
      ...services(gifts, giftBox(context)),
      ...services(quest, quests(context)),
      ...services(signIn, calendar(context)),
      ...services(contests, prizeContests(context)),
      ...services(notes, noteBoard(context)),
    ]),
    match: new Map(services(match, search.requests())),
    room: new Map(services(room, rooms.requests())),
  }
}

/** Behind a proxy the player's address is what the proxy has added last. */
function ipOf(request: IncomingMessage, settings: Settings): string {
  const forwarded =
    settings.proxy &&
    String(request.headers['x-forwarded-for'] ?? '')
      .split(',')
      .at(-1)
      ?.trim()
  return addressOf(forwarded || request.socket.remoteAddress)
}

/** Who shares what the server has to give. One household has a whole block of IPv6 addresses, 64 bits long. */
function addressOf(ip = ''): string {
  const mapped = /^::ffff:([\d.]+)$/i.exec(ip)
  if (mapped) return mapped[1]
  if (!isIPv6(ip)) return ip
  const [head, tail] = ip.split('::')
  const groups = head.split(':')
  const missing = tail === undefined ? 0 : 8 - groups.length - tail.split(':').length
  return [...groups, ...Array(missing).fill('0'), ...(tail?.split(':') ?? [])].slice(0, 4).join(':')
}
