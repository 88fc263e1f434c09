/*
 * Plays the chat from end to end: several simulated players share one test server, and what one
 * does on his screen is checked on the other's. Ann and Bob are made once and serve the first
 * tests in turn, so those depend on the chat that the test before left open and must run in order.
 * Later tests bring players of their own, each with a different seed. Network, microphone and
 * photo choice are steered through each player's harness `h`.
 */
import { afterAll, expect, test, vi } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { makeFriends, PICTURE, type Player, playerAtScreen } from '../../forms/fixture.ts'
import { openChat } from '../chatList/rows.ts'
import type { PictureScreen } from '../photos/pictureScreen.ts'
import type { uiUserInfo } from '../userCard/uiUserInfo.ts'
import { filterText } from './emoticons.ts'
import type { uiChat } from './uiChat.ts'

const server = await testServer()
afterAll(() => server.close())
const ann = await playerAtScreen(server)
// Bob sits at a desk.
const bob = await playerAtScreen(server, { seed: 2, properties: { ScreenKeyboard: '' } })
await makeFriends(ann, bob)
const { txt } = ann.app().cssLib

/**
 * Replies cross a real server, so waiting goes by real time; `tick` alone moves only the player's
 * own frames.
 */
const until = (player: Player, test: () => unknown) => waitInRealTime(player.h, test)
const chatOf = (player: Player) => player.app().getTopAppUI() as uiChat
/**
 * Taken afresh at each call, since the last line changes as soon as another arrives. The `!` hides
 * that it is undefined in an empty chat, which is why some waits below write `last(dora)?.type`.
 */
const last = (player: Player) => chatOf(player).history.lines.at(-1)!
const lastRow = (player: Player) => chatOf(player).history.itemOf(last(player))!
/**
 * Knows only the pair Ann and Bob: for any player but Ann it looks up the session with Ann. Tests
 * with other players must hand their session to `enter`.
 */
const sessionOf = (player: Player) =>
  player.app().data.chats.getSsnByUser((player === ann ? bob : ann).app().data.main.userId!)
async function enter(player: Player, ssn = sessionOf(player)) {
  // Changes the mark in this player's app only. The gem test further down relies on the server
  // still treating Ann as a guest.
  player.app().data.main.isGuest = 0
  openChat(player.app(), ssn)
  await until(player, () => player.screen() === 'uiChat')
  player.h.tick(40)
}
/**
 * Presses a point inside the item, waits, and lifts the finger `slide` higher than it went down.
 * The tests reckon 60 ticks to a second, so 30 are half a second.
 */
function hold({ h }: Player, item: Item, ticks: number, slide = 0) {
  const [x = 0, y = 0] = item.local2Scr([20, 20])
  h.hud.press(0, x, y)
  h.tick(ticks)
  h.hud.lift(0, x, y - slide)
  h.tick(40)
}
/**
 * A tap here is a hold of 2 ticks. The wait lasts until the busy dialog is no longer the current
 * one, so the caller meets the result of the tap.
 */
async function tapLast(player: Player, id: string) {
  player.h.tick(20)
  hold(player, lastRow(player).requireItem(id), 2)
  await until(player, () => player.app().curPmt !== player.app().dlgWait)
  player.h.tick(40)
}
function leave(player: Player) {
  chatOf(player).closeUI()
  player.h.tick(40)
}

