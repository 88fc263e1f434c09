/*
 * Plays whole matches against a running test server through the same requests that clients send,
 * and checks the replies, the pushes to the other links and what each player owns afterwards.
 * Small helpers bring two fresh players through search or invitation into a room, and the tests
 * then send moves and ends of rounds. The server and its clock are shared, so time only passes for
 * a match when a test moves the clock, and every test makes its own players. Where the server acts
 * by itself, as when a time limit passes, the tests wait for a push or poll until the effect
 * shows.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import {
  type AnyRecord,
  clientInfo,
  player,
  type TestPlayer,
  type TestServer,
  testServer,
} from '../fixture.ts'
import { Search } from '../match/search.ts'
import { Matches } from '../store/matches.ts'
import { DAY, SECOND } from '../time.ts'
import { end, inRoom, invitedMatch, later, searching, stroke, table } from './fixture.ts'

/**
 * Not a constant, because `restartable` puts another server here for one test. The helpers read
 * the variable at each call, so they reach whichever server is current.
 */
let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

/**
 * Reads the figures from the reply to a login, so each call is a real request and not a silent
 * look into the store. New players have 1000 chips, the number from which the sums in the tests
 * start.
 */
async function wealth(who: TestPlayer) {
  const { chip, gem, win, lose, draw, curWinCombo } = await who.ask('LoginIXO', { ixo: 'Pool', clientInfo })
  return { chip, gem, win, lose, draw, curWinCombo }
}

const seeker = (who: TestPlayer) => searching(server, who)
const enterRoom = (who: TestPlayer, gameId: string) => inRoom(server, who, gameId)

/** Two players in the queue of the same room. */
async function twoSeekers(name: string) {
  // Both searches are open before either player polls, so a test can choose who hears of the match
  // first, or that one of them never does.
  const [a, b] = [await player(server, `${name} a`), await player(server, `${name} b`)]
  const [x, y] = [await seeker(a), await seeker(b)]
  await x.start()
  await y.start()
  return { a, b, x, y }
}

/** Two players in a live match. The first one breaks. */
async function liveMatch(name: string) {
  const { a, b, x, y } = await twoSeekers(name)
  const { game } = await y.poll(0)
  expect((await x.poll(0)).game).toEqual(game)
  // Either seeker can get the first seat, so the players are sorted by seat here. From then on
  // index 0 in `players` and `rooms` is the one who breaks, and index 1 is his opponent.
  const players = game.users[0] === a.id ? [a, b] : [b, a]
  // A round must have lasted long enough for its moves. The room counts the first round from when
  // the match was made, so this second is already available when the players enter.
  server.clock.now += SECOND
  const rooms = [await enterRoom(players[0], game.gameId), await enterRoom(players[1], game.gameId)]
  return { gameId: game.gameId as string, players, rooms }
}

