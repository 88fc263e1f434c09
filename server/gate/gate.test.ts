/*
 * Logs in, registers, changes passwords and binds phones over real links, and checks the code of
 * each answer. Nearly all tests share one server, and with it the accounts, the limits and a clock
 * that only moves forward. So each test uses guest names of its own, moves the clock when a limit
 * has to run out, and takes another local address when its failures must not count against the
 * rest. One test near the end relies on a guest that an earlier one has made.
 */
import { get, type IncomingMessage } from 'node:http'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import type { ServerContext } from '../context.ts'
import {
  type AnyRecord,
  clientInfo,
  enter,
  loginUser,
  player,
  TestLink,
  type TestServer,
  testServer,
} from '../fixture.ts'
import { Passwords } from '../passwords.ts'
import { md5, SlowHash } from '../secrets.ts'
import type { User } from '../store/users.ts'
import { DAY, MINUTE } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  // The limit of 30 new guests an hour is there for the test of that limit. The other tests draw
  // on it too, so together they must stay within it in each hour of the server's clock.
  server = await testServer({ sms: 'console', guestsPerHour: 30 })
})
afterAll(() => server.close())

const register = (name: string, password: string) => ({
  userName: name,
  gender: 'F',
  birthday: '',
  pswdMD5: md5(password),
  inviteCode: '',
  clientInfo,
})
/**
 * The code is the first six characters of the newest text to this number. `to` must be written as
 * the server keeps it, without spaces, as in +491701234567.
 */
const sms = (to: string) => server.mailbox.findLast(text => text.to === to)!.text.slice(0, 6)

test('a guest stays the same player, whoever he becomes', async () => {
  const ana = await player(server, 'ana')
  expect(await enter(server, { guest: 'ana' })).toMatchObject({ code: 0, userId: ana.id, isGuest: 1 })
  expect(await enter(server, { loginId: ana.id, password: 'pot8' })).toMatchObject({ code: -3 })

  const again = await player(server, 'ana')
  expect(await again.ask('GuestReg', register('Ana', 'pot8'))).toEqual({ code: 0 })
  // Sending the same password again succeeds and changes nothing, while another one gets -6.
  expect(await again.ask('GuestReg', register('Ana', 'pot8'))).toEqual({ code: 0 })
  expect(await again.ask('GuestReg', register('Ana', 'other'))).toMatchObject({ code: -6 })

  const inn = await enter(server, { loginId: ana.id, password: 'pot8' })
  expect(inn).toMatchObject({ code: 0, userId: ana.id, isGuest: 0 })
  expect(await enter(server, { loginId: ana.id, password: 'pot9' })).toMatchObject({ code: -2 })
  expect(await enter(server, { loginId: '5', password: 'pot8' })).toMatchObject({ code: -3, loginId: '5' })
  // After a login with the password, the guest secret no longer opens this account, but a new one.
  expect((await enter(server, { guest: 'ana' })).userId).not.toBe(ana.id)
})

test('a new login ends the old one and says so', async () => {
  const first = await player(server, 'bo')
  const second = await player(server, 'bo')
  expect(await first.push('SysMsg', 'kickDown')).toMatchObject({ deviceType: 'WEB', sameDevice: 1 })
  await first.link.until('the end of the link', () => first.link.ended !== undefined)
  // `loginUser` puts the code into its error message, and `toThrow` looks for it there. -1 stands
  // for a token that no longer holds, -2 for a user who does not exist.
  await expect(loginUser(server.addr('user'), first.id, first.token)).rejects.toThrow('-1')
  await expect(loginUser(server.addr('user'), '99', first.token)).rejects.toThrow('-2')

  // A login with a valid token replaces the link, and nobody is told of a new login.
  const third = await loginUser(server.addr('user'), second.id, second.token)
  expect(await third.ask('GetPushOpts')).toMatchObject({ code: 0 })
  expect(second.link.pushes.some(push => push.unit === 'SysMsg')).toBe(false)

  await third.ask('Logout', { userId: third.id, token: third.token })
  await expect(loginUser(server.addr('user'), third.id, third.token)).rejects.toThrow('-1')
  const idle = await player(server, 'bo')
  server.clock.now += 31 * DAY
  await expect(loginUser(server.addr('user'), idle.id, idle.token)).rejects.toThrow('-1')
})

