/*
 * Runs the usage log in an app whose fake session collects the events in an array. The first test
 * plays one game through and restarts the app to see what persists. The second feeds answers to
 * the status request and compares settings and hub events.
 */
import { expect, test, vi } from 'vitest'
import type { HttpRequest } from '#host/types.ts'
import { type FakeSession, startTestApp, useFakeSession } from '../fixture.ts'

test('games are logged with their outcome, and the first act of a kind once for each installation', async () => {
  const { h, appEnv } = await startTestApp({}, useFakeSession)
  const logOf = () => {
    const { main } = h.page.appEnv.data as object as { main: FakeSession }
    return main.log.splice(0)
  }
  logOf()
  appEnv.userActLogs.logGameStart('Story', '147')
  const [first, start] = logOf()
  expect(first).toMatchObject(['FirstAct_StartGame', { act: 'Story_147' }])
  expect(start).toMatchObject(['GameStart', { mode: 'Story', game: '147', appStartCnt: 1, gameId: '107' }])
  const { ixoId } = appEnv.userActLogs
  // The id is the user id, null here, followed by the current time.
  expect(ixoId).toMatch(/^null\d+$/)
  appEnv.userActLogs.logGameEnd('Story', '147', { result: 2, starVO: [0, 1], dis: 3.7, mode: 'mine' })
  // Index 0 holds FirstAct_EndGame. The mode argument wins over the field "mine", and 3.7 is
  // truncated to 3.
  expect(logOf()[1]).toMatchObject([
    'GameEnd',
    { mode: 'Story', star1: 1, star2: 0, star3: 1, dis: 3, score: 0, ai: '', ixoId },
  ])

  // The cookie outlives the restart, so no first act precedes this GameStart.
  h.restart()
  logOf()
  h.page.appEnv.userActLogs.logGameStart('Online', '8Ball', { oldIxoId: 'old' })
  expect(logOf()).toMatchObject([['GameStart', { ixoId: 'old', appStartCnt: 2 }]])
})

test.each([
  [200, 'no', [false, 0, []]],
  [200, 'yes', [true, 0, []]],
  [200, '{broken', [true, 0, []]],
  [200, '{"logLevel":2,"showAd":true}', [true, 2, [{ logLevel: 2, showAd: true }]]],
  [200, '{"logLevel":-1}', [false, 0, [{ logLevel: -1 }]]],
  [500, 'yes', [false, 0, []]],
])('the status answer %i %s', async (status, text, expected) => {
  const { h, appEnv } = await startTestApp({}, useFakeSession)
  const heard: object[] = []
  appEnv.addHubView('HiddenCfg', heard, (_event, record) => heard.push(record))
  // Answers within the call, so the settings can be read right after the request.
  vi.spyOn(h.page.tqz.System, 'httpGet').mockImplementation((_url, _headers, func, obj) => {
    const request = { status, text } as HttpRequest
    func.call(obj, request)
    return request
  })
  appEnv.requestHiddenCfg()
  const { showExAdStuff, maxMsgPackageLevel } = appEnv.userActLogs
  expect([showExAdStuff, maxMsgPackageLevel, heard]).toEqual(expected)
})