test('a line that could not be sent stays over a reload, and arrives once', async () => {
  await enter(ann)
  await enter(bob)
  await ann.fill('EdInput', '<b>[hi]</b> 你好 🎱', '')
  await until(bob, () => chatOf(bob).history.lines.length)
  // The text arrives with its markup and brackets unchanged, and Bob's unread count stays 0
  // because he has the chat open.
  expect([lastRow(bob).requireItem('Text').getText(), bob.app().data.chats.newRedNum]).toEqual([
    '<b>[hi]</b> 你好 🎱',
    0,
  ])

  // The connection is gone before 'later' is written, so the line ends with an ErrorMark. After
  // the restart that mark must still be there, now with the network back.
  ann.h.net.down = 1
  ann.h.net.drop()
  ann.h.tick(5)
  await ann.fill('EdInput', 'later')
  await ann.h.live(() => ann.has('ErrorMark'))
  ann.h.net.down = 0
  ann.h.restart()
  await ann.online()
  await enter(ann)
  // Btn2 must leave the line unsent, since the second tapLast needs the ErrorMark again. Btn1 then
  // sends it.
  await tapLast(ann, 'ErrorMark')
  await ann.tap('Btn2')
  await tapLast(ann, 'ErrorMark')
  await ann.tap('Btn1')
  await until(ann, () => !last(ann).sendTime)
  await until(bob, () => last(bob).text === 'later')
  // A chatNum of 2 is the greeting plus a single 'later'; a line delivered twice would make it 3.
  expect([ann.has('ErrorMark'), ann.has('SendMark'), sessionOf(bob).chatNum]).toEqual([false, false, 2])

  // The long press takes 1000 ms: 50 ticks are about 833 ms and open nothing, 65 are about 1083 ms
  // and open the menu. Its chosen entry removes the line, which leaves one of two.
  hold(bob, lastRow(bob).requireItem('Bubble'), 50)
  expect(bob.app().curPmt).toBe(null)
  hold(bob, lastRow(bob).requireItem('Bubble'), 65)
  await bob.choose(1)
  expect(chatOf(bob).history.lines).toHaveLength(1)
})

test('the input line grows upwards and follows the keyboard, which bars the lines above', async () => {
  // Bob's ScreenKeyboard property makes the difference: his page has no BtnFace.
  expect([ann, bob].map(player => player.has('BtnFace'))).toEqual([true, false])
  const isBarred = () => !!ann.item('CloseBg').getDisplay()
  const bottom = () => ann.item('BtnObj').local2Scr([0, 0])[1]!
  const top = () => ann.item('InputLine').getPos()[1]!
  const [restTop, restBottom] = [top(), bottom()]
  await ann.tap('EdInput')
  ann.h.hud.keyboard(500)
  ann.h.hud.editInput('word '.repeat(15))
  ann.h.tick(20)
  // The lower edge rises by exactly the keyboard's 500. The top must rise by more than 530, so
  // over 30 of it comes from the text wrapping onto further lines.
  expect([bottom(), top() < restTop - 530, isBarred()]).toEqual([restBottom - 500, true, true])
  ann.h.hud.editInput('')
  ann.h.hud.keyboard(0)
  ann.h.tick(20)
  expect([top(), isBarred()]).toEqual([restTop, false])
})

test('holding the talk key records; a short press, a slide and a refused microphone send nothing', async () => {
  // Three attempts follow that must not send: half a second, a hold that slides up by 400, and one
  // with the microphone refused. The count is compared once, after all three.
  const before = sessionOf(ann).chatNum
  await ann.tap('BtnVoice')
  hold(ann, ann.item('BtnTalk'), 30)
  expect(ann.item('VoiceTxt').getText()).toBe(txt.chat.录制时间太短)
  hold(ann, ann.item('BtnTalk'), 90, 400)
  ann.h.recorder.refuse = 1
  hold(ann, ann.item('BtnTalk'), 10)
  expect([ann.item('VoiceTxt').getText(), sessionOf(ann).chatNum]).toEqual([txt.chat.无法录音, before])
  ann.h.recorder.refuse = 0
  // 170 ticks are about 2.8 seconds, which the other side shows as 2″, rounded down.
  hold(ann, ann.item('BtnTalk'), 170)
  await until(ann, () => !last(ann).sendTime)
  await until(bob, () => last(bob).type === 'voice')
  expect(lastRow(bob).requireItem('Aside').getText()).toBe('2″')
  lastRow(bob).requireItem('Bubble').OnClick!(1, 0)
  // Each app has its own object for the line, so the two are matched by `obj`. The wait after it
  // ends when the clip has played out.
  expect(chatOf(bob).player.line?.obj).toBe(last(ann).obj)
  await until(bob, () => !chatOf(bob).player.line)
  // At the limit the clip goes out by itself.
  hold(ann, ann.item('BtnTalk'), 60 * 125)
  // The key is held for 125 seconds, longer than the limit of 120, and the clip has gone out with
  // at least 120.
  expect(last(ann).voice_time).toBeGreaterThanOrEqual(120)
  await until(ann, () => !last(ann).sendTime)
  await ann.tap('BtnKeyboard')
})