test('after five wrong passwords even the right one is refused for ten minutes', async () => {
  const cho = await player(server, 'cho')
  await cho.ask('GuestReg', register('Cho', 'right'))
  const tries = (password: string) => enter(server, { loginId: cho.id, password })
  // The five wrong tries are still answered with -2. The sixth gets -93 although its password is
  // right, and one millisecond after the ten minutes the same password works.
  for (let i = 0; i < 5; i++) expect((await tries('wrong')).code).toBe(-2)
  expect((await tries('right')).code).toBe(-93)
  server.clock.now += 10 * MINUTE + 1
  expect((await tries('right')).code).toBe(0)
})

test('one address cannot try passwords on everybody, nor look up who has which number', async () => {
  const jo = await player(server, 'jo')
  await jo.ask('GuestReg', register('Jo', 'jo'))
  // An address of its own keeps the many failures of this test from blocking the other tests,
  // which use other addresses.
  const link = await TestLink.open(server.addr('gate'), 'gate', { localAddress: '127.0.0.3', family: 4 })
  const guess = (loginId: string) =>
    link.ask('LoginMd5', { loginId, tagTime: 0, pswdMD5: md5('x'), clientInfo })
  const codes = new Set<number>()
  for (let i = 0; i < 1001; i++) codes.add((await guess(String(700_000_000 + i))).code)
  // A set keeps the order of arrival: unknown names get -3 at first, and by the 1001st guess at
  // the latest the address gets -93.
  expect([...codes]).toEqual([-3, -93])
  // The account can still be found by its user id.
  expect((await guess(jo.id)).code).toBe(-1)
  link.close()
})

test('passwords of one address that wait for their hashes count as wrong ones', () => {
  const passwords = new Passwords({ now: () => 0 } as ServerContext)
  const check = vi.fn(() => new Promise<boolean>(() => {}))
  // Each check hangs forever and is for another user, so it is the address that reaches a limit:
  // 100 checks start, and the other 50 are refused. Nothing is awaited before the calls are
  // counted, so `requireValid` has to call the check at once.
  for (let i = 0; i < 150; i++)
    passwords.requireValid({ id: String(i) } as User, '10.0.0.1', -2, check).catch(() => {})
  expect(check).toHaveBeenCalledTimes(100)
})

test('a login that waits for its hash fails when the password has changed meanwhile', async () => {
  const gus = await player(server, 'gus')
  await gus.ask('GuestReg', register('Gus', 'old'))
  const gate = await TestLink.open(server.addr('gate'), 'gate')
  const change = { userId: gus.id, token: gus.token, oldPswdMD5: md5('old'), pswdMD5: md5('new') }
  // The first hash after this line is that of the login below, and the password is changed while
  // the login waits for it. `Once` matters: the reset needs hashes too, and these run the real
  // method, as does the call that finally makes the login's hash.
  const slow = vi.spyOn(SlowHash.prototype, 'of').mockImplementationOnce(async (...args) => {
    await gate.ask('ResetPSWD', change)
    return new SlowHash().of(...args)
  })
  expect(await enter(server, { loginId: gus.id, password: 'old' })).toMatchObject({ code: -2 })
  slow.mockRestore()
})

test('of two passwords that are set at once one is refused, and the other holds', async () => {
  const hal = await player(server, 'hal')
  const second = await TestLink.open(server.addr('user'), 'user')
  await second.ask('Login', { userId: hal.id, token: hal.token })
  // Exactly one of two requests may win. As text, -6 sorts before 0, whichever came first, and the
  // index of the 0 is that of the password which now holds.
  const holding = async (passwords: string[], set: Promise<AnyRecord>[]) => {
    const codes = (await Promise.all(set)).map(({ code }) => code)
    expect(codes.toSorted()).toEqual([-6, 0])
    return passwords[codes.indexOf(0)]
  }
  const registered = [hal, second].map((link, i) => link.ask('GuestReg', register('Hal', 'ab'[i])))
  const old = await holding(['a', 'b'], registered)
  // This login shows that the winner's password really works, and it brings the token for the next
  // race.
  const { token } = await enter(server, { loginId: hal.id, password: old })
  const changed = ['c', 'd'].map(async password => {
    const gate = await TestLink.open(server.addr('gate'), 'gate')
    const change = { userId: hal.id, token, oldPswdMD5: md5(old), pswdMD5: md5(password) }
    return gate.ask('ResetPSWD', change)
  })
  const password = await holding(['c', 'd'], changed)
  const again = await enter(server, { loginId: hal.id, password })
  expect(again.code).toBe(0)

  // When a request is repeated on a new link, the change happens only once.
  const last = { userId: hal.id, token: again.token, oldPswdMD5: md5(password), pswdMD5: md5('e') }
  // Both requests carry the reqId SAME, so the second gets the answer of the first. Carried out
  // again, it would get -6, because the old password would no longer be right.
  const repeated = [1, 2].map(async () =>
    (await TestLink.open(server.addr('gate'), 'gate')).ask('ResetPSWD', last, 'SAME'),
  )
  expect(await Promise.all(repeated)).toEqual([{ code: 0 }, { code: 0 }])
})

