/*
 * Measures what the page costs to draw and checks what it shows. Costs are counted by wrapping
 * WebGL calls, either on the live context once the page has started or on the prototype before its
 * code runs. Pictures are checked through screenshots decoded by sharp, and scenes advance only by
 * explicit ticks and draws.
 */
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { TextureBox } from '#host/hud/types.ts'
import { openPage, PAGE_TIMEOUT } from './open.ts'

interface Cost {
  calls: number
  triangles: number
  /** Different ones that were bound; each renderer has one more for places that need none. */
  textures: number
}

/** Draws until the table is there and nothing new comes, and counts what the last frame cost. */
const settle = (page: Page) =>
  page.evaluate(async () => {
    const host = window.host!
    // Asking again for the same kind of context returns the one that the page already draws with,
    // so wrappers set on it see the page's own calls.
    const gl = document.querySelector('canvas')!.getContext('webgl2')!
    const none = { calls: 0, triangles: 0, textures: 0 }
    let cost: Cost = none
    const bound = new Set<WebGLTexture>()
    const bindTexture = gl.bindTexture.bind(gl)
    // Binding null only releases a slot and is not counted.
    gl.bindTexture = (target, texture) => {
      if (texture) bound.add(texture)
      bindTexture(target, texture)
    }
    const drawElements = gl.drawElements.bind(gl)
    const drawInstanced = gl.drawElementsInstanced.bind(gl)
    gl.drawElements = (mode, count, type, offset) => {
      cost.calls++
      cost.triangles += count / 3
      drawElements(mode, count, type, offset)
    }
    gl.drawElementsInstanced = (mode, count, type, offset, copies) => {
      cost.calls++
      // Three indices make a triangle, and each copy draws them again: 36 indices in 10 copies are
      // 120 triangles.
      cost.triangles += (count / 3) * copies
      drawInstanced(mode, count, type, offset, copies)
    }
    const drawArraysInstanced = gl.drawArraysInstanced.bind(gl)
    gl.drawArraysInstanced = (mode, first, count, copies) => {
      cost.calls++
      cost.triangles += (count / 3) * copies
      drawArraysInstanced(mode, first, count, copies)
    }
    const drawArrays = gl.drawArrays.bind(gl)
    gl.drawArrays = (mode, first, count) => {
      cost.calls++
      cost.triangles += count / 3
      drawArrays(mode, first, count)
    }
    let last = cost
    // Stops after ten frames in a row without a draw call, but not before some frame has had at
    // least 8 calls, since an empty scene is still too while it loads. After 200 rounds it gives
    // up.
    for (let i = 0, still = 0; i < 200 && (still < 10 || last.calls < 8); i++) {
      // A new object for each round: `last` keeps pointing at an earlier one, which must not be
      // counted further.
      cost = { ...none }
      bound.clear()
      host.tick()
      host.draw()
      cost.textures = bound.size
      still = cost.calls ? 0 : still + 1
      if (cost.calls) last = cost
      // Lets loads and timers of the page run between frames.
      await new Promise(done => setTimeout(done, 50))
    }
    // `idle` is the final round. It has no calls if the loop ended by stillness, but may have some
    // if the 200 rounds ran out, which the caller then notices.
    return { last, idle: cost }
  })

/** Share of the values that are not the same. */
async function difference(a: Buffer, b: Buffer): Promise<number> {
  const [one, other] = await Promise.all([a, b].map(png => sharp(png).raw().toBuffer()))
  return one.filter((value, i) => value !== other[i]).length / one.length
}

/** Adds up the memory of textures with mipmaps: those of materials and sprites. */
const watchTextures = () => {
  const { prototype: gl } = WebGL2RenderingContext
  const { texStorage2D: store } = gl
  Object.assign(window, { bytes: 0 })
  gl.texStorage2D = function (target, levels, format, w, h) {
    // Four bytes a pixel, and a third more for the smaller levels: 1024 × 1024 counts as about 5.6
    // MB. Nothing is subtracted when a texture is deleted, so this is the sum of what was ever
    // allocated.
    if (levels > 1) (window as unknown as { bytes: number }).bytes += (w * h * 4 * 4) / 3
    store.call(this, target, levels, format, w, h)
  }
}

test.each([
  ['pool', ''],
  ['snooker', '&snooker'],
])('a %s table in play costs little, and nothing while it stands still', async (_, query) => {
  const { page } = await openPage('table', query, undefined, watchTextures)
  const { last, idle } = await settle(page)
  const bytes = await page.evaluate(() => (window as unknown as { bytes: number }).bytes)
  // The lower limits show that a table was really drawn and counted; the upper ones are the
  // budget.
  expect(last.calls).toBeGreaterThan(8)
  expect(last.calls).toBeLessThanOrEqual(18)
  expect(last.triangles).toBeGreaterThan(20_000)
  expect(last.triangles).toBeLessThanOrEqual(64_000)
  expect(last.textures).toBeLessThanOrEqual(7)
  expect(bytes).toBeGreaterThan(5e6)
  expect(bytes).toBeLessThanOrEqual(20e6)
  expect(idle.calls).toBe(0)
})

test('a table comes also when the font of its ball numbers never does', async () => {
  // This promise never settles, so code that waited for the font without a limit would never show
  // the table.
  const { tick, shot } = await openPage('table', '', undefined, () => {
    document.fonts.load = () => new Promise(() => {})
  })
  // Without the table the picture is black, and takes some 3 kB.
  const bytes = () => tick(10).then(async () => (await shot()).length)
  await expect.poll(bytes, { timeout: PAGE_TIMEOUT }).toBeGreaterThan(100_000)
})

