/*
 * Checks how a player's own profile and the records of other users are kept in step with the
 * server. The tests share one server, and each signs in its own players through the fixture. They
 * change or read records through `data` and use `h.live` to wait for the server's answer. Where it
 * matters what was really sent or stored, a second player or a second start on the same storage
 * looks at the result.
 */
import { afterAll, expect, test } from 'vitest'
import { Store } from '#host/services/store.ts'
import type { UserBox } from '../../ui/css/boxes.ts'
import { onlinePlayer, testPlayer, testServer } from '../fixture.ts'

const server = await testServer()
afterAll(() => server.close())

const DAY = 24 * 3600_000

test('a change of the profile counts once the server has it, and what it refuses is undone', async () => {
  const { h, data, main } = await onlinePlayer(server)
  const { editUserInfo } = data
  const mine = editUserInfo.myUserInfo!
  await h.live(() => mine.updateTime && data.users.getUserInfo(main.userId)?.updateTime)
  const events: string[] = []
  mine.addHubView('Item', {}, event => events.push(event))
  const ends: string[] = []
  const end = (result: string) => ends.push(result)

  mine.userName = 'Ada'
  editUserInfo.NTSetUserInfo({ userName: 'Ada', hobby: 'Snooker' }, end, h)
  await h.live(() => ends.length)
  expect([mine.hobby, main.userInfo?.userName, events]).toEqual(['Snooker', 'Ada', ['Update']])

  // The screen has shown the new name already.
  mine.userName = 'Ada Lovelace the First'
  // `mine.userName` holds the refused name by now, so the 'Ada' expected below has to come from
  // what the server last accepted.
  editUserInfo.NTSetUserInfo({ userName: mine.userName }, end, h)
  await h.live(() => ends.length > 1)
  expect([mine.userName, main.userInfo?.userName]).toEqual(['Ada', 'Ada'])
  // Both pictures are asked for before either answer is in. Undoing the second must lead back to
  // 'avt/user3', not to the picture before both.
  editUserInfo.NTSetAvatar('avt/user3', end, h)
  editUserInfo.NTSetAvatar('https://example.org/x', end, h)
  await h.live(() => ends.length > 3)
  expect([mine.photo, ...ends]).toEqual(['avt/user3', 'Done', 'NTError', 'Done', 'NTError'])
  expect(events).toEqual(['Update', 'CantSet', 'Update', 'NTError'])

  const other = await onlinePlayer(server)
  const seen = other.data.users.getUserInfo(main.userId!)
  await other.h.live(() => seen.updateTime)
  expect([seen.userName, seen.photo]).toEqual(['Ada', 'avt/user3'])
})

test('each user has one record, stored if related to the player and refreshed after a day', async () => {
  const storage = new Store()
  const { h, data, main } = await onlinePlayer(server, { storage })
  const { users } = data
  const [friend, stranger] = ['1001', '1002'].map(id => users.getUserInfo(id))
  expect(users.getUserInfo('1001')).toBe(friend)
  expect(users.getUserInfo('')).toBeNull()
  await h.live(() => friend!.updateTime && stranger!.updateTime)
  friend!.setRelation(1)
  const robot = users.regUserInfo({ userId: 'AIPlayer', userName: 'Robot' })
  // With the network down, no reply can clear `isUpdating` before it is checked. The robot's
  // record is just as old but must not be asked for.
  h.net.down = 1
  h.sleep(DAY + 1)
  for (const id of ['1001', 'AIPlayer']) users.getUserInfo(id)
  expect([friend!.isUpdating, robot.isUpdating]).toEqual([1, 0])

  // This player has no server, so names can come from the store alone: 1001 was related to the
  // player and has its name, 1002 was not and falls back to its id.
  const { data: later } = await testPlayer(null, { storage })
  expect(later.users.getUserInfo('1001').userName).toBe(friend!.userName)
  expect(later.users.getUserInfo('1002').userName).toBe('1002')
  expect(later.users.getUserInfo(main.userId!).userName).toMatch(/^Guest/)
})

test('recommended players come with their records', async () => {
  const { h, data } = await onlinePlayer(server)
  const { dataShowUsers, users } = data
  const nameless: string[][] = []
  dataShowUsers.addHubView('ShowUsers', h, (_, list) => {
    const known = list.map(one => users.getUserInfo(typeof one === 'string' ? one : one.userId))
    // A record that has not been loaded shows the id as its name. The single empty list expected
    // below means one notice with no such record in it.
    nameless.push(known.filter(user => user.userName === user.userId).map(user => user.userId))
  })
  dataShowUsers.NTGetUsers(1)
  await h.live(() => nameless.length)
  expect([nameless, dataShowUsers.curUsers.length > 5]).toEqual([[[]], true])
})

test('a clock that was ahead does not keep old records for ever', async () => {
  const { h, data } = await onlinePlayer(server)
  const user = data.users.getUserInfo('1003')
  await h.live(() => user.updateTime)
  // The record now lies 400 days ahead, so its age is negative and a plain test for more than a
  // day would not refresh it.
  user.updateTime! += 400 * DAY
  data.users.getUserInfo('1003')
  expect(user.isUpdating).toBe(1)
})

test('a picture that is gone gives way to the default one, and its owner is asked about once', async () => {
  const { h, data } = await onlinePlayer(server)
  const user = data.users.getUserInfo('1004')
  await h.live(() => user.updateTime)
  const { photo } = user
  const { objPhoto } = h.page.form
    .getLayer('base')
    .addHud<UserBox>(h.page.cssLib.boxUserR([0, 0], '', 80, user, 1))
  const shown: string[] = []
  const show = objPhoto.setTexURL.bind(objPhoto)
  objPhoto.setTexURL = address => {
    shown.push(address.replace(/.*images/, ''))
    show(address)
  }
  const loseIt = () => {
    // Only the local record changes. The server still has the old picture, so asking it brings
    // `photo` back as the third address.
    user.photo = 'avt/gone'
    user.notifyHubedView('Item', 'Update', user)
  }
  loseIt()
  await h.live(() => shown.length > 2)
  expect(shown).toEqual(['/avt/gone_128.jpg', '/5_128.jpg', `/${photo}_128.jpg`])
  loseIt()
  await h.live(() => shown.length > 4)
  expect([shown.at(-1), user.isUpdating]).toEqual(['/5_128.jpg', 0])
})
