import { randomFillSync } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import type { Field } from '#protocol/frame.ts'
import { BLOCK_BYTES } from '#protocol/upload.ts'
import type { ServerContext } from '../context.ts'
import { FolderFiles, MemoryFiles } from '../files.ts'
import { clip, player, TestLink, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { HttpConnection } from '../httpConnection.ts'
import type { Link } from '../link.ts'
import { MainThread } from '../mainThread.ts'
import { SlowWork } from '../slowWork.ts'
import { StorageQuota } from '../storageQuota.ts'
import { DAY, HOUR } from '../time.ts'
import { PictureDecoder } from './decoder.ts'
import { pictureTags, pixelsOf, storedPictures } from './pictures.ts'
import { takeUploads, type UploadWork } from './uploads.ts'

let server: TestServer
let owner: TestPlayer
beforeAll(async () => {
  server = await testServer()
  owner = await player(server, 'uploads')
})
afterAll(() => server.close())

async function open(role: 'picture' | 'clip', token = owner.token) {
  const link = await TestLink.open(server.addr(role), role)
  link.send('Login', owner.id, token)
  return link
}

/** Sends a file as the game's upload links do, and gives its name or the status with which the link ended. */
async function upload(link: TestLink, id: string, kind: string, bytes: Uint8Array): Promise<string | number> {
  const isPicture = link.role === 'picture'
  if (isPicture) link.send('Image', kind, '../../a.png', id, 1, 1, 0, 0, 0)
  else link.send('File', kind, 'a.wav', id, 0)
  for (let at = 0; at < bytes.length; at += BLOCK_BYTES) {
    const block = bytes.subarray(at, at + BLOCK_BYTES)
    link.send('Block', id, block.length, block)
  }
  link.send('End', id)
  if (isPicture) {
    link.send('SaveSize', id, '_128', 9999, 9999)
    link.send('ResizeDone', id)
  }
  const done = isPicture ? 'ResizeDone' : 'FileDone'
  const answer = (frame: Field[]) => frame[0] === done && frame[1] === id
  return link.until(done, () => (link.frames.find(answer)?.[2] as string) ?? link.ended)
}

const web = (path: string, init?: RequestInit) => fetch(`http://${server.addr('web')}${path}`, init)

test('a picture is stored upright, without its metadata, in the sizes of its kind', async () => {
  // 600 by 300 as it lies in the file, to be turned by a quarter; noise fills several blocks.
  const noise = Buffer.from(
    Array.from({ length: 600 * 300 * 4 }, (_, i) => (i % 4 === 3 ? 128 : (i * 7919) % 251)),
  )
  const picture = await sharp(noise, { raw: { width: 600, height: 300, channels: 4 } })
    .withMetadata({ orientation: 6, exif: { IFD0: { Artist: 'secret place' } } })
    .png()
    .toBuffer()
  const link = await open('picture')
  const [note, head] = await Promise.all([
    upload(link, 'REQ-1', 'nte', picture),
    upload(link, 'REQ-2', 'avt', picture),
  ])
  expect(note).toMatch(/^nte\/[A-Za-z0-9]{20}$/)
  const size = async (name: string) => {
    const response = await web(`/images/${name}.jpg`)
    const bytes = Buffer.from(await response.arrayBuffer())
    expect(bytes.includes('secret')).toBe(false)
    expect(response.headers.get('access-control-allow-origin')).toBe('*')
    const { width, height, format } = await sharp(bytes).metadata()
    return [format, width, height]
  }
  expect(await size(`${note}`)).toEqual(['jpeg', 300, 600])
  expect(await size(`${note}_640`)).toEqual(['jpeg', 640, 1280])
  expect(await size(`${note}_80`)).toEqual(['jpeg', 80, 160])
  expect(await size(`${head}_64`)).toEqual(['jpeg', 64, 64])

  expect((await owner.ask('SetPhoto', { photo: note })).code).toBe(-92)
  expect((await owner.ask('SetPhoto', { photo: head })).code).toBe(0)
  const other = await player(server, 'other')
  expect((await other.ask('SetPhoto', { photo: head })).code).toBe(-92)
  expect((await other.ask('FindUser', { targetId: owner.id })).photo).toBe(head)
})

test('the process that decodes pictures goes on when a player has gone', async () => {
  const ended = vi.spyOn(PictureDecoder.prototype, 'end')
  const create = { width: 2000, height: 2000, channels: 3, background: 'red' } as const
  const png = await sharp({ create }).png().toBuffer()
  const decoding = vi.spyOn(PictureDecoder.prototype, 'decode')
  const link = await open('picture')
  void upload(link, 'a', 'nte', png).catch(() => {})
  await expect.poll(() => decoding.mock.calls.length).toBe(1)
  link.close()
  expect(await upload(await open('picture'), 'a', 'nte', png)).toMatch(/^nte/)
  expect(ended).not.toHaveBeenCalled()
  vi.restoreAllMocks()
})

test('copies of a thin picture are no longer than the largest picture', async () => {
  const thin = await sharp({ create: { width: 21, height: 2048, channels: 3, background: 'red' } })
    .png()
    .toBuffer()
  const name = await upload(await open('picture'), 'a', 'nte', thin)
  const copy = await (await web(`/images/${name}_640.jpg`)).arrayBuffer()
  expect(await sharp(copy).metadata()).toMatchObject({ width: 21, height: 2048 })
})

test('only the last block of an upload may be short', async () => {
  const link = await open('clip')
  link.send('File', 'wav', 'a.wav', 'a', 0)
  for (let i = 0; i < 2; i++) link.send('Block', 'a', 1, new Uint8Array(1))
  expect(await link.until('its end', () => link.ended)).toBe(1008)
})

test('a clip keeps its samples and nothing else', async () => {
  const samples = Buffer.from(Array.from({ length: 100_000 }, (_, i) => i % 256))
  const plain = Buffer.from(clip(1, 16_000, samples))
  const named = Buffer.concat([
    plain.subarray(0, 36),
    Buffer.from('LIST\x06\0\0\0secret'),
    plain.subarray(36),
  ])
  const name = await upload(await open('clip'), 'REQ-1', 'wav', named)
  const stored = Buffer.from(await (await web(`/sound/${name}.wav`)).arrayBuffer())
  expect(stored.equals(plain)).toBe(true)
})

test('what is no picture or clip of the player ends the link', async () => {
  const svg = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')
  const silence = new Uint8Array(100)
  const cases: [string, () => Promise<string | number>][] = [
    ['a drawing', async () => upload(await open('picture'), 'a', 'avt', svg)],
    [
      'a broken picture',
      async () => upload(await open('picture'), 'a', 'avt', Buffer.from('\xff\xd8\xff\xe0broken', 'latin1')),
    ],
    ['nothing', async () => upload(await open('picture'), 'a', 'avt', new Uint8Array(0))],
    ['a kind of another link', async () => upload(await open('clip'), 'a', 'avt', silence)],
    ['a clip that is none', async () => upload(await open('clip'), 'a', 'wav', silence)],
    [
      'a clip that is too long',
      async () => upload(await open('clip'), 'a', 'wav', clip(1, 8000, Buffer.alloc(126 * 16_000))),
    ],
    [
      'a clip that another login has begun',
      async () => {
        const link = await open('clip')
        link.send('File', 'wav', 'a.wav', 'a', 0)
        link.send('Login', owner.id, owner.token)
        return link.until('its end', () => link.ended)
      },
    ],
    ['a foreign token', async () => upload(await open('picture', 'x'), 'a', 'avt', svg)],
  ]
  for (const [name, attempt] of cases) expect([name, await attempt()]).toEqual([name, 1008])
})

test('an upload counts for its player, also when he logs in elsewhere before it is stored', async () => {
  const one = await player(server, 'moves on')
  const link = await TestLink.open(server.addr('clip'), 'clip')
  link.send('Login', one.id, one.token)
  const { run } = SlowWork.prototype
  const queue = vi.spyOn(SlowWork.prototype, 'run').mockImplementationOnce(async function (
    this: SlowWork,
    client,
    work,
  ) {
    await player(server, 'moves on')
    return run.call(this, client, work)
  })
  const take = vi.spyOn(StorageQuota.prototype, 'take')
  expect(await upload(link, 'a', 'wav', clip(1, 8000, Buffer.alloc(16_000)))).toMatch(/^wav/)
  expect(queue).toHaveBeenCalled()
  expect(take.mock.calls.find(([, bytes]) => bytes > 16_000)?.[0].player).toBe(one.id)
  vi.restoreAllMocks()
})

test('built-in pictures come in every size, also for who has none', async () => {
  const sides = async (...names: string[]) =>
    Promise.all(
      names.map(async name => {
        const response = await web(`/images/${name}.jpg`)
        return response.ok ? (await sharp(await response.arrayBuffer()).metadata()).width : response.status
      }),
    )
  expect(await sides('avt/user', 'avt/user10_64', '5_128', '_64', 'avt/user11', 'avt/user3_65')).toEqual([
    512, 64, 128, 64, 404, 404,
  ])
})

test('the web port gives out what it should and no more', async () => {
  expect(await (await web('/status')).text()).toBe('no')
  const statuses = async (...paths: string[]) =>
    Promise.all(paths.map(async path => (await web(path)).status))
  expect(
    await statuses(
      '/images/..%2f..%2fgame.db',
      '/%2e%2e/package.json',
      '/.git/config',
      '/images/nte/x.jpg',
      '/%',
    ),
  ).toEqual([400, 404, 404, 404, 400])
  expect((await web('/status', { method: 'POST', body: 'x' })).status).toBe(405)
  expect((await web('/dev/mailbox')).status).toBe(404)
})

test('the body of a request is not read, and what was asked for before it comes all the same', async () => {
  const name = await upload(await open('clip'), 'a', 'wav', clip(2, 48_000, new Uint8Array(11_000_000)))
  const [host, port] = server.addr('web').split(':')
  const socket = connect(Number(port), host).pause()
  socket.on('error', () => {})
  const get = `GET /sound/${name}.wav HTTP/1.1\r\nHost: localhost\r\n`
  socket.write(`${get}\r\n${get}Content-Length: 999999999\r\n\r\n`)
  const sent = () => socket.bytesWritten - socket.writableLength
  for (let i = 0; i < 40; i++) {
    socket.write(Buffer.alloc(1 << 20))
    await new Promise(done => setTimeout(done, 5))
  }
  expect(sent()).toBeLessThan(20 << 20)
  let fetched = 0
  socket.on('data', ({ length }) => {
    fetched += length
  })
  await new Promise(done => socket.once('close', done).resume())
  expect(fetched).toBeGreaterThan(11_000_000)
})

test('requests that come while nobody fetches the answers are answered later', async () => {
  const name = await upload(await open('clip'), 'a', 'wav', clip(2, 48_000, new Uint8Array(6_000_000)))
  const [host, port] = server.addr('web').split(':')
  const socket = connect(Number(port), host).pause()
  const get = `GET /sound/${name}.wav HTTP/1.1\r\nHost: localhost\r\n\r\n`
  for (const text of [get, get + get]) {
    socket.write(text)
    await new Promise(done => setTimeout(done, 50))
  }
  let fetched = 0
  socket.on('data', ({ length }) => {
    fetched += length
  })
  socket.resume()
  await expect.poll(() => fetched).toBeGreaterThan(18_000_000)
  socket.destroy()
})

test('files for an address without a turn are not read into memory', async () => {
  const samples = new Uint8Array(300_000)
  const name = await upload(await open('clip'), 'a', 'wav', clip(1, 16_000, samples))
  const { run } = MainThread.prototype
  let waiting = 0
  let begin = () => {}
  const turn = new Promise<void>(done => {
    begin = done
  })
  vi.spyOn(MainThread.prototype, 'run').mockImplementation(async function (this: MainThread, ip, work) {
    waiting++
    await turn
    return run.call(this, ip, work) as ReturnType<typeof work>
  })
  const downloads = Array.from({ length: 40 }, async () => (await web(`/sound/${name}.wav`)).arrayBuffer())
  await expect.poll(() => waiting).toBe(16)
  await new Promise(done => setTimeout(done, 50))
  expect(waiting).toBe(16)
  begin()
  for (const bytes of await Promise.all(downloads)) expect(bytes.byteLength).toBe(44 + samples.length)
  vi.restoreAllMocks()
})

test('who has gone before it was his turn gets no answer', async () => {
  let goOn = () => {}
  const stuck = new Promise<undefined>(done => {
    goOn = () => done(undefined)
  })
  const find = vi.spyOn(MemoryFiles.prototype, 'find').mockImplementation(() => stuck)
  const slow = Array.from({ length: 2 }, () => web('/images/a.jpg'))
  await expect.poll(() => find.mock.calls.length).toBe(2)
  const asked = vi.spyOn(HttpConnection.prototype, 'begin')
  const gone = connect(Number(server.addr('web').split(':')[1]), 'localhost')
  gone.write('GET /images/b.jpg HTTP/1.1\r\nHost: localhost\r\n\r\n')
  await new Promise(done => setTimeout(done, 50))
  gone.destroy()
  await new Promise(done => setTimeout(done, 50))
  // To make an error for each of thousands would take long.
  expect(asked.mock.calls[0][0].errored).toBeNull()
  goOn()
  await Promise.all(slow)
  expect((await web('/images/c.jpg')).status).toBe(404)
  expect(find.mock.calls.slice(2)).toEqual([['c.jpg']])
  vi.restoreAllMocks()
})

test('a file that is gone before its first piece is wanted fails only then', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'files-'))
  const files = new FolderFiles(folder)
  await files.put('avt/a.jpg', [new Uint8Array(100_000)])
  const found = await files.find('avt/a.jpg')
  const pieces = async (span?: { start: number; end: number }) => {
    const sizes = []
    for await (const piece of found!.read(span)) sizes.push(piece.length)
    return sizes
  }
  expect([await pieces(), await pieces({ start: 10, end: 19 })]).toEqual([[65536, 34464], [10]])
  const late = found!.read()[Symbol.asyncIterator]()
  await files.delete('avt/a.jpg')
  await new Promise(done => setTimeout(done, 20))
  await expect(late.next()).rejects.toThrow('ENOENT')
  rmSync(folder, { recursive: true })
})

