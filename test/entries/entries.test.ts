/*
 * Opens the entry screens of the game on test pages, taps their buttons and checks which screen,
 * dialog or panel follows. Screens that need the network get a test server. Its answers arrive in
 * real time, so those tests wait with `waitInRealTime` before they go on in simulated ticks.
 * Panels and video loading are replaced where a test is about what the entry screen asks for, and
 * not about what then happens inside.
 */
import { expect, test } from 'vitest'
import type { Drawable } from '#host/hud/types.ts'
import { waitInRealTime } from '#pool/data/fixture.ts'
import { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import type { uiPoolEntry } from '#pool/ixo/Pool/ui/otherEntries/videoWall/uiPoolEntry.ts'
import type { ChallengeButton } from '#pool/ixo/Pool/ui/otherEntries/widgets/ballButtons.ts'
import type { SmallSwitch } from '#pool/ixo/Pool/ui/otherEntries/widgets/keys.ts'
import type { LoginButton } from '#pool/ixo/Pool/ui/otherEntries/widgets/loginButtons.ts'
import type { MenuRow } from '#pool/ixo/Pool/ui/otherEntries/widgets/menuButtons.ts'
import type { UserBox } from '#pool/ui/css/boxes.ts'
import type { uiMainGame } from '#pool/ui/dlc/dock/uiMainGame.ts'
import type { uiMainIntel } from '#pool/ui/dlc/news/uiMainIntel.ts'
import entryWidgets from '../pages/entryWidgets.ts'
import news from '../pages/news.ts'
import sideMenus from '../pages/sideMenus.ts'
import videoWall from '../pages/videoWall.ts'
import { openPage } from './fixture.ts'

/**
 * A point inside a wide row, counted from the row's own origin.
 */
const ON_BAR = [300, 50]

test('side menus: the online one follows the link, and the offline one starts a game', async () => {
  const { h, appEnv, item, tap, screen } = await openPage(sideMenus)
  await waitInRealTime(h, () => appEnv.uiPoolMain?.isIXOOnline)
  h.tick(60)
  const { main, ixos } = appEnv.data
  expect([item('TxtChip').getText(), item('UserSlot').getPos()[0]]).toEqual([String(ixos.Pool.chip), -20])

  tap('BigOnlineGame', [0, 50])
  h.tick(90)
  // The online choice swaps the left menu for the right one, with no hint as long as there is a
  // connection.
  expect(['MenuL', 'MenuR', 'HudHint'].map(id => item(id).getDisplay())).toEqual([0, 1, 0])
  // A sub-screen without a script ends in a message.
  tap('MenuR Btn02', ON_BAR)
  h.until(() => appEnv.curPmt === appEnv.dlgInfo)
  appEnv.closePmt()
  h.tick(30)

  // The event is sent by hand, so the screen is told that it is offline while the server still
  // runs. The same tap must now open no message, and the hint comes up instead.
  main.notifyHubedView('Login', 'NTOffline', main)
  h.tick(30)
  tap('MenuR Btn02', ON_BAR)
  expect([appEnv.curPmt, item('HudHint').getDisplay()]).toEqual([null, 1])

  tap('BigOfflineGame', [0, 50])
  h.tick(90)
  // A locked row answers with a talk dialog. That has to be closed before the row, once unlocked,
  // can start the game.
  item<ChallengeButton>('MenuL Btn04').setLock(1)
  tap('MenuL Btn04', ON_BAR)
  expect(appEnv.curPmt).toBe(appEnv.dlgTalk)
  appEnv.closePmt()
  h.tick(30)
  item<ChallengeButton>('MenuL Btn04').setLock(0)
  tap('MenuL Btn04', ON_BAR)
  h.until(() => screen() === 'uiVovStory')
  expect(appEnv.getTopAppUI()).toMatchObject({ startVO: { timeLimit: 60_000, rule: { dizzy: 0 } } })
})

async function openWall(offline = false) {
  const page = await openPage(videoWall, {}, offline)
  // The dock, its tab and the entry inside it appear one after the other, so each may still be
  // absent while this is asked again and again.
  const shown = () => (page.appEnv.mainUIDock?.tabUIs[0] as uiMainGame | undefined)?.entryUI
  page.h.until(shown)
  return { ...page, entry: shown() as uiPoolEntry }
}

test('video wall: with an older game the story asks first, in words', async () => {
  const { h, appEnv, entry, tap } = await openWall(true)
  const entered: object[] = []
  // Takes the place of the story panel and keeps what it was entered with, so no story really
  // starts.
  entry.addPanel({ name: 'suOfflineStory', enter: (_, vo) => entered.push(vo), leave() {} })
  appEnv.data.offlineGame.hasOldGame = 1
  h.tick(40)
  tap('BtnStory1')
  // Until the dialog is answered, the panel must not have been entered.
  expect([appEnv.dlgTalk.uiBox.requireItem('Btn2').requireObj('TextU').getText(), entered]).toEqual([
    entry.cssLib.txt.旧版本,
    [],
  ])
  // Answer 0 goes on to the story in spite of the older game.
  appEnv.dlgTalk.closeDlg(0)
  h.until(() => entered.length)
  expect(entered).toMatchObject([{ story: { codeName: 'ZellLife' } }])
})

test('video wall: online modes wait for the lobby; a sub-screen takes the menus away; a long name is cut', async () => {
  const { h, appEnv, entry, item, tap, screen } = await openWall()
  const entered: object[] = []
  entry.addPanel({ name: 'suOnlineRooms', enter: (_, vo) => entered.push(vo), leave() {} })
  h.tick(25)
  // The lobby is not there yet, so this tap must lead nowhere.
  tap('BtnOnline')
  expect(entered).toEqual([])

  await waitInRealTime(h, () => entry.isNTStuffShowed)
  tap('BtnOnline')
  expect([entered, item('BtnQuick').getDisplay(), item('HudMsk').getDisplay()]).toEqual([
    [{ game: '8Ball' }],
    0,
    1,
  ])
  entry.closeSubUI()
  h.tick(30)

  // The slot grows with the name between two limits: 240 is enough for `Al`, and 30 wide letters
  // stop at 450.
  for (const [userName, w] of [
    ['Al', 240],
    ['W'.repeat(30), 450],
  ] as const) {
    item('UserName').setText(userName)
    entry.adjustNameSize()
    expect(item('UserSlot').getW()).toBe(w)
  }
  // Five stored wins reach the new game as a `dizzy` of 0.005.
  h.page.setCookie('QuickGame', 'WinNum', '5', 0)
  tap('BtnQuick')
  h.until(() => screen() === 'uiVovStory')
  expect(appEnv.getTopAppUI()).toMatchObject({ startVO: { rule: { dizzy: 0.005 } } })
})

test('video wall: two players take turns with three clips, and the row of players flips to the next ones', async () => {
  const { h, entry, item } = await openWall(true)
  // Nothing is really loaded, so the test itself has to tell the players when a clip is ready.
  Object.assign(h.running.platform.loader, { video() {} })
  const opened: string[] = []
  const players = ['Video', 'Video2'].map(
    id => item(id).requireObj() as Drawable & { loaded(ok: true, frames: number): void },
  )
  players.forEach((video, i) => {
    // Notes the player and the clip, runs the real method from the prototype, and reports 40
    // loaded frames 5 frames later.
    video.openVideo = address => {
      opened.push(`${i} ${address.split('/').at(-1)}`)
      Object.getPrototypeOf(video).openVideo.call(video, address)
      h.page.appEnv.form.setFrameout(5, () => video.loaded(true, 40), video)
    }
  })
  // Called on the prototype, past the wrapper above, so this first clip is missing from `opened`.
  Object.getPrototypeOf(players[0]).openVideo.call(players[0], 'video2.mp4')
  players[0].loaded(true, 40)
  h.tick(220)
  expect(opened).toEqual(['1 video_alpha.mp4', '0 video2.mp4', '1 video.mp4'])

  const curUsers = Array.from({ length: 20 }, (_, i) => `u${i}`)
  entry.showHotUsers(
    Object.assign(new dataViewHub<{ ShowUsers: { Users: undefined; NTError: undefined } }>(h.page), {
      curUsers,
    }),
  )
  const { users } = h.page.appEnv.data
  // Compares the user objects themselves and returns the id that belongs to the one shown in the
  // first place of a face.
  const firstOf = (face: string) =>
    curUsers.find(id => users.getUserInfo(id) === item<UserBox>(`${face} user_0 UserPic`).user)
  expect([firstOf('BoxUser1'), firstOf('BoxUser2')]).toEqual(['u0', 'u8'])
  // A face holds 8 users, so the two start at `u0` and `u8`. After the flip the first face has
  // been filled again, from `u16`, while the second keeps its users.
  h.advance(8000)
  expect([firstOf('BoxUser1'), firstOf('BoxUser2')]).toEqual(['u16', 'u8'])
})

test('news tab: reading the news is remembered, and two such tabs slide over each other', async () => {
  const { h, appEnv } = await openPage(news, { properties: { Language: 'EN' } })
  await waitInRealTime(h, () => appEnv.mainUIDock?.curTabIdx === 1)
  const { main, note } = appEnv.data
  const dock = appEnv.mainUIDock!
  const [first, second] = [1, 2].map(index => dock.tabUIs[index] as uiMainIntel)
  h.tick(20)
  main.newGameNotVer = 7
  const [x, y] = first.gameNote.local2Scr([300, 80])
  h.tap(x, y)
  // The version is kept twice: as text in the cookie and as a number in `main`.
  expect([h.page.getCookie('QEV', 'GameNoteVer'), main.gameNoteVer]).toEqual(['7', 7])
  expect(JSON.stringify(h.stage.dialogs)).toContain('/news/index_en.htm')

  for (const userId of ['a', 'b']) note.notifyHubedView('FeedEntry', 'NewFeed', userId)
  // Two entries came in, and the flag shows the user of the later one. Opening the list takes it
  // away.
  expect(first.flagHud?.user).toBe(appEnv.data.users.getUserInfo('b'))
  note.openNoteList()
  expect(first.objFriendsFeed.findItemById('Flag')).toBeNull()

  const shown = () => [first, second].map(tab => tab.uiBox.getDisplay())
  dock.setCurTab(2)
  h.tick(5)
  // Both tabs are shown while one slides over the other.
  expect(shown()).toEqual([1, 1])
  // Back before the slide has ended.
  dock.setCurTab(1)
  h.tick(60)
  // Turning back halfway must not leave the second tab on show, nor hide the first when the
  // broken-off slide would have ended.
  expect(shown()).toEqual([1, 0])
})

test('widgets: switch, greyed rows and the login button', async () => {
  const { h, item, tap, screen } = await openPage(entryWidgets)
  await waitInRealTime(h, () => screen() === 'Gallery')
  h.tick(80)
  const told: unknown[] = []
  item<SmallSwitch>('Switch')._OnClick = checked => told.push(checked)
  tap('Switch')
  expect([item('Switch HudBtn').getPos()[0], item('Switch HudOn').getDisplay()]).toEqual([-50, 0])
  for (const id of ['BallL', 'RowL', 'RowR']) {
    const button = item<MenuRow>(id)
    button._OnClick = () => told.push(id)
    button.setGray(1)
    tap(id, ON_BAR)
  }
  // The switch starts on, so its first tap reports 0. Of the greyed rows, `RowR` still answers a
  // tap.
  expect(told).toEqual([0, 'RowR'])

  const login = item<LoginButton>('Login')
  // No login is running yet, so the error is not shown. The same call after `startLogin` is.
  login.loginError('too late')
  expect([login.expanded, item('Login HudBG').getW(), item('Login HudInfo').getDisplay()]).toEqual([
    1, 600, 0,
  ])
  login.startLogin()
  login.loginError('no link')
  expect([item('Login HudInfo').getText(), item('Login HudInfo').getDisplay()]).toEqual(['no link', 1])
})
