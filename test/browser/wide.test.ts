import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { Aiming } from '#pool/ixo/Pool/ui/aim/aiming.ts'
import { openPage } from './open.ts'

test('in a wide window the room goes on beside the page, and so does a drag', async () => {
  // The page is 225 wide, from 207.5 on.
  const { page, tick, shot } = await openPage('match', '', { width: 640, height: 400 })
  const brightnessBeside = async () => {
    await tick(30)
    const side = await sharp(await shot())
      .extract({ left: 0, top: 100, width: 150, height: 200 })
      .toBuffer()
    return (await sharp(side).stats()).channels[0].mean
  }
  const aim = () =>
    page.evaluate(() => (window.host?.running.page.match.screen()?.ixo.curState as Aiming | null)?.camAngleZ)
  await expect.poll(() => tick(30).then(aim), { timeout: 120_000 }).toBeDefined()
  await expect.poll(brightnessBeside, { timeout: 120_000 }).toBeGreaterThan(30)

  await page.mouse.move(380, 150)
  await page.mouse.down()
  const angles = new Set<unknown>()
  for (const x of [400, 420, 500, 600]) {
    await page.mouse.move(x, 150)
    await tick(2)
    angles.add(await aim())
  }
  expect(angles.size).toBe(4)
})