test('a live match runs move by move to its end', async () => {
  const { gameId, players, rooms } = await liveMatch('live')
  const [a, b] = players
  const [first, second] = rooms
  expect(second.match).toMatchObject({
    fastGame: 1,
    chip: 100,
    users: [a.id, b.id],
    onlineFlag: [1, 1],
    round: 0,
  })
  // The stake of 100 is taken when the match is made, not when it is lost: 1000 - 100 = 900.
  expect(await wealth(a)).toMatchObject({ chip: 900 })

  // The moves arrive out of order, twice, and once from the wrong player. The opponent must get each once, in order.
  const aim = (n: number) => ({
    op: 'cueAim',
    type: 'fx',
    time: n * 10,
    angZ: n / 7,
    angY: 0,
    dist: 1,
    cuePos: [0, 0, 0],
  })
  // Move 2 is kept but held back, since 1 is missing. Its second copy finds the place taken and
  // changes nothing. Move 1 then closes the gap, and 1 and 2 are passed on together.
  for (const id of [0, 2, 2, 1])
    await first.ask('IXOGameMove', { round: 0, moveId: id, move: aim(id), gem: 0 })
  // It is not the second player's turn, so this is refused before it is stored, and place 3 stays
  // empty.
  expect((await second.ask('IXOGameMove', { round: 0, moveId: 3, move: aim(9), gem: 0 })).code).toBe(-5)
  // The speed is refused with -6, but an empty move takes place 4, so that the refusal itself
  // leaves no gap.
  expect(
    (await first.ask('IXOGameMove', { round: 0, moveId: 4, move: { ...stroke, speed: [40, 0, 0] }, gem: 0 }))
      .code,
  ).toBe(-6)
  // The stroke is accepted at once, yet the opponent does not see it, because relaying stops at
  // the empty place 3.
  await first.ask('IXOGameMove', { round: 0, moveId: 5, move: stroke, gem: 0 })
  const moves = () => second.link.pushes.filter(push => push.msg === 'GameMove')
  expect(moves().map(push => push.moveVO)).toEqual([aim(0), aim(1), aim(2)])
  // Another move never arrives. After a while it is replaced by an empty one.
  server.clock.now += 4 * SECOND
  // Four seconds are more than the three after which a gap is given up. The first 'none' then
  // stands for move 3, which never came, and the second for the refused move 4.
  await second.link.until('the rest', () => moves().length === 6)
  expect(moves().map(push => push.moveVO.op)).toEqual([
    'cueAim',
    'cueAim',
    'cueAim',
    'none',
    'none',
    'shootCue',
  ])
  expect(moves()[5].moveVO).toEqual(stroke)

  const result = end(0, a.id, table(3), { moveId: 6 })
  expect((await second.ask('IXOGameEndRound', result)).code).toBe(-5)
  expect(await first.ask('IXOGameEndRound', result)).toEqual({ code: 0 })
  // The room is already in round 1, so the end of round 0 is answered as a success before the turn
  // or the table is checked. A client that lost the first reply can therefore repeat it without
  // playing the round twice.
  expect(await first.ask('IXOGameEndRound', result)).toEqual({ code: 0 })
  expect((await second.push('NewRound')).roundVO).toMatchObject({ round: 1, user: a.id, initState: table(3) })
  await second.ask('IXOGameRoundACK', { round: 0 })
  expect(await first.push('RoundACK')).toMatchObject({ round: 0 })

  // A spectator sees the rounds, but cannot play or end the match.
  const watcher = await enterRoom(await player(server, 'watcher'), gameId)
  const { rounds } = await watcher.ask('GetIXOGameRound', { round: 0, num: 5 })
  expect(rounds[0].moves.map((move: AnyRecord) => move.moveId)).toEqual([0, 1, 2, 3, 4, 5])
  // The open round has `curMoves`, where a finished one has `moves`. That is how a client tells
  // them apart.
  expect(rounds[1]).toEqual({ round: 1, user: a.id, isSynced: 0, initState: table(3), curMoves: [] })
  expect((await watcher.ask('IXOGameEndRound', end(1, a.id, table(3)))).code).toBe(-5)
  expect((await watcher.ask('IXOGameForceEnd', { reason: 'SURRENDER' })).code).toBe(-5)

  // Ends of rounds that are impossible.
  const early = end(1, a.id, table(3))
  await first.ask('IXOGameMove', { round: 1, moveId: 0, move: stroke, gem: 0 })
  // The clock has not moved since round 0 ended, so no time has passed in which the stroke could
  // have been played. The same kind of report is judged by its table once a second has gone by.
  expect((await first.ask('IXOGameEndRound', early)).code).toBe(-6)
  server.clock.now += SECOND
  const won = { gameEnd: 1, winner: a.id }
  // A refused end leaves the round open, so all of these can be tried on round 1, which began with
  // ball 3 potted. The first one puts that ball back on the table, the second claims a win with
  // the 8 still there, and the third lets the match go on without the cue ball. Others name
  // somebody outside the match, place a ball far off the table or list ball 0 twice.
  for (const wrong of [
    end(1, a.id, table()),
    end(1, a.id, table(3, 5), won),
    end(1, a.id, table(0, 3)),
    end(1, a.id, table(1, 2, 3, 4, 5, 6, 7, 8, 9, 10), won),
    // The 8 is potted before the player's own group.
    end(1, a.id, table(3, 8), won),
    end(1, '1001', table(3)),
    end(1, a.id, table(3, 8), { gameEnd: 1, winner: '1001' }),
    end(1, a.id, { balls: [{ idx: 0, pos: [1e9, 0, 0] }] }),
    end(1, a.id, { balls: [...table(3).balls, { idx: 0, pos: [0, 0, 0] }] }),
  ]) {
    expect((await first.ask('IXOGameEndRound', wrong)).code).toBe(-6)
  }
  const group = [1, 2, 3, 4, 5, 6, 7]
  // The own group goes down in round 1 and the 8 only in round 2, which makes the win in the next
  // round possible.
  expect((await first.ask('IXOGameEndRound', end(1, a.id, table(...group)))).code).toBe(0)
  await second.ask('IXOGameRoundACK', { round: 1 })
  await first.push('RoundACK')
  await first.ask('IXOGameMove', { round: 2, moveId: 0, move: stroke, gem: 0 })
  server.clock.now += SECOND
  expect((await first.ask('IXOGameEndRound', end(2, a.id, table(...group, 8), won))).code).toBe(0)
  // The winner gets both stakes: 900 + 200 = 1100. The loser stays at 900, since his stake was
  // taken at the start.
  expect(await wealth(a)).toMatchObject({ chip: 1100, win: 1, lose: 0, curWinCombo: 1 })
  expect(await wealth(b)).toMatchObject({ chip: 900, win: 0, lose: 1 })
  // The opponent leaves without an acknowledgement, so the server sends it in his place.
  second.link.close()
  // Round 2 was the last one, and the opponent was still in the room when it ended, so nothing was
  // acknowledged then. It is his leaving that triggers it.
  expect(await first.push('RoundACK')).toMatchObject({ round: 2 })
  const { medals } = await b.ask('GetUserInfo', { targetId: a.id })
  // The count is limited to the three rounds that were played.
  expect(medals).toMatchObject({ powerBall: { codeName: 'powerBall', num: 3 } })
  expect(await b.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).toMatchObject({ winner: a.id, round: 3 })
})

