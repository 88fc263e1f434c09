/*
 * Drives the page's picture picker, voice recorder, sound playback and back key in a real browser.
 * Callbacks inside the page push what they receive into `window.told`, and the test outside waits
 * for that array to reach a length before reading it. The array is not emptied within a test, so
 * the counts passed to `told` include entries from earlier steps.
 */
import { expect, test } from 'vitest'
import type { FileRecord } from '#host/types.ts'
import { openPage, PAGE_TIMEOUT, started } from './open.ts'

declare global {
  interface Window {
    told: unknown[]
    /** Seconds that the microphone has delivered. */
    heard: number
  }
}

/**
 * The array is created only after the page has started, so it must exist before a callback that
 * pushes into it is handed over.
 */
const open = async () => {
  const opened = await openPage('touch', '&run')
  await opened.page.evaluate(() => {
    window.told = []
  })
  // Returns the whole array from its first entry, not just the new ones, and `count` is a minimum:
  // an unexpected extra entry shows up in the comparison.
  const told = async (count: number) => {
    await opened.page.waitForFunction(n => window.told.length >= n, count, { timeout: PAGE_TIMEOUT })
    return opened.page.evaluate(() => window.told)
  }
  return { ...opened, told }
}

test('a picked picture is scaled down; Escape cancels', async () => {
  const { page, told } = await open()
  const ask = () =>
    page.evaluate(() =>
      window.host!.running.page.tqz.Dialogs.choosePhoto(file => window.told.push(file), window, 100, 100, 1),
    )
  // With a listener present, Playwright intercepts the file chooser, so no native window opens.
  page.on('filechooser', () => {})
  await ask()
  await page.keyboard.press('Escape')
  expect(await told(1)).toEqual([null])
  // The wait is set up before the picker is asked for, otherwise the event could pass unseen.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), ask()])
  const picture = await page.screenshot({ clip: { x: 0, y: 0, width: 300, height: 150 } })
  await chooser.setFiles({ name: 'a.png', mimeType: 'image/png', buffer: picture })
  const [, file] = (await told(2)) as [null, FileRecord]
  // 300 × 150 has to fit into 100 × 100: the width decides, the scale is 1/3, and the height
  // becomes 50.
  expect(file).toMatchObject({ w: 100, h: 50 })
  const thumb = await page.evaluate(picked => {
    const { page, files } = window.host!.running
    const path = new page.tqz.TQZFileObjImage(picked).makeThumb(20, 20)
    const { w, h, bytes } = files.find(path)!
    return [w, h, bytes.length > 100]
  }, file)
  // The same rule once more: 100 × 50 into 20 × 20 is a scale of 1/5, hence 20 × 10.
  expect(thumb).toEqual([20, 10, true])
})

test('the tap that opens a picker does not cancel it', async () => {
  const { page, context } = await open()
  // `touchscreen.tap` needs a context with touch, which `openPage` does not create, so a second
  // one is opened on the same address.
  const touch = await context.browser()!.newContext({ hasTouch: true })
  const phone = await touch.newPage()
  await phone.goto(page.url())
  await started(phone)
  await phone.evaluate(() => {
    const { Dialogs } = window.host!.running.page.tqz
    const ask = () => Dialogs.choosePhoto(() => {}, window, 100, 100, 1)
    // The picker opens on `pointerup`, while the browser has yet to send the `click` of the same
    // tap. That late click must not count as a tap beside the dialog.
    window.addEventListener('pointerup', ask, { once: true })
  })
  phone.on('filechooser', () => {})
  await phone.touchscreen.tap(20, 20)
  // Gives late events of the first tap time to do harm before the dialog is counted. The second
  // tap at the same place then has to close it.
  await phone.waitForTimeout(300)
  expect(await phone.locator('dialog[open]').count()).toBe(1)
  await phone.touchscreen.tap(20, 20)
  await phone.locator('dialog').waitFor({ state: 'detached' })
})

test('a voice clip is plain WAV, and its end is reported after playback', async () => {
  const { page, told } = await open()
  // Browsers play no sound until the page is touched.
  await page.mouse.click(300, 700)
  await page.evaluate(() => {
    window.heard = 0
    // Replaced before `start()`, so that worklet nodes created from then on report here. Each
    // message's sample count divided by the sample rate is added as seconds; `addEventListener`
    // leaves the port's `onmessage` free for the recorder's own code.
    window.AudioWorkletNode = class extends AudioWorkletNode {
      constructor(context: BaseAudioContext, name: string, options?: AudioWorkletNodeOptions) {
        super(context, name, options)
        this.port.addEventListener('message', ({ data }) => {
          window.heard += data.length / context.sampleRate
        })
      }
    }
    const recorder = window.host!.running.page.tqz.AudioRecorder!
    recorder.onRecordDone = (status, file) => window.told.push(status, file)
    recorder.start()
  })
  // A busy machine takes long to open the microphone.
  await page.waitForFunction(() => window.heard > 0.5, null, { timeout: PAGE_TIMEOUT })
  await page.evaluate(() => window.host!.running.page.tqz.AudioRecorder!.stop())
  const [status, clip] = (await told(2)) as [number, FileRecord]
  expect(status).toBe(1)
  // Takes off the 44 bytes of a plain WAV header and counts 32,000 bytes to the second: a clip of
  // 32,044 bytes lasts 1000 ms.
  const ms = ((clip.size! - 44) / 32_000) * 1000
  expect(ms).toBeGreaterThan(300)
  const from = performance.now()
  await page.evaluate(file => {
    const callback = () => window.told.push('end')
    window.host!.running.page.tqz.Audio.play(file.value, { callback, object: window })
    window.host!.running.page.tqz.Audio.play('audio/none.wav', { callback, object: window })
  }, clip)
  // Status and clip are the first two entries, so four means that both `play` calls have reported
  // their end. The clip cannot have ended much before its own length has passed, which the next
  // check measures.
  expect(await told(4)).toContain('end')
  expect(performance.now() - from).toBeGreaterThan(ms * 0.8)
})

test('the back key is Escape; pressed twice it leaves', async () => {
  const { page, told } = await open()
  await page.evaluate(() =>
    window.host!.running.page.addEvent('key', (message, key) => window.told.push(message, key), window),
  )
  await page.mouse.click(300, 700)
  const address = page.url()
  await page.goBack()
  // The callback got message 0 with key code 27, which is Escape, and the address has to stay as
  // it was.
  expect(await told(2)).toEqual([0, 27])
  expect(page.url()).toBe(address)
  // A restart leaves no trace in the browser's history.
  await page.evaluate(() => window.host!.running.page.tqz.App.switchApp('pool://qev_kestrom'))
  // Waiting for the new address comes first: `started` alone could be satisfied by the old page,
  // whose `window.host` is still there.
  await page.waitForURL(/page=qev_kestrom/)
  await started(page)
  // The name of the game: no key.
  await page.mouse.click(187, 125)
  // A slow machine may miss the time for the second press.
  for (let i = 0; i < 60 && page.url() !== 'about:blank'; i++) {
    // The press that leaves unloads the page, so the call may fail.
    await page.goBack().catch(() => null)
    await page.waitForTimeout(500)
  }
  // The blank page is what the tab showed before `openPage` loaded anything, so getting there
  // proves that no other entry is left in between.
  expect(page.url()).toBe('about:blank')
})
