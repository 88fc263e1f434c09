import { type ClientOptions, WebSocket } from 'ws'
import { decodeFrame, encodeFrame, type Field } from '#protocol/frame.ts'
import { gate } from '#protocol/gate.ts'
import { match } from '#protocol/match.ts'
import type { Messages } from '#protocol/message.ts'
import { room } from '#protocol/room.ts'
import { BLOCK_BYTES } from '#protocol/upload.ts'
import { userMessages } from '#protocol/user.ts'
import { type GameServer, type Options, startServer } from './index.ts'
import { md5 } from './secrets.ts'
import { type Role, roles } from './settings.ts'
import { clipHeader } from './upload/clips.ts'

const known: Partial<Record<Role, Messages>> = { gate, user: userMessages, match, room }

// biome-ignore lint/suspicious/noExplicitAny: a test reads replies as a script does
export type AnyRecord = Record<string, any>

/** A minimal client: it sends requests, waits for their replies, and collects pushes. */
export class TestLink {
  readonly pushes: AnyRecord[] = []
  readonly frames: Field[][] = []
  /** Close status of the link, once it has ended. */
  ended: number | undefined
  readonly #replies = new Map<string, (reply: AnyRecord) => void>()
  #listeners: (() => void)[] = []
  #next = 1

  private constructor(
    readonly socket: WebSocket,
    readonly role: Role,
  ) {
    socket.on('message', (data: Buffer, isBinary) => {
      const fields = decodeFrame(isBinary ? data : data.toString())
      this.frames.push(fields)
      if (fields[0] === 0) this.pushes.push(fields[1] as AnyRecord)
      if (fields[0] === 1) this.#replies.get(fields[1] as string)?.(fields[2] as AnyRecord)
      this.#wakeListeners()
    })
    socket.on('close', status => {
      this.ended = status
      this.#wakeListeners()
    })
    socket.on('error', () => {})
  }

  static async open(address: string, role: Role, options: ClientOptions = {}): Promise<TestLink> {
    const socket = new WebSocket(`ws://${address}`, options)
    const link = new TestLink(socket, role)
    await new Promise<void>((done, failed) => socket.once('open', done).once('error', failed))
    return link
  }

  send(...fields: Field[]) {
    this.socket.send(encodeFrame(fields))
  }