test('pictures, gems and invitations go through the more panel', async () => {
  // The first answer is null, a choice without a picture, so BtnAlbum is tapped twice and only the
  // second tap sends one.
  ann.h.answers.choosePhoto.push(null, PICTURE)
  for (const id of ['BtnObj', 'BtnAlbum', 'BtnAlbum']) await ann.tap(id)
  await until(ann, () => !last(ann).sendTime)
  await until(bob, () => last(bob).type === 'photo')
  await tapLast(bob, 'Bubble')
  await until(bob, () => bob.screen() === 'uiPicView')
  leave(bob)

  // The server knows that Ann is a guest.
  for (const id of ['BtnObj', 'BtnGem', 'Btn1']) await ann.tap(id)
  expect(await ann.message()).toBe(txt.postGiftError.赠送错误)

  for (const id of ['BtnObj', 'BtnInvite', 'Btn9Ball']) await ann.tap(id)
  await until(ann, () => last(ann).gameMsg === 'Invite')
  await until(bob, () => last(bob).gameMsg === 'Invite')
  // Ann withdraws the invitation before Bob rejects it, so his rejection has to fail with a
  // message.
  await tapLast(ann, 'BtnCancel')
  await tapLast(bob, 'BtnReject')
  expect(await bob.message()).toBe(txt.error['拒绝邀请失败-3'])

  for (const id of ['BtnObj', 'BtnInvite', 'Btn8Ball']) await ann.tap(id)
  await until(bob, () => last(bob).rule?.mode === '8Ball')
  // Kept in a variable because `last(bob)` moves on to newer lines. The check below shows that
  // accepting changes this very line: its text is replaced and it is disabled.
  const invitation = last(bob)
  await tapLast(bob, 'BtnAccept')
  await until(bob, () => bob.screen() === 'uiPoolGame')
  expect([invitation.text, invitation.disabled]).toEqual([txt.chat.游戏已开始, 1])
  await until(ann, () => last(ann).gameMsg === 'AcceptInvite')
  await tapLast(ann, 'Bubble')
  await until(ann, () => ann.screen() === 'uiPoolGame')

  // Over the match, a game line leads back to it.
  await until(bob, () => !bob.app().curPmt)
  // The chat is opened from within the match this time, so the tap on the game line must end on
  // the match's screen again.
  bob.h.tick(120)
  await bob.tap('BtnChat')
  await until(bob, () => bob.screen() === 'uiChat' && last(bob).gameMsg === 'AcceptInvite')
  await tapLast(bob, 'Bubble')
  expect(bob.screen()).toBe('uiPoolGame')
})

