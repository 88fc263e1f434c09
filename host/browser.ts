import { browserLanguage, browserProperties, pageHeight, serverOf } from './address.browser.ts'
import { Cover } from './cover.browser.ts'
import { Editor } from './editor.browser.ts'
import { entryOf, prepareStore } from './entries.ts'
import { guardBackKey, listen } from './input.browser.ts'
import { bonesOf, measuresOf, readTables } from './measures.ts'
import { Pace } from './pace.ts'
import { type Ground, PAGE_W, RunningPage } from './page.ts'
import { Files as Pictures } from './paint/files.ts'
import type { Painter } from './paint/index.ts'
import { fetchLetters, openTypefaces } from './paint/typefaces.ts'
import type { Modules } from './scripts.ts'
import { browserDevices } from './services/devices.browser.ts'
import { Disk } from './services/disk.browser.ts'
import { Log } from './services/log.ts'
import { type Moment, MonotonicTime } from './services/monotonic.ts'
import { TQZRandom } from './services/random.ts'
import { BrowserSound } from './services/sound.browser.ts'
import { Spelling } from './services/spelling.ts'
import { Store } from './services/store.ts'
import { PACKAGE, Urls } from './services/urls.browser.ts'
import { runTick, TICK } from './tick.ts'
import type { ScriptTable } from './types.ts'
import { View } from './view.browser.ts'

/** Ticks that a drawn frame makes up for; a hidden page may have missed more. */
const MOST = 6
const MOST_HIDDEN = 120
/** Most time that the start may leave out, ms. */
const MOST_SKIPPED = 2000
/** How long a frame may compute it, ms. */
const SKIPPING = 30

/** What is sure to be asked for soon. */
export interface Soon {
  scripts: readonly string[]
  /** Sheets and single pictures. */
  pictures: readonly string[]
  /** More of them, by the browser's language. */
  lettering?: Readonly<Record<string, readonly string[]>>
}

interface BrowserOptions {
  scripts: ScriptTable
  canvas: HTMLCanvasElement
  /** Lies over the game until its first picture. */
  splash?: HTMLElement
  /** For the first picture, fetched while the rest of the start runs. */
  first?: Soon
  /** For what most players do then. */
  next?: Soon
  /** Entry page, if the page's address does not say. */
  page?: string
  /** The clock stands still but for `tick`, and chance is the same at each start: for tests. */
  driven?: boolean
}

/** Starts the game in the browser. */
export async function startBrowser(options: BrowserOptions): Promise<BrowserHost> {
  const cover = options.splash ? new Cover(options.splash) : null
  const atHome = /^(localhost|127\.0\.0\.1)$/.test(location.hostname)
  const log = new Log(atHome ? text => console.debug(text) : null)
  const store = new Store()
  const disk = new Disk(store, log)
  const painting = import('./paint/index.ts')
  const typefaces = openTypefaces(`${PACKAGE}fonts/fonts.css`)
  const tables = readTables(table)
  const urls = new Urls(store, serverOf(new URLSearchParams(location.search).get('server'), location))
  const urlOf = (address: string) => urls.of(address)
  const report = (error: unknown, where: string) => log.trap(`${where}: ${error}`)
  const measuring = tables.then(measuresOf)
  const pictures = new Pictures({ urlOf, measuring, report })
  const camera = hasCamera()
  // What is wrong with them shows when they are run.
  for (const path of options.first?.scripts ?? []) options.scripts[path]?.().catch(() => {})
  const { first } = options
  for (const address of first?.lettering?.[browserLanguage()] ?? []) pictures.ahead(address)
  for (const address of first?.pictures ?? []) pictures.ahead(address)
  await disk.open()

  const h = pageHeight(innerWidth, innerHeight)
  const scale = Math.min(innerWidth / PAGE_W, innerHeight / h)
  const { entry: asked, ...properties } = browserProperties(store, location, scale)
  const entry = options.page ?? asked
  const chance = options.driven ? new TQZRandom(1) : null
  const random = chance ? () => chance.getValue() / 2 ** 31 : strongRandom()
  const numbers = prepareStore(store, entry, random)
  options.scripts[entry]?.().catch(() => {})
  if (cover) void fetchLetters(typefaces, properties.Language ?? '')
  const { createPainter } = await painting
  const painter = await createPainter(options.canvas, {
    files: pictures,
    typefaces,
    urlOf,
    gently: !!cover,
    report,
  })
  const sound = new BrowserSound(urlOf, cover?.gone ?? Promise.resolve())
  for (const event of ['pointerdown', 'pointerup', 'keydown'])
    addEventListener(event, () => sound.unlock(), { capture: true })

  const modules: Modules = new Map()
  const ground: Ground = {
    log,
    store,
    properties: { ...properties, ...numbers },
    random,
    table: options.scripts,
    modules,
    makeDevices: (base, files) => browserDevices(base, files, sound, camera, () => cover?.lift()),
    loader: painter,
    spelling: new Spelling(),
    measures: await measuring,
    bones: bonesOf(await tables),
    h,
  }
  log.onError = text => store.write('cookies', 'CrashLog', 'CrashLog', text.slice(0, 2000))
  const host = new BrowserHost(ground, painter, disk, options, cover)
  urls.localOf = address => host.running.files.localOf(address)
  await host.start(entry, options.first?.scripts ?? [])
  cover?.gone.then(() => {
    const { scripts, page } = host.running
    scripts.fetchAhead(options.next?.scripts ?? [], page)
    for (const address of options.next?.pictures ?? []) pictures.ahead(address)
  })
  return host
}

