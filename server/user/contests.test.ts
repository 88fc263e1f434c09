/*
 * Tests prize contests from the first try to the payment of prizes, mostly through real links to a
 * test server. The tests share that server and its clock, and need their order: the first one
 * expects exactly twelve hours left, each ended round moves the clock on by a second, and the
 * fourth test moves it by whole days. `play` opens a game and returns a function that sends
 * rounds, for which `state` builds the table. The last test works on a store of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Rule } from '#protocol/records.ts'
import { payPrizes } from '../contest/contest.ts'
import type { ServerContext } from '../context.ts'
import {
  type AnyRecord,
  clientInfo,
  player,
  TestLink,
  type TestPlayer,
  type TestServer,
  testServer,
} from '../fixture.ts'
import { Store } from '../store/index.ts'
import { DAY, HOUR } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

const game = async (who: TestPlayer, gameType = 'day') =>
  (await who.ask('GetDPAGame', { ixo: 'Pool', gameTag: null, gameType })) as AnyRecord
const start = (who: TestPlayer, gameTag: string) => who.ask('StartDPAGame', { ixo: 'Pool', gameTag })
/**
 * Prizes carry `infoEx`; other entries, such as the one for the sign-in calendar, do not and are
 * dropped.
 */
const gifts = async (who: TestPlayer): Promise<AnyRecord[]> =>
  (await who.ask('GetGift')).gifts.filter((gift: AnyRecord) => gift.infoEx)

const stroke = {
  op: 'shootCue',
  type: 'key',
  time: 1,
  speed: [9, 0, 0],
  trq: [0, 0, 0],
  cuePos: [0, 0, 0],
  gostVO: null,
}
/**
 * `balls` does not count the entry with `idx` 0, so `state(1, 2, 10)` holds the entries 0, 1 and
 * 2.
 */
const state = (curTabSet: number, balls: number, score: number, more: AnyRecord = {}) => ({
  balls: Array.from({ length: balls + 1 }, (_, idx) => ({ idx, pos: [idx, 0, 0], rot: [0, 0, 0, 1] })),
  curTabSet,
  score,
  ...more,
})

/** Starts a contest game and enters its room. The returned function ends a round. */
async function play(who: TestPlayer, gameTag: string) {
  // A started but unplayed game is continued, so a test may call `start` before `play` and still
  // get the same game.
  const { gameId } = await start(who, gameTag)
  const link = await TestLink.open(server.addr('room'), 'room')
  await link.ask('LoginIXOGame', { userId: who.id, token: who.token, ixo: 'Pool', gameId, clientInfo })
  let round = 0
  return async (nextState: AnyRecord, gameEnd = 0, at = round, move: AnyRecord = stroke) => {
    const end = {
      round: at,
      time: 1,
      moveId: 1,
      nextState,
      nextUser: who.id,
      gameEnd,
      winner: gameEnd ? who.id : '',
    }
    server.clock.now += 1000
    const reply = await link.ask('IXOGameEndRound', { ...end, moves: [move], score: nextState.score })
    // Only an accepted round moves the counter on. After a refusal the next call tries the same
    // round again, and a call with an explicit older `at` leaves the counter alone.
    if (reply.code === 0 && at === round) round++
    return reply
  }
}

test('tries are free three times a day, and an unplayed one is the same one', async () => {
  const a = await player(server, 'tries')
  expect(await game(a)).toMatchObject({
    gameTag: 'D20260131',
    freePlay: 3,
    ticket: 5,
    playerNum: 0,
    timeLeft: 12 * HOUR,
    gameEnd: 0,
  })
  expect((await game(a, 'week')).gameTag).toBe('W20260126')
  expect((await game(a, 'month')).gameTag).toBe('M202601')
  expect((await game(a, 'year')).code).toBe(-5)
  expect((await start(a, 'x')).code).toBe(-3)
  expect((await start(a, 'D20260130')).code).toBe(-5)

  const ids = new Set<string>()
  // Each pass asks for a start three times but uses one try, because the stroke comes only after
  // the third. The fourth pass is beyond the three free tries and costs 5 gems, which leaves the
  // 15 checked below.
  for (let i = 0; i < 4; i++) {
    const { gameId } = await start(a, 'D20260131')
    expect((await start(a, 'D20260131')).gameId).toBe(gameId)
    ids.add(gameId)
    const end = await play(a, 'D20260131')
    expect((await end(state(1, 2, 10))).code).toBe(0)
  }
  expect(ids.size).toBe(4)
  expect((await game(a)).play).toEqual({ score: 10, num: 4 })
  expect((await a.ask('LoginIXO', { ixo: 'Pool' })).gem).toBe(15)
})

test('a score counts as it is played, when it can be right', async () => {
  const a = await player(server, 'score')
  const end = await play(a, 'D20260131')
  // Each entry is a name, the state sent and, where needed, `gameEnd`. All of them are sent as
  // round 0, since no refusal moves the round on.
  const wrong: [string, AnyRecord, number?][] = [
    ['too many points', state(1, 2, 100)],
    ['points for nothing', state(0, 1, 10), 1],
    ['a miss without an end', state(0, 1, 0)],
    ['a table too many', state(2, 3, 10)],
    ['half a point', state(1, 2, 20.5)],
    ['a table with too many balls', state(1, 15, 10)],
    ['a ball from nowhere', state(0, 2, 0), 1],
  ]
  // The name stands on both sides only so that a failure shows which case it was.
  for (const [name, next, gameEnd] of wrong)
    expect([name, (await end(next, gameEnd)).code]).toEqual([name, -6])
  // The state is the one accepted in the next line; the move alone, which is no stroke, makes it
  // fail.
  expect((await end(state(1, 2, 20), 0, 0, { op: 'giveUpTurn', time: 1 })).code).toBe(-6)
  expect((await end(state(1, 2, 20))).code).toBe(0)
  // A round without new points passes when `cheated` rises to 1, but not when it is sent again
  // with the same count.
  expect((await end(state(1, 2, 20, { cheated: 1 }))).code).toBe(0)
  expect((await end(state(1, 2, 20, { cheated: 1 }))).code).toBe(-6)
  expect(await end(state(2, 3, 60))).toMatchObject({ code: 0, rank: 1 })
  expect((await end(state(2, 3, 60), 1)).code).toBe(0)

  // Sending the end of a finished round again does not change the score.
  expect(await end(state(1, 2, 5000), 0, 0)).toMatchObject({ code: 0, rank: 1 })
  expect((await game(a)).play.score).toBe(60)

  // A new try with 15 points stays below the player's best of 60, and the reply has rank -2 in
  // place of a place in the list.
  const again = await play(a, 'D20260131')
  expect(await again(state(1, 2, 15))).toMatchObject({ rank: -2 })
})

