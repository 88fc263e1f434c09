/*
 * Builds the two user lists in a scroll box of a started app and counts their rows before and
 * after the data arrives. Each list begins with a spacer, a title and a status row, hence the 3
 * items at first. The tests then send hub events by hand in place of a server.
 */
import { expect, test } from 'vitest'
import type { ScrollBox } from '#host/hud/types.ts'
import { startTestApp } from '../fixture.ts'

const ids = (n: number) => Array.from({ length: n }, (_, i) => String(1000 + i))

async function start() {
  const { h, appEnv } = await startTestApp()
  h.tick(20)
  const box = appEnv.getTopAppUI()!.uiBox.appendNewChild<ScrollBox>({ type: 'scrollbox', w: 750, h: 1000 })
  const heights = () => {
    h.tick(2)
    return Array.from({ length: box.getItemNum() }, (_, i) => box.itemAt(i)!.getH())
  }
  return { h, appEnv, box, heights }
}

test('suggested players appear when the server names them, two a row', async () => {
  const { appEnv, box, heights } = await start()
  const { dataShowUsers } = appEnv.data
  // Keeps the request unanswered, so that the loading row stays until the test notifies.
  dataShowUsers.NTGetUsers = () => {}
  appEnv.genShowUsersBox(box)
  const before = heights()
  expect(before).toHaveLength(3)
  dataShowUsers.notifyHubedView('ShowUsers', 'NTError', [])
  expect(box.itemAt(2)!.requireItem('Text').getText()).toBe(appEnv.cssLib.txt.error.网络错误)
  dataShowUsers.notifyHubedView('ShowUsers', 'Users', ids(7))
  // The error left the listener in place. Seven players give three rows, and the seventh is
  // dropped.
  expect(heights()).toEqual([...before.slice(0, 2), 100, 100, 100])

  dataShowUsers.curUsers = ids(10) as typeof dataShowUsers.curUsers
  box.clearItems()
  appEnv.genShowUsersBox(box)
  expect(heights()).toHaveLength(7)
})

test('friends of the social channel: ten at most, and a button that invites', async () => {
  const { h, appEnv, box, heights } = await start()
  const { CHANNEL } = h.page
  const invited: object[] = []
  CHANNEL.invite = vo => invited.push(vo)
  appEnv.genFBInviteUserBox(box)
  expect(heights()).toHaveLength(3)
  CHANNEL.invitableUsers = ids(13).map(id => ({ id, name: id, picurl: '' }))
  CHANNEL.notifyHubedView('Users', 'InvitableUers', CHANNEL.invitableUsers)
  // Spacer, title, five rows for ten of the 13 friends, and the button.
  expect(heights()).toHaveLength(8)
  box.requireItem('BtnInviteFB').OnClick!(1, 0)
  expect(invited).toHaveLength(1)
})
