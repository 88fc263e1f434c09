/*
 * Checks what a server does when it cannot store something: no request may half succeed, and a
 * refused one must work once storing is possible again. Each test gets its own server with the
 * database in a temporary folder, and `store` is the very object that this server works with.
 * Through it or its classes, the tests cap the size of the database, let commits throw, or let the
 * quota say no. The first two are answered with -94, the quota with -93.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  type AnyRecord,
  clientInfo,
  player,
  TestLink,
  type TestPlayer,
  type TestServer,
  testServer,
} from './fixture.ts'
import { end, inRoom, invitedMatch, searching, stroke, table } from './room/fixture.ts'
import { sha256 } from './secrets.ts'
import { StorageQuota } from './storageQuota.ts'
import { Store } from './store/index.ts'
import { ACTIVITY } from './store/playerData.ts'
import { DAY, dayOf, HOUR, SECOND } from './time.ts'

let folder: string
let server: TestServer
let store: Store

async function start() {
  // The spy gets hold of the server's store: the first `write` during the start has it as its
  // `this`. It must be in place before the server starts, and it still runs the real method.
  const opened = vi.spyOn(Store.prototype, 'write')
  server = await testServer({ data: folder, sms: 'console' })
  store = opened.mock.contexts[0] as Store
  opened.mockRestore()
}
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'full-'))
  await start()
})
afterEach(async () => {
  await server.close()
  rmSync(folder, { recursive: true })
})

/** Fills the database up to its maximum size, so that not even another reply can be stored. */
function fillDisk() {
  // SQLite does not go below the present size, so 1 means that the file can no longer grow. Partly
  // empty pages still take data, and the loop fills these: it ends only after 100 failures in a
  // row, since one success sets the count back to 0.
  store.sql.get('PRAGMA max_page_count = 1')
  for (let i = 0, refused = 0; refused < 100; i++) {
    try {
      store.write(() => store.replies.add(sha256(`${i}`), server.clock.now, { code: 0 }))
      refused = 0
    } catch {
      refused++
    }
  }
}
const makeRoom = () => store.sql.get('PRAGMA max_page_count = 1000000')

const wealth = async (who: TestPlayer) => {
  const { chip, gem } = await who.ask('LoginIXO', { ixo: 'Pool' })
  return { chip, gem }
}

test('on a full disk nothing is paid, and what was refused succeeds once there is room', async () => {
  const [a, b] = [await player(server, 'a'), await player(server, 'b')]
  const gift = { giftId: (await a.ask('GetGift')).gifts[1]._id }
  const invitation = {
    ixo: 'Pool',
    to: b.id,
    text: '',
    rule: { mode: 'Snk', aimAid: 2, uiIXO: 'Pool' },
    bidGem: 7,
  }
  const [x, y] = [await searching(server, a), await searching(server, b)]
  await x.start()
  await y.start()
  const { gameId, users } = (await y.poll(0)).game
  await x.poll(0)
  server.clock.now += SECOND
  const [first, second] = users[0] === a.id ? [a, b] : [b, a]
  const rooms = [await inRoom(server, first, gameId), await inRoom(server, second, gameId)]
  await rooms[0].ask('IXOGameMove', { round: 0, moveId: 0, move: stroke })
  // The 9000 characters keep this result from fitting into a gap that the small replies have left.
  const result = end(0, second.id, { ...table(1), padding: 'x'.repeat(9000) })

  fillDisk()
  const codes = []
  for (let i = 0; i < 10; i++) codes.push((await a.ask('UseGift', gift)).code)
  for (let i = 0; i < 2; i++) codes.push((await a.ask('InviteIXO', invitation)).code)
  for (let i = 0; i < 2; i++) codes.push((await rooms[0].ask('IXOGameEndRound', result)).code)
  expect(new Set(codes)).toEqual(new Set([-94]))
  expect(await wealth(a)).toEqual({ chip: 900, gem: 20 })

  makeRoom()
  expect((await rooms[0].ask('IXOGameEndRound', result)).code).toBe(0)
  expect(await rooms[1].push('NewRound')).toMatchObject({ roundVO: { round: 1 } })
  const { rounds } = await rooms[1].ask('GetIXOGameRound', { round: 0, num: 1 })
  // Exactly one stroke is stored: the refused tries have neither lost it nor added a second one.
  expect(rounds[0].moves).toEqual([{ ...stroke, moveId: 0 }])
  expect((await a.ask('UseGift', gift)).code).toBe(0)
  expect((await a.ask('InviteIXO', invitation)).code).toBe(0)
  await server.close()
  await start()
  // The new server knows only what is in the folder. The step from 20 to 14 gems is what the gift
  // and the bid of 7 make together, so both have reached the disk.
  expect(await wealth(await player(server, 'a'))).toEqual({ chip: 900, gem: 14 })
})

