/*
 * Drives the gift box, the daily quest and the daily sign-in of simulated players against one
 * server that the whole file shares. `giftedPlayer` subscribes a single list to both gift hubs and
 * waits for their first data. The tests then send requests, wait with `h.live` until the expected
 * state arrives, and compare. They move the clock and cut the network by hand to play through
 * waiting times, lost answers and restarts.
 */
import { afterAll, expect, test } from 'vitest'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import { onlinePlayer, testPlayer, testServer } from '../fixture.ts'
import { questDefs } from './questDefs.ts'

const server = await testServer()
afterAll(() => server.close())

const HOUR = 3600_000
const DAY = 24 * HOUR

/** A player, and the events of his gifts. */
async function giftedPlayer() {
  const player = await onlinePlayer(server)
  const { h, data } = player
  const told: string[] = []
  // Events of both hubs land in this one list, so a "Failed" in it does not tell which hub sent
  // it.
  data.gifts.addHubView('Item', h, event => told.push(event))
  data.dailySignGifts.addHubView('Item', h, event => told.push(event))
  await h.live(() => data.gifts.userGifts.length && data.dailySignGifts.userDailySignGiftVO)
  return { ...player, told, lobby: data.ixos.Pool }
}

test('gifts are received once, and the free gems come back after two hours', async () => {
  const { h, data, told, lobby } = await giftedPlayer()
  const { gifts } = data
  expect(gifts.userGifts.map(({ type, title }) => [type, title])).toEqual([
    [7, '每日礼包'],
    [0, '每日礼包'],
  ])
  const daily = gifts.userGifts[1]!
  gifts.NTReceiveGift(daily._id, daily)
  // Sent before the first answer, so the gift is still listed. The first answer removes it by its
  // id, and the server has to refuse the second request.
  gifts.NTReceiveGift(daily._id, daily)
  await h.live(() => told.includes('Failed'))
  await h.live(() => lobby.gem === 21)
  expect([told.slice(-2), gifts.userGifts.length]).toEqual([['ReceiveDone', 'Failed'], 1])

  // Without a stored claim the time is 0, so 0 + 2 h - now is negative and the gems are ready at
  // once.
  expect(gifts.videoGemGift).toBe(1)
  const claims: unknown[] = []
  const claim = (result: string, reply?: { code: number }) => claims.push([result, reply?.code])
  gifts.NTGetVideoGem(1, claim, h)
  await h.live(() => lobby.gem === 23)
  expect([claims, gifts.videoGemGift, lobby.chip]).toEqual([[['VideoGemDone', 0]], 0, 1100])
  h.net.down = 1
  h.net.drop()
  gifts.NTGetVideoGem(0, claim, h)
  h.advance(20_000)
  expect(claims.at(-1)).toEqual(['NTError', undefined])

  h.restart()
  // The restart makes a new page, so `gifts` is out of date. The new object reads the claim time
  // from the cookie and waits for the rest of the two hours.
  const again = h.page.appEnv.data.gifts
  expect(again.videoGemGift).toBe(0)
  h.sleep(2 * HOUR)
  expect(again.videoGemGift).toBe(1)
})

test('player actions advance the quest, and each stage pays once', async () => {
  const { h, data, main } = await giftedPlayer()
  const quests = data.gifts.dataQuest
  const ends: string[] = []
  const end = (result: string) => ends.push(result)
  quests.NT_GetQuest(end, h)
  await h.live(() => ends.length)
  const first = quests.curQuest!
  expect([ends, first.curStage, first.canClaemRewards]).toEqual([['Done'], 0, 0])

  const cash = data.offlineGame.cash
  first.counter = first.def.counterGoal[0]
  quests.NT_GetQuest(end, h)
  await h.live(() => ends.length > 1)
  // The answer to the claim is lost.
  quests.NT_ClaimRewards(end, h)
  h.net.down = 1
  h.net.drop()
  h.until(() => ends.length > 2, 30_000)
  h.net.down = 0
  await h.live(() => main.mode === 5)
  expect(ends.at(-1)).toBe('NTError')
  quests.NT_ClaimRewards(end, h)
  await h.live(() => quests.curQuest?.curStage === 1)
  // Two claims were sent, but the cash grew by the 200 of stage 0 just once, and the counter
  // starts again at 0.
  expect([data.offlineGame.cash - cash, quests.curQuest!.counter]).toEqual([200, 0])
  quests.NT_ClaimRewards(end, h)
  // Stage 1 has a counter of 0, so the claim is refused within the call, and there is nothing to
  // wait for.
  expect(ends.at(-1)).toBe('QuestError')

  h.restart()
  const again = h.page.appEnv.data.gifts.dataQuest
  expect(again.genSaveVO()).toEqual(quests.genSaveVO())
})

