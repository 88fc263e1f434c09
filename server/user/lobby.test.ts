/*
 * Plays the lobby's invitations through a test server: players from the fixture send requests, and
 * the tests compare reply codes, pushes and the gems in the LoginIXO reply. One server serves the
 * whole file, so each test makes players under names of its own, and a clock moved forward by one
 * test stays there for the next. The expected sums rest on a new player having 20 gems: a bid of 3
 * leaves the inviter 17, and the player who accepts it has 23.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { player, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { Matches } from '../store/matches.ts'
import { DAY } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

const rule = (mode: string) => ({ mode, aimAid: 2, uiIXO: 'Pool' })
const invite = async (from: TestPlayer, to: string, mode = '8Ball', bidGem = 0) =>
  (await from.ask('InviteIXO', { ixo: 'Pool', to, text: "Let's play a game?", rule: rule(mode), bidGem }))
    .code
const lobby = (who: TestPlayer) => who.ask('LoginIXO', { ixo: 'Pool', clientInfo: {} })

test('an invitation becomes a game in which the invited player breaks', async () => {
  const a = await player(server, 'invite a')
  const b = await player(server, 'invite b')
  expect(await invite(a, b.id, '8Ball', 3)).toBe(0)
  await b.push('IXOPool')
  // The bid leaves the inviter's gems when he invites, not when the other accepts: 20 - 3 = 17
  // while the invitation is still open.
  expect(await lobby(a)).toMatchObject({ gem: 17, outInvite: [{ frm: a.id, to: b.id, bidChip: 3 }] })
  expect(await lobby(b)).toMatchObject({
    acstInvite: [{ frm: a.id, mode: '8Ball', rule: rule('8Ball') }],
    bdyInvite: [],
  })

  const accepted = await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })
  expect(accepted).toMatchObject({ code: 0, frm: a.id })
  // Accepting deletes the invitation, so the same request finds none the second time and can
  // neither start another game nor pay the bid again.
  expect(await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })).toMatchObject({ code: -3, frm: a.id })
  expect(await lobby(b)).toMatchObject({
    gem: 23,
    acstInvite: [],
    session: [{ gameId: accepted.gameId, curUser: b.id, opponent: a.id, round: 0, mode: '8Ball' }],
  })
  // The invited player stands first in users. An endTime of 0 marks a running game, which is why
  // the request to delete it from the finished ones gets -1 below.
  const game = await a.ask('GetIXOGameInfo', { ixo: 'Pool', gameId: accepted.gameId })
  expect(game).toMatchObject({
    users: [b.id, a.id],
    fastGame: 0,
    gameSvr: server.addr('room'),
    winner: '',
    endTime: 0,
  })
  expect(await a.ask('DelIXOOverGame', { ixo: 'Pool', gameId: accepted.gameId })).toMatchObject({ code: -1 })
  expect(await a.ask('GetIXOGameInfo', { ixo: 'Pool', gameId: 'x' })).toMatchObject({ code: -1 })

  // Both chats have a line about the accepted invitation, and the two players are no strangers any more.
  for (const who of [a, b]) {
    const { msg } = await who.ask('GetChat', { time: 0, acstTime: 0 })
    expect(msg.map((line: { gameMsg: string }) => line.gameMsg)).toContain('AcceptInvite')
  }
})

test('invitations are refused with the codes that the chat screen knows', async () => {
  const [a, b, c] = await Promise.all(['a', 'b', 'c'].map(name => player(server, `codes ${name}`)))
  await c.ask('AddBlock', { targetId: a.id })
  // An unknown id and a player who has blocked the inviter give the same code, so the inviter
  // cannot tell from it that he is blocked.
  expect(await invite(a, '7')).toBe(-5)
  expect(await invite(a, c.id)).toBe(-5)
  expect(await invite(a, a.id)).toBe(-1)
  expect(await invite(a, '1001')).toBe(-1)
  expect(await invite(a, b.id, '8Ball', 21)).toBe(-1)
  // From here on the code depends on what is open between the two. With a's 8Ball invitation
  // waiting, b gets -9 for inviting a to the same mode, but -6 for another mode. Once b has
  // accepted, the running 8Ball game gives -8.
  expect(await invite(a, b.id)).toBe(0)
  expect(await invite(a, b.id, '9Ball')).toBe(-6)
  expect(await invite(b, a.id)).toBe(-9)
  expect(await invite(b, a.id, '9Ball')).toBe(-6)
  await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })
  expect(await invite(b, a.id)).toBe(-8)

  // Twenty invitations fill b's list, so the 21st player is refused until he bids the 5 gems named
  // in minGem. That is his first open invitation; 19 more make 20, and the next one fails on his
  // own limit with -2.
  const crowd = await Promise.all(Array.from({ length: 21 }, (_, i) => player(server, `crowd ${i}`)))
  for (const one of crowd.slice(0, 20)) expect(await invite(one, b.id)).toBe(0)
  expect(
    await crowd[20].ask('InviteIXO', { ixo: 'Pool', to: b.id, text: '', rule: rule('Snk') }),
  ).toMatchObject({ code: -3, minGem: 5 })
  expect(await invite(crowd[20], b.id, 'Snk', 5)).toBe(0)
  for (const one of crowd.slice(0, 19)) await invite(crowd[20], one.id)
  expect(await invite(crowd[20], crowd[19].id)).toBe(-2)
})

test('a bid comes back when the invitation ends without a game', async () => {
  const [a, b, c, d] = await Promise.all(['a', 'b', 'c', 'd'].map(name => player(server, `bid ${name}`)))
  // Three bids of 2 take 20 down to 14. One rejection and one cancellation bring back 4, and the
  // third bid stays out until its invitation expires.
  for (const to of [b, c, d]) expect(await invite(a, to.id, '8Ball', 2)).toBe(0)
  expect((await lobby(a)).gem).toBe(14)
  expect((await b.ask('RejectIXOInvite', { ixo: 'Pool', frm: a.id })).code).toBe(0)
  expect((await a.ask('CancelIXOInvite', { ixo: 'Pool', to: c.id })).code).toBe(0)
  expect((await a.ask('CancelIXOInvite', { ixo: 'Pool', to: c.id })).code).toBe(-3)
  expect((await lobby(a)).gem).toBe(18)
  // Earlier invitations pushed the same unit, so the list is emptied first. Otherwise the wait
  // below could end on an old push, before the expired invitation is gone.
  a.link.pushes.length = 0
  server.clock.now += 8 * DAY
  await a.push('IXOPool')
  expect(await lobby(a)).toMatchObject({ gem: 20, outInvite: [] })
})

test('a flood of invitations does not make the lobby unreadable', async () => {
  const star = await player(server, 'star')
  const rule = { mode: 'Snk', aimAid: 2, uiIXO: 'Pool' } as const
  // The spy serves two ends: its first call, caused by the lobby request, gives access to the
  // server's own store, and its second result shows how many rows the later request read.
  const read = vi.spyOn(Matches.prototype, 'invitesTo')
  await lobby(star)
  const [matches] = read.mock.contexts as Matches[]
  // Writing to the store directly passes by the limits of InviteIXO. The times run from 0 to 1001,
  // so the newest 1000 invitations are those from 2 to 1001.
  matches.sql.write(() => {
    for (let time = 0; time < 1002; time++)
      matches.addInvite({ from: `7${time}`, to: star.id, rule, text: '', bid: 5, time })
  })
  const { acstInvite } = await star.ask('LoginIXO', { ixo: 'Pool' })
  expect([acstInvite.length, acstInvite[0].time, acstInvite[999].time]).toEqual([1000, 2, 1001])
  // No more invitations than that are read from the database.
  expect(read.mock.results[1].value).toHaveLength(1000)
})

test('a player gets 100 gems a day from others, by bids and gifts together', async () => {
  const [rich, giver] = [await player(server, 'rich'), await player(server, 'giver')]
  // The bids are 15 and five times 20, together 115. After five of them the rich player has earned
  // 95, so he gets 5 of the last 20 and its bidder gets 15 back. That makes 20 + 100 = 120.
  for (let i = 0; i < 6; i++) {
    const guest = await player(server, `bidder ${i}`)
    await invite(guest, rich.id, 'Snk', i ? 20 : 15)
    await rich.ask('AcceptIXOInvite', { ixo: 'Pool', frm: guest.id })
    expect((await lobby(guest)).gem).toBe([5, 0, 0, 0, 0, 15][i])
  }
  expect((await lobby(rich)).gem).toBe(120)
  await giver.ask('GuestReg', { userName: 'A', gender: 'M', pswdMD5: 'a'.repeat(32) })
  const give = async () =>
    (await giver.ask('PostGift', { to: rich.id, text: '', rewards: [{ type: 'gem', num: 1 }] })).code
  expect(await give()).toBe(-4)
  server.clock.now += DAY
  expect(await give()).toBe(0)
})

test('a blocked player learns of no game and answers no invitation of who has blocked him', async () => {
  const [a, b, c] = await Promise.all(['a', 'b', 'c'].map(name => player(server, `hides ${name}`)))
  await invite(a, b.id)
  await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })
  await invite(a, c.id, 'Snk')
  await invite(c, b.id, 'Snk')
  expect(await invite(a, b.id, '9Ball', 5)).toBe(0)
  const seen = async (who: TestPlayer, targetId: string) => {
    const { session, outInvite, acstInvite } = await who.ask('GetUserIXOInfo', { targetId, ixo: 'Pool' })
    return [session.length, outInvite.length, acstInvite.length]
  }
  // The counts are games, sent invitations and received ones. a has invited both c and b, and b
  // has invitations from both a and c.
  expect([await seen(c, a.id), await seen(c, b.id)]).toEqual([
    [1, 2, 0],
    [1, 0, 2],
  ])
  await a.ask('AddBlock', { targetId: c.id })
  await a.ask('AddBlock', { targetId: b.id })
  // The one invitation that c still sees at b is his own. The game of a and b is hidden from him
  // at both players, because a has blocked him.
  expect([await seen(c, a.id), await seen(c, b.id)]).toEqual([
    [0, 0, 0],
    [0, 0, 1],
  ])
  // Blocking b has ended the open invitation, so there is nothing left to accept and the bid of 5
  // is back with a.
  expect((await b.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })).code).toBe(-3)
  expect((await lobby(a)).gem).toBe(20)
})