test('the largest picture is decoded within the memory that its process may take', async () => {
  const raw = { width: 4090, height: 4090, channels: 3 } as const
  const noise = randomFillSync(Buffer.alloc(3 * 4090 * 4090))
  const picture = await sharp(noise, { raw }).jpeg({ quality: 50, chromaSubsampling: '4:4:4' }).toBuffer()
  const decoder = new PictureDecoder()
  onTestFinished(() => decoder.end())
  expect((await decoder.decode('avt', [picture]))?.size).toBe(5)
})

test('the colour profile of a picture is not read, since a long one could fill the memory', async () => {
  const create = { width: 8, height: 8, channels: 3, background: '#a05030' } as const
  const upload = await sharp({ create }).withIccProfile('p3').jpeg().toBuffer()
  const stored = (await storedPictures('avt', upload))?.get('')
  expect(await sharp(stored).raw().toBuffer()).toEqual(
    await sharp(upload, { ignoreIcc: true }).raw().toBuffer(),
  )
})

test('pictures that take much more memory than others of their size are refused', async () => {
  const pixels = async (width: number, progressive: boolean) => {
    const create = { width, height: 12_000_000 / width, channels: 3, background: 'red' } as const
    return pixelsOf(await sharp({ create }).png({ progressive }).toBuffer())
  }
  expect([await pixels(4000, false), await pixels(4000, true), await pixels(10_000, false)]).toEqual([
    12_000_000, 0, 0,
  ])
})