describe('a phone', () => {
  test('is bound by its code and brings back a forgotten password', async () => {
    const dee = await player(server, 'dee')
    const eli = await player(server, 'eli')
    const gate = await TestLink.open(server.addr('gate'), 'gate')
    const own = { userId: dee.id, token: dee.token, phoneId: '+49 170 1234567' }
    const bind = (code: string) => gate.ask('BindPhone', { ...own, code }).then(reply => reply.code)

    expect(await bind('123456')).toBe(-6)
    expect(await gate.ask('SendBindPhoneSMSCode', { ...own, token: eli.token })).toMatchObject({ code: -2 })
    expect(await gate.ask('SendBindPhoneSMSCode', own)).toEqual({ code: 0 })
    expect(await gate.ask('SendBindPhoneSMSCode', own)).toMatchObject({ code: -8 })
    const code = sms('+491701234567')
    expect(await bind(code === '000000' ? '000001' : '000000')).toBe(-4)
    expect(await bind(code)).toBe(0)
    // The number is bound by now, so this succeeds without a look at the code, which is used up.
    expect(await bind(code)).toBe(0)
    const others = { ...own, userId: eli.id, token: eli.token }
    expect(await gate.ask('SendBindPhoneSMSCode', others)).toMatchObject({ code: -7 })
    expect(await gate.ask('SendBindPhoneSMSCode', { ...own, phoneId: '12345678' })).toMatchObject({
      code: -3,
    })

    expect(await gate.ask('SendSMSCode', { phoneId: '12345678' })).toMatchObject({ code: -1 })
    server.clock.now += MINUTE
    expect(await gate.ask('SendSMSCode', { phoneId: own.phoneId })).toEqual({ code: 0, userId: dee.id })
    const find = { userId: dee.id, codeMD5: md5(sms('+491701234567')), pswdMD5: md5('new1') }
    // A wrong code gives -4 and does not spoil the right one, a user without a phone gets -3, and
    // a code that has been used gets -5.
    expect(await gate.ask('FindPSWD', { ...find, codeMD5: md5('') })).toMatchObject({ code: -4 })
    expect(await gate.ask('FindPSWD', { ...find, userId: eli.id })).toMatchObject({ code: -3 })
    expect(await gate.ask('FindPSWD', find)).toEqual({ code: 0 })
    expect(await gate.ask('FindPSWD', find)).toMatchObject({ code: -5 })
    await expect(loginUser(server.addr('user'), dee.id, dee.token)).rejects.toThrow('-1')
    const inn = await enter(server, { loginId: own.phoneId, password: 'new1' })
    expect(inn).toMatchObject({ code: 0, userId: dee.id })

    const change = { userId: dee.id, token: inn.token, oldPswdMD5: '', pswdMD5: md5('new2') }
    // An empty old password is refused like a wrong one, even with a valid token.
    expect(await gate.ask('ResetPSWD', change)).toMatchObject({ code: -6 })
    expect(await gate.ask('ResetPSWD', { ...change, oldPswdMD5: md5('new1') })).toEqual({ code: 0 })
    expect(await enter(server, { loginId: dee.id, password: 'new2' })).toMatchObject({ code: 0 })
  })

  test('gets its codes however many somebody elsewhere asks for', async () => {
    const ida = await player(server, 'ida')
    const own = { userId: ida.id, token: ida.token, phoneId: '5551234' }
    const gate = await TestLink.open(server.addr('gate'), 'gate')
    await gate.ask('SendBindPhoneSMSCode', own)
    expect(await gate.ask('BindPhone', { ...own, code: sms(own.phoneId) })).toEqual({ code: 0 })
    const stranger = await TestLink.open(server.addr('gate'), 'gate', {
      localAddress: '127.0.0.2',
      family: 4,
    })
    const codes = []
    for (const link of [stranger, stranger, stranger, stranger, gate]) {
      // A minute passes before each request, so that none is refused for coming too soon. The
      // stranger gets three codes and -2 for the fourth, yet the address that bound the phone is
      // still sent one.
      server.clock.now += MINUTE
      codes.push((await link.ask('SendSMSCode', { phoneId: own.phoneId })).code)
    }
    expect(codes).toEqual([0, 0, 0, -2, 0])
  })

  test('gets no more codes when it is written in another way', async () => {
    const uma = await player(server, 'uma')
    const gate = await TestLink.open(server.addr('gate'), 'gate')
    const ask = (phoneId: string) =>
      gate.ask('SendBindPhoneSMSCode', { userId: uma.id, token: uma.token, phoneId })
    expect((await ask('+49 170 5551234')).code).toBe(0)
    // The clock stands still, so these must get the -8 of a request that is repeated too soon. A
    // spelling that passed for a new number could get a code.
    for (const other of ['491705551234', '0049-170-5551234', '+49 (0)170 5551234'])
      expect((await ask(other)).code).toBe(-8)
  })

  test('gets a code that ends after ten minutes or five tries', async () => {
    const fay = await player(server, 'fay')
    const gate = await TestLink.open(server.addr('gate'), 'gate')
    const own = { userId: fay.id, token: fay.token, phoneId: '987654321' }
    const wrong = () => gate.ask('BindPhone', { ...own, code: 'x' }).then(reply => reply.code)
    await gate.ask('SendBindPhoneSMSCode', own)
    // Wrong codes from another address do not use up the player's own tries.
    const stranger = await TestLink.open(server.addr('gate'), 'gate', {
      localAddress: '127.0.0.2',
      family: 4,
    })
    for (let i = 0; i < 6; i++) await stranger.ask('BindPhone', { ...own, code: 'x' })
    for (let i = 0; i < 5; i++) expect(await wrong()).toBe(-4)
    // The five wrong tries have ended the code, so even the right one now gets -5.
    expect(await gate.ask('BindPhone', { ...own, code: sms('987654321') })).toMatchObject({ code: -5 })
    server.clock.now += MINUTE
    await gate.ask('SendBindPhoneSMSCode', own)
    server.clock.now += 10 * MINUTE
    expect(await gate.ask('BindPhone', { ...own, code: sms('987654321') })).toMatchObject({ code: -5 })
  })
})

