import { spawn } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { type AddressInfo, connect, createServer, Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PassThrough } from 'node:stream'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { WebSocket } from 'ws'
import type { ServerContext } from './context.ts'
import { MemoryFiles } from './files.ts'
import {
  type AnyRecord,
  clientInfo,
  enter,
  loginUser,
  player,
  TestLink,
  type TestServer,
  testServer,
} from './fixture.ts'
import { HeldBytes } from './heldBytes.ts'
import { HttpConnection } from './httpConnection.ts'
import { Intake, pauseReading } from './intake.ts'
import { Link } from './link.ts'
import { LogTimes } from './logTimes.ts'
import { MainThread } from './mainThread.ts'
import { RateLimiter } from './rateLimiter.ts'
import { SlowWork } from './slowWork.ts'
import { inSteps } from './steps.ts'
import { Senders } from './web/senders.ts'

let server: TestServer
let lines: string[]
beforeAll(async () => {
  lines = []
  server = await testServer({ log: line => lines.push(line) })
})
afterAll(() => server.close())

test('whatever arrives, the server answers or hangs up, and goes on for others', async () => {
  const witness = await player(server, 'witness')
  const attacks: [string, string | Uint8Array, number][] = [
    ['broken JSON', '[0,{', 1007],
    ['no list', '{}', 1007],
    ['no record', '[0,7]', 1007],
    ['another kind', '[1,"REQ1",{}]', 1007],
    ['a record that cannot be a request', '[0,[]]', 1007],
    ['random bytes', randomBytes(500), 1007],
    ['a binary frame that is too large', new Uint8Array(65 * 1024), 1009],
    ['a text frame that is too large', `[0,{"msg":"${'x'.repeat(600_000)}"}]`, 1009],
    ['brackets without end', '['.repeat(500_000), 1007],
    [
      'new keys without end',
      `[0,${JSON.stringify(Object.fromEntries(Array.from({ length: 30_000 }, (_, i) => [`k${i}`, i])))}]`,
      1007,
    ],
    [
      'new texts without end',
      JSON.stringify([0, { msg: 'Scan', padding: Array.from({ length: 20_000 }, (_, i) => `t${i}`) }]),
      1007,
    ],
  ]
  for (const [name, message, status] of attacks) {
    const { link } = await player(server, 'attacker')
    link.socket.send(message)
    expect([name, await link.until('its end', () => link.ended)]).toEqual([name, status])
  }
  expect((await witness.ask('GetPushOpts')).code).toBe(0)
})

test('requests that do not fit get the code for it, and nothing is changed', async () => {
  const a = await player(server, 'fit a')
  const b = await player(server, 'fit b')
  const stranger = await TestLink.open(server.addr('user'), 'user')
  const cases: [string, TestLink, string, AnyRecord, number][] = [
    ['before the login', stranger, 'GetPushOpts', {}, -91],
    ['the id of somebody else', a.link, 'GetPushOpts', { userId: b.id }, -91],
    ['the token of somebody else', a.link, 'GetPushOpts', { userId: a.id, token: b.token }, -91],
    ['a missing field', a.link, 'FindUser', {}, -92],
    ['a field of another type', a.link, 'FindUser', { targetId: { $gt: '' } }, -92],
    ['a record for a number', a.link, 'GetBdyOp', { time: {} }, -92],
    ['an unknown message', a.link, 'constructor', {}, -95],
    ['no message', a.link, '', {}, -95],
    ['a zero character after an id', a.link, 'FindUser', { targetId: `${b.id}\0` }, -92],
    ['a query in an id', a.link, 'FindUser', { targetId: "1' OR '1'='1" }, -5],
  ]
  for (const [name, link, msg, fields, code] of cases) {
    const reply = await link.ask(msg, fields)
    expect([name, reply.code]).toEqual([name, code])
    expect(reply.info).toMatch(/./)
  }
  const odd = { userId: a.id, token: a.token, clientInfo: { deviceType: 'a\0b' } }
  expect((await a.ask('Login', odd)).code).toBe(0)
  const wrong = await a.ask('FindNearPlayer', { gender: 'A', page: -1, count: 10 })
  expect(wrong.field).toMatch(/^page: /)
  // Messages without an id are never answered, and pings neither.
  a.link.frames.length = 0
  a.link.send()
  a.link.send(0, { msg: 'FindUser' })
  a.link.send(0, { msg: 'ClearNewMarks', userId: a.id })
  await a.ask('GetPushOpts')
  expect(a.link.frames.filter(([kind]) => kind === 1)).toHaveLength(1)
})

