import { readFile } from 'node:fs/promises'
import { entryOf, prepareStore, propertiesOf } from './entries.ts'
import type { InputEvent } from './input.ts'
import { type ArtTables, bonesOf, measuresOf, readTables } from './measures.ts'
import { type Loader, type Platform, RunningPage } from './page.ts'
import { fetchModules, type Modules } from './scripts.ts'
import { isOwnServer, resolveAddress } from './services/addresses.ts'
import type { Properties } from './services/base.ts'
import {
  type FakeDevice,
  headlessDevices,
  newFakeDevice,
  PACKAGE_FOLDER,
} from './services/devices.headless.ts'
import { Log } from './services/log.ts'
import { type Moment, MonotonicTime } from './services/monotonic.ts'
import { TestNetwork, type TestServer } from './services/network.headless.ts'
import { TQZRandom } from './services/random.ts'
import type { PlayedSound } from './services/sound.headless.ts'
import { Spelling } from './services/spelling.ts'
import { Store } from './services/store.ts'
import { runTick, TICK } from './tick.ts'
import type { Page, ScriptTable, Tqz } from './types.ts'

export interface HeadlessOptions {
  scripts: ScriptTable
  /** Entry page; the default one when not given. */
  page?: string
  properties?: Properties
  /** Cookies by group and key. */
  cookies?: Readonly<Record<string, Readonly<Record<string, string>>>>
  /** Storage left by an earlier host. */
  storage?: Store
  seed?: number
  /** ms since 1970; noon of 2024-03-01 when not given. */
  time?: number
  /**
   * The server that `startServer` has started with `now: h.tqz.now`. Without one, tests answer through `Headless.net`.
   */
  server?: TestServer
  /** Height of the page in its units. */
  height?: number
}

/** Starts the game without a browser. Any number of hosts can run side by side. */
export async function createHeadless(options: HeadlessOptions): Promise<Headless> {
  const spelling = new Spelling()
  const art = await readTables(readTable)
  return new Headless(options, await fetchModules(options.scripts, spelling), spelling, art)
}

/** The headless host for tests: time advances only through its ticks. */
export class Headless {
  readonly storage: Store
  readonly log = new Log()
  readonly net: TestNetwork
  readonly stage: FakeDevice = newFakeDevice()
  readonly answers = this.stage.answers
  readonly dialogs = this.stage.dialogs
  readonly device = this.stage.device
  readonly recorder = this.stage.recorder
  running!: RunningPage
  #options: HeadlessOptions
  #modules: Modules
  #spelling: Spelling
  #random: TQZRandom
  #art: ArtTables
  /** Start time, to which the time of all ticks is added at once, so that whole seconds stay whole. */
  #start: number
  #ticks = 0
  #time: MonotonicTime
  #sounds: PlayedSound[] = []

  constructor(options: HeadlessOptions, modules: Modules, spelling: Spelling, art: ArtTables) {
    this.#art = art
    this.#spelling = spelling
    this.#options = options
    this.#modules = modules
    this.storage = options.storage ?? new Store()
    this.#random = new TQZRandom(options.seed ?? 1)
    this.#start = options.time ?? new Date(2024, 2, 1, 12).getTime()
    this.#time = new MonotonicTime(this.#start, 0)
    this.net = new TestNetwork(options.server ?? null)
    for (const [group, keys] of Object.entries(options.cookies ?? {}))
      for (const [key, text] of Object.entries(keys)) this.storage.write('cookies', group, key, text)
    this.#open(options.page ?? '')
  }

  get page(): Page {
    return this.running.page
  }
  get tqz(): Tqz {
    return this.running.page.tqz
  }
  get hud() {
    return this.running.hud
  }
  get scenes() {
    return this.running.scenes
  }
  /** All sounds that were played on this page. */
  get sounds(): readonly PlayedSound[] {
    return this.#sounds
  }
  /** Returns the sounds played so far, and clears the list: in a long run it would grow without end. */
  takeSounds(): readonly PlayedSound[] {
    return this.#sounds.splice(0)
  }
  get traps(): readonly string[] {
    return this.log.traps
  }
  /** The player's position for geolocation queries. */
  get position() {
    return this.stage.position
  }
  set position(at: FakeDevice['position']) {
    this.stage.position = at
  }

  /** Time advanced by ticks, without sleeps, ms. */
  #elapsed() {
    return Math.floor((this.#ticks * 50) / 3)
  }
  #now(): Moment {
    return this.#time.at(this.#start + this.#elapsed(), this.#elapsed())
  }

