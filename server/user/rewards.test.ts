/*
 * Tests gifts, gems, quests, daily signing and story progress through requests to a running
 * server. Time passes only where a test moves the server's clock, which makes waits of hours or
 * weeks exact. Most tests share one server and therefore its clock, so they register their own
 * players and use relative times. Results are checked by the answer codes, where 0 means success,
 * and by the player's chips and gems.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  type AnyRecord,
  clientInfo,
  loginUser,
  player,
  type TestPlayer,
  type TestServer,
  testServer,
} from '../fixture.ts'
import { md5 } from '../secrets.ts'
import { DAY, HOUR, MINUTE } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

/**
 * Reads the balance by logging in to the game again, since that reply carries both numbers. A new
 * player has 1000 chips and 20 gems.
 */
async function wealth(who: TestPlayer) {
  const { chip, gem } = await who.ask('LoginIXO', { ixo: 'Pool', clientInfo: {} })
  return { chip, gem }
}
const gifts = async (who: TestPlayer): Promise<AnyRecord[]> => (await who.ask('GetGift')).gifts
const use = async (who: TestPlayer, giftId: string) =>
  (await who.ask('UseGift', { giftId, game: 'Pool', clientInfo })).code

test('the gift of the day is paid once and tells what it is for', async () => {
  const a = await player(server, 'gift a')
  await a.push('Gift')
  const [signIn, daily] = await gifts(a)
  expect(signIn).toMatchObject({ type: 7, rewards: [] })
  expect(daily).toMatchObject({ title: '每日礼包', rewards: [{ type: 'gem', num: 1, code: '翠柠报到' }] })
  // Both requests are sent without waiting, so this also covers a second claim that arrives while
  // the first is under way. The gem count of 21 below confirms a single payment.
  expect(await Promise.all([use(a, daily._id), use(a, daily._id)])).toEqual([0, -1])
  expect(await wealth(a)).toEqual({ chip: 1000, gem: 21 })

  // On the next day, the gift also depends on what the player did the day before.
  const b = await player(server, 'gift b')
  await a.ask('AddLike', { targetId: b.id })
  await b.ask('AddLike', { targetId: a.id })
  // The follows in both directions make the two friends, and the five messages make the day an
  // active one. Both show up in the next day's gift as extra rewards.
  for (let i = 0; i < 5; i++) {
    await a.ask('Chat', { fm: a.id, seqId: `g${i}`, type: 'text', text: 'hi', to: b.id })
  }
  server.clock.now += DAY
  // A new login after the clock has moved, so that the gift of the new day is there.
  const again = await loginUser(server.addr('user'), a.id, a.token)
  const [, next] = await gifts(again)
  expect(next.rewards.map(({ code, num }: AnyRecord) => [code, num])).toEqual([
    ['翠柠报到', 1],
    ['每日活跃好友', 5],
    ['社交达人', 1],
  ])
  expect(await use(again, next._id)).toBe(0)
  const first = (await gifts(again)).find(gift => gift.title === '开心交友')!
  // A gift can be used only by the player it belongs to. After 31 days even the owner is refused.
  expect(await use(b, first._id)).toBe(-1)
  server.clock.now += 31 * DAY
  expect(await use(again, first._id)).toBe(-1)
})

