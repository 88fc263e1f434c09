/*
 * Tests how players relate to, find and see each other, by requests to one test server. Device
 * replays the server's change log as a client would, and a long random run compares its lists with
 * the full ones. The map tests check that positions leave the server only in rounded form and that
 * neither order nor repeated small moves tell more. The server's clock is shared and only moves
 * forward, so positions set before a jump of 31 days are out of date for the tests after it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { player, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { DAY } from '../time.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

/** The relation lists of a device that only applies the changes from the server's log. */
class Device {
  time = 0
  like = new Set<string>()
  fans = new Set<string>()
  block = new Set<string>()

  constructor(readonly owner: TestPlayer) {}

  /**
   * Asks for the changes since the last known time. If the server answers with fullLoad, the log
   * is not enough, and all three lists are replaced along with the time. Otherwise the operations
   * are applied in the order of the log, since an add and a delete of the same player give
   * different results when swapped.
   */
  async sync() {
    const log = await this.owner.ask('GetBdyOp', { time: this.time })
    if (log.fullLoad) {
      const all = await this.owner.ask('GetBdyList')
      this.like = new Set(all.like)
      this.fans = new Set(all.fans)
      this.block = new Set(all.block)
      this.time = all.time
      return
    }
    for (const { op, uid } of log.ops) {
      // The end of the operation's name picks the list and its start the action: addFans adds to
      // fans, and whatever ends in neither Like nor Fans goes to block. Sets make a repeated
      // operation harmless.
      const list = op.endsWith('Like') ? this.like : op.endsWith('Fans') ? this.fans : this.block
      if (op.startsWith('add')) list.add(uid)
      else list.delete(uid)
    }
    this.time = log.time
  }

  /**
   * Sorted copies, because two devices may have added the same players in a different order.
   */
  get lists() {
    return [this.like, this.fans, this.block].map(list => [...list].sort())
  }
}

test('whatever players do to each other, every device comes to the same lists', async () => {
  const players = await Promise.all(['a', 'b', 'c', 'd'].map(name => player(server, `rel ${name}`)))
  const devices = players.map(owner => [new Device(owner), new Device(owner), new Device(owner)])
  let seed = 7
  // A fixed seed makes every run the same, so a failure can be repeated. The products stay below
  // 2^53 and are exact. The first seed is 7 * 48271 = 337897, and draw(4) gives 1, the second
  // player. The next two draws give 0 and 2, so he asks for DelLike on the third player.
  const draw = (count: number) => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed % count
  }
  for (let i = 0; i < 300; i++) {
    const who = draw(4)
    // The offset is 1, 2 or 3, so modulo 4 a player never picks himself.
    const other = players[(who + 1 + draw(3)) % 4]
    const op = ['AddLike', 'AddLike', 'DelLike', 'DelFans', 'AddBlock', 'DelBlock'][draw(6)]
    // The reply is not checked, since a random request may well be refused, such as a DelLike
    // without a like. Only the resulting lists count.
    await players[who].ask(op, { targetId: other.id, time: 0 })
    // The player's first device applies every change at once, the second one now and then, the third one only at the
    // end.
    await devices[who][0].sync()
    if (draw(5) === 0) await devices[who][1].sync()
  }
  for (const [i, own] of devices.entries()) {
    // The last sync brings the third device from time 0 to the present in one step, while the
    // first has little or nothing left to apply.
    for (const device of own) await device.sync()
    const { like, fans, block } = await players[i].ask('GetBdyList')
    const truth = [like, fans, block].map(list => [...list].sort())
    for (const device of own) expect(device.lists).toEqual(truth)
  }
  const [a, b] = players
  // The random run can leave likes and blocks between the two, so both directions are cleared
  // first. After that b's block must remove the like that a has just given.
  for (const one of [a, b])
    for (const op of ['DelBlock', 'DelLike']) await one.ask(op, { targetId: one === a ? b.id : a.id })
  expect((await a.ask('AddLike', { targetId: b.id })).code).toBe(0)
  expect((await b.ask('AddBlock', { targetId: a.id })).code).toBe(0)
  expect((await a.ask('GetBdyList')).like).not.toContain(b.id)
})

