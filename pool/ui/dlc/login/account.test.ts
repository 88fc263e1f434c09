/*
 * Plays the account screens through from a player's side, each test against a test server of its
 * own. Helpers walk a player through steps that several tests share: `seeEveryTab` puts the home
 * screen into full use, `toPasswordStep` leads a guest through the registration, and `register`
 * completes it. The tests then type, tap, and compare the screen, the message and the session data
 * with what is expected. A second player on the same server stands for another device, so the
 * order of logins decides who is thrown out.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { registrationOf } from '#pool/data/account/dataReg.ts'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import { PICTURE, type Player, playerAtScreen } from '../../forms/fixture.ts'

const PHONE = '13800138000'

/**
 * The close is registered at once, so the server also goes down when a later expectation throws.
 * The texts are taken from the player's own app, which lets messages be compared in whatever
 * language it runs.
 */
async function start() {
  const server = await testServer({ sms: 'console' })
  onTestFinished(() => server.close())
  const ann = await playerAtScreen(server)
  return { server, ann, txt: ann.app().cssLib.txt }
}
/** Opens every tab, so that everything on the home screen has subscribed to what it shows. */
async function seeEveryTab({ app, h }: Player) {
  const dock = app().mainUIDock!
  // These are modes within tab 0. Each is awaited before the next is chosen, as `uiPoolStart` may
  // not exist yet or may still show the previous mode.
  for (const mode of ['Puzzle', 'Quick', 'Online', 'Prix']) {
    dock.setCurTab(0, mode)
    h.until(() => app().uiPoolStart?.curMode === mode)
  }
  // These tabs have no mode to wait for, so each gets a fixed 20 ticks.
  for (const tab of [1, 2, 3]) {
    dock.setCurTab(tab)
    h.tick(20)
  }
}
/**
 * The player must still be a guest, because the login menu offers `BtnReg` to guests alone. It
 * stops with both password fields empty, so that each test can choose what to type there.
 */
async function toPasswordStep(player: Player) {
  await seeEveryTab(player)
  await player.open('uiLoginMenu', { isSwitch: 1 })
  await player.tap('BtnReg')
  await player.fill('EdName', '小安🎱')
  // The answer is queued before the picker opens. `choose(1)` takes the second entry, the photo
  // library; the camera is entry 0, as the profile test shows.
  player.h.answers.choosePhoto.push(PICTURE)
  await player.tap('BtnPic')
  await player.choose(1)
  await player.tap('BtnNext')
  await player.tap('Btn1')
}
/**
 * Leaves the player online with the password abc123, on which the later logins rely.
 */
async function register(player: Player) {
  await toPasswordStep(player)
  await player.fill('EdPassword', 'abc123', 'abc123')
  await player.tap('BtnStart')
  await player.online()
}
/**
 * The request still reaches the server; just its answer is lost. The replacement holds for one
 * call, so the `main.ask` inside it runs the real method, whose callback then ignores the reply
 * and hands null to the caller.
 */
const loseNextReply = (main: dataMain) =>
  vi
    .spyOn(main, 'ask')
    .mockImplementationOnce((msg, fields, seconds, func, obj) =>
      main.ask(msg, fields, seconds, () => func.call(obj, null), obj),
    )

test('a guest registers, keeps his id, changes his password and logs in again', async () => {
  const { ann, txt } = await start()
  // Read while he is a guest, to prove later that registration keeps the id.
  const { userId } = ann.app().data.main
  await toPasswordStep(ann)
  // Both entries agree, so the message is about the password's form and not about a mismatch.
  await ann.fill('EdPassword', 'a_b', 'a_b')
  expect(await ann.message()).toBe(txt.error.输入正确密码)
  await ann.fill('EdPassword', 'abc123', 'abc124')
  expect(await ann.message()).toBe(txt.error.密码不一致)
  // Only the repetition is typed again; the first field still holds abc123.
  await ann.fill('EdRepeat', 'abc123')
  expect(ann.item('TxtAccount').getText()).toBe(txt.uiReg.账号(userId!))
  await ann.tap('BtnStart')
  await ann.online()
  expect(ann.app().data.main).toMatchObject({
    userId,
    isGuest: 0,
    userDetail: { userName: '小安🎱', photo: expect.stringMatching(/^avt\/\w{20}$/) },
  })

  await seeEveryTab(ann)
  await ann.open('uiResetPSWD')
  await ann.fill('EdOld', 'wrong', 'new456', 'new456')
  expect(await ann.message()).toBe(txt.bindphoneError.旧密码不正确)
  await ann.fill('EdOld', 'abc123', 'new456', 'new456')
  // After the change the login form is the sole frame and has no way back, which is how `uiLogin`
  // behaves when it is opened without `from`.
  expect([ann.screen(), ann.app().stack.frames.length, ann.has('BtnBack')]).toEqual(['uiLogin', 1, false])
  // The account needs no typing, since `uiLogin` fills in the id of a registered player.
  await ann.fill('EdPassword', 'abc123')
  expect(await ann.message()).toBe(txt.loginError.密码错误)
  await ann.fill('EdPassword', 'new456')
  await ann.online()
  expect([ann.screen(), ann.app().data.main.userId, ann.h.traps]).toEqual(['uiMainDock', userId, []])
}, 60_000)