test('gems come every two hours and can be given away ten times a day', async () => {
  const a = await player(server, 'gems a')
  const b = await player(server, 'gems b')
  expect(await use(a, 'VideoADGem2')).toBe(0)
  // A new player has to wait for the first timed gems as well.
  expect(await use(a, 'TimeGem')).toBe(-3)
  server.clock.now += 2 * HOUR
  expect(await use(a, 'TimeGem')).toBe(0)
  // Both claims together brought 150 chips and 3 gems.
  expect(await wealth(a)).toEqual({ chip: 1150, gem: 23 })
  // A player can claim a minute early, but not gain a minute each time.
  server.clock.now += 2 * HOUR - MINUTE
  expect(await use(b, 'TimeGem')).toBe(0)
  expect(await use(b, 'TimeGem')).toBe(-3)
  const codes = []
  for (let i = 0; i < 3; i++) {
    server.clock.now += 2 * HOUR - MINUTE
    codes.push(await use(b, 'TimeGem'))
  }
  // Counted in minutes from the first claim, the tries come at 119, 238 and 357. The first is one
  // minute early and passes. The next gems are due at 240, not at 239, so 238 is two minutes early
  // and fails. 357 is late enough.
  expect(codes).toEqual([0, -3, 0])
  expect((await a.ask('FakeBuyGem', { num: 100 })).code).toBe(-95)

  const post = async (to: string, rewards: object[], reqId?: string) =>
    (await a.ask('PostGift', { type: 1, text: 'For you', game: 'Pool', to, rewards, clientInfo }, reqId)).code
  const gem = (num: number) => [{ type: 'gem', num }]
  // Sending is refused until the guest has registered with a password, which happens just below.
  expect(await post(b.id, gem(1))).toBe(-6)
  const password = {
    userName: 'A',
    gender: 'M',
    birthday: '',
    pswdMD5: md5('a1'),
    inviteCode: b.id,
    clientInfo,
  }
  await a.ask('GuestReg', password)
  // The refusals in turn: an unknown receiver, the sender himself, more than 10 gems, a negative
  // number, and chips in place of gems.
  expect(await post('7', gem(1))).toBe(-1)
  expect(await post(a.id, gem(1))).toBe(-3)
  expect(await post(b.id, gem(11))).toBe(-8)
  expect(await post(b.id, gem(-5))).toBe(-8)
  expect(await post(b.id, [{ type: 'chip', num: 1 }])).toBe(-8)
  // When a request is repeated after a broken link, the gift is sent only once.
  for (let i = 0; i < 2; i++) expect(await post(b.id, gem(2), 'REQ900')).toBe(0)
  // 23 gems less one gift of 2. Without the shared request id it would be 19.
  expect((await wealth(a)).gem).toBe(21)
  const sent = (await gifts(b)).filter(gift => gift.type === 1)
  expect(sent).toMatchObject([{ title: '好友赠送的礼包', userId: a.id, userName: 'A', rewards: gem(2) }])
  // With the gift of 2 gems these nine make ten for the day. The sender still has 12 gems, so the
  // refusal that follows comes from the daily number and not from the balance.
  for (let i = 0; i < 9; i++) expect(await post(b.id, gem(1))).toBe(0)
  expect(await post(b.id, gem(1))).toBe(-4)
})

test('a quest pays each stage once, and an old one until the device has taken the new one', async () => {
  const a = await player(server, 'quest a')
  const ask = (quest: AnyRecord | null) => a.ask('GetQuest', { quest })
  // The counter isn't part of a claim, so at(0, 0) and at(0, 100) claim the same stage. What
  // counts is the progress that GetQuest reported before.
  const claim = async ({ startTime, questIdx, codeName, curStage }: AnyRecord) =>
    (await a.ask('GetQuestRewards', { questTime: startTime, questIdx, codeName, stage: curStage })).code
  const { newQuest } = await ask(null)
  // The quest as the device would report it, at a given stage and counter.
  const at = (curStage: number, counter: number, quest = newQuest) => ({ ...quest, curStage, counter })
  // A bare code means that the server has nothing newer than the device. Otherwise curQuest or
  // newQuest comes along.
  expect(await ask(at(0, 0))).toEqual({ code: 0 })
  expect(await claim(at(0, 0))).toBe(-1)
  expect(await ask(at(0, 100))).toEqual({ code: 0 })
  // A device that reports less progress gets the stored state back, and the stored counter doesn't
  // fall.
  expect((await ask(at(0, 0))).curQuest).toEqual(at(0, 100))
  expect((await ask(null)).curQuest).toEqual(at(0, 100))
  expect(await claim(at(0, 0))).toBe(0)
  expect(await claim(at(0, 0))).toBe(-1)
  await ask(at(1, 100))
  expect(await claim(at(1, 0))).toBe(0)
  // The first two stages bring 200 chips and no gems. The last one, claimed below, brings 10 gems.
  expect(await wealth(a)).toEqual({ chip: 1200, gem: 20 })

  server.clock.now += DAY + HOUR
  const later = await ask(at(2, 100))
  expect(later.newQuest.questIdx).toBe(newQuest.questIdx + 1)
  expect(later.newQuest.codeName).not.toBe(newQuest.codeName)
  // The last stage of the old quest is still paid although the next quest is already on offer, and
  // again only once.
  expect(await claim(at(2, 0))).toBe(0)
  expect(await claim(at(2, 0))).toBe(-1)
  expect((await wealth(a)).gem).toBe(30)
  expect((await ask(at(3, 0))).newQuest).toEqual(later.newQuest)
  // By reporting the new quest the device takes it. From then on, a report of the old quest is
  // answered with the new one.
  expect(await ask(at(0, 0, later.newQuest))).toEqual({ code: 0 })
  expect((await ask(at(3, 0))).curQuest).toEqual(at(0, 0, later.newQuest))
})

