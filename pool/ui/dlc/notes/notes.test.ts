/*
 * Plays two befriended players against one test server, through the screens they would really use.
 * The helpers wait for data to arrive, cut the connection around an action and imitate a pull.
 * Server, players and feed are shared by the tests, so their order matters: the first one deletes
 * its note again, and the second counts the feed from empty.
 */
import { afterAll, expect, test } from 'vitest'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { makeFriends, PICTURE, type Player, playerAtScreen } from '../../forms/fixture.ts'
import { storedSizes } from './uiPostNote.ts'

const server = await testServer()
afterAll(() => server.close())
const ann = await playerAtScreen(server)
const bob = await playerAtScreen(server, { seed: 2 })
await makeFriends(ann, bob)
const { error } = ann.app().cssLib.txt

const until = (player: Player, test: () => unknown) => waitInRealTime(player.h, test)
const feedOf = (player: Player) => player.app().data.note.wholeFeed
/** Runs `action` without a connection; a message must follow. */
async function offline(player: Player, action: () => unknown) {
  const { h, app } = player
  h.net.down = 1
  h.net.drop()
  h.tick(5)
  await action()
  await h.live(() => app().curPmt === app().dlgInfo)
  h.tick(35)
  const message = await player.message()
  h.net.down = 0
  // The array serves both as the subscriber and as the record of events. Waiting for the login and
  // the end of loading matters to what follows, since `loadMore` returns at once while notes are
  // being loaded.
  const logins: string[] = []
  app().data.main.addHubView('Login', logins, event => logins.push(event))
  await h.live(() => logins.includes('LoginDone') && !app().data.note.isNTLoading)
  return message
}
/**
 * Moves the finger down by 301, well beyond the `PULL` of 80 in the header.
 */
function pull({ h }: Player) {
  h.drag([375, 400], [375, 500], [375, 700], [375, 701])
  h.tick(30)
}

// The shorter side becomes 640 and 80, and fractions are dropped. A small picture is enlarged: 320
// by 240 gives 320 * 640 / 240 = 853 by 640, and 106 by 80.
test.each([
  [3000, 2000, [960, 640, 120, 80]],
  [1000, 1500, [640, 960, 80, 120]],
  [320, 240, [853, 640, 106, 80]],
])('a picture of %i by %i is stored in two sizes', (w, h, sizes) => {
  expect(storedSizes(w, h).flatMap(size => [size.w, size.h])).toEqual(sizes)
})

test('a note is posted, liked, answered and deleted, and a failure loses nothing', async () => {
  await ann.open('uiFeeds')
  await ann.tap('BtnAdd')
  // The first choice is cancelled, so ten taps add nine pictures, after which the button is gone.
  // Seven taps on the first picture then leave the two that the feed must show.
  ann.h.answers.choosePhoto.push(null, ...Array(9).fill(PICTURE))
  for (let i = 0; i < 10; i++) await ann.tap('BtnPic')
  expect(ann.has('BtnPic')).toBe(false)
  for (let i = 0; i < 7; i++) await ann.tap('Pic0')
  // One character is below the minimum of 2, so the tap must neither leave the screen nor open a
  // message.
  await ann.fill('EdText', 'x')
  await ann.tap('BtnPost')
  expect([ann.screen(), ann.app().curPmt]).toEqual(['uiPostNote', null])
  await ann.fill('EdText', 'A <b>break</b>')
  expect(await offline(ann, () => ann.tap('BtnPost'))).toBe(error.检查网络)
  // Nothing is filled in again: the form must have kept text and pictures through the failure.
  await ann.tap('BtnPost')
  await until(ann, () => ann.has('Note'))
  expect(feedOf(ann)).toMatchObject([{ text: 'A <b>break</b>', pic: { length: 2 } }])

  await until(bob, () => feedOf(bob).length)
  await bob.open('uiFeeds')
  await bob.tap('Note Text')
  for (const likes of ['1', '0', '1']) {
    await bob.tap('BtnLaud')
    // Each tap has to wait for the count, because the screen decides between liking and unliking
    // by the last list of likes it received.
    await until(bob, () => bob.item('LaudNum').getText() === likes)
  }
  await bob.tap('BtnCmt')
  await offline(bob, () => bob.fill('EdComment', 'Well played'))
  // The field is emptied before sending, so finding the text here shows that the failure put it
  // back.
  expect(bob.item('EdComment').getText()).toBe('Well played')
  await bob.fill('EdComment', 'Well played')
  await until(bob, () => bob.has('CmtText'))
  await bob.tap('BtnBack')
  // The list must show the new counts after the return, without a reload.
  expect(['LaudNum', 'CmtNum'].map(id => bob.item(id).getText())).toEqual(['1', '1'])

  const { note } = ann.app().data
  await ann.tap('Note Text')
  await until(ann, () => ann.has('CmtText'))
  // Tapping another player's comment starts a reply, which is why the next one carries Bob's id in
  // `to`.
  await ann.tap('CmtText')
  await ann.fill('EdComment', 'Thanks')
  await until(ann, () => note.cmnts.length === 2)
  expect(note.cmnts[0]).toMatchObject({ text: 'Thanks', to: bob.app().data.main.userId })
  // The drag starts at the height of the topmost comment and goes left, to uncover its delete
  // button.
  const [, y = 0] = ann.item('CmtText').local2Scr([0, 0])
  ann.h.drag([600, y], [500, y], [300, y])
  ann.h.tick(20)
  await ann.tap('BtnDel')
  await until(ann, () => note.cmnts.length === 1)
  await ann.tap('BtnAdd')
  await ann.choose(0)
  expect([ann.screen(), ann.has('Note')]).toEqual(['uiFeeds', false])
}, 60_000)

test('the feed pages on, keeps its pages when a note arrives, and can be pulled again after a failure', async () => {
  async function post(text: string) {
    // Posts through the data layer, without the form. Waiting until Bob has the text on top keeps
    // the order of the notes certain.
    ann.app().data.note.NT_PostNote({ text }, () => {}, ann.h)
    await until(bob, () => feedOf(bob)[0]?.text === text)
  }
  expect(await offline(bob, () => pull(bob))).toBe(error.检查网络)
  for (let i = 0; i < 6; i++) await post(`note ${i}`)
  await bob.tap('BtnMore')
  await until(bob, () => feedOf(bob).length === 6)
  await post('one more')
  // The seventh note must join the six without dropping the older ones that "Load more" fetched.
  expect(feedOf(bob).length).toBe(7)

  // A later load time shows that this pull really reloaded, so the failed one above has not left
  // the header stuck in its refreshing state.
  const { loadTime } = bob.app().data.note
  pull(bob)
  await until(bob, () => bob.app().data.note.loadTime > loadTime)
  await bob.open('uiUserFeeds', { userId: ann.app().data.main.userId })
  await until(bob, () => bob.has('Note'))
  expect([bob.item('Note Text').getText(), bob.item('BtnAdd').getDisplay()]).toEqual(['one more', 0])
}, 60_000)