test('a request with hundreds of header lines is refused, even before it ends', async () => {
  const headers = (count: number) =>
    Object.fromEntries(Array.from({ length: count }, (_, i) => [`x${i}`, '1']))
  expect((await web('/status', { headers: headers(50) })).ok).toBe(true)
  await expect(web('/status', { headers: headers(200) })).rejects.toThrow()
  const [host, port] = server.addr('web').split(':')
  const socket = connect(Number(port), host).resume()
  socket.on('error', () => {}).write(`GET / HTTP/1.1\r\n${'a: b\r\n'.repeat(200)}`)
  await new Promise(done => socket.once('close', done))
})

test('a picture is deleted with the last note, album slot or avatar that shows it', async () => {
  const link = await open('picture')
  const create = { width: 40, height: 30, channels: 3, background: 'red' } as const
  const bytes = await sharp({ create }).png().toBuffer()
  const [shared, single, photo] = [
    await upload(link, 'a', 'nte', bytes),
    await upload(link, 'b', 'nte', bytes),
    await upload(link, 'c', 'wal', bytes),
  ]
  const files = [`${shared}_640`, single, `${photo}_128`]
  const statuses = () => Promise.all(files.map(async name => (await web(`/images/${name}.jpg`)).status))
  for (const pic of [[shared], [shared, single]])
    await owner.ask('PostNote', { type: 'note', text: 'hi', pic })
  await owner.ask('EditUserinfo', { info: { albumPhotos: [{ url: photo, id: 1 }] } })
  await owner.ask('SetPhoto', { photo })
  const { feeds } = await owner.ask('GetFeed', { num: 2 })
  // Who may not read the notes does not get their pictures either.
  const blocked = await player(server, 'blocked')
  await owner.ask('AddBlock', { targetId: blocked.id })
  expect((await blocked.ask('GetUserPic4Note', { targetId: owner.id })).pic).toEqual([])

  await owner.ask('DelNote', { feedId: feeds[0]._id })
  await owner.ask('EditUserinfo', { info: { albumPhotos: [] } })
  await expect.poll(statuses).toEqual([200, 404, 200])
  await owner.ask('DelNote', { feedId: feeds[1]._id })
  await owner.ask('SetPhoto', { photo: 'avt/user1' })
  await expect.poll(statuses).toEqual([404, 404, 404])
  expect((await owner.ask('SetPhoto', { photo })).code).toBe(-92)
})