test('the shooter cannot acknowledge his own round', async () => {
  const { gameId, players, rooms } = await liveMatch('ack')
  const [shooter, opponent] = rooms
  const lastAck = async () => (await players[0].ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).lastAckRound
  await shooter.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  // The turn passes to the opponent here. The room therefore has to remember who shot, as the
  // current player no longer tells it.
  await shooter.ask('IXOGameEndRound', end(0, players[1].id, table(1)))
  await shooter.ask('IXOGameRoundACK', { round: 0 })
  // The request is ignored without an error, so the stored number has to be read to see that it is
  // still -1, the value before any acknowledgement.
  expect(await lastAck()).toBe(-1)
  await opponent.ask('IXOGameRoundACK', { round: 0 })
  expect(await lastAck()).toBe(0)
})

test('who is blocked by a player does not watch his matches', async () => {
  const { gameId, players } = await liveMatch('private')
  const watcher = await player(server, 'blocked watcher')
  const inside = await enterRoom(watcher, gameId)
  expect(inside.match.code).toBe(0)
  // One of the two players is enough to shut a spectator out, and it also ends the link that he
  // already has in the room.
  await players[1].ask('AddBlock', { targetId: watcher.id })
  await inside.link.until('the end', () => inside.link.ended)
  expect((await enterRoom(watcher, gameId)).match.code).toBe(-1)
  expect((await watcher.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).code).toBe(-1)
})

test('who has blocked the other one reads nothing of his in a match', async () => {
  const { gameId, players, rooms } = await liveMatch('blocks')
  await players[1].ask('AddBlock', { targetId: players[0].id })
  for (const [i, room] of rooms.entries()) await room.ask('IXOGameChat', { textId: -1, text: `from ${i}` })
  const heard = []
  // Each `push` takes the next message of that link. As the first one that the second player gets
  // is his own, 'from 0' was never sent to him, while the first player, who has blocked nobody,
  // gets both.
  for (const room of [rooms[0], rooms[0], rooms[1]]) heard.push((await room.push('GameChat')).text)
  expect(heard).toEqual(['from 0', 'from 1', 'from 1'])
  // A new link does not reset the limit.
  const again = await enterRoom(players[1], gameId)
  expect((await again.ask('IXOGameChat', { textId: 0 })).code).toBe(-93)
})

test('who comes back after a drop finds his match as he left it', async () => {
  const { gameId, players, rooms } = await liveMatch('drop')
  await rooms[0].ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  rooms[0].link.close()
  expect(await rooms[1].push('UserOffline')).toMatchObject({ userId: players[0].id })
  const back = await enterRoom(players[0], gameId)
  expect(await rooms[1].push('UserOnline')).toMatchObject({ userId: players[0].id })
  const { rounds } = await back.ask('GetIXOGameRound', { round: 0, num: 2 })
  // The opponent stayed, so the room and the moves in its memory lived on. The stroke does not
  // have to be sent again before the round is ended below.
  expect(rounds).toMatchObject([{ round: 0, curMoves: [{ ...stroke, moveId: 0 }] }])
  expect((await back.ask('IXOGameEndRound', end(0, players[1].id, table(1)))).code).toBe(0)
  // A player who logs out leaves the match at once, before his link is closed.
  await players[0].ask('Logout')
  expect(await rooms[1].push('UserOffline')).toMatchObject({ userId: players[0].id })
  expect((await back.ask('IXOGameForceEnd', { reason: 'SURRENDER' })).code).toBe(-91)
})

