/*
 * Plays the sign-in calendar against a test server: the first day is signed, signed again to be
 * refused, and then a month reward is asked for offline. Each step waits for the data or the
 * dialog that the answer brings, since the calls themselves return at once.
 */
import { afterAll, expect, test } from 'vitest'
import { onlinePlayer, testServer } from '#pool/data/fixture.ts'
import type { TextButton } from '../../css/buttons.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { uiDailySignGifts } from './uiDailySignGifts.ts'

const server = await testServer()
afterAll(() => server.close())

test('today can be signed once, and offline the calendar says so', async () => {
  const { h, data } = await onlinePlayer(server)
  const { appEnv } = h.page
  h.tick(60)
  appEnv.closePmt()
  appEnv.showUI('ui', 'uiDailySignGifts', uiPadFrmStack)
  // Waits for the record and for the end of the busy notice, as the buttons stay hidden until
  // then.
  await h.live(() => data.dailySignGifts.userDailySignGiftVO && !appEnv.curPmt)
  const screen = appEnv.getTopAppUI() as uiDailySignGifts
  const shown = (id: string) => screen.uiBox.requireItem(id).getDisplay()
  // Today is the first day, so only its button for signing is visible.
  expect(['Now0', 'Now1', 'Late0'].map(shown)).toEqual([1, 0, 0])
  screen.receiveGiftClk('Day1')
  // The count starts at 0 and becomes truthy with the first signed day.
  await h.live(() => data.dailySignGifts.userDailySignGiftVO?.monthDays)
  expect(screen.uiBox.requireItem<TextButton>('Now0').objTextU.getText()).toBe('已签')
  screen.receiveGiftClk('Day1')
  await h.live(() => appEnv.curPmt === appEnv.dlgInfo)
  expect(appEnv.dlgInfo.dlgVO?.info).toBe('已经领取过了')
  appEnv.closePmt()

  h.net.down = 1
  h.net.drop()
  screen.onMonthGiftClk(0)
  h.until(() => appEnv.curPmt === appEnv.dlgInfo)
})
