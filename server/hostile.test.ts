/*
 * Attacks running servers over real sockets with broken, oversized, repeated and flooding input,
 * and checks reply codes, close statuses and what has been stored. Many tests share one server, so
 * its clock, its log lines and its players carry over from one test to the next. Tests that need
 * other settings, or that end the server, start one of their own and close it. Often a second
 * player, the witness, asks something afterwards to show that the server still works for others.
 * The last test runs the server as a separate process, so that it can be killed and started again
 * on the same data.
 */
import { spawn } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { household } from './addresses.ts'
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
import { SlowWork } from './slowWork.ts'

let server: TestServer
/**
 * What the shared server logs during the whole run. The test about secrets searches it, so it also
 * covers the tests that ran before.
 */
let lines: string[]
beforeAll(async () => {
  lines = []
  server = await testServer({ log: line => lines.push(line) })
})
afterAll(() => server.close())

test('whatever arrives, the server answers or hangs up, and goes on for others', async () => {
  const witness = await player(server, 'witness')
  // Name, message and expected close status. In the WebSocket standard 1007 stands for invalid
  // data and 1009 for a message that is too big. The list of small fields has only about 100,000
  // characters, fewer than the 250,000 brackets that get 1007, so its 1009 cannot come from length
  // alone.
  const attacks: [string, string | Uint8Array, number][] = [
    ['broken JSON', '[0,{', 1007],
    ['no list', '{}', 1007],
    ['no record', '[0,7]', 1007],
    ['another kind', '[1,"REQ1",{}]', 1007],
    ['a record that cannot be a request', '[0,[]]', 1007],
    ['random bytes', randomBytes(500), 1007],
    ['a binary frame that is too large', new Uint8Array(65 * 1024), 1009],
    ['a text frame that is too large', `[0,{"msg":"${'x'.repeat(600_000)}"}]`, 1009],
    ['very many small fields', `[0,{"padding":[${'0,'.repeat(50_000)}0]}]`, 1009],
    ['brackets without end', '['.repeat(250_000), 1007],
  ]
  // A new link for each case, since the one before has been closed by its attack.
  for (const [name, message, status] of attacks) {
    const { link } = await player(server, 'attacker')
    link.socket.send(message)
    // The name is compared along with the status, so that a failure tells which case it was.
    expect([name, await link.until('its end', () => link.ended)]).toEqual([name, status])
  }
  expect((await witness.ask('GetPushOpts')).code).toBe(0)
})

test('requests that do not fit get the code for it, and nothing is changed', async () => {
  const a = await player(server, 'fit a')
  const b = await player(server, 'fit b')
  const stranger = await TestLink.open(server.addr('user'), 'user')
  // The name `constructor` is one that every plain object inherits, so a careless lookup of
  // handlers would find something there. The query passes the check of fields and gets -5 instead
  // of -92: it is treated as an ordinary id.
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
  // Unlike in an id, a zero character in the client's description does not make the request fail.
  const odd = { userId: a.id, token: a.token, clientInfo: { deviceType: 'a\0b' } }
  expect((await a.ask('Login', odd)).code).toBe(0)
  const wrong = await a.ask('FindNearPlayer', { gender: 'A', page: -1, count: 10 })
  expect(wrong.field).toMatch(/^page: /)
  // Messages without a request id get no reply, and neither do pings.
  a.link.frames.length = 0
  a.link.send()
  a.link.send(0, { msg: 'FindUser' })
  a.link.send(0, { msg: 'ClearNewMarks', userId: a.id })
  await a.ask('GetPushOpts')
  // Kind 1 marks a reply and kind 0 a push. The request just answered was sent last, so a reply to
  // one of the three before it would have been counted here as well.
  expect(a.link.frames.filter(([kind]) => kind === 1)).toHaveLength(1)
})