test('a round that could not be stored has not ended', async () => {
  const { gameId, players, rooms } = await liveMatch('disk')
  const [first, second] = rooms
  await first.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  // This update is the last write of the end of a round, after the old round is closed and the
  // next one added. Failing here shows that those earlier writes and the room's own state are
  // taken back as well.
  const full = vi.spyOn(Matches.prototype, 'update').mockImplementationOnce(() => {
    throw new Error('the disk is full')
  })
  const result = end(0, players[1].id, table(1))
  expect((await first.ask('IXOGameEndRound', result)).code).toBe(-94)
  full.mockRestore()
  // Pushes wait for the commit, so the opponent must not hear of a round that was rolled back.
  expect(second.link.pushes.some(push => push.msg === 'NewRound')).toBe(false)
  // The client logs in again, and repeats what the server does not have.
  const back = await enterRoom(players[0], gameId)
  expect(back.match.round).toBe(0)
  await back.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  expect((await back.ask('IXOGameEndRound', result)).code).toBe(0)
  expect((await second.push('NewRound')).roundVO.round).toBe(1)
})

test('a match that ended early has no open moves, and still knows those that come again', async () => {
  const { rooms } = await liveMatch('again')
  const move = () => rooms[0].ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  const openMoves = async () =>
    (await rooms[1].ask('GetIXOGameRound', { round: 0, num: 1 })).rounds[0].curMoves.length
  expect([(await move()).code, await openMoves()]).toEqual([0, 1])
  expect((await rooms[1].ask('IXOGameForceEnd', { reason: 'SURRENDER' })).code).toBe(0)
  // The room still holds move 0, so the repeat is recognised before the check that would refuse it
  // with -5 in a finished match. The reader of the rounds gets no open moves once the match is
  // over.
  expect([(await move()).code, await openMoves()]).toEqual([0, 0])
})

test('a win is claimed only from who keeps the other waiting for too long', async () => {
  const { players, rooms } = await liveMatch('claim')
  const claim = async (seat: number) =>
    (await rooms[seat].ask('IXOGameForceEnd', { reason: 'KICKTIMEOUT' })).code
  // The machine's clock is set right, which is no time that anybody has waited.
  server.clock.wrongBy = 95 * SECOND
  await later(server, 59 * SECOND)
  expect(await claim(1)).toBe(-1)
  // Now 61 seconds have passed, and the limit lies between 59 and 61. The match waits for the
  // player at seat 0, so only seat 1 can claim, and seat 0 is still refused.
  server.clock.now += 2 * SECOND
  expect(await claim(0)).toBe(-1)
  expect(await claim(1)).toBe(0)
  expect(await rooms[0].push('GameForceEnd')).toMatchObject({ winner: players[1].id })
  // The match is over, so the claim changes nothing. The player is just sent the result again, and
  // the chips below show that it was paid once.
  expect(await claim(0)).toBe(0)
  expect(await wealth(players[1])).toMatchObject({ chip: 1100, win: 1 })

  const delayed = await liveMatch('delayed')
  const ask = { userId: delayed.players[0].id, token: delayed.players[0].token, ixo: 'Pool', clientInfo }
  // Each login counts as a sign of life and restarts the wait, but only up to a maximum delay
  // since the wait began. After 9 * 29 = 261 seconds that is used up, and the opponent can claim
  // although the last login was just now.
  for (let i = 0; i < 9; i++) {
    server.clock.now += 29 * SECOND
    await delayed.rooms[0].ask('LoginIXOGame', { ...ask, gameId: delayed.gameId })
  }
  expect((await delayed.rooms[1].ask('IXOGameForceEnd', { reason: 'KICKTIMEOUT' })).code).toBe(0)

  const idle = await liveMatch('idle')
  for (const room of idle.rooms) room.link.close()
  for (const { link } of idle.rooms) await link.until('the end', () => link.ended !== undefined)
  // These requests make sure that the server has seen both links close.
  for (const who of idle.players) await wealth(who)
  // Nobody claims here, so the server's own job must end the match after its longer limit. As the
  // opponent of the late player is gone too, it is a draw, and both get their stakes back.
  server.clock.now += 91 * SECOND
  await expect.poll(() => wealth(idle.players[0])).toMatchObject({ draw: 1 })
  for (const who of idle.players) expect(await wealth(who)).toMatchObject({ chip: 1000, draw: 1 })
})

