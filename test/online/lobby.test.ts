/*
 * Drives the online lobby by taps against a server in the same process: rooms and chips, searches,
 * "again", invitations, and returning to a match after a reload, a lost network or on another
 * device. The usual path is atRooms, a tap on a room, atTable, resign and leaveResult. All players
 * share the clock of `games`, which is new for each test, so chips and matches do not carry over.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import { newDeviceOf } from '#pool/data/fixture.ts'
import { admission, ROOMS } from '#pool/ixo/Pool/dlc/online/rooms.ts'
import type { suGameScanXS } from '#pool/ixo/Pool/dlc/search/suGameScanXS.ts'
import { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { scripts } from '#pool/scripts.ts'
import { openingRound } from '#pool/ui/app/onlineGames.ts'
import type { UserBox } from '#pool/ui/css/boxes.ts'
import { uiARStart } from '#pool/ui/dlc/ar/uiARStart.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { uiPadUITabGrp } from '#pool/ui/frames/uiPadUITabGrp.ts'
import { tapReady } from '../ar/fixture.ts'
import { OnlineGames, type Player } from './fixture.ts'

let games: OnlineGames
beforeEach(async () => {
  games = await OnlineGames.start()
})
afterEach(() => games.close())

/**
 * An open dialog comes before the screen beneath it, as it is the one to be operated.
 */
const topBox = ({ appEnv }: Player) => ((appEnv.curPmt ?? appEnv.getTopAppUI()) as { uiBox: Item }).uiBox
/**
 * Undefined when no search is open, which the tests use as proof that nobody is seeking.
 */
const searchOf = ({ appEnv }: Player) => (appEnv.uiPoolStart!.curSubUI as suGameScanXS | null)?.search
/**
 * Aims 10 units inside the item's origin, and then gives the tap 700 ms to take effect.
 */
async function tap(player: Player, id: string, box = topBox(player)) {
  const [x, y] = box.requireItem(id).local2Scr([10, 10])
  player.h.tap(x, y)
  await games.advance(700)
}
/** Waits for a dialog, answers it, and gives its text. */
async function answer(player: Player, button = 'Btn1') {
  const { appEnv } = player
  // The waiting dialog is passed over, as it asks nothing.
  await games.until(() => appEnv.curPmt && appEnv.curPmt !== appEnv.dlgWait)
  await games.advance(500)
  // Read before the tap, which closes the dialog.
  const text = topBox(player).requireItem('TxtInfo').getText()
  await tap(player, button)
  return text
}
async function atRooms() {
  const player = await games.addPlayer({ more: scripts })
  player.h.position = [30, 30]
  await games.advance(1000)
  await tap(player, 'BtnOnline')
  return player
}
async function atTable(player: Player) {
  const top = () => player.appEnv.getTopAppUI()
  await games.until(() => top() instanceof GameUI)
  // The lobby opened this game, not Player.open, so the helper sets `ixo` itself; state and match
  // depend on it.
  player.ixo = (top() as GameUI).ixo
  await games.until(() => player.state)
  await games.advance(500)
}
async function leaveResult(player: Player, button: string) {
  // The buttons are tapped 5 seconds after the result state begins, in the box of that state and
  // not of the screen.
  await games.until(() => player.state === 'stOverXSPvP')
  await games.advance(5000)
  await tap(player, button, (player.ixo.curState as unknown as { uiBox: Item }).uiBox)
  await games.advance(1000)
}
/** The player leaves a live match by its close button. */
async function resign(player: Player) {
  // A fixed point on the screen, where the close button lies; the question that follows is
  // answered with yes.
  player.h.tap(700, 90)
  await answer(player)
}

// Both limits of a room are tested at their edge: 2000 chips still open the first room, 2001 are
// too many for it.
test.each([
  [0, 'open tooFew tooFew tooFew'],
  [2000, 'open open open tooFew'],
  [2001, 'tooMany open open tooFew'],
  [10_000, 'tooMany open open open'],
])('with %i chips the rooms are: %s', (chips, states) => {
  expect(ROOMS.map(room => admission(room, chips)).join(' ')).toBe(states)
})