test('a request that comes twice is done once and answered alike', async () => {
  const a = await player(server, 'twice a')
  const b = await player(server, 'twice b')
  const game = { ixo: 'Pool', rule: { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' }, text: '', bidGem: 3 }
  const requests: [typeof a, string, AnyRecord][] = [
    [a, 'UseGift', { giftId: 'TimeGem' }],
    [a, 'ReceiveDailySignGift', { giftId: 'Day1' }],
    [a, 'InviteIXO', { ...game, to: b.id }],
    [b, 'AcceptIXOInvite', { ixo: 'Pool', frm: a.id }],
    [a, 'InviteIXO', { ...game, to: b.id, rule: { ...game.rule, mode: 'Snk' } }],
    [a, 'CancelIXOInvite', { ixo: 'Pool', to: b.id }],
  ]
  for (const [who, msg, fields] of requests) {
    const first = await who.ask(msg, fields, 'SAME')
    expect([msg, first.code]).toEqual([msg, 0])
    expect([msg, await who.ask(msg, fields, 'SAME')]).toEqual([msg, first])
  }
  const { gem, chip, session } = await a.ask('LoginIXO', { ixo: 'Pool' })
  expect([gem, chip, session.length]).toEqual([20 + 1 - 3, 1000 + 50 + 50, 1])
  // On another link the ids begin again.
  expect((await a.ask('UseGift', { giftId: 'VideoADGem2' }, 'SAME')).code).toBe(-3)
})

test('a flood is throttled, and one that does not end is disconnected', async () => {
  const calm = await player(server, 'calm')
  const eager = await player(server, 'eager')
  const flood = (count: number) => {
    for (let i = 0; i < count; i++) eager.link.send(0, { msg: 'GetPushOpts', reqId: `F${i}` })
  }
  flood(3000)
  expect((await calm.ask('GetPushOpts')).code).toBe(0)
  const answered = () => eager.link.frames.filter(([kind]) => kind === 1).length
  await eager.link.until('the burst', () => answered() >= 1990)
  expect(answered()).toBeLessThan(2010)
  server.clock.now += 10_000
  await eager.link.until('the rest', () => answered() >= 3000)
  flood(9000)
  expect(await eager.link.until('its end', () => eager.link.ended)).toBe(1008)
  expect((await calm.ask('GetPushOpts')).code).toBe(0)
})

test('who has sent much stays, as long as it is answered', async () => {
  const busy = await player(server, 'busy')
  for (let i = 0; i < 70; i++) {
    const more = Array.from({ length: 2 }, () => busy.ask('GetPushOpts', { padding: 'x'.repeat(500_000) }))
    await Promise.all(more)
  }
  expect(busy.link.ended).toBeUndefined()
})

test('who is disconnected can do nothing more', async () => {
  const { ask, link, id } = await player(server, 'refused')
  const witness = await player(server, 'sees')
  await ask('SetPhoto', { photo: 'avt/user1' })
  link.socket.pause()
  link.socket.send('[0,{')
  await new Promise(done => setTimeout(done, 50))
  link.send(0, { msg: 'SetPhoto', photo: 'avt/user2' })
  await new Promise(done => setTimeout(done, 50))
  expect((await witness.ask('FindUser', { targetId: id })).photo).toBe('avt/user1')
})

test('who goes on sending after that is cut off', async () => {
  const { link } = await player(server, 'deaf')
  link.socket.send('[0,{')
  link.socket.pause()
  const more = setInterval(() => link.socket.send('x'.repeat(500_000)), 10)
  await link.until('its end', () => link.ended)
  clearInterval(more)
})

test('large messages are refused before the login', async () => {
  const padded = (reqId: string, size: number) => ({ msg: 'GetPushOpts', reqId, padding: 'x'.repeat(size) })
  const stranger = await TestLink.open(server.addr('user'), 'user')
  stranger.send(0, padded('A', 20_000))
  expect(await stranger.until('its end', () => stranger.ended)).toBe(1009)
})

test('a message that takes long delays its sender, and nobody at another address', async () => {
  const [greedy, calm] = [await player(server, 'greedy'), await player(server, 'patient')]
  const other = await TestLink.open(server.addr('user'), 'user', {
    localAddress: '127.0.0.2',
    family: 4,
  })
  await other.ask('Login', { userId: greedy.id, token: greedy.token, clientInfo })
  const answered = () => other.frames.filter(([kind]) => kind === 1).length
  // Without an answer they cost as much.
  for (let i = 0; i < 100; i++) other.send(0, { msg: 'GetPushOpts', padding: 'x'.repeat(500_000) })
  const last = other.ask('GetPushOpts')
  for (let i = 0; i < 10; i++) await calm.ask('GetPushOpts')
  expect(answered()).toBe(1)
  await last
})

test('who writes faster than the clock runs has to wait, and nobody at another address', () => {
  const times = new LogTimes()
  for (const ip of ['10.0.0.1', '10.0.0.2']) times.add(ip, 3000)
  times.add('10.0.0.1', 3000)
  expect(['10.0.0.1', '10.0.0.2', '10.0.0.3'].map(ip => times.mayWrite(ip))).toEqual([false, true, true])
})

test('every link has its turn to be watched, however many are opened meanwhile', () => {
  const links = new Set(['quiet'])
  const watched = inSteps(links, 50)
  let turns = 0
  for (let step = 0; step < 200; step++) {
    for (let i = 0; i < 10; i++) links.add(`${step} ${i}`)
    if (watched.next().value.includes('quiet')) turns++
  }
  expect(turns).toBe(4)
})

test('new connections need not wait for a busy main thread, however long its turns are', async () => {
  const thread = new MainThread(() => {})
  const end = performance.now() + 400
  let worked = 0
  const work = () => {
    const began = performance.now()
    while (performance.now() < began + 17);
    worked += 17
    if (performance.now() < end) thread.share('10.0.0.1', '', work)
  }
  work()
  let accepted = 0
  for (; performance.now() < end; accepted++) {
    thread.hasConnection = true
    await new Promise(setImmediate)
  }
  expect(worked).toBeLessThan(250)
  expect(accepted).toBeGreaterThan(1000)
})

test('nor for what is read from those who have had many turns', async () => {
  const thread = new MainThread(() => {})
  const wait = (time: number) => {
    const end = performance.now() + time
    while (performance.now() < end);
  }
  thread.share('10.0.0.1', '', () => wait(200))
  await new Promise(setImmediate)
  const end = performance.now() + 300
  let mayRead = true
  let read = 0
  while (performance.now() < end) {
    if (mayRead) {
      mayRead = false
      thread.share('10.0.0.1', '', () => {
        mayRead = true
      })
      wait(5)
      read += 5
    }
    thread.hasConnection = true
    await new Promise(setImmediate)
  }
  expect(read).toBeLessThan(160)
})

test('what came before the end of a connection has its turns like all else', async () => {
  const stream = new PassThrough()
  const heard: unknown[] = []
  stream.on('data', ({ length }) => heard.push(length)).on('close', () => heard.push('close'))
  const intake = new Intake(stream, 10, () => {})
  intake.delayEnd()
  stream.write(Buffer.alloc(25))
  await new Promise(setImmediate)
  stream.destroy()
  await new Promise(setImmediate)
  expect(heard).toEqual([])
  while (intake.size > 0) intake.next()
  expect(heard).toEqual([10, 10, 5, 'close'])
})

test('the beginning of a message keeps nothing else in memory that was read with it', () => {
  const stream = new PassThrough()
  const sizes: number[] = []
  stream.on('data', ({ buffer }: Buffer) => sizes.push(buffer.byteLength))
  const intake = new Intake(stream, 4096, () => {})
  stream.write(Buffer.alloc(65_000))
  while (intake.size > 4096) intake.next()
  expect(intake.nextPiece.buffer.byteLength).toBeLessThan(8193)
  intake.next()
  expect(Math.max(...sizes)).toBeLessThan(8193)
})

/** A link whose frames are only collected. */
function linkTo(sent: Buffer[]): Link {
  const socket = {
    OPEN: 1,
    readyState: 1,
    isPaused: false,
    bufferedAmount: 0,
    send: (frame: Buffer) => sent.push(frame),
  }
  const shared = {
    now: () => 0,
    mainThread: new MainThread(() => {}),
    heldBytes: new HeldBytes(600),
    logTimes: new LogTimes(),
  }
  const emitter = Object.assign(new PassThrough(), socket) as unknown as WebSocket
  return new Link(emitter, new PassThrough(), 'room', '', false, '', '', shared)
}

test('no further ping waits for a client that has not fetched the last one', () => {
  const link = linkTo([])
  const ping = vi.fn()
  Object.assign(link.socket!, { ping })
  const start = performance.now()
  for (const seconds of [11, 22]) link.watch(start + seconds * 1000)
  expect(ping).toHaveBeenCalledTimes(1)
  ping.mock.calls[0][2]()
  link.watch(start + 23_000)
  expect(ping).toHaveBeenCalledTimes(2)
})

test('thousands of small parts of a reply are sent together', () => {
  const sent: Buffer[] = []
  // However busy the machine is, this takes no time.
  vi.spyOn(performance, 'now').mockReturnValue(0)
  linkTo(sent).sendLong(Array(5000).fill('part').values())
  vi.restoreAllMocks()
  expect(sent.map(({ length }) => length)).toEqual([5000 * 'part'.length])
})

test('a small frame that waits keeps little else in memory', () => {
  expect(Buffer.allocUnsafe(4).buffer.byteLength).toBeLessThan(1000)
  expect(Buffer.from('a frame').buffer.byteLength).toBeLessThan(1000)
})

test('a long reply that waits counts with what it is made of', () => {
  const link = linkTo([])
  link.sendLong(['x'.repeat(300_000), 'x'].values(), 1_000_000)
  expect(link.heldBytes()).toBeGreaterThan(1_299_999)
})

test('of the frames that have waited for a long reply some are sent in each turn', () => {
  const turns: (() => void)[] = []
  vi.spyOn(MainThread.prototype, 'share').mockImplementation((_address, _player, turn) => {
    turns.push(turn)
  })
  const sent: Buffer[] = []
  const link = linkTo(sent)
  link.sendLong(['x'.repeat(300_000), 'x'].values())
  for (let i = 0; i < 1000; i++) link.sendText('push')
  link.stream.emit('data', Buffer.alloc(0))
  const each = []
  for (let before = sent.length; turns.length > 0; before = sent.length) {
    turns.shift()!()
    each.push(sent.length - before)
  }
  expect(sent).toHaveLength(1002)
  expect(Math.max(...each)).toBeLessThan(101)
  vi.restoreAllMocks()
})

test('frames that wait for a client who goes cost nothing', () => {
  const { stream } = linkTo([])
  stream.on('error', () => {}).cork()
  const errors: unknown[] = []
  for (let i = 0; i < 10; i++) stream.write('frame', error => errors.push(error))
  stream.destroy()
  return expect.poll(() => [errors.length, new Set(errors).size]).toEqual([10, 1])
})

test('a text that waits counts with all its bytes', () => {
  const sent: Buffer[] = []
  linkTo(sent).sendText('台'.repeat(1000))
  expect(sent[0]).toHaveLength(3000)
})

test('what comes byte by byte is left in the network until there is a turn for it', async () => {
  const waits = { mainThread: { share: () => {} }, heldBytes: new HeldBytes(600) } as unknown as ServerContext
  let accept = (_: Socket) => {}
  const accepted = new Promise<Socket>(done => {
    accept = done
  })
  const port = createServer(socket => {
    new HttpConnection(
      socket.on('data', () => {}),
      '10.0.0.1',
      waits,
    )
    accept(socket)
  }).listen(0)
  const client = connect((port.address() as AddressInfo).port).setNoDelay()
  const socket = await accepted
  for (let i = 0; i < 30; i++) {
    client.write('x')
    await new Promise(done => setTimeout(done, 2))
  }
  expect(socket.bytesRead).toBeLessThan(5)
  client.destroy()
  port.close()
})

/** A client, and the server's own end of it. */
async function openBothEnds() {
  const opened = vi.spyOn(HeldBytes.prototype, 'replace')
  const client = await TestLink.open(server.addr('gate'), 'gate')
  const link = opened.mock.calls[0][1] as Link
  opened.mockRestore()
  const { _socket } = client.socket as unknown as { _socket: Socket }
  return { client, link, _socket }
}

const frame = (kind: number, text: string) =>
  Buffer.concat([Buffer.from([kind, 0x80 | text.length, 0, 0, 0, 0]), Buffer.from(text)])

test.each([
  ['a link', frame(0x8a, '')],
  ['a refused link', frame(0xff, '')],
])('%s is read no further than it has turns', async (_, beginning) => {
  const { client, link, _socket } = await openBothEnds()
  const { stream } = link as unknown as { stream: Socket }
  // It would answer the end.
  client.socket.pause()
  _socket
    .on('error', () => {})
    .setNoDelay()
    .write(beginning)
  await new Promise(done => setTimeout(done, 20))
  vi.spyOn(MainThread.prototype, 'share').mockImplementation(() => {})
  const before = stream.bytesRead
  for (let i = 0; i < 30; i++) {
    _socket.write('x')
    await new Promise(done => setTimeout(done, 2))
  }
  expect(stream.bytesRead - before).toBeLessThan(5)
  vi.restoreAllMocks()
  _socket.destroy()
})

test('each piece of an unfinished message counts, also after many pongs', async () => {
  const { client, link, _socket } = await openBothEnds()
  const [message, pong] = [frame(0x81, '[]'), frame(0x8a, 'x'.repeat(125))]
  _socket.write(Buffer.concat([message, ...Array(30).fill(pong)]))
  const beginning = frame(0x81, ' '.repeat(100))
  for (let i = 0; i < 30; i++) {
    await new Promise(done => setTimeout(done, 5))
    _socket.write(beginning.subarray(i, i + 1))
  }
  await expect.poll(() => link.heldBytes()).toBeGreaterThan(3000)
  client.close()
})

test('fragments count with what they take until their message is whole, also behind another one', async () => {
  const { client, link, _socket } = await openBothEnds()
  const message = frame(0x81, '[]')
  _socket.write(Buffer.concat([message, frame(0x01, ' '), ...Array(60).fill(frame(0x00, ' '))]))
  await expect.poll(() => link.heldBytes()).toBeGreaterThan(60 * 400)
  _socket.write(frame(0x80, '[]'))
  _socket.write(message)
  await expect.poll(() => link.heldBytes()).toBeLessThan(2000)
  client.close()
})

test('a closed link keeps nothing of an unfinished message while it is busy', async () => {
  const { client, link, _socket } = await openBothEnds()
  link.onFrame = () => new Promise(() => {})
  _socket.write(Buffer.concat([frame(0x81, '[0]'), frame(0x81, ' '.repeat(100)).subarray(0, 50)]))
  await expect.poll(() => link.heldBytes()).toBeGreaterThan(0)
  const socket = new WeakRef(link.socket!)
  client.close()
  await expect.poll(() => link.heldBytes()).toBe(0)
  setFlagsFromString('--expose-gc')
  const collect: () => void = runInNewContext('gc')
  await expect.poll(() => collect() ?? socket.deref()).toBeUndefined()
})

test('a message in many small fragments is refused', async () => {
  const client = await TestLink.open(server.addr('gate'), 'gate')
  const send = (count: number) => {
    for (let i = 0; i < count; i++) client.socket.send(' ', { fin: false })
  }
  send(60)
  client.socket.send('[]')
  await client.ask('GetLoginTag', { userId: '1' })
  send(70)
  expect(await client.until('its end', () => client.ended)).toBe(1008)
})

test('a request counts with its address and header until its answer is fetched', () => {
  const socket = Object.assign(new PassThrough(), { bytesRead: 0 }) as unknown as Socket
  socket.on('data', () => {})
  const connection = new HttpConnection(socket, '10.0.0.1', {
    mainThread: new MainThread(() => {}),
    heldBytes: new HeldBytes(600),
  })
  const [request, response] = [
    { url: '/'.repeat(4000), rawHeaders: ['a', 'b'.repeat(4000)], resume: () => {} },
    new PassThrough(),
  ]
  connection.begin(request as unknown as IncomingMessage, response as unknown as ServerResponse)
  expect(connection.heldBytes()).toBeGreaterThan(16_000)
  response.emit('close')
  expect(connection.heldBytes()).toBe(0)
})

/** What comes back for pieces of requests that are sent one after the other. */
async function answerTo(...pieces: string[]): Promise<string> {
  const socket = connect(Number(server.addr('web').split(':')[1]), 'localhost').setNoDelay()
  let answer = ''
  socket
    .on('error', () => {})
    .on('data', data => {
      answer += data
    })
  for (const piece of pieces) {
    socket.write(piece)
    await new Promise(done => setTimeout(done, 50))
  }
  socket.destroy()
  return answer
}

test('the parser gets each header whole, since it would keep copies of its pieces', async () => {
  const socket = Object.assign(new PassThrough(), { bytesRead: 0 }) as unknown as Socket
  const heard: string[] = []
  socket.on('data', data => heard.push(String(data)))
  const shared = { mainThread: new MainThread(() => {}), heldBytes: new HeldBytes(600) }
  new HttpConnection(socket, '10.0.0.1', shared)
  const [first, second] = ['GET /a HTTP/1.1\r\nHost: a\r\n\r\n', 'GET /b HTTP/1.1\r\n\r\n']
  for (const piece of [first.slice(0, 20), first.slice(20) + second + first.slice(0, 5), first.slice(5)]) {
    socket.push(piece)
    await new Promise(done => setTimeout(done, 20))
  }
  expect(heard).toEqual([first, second, first])
})

test('requests that take much more memory than bytes are refused before they are parsed', async () => {
  const lines = ['GET /status HTTP/1.1', 'Host: localhost', 'x1: 330', '', '']
  const request = lines.join('\r\n')
  expect(await answerTo(request.repeat(4))).toMatch(/^HTTP.1.1 200/)
  expect(await answerTo(request.replace('x1:', '330:'))).toBe('')
  expect(await answerTo(...request.replace('x1:', '33|0:').split('|'))).toBe('')
})

test('each request of a connection waits for the answer to the one before it', async () => {
  const head = 'Host: localhost\r\n'
  const upgrade = `GET /gate HTTP/1.1\r\n${head}Connection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: ${'A'.repeat(22)}==\r\n\r\n`
  expect(await answerTo(upgrade)).toMatch(/^HTTP.1.1 101/)
  const asked = vi.spyOn(HttpConnection.prototype, 'begin')
  let answered = 0
  const find = vi.spyOn(MemoryFiles.prototype, 'find').mockImplementation(async () => {
    expect(asked).toHaveBeenCalledTimes(++answered)
    return undefined
  })
  const get = `GET /images/a.jpg HTTP/1.1\r\n${head}\r\n`
  const answers = (await answerTo(get + get + upgrade)).matchAll(/HTTP.1.1 (\d+)/g)
  expect([...answers].map(([, status]) => status)).toEqual(['404', '404', '101'])
  expect(find).toHaveBeenCalledTimes(2)
  vi.restoreAllMocks()
})

test('a connection that has ended counts until nothing of it waits in a queue', async () => {
  const [add, remove] = [vi.spyOn(HeldBytes.prototype, 'add'), vi.spyOn(HeldBytes.prototype, 'remove')]
  let goOn = (_: undefined) => {}
  const stuck = new Promise<undefined>(done => {
    goOn = done
  })
  const find = vi.spyOn(MemoryFiles.prototype, 'find').mockReturnValue(stuck)
  const sockets = Array.from({ length: 5 }, () =>
    connect(Number(server.addr('web').split(':')[1]), 'localhost').on('error', () => {}),
  )
  for (const socket of sockets) socket.write('GET /sound/a.wav HTTP/1.1\r\nHost: localhost\r\n\r\n')
  await expect.poll(() => find.mock.calls.length).toBe(2)
  for (const socket of sockets) socket.destroy()
  const removed = () => {
    const connections = new Set(remove.mock.calls.map(([connection]) => connection))
    return add.mock.calls.filter(([connection]) => connections.has(connection)).length
  }
  await new Promise(done => setTimeout(done, 50))
  expect(removed()).toBe(0)
  goOn(undefined)
  await expect.poll(removed).toBe(sockets.length)
  expect(find).toHaveBeenCalledTimes(2)
  vi.restoreAllMocks()
})

test('an answer leaves the queue as soon as its client has gone', async () => {
  const senders = new Senders(1)
  const send = vi.fn(() => new Promise(() => {}))
  const [first, second] = [new PassThrough(), new PassThrough()] as unknown as ServerResponse[]
  void senders.run(first, send)
  const waiting = senders.run(second, send)
  second.destroy()
  await waiting
  expect(send).toHaveBeenCalledTimes(1)
})

test('a connection that ended before it was accepted has no address, and is not read', async () => {
  const name = vi.spyOn(Socket.prototype as unknown as { _getpeername(): object }, '_getpeername')
  name.mockReturnValue({})
  const socket = connect(Number(server.addr('web').split(':')[1]), 'localhost')
  const received = vi.fn()
  socket.on('error', () => {}).on('data', received)
  socket.write('GET /status HTTP/1.1\r\nHost: localhost\r\n\r\n')
  await new Promise(done => socket.once('close', done))
  expect(received).not.toHaveBeenCalled()
  vi.restoreAllMocks()
})

test('a socket that was paused reads on, also after what was put back into it', async () => {
  const heard: string[] = []
  const one = createServer(socket => {
    socket.on('data', data => {
      heard.push(`${data}`)
      pauseReading(socket)
      setTimeout(() => socket.resume(), 20)
    })
    setTimeout(() => socket.unshift(Buffer.from('a')), 20)
  }).listen(0)
  const socket = connect((one.address() as AddressInfo).port, '127.0.0.1')
  await expect.poll(() => heard).toEqual(['a'])
  socket.write('b')
  await expect.poll(() => heard).toEqual(['a', 'b'])
  socket.destroy()
  one.close()
})

test('of a connection that waits for its turn nothing more is read', async () => {
  const added = vi.spyOn(HeldBytes.prototype, 'add')
  vi.spyOn(MainThread.prototype, 'share').mockImplementation(() => {})
  const socket = connect(Number(server.addr('web').split(':')[1]), '127.0.0.1')
  for (const text of ['G', 'x'.repeat(100_000)]) {
    socket.write(text)
    await new Promise(done => setTimeout(done, 50))
  }
  expect((added.mock.calls[0][0] as HttpConnection).socket.bytesRead).toBe(1)
  socket.destroy()
  vi.restoreAllMocks()
})

test('requests that end in the middle, and those with odd expectations, do no harm', async () => {
  const port = Number(server.addr('web').split(':')[1])
  for (let i = 0; i < 8; i++) {
    const socket = connect(port, '127.0.0.1')
    socket.on('error', () => {}).pause()
    socket.write('GET / HTTP/1.1\r\nHost: localhost\r\nExpect: x\r\n\r\n'.repeat(2000))
    await new Promise(done => setTimeout(done, 20))
    socket.destroy()
  }
  expect(await (await fetch(`http://${server.addr('web')}/status`)).text()).toBe('no')
})

test('who does not read what he asked for is disconnected, and his neighbours stay', async () => {
  const held = new HeldBytes(600)
  const ended: number[] = []
  const add = (size: number) =>
    held.add({ ip: '10.0.0.1', heldBytes: () => size << 20, terminate: () => ended.push(size) })
  for (const size of [1, 10, 2, 30]) add(size)
  for (let i = 0; i < 30; i++) held.grow('10.0.0.1', 1 << 20)
  expect(ended).toEqual([30])
})

test('an address has more connections with more players, but not for ever', () => {
  const held = new HeldBytes(2)
  let accepted = 0
  const add = () => {
    if (held.add({ ip: '10.0.0.1', heldBytes: () => 0, terminate: () => {} })) accepted++
  }
  for (const player of ['', 'a', 'b', 'c']) {
    if (player) held.setPlayer('10.0.0.1', '', player)
    for (let i = 0; i < 310; i++) add()
  }
  expect(accepted).toBe(306)
})

test('connections that are refused do not pile up', async () => {
  const turns: (() => void)[] = []
  const busy = vi.spyOn(MainThread.prototype, 'share').mockImplementation((_, __, work) => {
    turns.push(work)
  })
  const port = Number(server.addr('web').split(':')[1])
  let ended = 0
  const sockets = Array.from({ length: 1400 }, () =>
    connect({ host: '127.0.0.1', port, localAddress: '127.0.0.4' })
      .on('error', () => {})
      .on('close', () => ended++),
  )
  // Of 300 that are read, 500 that wait for those, and 500 that wait for their end.
  await expect.poll(() => ended, { timeout: 10_000 }).toBe(100)
  busy.mockRestore()
  for (const turn of turns) turn()
  await expect.poll(() => ended, { timeout: 10_000 }).toBe(600)
  for (const socket of sockets) socket.destroy()
})

test('an address that has much sent and received waits, and its neighbours go on', () => {
  const held = new HeldBytes(600)
  const addresses = ['10.0.0.1', '10.0.0.2']
  for (const ip of addresses) held.add({ ip, heldBytes: () => 0, terminate: () => {} })
  for (let i = 0; i < 24; i++) held.grow('10.0.0.1', 1 << 20)
  expect(addresses.map(ip => held.isAhead(ip))).toEqual([true, false])
})

test('a limit that was passed thousands of times costs no more, and is still known after a change was taken back', () => {
  const limiter = new RateLimiter(3, 1000, () => 5)
  const began = performance.now()
  for (let i = 0; i < 50_000; i++) limiter.add('a')
  expect(performance.now() - began).toBeLessThan(1000)
  for (let i = 0; i < 3; i++) limiter.undo('a')
  expect(limiter.isLimited('a')).toBe(true)
})

test('a limit for tens of thousands of names does not look through them each time', () => {
  const now = vi.fn(() => 5)
  const limiter = new RateLimiter(3, 1000, now)
  for (let i = 0; i < 50_000; i++) limiter.add(`${i}`)
  expect(now.mock.calls.length).toBeLessThan(200_000)
})

test('work that takes no time lets others have their turns', async () => {
  const work = new SlowWork(2, Infinity)
  let done = 0
  const all = Array.from({ length: 1000 }, () =>
    work.run({ ip: '10.0.0.1', player: '', open: true }, async () => done++),
  )
  await new Promise(setImmediate)
  expect(done).toBeLessThan(10)
  await Promise.all(all)
})

test('one address cannot fill the queue of password hashes', async () => {
  const work = new SlowWork(2, 5)
  const order: string[] = []
  const hash = (ip: string) =>
    work
      .run({ ip, player: '', open: true }, () => new Promise(done => setTimeout(done, 5)))
      .then(
        () => order.push(ip),
        () => order.push('refused'),
      )
  const greedy = Array.from({ length: 10 }, () => hash('10.0.0.1'))
  await hash('10.0.0.2')
  expect(order.filter(ip => ip === '10.0.0.1').length).toBeLessThan(5)
  await Promise.all(greedy)
  expect(order.filter(ip => ip === 'refused')).toHaveLength(3)
})

test('no secret reaches the log', async () => {
  const { token } = await enter(server, { guest: 'log' })
  await TestLink.open(server.addr('user'), 'user').then(link => link.ask('Login', { userId: '7', token }))
  expect(lines.length).toBeGreaterThan(5)
  expect(lines.join()).not.toContain(token)
})

test('on one port every role is found by its path, behind a proxy too', async () => {
  const one = await testServer({ onePort: true, guestsPerHour: 1 })
  const gate = await TestLink.open(one.addr('gate'), 'gate', {
    headers: { Host: 'play.example.org', 'X-Forwarded-For': '6.6.6.6, 10.1.1.1' },
  })
  const guest = (name: string) =>
    gate.ask('LoginMd5', { loginId: '', pswdMD5: name.repeat(32), isGuest: 1, clientInfo: {} })
  expect(await guest('a')).toMatchObject({ code: 0, userSvr: 'play.example.org/user' })
  expect(await guest('b')).toMatchObject({ code: -6 })
  const a = await player(one, 'from another address')
  expect((await a.ask('LoginIXO', { ixo: 'Pool' })).matchSvr).toBe(one.addr('match'))
  await expect(TestLink.open(one.addr('gate'), 'gate', { headers: { Host: 'a b/c' } })).rejects.toThrow('400')
  await expect(TestLink.open(`${one.addr('web')}/web`, 'gate')).rejects.toThrow('400')
  await one.close()
})

test('without a proxy nobody can name his own address', async () => {
  const one = await testServer({ onePort: true, proxy: false, guestsPerHour: 1 })
  const codes = []
  for (const n of '12') {
    const gate = await TestLink.open(one.addr('gate'), 'gate', {
      headers: { 'X-Forwarded-For': `10.0.0.${n}` },
    })
    codes.push((await gate.ask('LoginMd5', { pswdMD5: n.repeat(32), isGuest: 1 })).code)
  }
  expect(codes).toEqual([0, -6])
  await one.close()
})

test('a server ends also while its players leave', async () => {
  for (let turns = 0; turns < 12; turns++) {
    const one = await testServer()
    const links = await Promise.all([1, 2, 3].map(() => TestLink.open(one.addr('gate'), 'gate')))
    for (const link of links) link.close()
    for (let i = 0; i < turns; i++) await new Promise(done => setImmediate(done))
    await one.close()
  }
}, 10_000)

test('nobody keeps a server from ending by what he does not read', async () => {
  const game = mkdtempSync(join(tmpdir(), 'game-'))
  writeFileSync(join(game, 'large.mp3'), Buffer.alloc(12 << 20))
  const one = await testServer({ game: [game] })
  const socket = connect(Number(one.addr('web').split(':')[1]), '127.0.0.1').pause()
  socket.on('error', () => {}).write('GET /large.mp3 HTTP/1.1\r\nHost: localhost\r\n\r\n')
  await new Promise(done => setTimeout(done, 100))
  socket.write('GET /x HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n')
  await new Promise(done => setTimeout(done, 100))
  await one.close()
  socket.destroy()
  rmSync(game, { recursive: true })
}, 10_000)

test('what was answered is still there after the process was killed', async () => {
  const data = mkdtempSync(join(tmpdir(), 'game-'))
  const start = async () => {
    const env = {
      ...process.env,
      GAME_DATA: data,
      GAME_ONEPORT: '1',
      GAME_PORTS: 'web=0',
      GAME_GUESTSPERHOUR: '99',
    }
    const child = spawn(process.execPath, ['--import', 'tsx', join(import.meta.dirname, 'main.ts')], { env })
    const port = await new Promise<string>((done, failed) => {
      child.stderr.on('data', text => failed(new Error(String(text))))
      child.stdout.on('data', text => done(/localhost:(\d+)/.exec(String(text))![1]))
    })
    const addr = (role: string) => (role === 'web' ? `localhost:${port}` : `localhost:${port}/${role}`)
    return { child, server: { addr, mailbox: [], close: async () => {} } }
  }
  const first = await start()
  const a = await player(first.server, 'a')
  const b = await player(first.server, 'b')
  await a.ask('AddLike', { targetId: b.id, time: 0 })
  await b.ask('AddLike', { targetId: a.id, time: 0 })
  const note = { type: 'note', text: 'Only once' }
  expect(await a.ask('PostNote', note, 'NOTE')).toEqual({ code: 0 })
  // Chat lines are sent while the process is killed; each that was answered must be there, and none twice.
  const answered = new Set<string>()
  const send = async (who: typeof a, seqId: string) => {
    const reply = await who.ask('Chat', { fm: a.id, seqId, time: 0, type: 'text', text: seqId, to: b.id })
    if (reply.code === 0) answered.add(seqId)
  }
  const sent = Array.from({ length: 500 }, (_, i) => `line-${i}`)
  for (const seqId of sent) send(a, seqId).catch(() => {})
  await a.link.until('some answers', () => answered.size > 100)
  first.child.kill('SIGKILL')
  await a.link.until('the end', () => a.link.ended !== undefined)

  const second = await start()
  const [again, other] = [
    await loginUser(second.server.addr('user'), a.id, a.token),
    await loginUser(second.server.addr('user'), b.id, b.token),
  ]
  const read = async (who: typeof a): Promise<string[]> =>
    (await who.ask('GetChat', { time: 0, acstTime: 0 })).msg.map((line: AnyRecord) => line.text)
  const stored = await read(again)
  expect(stored).toEqual(sent.slice(0, stored.length))
  expect(stored.length).toBeGreaterThanOrEqual(answered.size)
  expect(await read(other)).toEqual(stored)
  // The client sends again what had no answer.
  for (const seqId of sent.slice(answered.size)) await send(again, seqId)
  expect(await read(other)).toEqual(sent)
  expect(await again.ask('PostNote', note, 'NOTE')).toEqual({ code: 0 })
  expect((await other.ask('GetFeed', { num: 9 })).feeds).toHaveLength(1)
  const { time } = await other.ask('GetBdyList')
  expect(await other.ask('GetBdyOp', { time })).toMatchObject({ ops: [] })
  // Longer than the file system allows.
  expect((await fetch(`http://${second.server.addr('web')}/images/avt/${'x'.repeat(300)}.jpg`)).status).toBe(
    404,
  )
  expect(readFileSync(join(data, 'server.log'), 'utf8')).not.toContain(a.token)
  second.child.kill('SIGKILL')
  rmSync(data, { recursive: true })
})