test('where nobody is found a bot steps in, played by the client of the player', async () => {
  const a = await player(server, 'lonely')
  const search = await seeker(a)
  expect(await search.start('Pool-8Ball-9')).toBe(-2)
  expect(await search.start('Pool-8Ball-1', 5)).toBe(-2)
  expect(await search.start('Pool-8Ball-3', 2000)).toBe(-3)
  // None of the refused starts has left a search behind that could be polled.
  expect((await search.poll(0)).code).toBe(-5)
  expect(await search.start()).toBe(0)
  expect((await search.poll(4)).code).toBe(1)
  // Neither the time nor the number in the poll is enough alone: 4 at the start still waits, and
  // so does 3 after nine seconds. Both together bring the bot.
  server.clock.now += 9 * SECOND
  expect((await search.poll(3)).code).toBe(1)
  const { game } = await search.poll(4)
  expect(game).toMatchObject({ bot: 1, users: [a.id, expect.stringMatching(/^10\d\d$/)] })
  const [, bot] = game.users
  const room = await enterRoom(a, game.gameId)
  expect(room.match).toMatchObject({ bot: 1, dizzyBot: 1, onlineFlag: [1, 1] })

  server.clock.now += SECOND
  await room.ask('IXOGameMove', { round: 0, moveId: 0, move: stroke, gem: 0 })
  expect((await room.ask('IXOGameEndRound', end(0, bot, table(1)))).code).toBe(0)
  // The turn is the bot's now, so the player's ordinary request is refused. His client must use
  // the BOT requests, which are accepted only from the player at the first seat while the bot is
  // on turn.
  expect((await room.ask('IXOGameMove', { round: 1, moveId: 0, move: stroke, gem: 0 })).code).toBe(-5)
  // Harder than any player can.
  const botStroke = { op: 'shootCue', time: 900, speed: [60, 0, 0], trq: [0, 0, 0] }
  expect((await room.ask('IXOGameMoveBOT', { round: 1, moveId: 0, move: botStroke, gem: 0 })).code).toBe(0)
  // A bot's move is sent to every link, also to the one that it came from, unlike a player's own
  // move.
  expect(await room.push('GameMove')).toMatchObject({ round: 1, moveId: 0, moveVO: botStroke })
  server.clock.now += SECOND
  expect((await room.ask('IXOGameEndRoundBOT', end(1, a.id, table(1)))).code).toBe(0)
  expect((await room.ask('IXOGameRoundACK', { round: 1 })).code).toBe(0)
  // A bot's moves come from the player's own client, so he can never claim that it keeps him
  // waiting.
  expect((await room.ask('IXOGameForceEnd', { reason: 'KICKTIMEOUT' })).code).toBe(-1)
  expect((await room.ask('IXOGameForceEnd', { reason: 'SURRENDER' })).code).toBe(0)
  expect(await wealth(a)).toMatchObject({ chip: 900, lose: 1 })
})

test('who leaves the search before he hears of his match loses nothing', async () => {
  const { a, b, x, y } = await twoSeekers('leaves')
  const { game } = await y.poll(0)
  expect(game.users).toContain(a.id)
  // The stake is gone although this player has not polled yet. It has to come back when he leaves.
  expect(await wealth(a)).toMatchObject({ chip: 900 })
  x.link.close()
  await a.link.until('the refund', () => a.link.pushes.filter(push => push.unit === 'IXOPool').length > 2)
  expect(await wealth(a)).toMatchObject({ chip: 1000 })
  // The match goes on for the one who was told of it. He has the first seat now, and the bot has
  // the second.
  expect((await enterRoom(b, game.gameId)).match).toMatchObject({
    bot: 1,
    users: [b.id, expect.stringMatching(/^10/)],
  })
})