test('a game opens at the first round that the player has not watched', () => {
  // Columns are the last round watched (-1 for none), the current round, whether the game has
  // ended, and the round expected. In a running game the choice stops at the round before the
  // current one, so 5 of 5 gives 4. In an ended one 2 of 5 gives 3, but 4 of 5 starts again at 0,
  // as nothing unwatched is left.
  const cases = [
    [-1, 5, false, 0],
    [3, 5, false, 4],
    [5, 5, false, 4],
    [0, 0, false, 0],
    [4, 5, true, 0],
    [2, 5, true, 3],
    [5, 5, true, 0],
  ] as const
  for (const [watched, current, hasEnded, round] of cases)
    expect(openingRound(watched, current, hasEnded), `${watched} of ${current}`).toBe(round)
})

test('two players meet in a room; "again" seeks there once more, and the finished game can be deleted', async () => {
  const [winner, loser] = [await atRooms(), await atRooms()]
  for (const player of [winner, loser]) await tap(player, 'Room2')
  await games.until(() => searchOf(winner)?.phase === 'found')
  // Going back after an opponent was found must not cancel the match: both still arrive at the
  // table.
  winner.appEnv.uiPoolStart!.curSubUI!.goBack!()
  for (const player of [winner, loser]) await atTable(player)
  await resign(loser)
  await leaveResult(loser, 'BtnHome')
  await leaveResult(winner, 'BtnReset')
  // Both began with 1000 and the room plays for 500.
  expect([winner.lobby.chip, loser.lobby.chip]).toEqual([1500, 500])
  expect([searchOf(winner)?.initVO.roomInfo.chip, searchOf(loser)]).toEqual([500, undefined])

  await games.until(() => searchOf(winner)?.phase === 'seeking')
  await tap(winner, 'BtnCancel')
  // Long enough for a bot to have come, had the search gone on after the cancel.
  await games.advance(15_000)
  expect([searchOf(winner), winner.lobby.liveGames, topBox(winner).findItemById('Search')]).toEqual([
    undefined,
    [],
    null,
  ])

  loser.appEnv.showUI('ui', 'uiMyGames', uiPadFrmStack, { ixo: 'Pool' })
  await games.advance(1000)
  await tap(loser, 'btnTab2')
  // Calls the handler directly. The game must vanish from the data and from the list, without a
  // dialog left open.
  topBox(loser).requireItem('BtnDel').OnClick!(1, 0)
  await games.advance(500)
  expect([loser.lobby.overGames, topBox(loser).findItemById('BtnDel'), loser.appEnv.curPmt]).toEqual([
    [],
    null,
    null,
  ])
})

test('a page that is loaded anew in a live match returns to the table, and "again" knows the room', async () => {
  const player = await atRooms()
  await tap(player, 'Room2')
  await atTable(player)
  player.reload()
  // Nothing is tapped after the reload: the login alone has to bring the player back to his match.
  await atTable(player)
  expect(player.state).toBe('stAim')
  await resign(player)
  await leaveResult(player, 'BtnReset')
  // The page that knew the room is gone, so "again" must have learnt it from the match.
  expect(searchOf(player)?.initVO.roomInfo.chip).toBe(500)
})

test('a match that goes on without its player takes him back after a lost network, and on another device', async () => {
  const player = await atRooms()
  const { net } = player.h
  await tap(player, 'Room2')
  await games.until(() => searchOf(player)?.phase === 'found')
  // Refuses new connections before cutting the present ones, so that no reconnect slips in
  // between.
  net.down = 1
  net.drop()
  expect(await answer(player)).toBe('No network connection available.')
  await games.until(() => player.appEnv.getTopAppUI() === player.appEnv.mainUIDock)
  await games.advance(3000)
  net.down = 0
  // With the network back, the match opens without a tap.
  await atTable(player)

  // A second device with the same account, taken from the first one's storage.
  const other = await games.addPlayer({ more: scripts, storage: newDeviceOf(player.h) })
  other.appEnv.showUI('ui', 'uiMyGames', uiPadFrmStack, { ixo: 'Pool' })
  await atTable(other)
  expect([other.match.gameId, other.appEnv.stack.frames.length]).toEqual([player.match.gameId, 3])
  await resign(other)
  await leaveResult(other, 'BtnReset')
  expect(searchOf(other)?.initVO.roomInfo.chip).toBe(500)
})

