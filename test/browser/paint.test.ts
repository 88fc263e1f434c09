import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { openPage } from './open.ts'

interface Cost {
  calls: number
  triangles: number
}

/** Draws until the table is there and nothing new comes, and counts what the last picture took. */
const settle = (page: Page) =>
  page.evaluate(async () => {
    const host = window.host!
    const gl = document.querySelector('canvas')!.getContext('webgl2')!
    let cost: Cost = { calls: 0, triangles: 0 }
    const drawElements = gl.drawElements.bind(gl)
    const drawInstanced = gl.drawElementsInstanced.bind(gl)
    gl.drawElements = (mode, count, type, offset) => {
      cost.calls++
      cost.triangles += count / 3
      drawElements(mode, count, type, offset)
    }
    gl.drawElementsInstanced = (mode, count, type, offset, copies) => {
      cost.calls++
      cost.triangles += (count / 3) * copies
      drawInstanced(mode, count, type, offset, copies)
    }
    const drawArrays = gl.drawArrays.bind(gl)
    gl.drawArrays = (mode, first, count) => {
      cost.calls++
      cost.triangles += count / 3
      drawArrays(mode, first, count)
    }
    let last = cost
    for (let i = 0, still = 0; i < 200 && (still < 10 || last.calls < 8); i++) {
      cost = { calls: 0, triangles: 0 }
      host.tick()
      host.draw()
      still = cost.calls ? 0 : still + 1
      if (cost.calls) last = cost
      await new Promise(done => setTimeout(done, 50))
    }
    return { last, idle: cost }
  })

/** Share of the values that are not the same. */
async function difference(a: Buffer, b: Buffer): Promise<number> {
  const [one, other] = await Promise.all([a, b].map(png => sharp(png).raw().toBuffer()))
  return one.filter((value, i) => value !== other[i]).length / one.length
}

test('a table in play costs little, and nothing while it stands still', async () => {
  const { page } = await openPage('table')
  const { last, idle } = await settle(page)
  expect(last.calls).toBeGreaterThan(8)
  expect(last.calls).toBeLessThanOrEqual(18)
  expect(last.triangles).toBeGreaterThan(20_000)
  expect(last.triangles).toBeLessThanOrEqual(90_000)
  expect(idle.calls).toBe(0)
})

test('a lost graphics context comes back with the same picture', async () => {
  const { page, shot } = await openPage('table')
  await settle(page)
  const before = await shot()
  await page.evaluate(async () => {
    const canvas = document.querySelector('canvas')!
    const lose = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
    const event = (name: string) => new Promise(done => canvas.addEventListener(name, done, { once: true }))
    const lost = event('webglcontextlost')
    lose.loseContext()
    await lost
    const restored = event('webglcontextrestored')
    setTimeout(() => lose.restoreContext(), 0)
    await restored
  })
  await settle(page)
  expect(await difference(before, await shot())).toBeLessThan(0.001)
})
