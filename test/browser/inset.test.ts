/*
 * Starts an offline game in each of two modes, points the inset camera at each of six pockets in
 * turn and checks that green cloth is visible there. The game moves only when ticked, so each wait
 * polls by running ticks and then looking at the page or at a screenshot.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { openPage, PAGE_TIMEOUT } from './open.ts'

/** Pixels in the lower half of the inset, where the cloth lies. */
const CLOTH = { left: 160, top: 95, width: 55, height: 20 }

test.each(['8Ball_Offline', 'Snk_Offline'] as const)('%s: the inset looks over each pocket', async mode => {
  const { page, tick, shot } = await openPage('qev_kestrom')
  // `isReached` is sent to the page as source text, so it can use nothing from the scope around
  // it.
  const until = (isReached: () => boolean) =>
    expect.poll(() => tick(20).then(() => page.evaluate(isReached)), { timeout: PAGE_TIMEOUT }).toBe(true)
  await until(() => !!window.host!.running.page.appEnv.gameFrame?.game)
  await page.evaluate(name => window.host!.running.page.appEnv.openGame(name, { rule: { ai: 0 } }), mode)
  await until(() => {
    const screen = window.host!.running.page.appEnv.getTopAppUI() as Partial<GameUI> | null
    return screen?.ixo?.curState?.name === 'stAim'
  })

  const show = (pocket: number) =>
    page.evaluate(i => {
      const { ixo } = window.host!.running.page.appEnv.getTopAppUI() as GameUI
      const view = ixo.stage.getExView(0)!
      ixo.gameEnv.sideCamInHole(0, i)
      view.setActive(1)
      view.bind2GraphicImg(ixo.camImg ?? null)
      ixo.camBox!.fadeIn(1)
    }, pocket)
  const green = async () => {
    await tick(5)
    // The cut goes through a buffer because sharp's `stats()` reads the original input and ignores
    // an `extract` in the same chain.
    const cloth = await sharp(await shot())
      .extract(CLOTH)
      .toBuffer()
    return (await sharp(cloth).stats()).channels[1].mean
  }
  // A view stuck on black keeps the green mean near 0 and fails with the number of its pocket.
  for (let i = 0; i < 6; i++) {
    await show(i)
    await expect.poll(green, { timeout: PAGE_TIMEOUT, message: `pocket ${i}` }).toBeGreaterThan(60)
  }
})
