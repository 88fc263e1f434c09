/*
 * Checks the settings page for guests and registered players: the mark and offer of an update, the
 * shortcut for developers, and leaving an account. The tests answer dialogs through closeDlg, with
 * 1 to agree and 0 to decline. A restart shows as a new object in h.page, so comparing it with the
 * earlier page tells whether one took place.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../app/fixture.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { uiSet } from './uiSet.ts'

/**
 * isGuest is set before the page opens, because the page picks its captions while it is built.
 */
async function settings(isGuest: 0 | 1) {
  const { h, appEnv } = await startTestApp()
  h.tick(20)
  appEnv.data.main.isGuest = isGuest
  appEnv.showUI('ui', 'uiSet', uiPadFrmStack)
  h.until(() => appEnv.getTopAppUI()?.constructor.name === 'uiSet')
  h.tick(20)
  const told: string[] = []
  // The array serves both as the owner of the view and as the list of the events received.
  appEnv.data.main.addHubView('Login', told, event => told.push(event))
  return { h, appEnv, screen: appEnv.getTopAppUI() as uiSet, told }
}

test('a newer version is marked and fetched when the player agrees', async () => {
  const { h, appEnv, screen, told } = await settings(1)
  const { main } = appEnv.data
  const mark = () => screen.uiBox.requireItem('BtnUpdate').findItemById('Mark')?.getDisplay() ?? 0
  screen.checkUpdate()
  expect([appEnv.curPmt, mark()]).toEqual([appEnv.dlgInfo, 0])
  appEnv.closePmt()
  // The version has to be raised before the event, as the page compares the numbers when it hears
  // HotSvn.
  main.newVersion = main.clientInfo.jsVsn + 1
  main.notifyHubedView('Login', 'HotSvn', 2)
  expect(mark()).toBe(1)
  screen.checkUpdate()
  appEnv.dlgAsk.closeDlg(1)
  h.tick(40)
  expect(told).toContain('StartHotSvn')
})

test('developers get the newest files at once', async () => {
  const { h, appEnv, screen } = await settings(1)
  const { page } = h
  appEnv.bDevTest = 1
  screen.checkUpdate()
  h.tick(2)
  expect(h.page).not.toBe(page)
})

test('leaving an account asks first; who has registered comes back to a fresh start', async () => {
  const { h, appEnv, screen } = await settings(0)
  const { page } = h
  screen.leaveAccount()
  appEnv.dlgAsk.closeDlg(0)
  h.tick(40)
  // Declining must leave the running page in place.
  expect(h.page).toBe(page)
  screen.leaveAccount()
  appEnv.dlgAsk.closeDlg(1)
  h.until(() => h.page !== page, 15_000)
})
