/*
 * Logs a fresh player in against a trial server, then restarts the page and compares the user ids.
 */
import { afterAll, expect, test } from 'vitest'
import { onlinePlayer, trialPlayer, trialServer } from './trial.ts'

const server = await trialServer()
afterAll(() => server.close())

test('a first start makes a guest without a question, and he comes back as the same', async () => {
  const { h, main } = await trialPlayer(server)
  const told: string[] = []
  main.addHubView('Login', {}, (event: string) => told.push(event))
  main.startLogin()
  await h.live(() => main.loginOK)
  expect(told).toEqual(['Start', 'Progress', 'LoginDone'])
  expect([main.isGuest, main.userInfo?.userId]).toEqual([1, main.userId])
  await h.live(() => main.userInfo?.userName.startsWith('Guest'))
  const { userId } = main
  h.restart()
  const again = h.page.appEnv.data.main
  // Checked before `startLogin`, so the id must come from what the first run left behind and not
  // from a new login.
  expect(again.userId).toBe(userId)
  again.startLogin()
  await h.live(() => again.loginOK)
  expect(again.userId).toBe(userId)
})
