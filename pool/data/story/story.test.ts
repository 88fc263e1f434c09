/*
 * Tests the offline campaigns on simulated devices: unlocking, stars, stage loading, the cash
 * refill, star packing, and how progress follows a player over restarts, devices and servers.
 * Made-up campaign scripts stand in the script table, and `read` runs one through `readDef` to get
 * a story whose stages the tests then win or load. What was kept is checked through cookies,
 * through a restart on the same storage, or through a second device that logs in to the same
 * server. After a restart, `data` has to be taken again from `h.page.appEnv`, since the old object
 * belongs to the page before.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { Store } from '#host/services/store.ts'
import type { Page, ScriptTable } from '#host/types.ts'
import { newDeviceOf, onlinePlayer, testPlayer, testServer } from '../fixture.ts'
import type { dataGameStory } from './dataGameStory.ts'
import type { StageDef, StageInfo, StoryReceiver } from './defs.ts'
import { stageScore } from './scores.ts'
import { mergeStage, packStars, unpackStars } from './stars.ts'

/**
 * Shared by the tests that need a server which remembers its players. Tests about forgotten
 * players start servers of their own, because they depend on which ids have been given out.
 */
const server = await testServer()
afterAll(() => server.close())

/**
 * Start record for the stages that have a layout. It keeps the rule it was built with and counts
 * its resets, so a test can tell a reused record from a new one.
 */
class Info implements StageInfo {
  readonly mode = 'Vov'
  resets = 0
  constructor(
    readonly codeName: string,
    readonly rule: object,
    readonly page: Page,
  ) {}
  resetGame() {
    this.resets++
  }
}
/**
 * Covers the lock rules: One is open as the first stage, Two needs one win of One, Three needs two
 * wins of One although Two stands before it, and the last two each wait for the stage before them.
 */
const games: (string | StageDef)[] = [
  'One',
  { codeName: 'Two', EN: { player1: 'Ada' } },
  { codeName: 'Three', lockGame: 'One', lockWinNum: 2 },
  { codeName: 'Four', isBox: 1 },
  'Demo1',
]
/**
 * Gives a loader for a script module whose default export installs the campaign on the receiver.
 * The inner parameter `games` hides the list of the same name, so the stages have to come in as
 * `list`.
 */
const campaign =
  (codeName: string, list = games) =>
  async () => ({
    default: (games: StoryReceiver) => {
      games.curStoryDef = {
        codeName,
        uiName: codeName,
        playCash: 100,
        games: list,
        subGameInfoClass: Info,
        layouts: { One: { balls: 1 }, Two: { balls: 2 } },
        scripts: { Match_tw: () => ({ codeName: 'Match', mode: '8Ball' }) },
      }
    },
  })
/**
 * ZellFancy has one stage of each kind: Two has a layout, Missing has neither layout nor script,
 * and Match has just a "_tw" script, which is reached as a fallback from another language.
 */
const more: ScriptTable = {
  'data/dlc/ZellLife_xs': campaign('ZellLife'),
  'data/dlc/ZellFancy_xs': campaign('ZellFancy', ['Two', 'Missing', 'Match']),
}
type Player = Awaited<ReturnType<typeof testPlayer>>
/**
 * `readDef` answers through a callback, so the device runs until the result is there. The cast
 * hides that the story is null after a failure; a test that expects an error compares the whole
 * pair.
 */
function read({ h, data }: Pick<Player, 'h' | 'data'>, codeName = 'ZellLife') {
  let found: [dataGameStory | null, string | null] | null = null
  data.offlineGame.readDef(codeName, (...result) => (found = result), h)
  h.until(() => found)
  return found as unknown as [dataGameStory, string | null]
}
/**
 * One digit for each stage in campaign order, 1 for open: "11000" means that the first two can be
 * played.
 */
const openOnes = ({ subGames }: dataGameStory) => subGames.map(({ locked }) => 1 - locked).join('')