/** The running game in its window. */
export class BrowserHost {
  readonly running: RunningPage
  readonly painter: Painter
  readonly view: View
  #disk: Disk
  #editor: Editor
  #pace = new Pace(performance.now())
  #time = new MonotonicTime(Date.now(), performance.now())
  #leaving = false
  #cover: Cover | null
  /** The first picture to be seen was drawn, and nothing lacked in it. */
  #whole = false
  /** Time that the start has left out, ms. */
  #skipped = 0
  #freeBackKey: (() => Promise<void>) | null = null
  /** Time of a driven clock, ms since 1970. */
  #driven: number | null

  constructor(
    ground: Ground,
    painter: Painter,
    disk: Disk,
    { canvas, driven }: BrowserOptions,
    cover: Cover | null,
  ) {
    this.#cover = cover
    this.#driven = driven ? new Date(2024, 2, 1, 12).getTime() : null
    this.#disk = disk
    this.painter = painter
    this.running = new RunningPage(ground, this.#moment())
    this.view = new View(canvas, ground.h, (w, h) => painter.resize(w, h))
    const { input, calls, hud } = this.running
    painter.onVideoEnded(key => calls.post(() => hud.videoEnded(key)))
    this.#editor = new Editor(hud, this.view, report => calls.post(report))
    listen(
      this.view,
      event => input.push(event),
      () => this.#hurry(),
    )
  }

  /** `first`: other scripts that the start asks for. */
  async start(entry: string, first: readonly string[]) {
    const { running } = this
    const { scripts, page, files } = running
    // Files and saved positions follow right after the start; loads of scripts wait for them.
    scripts.ready = this.#disk.openRest().then(() => {
      files.dropUnused()
      scripts.ready = null
    })
    await Promise.all([scripts.fetchEntry(entry, page), scripts.fetchAhead(first, page)])
    running.start(entry)
    if (this.#driven !== null) return
    this.#freeBackKey = guardBackKey(event => running.input.push(event))
    document.addEventListener('visibilitychange', () => {
      this.#catchUp(MOST_HIDDEN)
      running.show(!document.hidden, this.#moment())
    })
    addEventListener('pagehide', () => this.#disk.save())
    navigator.storage?.persist?.().catch(() => false)
    // The page's own frames wait for the graphics card, which has much to learn at first.
    const covered = () => {
      if (!this.#cover?.hides) return
      this.#catchUp(MOST)
      setTimeout(covered, 0)
    }
    covered()
    const frame = () => {
      requestAnimationFrame(frame)
      this.#catchUp(MOST)
      this.draw()
    }
    requestAnimationFrame(frame)
    setInterval(() => {
      if (document.hidden) this.#catchUp(MOST_HIDDEN)
    }, 1000)
  }

  #moment(): Moment {
    if (this.#driven === null) return this.#time.at(Date.now(), performance.now())
    const now = Math.round(this.#driven)
    return { now, elapsed: now }
  }

  /** Below its cover the start moves as fast as it computes: nobody sees it. */
  #skip() {
    const { running } = this
    const until = performance.now() + SKIPPING
    while (this.#cover?.hides && !running.scripts.busy && running.next === null) {
      if (this.#skipped >= MOST_SKIPPED || performance.now() >= until) return
      this.#skipped += TICK
      this.#time.skip(TICK)
      runTick(running, this.#moment())
    }
  }

  #catchUp(most: number) {
    this.#skip()
    const { now, elapsed } = this.#moment()
    const due = this.#pace.due(performance.now(), most)
    for (let left = (due - 1) * TICK; left > -1; left -= TICK)
      runTick(this.running, { now: now - left, elapsed: elapsed - left })
    if (due) this.#settle()
  }

  /** Runs a tick now, in place of the next one. */
  #hurry() {
    if (this.#driven !== null) return
    this.#pace.borrow()
    runTick(this.running, this.#moment())
    this.#settle()
  }

  /** Runs ticks of a driven clock, as fast as they compute. */
  tick(n = 1) {
    for (let i = 0; i < n; i++) {
      this.#driven = (this.#driven ?? Date.now()) + TICK
      runTick(this.running, this.#moment())
    }
    this.#settle()
  }

  #settle() {
    this.#editor.update()
    this.#disk.save()
    if (this.running.next !== null) this.#leave(this.running.next)
  }

  draw() {
    if (this.#leaving) return
    const { painter } = this
    const { hud, scenes } = this.running
    const cover = this.#cover
    if (cover && !cover.isGone) {
      const done = painter.isIdle()
      cover.look(done && this.#whole)
      // One picture after another, so that the first one to be seen need not wait for many.
      if (!done) return
    }
    painter.draw(hud.picture(), scenes.views())
    if (!cover || cover.isGone) painter.learn(scenes.views())
    else {
      this.#whole = !cover.hides && !painter.lacks()
      painter.watch()
    }
  }

  /** Opens an entry page anew, with the newest code, once everything is on disk. */
  async #leave(address: string) {
    if (this.#leaving) return
    this.#leaving = true
    this.running.close()
    await this.#disk.saved()
    await this.#freeBackKey?.()
    const next = new URL(location.href)
    next.searchParams.set('page', entryOf(address))
    next.hash = ''
    location.replace(next)
  }
}

async function table(name: string) {
  try {
    const answer = await fetch(PACKAGE + name)
    return answer.ok ? await answer.json() : null
  } catch {
    return null
  }
}

async function hasCamera() {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => [])
  return devices?.some(({ kind }) => kind === 'videoinput') ?? false
}

/** Chance that nobody can foresee: guests prove themselves by numbers drawn from it. */
function strongRandom() {
  const drawn = new Uint32Array(1024)
  let next = drawn.length
  return () => {
    if (next >= drawn.length) {
      crypto.getRandomValues(drawn)
      next = 0
    }
    const high = drawn[next++]! >>> 5
    const low = drawn[next++]! >>> 6
    return (high * 2 ** 26 + low) / 2 ** 53
  }
}
