import { browserLanguage, browserProperties, pageHeight, serverOf } from './address.browser.ts'
import { lazyTracker } from './ar/lazy.browser.ts'
import { type CodeFiles, codeLoader } from './code.browser.ts'
import { Editor } from './editor.browser.ts'
import { entryOf, prepareStore } from './entries.ts'
import { guardBackKey, listen } from './input.browser.ts'
import { bonesOf, measuresOf, readTables } from './measures.ts'
import { PAGE_W, type Platform, RunningPage } from './page.ts'
import { Fonts } from './paint/fonts.ts'
import type { Painter } from './paint/index.ts'
import { Pictures } from './paint/pictures.ts'
import type { Modules } from './scripts.ts'
import { browserDevices } from './services/devices.browser.ts'
import { Disk } from './services/disk.browser.ts'
import { Downloads } from './services/downloads.ts'
import { Log } from './services/log.ts'
import { type Moment, MonotonicTime } from './services/monotonic.ts'
import { TQZRandom } from './services/random.ts'
import { BrowserSound } from './services/sound.browser.ts'
import { Spelling } from './services/spelling.ts'
import { Store } from './services/store.ts'
import { PACKAGE, Urls } from './services/urls.browser.ts'
import { SplashScreen } from './splash.browser.ts'
import { runTick, TICK } from './tick.ts'
import { FixedTimestep } from './timestep.ts'
import type { ScriptTable } from './types.ts'
import { layoutOf, View } from './view.browser.ts'

/** Most ticks that one frame catches up on. A hidden page may have missed more. */
const MAX_CATCH_UP = 6
const MAX_CATCH_UP_HIDDEN = 120
/** Most game time that is fast-forwarded behind the splash screen, ms. */
const MAX_FAST_FORWARD = 2000
/** Languages as browsers name them. */
const TAGS: Readonly<Record<string, string>> = { CN: 'zh-CN', TW: 'zh-TW' }
/** Time from the first menu until the last files are fetched, ms. By then, most players have begun their first game. */
const LAST_FILES_AFTER = 30_000
/** CPU time per frame for fast-forwarding, ms. */
const FAST_FORWARD_BUDGET = 30

/** Scripts and images to preload. */
interface Preload {
  scripts: readonly string[]
  /** Sprite sheets and single images. */
  pictures: readonly string[]
  /** Images that contain text, by the browser's language. */
  lettering?: Readonly<Record<string, readonly string[]>>
}

/** Messages of the page itself: the game waits for the network, nothing will be kept, nothing can be drawn. */
export type Notice = 'network' | 'storage' | 'graphics'

interface BrowserOptions {
  scripts: ScriptTable
  /** Files of the code that is loaded only when it is needed. */
  codeFiles?: CodeFiles
  /** Ends when the files of all other code have come. */
  firstCode?: Promise<void>
  canvas: HTMLCanvasElement
  /** Splash screen, shown until the first frame. */
  splash?: HTMLElement
  /** Shows or hides a message of the page. */
  notify?: (notice: Notice, isShown: boolean) => void
  /** What the first frame needs, fetched in parallel with the rest of startup. */
  first?: Preload
  /** What is preloaded after the first frame, for the screens that most players open next. */
  next?: Preload
  /** Files that are then put into the browser's cache, by its language. */
  last?: Readonly<Record<string, readonly string[]>>
  /** Entry page; overrides the one in the URL. */
  page?: string
  /** For tests: time advances only through `tick`, and random numbers are seeded. */
  driven?: boolean
  /** Seed of a driven page's random numbers. Pages with the same seed are the same guest. */
  seed?: number
}

