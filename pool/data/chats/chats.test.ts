/*
 * Plays out conversations between signed-in players on one test server and compares what each
 * side, its store and the server's log hold. Lines are sent through a `dataChatSsn`; the tests
 * then wait until the other side has them or until `sendTime` is 0, which means that the server's
 * log has the line. `h.restart()` replaces the page, so sessions and `data` have to be fetched
 * again from `h.page` after it. A sign-in with `newDeviceOf` shows what the server alone can
 * restore.
 */
import sharp from 'sharp'
import { afterAll, expect, test, vi } from 'vitest'
import { TQZRandom } from '#host/services/random.ts'
import { chat } from '#protocol/chat.ts'
import type { ChatEntry } from '#protocol/records.ts'
import { befriend, newDeviceOf, onlinePlayer, testServer, waitInRealTime } from '../fixture.ts'
import type { dataChatSsn } from './dataChatSsn.ts'

const server = await testServer()
afterAll(() => server.close())

type Player = Awaited<ReturnType<typeof onlinePlayer>>

async function friends(count = 2) {
  const players: Player[] = []
  while (players.length < count) players.push(await onlinePlayer(server))
  await befriend(...players)
  return players
}
const said = (ssn: dataChatSsn) => {
  // `lines` has only what is in memory, so stored lines are loaded first, up to 1000 in all.
  ssn.loadChatsFmDB(1000)
  return ssn.lines.map(({ text }) => text)
}
/** The lines of the chat with the other player, on the player's current page. */
const chatOf = (player: Player, other: Player) =>
  player.h.page.appEnv.data.chats.getSsnByUser(other.main.userId!)
const heard = (data: Player['data'], from: Player) => {
  // No chat yet counts as nothing heard, so this can be polled while the first line is still on
  // its way.
  const ssn = data.chats.getSsnByUser(from.main.userId!, 1)
  return ssn ? said(ssn) : []
}

test('a stranger waits in his own list until he is answered', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  const { chats } = there.data
  const mine = here.data.chats.getSsnByUser(there.main.userId!)
  mine.sendText('Hi')
  await there.h.live(() => chats.newAcstNum)
  // So far only the number of strangers and their ids are known. The line itself is fetched by
  // `NT_GetAccostLog`, and only then does the chat count as unread.
  expect([chats.liveSsns.length, chats.newRedNum, chats.acstSnap]).toEqual([0, 0, [here.main.userId]])
  let result = ''
  chats.NT_GetAccostLog(end => (result = end), there.h)
  await there.h.live(() => result)
  const [acst] = chats.liveAcsts
  expect(chats.newRedNum).toBe(1)
  expect([result, said(acst!), acst!.hint]).toEqual(['DONE', ['Hi'], `${here.main.userId}: Hi`])

  acst!.sendText('Who are you?')
  expect([chats.liveAcsts, chats.liveSsns]).toEqual([[], [acst]])
  await here.h.live(() => mine.lines.length > 1)
  await there.h.live(() => acst!.lines.every(line => !line.sendTime))
  // `unread` counts lines, while `newRedNum` counts chats with unread ones. The player's own 'Hi'
  // adds to neither.
  expect([said(mine), mine.unread, here.data.chats.newRedNum]).toEqual([['Hi', 'Who are you?'], 1, 1])
  here.data.chats.openSsn(mine)
  expect([mine.unread, here.data.chats.newRedNum]).toEqual([0, 0])

  // His next device has both lines, too.
  const second = await onlinePlayer(server, { storage: newDeviceOf(there.h) })
  await second.h.live(() => heard(second.data, here).length > 1)
  expect(heard(second.data, here)).toEqual(['Hi', 'Who are you?'])
  expect(second.data.chats.liveAcsts).toEqual([])
})

