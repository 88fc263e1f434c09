import { expect, test } from 'vitest'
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
  expect(ixoId).toMatch(/^null\d+$/)
  appEnv.userActLogs.logGameEnd('Story', '147', { result: 2, starVO: [0, 1], dis: 3.7, mode: 'mine' })
  expect(logOf()[1]).toMatchObject([
    'GameEnd',
    { mode: 'Story', star1: 1, star2: 0, star3: 1, dis: 3, score: 0, ai: '', ixoId },
  ])

  h.restart()
  logOf()
  h.page.appEnv.userActLogs.logGameStart('Online', '8Ball', { oldIxoId: 'old' })
  expect(logOf()).toMatchObject([['GameStart', { ixoId: 'old', appStartCnt: 2 }]])
})
