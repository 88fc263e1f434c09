/*
 * Runs headless players against one test server, shared by the first two tests, and compares their
 * relation lists. The first test follows two players through following, restarts, a block and a
 * lost connection. The second sends random requests from several devices and waits until each
 * agrees with the server. The last replaces the network with a stub that answers on its own.
 * Restarted devices are read through `dataOf` again, as their data is created anew.
 */
import { afterAll, expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import { TQZRandom } from '#host/services/random.ts'
import { newDeviceOf, onlinePlayer, testPlayer, testServer, waitInRealTime } from '../fixture.ts'
import type { dataBdyList } from './dataBdyList.ts'

const server = await testServer()
afterAll(() => server.close())

const dataOf = (h: Headless) => h.page.appEnv.data
const idsOf = ({ list }: dataBdyList) => list.map(({ userInfo }) => userInfo.userId)
const listsOf = (h: Headless) => {
  const { likeList, fansList, bdysList, blockList } = dataOf(h).bdys
  return { like: idsOf(likeList), fans: idsOf(fansList), bdys: idsOf(bdysList), block: idsOf(blockList) }
}
type Request = 'NT_AddLike' | 'NT_DelLike' | 'NT_DelFans' | 'NT_AddBlock' | 'NT_DelBlock'
async function ask(h: Headless, request: Request, target: string) {
  // Stays empty until the callback has run, which is what `live` waits for. Without a reply the
  // second element is undefined.
  let end: unknown[] = []
  dataOf(h).bdys[request](target, (result, reply) => (end = [result, reply?.code]), h)
  await h.live(() => end.length)
  return end
}

test('new fans are marked until the player looks, and friends are those who follow each other', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  const [mine, theirs] = [here.main.userId!, there.main.userId!]
  const { bdys } = here.data
  const told: string[] = []
  for (const list of [bdys.likeList, bdys.fansList, bdys.bdysList])
    list.addHubView('List', here.h, event => told.push(`${list.codeName} ${event}`))
  // A nonzero `dataTime` means that the first log has been applied, so its notices can be cleared
  // and don't mix with those checked below.
  await here.h.live(() => bdys.dataTime)
  told.length = 0

  expect(await ask(there.h, 'NT_AddLike', mine)).toEqual(['Done', 0])
  await here.h.live(() => bdys.newRedNum)
  expect([bdys.fansList.newRedNum, bdys.bdysList.newRedNum]).toEqual([1, 0])
  expect(await ask(here.h, 'NT_AddLike', theirs)).toEqual(['Done', 0])
  expect(listsOf(here.h)).toEqual({ like: [theirs], fans: [theirs], bdys: [theirs], block: [] })
  // The first entry comes from the other's request. The answer to the own one then adds to Like,
  // sees that both directions hold, adds to Bdys and updates the entry in Fans.
  expect(told).toEqual(['Fans Add', 'Like Add', 'Bdys Add', 'Fans UpdateFans'])
  expect(await ask(here.h, 'NT_AddLike', theirs)).toEqual(['Error', -6])

  here.h.restart()
  const again = dataOf(here.h).bdys
  // Called before a new login, so the lists and the mark come from the device's storage.
  again.load()
  expect([again.newRedNum, again.fansList.newRedNum]).toEqual([1, 1])
  expect(listsOf(here.h).bdys).toEqual([theirs])
  again.fansList.seen(again.fansList.list[0]!)
  expect([again.newRedNum, again.fansList.newRedNum]).toEqual([0, 0])
  here.h.restart()
  dataOf(here.h).bdys.load()
  expect(dataOf(here.h).bdys.newRedNum).toBe(0)

  // Removing a friend removes his "new" marks.
  dataOf(here.h).main.startLogin()
  await here.h.live(() => dataOf(here.h).main.loginOK)
  // With his lists loaded, the answer tells the changes.
  await there.h.live(() => there.data.bdys.dataTime)
  expect(await ask(there.h, 'NT_AddBlock', mine)).toEqual(['Done', 0])
  await here.h.live(() => !listsOf(here.h).fans.length)
  expect(listsOf(here.h)).toEqual({ like: [], fans: [], bdys: [], block: [] })
  expect(listsOf(there.h)).toEqual({ like: [], fans: [], bdys: [], block: [mine] })
  here.h.net.down = 1
  here.h.net.drop()
  expect(await ask(here.h, 'NT_AddLike', theirs)).toEqual(['NTError', undefined])
})