test('chats stay on the device page by page, and lines can be taken out', async () => {
  const [here, there] = await friends()
  const mine = here!.data.chats.getSsnByUser(there!.main.userId!)
  const texts = Array.from({ length: 25 }, (_, i) => `line ${i}`)
  for (const text of texts) mine.sendText(text)
  await there!.h.live(() => heard(there!.data, here!).length === 25)
  await here!.h.live(() => mine.lines.every(line => !line.sendTime))
  here!.data.chats.openSsn(mine)
  mine.removeChat(mine.lines[12]!)
  mine.lines[15]!.setDisable(1)
  mine.lines[15]!.save()

  here!.h.restart()
  const { chats, main } = here!.h.page.appEnv.data
  chats.load()
  const [ssn] = chats.liveSsns
  expect([ssn!.chatNum, ssn!.lines.length, ssn!.hint]).toEqual([24, 0, 'line 24'])
  ssn!.loadChatsFmDB(1)
  expect(ssn!.lines.length).toBe(5)
  chats.openSsn(ssn!)
  expect(said(ssn!)).toEqual(texts.toSpliced(12, 1))
  expect(ssn!.lines.findIndex(line => line.disabled)).toBe(15)
  chats.closeSsn(ssn!)
  expect(ssn!.lines.length).toBe(5)
  main.startLogin()
  await here!.h.live(() => main.loginOK)
  here!.h.advance(1000)
  // What the server sends after the login must neither bring the removed line back nor add the
  // others again.
  expect(ssn!.chatNum).toBe(24)
})

test('a refused line is kept as failed, and its error is published', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  const ssn = here.data.chats.getSsnByUser(there.main.userId!)
  const refused: unknown[] = []
  ssn.addHubView('List', here.h, (event, record) => {
    if (event === 'SendError') refused.push(record.code)
  })
  // These two are not friends. Between friends, a test below gets lines of 2000 characters
  // through, so `friends()` would not do here.
  const line = ssn.sendText('x'.repeat(101))
  await here.h.live(() => refused.length)
  expect([refused, line.sendError, line.sending]).toEqual([[-9], 1, 0])
})

test('pictures and clips arrive, also when their upload was cut off and the game closed', async () => {
  const [here, there] = await friends()
  const { h } = here!
  const bytes = new Uint8Array(
    await sharp({ create: { width: 300, height: 200, channels: 3, background: '#0a5a47' } })
      .jpeg()
      .toBuffer(),
  )
  h.storage.putFile({ name: 'me.jpg', bytes, type: 'image/jpeg', w: 300, h: 200, used: h.tqz.now() })
  const mine = chatOf(here!, there!)
  mine.sendImage('photo', new h.tqz.TQZFileObjImage({ value: 'temp://me.jpg', filename: 'me.jpg' }))
  h.tqz.AudioRecorder!.onRecordDone = (_, file) => mine.sendFile('voice', new h.tqz.TQZFileObj(file!), 2.7)
  h.tqz.AudioRecorder!.start()
  h.advance(2700)
  h.tqz.AudioRecorder!.stop()
  h.tick()
  h.net.drop()
  h.restart()
  const { main } = h.page.appEnv.data
  main.startLogin()
  await h.live(() => main.loginOK)

  const again = chatOf(here!, there!)
  again.loadChatsFmDB(10)
  // Both lines were stored as being sent, and the constructor of `dataChatLine` turns that into a
  // failure when they are loaded.
  expect(again.lines.map(({ type, sendError }) => [type, sendError])).toEqual([
    ['photo', 1],
    ['voice', 1],
  ])
  again.resendImageChat(again.lines[0]!)
  again.resendFileChat(again.lines[1]!)
  await h.live(() => again.lines.every(({ sendTime }) => !sendTime))
  await there!.h.live(() => chatOf(there!, here!).chatNum === 2)
  const theirs = chatOf(there!, here!)
  theirs.loadChatsFmDB(10)
  const told = ({ lines }: dataChatSsn) => lines.map(({ obj, voice_time }) => [obj, voice_time])
  // The two uploads may finish in either order, so both sides are sorted before the comparison.
  // The names must agree even after repeated uploads, because `attachVO` takes over the one in the
  // log.
  expect(told(theirs).sort()).toEqual(told(again).sort())
  const [photo, voice] = ['photo', 'voice'].map(type => theirs.lines.find(line => line.type === type)!)
  expect([photo!.obj?.slice(0, 4), voice!.obj?.slice(0, 4), voice!.voice_time]).toEqual(['cht/', 'wav/', 2])
})