test('a match that nobody entered while the server stood still gives each stake back once', async () => {
  const { a, b, y } = await twoSeekers('stood still')
  await y.poll(0)
  // The job that watches live matches finds this one without anybody in its room.
  for (const wait of [2, 95, 2, 100, 2]) await later(server, wait * SECOND)
  const [{ chip: one }, { chip: other }] = [await wealth(a), await wealth(b)]
  // The two began with 2000 chips together. One stake of 100 given back twice would make it 2100,
  // so the sum must not pass 2000.
  expect(one + other).toBeLessThan(2001)
})

test('a match that both leave before they hear of it is called off', async () => {
  const { a, b, x, y } = await twoSeekers('both leave')
  await x.link.ask('PickPlayer', { oppId: b.id })
  for (const { link } of [x, y]) await link.ask('CancelSeek')
  // The match leaves no trace: the stakes are back, no game is counted and no session is listed.
  for (const who of [a, b])
    expect(await who.ask('LoginIXO', { ixo: 'Pool' })).toMatchObject({ chip: 1000, game: 0, session: [] })
})

test('a refused new search still gives back the stakes of the match that it left', async () => {
  const { b, x, y } = await twoSeekers('refused')
  const room = await enterRoom(b, (await y.poll(0)).game.gameId)
  expect(await x.start('Pool-8Ball-5', 10_000)).toBe(-3)
  // The other player has already entered, so the match is settled and not just removed. One player
  // was never told of it, which makes it a draw whoever ended it. The search is refused, but this
  // part of the request stays.
  expect(await wealth(b)).toMatchObject({ chip: 1000, draw: 1 })
  expect(await room.push('GameForceEnd')).toMatchObject({ winner: 'DRAW' })
})

test('a match in which a bot took a seat ends when nobody enters it', async () => {
  const { b, x, y } = await twoSeekers('no show')
  // This poll tells the player of his match. Had he not been told, its end would be a draw and not
  // a loss.
  await y.poll(0)
  // The job that watches live matches must see this one before a bot takes a seat in it.
  await later(server, 2 * SECOND)
  await x.link.ask('CancelSeek')
  await later(server, 2 * SECOND)
  server.clock.now += 91 * SECOND
  // Against a bot, an empty room does not lead to a draw, as it does between two players. The one
  // whom the match waits for loses.
  await expect.poll(() => wealth(b)).toMatchObject({ lose: 1 })
})

test('who has entered his match cannot call it off by leaving the search', async () => {
  const { a, b, x, y } = await twoSeekers('entered')
  const { gameId } = (await y.poll(0)).game
  await enterRoom(a, gameId)
  await enterRoom(b, gameId)
  await x.link.ask('CancelSeek')
  // Entering counts as having heard of the match, even without a poll. So it neither ends nor gets
  // a bot, and the stake stays in play.
  expect(await b.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).toMatchObject({ endTime: 0, bot: 0 })
  expect(await wealth(a)).toMatchObject({ chip: 900 })
})

// Each case lacks one thing that a win needs: the first has a stroke but no balls in its state,
// the second has the 8 potted but no stroke that could have done it.
test.each([
  ['an empty table', stroke, { balls: [] }],
  ['a pot without a stroke', { op: 'giveUpTurn', type: 'key', time: 900 }, table(8)],
])('%s does not win at the break', async (name, move, state) => {
  const { players, rooms } = await liveMatch(name)
  await rooms[0].ask('IXOGameMove', { round: 0, moveId: 0, move, gem: 0 })
  const win = end(0, players[0].id, state, { gameEnd: 1, winner: players[0].id })
  expect((await rooms[0].ask('IXOGameEndRound', win)).code).toBe(-6)
})