test.each([
  ['localhost:80', 200],
  ['127.0.0.1', 200],
  ['localhost.example.org', 404],
  ['127.example.org', 404],
])('the mailbox answers a page of %s with %i', async (host, status) => {
  // The connection goes to the same address each time, and only the Host header changes. The name
  // must be local as a whole: one that merely begins with localhost or 127 gets 404.
  const answer = await new Promise<IncomingMessage>(done =>
    get(`http://${server.addr('web')}/dev/mailbox`, { headers: { host } }, done),
  )
  expect(answer.resume().statusCode).toBe(status)
})

test('new guests are limited by the hour, known ones are not', async () => {
  // Two hours later the guests of the tests above no longer count, so 30 of the 31 get in and just
  // one is refused.
  server.clock.now += 2 * 60 * MINUTE
  const codes = await Promise.all(Array.from({ length: 31 }, (_, i) => enter(server, { guest: `crowd${i}` })))
  expect(codes.filter(({ code }) => code === -6)).toHaveLength(1)
  // This guest has had an account since the first phone test, so the limit, now used up, does not
  // apply.
  expect(await enter(server, { guest: 'eli' })).toMatchObject({ code: 0 })
})

test('during maintenance nobody gets in', async () => {
  // The shared server is not under maintenance, so this test starts one of its own and has to
  // close it itself.
  const closed = await testServer({ maintenance: true })
  expect(await enter(closed, { guest: 'ana' })).toMatchObject({ code: -100, status: 3 })
  await closed.close()
})