  #open(address: string) {
    const entry = entryOf(address)
    const random = () => this.#random.getValue() / 2 ** 31
    const numbers = prepareStore(this.storage, entry, random)
    const platform: Platform = {
      log: this.log,
      store: this.storage,
      properties: {
        ...propertiesOf(entry, 'CN'),
        ...numbers,
        DeviceDPI: '192',
        ScreenKeyboard: '1',
        Server: 'localhost',
        ...this.#options.properties,
      },
      random,
      table: this.#options.scripts,
      modules: this.#modules,
      makeDevices: (base, files) => {
        const devices = headlessDevices(base, files, this.stage, this.net.open, this.net.get)
        this.#sounds = devices.sound.sounds
        return devices
      },
      loader: this.#loader(),
      spelling: this.#spelling,
      measures: measuresOf(this.#art),
      bones: bonesOf(this.#art),
      h: this.#options.height ?? 1624,
    }
    this.log.onError = text => this.storage.write('cookies', 'CrashLog', 'CrashLog', text.slice(0, 2000))
    this.running = new RunningPage(platform, this.#now())
    this.running.files.dropUnused()
    this.running.start(entry)
  }

  /** Stub loader: images have a size and no pixels. Web images need a server. */
  #loader(): Loader {
    const measures = measuresOf(this.#art)
    const isOwn = (url: string) => isOwnServer(url, 'localhost')
    return {
      picture: (address, done) => {
        const place = resolveAddress(this.running.files.localOf(address), isOwn)
        if (place?.kind === 'web') {
          this.net.get(place.url, {}, 15_000).then(({ status }) => done(status === 200, 0, 0))
          return
        }
        const file = place?.kind === 'device' ? this.storage.files.get(place.name) : null
        const path = place?.kind === 'package' ? place.path : ''
        const size = file ?? measures.image(path)
        done(size !== null || measures.sprites(path).length > 0, size?.w ?? 0, size?.h ?? 0)
      },
      part: (_, done) => done(true),
      video: (_key, _address, done) => done(false, 0),
    }
  }

  /** Runs n ticks. Throws what a callback did not catch, once the tick is complete. */
  tick(n = 1) {
    for (let i = 0; i < n; i++) {
      this.#ticks++
      const { next } = this.running
      if (next === null) runTick(this.running, this.#now())
      else this.#reopen(next)
      this.#throwErrors()
    }
  }

  #throwErrors() {
    const errors = this.log.errors.splice(0)
    if (errors.length === 1) throw errors[0]
    if (errors.length)
      throw new AggregateError(errors, `${errors.length} callbacks failed: ${errors.join('; ')}`)
  }

  #reopen(entry: string) {
    this.running.close()
    this.#open(entry)
  }

  /** Runs the ticks of that many ms. */
  advance(ms: number) {
    this.tick(Math.round(ms / TICK))
  }

  /** Ticks until `test` is true; throws after `ms` of game time. */
  until(test: () => unknown, ms = 60_000) {
    const end = this.#elapsed() + ms
    while (!test()) {
      if (this.#elapsed() >= end) throw this.#timeoutError(test, ms)
      this.tick()
    }
  }

  /** `until` with a real server: runs at 20 times real time and yields to the network. */
  async live(test: () => unknown, ms = 60_000) {
    const end = this.#elapsed() + ms
    let before = performance.now()
    while (!test()) {
      if (this.#elapsed() >= end) throw this.#timeoutError(test, ms)
      await new Promise(done => setTimeout(done, 1))
      const now = performance.now()
      // A busy machine gets no more ticks at once than the network can follow.
      const due = Math.min(Math.floor(((now - before) * 20) / TICK), 60)
      if (!due) continue
      before = now
      for (let i = 0; i < due && !test(); i++) this.tick()
    }
  }

  #timeoutError(test: () => unknown, ms: number) {
    const lines = this.log.lines.slice(-20).join('\n')
    return new Error(`after ${ms} ms still not: ${test}\nThe last debug lines:\n${lines}`)
  }

  /** Hides the page, jumps the clock, and shows the page again. Negative: the player has set the clock back. */
  sleep(ms: number) {
    this.running.show(false, this.#now())
    this.tick()
    this.#start += ms
    this.running.show(true, this.#now())
    this.tick()
  }

  /** Opens an entry page afresh on the same storage, as `switchApp` does. */
  restart(entry?: string) {
    this.#reopen(entry ?? this.running.platform.properties.EntryURL ?? '')
  }

  input(event: InputEvent) {
    this.running.input.push(event)
  }

  /** A short tap at a point of the page. */
  tap(x: number, y: number) {
    this.input({ kind: 'press', pen: 0, x, y })
    this.tick()
    this.input({ kind: 'lift', pen: 0, x, y })
    this.tick()
  }

  /** Presses a finger, moves it through the points, a tick each, and lifts it. */
  drag(...points: readonly (readonly [number, number])[]) {
    points.forEach(([x, y], i) => {
      this.input({ kind: i ? 'move' : 'press', pen: 0, x, y })
      this.tick()
    })
    const [x, y] = points.at(-1) ?? [0, 0]
    this.input({ kind: 'lift', pen: 0, x, y })
    this.tick()
  }

  /** Presses and releases a key. */
  key(key: number) {
    this.input({ kind: 'key', message: 0, key })
    this.input({ kind: 'key', message: 1, key })
    this.tick()
  }
}

async function readTable(name: string) {
  try {
    return JSON.parse(await readFile(`${PACKAGE_FOLDER}/${name}`, 'utf8'))
  } catch {
    return null
  }
}