test.each([1, 2, 3])(
  'two devices of a player converge on the lists of the server despite disconnects (%i)',
  async seed => {
    const random = new TQZRandom(seed)
    // A number from 0 to n - 1, so `chance(6) === 0` holds about once in six times. The seed fixes
    // these choices, but not the timing of the network.
    const chance = (n: number) => random.getValue() % n
    const here = await onlinePlayer(server)
    const others = [await onlinePlayer(server), await onlinePlayer(server)]
    const second = await testPlayer(server, { storage: newDeviceOf(here.h) })
    const devices = [here.h, second.h]
    const all = [...devices, ...others.map(({ h }) => h)]
    const ids = [here.main.userId!, ...others.map(({ main }) => main.userId!)]
    // `NT_AddLike` stands twice to be drawn in a third of the cases, so that friendships arise
    // often enough to be broken again.
    const requests: Request[] = [
      'NT_AddLike',
      'NT_AddLike',
      'NT_DelLike',
      'NT_DelFans',
      'NT_AddBlock',
      'NT_DelBlock',
    ]
    for (let i = 0; i < 80; i++) {
      const h = all[chance(all.length)]!
      const { main, bdys } = dataOf(h)
      // One device ends the session of the other one, which starts anew.
      if (!main.mode) main.startLogin()
      const target = ids.filter(id => id !== main.userId)[chance(2)]!
      bdys[requests[chance(requests.length)]!](target, () => {}, h)
      if (chance(6) === 0) h.net.drop()
      for (const one of all) one.tick(chance(4))
      if (chance(3) === 0) await new Promise(done => setTimeout(done, chance(4)))
    }
    const hide = (h: Headless, on: 0 | 1) => {
      h.net.down = on
      if (on) h.net.drop()
    }
    // While one of the player's two devices is checked, the other is kept offline. For the other
    // players both may connect.
    for (const h of all) {
      // Only one device can be online.
      for (const other of devices) hide(other, other === h || !devices.includes(h) ? 0 : 1)
      let lists = ''
      let ticks = 0
      await waitInRealTime(h, () => {
        const { main } = dataOf(h)
        if (!main.mode) main.startLogin()
        // Asks again every 50 rounds, since an answer may be lost or outdated. A failed one leaves
        // '', which never matches: even three empty lists give ";;".
        if (ticks++ % 50 === 0)
          main.ask('GetBdyList', {}, 20, reply => (lists = reply?.code === 0 ? sorted(reply) : ''), h)
        return lists === sorted(listsOf(h))
      })
      const { like, fans, bdys } = listsOf(h)
      // The server's answer has no list of friends, so this one is checked against its definition.
      expect(bdys.sort()).toEqual(like.filter(id => fans.includes(id)).sort())
    }
  },
)

const sorted = ({ like, fans, block }: { like: string[]; fans: string[]; block: string[] }) =>
  [like, fans, block].map(list => list.sort().join()).join(';')

test('friends of the social platform who play here become friends here', async () => {
  const { h, data } = await testPlayer(null)
  const asked: object[] = []
  h.page.CHANNEL.platform = {
    isLogined: () => true,
    login() {},
    requestProfile() {},
    getFriends: func => func('[{"id":"f1"},{"id":"f2"},{"id":"f3"}]'),
    getInvitableFriends() {},
  }
  Object.assign(data.main, { userId: '1', loginOK: 1 })
  h.net.serve = (_, [, record], send) => {
    const { msg, reqId, fbIds, users } = record as {
      msg: string
      reqId: string
      fbIds?: object
      users?: object
    }
    // f2 is left out, as a friend who doesn't play here.
    const found = [
      { fbId: 'f1', userId: '11' },
      { fbId: 'f3', userId: '13' },
    ]
    if (fbIds || users) asked.push(fbIds ?? users!)
    if (reqId) send(1, reqId, { code: 0, time: 5, ops: [], ...(msg === 'FindFBUser' && { users: found }) })
  }
  data.main.userLink('localhost:6011').connect()
  h.tick(2)
  data.users.getUserInfo('11').setRelation(3)
  data.bdys.load()
  h.tick(10)
  // All three ids are looked up, which finds 11 and 13. Relation 3 already makes 11 a friend, so
  // only 13 is sent, yet 11 is still flagged as a platform friend.
  expect(asked).toEqual([['f1', 'f2', 'f3'], ['13']])
  expect(data.users.getUserInfo('11').isFBBdy).toBe(1)
})
