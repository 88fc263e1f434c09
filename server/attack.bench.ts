/** What players notice while another address does its worst. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import sharp from 'sharp'
import type { Field } from '#protocol/frame.ts'
import { BLOCK_BYTES } from '#protocol/upload.ts'
import { type AnyRecord, clientInfo, clip, enter, TestLink } from './fixture.ts'
import type { GameServer, Role } from './index.ts'
import { measure, newMatch, startProcess } from './matches.bench.ts'

const MATCHES = 100
const ATTACKER = { localAddress: '127.0.0.2', family: 4 }
const LINKS = 24
const FLOOD_MS = 8000

/** Another address, from which a guest floods the server in every way at once. */
class Attacker {
  readonly #end = performance.now() + FLOOD_MS
  #player: AnyRecord = {}

  constructor(readonly server: GameServer) {}

  async run() {
    this.#player = await enter(this.server, { guest: 'attacker' })
    const name = await this.#storeClip()
    await Promise.all([
      this.#largeMatch(),
      this.#largeMessages(),
      this.#binaryMessages(),
      this.#pictures(),
      this.#downloads(name),
    ])
  }

  /** Sends until the time is over, as fast as the server reads. */
  async #flood(link: TestLink, ...fields: Field[]) {
    while (performance.now() < this.#end && link.ended === undefined) {
      for (let i = 0; i < 50 && link.socket.bufferedAmount < 4 << 20; i++) link.send(...fields)
      await sleep(5)
    }
    link.close()
  }

  async #login(role: Role, msg: string, fields: AnyRecord = {}): Promise<TestLink> {
    const { userId, token } = this.#player
    const link = await TestLink.open(this.server.addr(role), role, ATTACKER)
    await link.ask(msg, { userId, token, clientInfo, ...fields })
    return link
  }

  /** A match is padded, and then fetched again and again without an answer. */
  async #largeMatch() {
    const friend = await enter(this.server, { guest: 'accomplice' })
    const user = await this.#login('user', 'Login')
    const rule = { mode: '8Ball', aimAid: 0, uiIXO: 'Pool' }
    await user.ask('InviteIXO', { ixo: 'Pool', to: friend.userId, text: '', rule, bidGem: 0 })
    const other = await TestLink.open(this.server.addr('user'), 'user', ATTACKER)
    await other.ask('Login', { userId: friend.userId, token: friend.token, clientInfo })
    const { gameId } = await other.ask('AcceptIXOInvite', { ixo: 'Pool', frm: this.#player.userId })
    const room = await TestLink.open(this.server.addr('room'), 'room', ATTACKER)
    await room.ask('LoginIXOGame', {
      userId: friend.userId,
      token: friend.token,
      ixo: 'Pool',
      gameId,
      clientInfo,
    })
    const balls = Array.from({ length: 16 }, (_, idx) => ({ idx, pos: [idx, 0, 0] }))
    const moves = [{ op: 'giveUpTurn', time: 1, padding: 'x'.repeat(250_000) }]
    for (let round = 0; round < 12; round++) {
      const end = { round, time: 1, moveId: 1, nextState: { balls }, nextUser: friend.userId, moves }
      await room.ask('IXOGameEndRound', end)
    }
    await this.#flood(room, 0, { msg: 'GetIXOGameRound', round: 0, num: 10_000 })
  }

  async #largeMessages() {
    const links = await Promise.all(Array.from({ length: LINKS }, () => this.#login('match', 'Login')))
    await Promise.all(links.map(link => this.#flood(link, 0, { msg: 'Scan', padding: 'x'.repeat(400_000) })))
  }

  async #binaryMessages() {
    const open = () => TestLink.open(this.server.addr('gate'), 'gate', ATTACKER)
    const links = await Promise.all(Array.from({ length: LINKS }, open))
    const fields = [0, { msg: 'GetLoginTag', userId: Array(5000).fill(0) }, new Uint8Array(1)]
    await Promise.all(links.map(link => this.#flood(link, ...fields)))
  }

  /** Small files that are large pictures, each on a new link that does not wait for the end. */
  async #pictures() {
    const create = { width: 4000, height: 4000, channels: 3, background: 'red' } as const
    const picture = await sharp({ create }).toColourspace('rgb16').png({ progressive: true }).toBuffer()
    while (performance.now() < this.#end) {
      const link = await this.#upload('picture', ['Image', 'avt', 'a.png', 'a', 1, 1, 0, 0, 0], picture)
      await sleep(200)
      link.close()
    }
  }

  async #upload(role: Role, head: Field[], bytes: Uint8Array): Promise<TestLink> {
    const link = await TestLink.open(this.server.addr(role), role, ATTACKER)
    link.send('Login', this.#player.userId, this.#player.token)
    link.send(...head)
    for (let at = 0; at < bytes.length; at += BLOCK_BYTES) {
      const block = bytes.subarray(at, at + BLOCK_BYTES)
      link.send('Block', 'a', block.length, block)
    }
    link.send('End', 'a')
    return link
  }

  async #storeClip(): Promise<string> {
    const link = await this.#upload(
      'clip',
      ['File', 'wav', 'a.wav', 'a', 0],
      clip(2, 48_000, new Uint8Array(11_000_000)),
    )
    const name = await link.until('the clip', () => link.frames.find(([kind]) => kind === 'FileDone')?.[2])
    link.close()
    return String(name)
  }

  /** A clip is asked for on many connections that never read. */
  async #downloads(name: string) {
    const [host, port] = this.server.addr('web').split(':')
    const request = `GET /sound/${name}.wav HTTP/1.1\r\nHost: localhost\r\n\r\n`
    const sockets = Array.from({ length: 200 }, () => {
      const socket = connect({ host, port: Number(port), ...ATTACKER }).pause()
      socket.on('error', () => {}).write(request.repeat(3))
      return socket
    })
    await sleep(this.#end - performance.now())
    for (const socket of sockets) socket.destroy()
  }
}

async function underAttack() {
  const data = mkdtempSync(join(tmpdir(), 'attack-'))
  const server = await startProcess(data)
  try {
    const matches = []
    while (matches.length < MATCHES) matches.push(await newMatch(server, matches.length))
    const attacker = fork(import.meta.filename, [server.addr('web')], { execArgv: ['--import', 'tsx'] })
    const ended = once(attacker, 'exit')
    await sleep(FLOOD_MS / 2)
    const value = await measure(matches, 2000)
    await ended
    return [{ name: 'server-under-attack', value, unit: 'ms for 99 of 100 moves' }]
  } finally {
    await server.close()
    rmSync(data, { recursive: true })
  }
}

export const benches = [underAttack]

if (process.argv[1] === import.meta.filename && process.send) {
  const web = process.argv[2]
  const addr = (role: Role) => (role === 'web' ? web : `${web}/${role}`)
  await new Attacker({ addr, mailbox: [], close: async () => {} }).run()
  process.exit()
}
