/*
 * Checks what the page keeps in IndexedDB: that it survives a restart, that a token is not
 * readable there, and that failing writes do not stop the game. Failures are produced by replacing
 * IndexedDB methods before the page's code runs. The stored data is read directly from the
 * database as well as through the game's own objects.
 */
import { expect, test } from 'vitest'
import { openPage, started } from './open.ts'

test('secrets are encrypted on disk and read back after a restart', async () => {
  const { page, tick } = await openPage('touch', '&lang=EN')
  await page.evaluate(() => {
    const { tqz } = window.host!.running.page
    const db = new tqz.TQZBufDB()
    db.openDB('QEV')
    const buf = new tqz.TQZBufDBBufObj()
    buf.packJSON({ userId: '7', userToken: 'open sesame', pswdMD5: '' })
    db.objUpdateBuf('login', buf)
    tqz.App.switchApp('pool://touch')
  })
  // Set up before the ticks, so that the navigation they lead to cannot pass unnoticed.
  const gone = page.waitForEvent('framenavigated')
  await tick(2)
  await gone
  // Drops `lang=EN` from the address: the browser's locale is Chinese, so the English found below
  // must come from storage.
  await page.goto(page.url().replace('page=qev_kestrom', 'page=touch').replace('&lang=EN', ''))
  await started(page)
  const [disk, record, language, address] = await page.evaluate(async () => {
    const { tqz } = window.host!.running.page
    const db = new tqz.TQZBufDB()
    db.openDB('QEV')
    const buf = new tqz.TQZBufDBBufObj()
    db.objGetBuf('login', buf)
    const open = await new Promise<IDBDatabase>(done => {
      const request = indexedDB.open('billiards')
      request.onsuccess = () => done(request.result)
    })
    const all = await new Promise(done => {
      const request = open.transaction('values').objectStore('values').getAll()
      request.onsuccess = () => done(request.result)
    })
    const { getProperty } = tqz.System
    return [JSON.stringify(all), buf.readJSON(), getProperty('Language'), getProperty('EntryURL')]
  })
  expect(record).toEqual({ userId: '7', userToken: 'open sesame', pswdMD5: '' })
  // The name of the field is readable on disk, which proves that the record was found. Without
  // this check, the next one would also pass on an empty database.
  expect(disk).toContain('userToken')
  expect(disk).not.toContain('open sesame')
  expect(language).toBe('EN')
  // Its scheme is that of the pictures too.
  expect(address).toBe(`${new URL('/test.html', page.url())}?page=qev_kestrom`)
})

/**
 * Throws at once instead of failing through a request's `error` event, so the caller has to catch
 * it.
 */
const forbidden = () => {
  indexedDB.open = () => {
    throw new DOMException('not here', 'SecurityError')
  }
}
/**
 * Here the database opens and can be read; only writing fails.
 */
const full = () => {
  IDBObjectStore.prototype.put = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
}

test.each([
  ['forbidden', forbidden],
  ['full', full],
])('with storage that is %s the game goes on in memory and says so once', async (_, before) => {
  const { page, tick } = await openPage('touch', '', undefined, before)
  for (let i = 0; i < 3; i++) {
    await page.evaluate(n => window.host!.running.page.setCookie('Touch', 'clicks', String(n), 0), i)
    await tick()
  }
  // Leaves time for failed writes to reach the log, including a second message that must not come.
  await page.waitForTimeout(100)
  const [kept, traps] = await page.evaluate(() => {
    const { page, platform } = window.host!.running
    return [page.getCookie('Touch', 'clicks'), platform.log.traps.filter(text => text.includes('database'))]
  })
  expect(kept).toBe('2')
  // Three values were set, but the failure is logged once.
  expect(traps).toHaveLength(1)
})

const smallOnly = () => {
  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = function (value, key) {
    // Records without `bytes` compare undefined with a number, which is false, so they are stored
    // as usual.
    if (value.bytes?.length > 1e6) throw new DOMException('full', 'QuotaExceededError')
    return put.call(this, value, key)
  }
}

test('a film that finds no room takes nothing else along, and nobody hears that nothing is stored', async () => {
  const { page, tick } = await openPage('touch', '', undefined, smallOnly)
  await page.evaluate(() => {
    const { files } = window.host!.running
    // 2,000,000 bytes are over the limit and are refused, while the 9 bytes kept right after must
    // still be stored.
    files.keep('film.mp4', new Uint8Array(2e6), 'video/mp4')
    files.keep('table.txt', new Uint8Array(9), 'text/plain')
  })
  await tick()
  const kept = () =>
    page.evaluate(async () => {
      const open = await new Promise<IDBDatabase>(done => {
        const request = indexedDB.open('billiards')
        request.onsuccess = () => done(request.result)
      })
      return new Promise(done => {
        const request = open.transaction('files').objectStore('files').getAllKeys()
        request.onsuccess = () => done(request.result)
      })
    })
  // Writing goes on after the tick, so the keys are polled until only the small file is there.
  await expect.poll(kept).toEqual(['table.txt'])
  const traps = await page.evaluate(() => window.host!.running.platform.log.traps)
  expect(traps.filter(text => text.includes('database'))).toEqual([])
})