test('render targets on high-resolution phones fit their memory', async () => {
  const size = { width: 375, height: 812 }
  const watch = () => {
    const { prototype: gl } = WebGL2RenderingContext
    const { renderbufferStorageMultisample: store, renderbufferStorage: storeOne } = gl
    const add = (bytes: number) =>
      Object.assign(window, { bytes: bytes + ((window as { bytes?: number }).bytes ?? 0) })
    // Colour and depth-stencil buffers take four bytes a pixel.
    gl.renderbufferStorageMultisample = function (target, samples, format, w, h) {
      // The window has 1125 × 2436 device pixels at three to a CSS pixel. One buffer of that size
      // with 4 samples takes about 43.8 MB, so a second one would break the limit of 50 MB.
      add(w * h * samples * 4)
      store.call(this, target, samples, format, w, h)
    }
    gl.renderbufferStorage = function (target, format, w, h) {
      add(w * h * 4)
      storeOne.call(this, target, format, w, h)
    }
  }
  const { page, tick } = await openPage('lending', '', size, watch, 3)
  for (let i = 0; i < 5; i++) {
    await tick(20)
    await page.evaluate(() => window.host!.draw())
  }
  const bytes = await page.evaluate(() => (window as { bytes?: number }).bytes!)
  expect(bytes).toBeGreaterThan(10e6)
  expect(bytes).toBeLessThan(50e6)
})

test('a hidden box goes on drawing what others show of it, until it is frozen', async () => {
  const { page, tick, shot } = await openPage('touch')
  await page.evaluate(() => {
    const base = window.host!.running.page.form.getLayer('base')
    const all = { w: 100, h: 100 }
    const parent = base.addHud({ ...all, display: 0 })
    const box = parent.appendNewChild<TextureBox>({ ...all, type: 'r2tex', snap_url: 'snap://part' })
    const colour = box.appendNewChild({ ...all, obj: { type: 'box' } })
    base.addHud({ ...all, obj: { type: 'image', tex_url: 'snap://part', tex_v: 1, tex_vh: -1 } })
    Object.assign(window, { parts: { parent, box, colour } })
  })
  const colours: number[][] = []
  const paint = async (color: number[], act = '') => {
    // The action is passed as source text, which finds `parts` as a global because it was put on
    // `window`.
    await page.evaluate(`parts.colour.setColor(${JSON.stringify(color)}); ${act}`)
    await tick(2)
    // The first three values are red, green and blue of the top left pixel.
    colours.push([
      ...(
        await sharp(await shot())
          .raw()
          .toBuffer()
      ).subarray(0, 3),
    ])
  }
  await paint([1, 0, 0, 1])
  await paint([0, 1, 0, 1])
  await paint([0, 1, 0, 1], 'parts.box.setFreezed(1)')
  await paint([0, 0, 1, 1])
  await paint([0, 0, 1, 1], 'parts.parent.setDisplay(1)')
  await paint([0, 0, 1, 1], 'parts.box.setFreezed(0)')
  const [red, green, blue] = [0, 1, 2].map(i => [0, 1, 2].map(k => (i === k ? 255 : 0)))
  // Colour changes come through while the parent is hidden. Once frozen, the box stays green
  // although blue is set, even after its parent is shown; unfreezing brings the blue.
  expect(colours).toEqual([red, green, green, green, green, blue])
})

test('pictures are as large as the interface measures them, and sheets fetch the pages that are shown', async () => {
  const { page } = await openPage('touch')
  const pages: string[] = []
  // Listens only from here on, so requests made during the start are not in the list.
  page.on('request', request => {
    if (request.url().includes('/uixs')) pages.push(request.url().replace(/.*\//, ''))
  })
  const sizes = await page.evaluate(async () => {
    const { images } = await (await fetch('/pool/sheets.json')).json()
    const { painter } = window.host!
    await new Promise(done => painter.part('images/uixs.spl', done))
    // Takes every 40th name as a sample.
    const names = Object.keys(images).filter((_, i) => i % 40 === 0)
    const sizes = names.map(
      name => new Promise(done => painter.picture(name, (_ok, w, h) => done([name, [w, h], images[name]]))),
    )
    return (await Promise.all(sizes)) as [string, number[], number[]][]
  })
  expect(sizes.length).toBeGreaterThan(3)
  for (const [name, drawn, measured] of sizes) expect([name, drawn]).toEqual([name, measured])
  // Asking for the sizes of the sampled pictures must not fetch further files of the sheet.
  expect(pages).toEqual(['uixs.spl'])
})

test('a lost graphics context comes back with the same picture', async () => {
  const { page, shot } = await openPage('table')
  await settle(page)
  const before = await shot()
  await page.evaluate(async () => {
    const canvas = document.querySelector('canvas')!
    const lose = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
    // Each listener is added before the step that causes its event, so neither event can be
    // missed.
    const event = (name: string) => new Promise(done => canvas.addEventListener(name, done, { once: true }))
    const lost = event('webglcontextlost')
    lose.loseContext()
    await lost
    const restored = event('webglcontextrestored')
    // Restoring is an error while the context is not lost, so it comes after the event, in a task
    // of its own. The browser restores only if the page called `preventDefault` on the loss.
    setTimeout(() => lose.restoreContext(), 0)
    await restored
  })
  // Textures and buffers are gone after a loss, so the scene needs time to load and draw again
  // before the comparison.
  await settle(page)
  expect(await difference(before, await shot())).toBeLessThan(0.001)
})