test('friends play turn by turn, each when he has time', async () => {
  const [a, b] = [await player(server, 'turn a'), await player(server, 'turn b')]
  const gameId = await invitedMatch(a, b, '8Ball')
  const room = await enterRoom(b, gameId)
  server.clock.now += SECOND
  const master = { op: 'aimMode', type: 'key', mode: 'Master', time: 1 }
  // Outside live matches the moves come with the end of the round, when the master view has
  // already been used. It is then too late to refuse it, so the player pays what he can and the
  // round still counts.
  const moves = [master, master, master, stroke]
  expect((await room.ask('IXOGameEndRound', end(0, b.id, table(1), { moves }))).code).toBe(0)
  expect(await wealth(b)).toMatchObject({ gem: 10 })
  server.clock.now += SECOND
  expect((await room.ask('IXOGameEndRound', end(1, a.id, table(1), { moves: [stroke] }))).code).toBe(0)
  expect(await a.push('IXOPool', 'UpdateSsn')).toMatchObject({ ssn: { gameId, round: 1, curUser: b.id } })
  const lines = async (who: TestPlayer) =>
    (await who.ask('GetChat', { time: 0, acstTime: 0 })).msg.map(({ gameMsg, fm, round }: AnyRecord) => [
      gameMsg,
      fm,
      round,
    ])
  expect((await lines(a)).at(-1)).toEqual(['NewRound', b.id, 0])

  // The opponent enters later and sees both rounds. Then the first player watches him aim.
  const later = await enterRoom(a, gameId)
  const { rounds } = await later.ask('GetIXOGameRound', { round: 0, num: 3 })
  // Two rounds are finished and the third is open. It has no `moves` yet, hence the undefined.
  expect(rounds.map((round: AnyRecord) => round.moves)).toEqual([moves, [stroke], undefined])
  await later.ask('IXOGameMove', { round: 2, move: { ...stroke, showFX: 1 }, fx: 1 })
  expect(await room.push('GameMove')).toMatchObject({ fx: 1, round: 2 })
  // Only a live match lets a player claim a win for waiting. A turn-by-turn match ends by its own
  // time limit.
  expect((await later.ask('IXOGameForceEnd', { reason: 'KICKTIMEOUT' })).code).toBe(-1)
  // The player on turn got a new week when he entered, and eight days are more than that. He
  // loses, and each player's chat tells it from his own side, with the same id in both.
  server.clock.now += 8 * DAY
  expect(await room.push('GameForceEnd')).toMatchObject({ winner: b.id })
  expect((await lines(a)).at(-1)).toEqual(['YouTimeout', a.id, -1])
  expect((await lines(b)).at(-1)).toEqual(['OppTimeout', a.id, -1])
})

/** A new turn-by-turn match. The player who breaks is in its room. */
async function turnMatch(name: string) {
  const [a, b] = [await player(server, `${name} a`), await player(server, `${name} b`)]
  const gameId = await invitedMatch(a, b, '8Ball')
  return { id: b.id, room: await enterRoom(b, gameId), other: a, gameId }
}

test('a run earns its medals by its balls, also when strokes pot several', async () => {
  const { id, room, other } = await turnMatch('run')
  const strokes = [[1, 2, 3], [4, 5], [6, 7], [8]]
  for (const round of strokes.keys()) {
    server.clock.now += SECOND
    // All balls potted so far, not just those of this stroke: three after round 0, five after
    // round 1, then seven and eight. Only the last table has the 8, so only that round names a
    // winner.
    const potted = strokes.slice(0, round + 1).flat()
    const state = { ...table(...potted), playerBages: [{ maxCombo: potted.length }, {}] }
    const winner = potted.includes(8) ? id : ''
    const result = end(round, id, state, { moves: [stroke], winner, gameEnd: winner ? 1 : 0 })
    expect((await room.ask('IXOGameEndRound', result)).code).toBe(0)
  }
  const { medals } = await other.ask('GetUserInfo', { targetId: id })
  // Four strokes would earn just one of these if strokes were counted. The run of eight balls
  // earns all three, though its length never stopped at 4 or 6.
  expect(Object.keys(medals).filter(code => code.startsWith('combo'))).toEqual(['combo3', 'combo5', 'combo7'])
})

test('a move that is only shown is checked like any other, and has no place in a live match', async () => {
  const shown = (move: AnyRecord) => ({ round: 0, move, fx: 1 })
  const { room } = await turnMatch('shown')
  expect((await room.ask('IXOGameMove', shown({ ...stroke, speed: [1e308, 0, 0] }))).code).toBe(-6)
  const { rooms } = await liveMatch('shown live')
  // The stroke itself is fine and it is this player's turn. In a live match moves must be numbered
  // and kept, so one that is only shown is refused.
  expect((await rooms[0].ask('IXOGameMove', shown(stroke))).code).toBe(-5)
})

