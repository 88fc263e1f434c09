/*
 * Measures how soon the built game shows its first picture in a browser, and how much it downloads
 * for that and for the first table. startsInBrowser builds the game and a minimal page, the floor,
 * into a temporary folder and serves both. The first visit has an empty cache and counts the
 * downloads; the later ones reuse the files and are timed. The game's time is also given as a
 * multiple of the floor's, which makes it depend less on the machine.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium, type Page } from 'playwright-core'
import { build } from 'vite'
import { startServer } from '#server/index.ts'
import { findBrowser } from './find.ts'
import { SOFTWARE } from './setup.ts'

/** Their median counts: the shortest one differs more from run to run. */
const STARTS = 8
/** Time allowed for preloading, ms. */
const PRELOAD_MS = 3000
/** Where the first menu has its button for a solo game, in CSS pixels of this window. */
const WINDOW = { width: 375, height: 812 }

/**
 * Sorts a copy, by number, and leaves the given values as they are. For an even count it takes the
 * upper of the two middle values: the fifth of 8.
 */
export const median = (values: ArrayLike<number>) => Float64Array.from(values).sort()[values.length >> 1]!

/** From the opened page to the moment in which the game shows below the splash screen, ms. */
async function firstPicture(page: Page, address: string): Promise<number> {
  await page.goto(address, { waitUntil: 'commit' })
  // The page itself records the time, counted from the start of its navigation, so a late poll
  // does not lengthen the result.
  const shown = await page.waitForFunction(() => performance.getEntriesByName('first picture')[0]?.startTime)
  return (await shown.jsonValue()) ?? Number.NaN
}

/** Starts with an empty cache, and counts the downloads, kB. */
async function measureDownloads(context: BrowserContext, address: string, solo: { x: number; y: number }) {
  const page = await context.newPage()
  const network = await context.newCDPSession(page)
  await network.send('Network.enable')
  // The event for a finished download does not tell its type, so scripts are remembered by request
  // when their response arrives.
  const scripts = new Set<string>()
  const loads: { at: number; size: number; isCode: boolean }[] = []
  /** By the network's own clock, s. */
  let opened = 0
  network.on('Network.requestWillBeSent', ({ timestamp }) => {
    opened ||= timestamp
  })
  network.on('Network.responseReceived', ({ requestId, type, response }) => {
    if (type === 'Script' || response.mimeType.includes('javascript')) scripts.add(requestId)
  })
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength, timestamp }) => {
    loads.push({ at: timestamp, size: encodedDataLength / 1000, isCode: scripts.has(requestId) })
  })
  const ms = await firstPicture(page, address)
  // Brings the page's milliseconds onto the network's clock: opened at 100 s with a picture after
  // 800 ms gives 100.8 s. Downloads that finished before this moment count towards the first
  // picture.
  const shown = opened + ms / 1000
  // Lets preloading finish before the click. What it fetches belongs to the sum for the game, not
  // to the first picture.
  await page.waitForTimeout(PRELOAD_MS)
  await page.mouse.click(solo.x, solo.y)
  await page.waitForTimeout(PRELOAD_MS * 2)
  await page.close()
  const sum = (list: typeof loads) => list.reduce((all, { size }) => all + size, 0)
  const first = loads.filter(({ at }) => at < shown)
  return { code: sum(first.filter(({ isCode }) => isCode)), first: sum(first), game: sum(loads) }
}

/** The built game as `npm start` serves it. */
export async function startsInBrowser(solo: { x: number; y: number }) {
  const folder = await mkdtemp(join(tmpdir(), 'game-'))
  // This build empties the folder, so it has to come before the floor is built into a subfolder.
  await build({ logLevel: 'error', build: { outDir: folder, emptyOutDir: true } })
  await build({
    configFile: false,
    logLevel: 'error',
    root: join(import.meta.dirname, 'floor'),
    base: '/floor/',
    build: { outDir: join(folder, 'floor'), target: 'es2023' },
  })
  // Port 0 lets the system choose a free port, so the address is asked from the server afterwards.
  const server = await startServer({
    data: ':memory:',
    onePort: true,
    ports: { web: 0 },
    sms: 'off',
    game: [folder, 'public'],
  })
  const browser = await chromium.launch({
    executablePath: findBrowser() ?? 'chromium',
    args: SOFTWARE,
  })
  try {
    // All visits share this context and so its cache. The downloads must be measured first, while
    // it is still empty.
    const context = await browser.newContext({ viewport: WINDOW, locale: 'zh-CN' })
    const address = `http://${server.addr('web')}`
    const { code, first, game } = await measureDownloads(context, address, solo)
    const timeStart = async (path: string) => {
      const page = await context.newPage()
      return firstPicture(page, address + path).finally(() => page.close())
    }
    const times: number[] = []
    const floors: number[] = []
    // Game and floor take turns, so a change in the machine's load during the run affects both
    // medians.
    for (let i = 0; i < STARTS; i++) {
      times.push(await timeStart('/'))
      floors.push(await timeStart('/floor/'))
    }
    const [picture, floor] = [median(times), median(floors)]
    return [
      { name: 'first-picture', value: picture, unit: 'ms from the opened page, files kept' },
      { name: 'first-picture-floor', value: floor, unit: 'ms for a triangle and a word' },
      { name: 'first-picture-ratio', value: picture / floor, unit: 'times the floor', atMost: 2.5 },
      { name: 'first-code', value: code, unit: 'kB packed code for it', atMost: 500 },
      { name: 'first-load', value: first, unit: 'kB packed for it', atMost: 1200 },
      { name: 'first-game-load', value: game, unit: 'kB packed up to the first table', atMost: 4000 },
    ]
  } finally {
    // The server reads from the folder, so the folder is removed only after the browser and the
    // server have closed.
    await browser.close()
    await server.close()
    await rm(folder, { recursive: true })
  }
}