test('relations are refused with the codes that screens know, and pushed to the other', async () => {
  const a = await player(server, 'codes a')
  const b = await player(server, 'codes b')
  const code = async (who: TestPlayer, msg: string, targetId: string) =>
    (await who.ask(msg, { targetId, time: 0 })).code
  expect(await code(a, 'AddLike', 'x')).toBe(-1)
  expect(await code(a, 'AddLike', a.id)).toBe(-4)
  expect(await code(a, 'AddLike', '77')).toBe(-5)
  expect(await code(a, 'DelLike', b.id)).toBe(-4)
  expect(await code(a, 'AddLike', b.id)).toBe(0)
  await b.push('Bdys')
  expect(await code(a, 'AddLike', b.id)).toBe(-6)
  expect(await code(b, 'AddBlock', a.id)).toBe(0)
  // This is the code for an unknown player again, so a does not learn from it that b has blocked
  // him.
  expect(await code(a, 'AddLike', b.id)).toBe(-5)
  // The token belongs to another player than the connection does, and the request is refused for
  // that.
  expect((await a.ask('AddLike', { targetId: b.id, token: b.token })).code).toBe(-3)

  // Each push makes the other player's page send a request, so their number is limited.
  expect(await code(b, 'DelBlock', a.id)).toBe(0)
  // Even rounds like and odd rounds unlike, so each request is a real change and not a repetition
  // that would be refused.
  for (let i = 0; i < 40; i++) await code(a, i % 2 ? 'DelLike' : 'AddLike', b.id)
  await b.ask('GetPushOpts')
  expect(b.link.pushes.filter(({ unit }) => unit === 'Bdys').length).toBeLessThan(25)

  // Each change gets a time of its own, so thousands would put everybody's log entries ahead of the clock.
  const codes = new Set<number>()
  for (let i = 0; i < 500; i++) codes.add(await code(a, i % 2 ? 'DelLike' : 'AddLike', b.id))
  expect(codes).toContain(-93)
  server.clock.now += DAY
  // Whether the like exists at this point depends on where the limit struck, so the test asks only
  // that the limit is gone, not for a certain code.
  expect(await code(a, 'DelLike', b.id)).not.toBe(-93)
})

test('players near by are found in order, by roughly where they are', async () => {
  // Each entry is name, latitude, longitude and gender. The one called hidden would be among the
  // nearest, but he blocks the searcher and must be missing from the results.
  const at: [string, number, number, string][] = [
    ['far', 31.9, 121.9, 'M'],
    ['near', 31.231, 121.474, 'F'],
    ['middle', 31.4, 121.5, 'M'],
    ['antipode', -31, -58, 'M'],
    ['hidden', 31.24, 121.48, 'M'],
  ]
  const found = new Map<string, TestPlayer>()
  for (const [name, lat, lon, gender] of at) {
    const one = await player(server, `geo ${name}`)
    found.set(name, one)
    await one.ask('EditUserinfo', { info: { gender } })
    expect((await one.ask('ResetGeoPos', { geopos: [lat, lon], name: '', photo: '' })).code).toBe(0)
  }
  const me = await player(server, 'geo me')
  await found.get('hidden')!.ask('AddBlock', { targetId: me.id })
  // With neither a position in the request nor a stored one there is nothing to search from.
  expect((await me.ask('FindNearPlayer', { gender: 'A', page: 0, count: 10 })).code).toBe(-1)
  await me.ask('ResetGeoPos', { geopos: [31.23, 121.47] })

  const find = async (gender: string, page: number, count: number) =>
    (await me.ask('FindNearPlayer', { geoPos: [31.23, 121.47], gender, page, count })).list
  const ids = (...names: string[]) => names.map(name => found.get(name)!.id)
  const all = await find('A', 0, 10)
  expect(all.map((entry: { userId: string }) => entry.userId)).toEqual(
    ids('near', 'middle', 'far', 'antipode'),
  )
  // Despite its name, distance holds a position, rounded to steps of 0.05 degrees: 31.231 is shown
  // as 31.25 and 121.474 as 121.45.
  expect(all[0].distance).toEqual([31.25, 121.45])
  // Pages start at 0. The men are middle, far and antipode in that order, so page 1 with one entry
  // each holds far. There is only one woman, so her second page is empty.
  expect((await find('M', 1, 1)).map((entry: { userId: string }) => entry.userId)).toEqual(ids('far'))
  expect(await find('F', 1, 1)).toEqual([])

  // When two players are shown at the same place, their order must not tell who is nearer.
  await found.get('middle')?.ask('ResetGeoPos', { geopos: [31.26, 121.46] })
  await found.get('near')?.ask('ResetGeoPos', { geopos: [31.24, 121.46] })
  const seenFrom = async (lat: number) =>
    (await me.ask('FindNearPlayer', { geoPos: [lat, 121.46], gender: 'A', page: 0, count: 2 })).list
  expect(await seenFrom(31.26)).toEqual(await seenFrom(31.24))

  server.clock.now += 31 * DAY
  const later = await player(server, 'geo me')
  expect(
    (await later.ask('FindNearPlayer', { geoPos: [31.23, 121.47], gender: 'A', page: 0, count: 10 })).list,
  ).toEqual([])
})