test('a chat of 5,000 lines opens with its last ones, and a pull adds older ones without a jump', async () => {
  const cleo = await playerAtScreen(server, { seed: 3 })
  const { chats, main } = cleo.app().data
  const ssn = chats.getSsnByUser('1001')
  // The lines are a second apart and carry their index as text, so a line's text tells its place
  // in the history.
  chats.batchWrites(() => {
    for (let i = 0; i < 5000; i++)
      ssn.addNTChat({ time: 1e12 + i * 1000, fm: '1001', to: main.userId!, type: 'text', text: `${i}` })
  })
  await enter(cleo, ssn)
  const { history } = chatOf(cleo)
  // Only 20 of the 5,000 lines are loaded, and the last one already has its item.
  expect([history.lines.length, history.itemOf(last(cleo)) !== null]).toEqual([20, true])
  const oldest = history.lines[0]!
  history.box.setShowPos(0, 1)
  cleo.h.tick(2)
  // Screen position of the line that was oldest at opening. Adding older lines above it must not
  // move it.
  const y = () => history.itemOf(oldest)!.local2Scr([0, 0])[1]
  const before = y()
  history.loadMoreLines()
  expect(y()).toBe(before)
  // Each round goes to the start of the list and drags the finger down from 400 to 701, which
  // loads more. With the opening and the direct call, that must come to at least 80 lines.
  for (let pull = 0; pull < 2; pull++) {
    history.box.setShowPos(0, 1)
    cleo.h.drag([375, 400], [375, 500], [375, 700], [375, 701])
    cleo.h.tick(40)
  }
  const numbers = history.lines.map(({ text }) => Number(text)).sort((a, b) => a - b)
  expect(numbers.length).toBeGreaterThanOrEqual(80)
  // With 80 lines the smallest number must be 4920. A line skipped or loaded twice would shift it.
  expect(numbers[0]).toBe(5000 - numbers.length)
})

test('a registered player gives a gem, and its line leads the other to his gifts', async () => {
  const dora = await playerAtScreen(server, { seed: 4 })
  const emil = await playerAtScreen(server, { seed: 5 })
  // Dora registers first, because the server refuses a gift from a guest.
  await dora.open('uiLoginMenu', { isSwitch: 1 })
  await dora.tap('BtnReg')
  await dora.fill('EdName', 'Dora')
  dora.h.answers.choosePhoto.push(PICTURE)
  await dora.tap('BtnPic')
  await dora.choose(1)
  for (const id of ['BtnNext', 'Btn1']) await dora.tap(id)
  await dora.fill('EdPassword', 'abc123', 'abc123')
  await dora.tap('BtnStart')
  await dora.online()
  const [giver, taker] = [dora.app().data, emil.app().data]
  await until(dora, () => giver.ixos.Pool.isIXOLogined)
  // Read after the login to the pool server and before the gift, so that the check can expect
  // exactly one gem less. A curPmt of null means that no dialog is left open.
  const { gem } = giver.ixos.Pool
  await enter(dora, giver.chats.getSsnByUser(taker.main.userId!))
  for (const id of ['BtnObj', 'BtnGem', 'Btn1']) await dora.tap(id)
  await until(dora, () => last(dora)?.type === 'gift')
  expect([giver.ixos.Pool.gem, dora.app().curPmt]).toEqual([gem - 1, null])

  await enter(emil, taker.chats.getSsnByUser(giver.main.userId!))
  await until(emil, () => last(emil)?.type === 'gift')
  await tapLast(emil, 'BtnView')
  await until(emil, () => emil.screen() === 'uiUserGifts')
})

test('an open chat goes on when the other player has become a stranger', async () => {
  const fay = await playerAtScreen(server, { seed: 6 })
  const gus = await playerAtScreen(server, { seed: 7 })
  await makeFriends(fay, gus)
  const [reader, writer] = [fay.app().data, gus.app().data]
  const ssn = writer.chats.getSsnByUser(reader.main.userId!)
  ssn.sendText('Hello')
  await until(fay, () => reader.chats.liveSsns.length)
  // Fay opens the session that Gus's 'Hello' created on her side, not one that she looked up
  // herself.
  await enter(fay, reader.chats.liveSsns[0])
  // Gus drops Fay and writes again without waiting for the reply; the line must still reach her
  // open chat.
  writer.bdys.NT_DelLike(reader.main.userId!, () => {}, gus)
  ssn.sendText('Goodbye')
  await until(fay, () => last(fay).text === 'Goodbye')
})