test('potted balls stay down, and a game ends with its last table', async () => {
  const end = await play(await player(server, 'tables'), 'D20260131')
  let score = 0
  // Table `set` begins with `set + 1` balls. The inner loop pots all but one, and the last pot
  // brings the next table: with `set` 1, the states are one ball left on table 1, then three balls
  // on table 2.
  for (let set = 0; set < 10; set++) {
    for (let left = set; left > 0; left--) {
      expect((await end(state(set, left, ++score))).code).toBe(0)
      // The next ball is potted, but the last one is back on the table.
      const swapped = state(set, left + 1, score + 1)
      // With `left` 2, the accepted state holds the entries 0, 1 and 2, and this one 0, 1 and 3.
      // The number of balls is plausible, so only a comparison of the single balls can refuse it.
      swapped.balls.splice(left, 1)
      expect((await end(swapped)).code).toBe(-6)
    }
    if (set < 9) expect((await end(state(set + 1, set + 2, ++score))).code).toBe(0)
  }
  // After table 9 there is no further one, and an empty table is accepted only together with
  // `gameEnd`.
  expect((await end(state(10, 11, score))).code).toBe(-6)
  expect((await end(state(10, 0, score))).code).toBe(-6)
  expect((await end(state(10, 0, score), 1)).code).toBe(0)
})

test('at its end a contest pays everybody who has earned it, once', async () => {
  const server_ = server
  // A new day brings a new contest, without the scores of the tests above, so that the 13 players
  // here are the only ones.
  server_.clock.now += DAY
  const [best, second, half, low] = await Promise.all(
    ['p1', 'p2', 'p3', 'p4'].map(name => player(server, name)),
  )
  const others = await Promise.all(Array.from({ length: 9 }, (_, i) => player(server, `p${i + 5}`)))
  const { gameTag } = await game(best)
  const scores: [TestPlayer, number][] = [
    [best, 40],
    [second, 35],
    [half, 21],
    [low, 5],
    ...others.map((who): [TestPlayer, number] => [who, 30]),
  ]
  // The games are played one after another, so equal scores get different times. The nine players
  // with 30 points therefore take the places 3 to 11 in this order, and `others[7]` comes tenth.
  for (const [who, score] of scores)
    expect((await (await play(who, gameTag))(state(1, 2, score))).code).toBe(0)
  const { rank, playerNum } = await game(low)
  expect(playerNum).toBe(13)
  expect(rank.map((entry: AnyRecord) => entry.score)).toEqual([40, 35, ...others.map(() => 30), 21, 5])

  server.clock.now += DAY
  await best.link.until('the prize', () => best.link.pushes.filter(push => push.unit === 'Gift').length > 1)
  const prize = async (who: TestPlayer) =>
    (await gifts(who)).map(({ infoEx, rewards }) => [infoEx.code, infoEx.rank, rewards[0].num])
  expect(await prize(best)).toEqual([['挑战大奖', 1, 50]])
  expect(await prize(second)).toEqual([['挑战大奖', 2, 30]])
  expect(await prize(others[7])).toEqual([['挑战大奖', 10, 10]])
  // Half of the best score is 20: a player with 21 points gets the small prize without a rank, and
  // one with 5 gets nothing.
  expect(await prize(half)).toEqual([['参与奖', undefined, 5]])
  expect(await prize(low)).toEqual([])
  expect((await best.ask('GetUserInfo', { targetId: best.id })).medals.DayGold.num).toBe(1)
  expect((await best.ask('GetLastDPAGame', { ixo: 'Pool', gameType: 'day' })).rank[0].userId).toBe(best.id)
})

test('who has got his prize before a restart gets no other one', () => {
  const store = new Store(':memory:', () => 1)
  const { contests, gifts } = store
  const ids = Array.from({ length: 250 }, (_, i) => `${i}`)
  store.write(() => {
    // `settled: -100` stands for a payment that stopped after the first 100 places. All scores are
    // equal and the times rise, so the places follow the order of `ids`, and only those from index
    // 100 on may get a gift.
    contests.add({ tag: 'M', type: 'month', begin: 0, end: 1, rule: { mode: 'Dpa' } as Rule, settled: -100 })
    for (const [i, userId] of ids.entries())
      contests.setBest('M', { userId, score: 2, gameId: '', loc: 'CN', time: i })
  })
  const context = { store, now: () => 2, push: () => {} } as unknown as ServerContext
  // The loop needs no body: each call pays a part in its own write, until nothing is left.
  while (store.write(() => payPrizes(context, 'M')) > 0);
  expect(ids.filter(id => gifts.of(id, 2).length === 1)).toEqual(ids.slice(100))
  expect(contests.due(2)).toEqual([])
})
