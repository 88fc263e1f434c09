/** Measures how long other players wait, and what the server needs, while one address attacks it. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import sharp from 'sharp'
import { encodeFrame, MAX_TEXT_FRAME } from '#protocol/frame.ts'
import { type AnyRecord, clientInfo, clip, enter, TestLink, upload } from './fixture.ts'
import type { GameServer, Role } from './index.ts'
import { limits } from './limits.ts'
import { startProcess } from './matches.bench.ts'

const ATTACK_MS = 6000
const PLAYERS = 20
const ALMOST_TOO_LARGE = MAX_TEXT_FRAME - 1000
const ATTACKER = { localAddress: '127.0.0.2', family: 4 }
const OTHERS = { localAddress: '127.0.0.3', family: 4 }

async function open(server: GameServer, role: Role, guest: string, from: object): Promise<TestLink> {
  const { userId, token } = await enter(server, { guest })
  const link = await TestLink.open(server.addr(role), role, from)
  if (role === 'user') await link.ask('Login', { userId, token, clientInfo })
  else link.send('Login', userId, token)
  return link
}

/** Attacks from one address, over thirty links or as many connections as the server accepts. Each runs until its end. */
class Attacker {
  readonly #end = performance.now() + ATTACK_MS + 2000

  constructor(readonly server: GameServer) {}

  get #goesOn(): boolean {
    return performance.now() < this.#end
  }

  requests = () => this.#flood({ msg: 'LoginIXO', ixo: 'Pool' })
  writes = () => this.#flood({ msg: 'ResetGeoPos', geopos: [10.1, 20.2] })
  large = () => this.#flood({ msg: 'GetPushOpts', padding: 'x'.repeat(ALMOST_TOO_LARGE) })
  /** As many small fields as are allowed. */
  fields = () =>
    this.#flood({
      msg: 'GetPushOpts',
      padding: Array.from({ length: limits.link.fields - 10 }, (_, i) => ({ [i.toString(36)]: 0 })),
    })
  /** Never reads the replies. */
  unread = () => this.#flood({ msg: 'GetShowUsers', isGetVO: 1 }, link => link.socket.pause())

  async #flood(message: AnyRecord, prepare = (_: TestLink) => {}) {
    const frame = encodeFrame([0, { ...message, reqId: 'FLOOD' }])
    await this.#lanes(30, async i => {
      const link = await open(this.server, 'user', `attacker ${i}`, ATTACKER)
      prepare(link)
      for (; this.#goesOn && link.ended === undefined; await sleep(2))
        for (let i = 0; i < 50 && link.socket.bufferedAmount < 4 << 20; i++) link.socket.send(frame)
    })
  }

  /** Sends only the beginning of long messages. */
  async halves() {
    await this.#lanes(400, async () => {
      const link = await TestLink.open(this.server.addr('gate'), 'gate', ATTACKER).catch(() => undefined)
      link?.socket.send('x'.repeat(ALMOST_TOO_LARGE), { fin: false })
      while (this.#goesOn) await sleep(100)
    })
  }

  /** Uploads small files that contain large pictures. */
  async pictures() {
    const create = { width: 4000, height: 4000, channels: 3, background: 'red' } as const
    await this.#uploads('picture', 'avt', await sharp({ create }).png({ progressive: true }).toBuffer())
  }
  clips = () => this.#uploads('clip', 'wav', longClip())

  async #uploads(role: 'picture' | 'clip', kind: string, file: Uint8Array) {
    await this.#lanes(10, async i => {
      while (this.#goesOn) {
        const link = await open(this.server, role, `attacker ${i}`, ATTACKER)
        await upload(link, 'a', kind, file)
        link.close()
      }
    })
  }

  /** Requests a clip over many connections, and reads none of them. */
  async downloads() {
    const name = await upload(await open(this.server, 'clip', 'attacker', ATTACKER), 'a', 'wav', longClip())
    const [host, port] = this.server.addr('web').split(':')
    await this.#lanes(400, async () => {
      const socket = connect({ host, port: Number(port), ...ATTACKER }).pause()
      socket.on('error', () => {}).write(`GET /sound/${name}.wav HTTP/1.1\r\nHost: localhost\r\n\r\n`)
      while (this.#goesOn) await sleep(100)
    })
  }

  async #lanes(count: number, run: (lane: number) => Promise<void>) {
    await Promise.race([
      Promise.all(Array.from({ length: count }, (_, i) => run(i))),
      sleep(ATTACK_MS + 3000),
    ])
  }
}
const kinds = [
  'requests',
  'writes',
  'large',
  'fields',
  'unread',
  'halves',
  'pictures',
  'clips',
  'downloads',
] as const

const longClip = () => clip(2, 48_000, new Uint8Array(11_000_000))

/** Lets each player send ten requests a second. Returns the time within which 99 % were answered, ms. */
async function measure(players: readonly TestLink[]): Promise<number> {
  const waits: number[] = []
  const end = performance.now() + ATTACK_MS
  const ask = async (link: TestLink) => {
    while (performance.now() < end) {
      const began = performance.now()
      await link.ask('GetPushOpts')
      waits.push(performance.now() - began)
      await sleep(Math.max(0, 100 - (performance.now() - began)))
    }
  }
  await Promise.all(players.map(ask))
  return waits.sort((a, b) => a - b)[Math.floor(waits.length * 0.99)]
}

async function underAttack() {
  const figures = []
  for (const kind of kinds) {
    const data = mkdtempSync(join(tmpdir(), 'attack-'))
    const server = await startProcess(data)
    try {
      const players = []
      for (let i = 0; i < PLAYERS; i++) players.push(await open(server, 'user', `player ${i}`, OTHERS))
      const attacker = fork(import.meta.filename, [server.addr('web'), kind], {
        execArgv: ['--import', 'tsx'],
      })
      const ended = once(attacker, 'exit')
      await sleep(2000)
      const wait = await measure(players)
      const status = readFileSync(`/proc/${server.pid}/status`, 'utf8')
      const peak = Number(/VmHWM:\s+(\d+)/.exec(status)?.[1]) / 1000
      await ended
      figures.push(
        {
          name: `server-under-attack-${kind}`,
          value: wait,
          unit: 'ms for 99 of 100 requests of others',
          // While hundreds of downloads begin at once, the others wait longer for some seconds.
          atMost: kind === 'downloads' ? 500 : 100,
        },
        { name: `server-memory-${kind}`, value: peak, unit: 'MB', atMost: 300 },
      )
    } finally {
      await server.close()
      rmSync(data, { recursive: true })
    }
  }
  return figures
}

export const benches = [underAttack]

if (process.argv[1] === import.meta.filename && process.send) {
  const [, , web, kind] = process.argv
  const addr = (role: Role) => (role === 'web' ? web : `${web}/${role}`)
  await new Attacker({ addr, mailbox: [], close: async () => {} })[kind as (typeof kinds)[number]]()
  process.exit()
}
