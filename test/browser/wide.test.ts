/*
 * Opens the match in a window wider than the page and judges the space beside it by the brightness
 * of screenshot strips and by the aiming angle. Time passes through tick, so each check first lets
 * the page run.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { Aiming } from '#pool/ixo/Pool/ui/aim/aiming.ts'
import { openPage } from './open.ts'

test('in a wide window the room goes on beside the page, and so do a drag and the shade of a result', async () => {
  // The page is 225 wide, from 207.5 on.
  const { page, tick, shot } = await openPage('match', '', { width: 640, height: 400 })
  const brightness = async (left: number, width: number) => {
    // Sharp takes stats from the input image and ignores pending operations, so the crop is
    // written out first.
    const strip = await sharp(await shot())
      .extract({ left, top: 100, width, height: 200 })
      .toBuffer()
    return (await sharp(strip).stats()).channels[0].mean
  }
  const aim = () =>
    page.evaluate(() => (window.host?.running.page.match.screen()?.ixo.curState as Aiming | null)?.camAngleZ)
  await expect.poll(() => tick(30).then(aim), { timeout: 120_000 }).toBeDefined()
  await expect.poll(() => tick(30).then(() => brightness(0, 150)), { timeout: 120_000 }).toBeGreaterThan(30)

  await page.mouse.move(380, 150)
  await page.mouse.down()
  const angles = new Set<unknown>()
  // The page ends at 432.5, so 500 and 600 lie beside it and must still turn the aim.
  for (const x of [400, 420, 500, 600]) {
    await page.mouse.move(x, 150)
    await tick(2)
    angles.add(await aim())
  }
  expect(angles.size).toBe(4)
  await page.mouse.up()

  await page.evaluate(() => window.host!.running.page.match.screen().showOverState({ winner: null }))
  await tick(120)
  // Each pair of strips flanks one page edge, 207.5 or 432.5.
  for (const [outside, inside] of [
    [200, 210],
    [436, 426],
  ])
    expect(Math.abs((await brightness(outside, 4)) - (await brightness(inside, 4)))).toBeLessThan(4)
})