test('a win opens stages and earns stars, which stay', async () => {
  const player = await testPlayer(null, { more, properties: { Language: 'EN' } })
  const [story] = read(player)
  const told: string[] = []
  for (const stage of story.subGames)
    stage.addHubView('StoryGame', player.h, event => told.push(`${stage.codeName} ${event}`))
  const [one, two] = story.subGames
  expect([openOnes(story), two!.def.player1]).toEqual(['10000', 'Ada'])
  // The second argument is 0, so the win earns star 1 and, for one condition met, star 2.
  // `winGame` reports the stars first, then unlocks, then the win, which is the order expected
  // below.
  one!.winGame(1, 0)
  expect([openOnes(story), one!.winStar]).toEqual(['11000', [1, 1, 0]])
  expect(told).toEqual(['One AddStar', 'One AddStar', 'Two Unlock', 'One WinGame'])
  // Meeting the other condition in a later game does not give star 3, which needs both at once.
  // This second win does bring One to the two wins that Three asks for.
  one!.winGame(0, 1, 1)
  expect([openOnes(story), one!.winStar, one!.winAR]).toEqual(['11100', [1, 1, 0], 1])
  two!.winGame(1, 1, 0, 1)
  for (const stage of story.subGames.slice(2)) stage.winGame(0, 0)
  // One gives 2 stars and Two gives 3, while the last three stages together add just 1; Four is a
  // box, whose stars do not count. Six games were won but the count is 5, since `countWin` runs
  // with a stage's first star.
  expect([story.totalStars, player.h.page.getCookie('QEVStory', 'WinGameCount')]).toEqual([6, '5'])
  // The mark stays 1 because this player has no server, and a reply with code 0 is what clears it.
  expect(player.h.page.getCookie('QEV', 'FinishStory')).toBe('{"ZellLife":1}')
  player.h.restart()
  const [again] = read({ h: player.h, data: player.h.page.appEnv.data })
  expect([openOnes(again), again.totalStars, again.subGames[1]!.winPerfect]).toEqual(['11111', 6, 1])
})

test('stages are found by their layout or their script, and a missing one is reported', async () => {
  const player = await testPlayer(null, { more, cookies: { QEVSaved: { One: '{"round":3}' } } })
  const [fancy] = read(player, 'ZellFancy')
  const { subGames } = read(player)[0]
  const ends: unknown[] = []
  const load = (stage = subGames[0]!) =>
    stage.loadGameInfo((one, error) => ends.push([one.codeName, one.gameInfo?.mode, error]), player.h)
  // Two at once do not get each other's layout.
  load()
  // Starts before the first callback has run, as `loadGameInfo` calls back in a later tick.
  load(subGames[1])
  for (const stage of fancy.subGames.slice(1)) load(stage)
  player.h.tick(5)
  expect(ends).toEqual([
    ['One', 'Vov', null],
    ['Two', 'Vov', null],
    ['Missing', undefined, 'the stage "Missing" has no content'],
    ['Match', '8Ball', null],
  ])
  expect(subGames.slice(0, 2).map(({ gameInfo }) => [gameInfo!.rule, gameInfo!.saved])).toEqual([
    [{ balls: 1 }, { round: 3 }],
    [{ balls: 2 }, undefined],
  ])
  // A second load keeps the record and calls `resetGame` on it; the first load made the record
  // without a reset, hence 1.
  const info = subGames[0]!.gameInfo as Info
  load()
  player.h.tick(2)
  expect([subGames[0]!.gameInfo === info, info.resets]).toEqual([true, 1])
  expect(read(player, 'ZellNone')).toEqual([null, 'there is no script "data/dlc/ZellNone_xs"'])
})