/** What advances a stage: the stage, the record's key and its fields. */
const deeds: [quest: string, stage: 0 | 1 | 2, key: LogKey, log: object, counted: number][] = [
  ['PowerBall', 0, 'AddBages', { powerBall: 3 }, 3],
  ['PowerBall', 0, 'AddBages', {}, 0],
  ['SpeedyBall', 2, 'AddBages', { powerBall: 3 }, 0],
  ['OfflineWin', 1, 'GameEnd', { mode: 'Offline', game: 'lgc9Ball', result: 1 }, 1],
  ['OfflineWin', 1, 'GameEnd', { mode: 'Offline', game: 'lgc9Ball', result: 0 }, 0],
  ['OnlineWin', 0, 'GameStart', { mode: 'Online', result: 1 }, 0],
  ['OfflineFun', 0, 'GameEnd', { mode: 'Story', starVO: [0, 0] }, 0],
  ['OfflineFun', 0, 'GameEnd', { mode: 'Story', starVO: [0, 1] }, 1],
  ['OfflineFun', 1, 'GameEnd', { mode: 'Story', starVO: [0, 1] }, 0],
  ['OfflineFun', 1, 'GameEnd', { mode: 'Story', starVO: [1, 1] }, 1],
  ['OfflineFun', 2, 'AddBages', { newRecord: 1 }, 1],
  ['DPAScore', 1, 'GameEnd', { mode: 'DPA', game: 'Game_D', score: 100 }, 1],
  ['BdyFun', 1, 'GameEnd', { isBdy: 1, result: 1 }, 1],
  ['BdyFun', 1, 'GameEnd', { isBdy: 1, result: -1 }, 0],
]
test('quests count what they ask for', async () => {
  const { data } = await testPlayer(null)
  const { dataQuest } = data.gifts
  for (const [codeName, curStage, key, log, counted] of deeds) {
    // Starts each row from 0, or the counts would add up across rows.
    dataQuest.loadFmVO({ startTime: 1, questIdx: 1, curQuest: { codeName, curStage, counter: 0 } })
    data.main.NTSendLog(key, log)
    // The row's own fields stand on both sides so that a failure shows which row it was.
    expect([codeName, curStage, log, dataQuest.curQuest!.counter]).toEqual([codeName, curStage, log, counted])
  }
  const { quest } = data.appEnv.cssLib.txt
  // Leaves out `WinInDis` and `WinOutDis`; the other codes and the texts have to match exactly, in
  // both directions.
  const dealt = [...questDefs.keys()].filter(code => !code.startsWith('Win'))
  expect(Object.keys(quest).sort()).toEqual(dealt.sort())
})

test('missed days of a period can be signed later', async () => {
  const { h, data, told } = await giftedPlayer()
  const signIn = data.dailySignGifts
  const days = () => Array.from({ length: 7 }, (_, i) => signIn.GetDailySignStatus(i))
  expect(days()).toEqual([0, 3, 3, 3, 3, 3, 3])
  signIn.NTReceiveGift('Day1')
  await h.live(() => signIn.userDailySignGiftVO!.monthDays === 1)
  expect(told).toContain('ReceiveDone')
  for (const page of server.pages) page.sleep(2 * DAY)
  signIn.NTGetDailySignGiftsInfo()
  // Index 0 was signed and turns from 0 to 1, index 1 was slept through and turns from 3 to 2, and
  // index 2 is now the current day with 0.
  expect(days()).toEqual([1, 2, 0, 3, 3, 3, 3])
  signIn.NTReceiveMonthGift(0)
  await h.live(() => told.includes('Failed'))
})

test('every medal and decal has its texts', async () => {
  for (const Language of ['CN', 'TW', 'EN']) {
    const { def_medals, def_marks, cssLib } = (await testPlayer(null, { properties: { Language } })).data
      .appEnv
    // Keeps the incomplete medals themselves, so that a failure shows which ones lack a text.
    const mute = Object.values(def_medals).filter(({ name, info }) => !name || !info)
    expect([mute, Object.keys(def_medals).length]).toEqual([[], 64])
    expect(Object.keys(def_marks).filter(code => !(code in cssLib.txt.marks))).toEqual([])
    for (const { unlock } of Object.values(def_marks))
      if (unlock) expect(def_medals).toHaveProperty(unlock.medal)
  }
})
