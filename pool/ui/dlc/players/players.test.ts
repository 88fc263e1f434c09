/*
 * Runs the player screens through the test fixtures. The first test joins two apps to one server
 * and takes them through finding, following, blocking and locating each other; the second fills a
 * friends list directly in the data and checks which rows exist before and after scrolling.
 */
import { expect, onTestFinished, test } from 'vitest'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { startTestApp } from '../../app/fixture.ts'
import { playerAtScreen } from '../../forms/fixture.ts'
import type { uiUserInfo } from '../userCard/uiUserInfo.ts'
import { uiUserList } from './uiUserList.ts'

test('two players find, follow and block each other, and each sees it at once', async () => {
  const server = await testServer()
  onTestFinished(() => server.close())
  const [ann, bob] = [await playerAtScreen(server), await playerAtScreen(server)]
  const [annId, bobId] = [ann, bob].map(player => player.app().data.main.userId!)
  const { txt } = ann.app().cssLib
  const menu = () => (bob.app().getTopAppUI() as uiUserInfo).moreBtns
  await bob.tap('btnTab3')
  await bob.tap('Players btnTab4')
  const fans = bob.app().mainUIDock!.uiBox.requireItem('Players')
  const hasMark = () => !!fans.requireItem('btnTab4').findItemById('Mark')

  await ann.open('uiAddBdy')
  await ann.fill('EdUserId', '999999')
  expect(await ann.message()).toBe(txt.error.没有用户)
  await ann.fill('EdUserId', bobId!)
  await ann.tap('BtnLike')
  await ann.tap('Btn2')
  // The follow reaches Bob's app through the server, so this waits in real time instead of just
  // ticking his screen.
  await waitInRealTime(bob.h, hasMark)
  // The first row of the list.
  bob.h.tick(20)
  bob.h.tap(400, 350)
  bob.h.tick(40)
  // Opening the fan's card has cleared the mark. The menu has no DelLike yet, as Bob doesn't
  // follow Ann until the next step.
  expect([hasMark(), menu()]).toEqual([false, ['DelFans', 'AddBlock']])
  await bob.tap('BtnLike')
  await bob.tap('Btn2')
  expect(menu()).toEqual(['DelFans', 'DelLike', 'AddBlock'])
  await bob.tap('BtnMore')
  // Index 2 is AddBlock in the menu checked above.
  await bob.choose(2)

  await bob.open('uiBlockList')
  await bob.tap(`User${annId}`)
  await bob.tap('BtnMore')
  await bob.choose(menu().indexOf('DelBlock'))
  await bob.tap('BtnBack')
  expect(bob.item('StateText').getText()).toBe(txt.tips.没有被屏蔽的玩家)

  ann.h.position = 'refused'
  await ann.open('uiNearPlayer')
  expect(await ann.message()).toBe(txt.error.定位失败)
  bob.h.position = [52.5, 13.4]
  await bob.open('uiNearPlayer')
  // About 1.3 km from Bob's position, so the row shows the text for 10 km.
  ann.h.position = [52.51, 13.41]
  await ann.tap('StateButton')
  expect(ann.item(`User${bobId} TextPlace`).getText()).toBe(txt.distance.km内(10))
  expect([...ann.h.traps, ...bob.h.traps]).toEqual([])
}, 60_000)

test('a list of 1,000 friends builds only the rows in view, in the order of their names', async () => {
  const { h, appEnv } = await startTestApp()
  h.tick(20)
  const { users, bdys } = appEnv.data
  // Names run against the ids: user 0 is "P1999" and user 999 is "p1000". The mixed case would
  // split the list in two if the order heeded it.
  const name = (i: number) => `${i % 2 ? 'p' : 'P'}${1999 - i}`
  const all = Array.from({ length: 1000 }, (_, i) => users.regUserInfo({ userId: `${i}`, userName: name(i) }))
  bdys.bdysList.replace(all)
  const { uiBox, listBox, rows } = new uiUserList(appEnv, bdys.bdysList)
  appEnv.getTopAppUI()!.uiBox.appendChild(uiBox)
  // The result is in the order of ids, not of rows, so the top row's user 999 comes last and the
  // bottom row's user 0 first.
  const built = () => all.filter(user => rows.rowOf(user)).map(({ userId }) => Number(userId))
  h.tick(2)
  expect([built().length < 15, built().at(-1)]).toEqual([true, 999])
  listBox.setShowPos(-1e6, 0)
  h.tick(15)
  // The empty hub list shows that the row which left the view has also removed its listener.
  expect([built().length < 15, built()[0], all[999]!.viewHub.Item]).toEqual([true, 0, []])
})
