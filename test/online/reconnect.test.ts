/*
 * Runs two players against a real server process and lets them follow and write to each other
 * while links drop and the server is killed once. The players' clocks move by `tick`, the server's
 * by real time, so every wait advances both. At the end the server is killed again and its
 * database is opened directly, to compare what is on the disk with what each player holds.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { TQZRandom } from '#host/services/random.ts'
import { testPlayer } from '#pool/data/fixture.ts'
import { Store } from '#server/store/index.ts'
import { CHAT } from '#server/store/lines.ts'

type Player = Awaited<ReturnType<typeof testPlayer>>

const folder = mkdtempSync(join(tmpdir(), 'live-'))
const port = await freePort()
/**
 * Declared before the call of `start`, which assigns it. A restart replaces it, so `afterAll`
 * kills the latest process.
 */
let server: ChildProcess
await start()
afterAll(() => {
  server.kill('SIGKILL')
  rmSync(folder, { recursive: true })
})

async function freePort() {
  const probe = createServer()
  // Port 0 lets the system pick a free one. The probe closes before the server starts, and a
  // restarted server gets the same number, so the players' address stays valid.
  await new Promise<void>(done => probe.listen(0, done))
  const { port } = probe.address() as { port: number }
  await new Promise(done => probe.close(done))
  return port
}

/** The real server: a process of its own, with its data on the disk. */
async function start() {
  const env = {
    ...process.env,
    GAME_DATA: folder,
    GAME_ONEPORT: '1',
    GAME_PORTS: `web=${port}`,
    GAME_SMS: 'off',
  }
  server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    env,
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // The first output counts as the sign that the server is up. An exit before it rejects; an exit
  // after it changes nothing, since the promise is already settled.
  await new Promise<void>((done, failed) => {
    server.stdout!.once('data', () => done())
    server.once('exit', code => failed(new Error(`the server has ended with ${code}`)))
  })
}
async function kill() {
  // Listens before the signal is sent, so the exit cannot be missed.
  const ended = new Promise(done => server.once('exit', done))
  server.kill('SIGKILL')
  await ended
}

const serverAddress = { addr: (role: string) => `localhost:${port}/${role}` }
const idOf = ({ main }: Player) => main.userId!
const chatOf = (player: Player, other: Player) => player.data.chats.getSsnByUser(idOf(other))

/** Runs both games until it is true. */
async function until(players: readonly Player[], test: () => unknown) {
  for (let rounds = 0; !test(); rounds++) {
    // Gives up after some 4000 rounds and shows the source of the condition that did not come
    // true.
    if (rounds > 4000) throw new Error(`still not: ${test}`)
    for (const { h } of players) h.tick(4)
    await new Promise(done => setTimeout(done, 1))
  }
}

test('two players meet, follow and write to each other, despite dropped connections and a server crash', async () => {
  const random = new TQZRandom(7)
  const randomInt = (n: number) => random.getValue() % n
  const options = { server: serverAddress, time: Date.now() }
  const players = [
    await testPlayer(null, { ...options, seed: 1 }),
    await testPlayer(null, { ...options, seed: 2 }),
  ]
  const [ada, ben] = players as [Player, Player]
  for (const { main } of players) main.startLogin()
  await until(players, () => players.every(({ main }) => main.loginOK))

  // Each finds the other among those who have played lately.
  for (const { data } of players) data.dataShowUsers.NTGetUsers(1)
  const meets = (one: Player, other: Player) =>
    one.data.dataShowUsers.curUsers.some(shown => typeof shown === 'object' && shown.userId === idOf(other))
  await until(players, () => meets(ada, ben) && meets(ben, ada))

  const follow = (one: Player, other: Player) => one.data.bdys.NT_AddLike(idOf(other), () => {}, one.h)
  const follows = (one: Player, other: Player) =>
    one.data.bdys.likeList.findUserById(idOf(other)) && other.data.bdys.fansList.findUserById(idOf(one))
  let written = 0
  let restarting: Promise<void> | null = null
  // Lines are written only once both follow each other, so the first passes may just tick and
  // follow. The loop ends at 50 lines, however many passes that takes.
  while (written < 50) {
    const [one, other] = randomInt(2) ? [ada, ben] : [ben, ada]
    if (!follows(one, other) && randomInt(4) === 0) follow(one, other)
    // Strangers may write a few lines only.
    if (follows(ada, ben) && follows(ben, ada) && randomInt(2)) chatOf(one, other).sendText(`${++written}`)
    if (randomInt(10) === 0) ben.h.net.drop()
    // `written` can stay at 20 for several passes; `restarting` keeps them from killing the server
    // again. The start is not awaited here, so the players go on writing to a server that is not
    // yet up.
    if (written === 20 && !restarting) {
      await kill()
      restarting = start()
    }
    for (const { h } of players) h.tick(randomInt(8))
    await new Promise(done => setTimeout(done, randomInt(3)))
  }
  await restarting

  // A player resends each line that has failed.
  const isDone = (one: Player, other: Player) => {
    if (!follows(one, other)) follow(one, other)
    const ssn = chatOf(one, other)
    ssn.loadChatsFmDB(1000)
    for (const line of ssn.lines) if (line.sendError) ssn.resendTextChat(line)
    return ssn.chatNum === written && ssn.lines.every(({ sendTime }) => !sendTime)
  }
  // The array makes both `isDone` calls run in every round. Joined by `&&`, the second player
  // would not resend until the first was done.
  await until(
    players,
    () => [isDone(ada, ben), isDone(ben, ada)].every(Boolean) && follows(ada, ben) && follows(ben, ada),
  )

  // Killed without a chance to shut down, so the store opened next shows just what had reached the
  // disk.
  await kill()
  const store = new Store(join(folder, 'game.db'), Date.now)
  for (const [one, other] of [
    [ada, ben],
    [ben, ada],
  ] as const) {
    const id = idOf(one)
    const log = store.lines.after(id, CHAT, 0)
    // Sorted as numbers, because resent lines may be stored out of the order in which they were
    // written. Equality with 1 to 50 means that none is lost and none stored twice.
    expect(log.map(({ text }) => Number(text)).sort((a, b) => a - b)).toEqual(
      Array.from({ length: written }, (_, i) => i + 1),
    )
    // Here the order does count: each player shows the lines in the order and with the times of
    // the store.
    expect(chatOf(one, other).lines.map(({ time, text }) => [time, text])).toEqual(
      log.map(({ time, text }) => [time, text]),
    )
    const { likeList, fansList, bdysList } = one.data.bdys
    const ids = [likeList, fansList, bdysList].map(({ list }) => list.map(({ userInfo }) => userInfo.userId))
    expect(ids).toEqual([store.relations.likes(id), store.relations.fans(id), store.relations.friendsOf(id)])
  }
  store.close()
})
