import { type BrowserContext, chromium, type Page } from 'playwright-core'
import { inject, onTestFinished } from 'vitest'

/** Longest wait for anything on a page, ms. */
export const PAGE_TIMEOUT = 60_000

interface Opened {
  page: Page
  context: BrowserContext
  /** Runs ticks as fast as they compute. */
  tick(n?: number): Promise<void>
  /** Paints, and gives the picture as PNG. */
  shot(path?: string): Promise<Buffer>
}

/** Opens a page of `test/pages/` or an entry page, in a browser storage of its own, and waits until it has started. */
export async function openPage(
  name: string,
  query = '',
  size = { width: 375, height: 812 },
  /** Runs in the page before anything else. */
  before?: string | (() => void),
  /** Device pixels to a CSS pixel. */
  deviceScaleFactor = 1,
): Promise<Opened> {
  const browser = await chromium.connect(inject('browser'))
  onTestFinished(() => browser.close())
  const context = await browser.newContext({
    viewport: size,
    deviceScaleFactor,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  const page = await context.newPage()
  if (before) await page.addInitScript(before)
  page.on('pageerror', error => console.error(`${name}: ${error.stack}`))
  await page.goto(`${inject('pages')}test.html?page=${name}${query}`)
  await started(page)
  return {
    page,
    context,
    tick: n => page.evaluate(count => window.host!.tick(count), n),
    async shot(path) {
      await page.evaluate(() => window.host!.draw())
      return page.screenshot({ path })
    },
  }
}

export const started = (page: Page) =>
  page.waitForFunction(() => window.host !== undefined, null, { timeout: PAGE_TIMEOUT })
