/*
 * Runs the real server with its data in memory, lets it serve the built page, and waits until that
 * page has logged in and chosen English for a French browser.
 */
import { chromium } from 'playwright-core'
import { expect, inject, onTestFinished, test } from 'vitest'
import { startServer } from '#server/index.ts'
import { started } from './open.ts'

test('a page logs in at the server that served it, on any port, and speaks English to a stranger', async () => {
  const game = [inject('built')]
  // Port 0 lets the system choose a free one, which `addr` then tells.
  const server = await startServer({ data: ':memory:', onePort: true, ports: { web: 0 }, game })
  const browser = await chromium.connect(inject('browser'))
  onTestFinished(() => browser.close().then(() => server.close()))
  const page = await browser.newPage({ viewport: { width: 375, height: 667 }, locale: 'fr-FR' })
  await page.goto(`http://${server.addr('web')}/test.html`)
  await started(page)
  const state = () =>
    page.evaluate(() => {
      // The login advances with the game's ticks, so each poll runs a few before it looks.
      window.host?.tick(6)
      const game = window.host?.running.page
      return [game?.tqz.System.getProperty('Language'), !!game?.appEnv.data?.main?.isLogin()]
    })
  await expect.poll(state, { timeout: 30_000 }).toEqual(['EN', true])
})
