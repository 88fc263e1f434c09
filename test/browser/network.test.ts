/*
 * Starts the built page while requests are made to fail or its entry page names files that do not
 * exist, and checks that the first picture still appears. The routes are set before `goto`, so
 * they see the very first requests.
 */
import { chromium } from 'playwright-core'
import { expect, inject, onTestFinished, test } from 'vitest'
import { PAGE_TIMEOUT } from './open.ts'

test.each([
  ['loses every file once', ''],
  ['is allowed no fonts', 'font'],
])('a start that %s ends with nothing missing', async (_, forbidden) => {
  const browser = await chromium.connect(inject('browser'))
  onTestFinished(() => browser.close())
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  const missing = new Set<string>()
  const known = new Set<string>()
  // An address leaves `missing` only when a later request for it finishes, so the set is empty
  // once every lost file has been fetched again.
  page.on('requestfinished', request => missing.delete(request.url()))
  await page.route(/\/(assets|pool[^/]*)\//, route => {
    const url = route.request().url()
    // Without a forbidden type, the first request for each address is lost and later ones pass.
    // With `font`, every request of that type is lost, so the same address gets through only when
    // asked for as another type.
    const isLost = forbidden ? route.request().resourceType() === forbidden : !known.has(url)
    if (!isLost) return route.continue()
    if (!known.has(url)) missing.add(url)
    known.add(url)
    return route.abort()
  })
  await page.goto(inject('pages'), { waitUntil: 'commit' })
  const shown = () => performance.getEntriesByName('first picture').length > 0
  await page.waitForFunction(shown, null, { timeout: PAGE_TIMEOUT })
  await expect.poll(() => [...missing], { timeout: PAGE_TIMEOUT }).toEqual([])
  // Guards against a test that passes because the route caught nothing.
  expect(known.size).toBeGreaterThan(forbidden ? 0 : 50)
  expect(await page.isVisible('#network')).toBe(false)
})

test.each(['index', 'txt_en'])(
  'a start whose file "%s" belongs to an older version loads the new one',
  async name => {
    const browser = await chromium.connect(inject('browser'))
    onTestFinished(() => browser.close())
    const page = await browser.newPage({ viewport: { width: 375, height: 812 }, locale: 'en' })
    let asked = 0
    await page.route(/-old\.js$/, route => route.fulfill({ status: 404 }))
    await page.route(inject('pages'), async route => {
      const response = await route.fetch()
      const text = await response.text()
      // Turns `/index-Ab1.js` into `/index-Ab1-old.js`, which the route above answers with 404.
      const old = text.replaceAll(new RegExp(`/${name}-[\\w-]+`, 'g'), '$&-old')
      // `asked++` is 0 for the first request only: that one gets the old names, and later ones get
      // the page as built.
      await route.fulfill({ response, body: asked++ ? text : old })
    })
    await page.goto(inject('pages'), { waitUntil: 'commit' })
    const shown = () => performance.getEntriesByName('first picture').length > 0
    await page.waitForFunction(shown, null, { timeout: PAGE_TIMEOUT })
    // It was opened, asked whether it still names the file, and opened anew.
    expect(asked).toBeGreaterThanOrEqual(3)
  },
)
