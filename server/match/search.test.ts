/*
 * Plays whole searches for an opponent against a test server, to check who is paired with whom,
 * when a bot steps in, and what leaving or winning a match costs or brings. Players start a search
 * on a link and then poll, and a match can exist before one of its two players has heard of it;
 * many of the cases turn on that gap. The server, its clock and its queue of seekers are shared by
 * nearly all tests, and time is moved by hand. A test that leaves somebody searching therefore
 * ends with `CancelSeek` or closes the link, or the next test could be paired with him.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { ServerContext } from '../context.ts'
import { player, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { end, inRoom, later, searching, stroke, table } from '../room/fixture.ts'
import { HOUR, SECOND } from '../time.ts'
import { Search } from './search.ts'

let server: TestServer
beforeAll(async () => {
  // With this random number, the player who finds the other one breaks.
  server = await testServer({ randomInt: () => 1 })
})
afterAll(() => server.close())

/** Two players who are paired: the second one has found the first, who has not been told yet. */
async function found(name: string) {
  const [a, b] = [await player(server, `${name} a`), await player(server, `${name} b`)]
  const [x, y] = [await searching(server, a), await searching(server, b)]
  // The order matters: `a` is waiting already when `b` polls, so `b` is the one who finds. `x` is
  // deliberately not polled here; a test that needs `a` to know of the match does that itself.
  await x.start()
  await y.start()
  const { gameId } = (await y.poll(0)).game
  const match = () => b.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })
  return { a, b, x, y, gameId, match }
}

test('a bot cannot be beaten sooner than a search brings one, nor two at once', async () => {
  const { b, x, y, gameId } = await found('farm')
  await x.link.ask('CancelSeek')
  await x.start()
  await y.start()
  const second = (await y.poll(0)).game.gameId
  // Both matches have now lost their first player before he heard of them, so a bot takes his
  // place in each.
  await x.link.ask('CancelSeek')

  const win = end(0, b.id, table(8), { gameEnd: 1, winner: b.id })
  const [one, two] = [await inRoom(server, b, gameId), await inRoom(server, b, second)]
  expect(one.match).toMatchObject({ bot: 1, users: [b.id, expect.any(String)] })
  const codes = []
  for (const room of [one, two]) await room.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke })
  // The clock stands at 1, 8, 9, 17 and 18 s after these steps. The first win counts at 9 s, and
  // the second only 9 s after that, at 18 s. The first match is asked first each time, so at 9 s
  // it uses up the time and the other is still refused with -6. Repeating a win that was accepted
  // gives 0 again.
  for (const wait of [1, 7, 1, 8, 1]) {
    server.clock.now += wait * SECOND
    const { code } = await one.ask('IXOGameEndRound', win)
    codes.push([code, (await two.ask('IXOGameEndRound', win)).code])
  }
  expect(codes).toEqual([
    [-6, -6],
    [-6, -6],
    [0, -6],
    [0, -6],
    [0, 0],
  ])
})

test('whoever gives up to a player, he wins stakes no faster than by playing', async () => {
  const chips = []
  let winner: TestPlayer | undefined
  // The surrenders come at 0, 1 and 10 s. The first brings 100 chips, the one a second later none,
  // and the third 100 again. Each loser is a new player while the winner stays the same, so only
  // the winner's own pace can hold the chips back.
  for (const wait of [0, 1, 9]) {
    server.clock.now += wait * SECOND
    const loser = await player(server, `gives up ${wait}`)
    winner ??= await player(server, 'gathers')
    const [x, y] = [await searching(server, loser), await searching(server, winner)]
    await x.start()
    await y.start()
    const { gameId } = (await y.poll(0)).game
    // The loser has to hear of the match first, since leaving an untold one costs him nothing.
    await x.poll(0)
    await (await inRoom(server, loser, gameId)).ask('IXOGameForceEnd', { reason: 'SURRENDER' })
    chips.push((await winner.ask('LoginIXO', { ixo: 'Pool' })).chip)
  }
  expect(chips).toEqual([1100, 1100, 1200])
})

test('no round ends sooner after the match was made than a stroke takes', async () => {
  const { a, b, x, gameId } = await found('fast')
  await x.poll(0)
  const room = await inRoom(server, b, gameId)
  await room.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke })
  // Each log entry gets a time of its own, so their times run ahead of the clock.
  for (let i = 0; i < 50; i++) await a.ask(i % 2 ? 'DelLike' : 'AddLike', { targetId: b.id })
  const win = end(0, b.id, table(8), { gameEnd: 1, winner: b.id })
  // The server's clock has not moved since the match was made, so the win must be refused even
  // though the log times have.
  expect((await room.ask('IXOGameEndRound', win)).code).toBe(-6)
})

test('who leaves a match that he has not heard of loses nothing, and nobody can tell him how it began', async () => {
  const { a, b, x, y, gameId, match } = await found('untold')
  const friend = await player(server, 'watches')
  const room = await inRoom(server, b, gameId)
  await room.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke })
  server.clock.now += 3 * SECOND
  expect((await room.ask('IXOGameEndRound', end(0, b.id, table(1)))).code).toBe(0)
  expect((await inRoom(server, friend, gameId)).match.code).toBe(-1)
  // The whole list is searched as text, so the player's id may not turn up in any field of a
  // running game.
  const { scan } = await (await searching(server, friend)).link.ask('Scan')
  expect(JSON.stringify(scan.games)).not.toContain(b.id)
  for (const who of [a, friend]) {
    expect((await who.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).code).toBe(-1)
    expect((await who.ask('GetUserIXOInfo', { ixo: 'Pool', targetId: b.id })).session).toEqual([])
  }
  expect((await a.ask('LoginIXO', { ixo: 'Pool' })).session).toEqual([])
  await x.link.ask('CancelSeek')
  // The round that was already played does not count: the match is a draw, and the stake is back.
  expect(await match()).toMatchObject({ winner: 'DRAW', curChipNum: 1000 })
  expect(await a.ask('LoginIXO', { ixo: 'Pool' })).toMatchObject({ chip: 1000, lose: 0 })
  // After spoiling a match like that, the player cannot spoil the next one right away.
  await x.start()
  await y.start()
  expect((await y.poll(0)).code).toBe(1)
  for (const { link } of [x, y]) await link.ask('CancelSeek')
})