test('damaged progress counts as absent for that stage only', async () => {
  // "5" is valid JSON but no object, so `#json` replaces it with an empty record, to which the
  // finished campaign can then be added.
  const player = await testPlayer(null, { more, cookies: { QEV: { FinishStory: '5' } } })
  const won = { winNum: 1, winStar: [1, 1, 0] }
  // Has to be written before `read`, which builds the story from storage. Two lacks `winStar` and
  // Three has a text as `winNum`, so `isStageVO` rejects both; One still counts with 2 stars and
  // opens Two.
  player.data.offlineGame.db.write('Story_ZellLife', {
    One: won,
    Two: { winNum: 1 },
    Three: { ...won, winNum: 'x' },
  })
  const [story] = read(player)
  expect([openOnes(story), story.totalStars]).toEqual(['11000', 2])
  player.data.offlineGame.finishStory('ZellLife', 1)
  expect(player.h.page.getCookie('QEV', 'FinishStory')).toBe('{"ZellLife":1}')
})

test('cash refills to its limit, whatever the clock does', async () => {
  const { h, data } = await testPlayer(null)
  const { offlineGame } = data
  const reminders = () =>
    h.device.filter(({ args }) => (args[0] as { todokey?: string })?.todokey === 'GrowthCashDone')
  // The starting cash is not saved until something changes it, so the cookie is still empty.
  expect([offlineGame.cash, h.page.getCookie('QEVStory', 'Cash')]).toEqual([2000, ''])
  offlineGame.updateCash(-1400)
  // The first payment leaves 600, above the refill limit of 500. This one goes from 600 to 400 and
  // crosses it, which sets the one reminder.
  offlineGame.updateCash(-200)
  expect([offlineGame.cash, reminders().length]).toEqual([400, 1])
  // 50 s at 2 s for each unit of cash give 25, so 400 becomes 425.
  h.sleep(50_000)
  expect(offlineGame.updateCashByTime()).toBe(425)
  // The clock goes back an hour. No cash is taken, and the refill starts again from the new time;
  // otherwise the 50 minutes that follow would still lie before the old time and bring nothing.
  h.sleep(-3600_000)
  expect(offlineGame.updateCashByTime()).toBe(425)
  h.sleep(3000_000)
  expect(offlineGame.updateCashByTime()).toBe(500)
  // The limit stops the refill, not other gains: 500 and 1000 stay 1500 over the restart.
  h.page.appEnv.addCash(1000)
  h.restart()
  expect(h.page.appEnv.data.offlineGame.cash).toBe(1500)
})

test('stars are packed as four bits a stage, and two devices add theirs up', () => {
  const won = (winStar: number[], more = {}) => ({ winNum: 1, winStar, ...more })
  const stages = [
    won([1, 0, 0]),
    { winNum: 0, winStar: [] },
    won([1, 1, 1], { star3Unlock: 1, winAR: 1 }),
    won([1, 1, 0]),
    won([1, 0, 0], { winPerfect: 1 }),
  ]
  const packed = packStars(stages)
  // Each stage has the bits won, star 1, star 2, star 3, from high to low: 12, 0, 15 and 14 give
  // 12 + 15 * 256 + 14 * 4096 = 61196, and the fifth stage starts a new number. In `exinfos` the
  // third stage has 6 * 256 = 1536.
  expect(packed).toEqual({ stars: [61196, 12], exinfos: [1536, 1] })
  const back = unpackStars(5, packed.stars, packed.exinfos)
  // Compared in packed form, because unpacking turns the empty `winStar` into three zeros and
  // would reduce a higher `winNum` to 1.
  expect(packStars(back)).toEqual(packed)
  // One number in `exinfos` against two in `stars` makes it incomplete, so even the flags it does
  // hold are dropped.
  expect(unpackStars(5, packed.stars, [1])[2]).toMatchObject({ winAR: 0, winStar: [1, 1, 1] })
  expect(mergeStage(won([1, 1, 0]), won([1, 0, 1]))).toMatchObject({ winStar: [1, 1, 1] })
})

