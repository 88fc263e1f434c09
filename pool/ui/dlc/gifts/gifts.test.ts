/*
 * Checks the expiry wording directly, and the rest through whole app screens that talk to a test
 * server in real time. Each of the server tests begins with start(), which gives it a server and a
 * player of its own. From there it taps buttons or calls the data layer, waits until the answer
 * has reached the app, and compares what the screen shows with what the data holds. Waiting is
 * needed because replies arrive on their own time, which is also why these tests have a limit of
 * 60 seconds.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { DAY, HOUR } from '#pool/data/time.ts'
import { sendQuickTime, syncQuickBest } from '#pool/ixo/Pool/ui/story/bestScore.ts'
import { appTexts } from '#pool/txt/app.ts'
import { en } from '#pool/txt/language.ts'
import { makeFriends, playerAtScreen } from '../../forms/fixture.ts'
import { expiryText } from './rows.ts'
import { CashGiftRow } from './timedGifts.ts'
import type { uiUserGifts } from './uiUserGifts.ts'

/**
 * The closing of the server is registered before the player is set up, so that it also runs when a
 * later step fails.
 */
async function start() {
  const server = await testServer()
  onTestFinished(() => server.close())
  const ann = await playerAtScreen(server)
  return { server, ann, data: ann.app().data }
}

// The cases sit at the borders of expiryText: exactly one DAY is not more than a day, so it is
// told in hours, and 90,000 ms are rounded down to one minute.
test.each([
  [DAY + HOUR, '1 day'],
  [DAY, '24 hours'],
  [90_000, '1 minute'],
  [60_000, 'Expire soon'],
  [0, 'Expired'],
])('a gift with %i ms left reads "%s"', (left, text) => {
  expect(expiryText(appTexts(en, ''), left)).toBe(text)
})

test('gifts, free gems, the quest and free cash pay once each', async () => {
  const { server, ann, data } = await start()
  const bob = await playerAtScreen(server)
  await makeFriends(ann, bob)
  // Guests can't send gifts.
  let isRegistered = false
  // The answer to the registration sets isRegistered, and Bob sends his gift only after that.
  const account = {
    userName: 'Bob',
    gender: 'M',
    birthday: '',
    pswdMD5: '0'.repeat(32),
    inviteCode: '',
  } as const
  bob.app().data.main.ask('GuestReg', account, 10, () => (isRegistered = true), bob)
  await waitInRealTime(bob.h, () => isRegistered)
  await ann.open('uiUserGifts')
  const box = ann.app().getTopAppUI() as uiUserGifts
  // Looked up anew on each call, because the entries of the list change when gifts arrive or are
  // claimed.
  const fromBob = () => box.rows.entries.find(({ type }) => type === 1)
  const lobby = data.ixos.Pool
  // The gem count is read as the baseline only once the lobby is logged in; 'Task' shows that the
  // quest row has got past its loading text.
  await waitInRealTime(ann.h, () => lobby.isIXOLogined && ann.has('Task'))
  const { gem } = lobby

  bob.app().data.gifts.NTPostGift(data.main.userId!, '', 'Pool', [{ type: 'gem', num: 5 }])
  await waitInRealTime(ann.h, fromBob)
  ann.h.tick(20)
  await ann.tap(`Gift${fromBob()!._id} BtnGet`)
  // The second tap must not pay again: 5 gems from Bob and 1 free gem make the 6 awaited below,
  // where a repeated payment would give 7.
  await ann.tap('LineGem BtnGet')
  await ann.tap('LineGem BtnGet')
  await waitInRealTime(ann.h, () => lobby.gem === gem + 6)
  expect([fromBob(), !!ann.item('LineGem Countdown')]).toEqual([undefined, true])

  const { cash } = data.offlineGame
  const quest = data.gifts.dataQuest.curQuest!
  // Lifts the counter to the goal of the first stage, so that the reward can be claimed without
  // playing. The screen is opened after this, as its row is drawn from the quest when it loads.
  quest.counter = quest.def.counterGoal[0]
  await ann.open('uiUserGifts')
  await waitInRealTime(ann.h, () => ann.has('Task'))
  await ann.tap('LineQuest BtnGet')
  await waitInRealTime(ann.h, () => ann.has('Progress'))
  new CashGiftRow(ann.app(), (ann.app().getTopAppUI() as uiUserGifts).listBox, 'LineCash')
  ann.h.tick()
  await ann.tap('LineCash BtnGet')
  await ann.tap('LineCash BtnGet')
  // The 700 includes one cash gift of 500, so a second payment for the second tap would show as
  // 1200.
  expect([data.gifts.dataQuest.curQuest?.curStage, data.offlineGame.cash - cash]).toEqual([1, 700])
}, 60_000)