test('no device is left with a quest reward that it can neither claim nor get rid of', async () => {
  const a = await player(server, 'quest b')
  const ask = (quest: AnyRecord | null) => a.ask('GetQuest', { quest })
  await ask(null)
  server.clock.now += DAY + HOUR
  // The device took this quest and finished it offline, which the server hears only the next day.
  const done = { ...(await ask(null)).newQuest, curStage: 0, counter: 100 }
  server.clock.now += DAY + HOUR
  // The server first hears of this quest when its day is over. It accepts the progress, so the
  // claim below is paid.
  const { newQuest } = await ask(done)
  const claim = { ...done, questTime: done.startTime, stage: 0 }
  expect((await a.ask('GetQuestRewards', claim)).code).toBe(0)
  // The device asks again with the old state, as if the reply to the claim had been lost.
  expect(await ask(done)).toMatchObject({ newQuest, curQuest: { ...done, curStage: 1, counter: 0 } })
  // A start time that doesn't match the quest stands for progress from elsewhere. The device is
  // given the current quest in its place.
  const ofAnotherAccount = { ...done, startTime: 1 }
  expect((await ask(ofAnotherAccount)).curQuest).toMatchObject(newQuest)
})

test('each day of the period can be signed once, seven of a month bring more', async () => {
  // This test depends on calendar dates, so it needs a server whose clock no other test has moved.
  const server = await testServer()
  const a = await player(server, 'sign a')
  const sign = async (fields: object) =>
    (await a.ask('ReceiveDailySignGift', { game: 'Pool', clientInfo, ...fields })).code
  const state = async () => (await a.ask('GetDailySignGift', { game: 'Pool' })).dailySignVO
  expect(await state()).toMatchObject({ session: 0, monthDays: 0 })
  // A day that hasn't come yet can't be signed.
  expect(await sign({ giftId: 'Day2' })).toBe(-1)
  expect(await sign({ giftId: 'Day1' })).toBe(0)
  await a.push('DailySign')
  expect(await sign({ giftId: 'Day1' })).toBe(-1)
  // From the last day of January to the last day of the next period.
  server.clock.now += 13 * DAY
  // A period has seven days, so 13 days after its first day the next one ends. On that last day
  // the six missed days can still be signed too.
  for (let day = 1; day <= 7; day++) expect(await sign({ giftId: `Day${day}` })).toBe(0)
  const { monthDays, days } = await state()
  // Seven and not eight: the day signed in January doesn't count for the new month.
  expect([monthDays, days.every((day: AnyRecord) => day.status === 1)]).toEqual([7, true])
  // Seven days are enough for the first gift of the month but not for the second, and the first is
  // paid once.
  expect(await sign({ isMonthGift: 1, monthGiftIdx: 1 })).toBe(-1)
  expect(await sign({ isMonthGift: 1, monthGiftIdx: 0 })).toBe(0)
  expect(await sign({ isMonthGift: 1, monthGiftIdx: 0 })).toBe(-1)
  expect(await wealth(a)).toEqual({ chip: 1000 + 50 + 1050, gem: 20 + 5 + 5 })
  server.clock.now += DAY
  expect((await state()).days[0].status).toBe(0)
  // The shared afterAll closes only the outer server, which this one shadows.
  await server.close()
})

test('story progress of two devices comes together on both', async () => {
  const a = await player(server, 'story a')
  const b = await player(server, 'story b')
  const stars = (stars: number[], exinfos: number[], totalStars: number) =>
    a.ask('UpdateOfflineStars', { story: 'ZellLife', stars, exinfos, totalStars })
  // 0xfc holds two stages: c is won with one star, f is won with all three. Code 1 says that the
  // device already has everything.
  expect(await stars([0x00fc], [0x0001], 3)).toEqual({ code: 1 })
  // Stars that another device has won are merged with the stored ones.
  expect(await stars([0x0a00, 0x8], [], 1)).toEqual({ code: 0, stars: [0x0afc, 0x8], exInfos: [0x0001, 0] })
  // The device now has both lists in full, so code 1 returns. The total of 60 passes the mark of
  // 50, while pveStar3 stays at 1 because no further stage has three stars.
  expect(await stars([0x0afc, 0x8], [0x0001], 60)).toEqual({ code: 1 })
  expect((await a.ask('GetUserInfo', { targetId: a.id })).medals).toMatchObject({
    pveStar3: { num: 1 },
    pveStar50: { num: 1 },
  })
  expect(await a.ask('FinishStory', { story: 'ZellLife' })).toEqual({ code: 0, story: 'ZellLife' })

  await a.ask('SetOfflineScore', { game: 'CT_1', score: 50, star: 0 })
  await a.ask('SetOfflineScore', { game: 'CT_1', score: 40, star: 0 })
  await b.ask('SetOfflineScore', { scores: { CT_1: 70, CT_2: 1 } })
  // The lower score of 40 has not replaced 50. The list runs from the highest score down and
  // leaves out the player without one.
  const scores = await a.ask('GetOfflineScore', { game: 'CT_1', users: [a.id, b.id, '1001'] })
  expect(scores).toEqual({
    code: 0,
    game: 'CT_1',
    scores: [
      { userId: b.id, score: 70 },
      { userId: a.id, score: 50 },
    ],
  })
  expect((await a.ask('SetOfflineScore', { game: "x'; DROP TABLE user", score: 1 })).code).toBe(-92)
})
