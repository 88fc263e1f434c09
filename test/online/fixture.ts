import type { Headless } from '#host/headless.ts'
import { seededRandomInt, testPlayer } from '#pool/data/fixture.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { dataIXOGame } from '#pool/ixo/Pool/game/online/dataIXOGame.ts'
import type { uiPoolGame } from '#pool/ixo/Pool/ui/match/uiPoolGame.ts'
import type { stChooseHole } from '#pool/ixo/Pool/ui/pocketCall/stChooseHole.ts'
import type { Answer, MsgVO } from '#pool/nt/messages.ts'
import { tcpDataLink } from '#pool/nt/nt_tcplink.ts'
import { openGame } from '#pool/ui/app/games.ts'
import { match as search } from '#protocol/match.ts'
import type { people } from '#protocol/people.ts'
import type { InviteRule } from '#protocol/records.ts'
import { type GameServer, type Options, startServer } from '#server/index.ts'
import { shoot } from '../match/fixture.ts'

const ports = { gate: 0, user: 0, match: 0, room: 0, picture: 0, clip: 0, web: 0 }
const START = new Date(2024, 2, 1, 12).getTime()
/** Ticks between two turns of the network. */
const STEP = 6

/** A whole game without menus, logged in as a guest. */
export class Player {
  /** The game that he has opened last. */
  ixo!: Ixo

  constructor(readonly h: Headless) {}

  get appEnv() {
    return this.h.page.appEnv
  }
  get id() {
    return this.appEnv.data.main.userId ?? ''
  }
  get lobby() {
    return this.appEnv.data.ixos.Pool
  }
  get screen() {
    return this.ixo.uiGameUI as uiPoolGame
  }
  get match() {
    return this.ixo.data.game as dataIXOGame
  }
  /** Name of the current state; "" without one. */
  get state() {
    return (!this.ixo?.deadOut && this.ixo?.curState?.name) || ''
  }

  /** Opens a match; `ixo` is set once its mode has loaded. */
  open(mode: string, gameId: string, round = 0) {
    const OnGameEnvVOInit = ({ ixo }: { ixo: Ixo }) => {
      this.ixo = ixo
    }
    openGame(this.appEnv, mode, { gameId, round, OnGameEnvVOInit }, 'uiGameUIClass')
  }
  /** Loads the page anew, and starts the login. */
  reload() {
    if (this.ixo) this.ixo.deadOut = 1
    this.h.restart()
    this.h.tick(2)
    this.appEnv.data.main.startLogin()
  }
  /** Plays as the computer would. The pull goes up to 380. */
  shoot(power = 220) {
    shoot(this.h, this.ixo, power)
  }
  callPocket(pocket: number) {
    const call = this.ixo.stChooseHole as stChooseHole
    const [x, y] = this.ixo.gameEnv.holePos[pocket]
    call.OnGndTouch(0, x, y, 0, 1)
    call.startShoot()
  }
}

/** Players and a real server on one clock, which runs as fast as the machine computes. */
export class OnlineGames {
  readonly players: Player[] = []
  server!: Pick<GameServer, 'addr' | 'close'>
  #now = START

  static async start(options: Options = {}) {
    const games = new OnlineGames()
    const now = () => games.now
    const randomInt = seededRandomInt()
    games.server = await startServer({ data: ':memory:', ports, now, randomInt, sms: 'off', ...options })
    return games
  }
  close() {
    return this.server.close()
  }
  /** The time of the page that is furthest on. */
  get now() {
    this.#now = Math.max(this.#now, ...this.players.map(({ h }) => h.tqz.now()))
    return this.#now
  }

  async addPlayer(options: Parameters<typeof testPlayer>[1] = {}) {
    const { h, main } = await testPlayer(null, {
      server: { addr: role => this.server.addr(role as 'web') },
      seed: this.players.length + 1,
      time: this.now,
      properties: { Language: 'EN' },
      height: 1334,
      ...options,
    })
    const player = new Player(h)
    this.players.push(player)
    main.startLogin()
    await this.until(() => player.lobby.isIXOLogined)
    return player
  }