test('a change in memory is taken back when its transaction cannot be committed', async () => {
  const [a, b] = [await player(server, 'a'), await player(server, 'b')]
  // Lets commits fail while one request runs, and expects -94. The request must be answered before
  // the spy is removed, or its commit could still succeed.
  const fails = async (ask: () => Promise<{ code?: number }>) => {
    const full = vi.spyOn(store.sql, 'beforeCommit').mockImplementation(() => {
      throw new Error('the disk is full')
    })
    expect((await ask()).code).toBe(-94)
    full.mockRestore()
  }
  // Sends a request twice, first in vain and then for good, and returns the second answer.
  // Whatever the failed try had left in memory would get in the way of the second.
  const failing = async <T extends { code?: number }>(ask: () => Promise<T>) => {
    await fails(ask)
    return ask()
  }
  // A code that was not sent is not valid, and pushes that nobody got count for no limit.
  const gate = await TestLink.open(server.addr('gate'), 'gate')
  const phone = { userId: a.id, token: a.token, phoneId: '1234567', code: '123456' }
  await fails(() => gate.ask('SendBindPhoneSMSCode', phone))
  // -6 says that no code is known for this number. Had the unsent code stayed in memory, a wrong
  // guess would give -4.
  expect((await gate.ask('BindPhone', phone)).code).toBe(-6)
  for (let i = 0; i < 20; i++) await fails(() => a.ask('AddLike', { targetId: b.id }))
  await a.ask('AddLike', { targetId: b.id })
  await b.push('Bdys')

  // After the failed login, the player's first link still gets the pushes.
  const second = await TestLink.open(server.addr('user'), 'user')
  const login = { userId: b.id, token: b.token }
  await second.ask('Login', login)
  await fails(() => b.ask('Login', { ...login, clientInfo, touchs: ['new'] }))
  const before = b.link.pushes.length
  await a.ask('DelLike', { targetId: b.id })
  await a.ask('AddLike', { targetId: b.id })
  await expect.poll(() => b.link.pushes.length).toBeGreaterThan(before)
  expect(second.pushes).toEqual([])

  // After failed requests both players are still in the queue, at their old positions.
  const [x, y] = [await searching(server, a, [8, 50]), await searching(server, b, [8, 50])]
  const elsewhere = { userId: a.id, token: a.token, photo: '', geoPos: [30, 10.0249] }
  // After an hour, a login stores that the token is still in use, and so needs the disk.
  server.clock.now += HOUR
  await fails(() => x.link.ask('Login', elsewhere))
  await x.start()
  await y.start()
  const { game } = await failing<AnyRecord>(() => y.poll(0, 10))
  expect((await x.poll(0)).game).toEqual(game)

  // A player whose login to the room failed is not in it, and a master view that could not be paid is not free.
  const gameId = await invitedMatch(a, b, '9Ball')
  const watching = await inRoom(server, a, gameId)
  const room = await failing(async () => {
    const { link, match } = await inRoom(server, b, gameId)
    // `fails` looks at `code`, so the room's answer is put onto the link, which the test goes on
    // using.
    return Object.assign(link, { code: match.code })
  })
  expect(await watching.push('UserOnline')).toMatchObject({ userId: b.id })
  const master = { op: 'aimMode', type: 'key', mode: 'Master', time: 1 }
  const moves = [master, master, master, stroke]
  server.clock.now += SECOND
  const nineLess1 = table(1, 10, 11, 12, 13, 14, 15)
  expect((await failing(() => room.ask('IXOGameEndRound', end(0, a.id, nineLess1, { moves })))).code).toBe(0)
  // A new guest has 20 gems, as the first test shows. The 10 that are missing have paid for the
  // master views of the repeated request.
  expect(await wealth(b)).toEqual({ chip: 900, gem: 10 })
  expect((await failing(() => b.ask('Logout'))).code).toBe(0)
})

test('the clean-up goes past what fails, and makes up for it an hour later', async () => {
  const { id } = await player(server, 'a')
  const day = dayOf(server.clock.now)
  // The day is fixed before the clock moves, so this reads the count of the old day, which the
  // clean-up has to remove.
  const counted = () => store.daily.get(id, day, ACTIVITY.login)
  const full = vi.spyOn(store.sql, 'beforeCommit').mockImplementation(() => {
    throw new Error('the disk is full')
  })
  const last = vi.spyOn(store.files, 'releaseUnused')
  server.clock.now += 4 * DAY
  // This call shows that the clean-up got as far as this step although commits fail. The wait of
  // up to 20 seconds is in real time, because only the server's clock was moved.
  await vi.waitFor(() => expect(last).toHaveBeenCalledWith(server.clock.now - DAY), 20_000)
  expect(counted()).toBe(1)
  full.mockRestore()
  server.clock.now += HOUR
  await expect.poll(counted).toBe(0)
})

test('what a player stores counts for his day, and what the day has no room for is refused', async () => {
  const [a, b] = [await player(server, 'a'), await player(server, 'b')]
  const gameId = await invitedMatch(a, b, '8Ball')
  const room = await inRoom(server, b, gameId)
  server.clock.now += SECOND
  const endRound = async () =>
    (await room.ask('IXOGameEndRound', end(0, b.id, table(1), { moves: [stroke] }))).code
  let lines = 0
  const say = async () =>
    (await b.ask('Chat', { seqId: `${lines++}`, type: 'text', text: 'x'.repeat(2000), to: a.id })).code
  const invitation = { ixo: 'Pool', to: b.id, text: '', rule: { mode: 'Snk', aimAid: 2, uiIXO: 'Pool' } }
  // The invitation has to exist before the quota is closed, so that the refusal below is about
  // accepting it.
  await a.ask('InviteIXO', invitation)

  const full = vi.spyOn(StorageQuota.prototype, 'take').mockReturnValue(false)
  expect([await endRound(), await say()]).toEqual([-93, -93])
  expect((await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })).code).toBe(-93)
  expect((await player(server, 'c')).id).not.toBe('')
  full.mockRestore()
  const counted = vi.spyOn(StorageQuota.prototype, 'take')
  expect([await endRound(), await say()]).toEqual([0, 0])
  // This spy only watches. The calls come in the order of the requests, first the round and then
  // the chat line, and the second argument is the number of bytes.
  const [round, line] = counted.mock.calls.map(([, bytes]) => bytes)
  expect(round).toBeGreaterThan(JSON.stringify(table(1)).length)
  // The line is stored in both players' logs.
  expect(line).toBeGreaterThan(4000)
  counted.mockRestore()
})
