/*
 * Drives the chat tab, the strangers' list and the bulletins through the screen of one player,
 * Ann, against a test server. Other players act through their data alone, without screens. The
 * tests share Ann and her state and must run in order: the second one uses the group that the
 * first has made.
 */
import { afterAll, expect, test } from 'vitest'
import { befriend, onlinePlayer, testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { playerAtScreen } from '../../forms/fixture.ts'

const server = await testServer({ admins: ['100001'] })
afterAll(() => server.close())
const ann = await playerAtScreen(server)
const { h, app } = ann
const until = (test: () => unknown) => waitInRealTime(h, test)
async function showTab() {
  // `uiChat` asks a guest to register as soon as it is shown, and that question would get in the
  // way of the taps.
  app().data.main.isGuest = 0
  app().mainUIDock!.setCurTab(1)
  await until(() => ann.has('Strangers'))
  h.tick(30)
}
async function tapRow(id: string, screen: string) {
  // The row's place depends on the list, so the tap's height is worked out from the row itself, 80
  // below its top.
  h.tap(400, ann.item(id).local2Scr([0, 80])[1]!)
  await until(() => ann.screen() === screen)
  h.tick(40)
  // A screen may put up a busy notice while it loads; the next tap has to wait until that is gone.
  await until(() => !app().curPmt)
  h.tick(40)
}

test('a stranger is answered and moves to the chats; a swipe deletes the chat; friends form a group', async () => {
  const bob = await onlinePlayer(server)
  const row = `Chat_${bob.main.userId}`
  await showTab()
  bob.data.chats.getSsnByUser(app().data.main.userId!).sendText('At 8:30?')
  await until(() => ann.item('Strangers Mark').getDisplay())
  await tapRow('Strangers', 'uiAcstList')
  expect(ann.item(`${row} TextHint`).getText()).toBe('At 8:30?')
  await tapRow(row, 'uiChat')
  await ann.fill('EdInput', 'Yes: 8:30')
  await ann.tap('BtnBack')
  // The answer has made the stranger's chat an ordinary one, so its row has left this list and is
  // found in the tab after the next step back.
  expect(ann.has(row)).toBe(false)
  await ann.tap('BtnBack')
  expect([ann.item(`${row} TextHint`).getText(), app().data.chats.newRedNum]).toEqual(['Yes: 8:30', 0])

  const y = ann.item(row).local2Scr([0, 80])[1]!
  // A swipe of 200 to the left, which is more than the 150 that the delete button takes.
  h.drag([600, y], [550, y], [400, y])
  h.tick(20)
  await ann.tap(`${row} BtnDel`)
  // With no chat left here, the group made below is the first in `liveSsns` when the next test
  // looks for it.
  expect([ann.has(row), app().data.chats.liveSsns]).toEqual([false, []])

  await befriend({ h, data: app().data, main: app().data.main }, bob)
  await until(() => app().data.bdys.bdysList.list.length)
  await ann.tap('Chats BtnAdd')
  await ann.choose(0)
  await until(() => ann.screen() === 'uiChat')
  h.tick(40)
  await ann.fill('EdInput', 'All here?')
  // Waits until the group has reached Bob as well: a chat with an `ssnId` is a group.
  await bob.h.live(() => bob.data.chats.liveSsns[0]?.ssnId)
  await ann.tap('BtnBack')
})

test('a stranger whose chat was deleted is listed when he writes again; an answer brings both lines up', async () => {
  const cleo = await onlinePlayer(server)
  const { chats, main } = app().data
  chats.removeAcst(chats.getAcstByUser(cleo.main.userId!))
  cleo.data.chats.getSsnByUser(main.userId!).sendText('Still there?')
  await until(() => ann.item('Strangers Mark').getDisplay())
  await tapRow('Strangers', 'uiAcstList')
  const row = `Chat_${cleo.main.userId}`
  expect(ann.item(`${row} TextHint`).getText()).toBe('Still there?')

  const [group] = chats.liveSsns
  // Gives the group a line newer than Cleo's, so that her chat can come out above it only through
  // Ann's answer.
  group!.sendText('Ready?')
  await tapRow(row, 'uiChat')
  await ann.fill('EdInput', 'Sure!')
  await ann.tap('BtnBack')
  await ann.tap('BtnBack')
  const y = (id: string) => ann.item(id).local2Scr([0, 0])[1]!
  // A smaller y is higher up: Cleo's chat, then the strangers' row, then the group.
  expect([y(row) < y('Strangers'), y('Strangers') < y(group!.dbListName)]).toEqual([true, true])
})

test('a bulletin is written, published and read; a refusal keeps what was typed', async () => {
  app().isAdmin = 1
  await ann.open('uiAddBulletin')
  await ann.fill('EdURL', 'season.html')
  await ann.message()
  await ann.fill('EdTitle', 'New season', 'avt/user1')
  // The address was typed before the refusal and must still be there after the title is filled in.
  expect([ann.item('TxtTitle').getText(), ann.item('EdURL').getText()]).toEqual(['New season', 'season.html'])
  await ann.tap('BtnSave')
  await ann.open('uiBulletins')
  await until(() => ann.has('BtnPub') && !app().curPmt)
  h.tick(40)
  await ann.tap('BtnPub')

  h.restart()
  await ann.online()
  // Any bulletin time above 0 now counts as unread, so the mark that is checked at the end has
  // something to clear.
  app().data.chats.readBulletinTime = 0
  await showTab()
  expect(ann.item('Bulletins TextHint').getText()).toBe('New season')
  await tapRow('Bulletins', 'uiBulletins')
  expect(ann.item('TxtTitle').getText()).toBe('New season')
  await ann.tap('BtnBack')
  expect(ann.item('Bulletins Mark').getDisplay()).toBeFalsy()
})