test("who logs in on another player's device has none of his stars, and sends none", async () => {
  const owner = await onlinePlayer(server, { more })
  for (const stage of read(owner)[0].subGames.slice(0, 2)) stage.winGame(1, 1)
  const storage = new Store()
  const place = ['records', 'QEV/StoryGame', 'Story_ZellLife'] as const
  storage.write(...place, owner.h.storage.read(...place)!)

  const guest = await testPlayer(server, { more, storage })
  const [story] = read(guest)
  guest.main.startLogin()
  await guest.h.live(() => guest.main.loginOK)
  expect([openOnes(story), story.totalStars]).toEqual(['10000', 0])
  story.subGames[0]!.winGame(0, 0)
  await guest.h.live(() => !guest.main.dataLink?.pendingReqs.size)

  const elsewhere = await onlinePlayer(server, { more, storage: newDeviceOf(guest.h) })
  const [same] = read(elsewhere)
  await elsewhere.h.live(() => same.totalStars)
  // The one star is the guest's own win; any of the owner's six would show here if the guest's
  // device had sent them.
  expect([openOnes(same), same.totalStars]).toEqual(['11000', 1])
})

test('a new device gets back what was won on the old one, and keeps what it has', async () => {
  const here = await onlinePlayer(server, { more })
  const [mine] = read(here)
  await here.h.live(() => !here.main.dataLink?.pendingReqs.size)
  mine.subGames[0]!.winGame(1, 1, 1)
  await here.h.live(() => true)
  here.h.advance(1000)
  await here.h.live(() => !here.main.dataLink?.pendingReqs.size)

  const there = await testPlayer(server, { more, storage: newDeviceOf(here.h) })
  const [theirs] = read(there)
  theirs.subGames[0]!.winGame(0, 0)
  theirs.subGames[0]!.winGame(0, 0)
  theirs.subGames[1]!.winGame(0, 0)
  there.main.startLogin()
  await there.h.live(() => theirs.subGames[0]!.winAR)
  // The server's record and the local one are merged field by field: One gets the three stars from
  // the old device but keeps its two local wins, and Two, won just here, stays.
  expect(theirs.subGames.slice(0, 2).map(({ winStar, winNum }) => [...winStar, winNum])).toEqual([
    [1, 1, 1, 2],
    [1, 0, 0, 1],
  ])
})

test("two players of one device keep their stories apart, and the server lists nobody else's scores", async () => {
  const { h } = await onlinePlayer(server, { more })
  const restart = async () => {
    h.restart()
    const { data } = h.page.appEnv
    data.main.startLogin()
    await h.live(() => data.main.loginOK)
    return { h, data, id: data.main.userId! }
  }
  const storyOf = ({ data }: Pick<Player, 'data'>) => {
    const [stage] = read({ h, data })[0].subGames
    stage!.loadGameInfo(() => {}, h)
    h.tick(5)
    return [stage!.winNum, stageScore(h.page, 'One'), stage!.gameInfo?.saved, data.offlineGame.cash]
  }
  // Kept so that the owner can log in again at the end, after emptying both has made the device
  // take the next player for a new one.
  const logins = (['login', 'guest'] as const).map(
    key => [key, h.storage.read('records', 'QEV', key)!] as const,
  )

  // An earlier version has not noted whose this is.
  h.page.setCookie('QEVStory', 'Players', '', 0)
  // These plain names belong to the first player in the list, so the owner takes them over when
  // the list is built anew.
  h.page.setCookie('ZUVOziv', 'One', '320', 0)
  h.page.setCookie('QEVSaved', 'One', '{"round":3}', 0)
  h.page.setCookie('QEV', 'FinishStory', '{"ZellLife":1}', 0)
  const owner = await restart()
  read(owner)[0].subGames[0]!.winGame(1, 1)
  owner.data.offlineGame.updateCash(-500)
  const whole = [1, 320, { round: 3 }, 1500]
  expect(storyOf(owner)).toEqual(whole)

  for (const [key] of logins) h.storage.write('records', 'QEV', key, '')
  const friend = await restart()
  const asked = vi.spyOn(friend.data.main, 'ask')
  expect(storyOf(friend)).toEqual([0, 0, undefined, 2000])
  friend.data.offlineGame.syncFinishStory()
  // The owner's finished campaign is stored under a plain name. Had the friend read it,
  // "FinishStory" would be among the messages.
  expect(asked.mock.calls.map(([msg]) => msg)).toEqual(['UpdateOfflineStars'])
  let scores: unknown
  const users = [owner.id, friend.id]
  friend.data.main.ask('GetOfflineScore', { game: 'One', users }, 10, reply => (scores = reply), h)
  await h.live(() => scores)
  expect(scores).toMatchObject({ scores: [{ userId: owner.id, score: 320 }] })

  for (const [key, record] of logins) h.storage.write('records', 'QEV', key, record)
  expect(storyOf(await restart())).toEqual(whole)
})

