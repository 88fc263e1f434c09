/*
 * Checks how the app reacts to login events, update demands and being thrown out, with a fake
 * session in place of the real one. `start` builds the app and replaces both dialogs with ones
 * that record what they are told, so a test can read the last message or call its `func` as a tap
 * would. Events come in through the topic "Login" or the unit `SysMsg`. A restart shows as a
 * different `appEnv` on the page, looked for after two ticks.
 */
import { expect, test } from 'vitest'
import { dialog, type FakeSession, startTestApp, useFakeSession } from '../fixture.ts'
import type { UpdateDemand } from './notices.ts'

async function start(language = 'CN') {
  const told: { title?: string; info?: string; func?: () => void }[] = []
  const hear = (name: string) => ({
    ...dialog(name),
    enter: (_: unknown, vo: { info: string; func?: () => void }) => told.push(vo),
  })
  const app = await startTestApp(
    {},
    page => {
      useFakeSession(page)
      Object.assign(page.appEnv, { dlgWait: hear('dlgWait'), dlgInfo: hear('dlgInfo') })
    },
    { properties: { Language: language } },
  )
  const { main } = app.appEnv.data as object as { main: FakeSession }
  app.h.tick(20)
  return { ...app, main, told, pending: () => app.h.page.getCookie('QEV', 'HaveHotSvn') }
}

test('an update shows its progress and ends in a restart', async () => {
  const { h, appEnv, main, told, pending } = await start('EN')
  appEnv.page.setCookie('QEV', 'HaveHotSvn', '1', 0)
  main.notifyHubedView('Login', 'StartHotSvn')
  main.notifyHubedView('Login', 'StartDownload')
  main.notifyHubedView('Login', 'DownloadDone', { cur: 1, num: 3 })
  // 1 of 3 gives Math.floor(100 / 3), so the text has to name 33.
  expect(told.at(-1)!.info).toContain('33')
  // Once `cur` reaches `num` no progress is shown any more: the cookie is cleared first, then the
  // app restarts.
  main.notifyHubedView('Login', 'DownloadDone', { cur: 3, num: 3 })
  expect(pending()).toBe('')
  h.tick(2)
  expect(h.page.appEnv).not.toBe(appEnv)
})

test('an update without an answer is given up, and the game goes on', async () => {
  const { h, appEnv, main, pending } = await start()
  appEnv.page.setCookie('QEV', 'HaveHotSvn', '1', 0)
  main.notifyHubedView('Login', 'StartHotSvn')
  expect(appEnv.curPmt?.name).toBe('dlgWait')
  // The timeout is 30 s and began with "StartHotSvn", so 31 s without a further event are just
  // past it.
  h.advance(31_000)
  expect([appEnv.curPmt, pending(), appEnv.stack.frames.length]).toEqual([null, '', 1])
})

/**
 * There is no text for TW, so that row has to fall back to the English one.
 */
const both = '{"CN": "新", "EN": "new"}'
test.each<[string, UpdateDemand, string, string | undefined]>([
  ['CN', { type: 'package', url: 'https://a.example/p', info: both }, '新', 'https://a.example/p'],
  ['TW', { type: 'package', url: 'javascript:alert(1)', info: both }, 'new', undefined],
  ['EN', { type: 'package', info: '{broken' }, 'New version found, please download now.', undefined],
  ['EN', { type: 'hotSvn', info: 'unused' }, 'Network error! Please try again.', undefined],
])('in %s the server demands %o', async (language, demand, text, opened) => {
  const { h, appEnv, main, pending } = await start(language)
  main.units.SysMsg!({ msg: 'forced2Update', ...demand })
  expect(h.dialogs.at(-1)).toMatchObject({ name: 'alert', args: [text, appEnv.cssLib.txt.确定] })
  // An opened address turns up among the arguments of the device's calls. The one that is not
  // http(s) must be missing there.
  expect(h.device.flatMap(one => one.args).find(arg => arg === demand.url)).toBe(opened)
  // Only the demand for new scripts leaves the cookie at '1', so that it outlasts the restart.
  expect(pending()).toBe(demand.type === 'hotSvn' ? '1' : '')
  h.tick(2)
  expect(h.page.appEnv).not.toBe(appEnv)
})

test.each([
  ['a guest who is thrown out', 1, 0, 'logout'],
  ['a member who is thrown out by his other window keeps his login, and', 0, 1, 'closeLinks'],
])('%s starts anew only at his tap', async (_, isGuest, sameDevice, did) => {
  const { h, appEnv, main, told } = await start('EN')
  Object.assign(main, { isGuest })
  main.units.SysMsg?.({ msg: 'kickDown', sameDevice })
  // No tap comes for 20 s: the session has been ended once, yet the page still has its old
  // `appEnv`.
  h.advance(20_000)
  expect([main.did, h.page.appEnv === appEnv]).toEqual([[did], true])
  told.at(-1)?.func?.()
  h.tick(2)
  expect(h.page.appEnv).not.toBe(appEnv)
})

test('who is logged in elsewhere is logged out, and a refused login says why', async () => {
  const { h, appEnv, main, told } = await start('EN')
  main.notifyHubedView('Login', 'LoginError', { code: -2, info: '', userId: '77' })
  expect(told.at(-1)).toMatchObject({ title: 'Log in failed!', info: 'User 77 not existed!' })
  // An unknown message is ignored, so the single logout below comes from the `kickDown` after it.
  main.units.SysMsg!({ msg: 'something else' })
  main.units.SysMsg!({ msg: 'kickDown' })
  expect(main.did).toEqual(['logout'])
  h.tick(2)
  expect(h.page.appEnv).not.toBe(appEnv)
})