test('the pictures of a note are deleted one after the other, so that others need not wait for thousands', async () => {
  const link = await open('picture')
  const create = { width: 40, height: 30, channels: 3, background: 'red' } as const
  const bytes = await sharp({ create }).png().toBuffer()
  const pic = [await upload(link, 'a', 'nte', bytes), await upload(link, 'b', 'nte', bytes)] as string[]
  await owner.ask('PostNote', { type: 'note', text: 'hi', pic })
  const { feeds } = await owner.ask('GetFeed', { num: 1 })
  const deleting = new Set<string>()
  const together: number[] = []
  vi.spyOn(MemoryFiles.prototype, 'delete').mockImplementation(async file => {
    const name = file.slice(0, pic[0].length)
    together.push(deleting.add(name).size)
    await new Promise(done => setTimeout(done, 5))
    deleting.delete(name)
  })
  await owner.ask('DelNote', { feedId: feeds[0]._id })
  await expect.poll(() => together.length).toBe(2 * pictureTags('nte').length)
  expect(Math.max(...together)).toBe(1)
  vi.restoreAllMocks()
})

test('of many deleted pictures few wait in memory, and all go', async () => {
  const create = { width: 40, height: 30, channels: 3, background: 'red' } as const
  const bytes = await sharp({ create }).png().toBuffer()
  const link = await open('picture')
  const names: string[] = []
  for (const id of 'abcde') names.push(`${await upload(link, id, 'nte', bytes)}`)
  for (const name of names) await owner.ask('PostNote', { type: 'note', text: 'hi', pic: [name] })
  const { feeds } = await owner.ask('GetFeed', { num: names.length })

  let goOn = () => {}
  const stuck = new Promise<void>(done => {
    goOn = done
  })
  vi.spyOn(MemoryFiles.prototype, 'delete').mockImplementationOnce(() => stuck)
  const removals = vi.spyOn(SlowWork.prototype, 'run')
  for (const { _id } of feeds) await owner.ask('DelNote', { feedId: _id })
  await expect.poll(() => removals.mock.settledResults.map(({ type }) => type)).toHaveLength(names.length)
  const waiting = () => removals.mock.settledResults.filter(({ type }) => type === 'incomplete')
  expect(waiting()).toHaveLength(2)
  goOn()
  await expect.poll(waiting).toEqual([])
  vi.restoreAllMocks()
  // That of the newest note was only said to be deleted.
  for (const name of names.slice(0, -1)) expect((await web(`/images/${name}.jpg`)).status).toBe(404)
})