test('a refusal stays only until the line is sent again', async () => {
  const hal = await playerAtScreen(server, { seed: 8 })
  const ida = await playerAtScreen(server, { seed: 9 })
  await makeFriends(hal, ida)
  const { bdys } = ida.app().data
  // Blocks or unblocks Hal on Ida's side and returns only once a result is in, so the next line
  // sent meets the new state.
  const change = async (act: 'NT_AddBlock' | 'NT_DelBlock') => {
    let done = ''
    bdys[act](hal.app().data.main.userId!, result => (done = result), ida)
    await until(ida, () => done)
  }
  await enter(hal, hal.app().data.chats.getSsnByUser(ida.app().data.main.userId!))
  await change('NT_AddBlock')
  await hal.fill('EdInput', 'Hello')
  await until(hal, () => hal.has('Info'))
  expect(hal.item('Info').getText()).toBe(txt.chatError.被屏蔽)
  await change('NT_DelBlock')
  // Sends the refused line itself again instead of writing a new one, and its notice has to vanish
  // with it.
  await tapLast(hal, 'ErrorMark')
  await hal.tap('Btn1')
  await until(hal, () => !last(hal).sendTime)
  expect(hal.has('Info')).toBe(false)
})

test('own pictures that are not uploaded yet, and own clips that are still there, come from the device', async () => {
  const joe = await playerAtScreen(server, { seed: 10 })
  await enter(joe, joe.app().data.chats.getSsnByUser('1001'))
  // Without a network the picture cannot be uploaded, so the viewer can only have it from the
  // device, as the temp: address shows.
  joe.h.net.down = 1
  joe.h.net.drop()
  joe.h.answers.choosePhoto.push(PICTURE)
  for (const id of ['BtnObj', 'BtnAlbum']) await joe.tap(id)
  await tapLast(joe, 'Bubble')
  const viewer = joe.app().getTopAppUI() as PictureScreen
  await until(joe, () => viewer.pager.current.picLoaded)
  expect(viewer.pager.current.picURL).toMatch(/^temp:/)
  leave(joe)
  const { player } = chatOf(joe)
  const play = vi.spyOn(joe.h.tqz.Audio, 'play')
  // Object.assign changes the chat's own line, and the fields pile up over the three calls. The
  // local clip is played with and without an `obj`; once `_fileObj` names a file that is gone, the
  // address made from `obj` is played.
  const line = Object.assign(last(joe), { local: 'temp://clip' })
  player.play(line)
  player.play(Object.assign(line, { obj: 'wav/1' }))
  player.play(Object.assign(line, { _fileObj: '{"value":"temp://gone"}' }))
  expect(play.mock.calls.map(([address]) => address)).toEqual([
    'temp://clip',
    'temp://clip',
    expect.stringMatching(/wav\/1.wav$/),
  ])
})

test('a chat that cannot be opened does not count as open', async () => {
  const kim = await playerAtScreen(server, { seed: 11 })
  const app = kim.app()
  await kim.open('uiUserInfo', { userInfo: app.data.users.getUserInfo('1001') })
  // Stands in for loading a screen's code and reports an error text at once, so the chat page
  // never comes up. The player gets a message, and the session's openNum must stay 0.
  app.loadCodeLib = (_path, name, func, obj) => func.call(obj, `${name} is lost`)
  const ssn = app.data.chats.getSsnByUser('1001')
  const card = app.getTopAppUI() as uiUserInfo
  card.startVS()
  await kim.message()
  expect(ssn.openNum).toBe(0)
})

test('emoticon codes that the map knows become pictures', () => {
  // [x] is in the map and becomes a picture. [y] is not, so it stays in the text as 'b[y]'; the
  // lone ']' forms its own run, and the unclosed '[' stays with 'c'.
  const runs = filterText('a[x]b[y]]c[', new Map([['x', 3]]), 'sheet')
  expect(runs.map(({ t }) => t ?? 'picture')).toEqual(['a', 'picture', 'b[y]', ']', 'c['])
})
