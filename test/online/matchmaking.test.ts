/*
 * Checks how a player finds an opponent and logs in, using the data classes without any screen.
 * All tests share one server, so a seeker left waiting in a room could be paired by a later one.
 * Each helper logs a new player in and collects the events told to him, and the tests compare
 * these lists in order.
 */
import { afterAll, expect, test } from 'vitest'
import { onlinePlayer, testServer } from '#pool/data/fixture.ts'
import { dataIXOMatch } from '#pool/data/matchmaking/dataIXOMatch.ts'
import { dataIXOScan } from '#pool/data/matchmaking/dataIXOScan.ts'
import { dataPoolMain } from '#pool/ixo/Pool/data/dataPoolMain.ts'

const server = await testServer()
afterAll(() => server.close())

async function inLobby() {
  const player = await onlinePlayer(server)
  await player.h.live(() => player.data.ixos.Pool.isIXOLogined)
  return player
}
async function matcherIn(room: string) {
  const { h, data } = await inLobby()
  const matcher = new dataIXOMatch(data, 'Pool', room)
  const told: string[] = []
  matcher.addHubView('Match', h, event => told.push(event))
  matcher.NT_StartMatch()
  // Returns when the matcher is either polling or has its answer, so the first player is already
  // waiting before the second one asks.
  await h.live(() => matcher.matchTimer || told.length)
  return { h, matcher, told }
}

test('the room matcher polls until it is paired, and a cancel that comes too late yields the game', async () => {
  expect((await matcherIn('Pool-8Ball-5')).told).toEqual(['NoChips'])
  expect((await matcherIn('Nowhere')).told).toEqual(['MatchError'])
  for (const isLate of [false, true]) {
    const first = await matcherIn('Pool-8Ball-1')
    const second = await matcherIn('Pool-8Ball-1')
    // The second player has asked by now, so the cancel finds the pair already made. `MatchDone`
    // must come and `cancelled` must not.
    if (isLate) first.matcher.NT_CancelMatch(() => first.told.push('cancelled'), first.h)
    await first.h.live(() => first.told.length)
    expect([first.told, second.told]).toEqual([['MatchDone'], ['MatchDone']])
  }
})

test('a seeker picks only a player who still waits, and a closed search answers with an error', async () => {
  const { h, data } = await inLobby()
  const scan = new dataIXOScan(data)
  const told: string[] = []
  const note = (...[result]: readonly [string, ...unknown[]]) => told.push(result)
  scan.NT_StartScan(null, note, h)
  // The later requests need a scan that has started, so its answer is awaited first.
  await h.live(() => told.length)
  scan.NT_Scan(note, h)
  scan.NT_StartSeek('Pool-8Ball-2', 500, note, h)
  scan.NT_SeekGame(800, note, h)
  scan.NT_PickPlayer('nobody', note, h)
  await h.live(() => told.length === 5)
  scan.uiClose()
  scan.NT_SeekGame(800, note, h)
  // Two ticks without any waiting for the network are enough, because a closed search answers by
  // itself.
  h.tick(2)
  expect(told).toEqual(['Done', 'Done', 'Done', 'Wait', 'Gone', 'NTError'])
})

test("the module's own session logs in with a saved token that the server accepts, and again after a drop", async () => {
  const { h, data, main } = await inLobby()
  const saved = { userId: main.userId, serverAddr: data.ixos.Pool.matchSvr, loginTime: 1 }
  const session = new dataPoolMain({}, data)
  const told: string[] = []
  // Drops `Start`, so that each login attempt adds one entry.
  session.addHubView('Login', h, event => event === 'Start' || told.push(event))
  for (const record of [
    {},
    saved,
    { ...saved, userToken: 'wrong' },
    { ...saved, userToken: main.userToken },
  ]) {
    const before = told.length
    session.db.write('game', record)
    session.startLogin()
    await h.live(() => told.length > before)
  }
  // Reports a lost connection. The session must log in again with the last saved token, without
  // another `startLogin`.
  session.OnNtEvent(-1)
  await h.live(() => told.length === 5)
  expect(told).toEqual(['NoLoginInfo', 'NeedPassword', 'NTError', 'LoginDone', 'LoginDone'])
})
