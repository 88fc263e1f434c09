/*
 * Counts the quest events that one player's device gets around the end of a match. Each test
 * starts its own games with two players and collects ada's events in an array that fills while the
 * match, its replays and later visits go on. The expectations compare that array after each step,
 * so a second count shows up as extra entries.
 */
import { expect, onTestFinished, test } from 'vitest'
import { newDeviceOf } from '#pool/data/fixture.ts'
import { OnlineGames, type Player } from './fixture.ts'

/** Names of the events that a player's quests receive, without those of menus. */
function logOf({ appEnv, h }: Player) {
  const logged: string[] = []
  appEnv.data.main.addHubView('Log', h, key => {
    if (key === 'GameEnd' || key === 'AddBages') logged.push(key)
  })
  // Callers keep this very array: the callback goes on pushing into it after the return.
  return logged
}

async function twoPlayers() {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const players = [await games.addPlayer(), await games.addPlayer()]
  const [ada, bob] = players
  const leave = async () => {
    ada.screen.closeGame()
    // Waits until the closed game is gone, so that the next `enter` does not meet a table still
    // shutting down.
    await games.until(() => ada.ixo.deadOut)
  }
  return { games, players, ada, bob, logged: logOf(ada), leave }
}

test('quests count a match once, when it ends, and neither its replays nor a visit before', async () => {
  const { games, players, ada, bob, logged, leave } = await twoPlayers()

  // This match is left while it still runs, so nothing may be logged yet.
  const turns = await games.invite(ada, bob)
  await games.enter('8Ball_Online', turns, ada)
  await leave()
  expect(logged).toEqual([])

  const { gameId } = await games.seek(...players)
  await games.enter('8Ball_Online', gameId, ...players)
  bob.match.NT_ForceEnd('SURRENDER')
  await games.until(() => logged.length)
  // Replaying the round after the end must not log again; the two entries below are from the end
  // itself.
  ada.screen.gotoRound(0)
  await games.advance(5000)
  await leave()
  expect(logged).toEqual(['AddBages', 'GameEnd'])

  await games.enter('8Ball_Online', gameId, ada)
  await games.until(() => ada.state === 'stOverXSPvP')
  await games.advance(5000)
  await leave()
  expect(logged).toHaveLength(2)
}, 60_000)

test('who was away when his match ended has it counted at his first look at the result, once', async () => {
  const { games, players, ada, bob, logged, leave } = await twoPlayers()
  const gameId = await games.invite(ada, bob)
  await games.enter('8Ball_Online', gameId, ...players)
  // One stroke gives the match a recorded round, which the visits below can play back.
  await games.playShot(380)
  await leave()
  bob.match.NT_ForceEnd('SURRENDER')
  await games.until(() => ada.lobby.newOverNum)
  ada.lobby.doOverGamesData()

  const visit = async () => {
    await games.enter('8Ball_Online', gameId, ada)
    await games.until(() => ada.state === 'stAimRP')
    await leave()
    ada.open('8Ball_Online', gameId, 1)
    // `ada.state` may still be that of the table just left, so the wait also asks that the game is
    // not dead.
    await games.until(() => !ada.ixo.deadOut && ada.state === 'stOverXSPvP')
    await games.advance(5000)
    ada.screen.gotoRound(0)
    await games.advance(5000)
    await leave()
  }
  await visit()
  expect(logged).toEqual(['AddBages', 'GameEnd'])
  // The second visit takes the same path through replay and result, and the count stays at two.
  await visit()
  expect(logged).toHaveLength(2)

  // Another device has not seen the end, but by now it is older than the quest.
  const elsewhere = await games.addPlayer({ storage: newDeviceOf(ada.h) })
  elsewhere.appEnv.data.gifts.dataQuest.startTime = games.now
  const loggedThere = logOf(elsewhere)
  elsewhere.open('8Ball_Online', gameId, 1)
  await games.until(() => elsewhere.state === 'stOverXSPvP')
  elsewhere.screen.closeGame()
  await games.until(() => elsewhere.ixo.deadOut)
  expect(loggedThere).toEqual([])
})