  /** A tenth of a second for everybody, and a turn for the network. */
  async step() {
    const { now } = this
    // One whom a test has ticked alone waits for the others.
    const late = this.players.filter(({ h }) => h.tqz.now() < now - 100)
    for (const { h } of late.length ? late : this.players) h.tick(STEP)
    const patience = performance.now() + 2000
    do await new Promise(done => setImmediate(done))
    while (this.players.some(({ h }) => h.net.isWaiting) && performance.now() < patience)
  }
  /** Runs all games until `test` holds; throws after `ms` of game time. */
  async until(test: () => unknown, ms = 120_000) {
    for (let steps = 0; !test(); steps++) {
      if (steps * 100 > ms) throw new Error(`after ${ms} ms still not: ${test}\n${this.lastLines}`)
      await this.step()
    }
  }
  /** Of each player's debug output, for the message of a failed test. */
  get lastLines() {
    const linesOf = ({ h, state }: Player) => [
      `${state}:`,
      ...h.log.lines.slice(-30).map(line => line.slice(0, 120)),
    ]
    return this.players.map(player => linesOf(player).join('\n')).join('\n\n')
  }
  async advance(ms: number) {
    for (let time = 0; time < ms; time += 100) await this.step()
  }
  async #answer<R>(ask: (done: (reply: R) => void) => void) {
    const replies: R[] = []
    ask(reply => void replies.push(reply))
    await this.until(() => replies.length)
    return replies[0]
  }

  /** The badges in a player's profile, as the server counts them. */
  async medals({ id, appEnv: { data } }: Player) {
    const reply = await this.#answer<Answer<typeof people.GetUserInfo> | null>(done =>
      data.main.ask('GetUserInfo', { targetId: id }, 10, done, this),
    )
    return reply?.code === 0 ? reply.medals : {}
  }

  /** A turn-based match, which `first` accepts and begins. Gives its id. */
  async invite(first: Player, second: Player, mode: InviteRule['mode'] = '8Ball') {
    const rule = { mode, aimAid: 2, uiIXO: 'Pool' } as const
    const fields = { ixo: 'Pool', to: first.id, text: '', rule, bidGem: 0 } as const
    await this.#answer(done => second.appEnv.data.main.ask('InviteIXO', fields, 10, done, this))
    const gameId = await this.#answer<string>(done =>
      first.appEnv.data.main.ask(
        'AcceptIXOInvite',
        { ixo: 'Pool', frm: second.id },
        10,
        reply => done(reply?.code === 0 ? reply.gameId : ''),
        this,
      ),
    )
    if (!gameId) throw new Error('the invitation has failed')
    return gameId
  }

  /** A live match of 8-ball for 100 chips; a player alone gets a bot. Gives its id, and the players by seat. */
  async seek(...players: Player[]) {
    const room = { chip: 100, room: 'Pool-8Ball-1', isAR: 0 } as const
    const links = players.map(({ appEnv, lobby }) => new tcpDataLink(appEnv, '', lobby.matchSvr, search))
    const ask = <N extends keyof typeof search>(i: number, vo: MsgVO<typeof search, N>) => {
      const { userId, userToken: token } = players[i].appEnv.data.main
      return this.#answer<Answer<(typeof search)[N]> | string | undefined>(done =>
        links[i].sendReq({ ...vo, userId: userId ?? '', token }, (_, reply) => done(reply), this, 10),
      )
    }
    for (const [i, link] of links.entries()) {
      link.connect()
      await ask(i, { msg: 'Login', userId: '', token: '' })
      await ask(i, { msg: 'StartSeek', ...room })
    }
    if (players.length === 1) await this.advance(10_000)
    let game: { gameId: string; users: string[] } | undefined
    for (const i of links.keys()) {
      const reply = await ask(i, {
        msg: 'SeekGame',
        ...room,
        maxDis: -1,
        count: players.length === 1 ? 4 : 0,
      })
      game = typeof reply === 'object' && reply.code === 0 ? reply.game : undefined
      if (!game) throw new Error(`the search has failed: ${JSON.stringify(reply)}`)
    }
    for (const link of links) link.disconnect()
    const { gameId = '', users = [] } = game ?? {}
    return { gameId, seats: players.toSorted((a, b) => users.indexOf(a.id) - users.indexOf(b.id)) }
  }

  /** Opens a match for these players, and waits until each sees the table. */
  async enter(mode: string, gameId: string, ...players: Player[]) {
    const before = players.map(({ ixo }) => ixo)
    for (const player of players) player.open(mode, gameId)
    await this.until(() => players.every((player, i) => player.ixo !== before[i] && player.state))
  }
  /** Whoever has the turn shoots. Ends when somebody may aim again, or all see the result. */
  async playShot(power?: number, players = this.players) {
    const next = () => players.find(({ state }) => state === 'stAim')
    const isOver = () => players.every(({ state }) => state === 'stOverXSPvP')
    await this.until(() => next() || isOver(), 600_000)
    await this.advance(500)
    next()?.shoot(power)
    await this.advance(500)
    await this.until(() => next() || isOver(), 600_000)
    return !isOver()
  }
}
