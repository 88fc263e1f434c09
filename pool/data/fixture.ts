import { createHeadless, type Headless, type HeadlessOptions } from '#host/headless.ts'
import { TQZRandom } from '#host/services/random.ts'
import { Store } from '#host/services/store.ts'
import type { Page, Script, ScriptTable } from '#host/types.ts'
import { type GameServer, type Options, startServer } from '#server/index.ts'
import { scripts } from '../scripts.ts'
import type { AppData } from '../ui/app/data.ts'

const ports = { gate: 0, user: 0, match: 0, room: 0, picture: 0, clip: 0, web: 0 }

/** An in-memory server that uses the clock of the first page connected to it. */
interface TestServer extends GameServer {
  pages: Headless[]
}

/** Random numbers with a fixed seed, for the same racks, seats and bots in every run. */
export function seededRandomInt() {
  const random = new TQZRandom(1)
  return (limit: number) => random.getValue() % limit
}

export async function testServer(options: Options = {}): Promise<TestServer> {
  const pages: Headless[] = []
  const now = () => pages[0]?.tqz.now() ?? new Date(2024, 2, 1, 12).getTime()
  const randomInt = seededRandomInt()
  return {
    ...(await startServer({ data: ':memory:', ports, now, randomInt, sms: 'off', ...options })),
    pages,
  }
}

/** `more` are scripts beside those of the game. */
type PlayerOptions = Partial<HeadlessOptions> & { more?: ScriptTable }

/** The game with all its data objects and no screen. It has not logged in. */
export async function testPlayer(server: TestServer | null, { more, ...options }: PlayerOptions = {}) {
  const entry = (await scripts.qev_kestrom!()) as Script<Page>
  const empty = async () => ({ default: (_: Page) => {} })
  const h = await createHeadless({
    scripts: { ...scripts, qev_kestrom: async () => entry, 'ui/dlc/uiMainDock': empty, ...more },
    // Each player gets a device id of his own from the seed.
    seed: (server?.pages.length ?? 0) + 1,
    ...(server && { server }),
    ...options,
  })
  server?.pages.push(h)
  const data: AppData = h.page.appEnv.data
  return { h, data, main: data.main }
}

/** Like `testPlayer`, and logged in. */
export async function onlinePlayer(server: TestServer, options: PlayerOptions = {}) {
  const player = await testPlayer(server, options)
  player.main.startLogin()
  await player.h.live(() => player.main.loginOK)
  return player
}

/** Storage for a second device of the same guest: it holds only the guest's secret. */
export function newDeviceOf(h: Headless) {
  const storage = new Store()
  storage.write('records', 'QEV', 'guest', h.storage.read('records', 'QEV', 'guest')!)
  return storage
}

/** Makes all players follow each other, so that they may write whatever they like and see each other's notes. */
export async function befriend(...players: Awaited<ReturnType<typeof onlinePlayer>>[]) {
  for (const { h, data, main } of players)
    for (const other of players) {
      if (other.main === main) continue
      let done = ''
      data.bdys.NT_AddLike(other.main.userId!, result => (done = result), h)
      await h.live(() => done)
    }
}

/** Like `live`, but lets real time pass, which the server needs to hash passwords. */
export async function waitInRealTime(h: Headless, test: () => unknown) {
  for (let ticks = 0; !test(); ticks++) {
    if (ticks > 2000) throw new Error(`still not: ${test}`)
    await new Promise(done => setTimeout(done, 4))
    // On a busy machine the game's deadlines would pass before the server has answered.
    if (!h.net.isWaiting) h.tick()
  }
}