// Each row has a name, the position shown and the places visited in turn. Between 50 and 50.05 the
// border lies at 50.025: 50.0251 rounds to 50.05, and the following 50.0249 would round to 50, but
// the shown value stays. In the last row even 50.0374 keeps 50, though 50.05 is nearer. Longitudes
// 180 and -180 are the same line, so both sides of it must give 180.
test.each<[string, number[], ...number[][]]>([
  ['latitude', [50.05, 10], [50.0251, 10], [50.0249, 10]],
  ['longitude', [50, 9.95], [50, 9.9749], [50, 9.9751]],
  ['the 180th meridian', [50, 180], [50, -179.9999], [50, 179.9999]],
  ['latitude beside that', [50.05, 180], [50.0251, -179.99], [50.0249, -179.99]],
  ['a little outside', [50, 10], [50.0249, 10], [50.0374, 10]],
])('who lives at a border of the map is always shown on one side: %s', async (name, shown, ...places) => {
  const [spy, one] = [await player(server, `spy ${name}`), await player(server, name)]
  // Stores a place and returns what others are shown for it, after checking that the search by id
  // and the search near by agree. If they differed, comparing the two would narrow down the real
  // place.
  const seen = async (geopos: number[]) => {
    await one.ask('ResetGeoPos', { geopos })
    const { distance } = await spy.ask('FindUser', { targetId: one.id })
    const { list } = await spy.ask('FindNearPlayer', { geoPos: geopos, gender: 'A', page: 0, count: 50 })
    expect(list).toContainEqual({ userId: one.id, distance })
    // Even the player himself gets only the rounded position, since nothing more exact is stored.
    expect((await one.ask('FindUser', { targetId: one.id })).distance).toEqual(distance)
    return distance
  }
  // The places are visited twice, so the border is also crossed on the way back. The far move
  // afterwards shows that the position is not simply frozen.
  for (const place of [...places, ...places]) expect(await seen(place)).toEqual(shown)
  expect(await seen([20.21, 20.19])).toEqual([20.2, 20.2])
})

test('profiles take what fits and nothing else; others see less than the player himself', async () => {
  const a = await player(server, 'profile a')
  const b = await player(server, 'profile b')
  const edit = async (info: object) => (await a.ask('EditUserinfo', { info })).code
  expect(
    await edit({ userName: ' Mia\u0007 ', intro: 'Hi', curResidence: 'DE', quickHiScore: 1100, chip: 1e9 }),
  ).toBe(0)
  // A lower score is accepted without an error but does not replace the better one: the profile
  // still shows 1100 below.
  expect(await edit({ quickHiScore: 50, quickTime: 59 })).toBe(0)
  // Each wrong field is sent with a valid intro, which must not be stored either; the intro is
  // still Hi afterwards. The name constructor is in the list because every plain object inherits a
  // property of that name, so a careless lookup would find it.
  for (const wrong of [
    { userName: '' },
    { userName: 'x'.repeat(13) },
    { gender: 'X' },
    { birthday: '1990-02-03' },
    { photo: 'https://example.org/a.jpg' },
    { photo: 'avt/user11' },
    { photo: 'avt/abcdefghijklmnopqrst' },
    { tabDecal: 'PowerBall' },
    { tabDecal: 'constructor' },
    { albumPhotos: [{ id: 1, url: 'wal/abcdefghijklmnopqrst' }] },
  ]) {
    // The input stands beside the code in the comparison, so a failure shows which entry was
    // accepted.
    expect([wrong, await edit({ intro: 'changed', ...wrong })]).toEqual([wrong, -92])
  }
  expect(await a.ask('FindUser', { targetId: a.id })).toMatchObject({
    userName: 'Mia',
    intro: 'Hi',
    loc: 'DE',
    quickHiScore: 1100,
    phoneId: '',
  })
  const seen = await b.ask('GetUserInfo', { targetId: a.id })
  expect(seen).toMatchObject({
    curResidence: 'DE',
    medals: { timeMaster2: { codeName: 'timeMaster2', num: 1 }, fastMaster2: { num: 1 } },
  })
  // The field newMarks is kept from other players, while the medals above are open to them.
  expect(seen).not.toHaveProperty('newMarks')
  expect(await b.ask('FindUser', { targetId: 'System' })).toMatchObject({ code: -5 })
  // The list has 20 players and leaves out the one who asks.
  const { users } = await b.ask('GetShowUsers', { location: '', isGetVO: 1 })
  expect(users).toHaveLength(20)
  expect(users.map((user: { userId: string }) => user.userId)).not.toContain(b.id)
})