test('a picture that is being deleted can no longer be used', async () => {
  const create = { width: 40, height: 30, channels: 3, background: 'red' } as const
  const bytes = await sharp({ create }).png().toBuffer()
  const link = await open('picture')
  const names = [await upload(link, 'a', 'avt', bytes), await upload(link, 'b', 'avt', bytes)]
  const deleting = new Promise<void>(begun =>
    vi.spyOn(MemoryFiles.prototype, 'delete').mockImplementationOnce(async () => {
      begun()
      await used
    }),
  )
  const used = deleting.then(() => Promise.all(names.map(photo => owner.ask('SetPhoto', { photo }))))
  server.clock.now += DAY + HOUR
  expect((await used).map(({ code }) => code)).toEqual([-92, -92])
  vi.restoreAllMocks()
})

test('a clip whose minute is over keeps no memory while it waits to be stored', async () => {
  const clock = { now: 0 }
  const today = { get: () => 0, count: () => 0 }
  const context = {
    now: () => clock.now,
    today: () => '',
    transaction: (work: () => unknown) => work(),
    store: { daily: today },
    settings: { log: () => {} },
  } as unknown as ServerContext
  const store = vi.fn(() => new Promise<undefined>(() => {}))
  const socket = new EventEmitter()
  const client = { player: 'a', role: 'clip', socket, send: () => {}, close: () => {} } as unknown as Link
  const take = takeUploads(context, { store } as unknown as UploadWork, client)
  take(['File', 'wav', 'a.wav', 'a', 0])
  take(['Block', 'a', 9, new Uint8Array(9)])
  take(['End', 'a'])
  const [[waiting]] = store.mock.calls as unknown as [{ blocks: Uint8Array[] }][]
  expect(waiting.blocks).toHaveLength(1)
  clock.now += 61_000
  client.onWatch()
  expect(waiting.blocks).toEqual([])
})