/** Starts the game in the browser. */
export async function startBrowser(options: BrowserOptions): Promise<BrowserHost> {
  const splashScreen = options.splash ? new SplashScreen(options.splash) : null
  const isLocalhost = /^(localhost|127\.0\.0\.1)$/.test(location.hostname)
  const log = new Log(isLocalhost ? text => console.debug(text) : null)
  const store = new Store()
  const { first, notify = () => {} } = options
  const disk = new Disk(store, log, () => notify('storage', true))
  const downloads = new Downloads({
    fetch: (url, signal) => fetch(url, { signal }),
    now: () => performance.now(),
    sleep: ms => new Promise(done => setTimeout(done, ms)),
  })
  /** Whether the player misses something that is still to come. Until the first menu he always does. */
  let isMissed = () => true
  // Until the first code has come, the script in index.html shows this message.
  void Promise.resolve(options.firstCode).then(() =>
    setInterval(() => notify('network', downloads.checkWaiting(isMissed)), 1000),
  )
  const isStarting = () => splashScreen?.isGone === false
  let isOutdated = false
  const loadCode = codeLoader(options, downloads, async () => {
    isOutdated = true
    if (!isStarting()) return
    // The server may go on giving the old page for a while.
    await new Promise(done => setTimeout(done, 1000))
    location.reload()
    await new Promise(() => {})
  })
  const painterModule = loadCode('paint', () => import('./paint/index.ts'), false)
  const urls = new Urls(store, serverOf(new URLSearchParams(location.search).get('server'), location))
  const download = async (address: string, givesUp = false) => {
    const url = urls.of(address)
    if (!url) throw new Error(`"${address}" has no address that may be fetched`)
    const isOwn = url.startsWith('/') || url.startsWith(`${location.origin}/`)
    return downloads.file(url, givesUp || !isOwn)
  }
  const fonts = new Fonts(`${PACKAGE}fonts/`, url => downloads.file(url))
  // Without these fonts, texts are drawn in the browser's own.
  fonts.ready.catch(error => log.trap(`fonts: ${error}`))
  const tables = readTables(file =>
    download(file).then(
      answer => answer.json(),
      () => null,
    ),
  )
  const report = (error: unknown, where: string) => log.trap(`${where}: ${error}`)
  const measuring = tables.then(measuresOf)
  const pictures = new Pictures({ download, measuring, report })
  const camera = hasCamera()
  const scripts = Object.fromEntries(
    Object.entries(options.scripts).map(([path, get]) => [
      path,
      () => {
        // What was known before says nothing about a network that is away now.
        isOutdated = false
        return loadCode(path, get, !isStarting())
      },
    ]),
  )
  // Load errors are reported when the scripts run.
  for (const path of first?.scripts ?? []) scripts[path]?.().catch(() => {})
  for (const address of first?.lettering?.[browserLanguage()] ?? []) pictures.prefetch(address)
  for (const address of first?.pictures ?? []) pictures.prefetch(address)
  await disk.open()

  const h = pageHeight(innerWidth, innerHeight)
  const scale = Math.min(innerWidth / PAGE_W, innerHeight / h)
  const { entry: asked, ...properties } = browserProperties(store, location, scale)
  const entry = options.page ?? asked
  const seeded = options.driven ? new TQZRandom(options.seed ?? 1) : null
  const random = seeded ? () => seeded.getValue() / 2 ** 31 : secureRandom()
  const numbers = prepareStore(store, entry, random)
  scripts[entry]?.().catch(() => {})
  document.documentElement.lang = TAGS[properties.Language ?? ''] ?? 'en'
  if (splashScreen) fonts.preload(properties.Language ?? '')
  const { createPainter } = await painterModule
  const painter = await createPainter(options.canvas, {
    size: layoutOf(h).size,
    pictures,
    fonts,
    download,
    loadCode: (name, get) => loadCode(name, get, false),
    splashGone: splashScreen?.gone,
    onGraphicsLost: isLost => notify('graphics', isLost),
    report,
  })
  const sound = new BrowserSound(download, splashScreen?.gone ?? Promise.resolve())
  for (const event of ['pointerdown', 'pointerup', 'keydown'])
    addEventListener(event, () => sound.unlock(), { capture: true })

  const modules: Modules = new Map()
  const platform: Platform = {
    log,
    store,
    properties: { ...properties, ...numbers },
    random,
    table: scripts,
    modules,
    makeDevices: (base, files) =>
      browserDevices(
        base,
        files,
        sound,
        camera,
        () => splashScreen?.dismiss(),
        painter.film,
        () => disk.saved(),
      ),
    loader: painter,
    spelling: new Spelling(loadCode),
    measures: await measuring,
    bones: bonesOf(await tables),
    // Without a network, loading the new version would only end the old one.
    isOutdated: () => isOutdated && navigator.onLine,
    createARTracker: () => lazyTracker(options.canvas, text => log.write(text), loadCode),
    h,
  }
  log.onError = text => store.write('cookies', 'CrashLog', 'CrashLog', text.slice(0, 2000))
  const host = new BrowserHost(platform, painter, disk, options, splashScreen)
  urls.localOf = address => host.running.files.localOf(address)
  await host.fetchCode(entry, first?.scripts ?? [])
  host.start(entry)
  splashScreen?.gone.then(async () => {
    const { scripts, page, hud } = host.running
    isMissed = () => scripts.busy || hud.lacksPictures() || painter.lacksPictures()
    for (const address of options.next?.pictures ?? []) pictures.prefetch(address)
    await scripts.fetchAhead(options.next?.scripts ?? [], page)
    await new Promise(next => setTimeout(next, LAST_FILES_AFTER))
    for (const address of options.last?.[browserLanguage()] ?? []) await download(address).catch(() => {})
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
  #timestep = new FixedTimestep(performance.now())
  #time = new MonotonicTime(Date.now(), performance.now())
  #leaving = false
  #splashScreen: SplashScreen | null
  /** True when the first visible frame was drawn with all its assets. */
  #frameComplete = false
  /** Game time fast-forwarded so far, ms. */
  #skipped = 0
  #freeBackKey: (() => Promise<void>) | null = null
  /** Time of the manual clock (`driven`), ms since 1970. */
  #manualTime: number | null

  constructor(
    platform: Platform,
    painter: Painter,
    disk: Disk,
    { canvas, driven }: BrowserOptions,
    splashScreen: SplashScreen | null,
  ) {
    this.#splashScreen = splashScreen
    this.#manualTime = driven ? new Date(2024, 2, 1, 12).getTime() : null
    this.#disk = disk
    this.painter = painter
    this.running = new RunningPage(platform, this.#moment())
    this.view = new View(canvas, platform.h, (w, h, margin) => painter.resize(w, h, margin))
    const { input, calls, hud } = this.running
    painter.onVideoEnded(key => calls.post(() => hud.videoEnded(key)))
    this.#editor = new Editor(hud, this.view, report => calls.post(report))
    listen(
      this.view,
      event => input.push(event),
      () => this.#tickNow(),
    )
  }

  /** Fetches the code of an entry page. `first` are further scripts that startup needs. */
  fetchCode(entry: string, first: readonly string[]) {
    const { scripts, page, files } = this.running
    // Files and saved positions follow right after the start; loads of scripts wait for them.
    scripts.ready = this.#disk.openRest().then(() => {
      files.dropUnused()
      scripts.ready = null
    })
    return scripts.fetchEntry(entry, first, page)
  }

  start(entry: string) {
    const { running } = this
    this.#splashScreen?.begin()
    running.start(entry)
    if (this.#manualTime !== null) return
    this.#freeBackKey = guardBackKey(event => running.input.push(event))
    document.addEventListener('visibilitychange', () => {
      this.#catchUp(MAX_CATCH_UP_HIDDEN)
      running.show(!document.hidden, this.#moment())
    })
    addEventListener('online', () => running.retry())
    addEventListener('pagehide', () => this.#disk.save())
    // Other browsers decide silently; Firefox would cover the first menu with a question at each start.
    if (!navigator.userAgent.includes('Firefox')) navigator.storage?.persist?.().catch(() => false)
    // Ticks on a timer: animation frames stall while the GPU compiles shaders.
    const tickBehindSplash = () => {
      if (!this.#splashScreen?.hidesGame) return
      this.#catchUp(MAX_CATCH_UP)
      setTimeout(tickBehindSplash, 0)
    }
    tickBehindSplash()
    const frame = () => {
      requestAnimationFrame(frame)
      this.#catchUp(MAX_CATCH_UP)
      this.draw()
    }
    requestAnimationFrame(frame)
    setInterval(() => {
      if (document.hidden) this.#catchUp(MAX_CATCH_UP_HIDDEN)
    }, 1000)
  }

  #moment(): Moment {
    if (this.#manualTime === null) return this.#time.at(Date.now(), performance.now())
    const now = Math.round(this.#manualTime)
    return { now, elapsed: now }
  }

  /** Runs startup as fast as the CPU allows while the splash screen hides it. */
  #fastForward() {
    const { running } = this
    const until = performance.now() + FAST_FORWARD_BUDGET
    while (this.#splashScreen?.hidesGame && !running.scripts.busy && running.next === null) {
      if (this.#skipped >= MAX_FAST_FORWARD || performance.now() >= until) return
      this.#skipped += TICK
      this.#time.skip(TICK)
      runTick(running, this.#moment())
    }
  }

  #catchUp(maxTicks: number) {
    this.#fastForward()
    const { now, elapsed } = this.#moment()
    const due = this.#timestep.due(performance.now(), maxTicks)
    for (let left = (due - 1) * TICK; left > -1; left -= TICK)
      runTick(this.running, { now: now - left, elapsed: elapsed - left })
    if (due) this.#afterTicks()
  }

  /** Runs a tick now, in place of the next one. */
  #tickNow() {
    if (this.#manualTime !== null) return
    this.#timestep.borrow()
    runTick(this.running, this.#moment())
    this.#afterTicks()
  }

  /** Advances the manual clock by n ticks. */
  tick(n = 1) {
    for (let i = 0; i < n; i++) {
      this.#manualTime = (this.#manualTime ?? Date.now()) + TICK
      runTick(this.running, this.#moment())
    }
    this.#afterTicks()
  }

  #afterTicks() {
    this.#editor.update()
    this.#disk.save()
    if (this.running.next !== null) this.#leave(this.running.next)
  }

  draw() {
    if (this.#leaving) return
    const { painter } = this
    const { hud, scenes } = this.running
    const splashScreen = this.#splashScreen
    if (splashScreen && !splashScreen.isGone) {
      const done = painter.isIdle()
      splashScreen.update(done && this.#frameComplete)
      // One frame in flight at a time, so that the first visible one doesn't queue behind many.
      if (!done) return
    }
    painter.draw(hud.picture(), scenes.views())
    if (!splashScreen || splashScreen.isGone) painter.warmUp(scenes.views())
    else {
      this.#frameComplete = !splashScreen.hidesGame && !painter.isLoading()
      painter.insertFence()
    }
  }

  /** Reloads with another entry page and the newest code, once everything is saved. */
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

async function hasCamera() {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => [])
  return devices?.some(({ kind }) => kind === 'videoinput') ?? false
}

/** Cryptographically secure random numbers: guest credentials are made from them. */
function secureRandom() {
  const buffer = new Uint32Array(1024)
  let next = buffer.length
  return () => {
    if (next >= buffer.length) {
      crypto.getRandomValues(buffer)
      next = 0
    }
    const high = buffer[next++]! >>> 5
    const low = buffer[next++]! >>> 6
    return (high * 2 ** 26 + low) / 2 ** 53
  }
}