test('a request that comes twice is done once and answered alike', async () => {
  const a = await player(server, 'twice a')
  const b = await player(server, 'twice b')
  // Both invitations stake 3 gems. The first is accepted and the second, with another mode, is
  // cancelled.
  const game = { ixo: 'Pool', rule: { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' }, text: '', bidGem: 3 }
  const requests: [typeof a, string, AnyRecord][] = [
    [a, 'UseGift', { giftId: 'TimeGem' }],
    [a, 'ReceiveDailySignGift', { giftId: 'Day1' }],
    [a, 'InviteIXO', { ...game, to: b.id }],
    [b, 'AcceptIXOInvite', { ixo: 'Pool', frm: a.id }],
    [a, 'InviteIXO', { ...game, to: b.id, rule: { ...game.rule, mode: 'Snk' } }],
    [a, 'CancelIXOInvite', { ixo: 'Pool', to: b.id }],
  ]
  // All requests carry the same id, even different ones on one link. The repeat has to return the
  // whole first reply, not just its code.
  for (const [who, msg, fields] of requests) {
    const first = await who.ask(msg, fields, 'SAME')
    expect([msg, first.code]).toEqual([msg, 0])
    expect([msg, await who.ask(msg, fields, 'SAME')]).toEqual([msg, first])
  }
  const { gem, chip, session } = await a.ask('LoginIXO', { ixo: 'Pool' })
  // That makes 18 gems, 1100 chips and one match. Anything done twice would show here: a stake
  // taken twice, for example, would leave 15 gems.
  expect([gem, chip, session.length]).toEqual([20 + 1 - 3, 1000 + 50 + 50, 1])
  // Request ids start again on each link, so this is a new request.
  expect((await a.ask('UseGift', { giftId: 'VideoADGem2' }, 'SAME')).code).toBe(-3)
})

test('a flood is throttled', async () => {
  const calm = await player(server, 'calm')
  const eager = await player(server, 'eager')
  // Six times the burst of about 2000 that is answered at once, so most of these have to wait.
  for (let i = 0; i < 12_000; i++) eager.link.send(0, { msg: 'GetPushOpts', reqId: `F${i}` })
  expect((await calm.ask('GetPushOpts')).code).toBe(0)
  const answered = () => eager.link.frames.filter(([kind]) => kind === 1).length
  await eager.link.until('the burst', () => answered() >= 1990)
  expect(answered()).toBeLessThan(2010)
  // The allowance grows with the server's clock, which the test moves on by 10 seconds at each
  // poll. Otherwise the remaining 10,000 replies would take too long.
  const later = () => {
    server.clock.now += 10_000
    return answered()
  }
  await expect.poll(later, { timeout: 60_000 }).toBeGreaterThanOrEqual(12_000)
})

test('what a client has sent before he leaves is done', async () => {
  const { link, ask, id } = await player(server, 'leaves')
  const witness = await player(server, 'stays')
  await ask('SetPhoto', { photo: 'avt/user1' })
  // More than the burst of about 2000, so the change of the photo is still waiting when the link
  // closes.
  for (let i = 0; i < 3000; i++) link.send(0, { msg: 'GetPushOpts' })
  link.send(0, { msg: 'SetPhoto', photo: 'avt/user2' })
  link.socket.close()
  await link.until('its end', () => link.ended)
  // Polled, because the link may end before the waiting messages are done.
  await expect.poll(async () => (await witness.ask('FindUser', { targetId: id })).photo).toBe('avt/user2')
})

test('who is disconnected can do nothing more', async () => {
  const { ask, link, id } = await player(server, 'refused')
  const witness = await player(server, 'sees')
  await ask('SetPhoto', { photo: 'avt/user1' })
  // While paused, the client does not read the server's close message and so does not answer it.
  // His side stays open, and he can still send.
  link.socket.pause()
  link.socket.send('[0,{')
  await new Promise(done => setTimeout(done, 50))
  link.send(0, { msg: 'SetPhoto', photo: 'avt/user2' })
  // Gives the forbidden change time to take effect. Without this wait the check could pass just
  // because it came too early.
  await new Promise(done => setTimeout(done, 50))
  expect((await witness.ask('FindUser', { targetId: id })).photo).toBe('avt/user1')
})

test('who does not answer that, and goes on sending, is cut off', async () => {
  const { link } = await player(server, 'deaf')
  link.socket.send('x'.repeat(600_000))
  link.socket.pause()
  // Keeps data coming after the refusal, so that the end cannot depend on the client falling
  // silent or closing properly.
  const more = setInterval(() => link.socket.send('x'.repeat(500_000)), 10)
  await link.until('its end', () => link.ended)
  clearInterval(more)
})

test('large messages are refused before the login', async () => {
  const padded = (reqId: string, size: number) => ({ msg: 'GetPushOpts', reqId, padding: 'x'.repeat(size) })
  const stranger = await TestLink.open(server.addr('user'), 'user')
  // After the login far larger messages are accepted: the next test sends some of 250,000
  // characters.
  stranger.send(0, padded('A', 20_000))
  expect(await stranger.until('its end', () => stranger.ended)).toBe(1009)
})

test('a message that takes long delays its sender, and nobody at another address', async () => {
  const [greedy, calm] = [await player(server, 'greedy'), await player(server, 'patient')]
  // The second address is what matters here. Work is shared out by address, so the greedy player
  // must not have the same one as the calm player.
  const other = await TestLink.open(server.addr('user'), 'user', {
    localAddress: '127.0.0.2',
    family: 4,
  })
  await other.ask('Login', { userId: greedy.id, token: greedy.token, clientInfo })
  const answered = () => other.frames.filter(([kind]) => kind === 1).length
  // Messages without a reply count for the rate limit, too.
  for (let i = 0; i < 100; i++) other.send(0, { msg: 'GetPushOpts', padding: 'x'.repeat(250_000) })
  const last = other.ask('GetPushOpts')
  for (let i = 0; i < 10; i++) await calm.ask('GetPushOpts')
  // The one reply is that to the login. The calm player has had ten answers while the big messages
  // were still being worked on.
  expect(answered()).toBe(1)
  await last
})

test('a message in many small fragments is refused', async () => {
  const client = await TestLink.open(server.addr('gate'), 'gate')
  const send = (count: number) => {
    for (let i = 0; i < count; i++) client.socket.send(' ', { fin: false })
  }
  // Spaces before a JSON text are allowed, so these 60 fragments and the `[]` that ends them form
  // one valid message. The request after it shows that the link has survived.
  send(60)
  client.socket.send('[]')
  await client.ask('GetLoginTag', { userId: '1' })
  send(70)
  // Status 1008 stands for a broken policy. The 61 fragments before were accepted and these 70 are
  // not, so the limit lies in between.
  expect(await client.until('its end', () => client.ended)).toBe(1008)
})

test('an address has so many connections, and each asks for one thing at a time', async () => {
  const one = await testServer({ connections: 3 })
  const port = Number(one.addr('web').split(':')[1])
  /** Sends `text` over a new connection, and returns what comes back until it ends or nothing more comes. */
  const answerTo = async (text: string, localAddress: string) => {
    const socket = connect({ port, host: '127.0.0.1', localAddress })
    let answer = ''
    socket.on('data', data => {
      answer += data
    })
    socket.on('error', () => {}).write(text)
    // Goes on at the first data or at the end, whichever comes first. The listener that fills
    // `answer` was added earlier and so runs earlier. The socket stays open and keeps its place
    // among the connections of its address.
    await new Promise(done => socket.once('close', done).once('data', done))
    return { answer, socket }
  }
  const status = 'GET /status HTTP/1.1\r\nHost: localhost\r\n\r\n'
  // In `HTTP/1.1 200 OK` the characters 9 to 11 are `200`. A connection that is closed without an
  // answer gives an empty string.
  const statusOf = async (address: string) => (await answerTo(status, address)).answer.slice(9, 12)
  const first = await answerTo(status, '127.0.0.2')
  expect([await statusOf('127.0.0.2'), await statusOf('127.0.0.2')]).toEqual(['200', '200'])
  // `first` and the two calls above hold all 3 places of this address, so the fourth connection
  // gets nothing, while another address is served.
  expect([await statusOf('127.0.0.2'), await statusOf('127.0.0.3')]).toEqual(['', '200'])
  first.socket.destroy()
  // The server learns of the closed socket a little later, hence the poll.
  await expect.poll(() => statusOf('127.0.0.2')).toBe('200')
  // Two requests sent in one go, without waiting for the first answer, end the connection.
  expect((await answerTo(status.repeat(2), '127.0.0.3')).answer).toBe('')
  await one.close()
})

test.each([
  ['::ffff:10.0.0.1', '10.0.0.1'],
  ['2001:db8:1:2:3:4:5:6', '2001:db8:1:2'],
  ['2001:db8::7', '2001:db8:0:0'],
  ['::1', '0:0:0:0'],
])('%s counts for %s', (ip, expected) => {
  // An empty first group is written as 0 before comparing, so `:0:0:0` passes as `0:0:0:0`.
  expect(household(ip).replace(/^:/, '0:')).toBe(expected)
})

test('slow work is done for each address in turn, and only so much waits for one', async () => {
  const work = new SlowWork(1, 3)
  const order: string[] = []
  const ask = (ip: string) =>
    work
      .run({ ip, player: '', open: true }, async () => order.push(ip))
      .catch(() => order.push(`${ip} refused`))
  await Promise.all(['a', 'a', 'a', 'a', 'a', 'b', 'c'].map(ask))
  // One job runs at a time and three may wait for an address. Of the five for `a`, the first
  // starts, three wait and the fifth is refused at once. Then the addresses take turns, so `b` and
  // `c` come before the last two of `a`.
  expect(order).toEqual(['a', 'a refused', 'a', 'b', 'c', 'a', 'a'])
})

test('no secret reaches the log', async () => {
  const { token } = await enter(server, { guest: 'log' })
  // A login that fails with a real token, since a refused request is a likely thing to be logged.
  await TestLink.open(server.addr('user'), 'user').then(link => link.ask('Login', { userId: '7', token }))
  // Makes sure that there is a log at all. The check below would pass on an empty one.
  expect(lines.length).toBeGreaterThan(5)
  expect(lines.join()).not.toContain(token)
})

test('on one port every role is found by its path, behind a proxy too', async () => {
  const one = await testServer({ onePort: true, guestsPerHour: 1 })
  const gate = await TestLink.open(one.addr('gate'), 'gate', {
    headers: { Host: 'play.example.org', 'X-Forwarded-For': '6.6.6.6, 10.1.1.1' },
  })
  // Repeating a letter from a to f 32 times gives a valid digest, and each letter makes a new
  // guest. With one guest per hour, the second is refused with -6.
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
  // The header names two addresses, but both guests count for the real one, so the second exceeds
  // its limit.
  expect(codes).toEqual([0, -6])
  await one.close()
})

test('a server ends also while its players leave', async () => {
  for (let turns = 0; turns < 12; turns++) {
    const one = await testServer()
    const links = await Promise.all([1, 2, 3].map(() => TestLink.open(one.addr('gate'), 'gate')))
    for (const link of links) link.close()
    // Lets the closing of the links get a little further in each round, so that the server is
    // ended at different moments of it.
    for (let i = 0; i < turns; i++) await new Promise(done => setImmediate(done))
    await one.close()
  }
})

test('nobody keeps a server from ending by what he does not read', async () => {
  const game = mkdtempSync(join(tmpdir(), 'game-'))
  // With 12 MiB, far more than a client that has stopped reading will take in, the answer gets
  // stuck halfway.
  writeFileSync(join(game, 'large.mp3'), Buffer.alloc(12 << 20))
  const one = await testServer({ game: [game] })
  const socket = connect(Number(one.addr('web').split(':')[1]), '127.0.0.1').pause()
  socket.on('error', () => {}).write('GET /large.mp3 HTTP/1.1\r\nHost: localhost\r\n\r\n')
  await new Promise(done => setTimeout(done, 100))
  // Asks for an upgrade on the same connection while the first answer is still stuck.
  socket.write('GET /x HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n')
  await new Promise(done => setTimeout(done, 100))
  await one.close()
  socket.destroy()
  rmSync(game, { recursive: true })
}, 30_000)

test('what was answered is still there after the process was killed', async () => {
  const data = mkdtempSync(join(tmpdir(), 'game-'))
  const start = async () => {
    // Port 0 lets the system choose a free one, which is then read from the process's first
    // output. Both processes get the same data folder.
    const env = {
      ...process.env,
      GAME_DATA: data,
      GAME_ONEPORT: '1',
      GAME_PORTS: 'web=0',
      GAME_GUESTSPERHOUR: '99',
    }
    const child = spawn(process.execPath, ['--import', 'tsx', join(import.meta.dirname, 'main.ts')], { env })
    const port = await new Promise<string>((done, failed) => {
      // Anything on the error output before the port is known makes the start fail. Later output
      // changes nothing, as the promise is already settled.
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
  // The process is killed while chat lines are being sent. Every confirmed line must be stored, and none twice.
  const answered = new Set<string>()
  const send = async (who: typeof a, seqId: string) => {
    const reply = await who.ask('Chat', { fm: a.id, seqId, time: 0, type: 'text', text: seqId, to: b.id })
    if (reply.code === 0) answered.add(seqId)
  }
  const sent = Array.from({ length: 500 }, (_, i) => `line-${i}`)
  // Not awaited, so that many lines are under way at once. Those cut off by the kill fail, which
  // is expected.
  for (const seqId of sent) send(a, seqId).catch(() => {})
  await a.link.until('some answers', () => answered.size > 100)
  // This signal cannot be caught, so the process has no chance to save anything at the end.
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
  // The stored lines must be the first ones sent, in order and without gaps.
  expect(stored).toEqual(sent.slice(0, stored.length))
  // There may be more stored than confirmed, as a line can be saved while its reply is lost.
  expect(stored.length).toBeGreaterThanOrEqual(answered.size)
  expect(await read(other)).toEqual(stored)
  // The client repeats the lines that were not confirmed.
  for (const seqId of sent.slice(answered.size)) await send(again, seqId)
  expect(await read(other)).toEqual(sent)
  // The same request id as before the kill. The one note in the feed below shows that the repeat
  // was recognized by the new process.
  expect(await again.ask('PostNote', note, 'NOTE')).toEqual({ code: 0 })
  expect((await other.ask('GetFeed', { num: 9 })).feeds).toHaveLength(1)
  const { time } = await other.ask('GetBdyList')
  expect(await other.ask('GetBdyOp', { time })).toMatchObject({ ops: [] })
  // A file name that is too long for the file system, and paths that lead out of the news folder.
  const web = `http://${second.server.addr('web')}`
  const paths = [`/images/avt/${'x'.repeat(300)}.jpg`, '/news/..%2fgame.db', '/news/%2e%2e/game.db']
  const statuses = await Promise.all(paths.map(async path => (await fetch(web + path)).status))
  // The encoded slash reaches the server and is refused with 403. `fetch` itself resolves `%2e%2e`
  // as a step up, so the server is asked for `/game.db` and finds nothing.
  expect(statuses).toEqual([404, 403, 404])
  expect(readFileSync(join(data, 'server.log'), 'utf8')).not.toContain(a.token)
  second.child.kill('SIGKILL')
  rmSync(data, { recursive: true })
})