test('a match that cannot be opened leaves its player time between the messages', async () => {
  const player = await atRooms()
  await tap(player, 'Room2')
  await atTable(player)
  // Names an import that does not exist. Spread after `scripts`, it replaces the real code of this
  // mode.
  const broken = async () => ({ imports: () => ['ixo/Pool/away'] })
  const more = { ...scripts, 'ixo/Pool/game/8Ball_Online': broken }
  const other = await games.addPlayer({ more, storage: newDeviceOf(player.h) })
  for (let i = 0; i < 2; i++) {
    expect(await answer(other)).toBe('Network error.')
    // For 8 seconds after the answer no message may come up; the next pass then waits for the
    // following attempt.
    await games.advance(8000)
    expect(other.appEnv.curPmt).toBeNull()
  }
})

test('without the code of the match nobody is put into a search', async () => {
  const player = await atRooms()
  const { page } = player.h
  // Fails each load of code on this page only; the rival below has a page of his own.
  page.fetchCode = (_, func, obj) => func.call(obj, 'status 404')
  await tap(player, 'Room1')
  expect(await answer(player)).toBe(page.cssLib.txt.error.网络错误)
  expect(searchOf(player)).toBeUndefined()
  const rival = await atRooms()
  await tap(rival, 'Room1')
  await games.until(() => searchOf(rival)?.phase === 'found')
  // The rival has found an opponent, yet this player still has his 1000 chips, so he was neither
  // matched nor charged.
  expect(player.lobby.chip).toBe(1000)
})

test('a match in AR is opened again in AR; its prompt shows the time left, and asks who turns back', async () => {
  const player = await atRooms()
  const { appEnv } = player
  appEnv.mainUIDock!.setCurTab(0, 'Quick')
  // Gives the AR prompt only while no dialog covers it, which makes it usable as a condition to
  // wait for.
  const prompt = () => {
    const top = player.appEnv.getTopAppUI()
    return top instanceof uiARStart && !player.appEnv.curPmt ? top : null
  }
  const settled = async () => {
    await games.until(prompt)
    await games.advance(1000)
  }
  appEnv.uiPoolStart!.showSubUI('suGameScanXS', { game: '8Ball', AR: 1, roomInfo: ROOMS[0] })
  await settled()
  await games.advance(60_000)
  player.reload()
  await settled()
  // The clock must have run on through the reload after the minute spent waiting. The wide range
  // allows for the time of searching and loading; a missing prompt counts as 0 and fails.
  const left = prompt()?.uiBox.requireObj('Clock').getTime() ?? 0
  expect(left > 80_000 && left < 120_000, `${left}`).toBe(true)
  // Btn2 declines and the prompt has to come back; Btn1 leaves.
  for (const button of ['Btn2', 'Btn1'] as const) {
    // The second time, a surface is being sought.
    if (button === 'Btn1') tapReady(player.h)
    // 27 is the key code of Escape.
    player.h.key(27)
    expect(await answer(player, button)).toBe('Are you sure to leave the current game?')
    if (button === 'Btn2') await settled()
  }
  await games.until(() => player.appEnv.getTopAppUI() === player.appEnv.mainUIDock)
  // Leaving has ended the match, which is now listed among the finished ones.
  expect(player.lobby.overGames).toHaveLength(1)
})

test('a bot comes when nobody does, and a player without chips gets support three times a day', async () => {
  const player = await atRooms()
  const { Match } = player.appEnv.uiPoolStart!.cssLib.txt
  // One lost match against a bot, from the table back to the rooms. Nobody else is on this server,
  // so the opponent has to be one.
  const lose = async () => {
    await atTable(player)
    expect(player.match.isBotGame).toBe(1)
    await resign(player)
    await leaveResult(player, 'BtnHome')
  }
  // Two stakes of 500 use up the 1000 chips of a new player.
  for (let i = 0; i < 2; i++) {
    await tap(player, 'Room2')
    await lose()
  }
  await tap(player, 'Room2')
  expect([player.lobby.chip, searchOf(player)]).toEqual([0, undefined])

  await tap(player, 'Room1')
  // Declining the support leaves the chips at 0 and starts no search.
  expect(await answer(player, 'Btn2')).toBe(Match.免费支援Info)
  expect([player.lobby.chip, searchOf(player)]).toEqual([0, undefined])
  // Each time the support is accepted it leads straight into a match, and the loss makes the
  // player poor again for the next pass.
  for (let i = 0; i < 3; i++) {
    await tap(player, 'Room1')
    await answer(player)
    await lose()
  }
  // The fourth request of the day gets the text about too few chips instead of an offer.
  await tap(player, 'Room1')
  expect([await answer(player), searchOf(player)]).toEqual([Match.不足Info, undefined])
})

