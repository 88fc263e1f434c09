import fs from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { gzipSync } from 'node:zlib'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { Files } from '../files.ts'
import { clip, player, TestLink, type TestPlayer, type TestServer, testServer, upload } from '../fixture.ts'
import { SlowWork } from '../slowWork.ts'
import { StorageQuota } from '../storageQuota.ts'
import { DAY, HOUR } from '../time.ts'
import { endingsOf } from './pictures.ts'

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

const web = (path: string, init?: RequestInit) => fetch(`http://${server.addr('web')}${path}`, init)

test('a picture is stored upright, without its metadata, in the sizes of its kind', async () => {
  // A picture of 600 by 300 pixels that has to be turned by 90 degrees. Noise makes the file long enough for several
  // blocks.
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

test('the largest picture is stored, and one that would fill the memory ends its own process only', async () => {
  const picture = (width: number, height: number) =>
    sharp({ create: { width, height, channels: 3, background: 'red' } })
      .png()
      .toBuffer()
  const attempt = async (bytes: Buffer) => upload(await open('picture'), 'a', 'avt', bytes)
  expect(await attempt(await picture(16_777_216, 1))).toBe(1008)
  expect(await attempt(await picture(4096, 4096))).toMatch(/^avt/)
})

test('copies of a thin picture are no longer than the largest picture', async () => {
  const thin = await sharp({ create: { width: 21, height: 2048, channels: 3, background: 'red' } })
    .png()
    .toBuffer()
  const name = await upload(await open('picture'), 'a', 'nte', thin)
  const copy = await (await web(`/images/${name}_640.jpg`)).arrayBuffer()
  expect(await sharp(copy).metadata()).toMatchObject({ width: 21, height: 2048 })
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

test('an upload may take minutes on a slow network, but not stop', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const link = await open('clip')
  const file = clip(1, 8000, new Uint8Array(256))
  const sendPart = async (at: number) => {
    const blocks = link.frames.length
    link.send('Block', 'a', 100, file.subarray(at, at + 100))
    await link.until('BlockACK', () => link.frames.length > blocks)
  }
  const begin = () => link.send('File', 'wav', 'a.wav', 'a', 0)
  begin()
  for (const at of [0, 100, 200]) {
    await sendPart(at)
    vi.advanceTimersByTime(40_000)
  }
  link.send('End', 'a')
  await link.until('FileDone', () => link.frames.at(-1)?.[0] === 'FileDone')
  begin()
  await sendPart(0)
  vi.advanceTimersByTime(61_000)
  expect(await link.until('the end', () => link.ended)).toBe(1008)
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

test('a compressed file has a mark at its end, by which Firefox sees whether it is whole', async () => {
  const folder = fs.mkdtempSync(join(tmpdir(), 'game-'))
  const own = await testServer({ game: [folder] })
  onTestFinished(async () => {
    await own.close()
    fs.rmSync(folder, { recursive: true })
  })
  fs.writeFileSync(join(folder, 'a.js.gz'), gzipSync('whole'))
  const answer = await fetch(`http://${own.addr('web')}/a.js`)
  expect([answer.headers.get('Transfer-Encoding'), await answer.text()]).toEqual(['chunked', 'whole'])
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
  ).toEqual([403, 404, 404, 404, 400])
  expect((await web('/status', { method: 'POST', body: 'x' })).status).toBe(405)
  expect((await web('/dev/mailbox')).status).toBe(404)
})

test('an answer that cannot be read to its end is cut off', async () => {
  const name = await upload(await open('clip'), 'a', 'wav', clip(1, 8000, Buffer.alloc(16_000)))
  async function* broken() {
    yield Buffer.alloc(100)
    await new Promise(done => setTimeout(done, 20))
    throw new Error('the disk fails')
  }
  vi.spyOn(fs, 'createReadStream').mockReturnValueOnce(Readable.from(broken()) as fs.ReadStream)
  const response = await web(`/sound/${name}.wav`)
  await expect(response.arrayBuffer()).rejects.toThrow()
  vi.restoreAllMocks()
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
  // A blocked player cannot see the notes, and so must not get their pictures.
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
  vi.spyOn(Files.prototype, 'delete').mockImplementation(async file => {
    const name = file.slice(0, pic[0].length)
    together.push(deleting.add(name).size)
    await new Promise(done => setTimeout(done, 5))
    deleting.delete(name)
  })
  await owner.ask('DelNote', { feedId: feeds[0]._id })
  await expect.poll(() => together.length).toBe(2 * endingsOf('nte').length)
  expect(Math.max(...together)).toBe(1)
  vi.restoreAllMocks()
})

test('a picture that is being deleted can no longer be used', async () => {
  const create = { width: 40, height: 30, channels: 3, background: 'red' } as const
  const bytes = await sharp({ create }).png().toBuffer()
  const link = await open('picture')
  const names = [await upload(link, 'a', 'avt', bytes), await upload(link, 'b', 'avt', bytes)]
  const deleting = new Promise<void>(begun =>
    vi.spyOn(Files.prototype, 'delete').mockImplementationOnce(async () => {
      begun()
      await used
    }),
  )
  const used = deleting.then(() => Promise.all(names.map(photo => owner.ask('SetPhoto', { photo }))))
  server.clock.now += DAY + HOUR
  expect((await used).map(({ code }) => code)).toEqual([-92, -92])
  vi.restoreAllMocks()
})
