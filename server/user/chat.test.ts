import { afterAll, beforeAll, expect, test } from 'vitest'
import { type AnyRecord, player, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { DAY } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

let seq = 0
const say = (from: TestPlayer, to: TestPlayer | string, text: string, more: AnyRecord = {}) =>
  from.ask('Chat', {
    fm: from.id,
    seqId: `0-${seq++}-5`,
    time: 0,
    acstTime: 0,
    type: 'text',
    text,
    ...(to !== '' && { to: typeof to === 'string' ? to : to.id }),
    ...more,
  })
const log = async (who: TestPlayer, time = 0) =>
  (await who.ask('GetChat', { time, acstTime: 0, grpChatTime: 0 })) as AnyRecord
const texts = (reply: AnyRecord) => reply.msg.map((entry: AnyRecord) => entry.text)
async function befriend(a: TestPlayer, b: TestPlayer) {
  await a.ask('AddLike', { targetId: b.id })
  await b.ask('AddLike', { targetId: a.id })
}

test('a stranger greets, an answer makes the two acquainted', async () => {
  const a = await player(server, 'greet a')
  const b = await player(server, 'greet b')
  for (const text of ['hello', 'there', '!']) expect((await say(a, b, text)).code).toBe(0)
  expect((await say(a, b, 'again')).code).toBe(-10)
  await b.push('Chat')

  const before = await log(b)
  expect(before).toMatchObject({ msg: [], acstNum: 1, acstSnap: [a.id] })
  const strange = await b.ask('GetAcst', { acstTime: 0 })
  expect(texts(strange)).toEqual(['hello', 'there', '!'])
  expect(strange.msg[0].isNew).toBe(1)
  expect(texts(await log(a))).toEqual(['hello', 'there', '!'])

  expect((await say(b, a, 'hi')).code).toBe(0)
  expect((await say(a, b, 'x'.repeat(500))).code).toBe(0)
  expect(texts(await log(a))).toEqual(['hello', 'there', '!', 'hi', 'x'.repeat(500)])
  expect(texts(await log(b))).toEqual(['hi', 'x'.repeat(500)])
})

test('a line is refused with the code that the chat screen knows', async () => {
  const a = await player(server, 'refuse a')
  const b = await player(server, 'refuse b')
  const friend = await player(server, 'refuse c')
  await befriend(a, friend)
  const wall = await player(server, 'refuse d')
  await wall.ask('AddBlock', { targetId: a.id })
  const cases: [string, TestPlayer | string, AnyRecord, number][] = [
    ['to himself', a, {}, -4],
    ['to nobody', '5', {}, -5],
    ['to who has blocked him', wall, {}, -6],
    ['without a text', b, { text: '  ' }, -7],
    ["another player's picture", friend, { type: 'photo', obj: 'cht/abcdefghijklmnopqrst' }, -7],
    ['another type', friend, { type: 'game' }, -8],
    ['long to a stranger', b, { text: 'x'.repeat(101) }, -9],
    ['longer than any', friend, { text: 'x'.repeat(2001) }, -92],
    ['with a foreign token', b, { token: b.token }, -1],
  ]
  for (const [name, to, more, code] of cases)
    expect([name, (await say(a, to, 'hello', more)).code]).toEqual([name, code])
  expect(texts(await log(a))).toEqual([])

  for (let i = 1; i <= 20; i++) expect((await say(a, String(1000 + i), 'hi')).code).toBe(0)
  expect((await say(a, b, 'hi')).code).toBe(-12)
  server.clock.now += DAY
  expect((await say(a, b, 'hi')).code).toBe(0)
})

test('two devices read the same log, and a line sent twice is there once', async () => {
  const a = await player(server, 'twice a')
  const b = await player(server, 'twice b')
  await befriend(a, b)
  const first: AnyRecord[] = []
  let time = 0
  for (let i = 0; i < 40; i++) {
    const line = { seqId: `again-${i}` }
    await Promise.all([say(a, b, `a${i}`, line), say(a, b, `a${i}`, line), say(b, a, `b${i}`)])
    if (i % 3) continue
    const news = await log(b, time)
    first.push(...news.msg)
    time = news.time
  }
  first.push(...(await log(b, time)).msg)
  const whole = await log(b)
  expect(first).toEqual(whole.msg)
  expect(whole.msg).toHaveLength(80)
  const times = whole.msg.map((entry: AnyRecord) => entry.time)
  expect(new Set(times).size).toBe(80)
  expect(times).toEqual(times.toSorted((x: number, y: number) => x - y))
  // Lines that one device has read are not new on the player's next device.
  expect(whole.reqTime).toBe(time)
})

test('a group is made by its first line and read by its members only', async () => {
  const [a, b, c, d] = await Promise.all(['a', 'b', 'c', 'd'].map(name => player(server, `group ${name}`)))
  await befriend(a, b)
  await befriend(a, c)
  const group = { ssnId: `G${a.id}_1` }
  const named = { ...group, topic: 'Friday', to: [a.id, b.id, c.id] }
  expect((await say(a, '', 'hello', group)).code).toBe(1)
  expect((await say(a, '', 'hello', { ...named, to: [a.id, d.id] })).code).toBe(-13)
  expect((await say(a, '', 'hello', named)).code).toBe(0)
  expect((await say(c, '', 'hi all', group)).code).toBe(0)
  expect((await say(d, '', 'me too', group)).code).toBe(-14)
  for (const member of [a, b, c]) {
    const { msg } = await log(member)
    expect(msg.map(({ fm, to, text, topic }: AnyRecord) => ({ fm, to, text, topic }))).toEqual([
      { fm: a.id, to: [a.id, b.id, c.id], text: 'hello', topic: 'Friday' },
      { fm: c.id, to: [a.id, b.id, c.id], text: 'hi all', topic: 'Friday' },
    ])
  }
  expect(texts(await b.ask('GetGrpChat', { ...group, vsn: 0 }))).toEqual(['hello', 'hi all'])
  expect((await d.ask('GetGrpChat', { ...group, vsn: 0 })).code).toBe(-14)
})

test('neither a group of two nor invitations lead past a block or the daily limits', async () => {
  const [a, b, c] = await Promise.all(['a', 'b', 'c'].map(name => player(server, `past ${name}`)))
  await befriend(a, b)
  expect((await say(a, b, 'one', { ssnId: 'G_of_two', topic: 'Two' })).code).toBe(0)
  await b.ask('AddBlock', { targetId: a.id })
  expect((await say(a, '', 'two', { ssnId: 'G_of_two' })).code).toBe(-6)

  const invitation = { ixo: 'Pool', to: c.id, text: '', rule: { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' } }
  const codes = []
  for (let i = 0; i < 5; i++) {
    codes.push((await a.ask('InviteIXO', invitation)).code)
    await a.ask('CancelIXOInvite', { ixo: 'Pool', to: c.id })
  }
  expect(codes).toEqual([0, 0, 0, -1, -1])
  expect((await c.ask('GetAcst', { acstTime: 0 })).msg).toHaveLength(6)
})

test('a blocked player reaches nobody by a group, a gift or an answer to a comment', async () => {
  const [a, b, c] = await Promise.all(['a', 'b', 'c'].map(name => player(server, `blocked ${name}`)))
  await befriend(a, b)
  await befriend(a, c)
  await say(a, '', 'before', { ssnId: 'G_of_three', topic: 'Three', to: [b.id, c.id] })
  await a.ask('GuestReg', { userName: 'A', gender: 'M', pswdMD5: 'a'.repeat(32) })
  await b.ask('AddBlock', { targetId: a.id })

  await say(a, '', 'after', { ssnId: 'G_of_three' })
  const gift = await a.ask('PostGift', { to: b.id, text: 'gift', rewards: [{ type: 'gem', num: 1 }] })
  await a.ask('PostNote', { type: 'note', text: 'hello' })
  const [note] = (await a.ask('GetFeed', { num: 1 })).feeds
  await a.ask('Comment', { noteId: note._id, text: 'hey', to: b.id })

  expect.soft(gift.code).toBe(-6)
  expect.soft([texts(await log(b)), texts(await log(c))]).toEqual([['before'], ['before', 'after']])
  expect.soft(b.link.pushes.map(({ msg }) => msg)).not.toContain('NewComment')
})

test('a player makes 20 groups a day', async () => {
  const [a, b] = [await player(server, 'founder'), await player(server, 'member')]
  await befriend(a, b)
  const codes = []
  for (let i = 0; i < 21; i++)
    codes.push((await say(a, b, `line ${i}`, { ssnId: `Founded_${i}`, topic: 'Topic' })).code)
  expect(codes.slice(19)).toEqual([0, -93])
  expect((await say(a, '', 'one more', { ssnId: 'Founded_0' })).code).toBe(0)
})