test('a gift that was taken elsewhere is refused with the reason, and leaves the list', async () => {
  const { ann, data } = await start()
  const daily = () => data.gifts.userGifts.find(({ type }) => type === 0)
  await waitInRealTime(ann.h, daily)
  const { _id: giftId } = daily()!
  await ann.open('uiUserGifts')
  // Claims the gift behind the back of the open screen, whose row still offers it. The tap that
  // follows is then the second claim.
  data.main.ask('UseGift', { giftId }, 10, () => {}, ann)
  await ann.tap(`Gift${giftId} BtnGet`)
  expect(await ann.message()).toBe('礼包已失效')
  await waitInRealTime(ann.h, () => !ann.has(`Gift${giftId}`))
}, 60_000)

test('a won decal comes first, is seen once, and goes on the table; its medal is on the wall', async () => {
  const { ann, data } = await start()
  const profile = data.main.userDetail!
  data.editUserInfo.NTSetUserInfo({ quickHiScore: 1200 })
  await waitInRealTime(ann.h, () => profile.newMarks.length)
  // Hides the announcement of the new decal before the next screen is opened.
  ann.app().dlgNewMark.hide()
  ann.h.tick(60)
  await ann.open('uiMarks', { medalInfo: profile.medals })
  // The mark of novelty is still displayed although newMarks is already empty: opening the screen
  // uses up the news but still shows it this once.
  expect([ann.item('TimeMaster NewMark').getDisplay(), profile.newMarks]).toEqual([1, []])
  expect(ann.item('PowerBall Name').getText()).toContain('(0/10)')
  await ann.tap('TimeMaster BtnUse')
  expect([ann.screen(), data.main.tabDecal]).toEqual(['uiMainDock', 'TimeMaster'])
  await ann.open('uiMedal', profile.medals)
  expect([ann.item('timeMaster3 Count').getText(), ann.h.traps]).toEqual(['x1', []])
}, 60_000)

test('decals won together are all announced, but of many from another device only the newest', async () => {
  const { ann, data } = await start()
  const profile = data.main.userDetail!
  const show = vi.spyOn(ann.app().dlgNewMark, 'show').mockImplementation(() => {})
  const newMarks: string[] = []
  for (const won of [
    ['Combo2', 'PassPot'],
    ['JustPot', 'DayGold', 'ByOrder', 'Score100'],
  ]) {
    // The list grows from round to round, so the second profile holds six marks, of which four are
    // new. Of those four only the last three are announced, which leaves out JustPot.
    newMarks.push(...won)
    profile.loadFmVO({ ...profile.saveToVO(), newMarks })
  }
  expect(show.mock.calls.flat()).toEqual(['Combo2', 'PassPot', 'DayGold', 'ByOrder', 'Score100'])
}, 60_000)

test('a quick challenge with a minute left wins its decal, also when the first report was lost', async () => {
  const { ann, data } = await start()
  // Answers a single request with null, as if no reply had come. The spy is removed before
  // syncQuickBest, so that the repeated report reaches the server.
  const lost = vi.spyOn(data.main, 'ask').mockImplementationOnce((_msg, _fields, _wait, func, obj) => {
    func.call(obj, null)
  })
  sendQuickTime(ann.app(), 60)
  lost.mockRestore()
  syncQuickBest(ann.app())
  await waitInRealTime(ann.h, () => data.main.userDetail?.newMarks.includes('FastMaster'))
}, 60_000)