test('a player hears of a change in his lobby when he may know of his match', async () => {
  const { a, x, gameId } = await found('told')
  // These two pushes come before the poll. They are taken first, so that neither is mistaken for
  // the one that the poll causes.
  for (const _ of ['login', 'stake']) await a.push('IXOPool')
  await x.poll(0)
  await a.push('IXOPool')
  expect((await a.ask('LoginIXO', { ixo: 'Pool' })).session).toMatchObject([{ gameId }])
})

test('a search ends with its login, and with a new link of its player', async () => {
  const [a, b, c] = await Promise.all(['leaves', 'follows', 'seeks'].map(name => player(server, name)))
  const [x, y] = [await searching(server, a), await searching(server, c)]
  await x.start()
  // The same link now belongs to another player, so the search begun under the first login must
  // not be found.
  await x.link.ask('Login', { userId: b.id, token: b.token, photo: '', geoPos: null })
  await y.start()
  expect((await y.poll(0)).code).toBe(1)
  await x.start()
  // A paused client never reads the server's close frame, so the search has to end without his
  // help when the new link logs in.
  x.link.socket.pause()
  await searching(server, b)
  expect((await y.poll(0)).code).toBe(1)
  await y.link.ask('CancelSeek')
})

test('nobody loses before he has heard of his match, nor searches for nothing', async () => {
  const { a, b, x, y, gameId, match } = await found('at once')
  const room = await inRoom(server, b, gameId)
  await room.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke })
  server.clock.now += 3 * SECOND
  const win = end(0, b.id, table(8), { gameEnd: 1, winner: b.id })
  expect((await room.ask('IXOGameEndRound', win)).code).toBe(0)
  expect(await match()).toMatchObject({ winner: 'DRAW' })
  expect(await a.ask('LoginIXO', { ixo: 'Pool' })).toMatchObject({ chip: 1000, lose: 0 })
  // The first player is still in the queue, and the second one cannot spoil another player's match right away.
  expect((await x.poll(0)).code).toBe(1)
  await y.start()
  expect((await y.poll(0)).code).toBe(1)
  for (const { link } of [x, y]) await link.ask('CancelSeek')
})

test('who leaves his matches open does not get hundreds of them', async () => {
  const { link, start, poll } = await searching(server, await player(server, 'collects'))
  const codes = []
  for (let i = 0; i < 4; i++) {
    codes.push(await start())
    server.clock.now += 9 * SECOND
    // After 9 s the poll brings a match, which is then left open. Three of them reach
    // `limits.liveMatches`, so the fourth start is refused with -93.
    await poll(4)
  }
  expect(codes).toEqual([0, 0, 0, -93])
  link.close()
})

test('who leaves matches does so at each address where he has links', () => {
  const countFor = vi.fn()
  // Only what `countLeaving` needs is faked, so this test runs without the shared server. The
  // second argument of `countFor` is the key that is counted.
  const context = { now: () => 0, linksOf: () => [{ ip: '10.0.0.1' }, { ip: '10.0.0.2' }], countFor }
  new Search(context as unknown as ServerContext).countLeaving('leaver', false)
  expect(countFor.mock.calls.map(([, name]) => name)).toEqual(['leaver', '10.0.0.1', '10.0.0.2'])
})

test.each([-HOUR, 95 * SECOND])('no search is affected by a clock that jumps: %i ms', async jump => {
  const { link, start, poll } = await searching(server, await player(server, `jump ${jump}`))
  await start()
  // The clock jumps an hour back or 95 s ahead during the search. Neither may bring the match
  // early or put it off.
  server.clock.wrongBy = jump
  await later(server, SECOND)
  expect((await poll(4)).code).toBe(1)
  server.clock.now += 8 * SECOND
  expect((await poll(4)).code).toBe(0)
  // Later tests use the same clock, so the error must not outlast this one.
  server.clock.wrongBy = 0
  link.close()
})

test('who does not ask for the match that he has is replaced, whatever else he asks', async () => {
  const { x, match } = await found('silent')
  // These requests show that the link is alive, but none is a poll. After 12 s of them the player
  // is replaced by a bot.
  for (let i = 0; i < 3; i++) {
    server.clock.now += 4 * SECOND
    await x.link.ask('PickPlayer', { oppId: '7' })
  }
  await expect.poll(match).toMatchObject({ bot: 1 })
})

// Distance is measured between fields of the map. The first pair shares one and is found even with
// a limit of 10; the second lies on either side of 8.025 and is not found even with 100.
test.each([
  ['3 km apart in one field of the map', [8.01, 50.01], [8.02, 49.99], 10, 0],
  ['a metre apart in two', [8.02499, 50], [8.02501, 50], 100, 1],
])('a search near by knows places only as others see them: %s', async (name, here, there, maxDis, code) => {
  const seekers = [here, there].map(async (place, i) =>
    searching(server, await player(server, `${name} ${i}`), place),
  )
  // Both searches must have started before the second player polls, or code 1 would prove nothing.
  for (const { start } of await Promise.all(seekers)) await start()
  const [x, y] = await Promise.all(seekers)
  expect((await y.poll(0, maxDis)).code).toBe(code)
  for (const { link } of [x, y]) await link.ask('CancelSeek')
})