test('neither a match nor its open round can grow until the memory is full, or the other has no room', async () => {
  const padded = (size: number) => ({ op: 'giveUpTurn', time: 1, padding: 'x'.repeat(size) })
  const { id, room, other, gameId } = await turnMatch('large')
  const { rooms } = await liveMatch('large live')
  const [moves, rounds]: number[][] = [[], []]
  const endRound = async (who: typeof room, round: number, next: string) => {
    server.clock.now += 3 * SECOND
    const moves = [padded(127_000)]
    rounds.push((await who.ask('IXOGameEndRound', end(round, next, table(), { moves }))).code)
  }
  // The first 31 moves have 120,900 characters of padding and still fit. All 40 have 156,000,
  // which is over the limit of an open round.
  for (let moveId = 0; moveId < 40; moveId++)
    moves.push((await rooms[0].ask('IXOGameMove', { round: 0, moveId, move: padded(3900) })).code)
  // The empty moves that replace refused ones count for the limit, too.
  for (let moveId = 40; moveId < 140; moveId++)
    await rooms[0].ask('IXOGameMove', { round: 0, moveId, move: padded(3900) })
  const [{ curMoves }] = (await rooms[0].ask('GetIXOGameRound', { round: 0, num: 1 })).rounds
  expect(curMoves.length).toBeLessThan(140)
  // A move far ahead of the others is refused, instead of filling hundreds of gaps.
  const far = { round: 0, moveId: 500, move: padded(1) }
  expect((await rooms[0].ask('IXOGameMove', far)).code).toBe(-6)
  for (let round = 0; round < 48; round++) await endRound(room, round, id)
  // The first player has now stored 49 rounds of 127,000 characters. The turn goes to the
  // opponent, whose round 49 is still accepted because each seat has its own share. The first
  // player's fiftieth round is then refused.
  await endRound(room, 48, other.id)
  const others = await enterRoom(other, gameId)
  await endRound(others, 49, id)
  await endRound(room, 50, id)
  expect([moves[30], moves[39], rounds[48], rounds[49], rounds[50]]).toEqual([0, -6, 0, 0, -6])

  // The rounds are too long for one reply, so the client asks for the rest.
  const all: AnyRecord[] = []
  // A reply holds as many rounds as fit, so the next request starts after those received. The loop
  // needs at least one round in each reply to come to its end.
  while (all.length < 51) {
    const { rounds } = await others.ask('GetIXOGameRound', { round: all.length, num: 1000 })
    expect(JSON.stringify(rounds).length).toBeLessThan(300_000)
    all.push(...rounds)
  }
  expect(all.map(({ round }) => round)).toEqual([...Array(51).keys()])
  // Rounds 0 to 49 are finished, so the first entry without `moves` is the open round 50.
  expect(all.map(entry => 'moves' in entry).indexOf(false)).toBe(50)
})

test('who goes while the disk is full is missed once there is room again', async () => {
  const { players, rooms } = await liveMatch('goes')
  const full = vi.spyOn(Search.prototype, 'leave').mockImplementationOnce(() => {
    throw new Error('the disk is full')
  })
  rooms[0].link.close()
  expect(await rooms[1].push('UserOffline')).toMatchObject({ userId: players[0].id })
  // The mock fails once and then calls the real method. A second call shows that the server tried
  // again by itself.
  expect(full.mock.calls.length).toBeGreaterThan(1)
  full.mockRestore()
})

/** Starts a server whose data outlives it. The returned function restarts it. */
async function restartable() {
  const [shared, data] = [server, mkdtempSync(join(tmpdir(), 'room-'))]
  server = await testServer({ data })
  // Runs also when the test fails. The server is closed before its directory is deleted, and the
  // shared one is put back for the tests that follow.
  onTestFinished(async () => {
    await server.close()
    server = shared
    rmSync(data, { recursive: true })
  })
  return async () => {
    // The old server must have let go of the data before a new one opens the same directory.
    await server.close()
    server = await testServer({ data })
  }
}

test('a master view that is sent again after a restart is counted once', async () => {
  const restart = await restartable()
  const { gameId, players, rooms } = await liveMatch('restart')
  const master = { round: 0, moveId: 0, move: { op: 'aimMode', type: 'key', mode: 'Master', time: 1 } }
  await rooms[0].ask('IXOGameMove', master)
  await restart()
  // The restart has emptied the room's memory, so the move looks new to it. The stored match still
  // says that seat 0 used the view in round 0, so it is neither paid nor counted again, and the
  // number stays 1.
  await (await enterRoom(players[0], gameId)).ask('IXOGameMove', master)
  expect((await enterRoom(players[1], gameId)).match.useMasterNum).toEqual([1, 0])
})
