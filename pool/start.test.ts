/*
 * Starts the app with test doubles and checks what a start does: the order of the data objects,
 * the traits of the editions, reminders, time away and a pending update. Doubles have to be in
 * place before the data objects are made, so they are passed to `startTestApp` as a preparing
 * function. Most of the evidence is a list that the doubles fill, compared as a whole, so that a
 * missing, extra or misplaced step fails the test.
 */
import { expect, test } from 'vitest'
import type { Page } from '#host/types.ts'
import main from './data/editions/data_cfg.ts'
import admin from './data/editions/data_cfg_admin.ts'
import cn from './data/editions/data_cfg_cn.ts'
import demo from './data/editions/data_cfg_demo.ts'
import dev from './data/editions/data_cfg_dev.ts'
import edit from './data/editions/data_cfg_edit.ts'
import kestrom from './data/editions/data_cfg_kestrom.ts'
import local from './data/editions/data_cfg_local.ts'
import testing from './data/editions/data_cfg_test.ts'
import { makeData } from './ui/app/data.ts'
import { FakeSession, replaceData, startTestApp, useFakeSession } from './ui/app/fixture.ts'

/** Data classes that note when they are made, and what stands by then. */
function noting(made: string[]) {
  return (page: Page) => {
    const note = (name: string) =>
      class {
        constructor() {
          made.push(name)
        }
        init() {
          made.push(`${name} opened`)
        }
      }
    const doubles = [
      ['tcpImage', note('tcpImage')],
      ['tcpFile', note('tcpFile')],
      ['users', note('dataUsers')],
      ['gifts', note('dataGifts')],
      ['dailySignGifts', note('dataDailySignGifts')],
      ['offlineGame', note('dataOfflineGames')],
      ['editUserInfo', note('dataEditUserInfo')],
    ] as const
    for (const [field, Double] of doubles) replaceData(page, field, () => new Double())
    const dataMain = class extends FakeSession {
      constructor() {
        super(page)
        made.push('dataMain')
      }
      /**
       * Notes only `SysMsg`, whose place at the end of the list shows that the session takes up
       * system messages after all the data objects have been made.
       */
      override setMsgUnit(unit: string) {
        if (unit === 'SysMsg') made.push(unit)
      }
    }
    replaceData(page, 'main', () => new dataMain())
  }
}

test('data objects stand in the order in which they need each other', async () => {
  const made: string[] = []
  await startTestApp({}, noting(made))
  // `dataUsers` is opened before `dataGifts` is made; no other double is opened during the start.
  expect(made).toEqual([
    'tcpImage',
    'tcpFile',
    'dataMain',
    'dataUsers',
    'dataUsers opened',
    'dataGifts',
    'dataDailySignGifts',
    'dataOfflineGames',
    'dataEditUserInfo',
    'SysMsg',
  ])
})

test('data objects that wait for each other, or for one that nobody makes, stop the start', async () => {
  const { appEnv } = await startTestApp()
  const { dataRecipes } = appEnv
  // Leaves only the recipes set below. `main` first waits for a `users` that has no recipe; once
  // that has one which waits for `main`, the error spells out the circle.
  dataRecipes.clear()
  dataRecipes.set('main', { after: ['users'], create: () => ({}) })
  expect(() => makeData(appEnv)).toThrow('no file makes the data object "users"')
  dataRecipes.set('users', { after: ['main'], create: () => ({}) })
  expect(() => makeData(appEnv)).toThrow('main after users after main')
})

test('editions differ in their variants and in what they show', async () => {
  const { h, appEnv } = await startTestApp({}, useFakeSession, { cookies: { QEV: { RandomVersion: '2' } } })
  const editions = { main, kestrom, testing, admin, cn, demo, dev, edit, local }
  const traits = Object.entries(editions).map(([name, install]) => {
    // All editions are installed on the same page in turn, so each must set its own values over
    // those of the one before.
    install(h.page)
    const { RandomVersion, clientInfo, isAdmin, bTest, bDevTest } = appEnv
    return [name, RandomVersion, clientInfo.appVsn, isAdmin, bTest, bDevTest]
  })
  // The 2 from the cookie appears in `main`, `testing` and `edit`; the others have 1 or 4. With 1
  // or 2 the version text ends in that digit, as in 352, and with 4 it stays 35.
  expect(traits).toEqual([
    ['main', 2, '352', 0, 0, 0],
    ['kestrom', 1, '351', 0, 0, 0],
    ['testing', 2, '352', 1, 0, 0],
    ['admin', 4, '35', 1, 0, 0],
    ['cn', 4, '35', 0, 0, 0],
    ['demo', 4, '35', 0, 0, 0],
    ['dev', 4, '35', 0, 1, 1],
    ['edit', 2, '352', 1, 1, 0],
    ['local', 1, '351', 1, 0, 0],
  ])
  // Editions with another number leave the stored one alone.
  expect(h.page.getCookie('QEV', 'RandomVersion')).toBe('2')
})

test('starts are counted, and only later ones remind the player of coming back', async () => {
  const { h, appEnv } = await startTestApp()
  const reminders = () => h.device.filter(one => one.name === 'scheduleLocal')
  expect([appEnv.isNewDevice, appEnv.appStartCnt, reminders().length]).toEqual([1, 1, 0])
  h.restart()
  // The restart makes a new `appEnv`, so it has to be read from the page again.
  const again = h.page.appEnv
  expect([again.isNewDevice, again.appStartCnt]).toEqual([0, 2])
  // The start is at noon.
  const first = [9, 33, 57, 81, 105, 129, 153, 177].map(hours => hours * 3600)
  // Nine hours after noon is 21:00, or 32,400 seconds, and each further entry adds 24 hours: eight
  // evenings in a row.
  expect(reminders().map(({ args }) => (args[0] as { interval: number }).interval)).toEqual(first)
})

test('the session hears how long the app was away', async () => {
  const { h, appEnv } = await startTestApp({}, useFakeSession)
  h.tick(5)
  const main = appEnv.data as object as { main: FakeSession }
  // Drops what the start itself has logged.
  main.main.log.length = 0
  h.sleep(90_000)
  // The pattern accepts 90000 to 90999, so the clock may run on a little around the sleep.
  expect(main.main.log).toEqual([
    ['AppSwitchOut', { time: expect.stringMatching(/^90\d{3}$/) }],
    ['AppSwitchBack', {}],
  ])
  expect(h.page.getCookie('AppEvent', 'InactiveTime')).toBe('')
})

test('a pending update comes before the first screen, which follows when there is none', async () => {
  const { h, appEnv } = await startTestApp({}, useFakeSession, { cookies: { QEV: { HaveHotSvn: '1' } } })
  const { main } = appEnv.data as object as { main: FakeSession }
  h.tick(20)
  // The session has been asked to update and no screen is open yet.
  expect([main.did, appEnv.getTopAppUI()]).toEqual([['update'], null])
  // Plays the answer that there is no update, which opens the first screen and empties the cookie.
  main.notifyHubedView('Login', 'NotHaveHotSvn')
  h.tick(20)
  expect(appEnv.getTopAppUI()).not.toBeNull()
  expect(h.page.getCookie('QEV', 'HaveHotSvn')).toBe('')
})
