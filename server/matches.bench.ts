/** Measures how many live matches a server process can handle, until moves reach spectators too late. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import { encodeFrame } from '#protocol/frame.ts'
import { clientInfo, enter, TestLink } from './fixture.ts'
import type { GameServer, Role } from './index.ts'

const STEP = 500
const MOST = 4000
/** Time between two moves of a match, ms. */
const INTERVAL = 250
/** Number of groups in which the matches take turns, so that their moves are spread over the interval. */
const GROUPS = 50
/** Time within which 99 % of the moves must arrive, ms. */
const LATENCY = 50
const MEASURED_MS = 3000

interface LiveMatch {
  shooter: WebSocket
  watcher: WebSocket
  moveId: number
}

/** Starts a server in its own process, with the data in this folder. */
export async function startProcess(
  data: string,
  settings: NodeJS.ProcessEnv = {},
): Promise<GameServer & { pid: number }> {
  const env = {
    ...process.env,
    GAME_DATA: data,
    GAME_ONEPORT: '1',
    GAME_PORTS: 'web=0',
    GAME_GUESTSPERHOUR: String(2 * MOST),
    ...settings,
  }
  const child = fork(join(import.meta.dirname, 'main.ts'), {
    env,
    execArgv: ['--import', 'tsx'],
    silent: true,
  })
  const [greeting] = await once(child.stdout ?? child, 'data')
  const port = /localhost:(\d+)/.exec(String(greeting))?.[1]
  return {
    addr: (role: Role) => `localhost:${port}${role === 'web' ? '' : `/${role}`}`,
    mailbox: [],
    pid: child.pid ?? 0,
    async close() {
      child.kill('SIGKILL')
      await once(child, 'exit')
    },
  }
}

/** Lets two new guests find each other and enter their room. */
export async function newMatch(server: GameServer, n: number): Promise<LiveMatch> {
  const room = { chip: 100, room: 'Pool-8Ball-1', isAR: 0 }
  const seekers = await Promise.all(
    ['a', 'b'].map(async name => {
      const { userId, token } = await enter(server, { guest: name + n })
      const search = await TestLink.open(server.addr('match'), 'match')
      await search.ask('Login', { userId, token })
      await search.ask('StartSeek', room)
      return { userId, token, search }
    }),
  )
  const seats: WebSocket[] = []
  for (const { userId, token, search } of seekers) {
    const { game } = await search.ask('SeekGame', { ...room, maxDis: -1, count: 0 })
    search.close()
    const link = await TestLink.open(server.addr('room'), 'room')
    await link.ask('LoginIXOGame', { userId, token, ixo: 'Pool', gameId: game.gameId, clientInfo })
    seats[game.users.indexOf(userId)] = link.socket.removeAllListeners('message')
  }
  return { shooter: seats[0], watcher: seats[1], moveId: 0 }
}

/** Lets all matches aim for a while. Returns the time within which 99 % of the moves arrived, ms. */
export async function measure(matches: readonly LiveMatch[], latest = 2 * LATENCY): Promise<number> {
  const latencies: number[] = []
  // Each move contains the time at which it was due, so a slow client does not hide a delay.
  const onMove = (data: Buffer) => {
    const due = /"angZ":([\d.]+)/.exec(data.toString())?.[1]
    if (due) latencies.push(performance.now() - Number(due))
  }
  for (const { watcher } of matches) watcher.on('message', onMove)
  let sent = 0
  const began = performance.now()
  for (let turn = 0; turn < (MEASURED_MS / INTERVAL) * GROUPS; turn++) {
    const due = began + (turn * INTERVAL) / GROUPS
    await sleep(Math.max(0, due - performance.now()))
    const move = {
      op: 'cueAim',
      type: 'fx',
      time: turn,
      angZ: due,
      angY: 0.3,
      dist: 12,
      cuePos: [42, 50, 0.55],
    }
    for (let i = turn % GROUPS; i < matches.length; i += GROUPS, sent++) {
      const moveId = matches[i].moveId++
      const request = { msg: 'IXOGameMove', reqId: `M${moveId}`, round: 0, moveId, move, gem: 0 }
      matches[i].shooter.send(encodeFrame([0, request]))
    }
  }
  await sleep(latest)
  for (const { watcher } of matches) watcher.off('message', onMove)
  return latencies.sort((a, b) => a - b)[Math.floor(sent * 0.99)] ?? Infinity
}

async function liveMatches() {
  const data = mkdtempSync(join(tmpdir(), 'matches-'))
  const server = await startProcess(data, { GAME_CONNECTIONS: String(3 * MOST) })
  const matches: LiveMatch[] = []
  let held = 0
  try {
    while (held === matches.length && held < MOST) {
      while (matches.length < held + STEP) matches.push(await newMatch(server, matches.length))
      // Other programs on the machine can only slow this down, so the better of two runs counts.
      if ((await measure(matches)) <= LATENCY || (await measure(matches)) <= LATENCY) held = matches.length
    }
  } finally {
    await server.close()
    rmSync(data, { recursive: true })
  }
  return [
    { name: 'server-matches', value: held, unit: `live matches, tried in steps of ${STEP} up to ${MOST}` },
  ]
}

export const benches = [liveMatches]