test('without a position a room still seeks and AR does not; a lost server ends the search', async () => {
  const player = await atRooms()
  const entry = player.appEnv.uiPoolStart!
  const { Match } = entry.cssLib.txt
  player.h.position = 'refused'
  entry.showSubUI('suGameScanXS', { game: '8Ball', AR: 1, roomInfo: ROOMS[0] })
  // For AR a declined question ends the matter. In the loop below either answer leads to a search,
  // as an ordinary room can do without a position.
  expect([await answer(player, 'Btn2'), searchOf(player)]).toEqual([Match.定位失败Info, undefined])
  for (const button of ['Btn1', 'Btn2'] as const) {
    await tap(player, 'Room1')
    await answer(player, button)
    await games.until(() => searchOf(player)?.phase === 'seeking')
    await tap(player, 'BtnCancel')
  }

  // The position is given back first, so that its question does not come before the network error.
  player.h.position = [30, 30]
  // Points the search to a local port where no server listens.
  player.lobby.matchSvr = '127.0.0.1:1'
  await tap(player, 'Room1')
  expect([await answer(player), searchOf(player)]).toEqual([Match.网错Info, undefined])
})

test('my games withdraws, rejects and accepts invitations, and opens the game where it stands', async () => {
  const players = [await atRooms(), await atRooms()]
  const [host, guest] = players
  for (const { appEnv } of players) appEnv.showUI('ui', 'uiMyGames', uiPadFrmStack, { ixo: 'Pool' })
  await games.advance(1000)
  for (const player of players) await tap(player, 'btnTab3')
  // Each row says who ends the invitation and how. Accepting comes last because it opens a game
  // for the guest.
  for (const [player, button] of [
    [host, 'BtnCancel'],
    [guest, 'BtnReject'],
    [guest, 'BtnAccept'],
  ] as const) {
    host.lobby.NT_SendInvite(guest.id, 'Play?', { mode: '9Ball', aimAid: 2, uiIXO: 'Pool' }, 0)
    // An invitation is listed on both sides, so both must have it before the button is tapped, and
    // both must have lost it afterwards.
    await games.until(() => players.every(({ lobby }) => lobby.allInvites.length))
    await tap(player, button)
    expect(
      players.map(({ lobby }) => lobby.allInvites.length),
      button,
    ).toEqual([0, 0])
  }
  await atTable(guest)
  await tap(host, 'btnTab1')
  const note = () => topBox(host).requireItem('TextNote').getText()
  expect(note()).toBe('Waiting for opponent')
  // The guest keeps the table as long as he pots, so the number of his strokes is open.
  while (note() !== 'Waiting for your move') {
    await games.until(() => guest.state === 'stAim')
    // Softly: a hard break can pot the 9 and end the game.
    guest.shoot(60)
    // Time for the shot to run out and for the host's list to hear of it. Were the note still old,
    // the loop would wait for a stroke that the guest no longer has.
    await games.advance(15_000)
  }
  await tap(host, 'BtnEnter')
  await atTable(host)
  // The host first stands before the guest's round and has to start it; he can aim after watching.
  expect([host.state, host.match.gameInfo?.rule?.mode]).toEqual(['stAimRP', '9Ball'])
  await tap(host, 'BtnStartRP')
  await games.until(() => host.state === 'stAim')

  // The guest must be away from the table when the match ends, or he would see the result at once
  // and have nothing new in his list.
  guest.screen.closeGame()
  await games.advance(1000)
  host.match.NT_ForceEnd('SURRENDER')
  await games.until(() => host.state === 'stOverXSPvP' && guest.lobby.overGames.length)
  await games.advance(1000)
  // The host has watched the end himself, so it counts as new for the guest alone.
  expect([host, guest].map(({ lobby }) => lobby.newOverNum)).toEqual([0, 1])
  await tap(guest, 'btnTab2')
  // Keeps hold of the tab's box, so that the mark can be read again when the game has closed over
  // it.
  const { uiBox } = (guest.appEnv.getTopAppUI() as uiPadUITabGrp).curTabUI!
  const isMarked = () => uiBox.requireItem<UserBox>('Pic').objMark?.getDisplay()
  expect(isMarked()).toBe(1)
  await tap(guest, 'TextState', uiBox)
  await atTable(guest)
  expect(guest.match.gameId).toBe(host.match.gameId)
  guest.screen.closeGame()
  await games.advance(1000)
  // Opening the finished game has cleared its mark in the list.
  expect(isMarked()).toBeFalsy()
})