test('a group gets every line once', async () => {
  const players = await friends(3)
  const [ada, ben, cleo] = players
  const group = ada!.data.chats.newGrpChat(
    'G_trial',
    players.map(({ main }) => main.userId!),
    'Three',
  )
  group.sendText('one')
  await ben!.h.live(() => ben!.data.chats.getSsnBySsnId('G_trial')?.chatNum)
  // Ben writes only once 'one' has reached him, which fixes the order expected below. He did not
  // create the group himself: its session came with the line.
  ben!.data.chats.getSsnBySsnId('G_trial')!.sendText('two')
  await cleo!.h.live(() => cleo!.data.chats.getSsnBySsnId('G_trial')?.chatNum === 2)
  await ada!.h.live(() => group.chatNum === 2)
  const theirs = cleo!.data.chats.getSsnBySsnId('G_trial')!
  expect([said(theirs), theirs.showTopic, theirs.users.length]).toEqual([['one', 'two'], 'Three', 3])
})

/** The player's chat log as the server has it. */
async function logOf({ h }: Player): Promise<ChatEntry[]> {
  const { main } = h.page.appEnv.data
  let entries: ChatEntry[] | null = null
  // Asking from time 0 brings the log from its beginning. A failed or lost request ends as an
  // empty list, so the wait below does not hang, and entries without `fm`, such as group events,
  // are left out.
  main.ask(
    'GetChat',
    { time: 0, acstTime: 0 },
    20,
    reply => (entries = reply?.code === 0 ? reply.msg.filter(entry => 'fm' in entry) : []),
    h,
  )
  await h.live(() => entries)
  return entries!
}

test.each([1, 2, 3])(
  'nothing is lost or doubled by disconnects and restarts at any moment (%i)',
  async seed => {
    // The seed repeats the same choices, but the real timeouts below let the timing differ between
    // runs.
    const random = new TQZRandom(seed)
    const chance = (n: number) => random.getValue() % n
    const players = await friends()
    const [here, there] = players
    let written = 0
    for (let i = 0; i < 60; i++) {
      const [player, other] = chance(2) ? [here!, there!] : [there!, here!]
      if (chance(2)) chatOf(player, other).sendText(`${++written}`)
      if (chance(5) === 0) player.h.net.drop()
      if (chance(12) === 0) {
        player.h.restart()
        player.h.page.appEnv.data.main.startLogin()
      }
      for (const { h } of players) h.tick(chance(6))
      if (chance(3) === 0) await new Promise(done => setTimeout(done, chance(4)))
    }
    // Whoever sees a line that has failed sends it again, perhaps too early.
    const resend = (player: Player, other: Player) => {
      const ssn = chatOf(player, other)
      ssn.loadChatsFmDB(1000)
      // Repeating a line that got through after all adds no second one, because it keeps its
      // `seqId`.
      for (const line of ssn.lines) if (line.sendError) ssn.resendTextChat(line)
      return ssn.lines.every(line => !line.sendTime)
    }
    await waitInRealTime(here!.h, () => {
      there!.h.tick()
      // Both calls are made before the results are checked, so a player who still waits does not
      // keep the other from resending.
      const done = [resend(here!, there!), resend(there!, here!)]
      return (
        done.every(Boolean) &&
        chatOf(here!, there!).chatNum === written &&
        chatOf(there!, here!).chatNum === written
      )
    })
    const log = (await logOf(here!)).map(({ text }) => text)
    // The server may take lines in another order than they were written, so they are sorted by
    // number here. The next check uses the unsorted log: both devices must show its order.
    expect([...log].sort((a, b) => Number(a) - Number(b))).toEqual(
      Array.from({ length: written }, (_, i) => `${i + 1}`),
    )
    expect([said(chatOf(here!, there!)), said(chatOf(there!, here!))]).toEqual([log, log])
  },
)