test.each(['picture', 'reply'])(
  'a registration whose %s was lost goes on, also with another password',
  async lost => {
    const { ann } = await start()
    await toPasswordStep(ann)
    const reg = registrationOf(ann.app().data)
    // Kept so that the picture can be put back after the first attempt has failed.
    const { picObj } = reg
    if (lost === 'picture') reg.picObj = null
    else loseNextReply(ann.app().data.main)
    await ann.fill('EdPassword', 'abc123', 'abc123')
    expect(ann.screen()).toBe('uiRegError')
    await ann.tap('BtnCancel')
    reg.picObj = picObj
    // Differs from the first attempt on purpose: the MD5 check at the end shows that the later
    // password is the one that counts.
    await ann.fill('EdPassword', 'new456', 'new456')
    expect(ann.screen()).toBe('uiRegFin')
    await ann.tap('BtnStart')
    await ann.online()
    const { main } = ann.app().data
    expect([main.isGuest, main.pswdMD5, main.userInfo?.photo]).toEqual([
      0,
      ann.h.tqz.md5('new456'),
      expect.stringMatching(/^avt\/\w{20}$/),
    ])
  },
  60_000,
)

test('a bound phone logs in on another device, and recovers the password', async () => {
  const { server, ann, txt } = await start()
  const { userId } = ann.app().data.main
  // Waits for the mailbox to grow beyond its earlier length, so that an older code is not mistaken
  // for the new one. The code is the first run of four or more digits in the newest message.
  const askCode = async (player: Player) => {
    const sent = server.mailbox.length
    player.item('EdPhone').setText(PHONE)
    await player.tap('BtnCode')
    await waitInRealTime(player.h, () => server.mailbox.length > sent)
    // The reply is still on its way.
    await new Promise(done => setTimeout(done, 50))
    return server.mailbox.at(-1)!.text.match(/\d{4,}/)![0]
  }
  await register(ann)
  await ann.open('uiBindPhone')
  const code = await askCode(ann)
  // One digit more than the real code, so it cannot match by chance. The real code must still work
  // after this failure.
  await ann.fill('EdCode', `${code}0`)
  expect(await ann.message()).toBe(txt.bindphoneError.验证码错误)
  await ann.fill('EdCode', code)
  expect(ann.item('TxtBound').getText()).toContain(PHONE)

  const tablet = await playerAtScreen(server)
  await seeEveryTab(tablet)
  await tablet.open('uiLogin', { from: 'uiMainDock', isSwitch: 1 })
  await tablet.fill('EdAccount', PHONE, 'abc123')
  // The phone number leads to the same account as the id.
  expect(tablet.app().data.main.userId).toBe(userId)
  await tablet.online()

  // Lets a little over a minute pass before a second code is requested for the same number.
  ann.h.sleep(61_000)
  await seeEveryTab(tablet)
  await tablet.open('uiFindPSWD')
  // The argument is awaited first, so the code has arrived before anything is typed.
  await tablet.fill('EdCode', await askCode(tablet))
  await tablet.fill('EdPassword', 'found7', 'found7')
  // The two values before this set the new password; this single one answers the login form that
  // follows.
  await tablet.fill('EdPassword', 'found7')
  await tablet.online()
  expect([tablet.screen(), tablet.app().data.main.userId, tablet.h.traps]).toEqual(['uiMainDock', userId, []])
}, 60_000)