  /** Sends a request and returns its reply. A successful reply is checked against the protocol. */
  async ask(msg: string, fields: AnyRecord = {}, reqId = `REQ${this.#next++}`): Promise<AnyRecord> {
    const replied = new Promise<AnyRecord>(done => this.#replies.set(reqId, done))
    this.send(0, { msg, reqId, ...fields })
    const reply = await withTimeout(replied, `a reply to ${msg}`)
    if (reply.code >= 0) known[this.role]?.[msg]?.reply(reply, msg)
    return reply
  }

  /** Waits until `found` returns something. It is called again after each frame that arrives. */
  async until<T>(what: string, found: () => T | undefined | false): Promise<T> {
    for (;;) {
      const result = found()
      if (result !== undefined && result !== false) return result
      await withTimeout(new Promise<void>(done => this.#listeners.push(done)), what)
    }
  }

  /** Takes the oldest push of a unit from the list, and waits for one if there is none. */
  async push(unit: string, msg = 'Update'): Promise<AnyRecord> {
    const at = await this.until(`a push ${unit} ${msg}`, () => {
      const index = this.pushes.findIndex(push => push.unit === unit && push.msg === msg)
      return index >= 0 && { index }
    })
    return this.pushes.splice(at.index, 1)[0]
  }

  close() {
    this.socket.terminate()
  }

  #wakeListeners() {
    const listeners = this.#listeners
    this.#listeners = []
    for (const listener of listeners) listener()
  }
}

function withTimeout<T>(promise: Promise<T>, what: string): Promise<T> {
  let timer: NodeJS.Timeout
  const late = new Promise<never>((_, failed) => {
    timer = setTimeout(() => failed(new Error(`waited a minute for ${what}`)), 60_000)
  })
  return Promise.race([promise, late]).finally(() => clearTimeout(timer))
}

export interface TestServer extends GameServer {
  /** The time, and by how much the machine's clock is wrong, ms. */
  clock: { now: number; wrongBy: number }
}

/** Starts a server on free ports, with its data in memory and a clock that only the test moves. */
export async function testServer(options: Options = {}): Promise<TestServer> {
  const clock = { now: new Date(2026, 0, 31, 12).getTime(), wrongBy: 0 }
  const ports = Object.fromEntries(roles.map(role => [role, 0]))
  const server = await startServer({
    data: ':memory:',
    ports,
    now: () => clock.now + clock.wrongBy,
    uptime: options.now ?? (() => clock.now),
    sms: 'off',
    guestsPerHour: 1000,
    connections: 10_000,
    ...options,
  })
  return { ...server, clock }
}

export const clientInfo = { language: 'EN', deviceType: 'WEB', deviceId: '', openUDID: 'test', appVsn: '1' }

/** A WAV file with these samples. */
export const clip = (channels: number, rate: number, samples: Uint8Array): Uint8Array =>
  Buffer.concat([clipHeader(channels, rate, samples.length), samples])

/** Uploads a file as the game does. Returns its stored name, or the close status when the upload was refused. */
export async function upload(
  link: TestLink,
  id: string,
  kind: string,
  bytes: Uint8Array,
): Promise<string | number> {
  const isPicture = link.role === 'picture'
  if (isPicture) link.send('Image', kind, '../../a.png', id, 1, 1, 0, 0, 0)
  else link.send('File', kind, 'a.wav', id, 0)
  for (let at = 0; at < bytes.length; at += BLOCK_BYTES) {
    const block = bytes.subarray(at, at + BLOCK_BYTES)
    link.send('Block', id, block.length, block)
  }
  link.send('End', id)
  if (isPicture) {
    link.send('SaveSize', id, '_128', 9999, 9999)
    link.send('ResizeDone', id)
  }
  const done = isPicture ? 'ResizeDone' : 'FileDone'
  const answer = (frame: Field[]) => frame[0] === done && frame[1] === id
  return link.until(done, () => (link.frames.find(answer)?.[2] as string) ?? link.ended)
}

export interface TestPlayer {
  id: string
  token: string
  link: TestLink
  ask: TestLink['ask']
  push: TestLink['push']
}

/** Logs in at the gate as a guest with this secret, or with a login name and password. */
export async function enter(
  server: GameServer,
  who: { guest: string } | { loginId: string; password: string },
) {
  const gateLink = await TestLink.open(server.addr('gate'), 'gate')
  try {
    if ('guest' in who)
      return await gateLink.ask('LoginMd5', { loginId: '', pswdMD5: md5(who.guest), isGuest: 1, clientInfo })
    const { tag, time } = await gateLink.ask('GetLoginTag', { userId: who.loginId })
    const pswdMD5 = md5(tag + time + md5(who.password))
    return await gateLink.ask('LoginMd5', {
      loginId: who.loginId,
      tagTime: time,
      pswdMD5,
      clientInfo,
      userToken: '',
    })
  } finally {
    gateLink.close()
  }
}

export async function loginUser(address: string, userId: string, token: string): Promise<TestPlayer> {
  const link = await TestLink.open(address, 'user')
  const reply = await link.ask('Login', { userId, token, clientInfo, touchs: [] })
  if (reply.code !== 0) throw new Error(`login refused with ${reply.code}`)
  return { id: userId, token, link, ask: link.ask.bind(link), push: link.push.bind(link) }
}

/** A guest who is online. */
export async function player(server: GameServer, secret: string): Promise<TestPlayer> {
  const { userId, userSvr, token } = await enter(server, { guest: secret })
  return loginUser(userSvr, userId, token)
}