test('a log goes on past entries that are unknown or out of order, and changes groups', async () => {
  const [here, there, third] = await friends(3)
  const [me, fm, other] = [here!, there!, third!].map(({ main }) => main.userId!)
  const { chats } = here!.data
  const line = (time: number) => ({
    time,
    fm,
    to: [me, fm],
    ssnId: 'G_events',
    type: 'text',
    text: `${time}`,
  })
  // 'poke' is no known type, and the entry of 150 comes after that of 200 and is passed over. What
  // follows them must still be applied.
  const msg = [
    line(100),
    { time: 120, type: 'poke' },
    line(200),
    line(150),
    { time: 210, type: 'topic', ssnId: 'G_events', topic: 'Renamed' },
    { time: 220, type: 'addMember', ssnId: 'G_events', members: [other] },
    { time: 230, type: 'delMember', ssnId: 'G_events', members: [fm] },
  ]
  const rest = {
    time: 230,
    reqTime: 150,
    acstNum: 0,
    acstTime: 0,
    acstSnap: [],
    grpChatTime: 0,
    grpChats: [],
  }
  const reply = { code: 0, ...chat.GetChat.reply({ msg, ...rest }, '') }
  // The mock replaces a single `ask` and answers within the call, so the results can be checked
  // without waiting.
  vi.spyOn(here!.main, 'ask').mockImplementationOnce((_msg, _fields, _seconds, func, obj) =>
    func.call(obj, reply as never),
  )
  chats.NT_GetChatLog()
  const group = chats.getSsnBySsnId('G_events')!
  // Two lines arrive but one is unread: `addNTChat` counts only entries with `isNew`, and the
  // reply's `reqTime` of 150 lies between 100 and 200. The members go from [me, fm] to [me, fm,
  // other] and then to [me, other].
  expect([said(group), group.unread, group.topic, group.users]).toEqual([
    ['100', '200'],
    1,
    'Renamed',
    [me, other],
  ])
  expect(chats.sysTime).toBe(230)
})

test('a log that is longer than a reply comes whole to a new device', async () => {
  const [here, there] = await friends()
  const texts = Array.from({ length: 145 }, (_, i) => `${i}`.padEnd(2000, '.'))
  for (const text of texts)
    for (const [from, to] of [
      [here!, there!],
      [there!, here!],
    ]) {
      const ssn = chatOf(from!, to!)
      ssn.sendText(text)
      // Each line must be in the log before the next is sent, or the pairs expected at the end
      // could come in another order.
      await from!.h.live(() => ssn.lines.every(line => !line.sendTime))
    }
  const second = await onlinePlayer(server, { storage: newDeviceOf(here!.h) })
  await second.h.live(() => heard(second.data, there!).length === 290)
  expect(heard(second.data, there!)).toEqual(texts.flatMap(text => [text, text]))
})

test('what was read on one device is no news on the next', async () => {
  const [here, there] = await friends()
  chatOf(there!, here!).sendText('read')
  await here!.h.live(() => here!.data.chats.newRedNum)
  here!.data.chats.openSsn(chatOf(here!, there!))
  // The result is not used. This round trip lets the report sent by `openSsn` reach the server
  // before the next device signs in.
  await logOf(here!)
  const second = await onlinePlayer(server, { storage: newDeviceOf(here!.h) })
  await second.h.live(() => heard(second.data, there!).length)
  expect(second.data.chats.newRedNum).toBe(0)
})

test('nor is what a stranger has written', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  const fetchStrangers = async ({ h, data: { chats } }: Player) => {
    await h.live(() => chats.acstHintTime)
    chats.NT_GetAccostLog()
    await h.live(() => chats.liveAcsts.length)
    return [chats.newAcstNum, chats.newRedNum]
  }
  chatOf(there, here).sendText('read')
  expect(await fetchStrangers(here)).toEqual([1, 1])
  here.data.chats.openSsn(chatOf(here, there))
  await logOf(here)
  // The stranger's chat is still listed on the new device, as the wait for `liveAcsts` shows, but
  // it counts neither as new nor as unread.
  expect(await fetchStrangers(await onlinePlayer(server, { storage: newDeviceOf(here.h) }))).toEqual([0, 0])
})