test('a player who was logged out, by himself or by another device, gets back into his account', async () => {
  const { server, ann, txt } = await start()
  await register(ann)
  const { userId } = ann.app().data.main
  const tablet = await playerAtScreen(server)
  // Works from the home screen as well as from a login form that is already open. It ends by
  // visiting every tab, so that the next loss of the session meets a home screen in full use.
  const logIn = async (player: Player) => {
    player.h.until(() => player.app().uiPoolStart?.curMode)
    if (player.screen() !== 'uiLogin') await player.open('uiLogin', { from: 'uiMainDock', isSwitch: 1 })
    await player.fill('EdAccount', userId!, 'abc123')
    await player.online()
    expect([player.screen(), player.app().data.main.userId]).toEqual(['uiMainDock', userId])
    await seeEveryTab(player)
  }
  const thrownOut = async ({ h, app }: Player) => {
    await waitInRealTime(h, () => !app().data.main.loginOK)
    // The app starts anew.
    h.tick(2)
  }
  await seeEveryTab(ann)
  await logIn(tablet)
  await thrownOut(ann)
  await logIn(ann)

  await thrownOut(tablet)
  // Ann is offline while the tablet logs in, so she learns of it when she reconnects. `down` must
  // stay set until the tablet is in, or she could reconnect too early.
  ann.h.net.drop()
  ann.h.net.down = 1
  await logIn(tablet)
  ann.h.net.down = 0
  await waitInRealTime(ann.h, () => ann.app().curPmt)
  expect(await ann.message()).toBe(txt.loginError.别的地方被登录)
  await ann.tap('BtnLogin')
  await logIn(ann)

  await ann.open('uiSet')
  await ann.tap('BtnLogout')
  await ann.tap('Btn1')
  await logIn(ann)
  expect([ann.h.traps, tablet.h.traps]).toEqual([[], []])
}, 60_000)

test('without a server every form ends in its message and keeps what was typed', async () => {
  const server = await testServer()
  const ann = await playerAtScreen(server)
  const { txt } = ann.app().cssLib
  await toPasswordStep(ann)
  // Closed after the first steps, which still run against a live server; from here each form has
  // to cope without one.
  await server.close()
  await ann.fill('EdPassword', 'abc123', 'abc123')
  await ann.tap('BtnRetry')
  // A retry ends on the same error screen, with no prompt left open.
  expect([ann.screen(), ann.app().curPmt]).toEqual(['uiRegError', null])
  await ann.open('uiResetPSWD')
  await ann.fill('EdOld', 'a1', 'b2', 'b2')
  expect(await ann.message()).toBe(txt.error.检查网络)
  await ann.open('uiChangeTextInfo', { title: '', attribute: 'hobby', txtlength: 20 })
  await ann.fill('EdText', 'Jazz')
  expect(await ann.message()).toBe(txt.error.网差更改兴趣爱好失败)
  // The typed text stays in the field while the record keeps its old, empty value.
  expect([ann.item('EdText').getText(), ann.app().data.main.userDetail?.hobby]).toEqual(['Jazz', ''])
}, 60_000)

test('a profile is completed, with its field above the keyboard, and edited', async () => {
  const { ann, txt } = await start()
  const { h } = ann
  await ann.open('uiFill')
  await ann.tap('EdName')
  h.hud.keyboard(1100)
  h.tick(20)
  // The point 96 below the field's top must lie above the keyboard: on a page 2000 high with a
  // keyboard of 1100, above 900.
  expect(ann.item('EdName').local2Scr([0, 96])[1]).toBeLessThan(h.page.getH() - 1100)
  h.hud.keyboard(0)
  h.tick(20)
  await ann.fill('EdName', 'Ann')
  expect(await ann.message()).toBe(txt.tips.选择头像)
  h.answers.takePhoto.push(PICTURE)
  await ann.tap('BtnPic')
  await ann.choose(0)
  await ann.tap('BtnSave')
  await ann.tap('Btn1')
  expect(ann.screen()).toBe('uiMainDock')

  await ann.open('uiInformation')
  h.answers.pickDate.push({ year: 1990, month: 7, day: 5 })
  await ann.tap('Rowage')
  await ann.tap('BtnSave')
  await ann.tap('RowPhoto')
  await ann.choose(0)
  await ann.tap('Avatar4')
  await ann.tap('Btn1')
  // An age of 34 for a birth in 1990 depends on the date of the test's clock.
  expect(['userName', 'age'].map(id => ann.item(id).getText())).toEqual(['Ann', '34'])
  expect(ann.app().data.main.userInfo?.photo).toBe('avt/user4')
}, 60_000)
