/*
 * Drives the login, reconnect and logout of `dataMain` with headless players whose time and
 * network the tests steer. Many tests collect the events of the topic "Login", act, wait for a
 * condition and then compare events, fields and the saved login. A restart replaces the page and
 * its data objects, so `h.page.appEnv.data.main` has to be read again afterwards. A `Store` handed
 * from one player to another carries the saved login along. The tests share one server, except
 * where one needs its own limit, an empty server or a stub.
 */
import { afterAll, expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import { Store } from '#host/services/store.ts'
import { CODE } from '#protocol/message.ts'
import { tcpDataLink } from '../../nt/nt_tcplink.ts'
import { scripts } from '../../scripts.ts'
import { onlinePlayer, testPlayer, testServer, waitInRealTime } from '../fixture.ts'
import { HOUR } from '../time.ts'
import type { dataMain } from './dataMain.ts'

const server = await testServer()
afterAll(() => server.close())

/** Collects the events of the topic "Login". */
function heard(main: dataMain) {
  // The returned array goes on filling after the return. Tests may empty it with `length = 0`, but
  // need to keep this same array to hear later events.
  const events: string[] = []
  main.addHubView('Login', {}, event => events.push(event))
  return events
}
const isTold = (h: Headless) => h.page.appEnv.curPmt?.name === 'dlgInfo'

test('a first start creates a guest without a prompt, and a restart logs in the same guest', async () => {
  const { h, main } = await testPlayer(server)
  const told = heard(main)
  main.startLogin()
  await h.live(() => main.loginOK)
  expect(told).toEqual(['Start', 'Progress', 'LoginDone'])
  expect([main.isGuest, main.userInfo?.userId]).toEqual([1, main.userId])
  await h.live(() => main.userInfo?.userName.startsWith('Guest'))
  const { userId } = main
  // The new page knows the account just from storage, so the equal id below shows that the first
  // login was saved.
  h.restart()
  const again = h.page.appEnv.data.main
  expect(again.userId).toBe(userId)
  again.startLogin()
  await h.live(() => again.loginOK)
  expect(again.userId).toBe(userId)
})

test('the reconnect delay grows without a server, and starts over once a link was up', async () => {
  const { h, main } = await testPlayer(server)
  // The network goes down before the login starts. Any link that came up would set `ntRetry` back
  // to 0 and spoil the sequence of delays.
  h.net.down = 1
  const tries: number[] = []
  main.addHubView('Login', {}, event => {
    if (event === 'NTError') tries.push(h.tqz.now())
  })
  main.startLogin()
  h.advance(HOUR)
  // Each wait is the gap to the previous failure, rounded to half seconds: 10,040 ms gives
  // round(20.08) / 2 = 10.
  const waits = tries.slice(1).map((time, i) => Math.round((time - tries[i]!) / 500) / 2)
  // `retryLater` counts the failure before it picks the delay. Failure 1 waits 0.5 s, failures 2
  // to 4 wait 2 s, 5 to 19 wait 10 s (15 times), and from the 20th on it is 30 s.
  expect(waits.slice(0, 20)).toEqual([0.5, 2, 2, 2, ...Array(15).fill(10), 30])
  expect(waits.at(-1)).toBe(30)
  h.net.down = 0
  await h.live(() => main.loginOK)

  // The next outage begins with the shortest delay again, not with 30 s.
  const told = heard(main)
  const lostAt = h.tqz.now()
  h.net.drop()
  h.advance(100)
  // 100 ms is less than the shortest delay of 0.5 s, so no reconnect has added an event yet.
  expect(told).toEqual(['NTOffline'])
  h.until(() => main.dataLink?.state !== tcpDataLink.IDLE, 60_000)
  // The link that came up has reset `ntRetry`, so this loss counts as failure 1 and waits 0.5 s.
  // With the old count the wait would be 30 s.
  expect(h.tqz.now() - lostAt).toBeLessThan(1000)
})

test.each([1, 2])(
  'links cut at any moment (%i): the login is finished, each request ends once',
  async seed => {
    const { h, main } = await testPlayer(server, { seed: 1000 + seed })
    const random = new h.tqz.TQZRandom(seed)
    const ends: number[] = []
    main.startLogin()
    for (let cut = 0; cut < 12; cut++) {
      // Picks a cut 0 to 899 ms ahead, so that it can fall into different stages of the login.
      const until = h.tqz.now() + (random.getValue() % 900)
      await h.live(() => h.tqz.now() >= until)
      // `push` returns the new length, so the first question gets index 1 - 1 = 0. Each callback
      // counts up its own entry.
      const question = ends.push(0) - 1
      // Before the first login is finished, `ask` calls back at once with null. That counts as an
      // end too.
      main.ask('FindUser', { targetId: '1001' }, 10, () => ends[question]!++, main)
      // Cuts 0, 3, 6 and 9 drop the link right after the request; the others first let 0 to 3
      // ticks pass.
      if (cut % 3) h.tick(random.getValue() % 4)
      h.net.drop()
    }
    await h.live(() => main.mode === 5 && ends.every(Boolean))
    // 1000 ticks are over 16 s at 60 a second, longer than the 10 s limit of the requests. A late
    // timeout that called back a second time would show up as a 2.
    h.tick(1000)
    expect(ends).toEqual(ends.map(() => 1))
    // A last request shows that the link still works after all the cuts; "-" stands for a refusal
    // or no reply.
    let name = ''
    main.ask(
      'FindUser',
      { targetId: '1001' },
      10,
      reply => (name = reply?.code === 0 ? reply.userName : '-'),
      main,
    )
    await h.live(() => name)
    expect(name).not.toBe('-')
  },
)

test('a login in another window ends the session here, even when this one was offline', async () => {
  const storage = new Store()
  const here = await onlinePlayer(server, { storage })
  // The shared storage makes the second window log in as the same guest, which ends the session of
  // the first.
  const there = await onlinePlayer(server, { storage })
  expect(there.main.userId).toBe(here.main.userId)
  await here.h.live(() => isTold(here.h))
  // At the guest's tap his page starts again, and has not logged in yet.
  here.h.page.appEnv.dlgInfo.closeDlg()
  here.h.tick(30)
  expect(here.h.page.appEnv.data.main.loginOK).toBe(0)

  const told = heard(there.main)
  // This window misses the other one's login while it is offline. It learns of it when it
  // reconnects and its token is refused.
  there.h.net.drop()
  there.h.net.down = 1
  const main = here.h.page.appEnv.data.main
  main.startLogin()
  await here.h.live(() => main.loginOK)
  there.h.net.down = 0
  await there.h.live(() => told.includes('LoginError'))
  // The session is over, not just interrupted: `loginOK` stays 1 during a mere outage, and a link
  // waiting for its retry would still be there.
  expect([there.main.loginOK, there.main.dataLink]).toEqual([0, null])
  // The login that both windows share is still saved, and a tap starts this one anew.
  expect(main.db.read('login')).toMatchObject({ userToken: main.userToken })
  there.h.page.appEnv.dlgInfo.closeDlg()
  there.h.tick(30)
  expect(there.h.page.appEnv.data.main).not.toBe(there.main)
})

test.each([
  ['whose password was changed elsewhere has to give it', { pswdMD5: '0'.repeat(32) }, [0, 0]],
  ['whom the server has forgotten starts next as a guest', { userId: '999999' }, [1, 1]],
])('a member %s, and is told', async (_, saved, next) => {
  const { h, main } = await member()
  // The changed fields go to storage, and the restart makes the new page read them as its account.
  Object.assign(main, { isGuest: 0, ...saved }).saveLoginInfo()
  h.restart()
  const told = heard(h.page.appEnv.data.main)
  h.page.appEnv.data.main.startLogin()
  await waitInRealTime(h, () => told.includes('LoginError'))
  h.restart()
  const again = h.page.appEnv.data.main
  // `isLogin` is 1 for any guest, hence [1, 1]. A member needs an id, a token and a login time, so
  // [0, 0] is a member who cannot log in without a password.
  expect([again.isGuest, again.isLogin()]).toEqual(next)
})

test.each([
  ['returning to the game, whatever the clock says,', (h: Headless) => h.sleep(-2 * HOUR)],
  ['a touch', (h: Headless) => h.tap(375, 667)],
])('%s reconnects at once', async (_, act) => {
  const { h, main } = await onlinePlayer(server)
  h.net.down = 1
  h.net.drop()
  // The first 19 waits add up to 0.5 + 3 × 2 + 15 × 10 = 156.5 s, so after 300 s the player is in
  // the 30 s waits.
  h.advance(300_000)
  h.net.down = 0
  act(h)
  // `loginOK` proves nothing here, as it stays 1 while the link is down. The state of the link and
  // the mode are checked instead.
  await h.live(() => main.dataLink?.state === 2 && main.mode === 5, 15_000)
})

test.each([
  ['does not answer is asked again at the next touch', null, 1],
  ['has refused is left alone for a while', CODE.serverError, 0],
])('a server that %s', async (_, code, more) => {
  const { h, main } = await testPlayer(null)
  const told = heard(main)
  let asked = 0
  // Stands in for the server and counts the requests. With a code it refuses, echoing the `reqId`
  // of the request; without one it stays silent.
  h.net.serve = (_, [, request], send) => {
    asked++
    if (code) send(1, (request as { reqId: string }).reqId, { code, info: '' })
  }
  main.startLogin()
  h.until(() => told.includes('NTError'), 15_000)
  h.tap(375, 667)
  h.tick(5)
  // The touch asks for a retry, which a waiting reconnect obeys unless the server has refused: 1 +
  // 1 = 2 requests after silence, 1 + 0 = 1 after a refusal.
  expect(asked).toBe(1 + more)
})

test('a new player for whom the server has no room yet is told so once, never over a game, and gets in later', async () => {
  const full = await testServer({ guestsPerHour: 1 })
  // This first guest uses up the one place of the hour. His harness is kept to move the time on
  // later.
  const { h: clock } = await onlinePlayer(full)
  const { h, main } = await testPlayer(full, { more: scripts, properties: { Language: 'EN' } })
  await h.live(() => isTold(h))
  const { appEnv } = h.page
  expect(appEnv.dlgInfo.uiBox.requireItem('TxtInfo').getText()).toMatch(/^There are too many new players/)
  appEnv.closePmt()
  const told = heard(main)
  const refusedAgain = async () => {
    // Emptied in place, because the listener goes on pushing into this very array. The wait then
    // needs a fresh refusal.
    told.length = 0
    await h.live(() => told.includes('AccountError'), 20_000)
    return [isTold(h), main.loginOK]
  }
  expect(await refusedAgain()).toEqual([false, 0])
  appEnv.openGame('8Ball_Offline', {})
  await h.live(() => appEnv.stack.isPlaying && !appEnv.curPmt)
  h.sleep(1000)
  // The earlier refusal came with no game open; this one comes during a game, and neither may
  // bring the prompt back.
  expect(await refusedAgain()).toEqual([false, 0])
  clock.sleep(HOUR)
  await h.live(() => main.loginOK)
  // `afterAll` closes the shared server, so a test with its own has to close it.
  await full.close()
})

test('wrong credentials leave the guest logged in', async () => {
  const { h, main } = await onlinePlayer(server)
  const { userId } = main
  const told = heard(main)
  main.fullLogin({ loginId: '1', pswdMD5: h.tqz.md5('wrong') })
  await h.live(() => told.includes('AccountError'))
  expect([main.userId, main.isGuest, main.pswdMD5]).toEqual([userId, 1, ''])
  // The guest plays on.
  await h.live(() => main.loginOK && main.mode === 5)
  expect(main.userId).toBe(userId)
})

/** A member with the password "geheim", and what another player types to log in as him. */
async function member() {
  const { h, main } = await onlinePlayer(server)
  const pswdMD5 = h.tqz.md5('geheim')
  const who = { userName: 'Eve', gender: 'F', birthday: '', inviteCode: '' } as const
  let isDone = false
  main.ask('GuestReg', { ...who, pswdMD5 }, 10, () => (isDone = true), main)
  await waitInRealTime(h, () => isDone)
  return { h, main, typed: { loginId: main.userId!, pswdMD5 } }
}

test('a typed login ends when the player leaves the form, and else loads the page anew', async () => {
  const { typed } = await member()
  const { h, main } = await onlinePlayer(server)
  const { userId } = main
  main.fullLogin(typed)
  // Two ticks let the typed login get under way, so that leaving the form interrupts it.
  h.tick(2)
  main.leaveLoginForm()
  await waitInRealTime(h, () => main.mode === 5)
  expect(main.userId).toBe(userId)

  const { page } = h
  main.fullLogin(typed)
  // Success shows as a new page object, so the old one is kept for comparison and `main` is read
  // anew below.
  await waitInRealTime(h, () => h.page !== page)
  expect(h.page.appEnv.data.main.userId).toBe(typed.loginId)
})

test('a member whom the server has lost, and who has to give his password, starts next as a guest', async () => {
  const emptied = await testServer()
  const { h, main, typed } = await member()
  Object.assign(main, { isGuest: 0, userToken: '' }).saveLoginInfo()
  // The storage of the member meets a server that has never known him.
  const { h: here, main: again } = await testPlayer(emptied, { storage: h.storage })
  const told = heard(again)
  again.fullLogin(typed)
  await here.live(() => told.includes('AccountError'))
  here.restart()
  expect(here.page.appEnv.data.main.isGuest).toBe(1)
  await emptied.close()
})

test('after five wrong passwords the player is told to wait', async () => {
  const { typed } = await member()
  const { h, main } = await onlinePlayer(server)
  const codes: number[] = []
  main.addHubView('Login', h, (event, record) => {
    if (event === 'AccountError') codes.push(record.code)
  })
  for (let tries = 1; tries <= 6; tries++) {
    main.fullLogin({ ...typed, pswdMD5: h.tqz.md5('falsch') })
    // Waiting for each refusal keeps the tries apart, since a new `fullLogin` could otherwise
    // overtake the last one.
    await waitInRealTime(h, () => codes.length === tries)
  }
  expect(codes).toEqual([...Array(5).fill(-2), CODE.rateLimited])
})

test('a registered player proves his password, and after a logout has to give it', async () => {
  const { h, main, typed } = await member()
  main.OnRegisterVO(typed)
  let answer = ''
  // This takes the password itself and hashes it, while `fullLogin` expects the digest.
  main.NT_CheckLogin(main.userId!, 'falsch', (result, reply) => (answer = `${result} ${reply?.code}`), main)
  await waitInRealTime(h, () => answer)
  expect(answer).toBe('NTError -2')

  h.restart()
  const again = h.page.appEnv.data.main
  again.startLogin()
  await waitInRealTime(h, () => again.loginOK)
  expect([again.isGuest, again.userId]).toEqual([0, main.userId])
  // The logout clears the digest and the token and saves that before it calls `restart`, so the
  // new page finds a member without either.
  again.logout(h.page.appEnv.restart, h.page.appEnv)
  await h.live(() => h.page.appEnv.data.main !== again)
  const third = h.page.appEnv.data.main
  const told = heard(third)
  third.startLogin()
  // The event is there as soon as `startLogin` returns; nothing is awaited in between.
  expect(told).toEqual(['NeedPassword'])
  third.fullLogin(typed)
  await waitInRealTime(h, () => third.loginOK)
})

test('a guest who never heard that he is registered goes on logging in', async () => {
  const { h, main } = await member()
  // The first round starts from a login still saved as a guest's, the second from what the first
  // round has saved.
  for (let start = 0; start < 2; start++) {
    h.restart()
    const again = h.page.appEnv.data.main
    again.startLogin()
    await waitInRealTime(h, () => again.loginOK)
    expect([again.isGuest, again.userId]).toEqual([0, main.userId])
  }
})

test('an update finds nothing to fetch, or no server, and either way the player can log in', async () => {
  const { h, main } = await onlinePlayer(server)
  const told = heard(main)
  main.startHotSvn()
  await h.live(() => told.includes('LoginDone'))
  expect(told.slice(0, 2)).toEqual(['StartHotSvn', 'NotHaveHotSvn'])
  h.net.down = 1
  // The "LoginDone" of the first update must go, or the last wait of this test would end at once.
  told.length = 0
  main.startHotSvn()
  await h.live(() => told.includes('NTError'))
  h.net.down = 0
  main.startLogin()
  await h.live(() => told.includes('LoginDone'))
})

test('a guest whom the server has forgotten gets a new account and a restart, and keeps his stars', async () => {
  const { h, main } = await onlinePlayer(server)
  const storage = new Store()
  const login = h.storage.read('records', 'QEV', 'login') as string
  // Only the id in the saved login changes. The server then meets an account it does not know.
  storage.write('records', 'QEV', 'login', login.replaceAll(main.userId!, '99'))
  const again = await testPlayer(server, { storage })
  const first = again.h.page
  expect(again.main.userId).toBe('99')
  // A story record under the old id, to see whether it moves to the new account.
  again.data.offlineGame.db.write('Story_ZellLife', { userId: '99' })
  again.main.startLogin()
  await again.h.live(() => again.h.page !== first)
  const { main: reborn, offlineGame } = again.h.page.appEnv.data
  // Compared as numbers, because as strings "1000" would sort before "999".
  expect(Number(reborn.userId)).toBeGreaterThan(Number(main.userId))
  expect(offlineGame.db.read('Story_ZellLife')).toEqual({ userId: reborn.userId })
})
