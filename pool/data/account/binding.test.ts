/*
 * Plays a guest who links his account to a social platform against a scripted server, and checks
 * which account is left afterwards. The helper `guest` logs in, starts the binding and stops at
 * the first dialog or restart; the tests then answer the dialog, let time pass or go on with the
 * profile upload.
 */
import { expect, test, vi } from 'vitest'
import { testPlayer } from '../fixture.ts'
import type { SocialPlatform } from '../session/dataChannel.ts'
import { dataFill } from './dataFill.ts'

const entrance = { userId: '7', userSvr: 'localhost:6011', token: 't', isGuest: 1, regTime: 1 }
const replies: Record<string, object> = {
  GetLoginTag: { tag: 'a', time: 1 },
  LoginMd5: entrance,
  LoginChannel: entrance,
  FillUserinfo: { userId: '7' },
}

/** A guest who is also known on a social platform; binding the two is answered with `code`. */
async function guest(code: number) {
  const { h, main } = await testPlayer(null)
  const asked: Record<string, unknown>[] = []
  // Only BindFacebook gets the code under test. A message without an entry in `replies` still gets
  // a plain success, since spreading undefined adds nothing.
  h.net.serve = (_, [, vo], send) => {
    const { msg, reqId } = vo as { msg: string; reqId: string }
    asked.push(vo as Record<string, unknown>)
    send(1, reqId, msg === 'BindFacebook' ? { code, userId: '8' } : { code: 0, ...replies[msg] })
  }
  const platform: SocialPlatform = {
    isLogined: () => true,
    login() {},
    getToken: () => 'social',
    requestProfile: tell => tell('{"id":"1","name":"Ada","gender":"female"}'),
    getInvitableFriends: tell => tell(),
  }
  Object.assign(h.tqz, { Facebook: platform })
  main.startLogin()
  h.until(() => main.loginOK)
  const { appEnv } = h.page
  appEnv.bindFB(0, 0)
  // A restart replaces `h.page.appEnv`, so either a new environment or a dialog other than the
  // waiting one ends the wait.
  h.until(() => appEnv.curPmt?.name !== 'dlgWait' || h.page.appEnv !== appEnv)
  // Reads through `h.page` on each call, so that after a restart it reports the account of the new
  // environment, not that of the old one.
  const saved = () => {
    const { userId, isGuest, loginType } = h.page.appEnv.data.main
    return [userId, isGuest, loginType]
  }
  return { h, appEnv, asked, saved, hasRestarted: () => h.page.appEnv !== appEnv }
}

test('a guest who links his accounts takes the name of the social one', async () => {
  const { asked, saved, hasRestarted } = await guest(0)
  expect(hasRestarted()).toBe(true)
  expect(asked.find(({ msg }) => msg === 'FillUserinfo')).toMatchObject({
    info: { userName: 'Ada', gender: 'F' },
  })
  expect(saved()).toEqual(['7', 1, 'Facebook'])
})

// Answer 1 to code -4 adopts user 8 from the reply; to -6 it keeps user 7 and changes just the
// login type. Answer 0 leaves user 7 without a login type.
test.each([
  [-4, 1, ['8', 1, 'Facebook']],
  [-4, 0, ['7', 1, '']],
  [-6, 1, ['7', 1, 'Facebook']],
] as const)(
  'code %i asks the player, whose answer %i decides on the account',
  async (code, answer, account) => {
    const { h, appEnv, saved, hasRestarted } = await guest(code)
    expect(appEnv.curPmt).toBe(appEnv.dlgAsk)
    appEnv.dlgAsk.closeDlg(answer)
    h.until(hasRestarted)
    expect(saved()).toEqual(account)
  },
)

test('a failure leaves the account as it was', async () => {
  const { h, appEnv, saved, hasRestarted } = await guest(-5)
  expect(appEnv.curPmt).toBe(appEnv.dlgInfo)
  // Five seconds pass, so that a delayed restart would show up as well.
  h.advance(5000)
  expect([hasRestarted(), ...saved()]).toEqual([false, '7', 1, ''])
})

test.each([
  ['refused', 'PicError'],
  ['unanswered', 'NTError'],
])('a head picture that is %s ends the profile in %s', async (fate, event) => {
  const { h, appEnv } = await guest(-5)
  const { data } = appEnv
  h.net.serve = (_, [, vo], send) => {
    const { msg, reqId } = vo as { msg: string; reqId: string }
    if (msg !== 'SetPhoto') send(1, reqId, { code: 0, ...replies[msg] })
    else if (fate === 'refused') send(1, reqId, { code: -4 })
  }
  // Skips the real upload and reports the stored name 'a' at once, which leads straight on to
  // SetPhoto, the request whose fate is tested.
  vi.spyOn(data.tcpImage, 'sendImage').mockImplementation(pic =>
    pic.func.call(pic.funcObj, 'ResizeDone', 'a'),
  )
  // An empty object is enough as a picture: with null, the profile would end in DONE without
  // asking for SetPhoto.
  const fill = Object.assign(new dataFill(data), { userName: 'Ada', picObj: {} })
  const heard: string[] = []
  fill.addHubView('Fill', heard, what => heard.push(what))
  fill.fillUserInfo()
  // Leaves time for the unanswered SetPhoto to be given up, which calls back with null and so
  // yields NTError instead of PicError.
  h.advance(12_000)
  expect(heard).toEqual([event])
})