test.each([
  ['guest', 1],
  ['registered player', 0],
] as const)('a %s whom the server has forgotten keeps his story under his new id', async (_, isGuest) => {
  const { h, main, data } = await onlinePlayer(server, { more })
  read({ h, data })[0].subGames[0]!.winGame(1, 1)
  data.offlineGame.updateCash(-500)
  const emptied = await testServer()
  // Somebody else comes first on the emptied server and takes the id that would otherwise be given
  // out again, so the player really gets a new one.
  await onlinePlayer(emptied)
  Object.assign(main, { isGuest }).saveLoginInfo()
  if (!isGuest) {
    const refused = await testPlayer(emptied, { more, storage: h.storage })
    refused.main.startLogin()
    await refused.h.live(() => !refused.main.mode)
    // Until the next start he plays on as before.
    read(refused)[0].subGames[0]!.winGame(1, 1)
  }
  const player = await testPlayer(emptied, { more, storage: h.storage })
  const { appEnv } = player.h.page
  const isPlaying = vi.spyOn(appEnv.stack, 'isPlaying', 'get').mockReturnValue(true)
  player.main.startLogin()
  await player.h.live(() => player.main.retryFullLogin)
  isPlaying.mockRestore()
  // With another id the game starts anew, but never ends a game for it.
  expect([player.main.loginOK, player.h.page.appEnv]).toEqual([0, appEnv])
  // A new `appEnv` is the sign of the restart, which could not happen while a game seemed to be
  // running.
  await player.h.live(() => player.h.page.appEnv !== appEnv, 20_000)
  const again = player.h.page.appEnv.data
  expect(again.main.userId).not.toBe(main.userId)
  expect([read({ h: player.h, data: again })[0].totalStars, again.offlineGame.cash]).toEqual([3, 1500])
  await emptied.close()
})

test('each player of a device keeps his cash after a first login in a game, and on an emptied server', async () => {
  const [full, emptied] = [await testServer(), await testServer()]
  const owner = await testPlayer(full, { more })
  // A running game must not keep a first login from noting the player's id. He has no story under
  // that id yet, so `openStory` runs at once, and his place stays the same without a restart.
  vi.spyOn(owner.h.page.appEnv.stack, 'isPlaying', 'get').mockReturnValue(true)
  owner.main.startLogin()
  await owner.h.live(() => owner.main.loginOK)
  owner.data.offlineGame.updateCash(-500)
  const { storage } = owner.h
  for (const key of ['login', 'guest']) storage.write('records', 'QEV', key, '')
  const friend = await onlinePlayer(full, { more, storage })
  expect(friend.data.offlineGame.cash).toBe(2000)
  // Makes the friend's 1900 differ from both the owner's 1500 and the starting 2000, so the last
  // check shows whose cash was opened.
  friend.data.offlineGame.updateCash(-100)

  // The first one to come gets the id that the owner had.
  const { h, main } = await testPlayer(emptied, { more, storage })
  const { appEnv } = h.page
  main.startLogin()
  await h.live(() => h.page.appEnv !== appEnv)
  const { data } = h.page.appEnv
  // `renamePlayer` gives the friend's place the id and blanks the owner's entry that held it. With
  // two equal entries, `indexOf` would find the owner's place first and open 1500.
  expect([data.main.userId, data.offlineGame.cash]).toEqual([owner.main.userId, 1900])
  await Promise.all([full.close(), emptied.close()])
})
