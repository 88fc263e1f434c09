import { fork } from 'node:child_process'
import type { AddressInfo } from 'node:net'
import { WebSocket, WebSocketServer } from 'ws'
import { encodeFrame } from '#protocol/frame.ts'
import { clientInfo, enter, loginUser, player, type TestServer, testServer } from './fixture.ts'
import { md5 } from './secrets.ts'

const LINKS = 500
/** Requests that each link has in progress at a time. */
const IN_FLIGHT = 4
/** First character of a reply. */
const REPLY = '1'.charCodeAt(0)

/** Runs as many rounds as possible within a time, several at once. Returns the number of rounds a second. */
async function rate(
  ms: number,
  concurrency: number,
  round: (lane: number) => Promise<unknown>,
): Promise<number> {
  let count = 0
  const began = performance.now()
  const lane = async (i: number) => {
    while (performance.now() - began < ms) {
      await round(i)
      count++
    }
  }
  await Promise.all(Array.from({ length: concurrency }, (_, i) => lane(i)))
  return (count * 1000) / (performance.now() - began)
}

/** Starts a server whose clock runs a thousand times too fast, so that no rate limit affects the result. */
async function fastServer(): Promise<TestServer> {
  const began = performance.now()
  const start = Date.now()
  return testServer({ now: () => start + (performance.now() - began) * 1000, guestsPerHour: 1e9 })
}

/** Measures complete logins, with a password and as a guest. Only a password needs a slow hash. */
async function logins() {
  const server = await fastServer()
  const member = await player(server, 'member')
  await member.ask('GuestReg', {
    userName: 'Member',
    gender: 'F',
    birthday: '',
    pswdMD5: md5('pot8'),
    clientInfo,
  })
  const login = async (who: Parameters<typeof enter>[1]) => {
    const { userSvr, userId, token } = await enter(server, who)
    const { link } = await loginUser(userSvr, userId, token)
    link.close()
  }
  const guests = await rate(3000, 100, lane => login({ guest: `guest ${lane}` }))
  const passwords = await rate(3000, 1, () => login({ loginId: member.id, password: 'pot8' }))
  await server.close()
  return [
    { name: 'server-login', value: guests, unit: 'logins/s' },
    { name: 'server-login-password', value: passwords, unit: 'logins/s' },
  ]
}

/** What a server in its own process reports when it is ready: its address, and players who can log in. */
interface Ready {
  address: string
  players: { userId: string; token: string }[]
}

/** Starts a server in its own process, so that the client's work is not measured. */
async function forkServer(kind: 'echo' | 'game'): Promise<Ready & { end: () => void }> {
  const child = fork(import.meta.filename, [kind], { execArgv: ['--import', 'tsx'] })
  const ready = await new Promise<Ready>(done => child.once('message', message => done(message as Ready)))
  return { ...ready, end: () => child.kill() }
}

/** Measures small requests over many open links. Both kinds of server get the same client. */
async function requestRate(kind: 'echo' | 'game'): Promise<number> {
  const { address, players, end } = await forkServer(kind)
  let count = 0
  const frame = encodeFrame([0, { msg: 'GetPushOpts', reqId: 'REQ1' }])
  const sockets: WebSocket[] = []
  for (let i = 0; i < LINKS; i++) {
    const socket = new WebSocket(`ws://${address}`)
    await new Promise(done => socket.once('open', done))
    if (kind === 'game') {
      const login = { msg: 'Login', reqId: 'REQ0', ...players[i], clientInfo }
      socket.send(encodeFrame([0, login]))
      await new Promise(done => socket.once('message', done))
    }
    socket.on('message', (data: Buffer) => {
      // Pushes after the login are no replies.
      if (kind === 'game' && data[1] !== REPLY) return
      count++
      socket.send(frame)
    })
    sockets.push(socket)
  }
  for (const socket of sockets) for (let i = 0; i < IN_FLIGHT; i++) socket.send(frame)
  const sleep = (ms: number) => new Promise(done => setTimeout(done, ms))
  await sleep(1000)
  const [began, before] = [performance.now(), count]
  await sleep(3000)
  const result = ((count - before) * 1000) / (performance.now() - began)
  for (const socket of sockets) socket.terminate()
  end()
  return result
}

async function requests() {
  return [
    { name: 'server-requests', value: await requestRate('game'), unit: 'requests/s' },
    { name: 'server-echo', value: await requestRate('echo'), unit: 'messages/s' },
  ]
}

export const benches = [logins, requests]

if (process.argv[1] === import.meta.filename && process.send) {
  const ready = (address: string, players: Ready['players'] = []) => process.send!({ address, players })
  if (process.argv[2] === 'echo') {
    const echo: WebSocketServer = new WebSocketServer({ port: 0 }, () =>
      ready(`localhost:${(echo.address() as AddressInfo).port}`),
    )
    echo.on('connection', socket => socket.on('message', data => socket.send(data.toString())))
  } else {
    const server = await fastServer()
    const players: Ready['players'] = []
    for (let i = 0; i < LINKS; i++) {
      const { userId, token } = await enter(server, { guest: `guest ${i}` })
      players.push({ userId, token })
    }
    ready(server.addr('user'), players)
  }
}
