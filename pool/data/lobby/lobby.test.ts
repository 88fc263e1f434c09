/*
 * Plays the lobby of test players against one shared server and checks what it counts, stores and
 * reports. Replies and events arrive later than the calls that cause them, so the tests wait with
 * `live` until a condition holds. `restart` gives a new page, which shows what was stored and not
 * just held in memory.
 */
import { afterAll, expect, test } from 'vitest'
import type { InviteRule } from '#protocol/records.ts'
import { befriend, onlinePlayer, testPlayer, testServer } from '../fixture.ts'

const server = await testServer()
afterAll(() => server.close())

const rule: InviteRule = { mode: '8Ball', aimAid: 2, uiIXO: 'Pool' }

test('the lobby follows invitations and games, and marks what the player has not seen', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  const lobby = here.data.ixos.Pool
  const told: string[] = []
  for (const topic of ['Login', 'GamesEntry', 'SsnList'] as const)
    lobby.addHubView(topic, here.h, event => told.push(event))
  await here.h.live(() => lobby.isIXOLogined)
  expect([lobby.chip, lobby.gem, lobby.newItemNum, told]).toEqual([
    1000,
    20,
    0,
    ['LoginDone', 'NewItemNum', 'Reload'],
  ])

  // The bid of 3 gems shows up as `bidChip` in the invitation and goes to the invited player when
  // he accepts: 20 gems become 23.
  const invite = { ixo: 'Pool', to: here.main.userId!, text: 'Play?', rule, bidGem: 3 } as const
  there.main.ask('InviteIXO', invite, 10, () => {}, there.h)
  await here.h.live(() => lobby.newInviteNum)
  expect(lobby.allInvites).toMatchObject([{ frm: there.main.userId, bidChip: 3, isNew: 1 }])
  lobby.doInviteGamesData()
  expect(lobby.newItemNum).toBe(0)

  let gameId = ''
  here.main.ask(
    'AcceptIXOInvite',
    { ixo: 'Pool', frm: there.main.userId! },
    10,
    reply => {
      gameId = reply?.code === 0 ? reply.gameId : 'none'
    },
    here.h,
  )
  await here.h.live(() => lobby.liveGames.length)
  expect([lobby.liveGames[0]!.gameId, lobby.liveGames[0]!.isNew, lobby.gem]).toEqual([gameId, 1, 23])
  lobby.doLiveGamesData()
  // Round 3 is news, so the count rises to 1. Once that round is marked as watched, the same turn
  // leaves it at 0.
  const turn = { gameId, time: 1, round: 3, curUser: there.main.userId! }
  lobby.updateGameSsn(turn)
  expect([lobby.newItemNum, lobby.liveGames[0]!.round]).toEqual([1, 3])
  lobby.markGamePrg(gameId, 3)
  lobby.updateGameSsn(turn)
  expect(lobby.newItemNum).toBe(0)

  const answers: unknown[] = []
  // `deadOut` marks a released screen, whose callback must stay silent: only the second request
  // may add to `answers`.
  const closedScreen = { deadOut: 1 }
  lobby.NT_GetGameInfo(gameId, () => answers.push('too late'), closedScreen)
  lobby.NT_GetGameInfo(gameId, ({ code }) => answers.push(code), here.h)
  lobby.NT_DeleteGameSsn(gameId)
  await here.h.live(() => answers.length && told.at(-1) === 'NTError')
  expect(answers).toEqual([0])

  here.h.restart()
  const again = here.h.page.appEnv.data.ixos.Pool
  expect([again.getGamePrg(gameId), again.getGamePrg('other')]).toEqual([3, -1])
})

test('only the newest games are remembered, and looking at a list is not watching', async () => {
  const { h } = await testPlayer(null, { storage: (await onlinePlayer(server)).h.storage })
  const lobby = h.page.appEnv.data.ixos.Pool
  for (let i = 0; i < 105; i++) {
    lobby.markGamePrg(`game ${i}`, i)
    // Gives each game a later time. Saving keeps the latest 100 of 105, so game 4 is dropped and
    // game 5 stays.
    h.tick()
  }
  // Lower than the known round 104, so it changes nothing.
  lobby.markGamePrg('game 104', 2)
  h.restart()
  const again = h.page.appEnv.data.ixos.Pool
  expect([4, 5, 104].map(i => again.getGamePrg(`game ${i}`))).toEqual([-1, 5, 104])
})

test("a stage's score board has the friends' scores, and is kept while the page lives", async () => {
  const [here, friend, stranger] = [
    await onlinePlayer(server),
    await onlinePlayer(server),
    await onlinePlayer(server),
  ]
  await befriend(friend, here)
  for (const { h, data } of [friend, stranger]) {
    data.ixos.Pool.NT_SetOfflineScore('stage', 500, 0)
    await h.live(() => !data.main.dataLink!.pendingReqs.size)
  }
  // The first score request fixes the list of users, so the friend must be in it by then.
  await here.h.live(() => here.data.bdys.bdysList.list.length)
  const boards: unknown[] = []
  for (const count of [1, 2]) {
    here.data.ixos.Pool.NT_GetOfflineScore('stage', (...[, reply]) => boards.push(reply?.scores), here.h)
    await here.h.live(() => boards.length === count)
    // With the link down, the second pass can only be answered from `gameScoreHash`.
    here.main.dataLink!.disconnect()
  }
  const board = [{ userId: friend.main.userId, score: 500 }]
  expect(boards).toEqual([board, board])
})
