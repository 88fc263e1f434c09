/*
 * Runs the page for push options against a test server with a player who is online. It saves one
 * change, then reopens the page to see the server's value, and at last cuts the connection to see
 * a change undone.
 */
import { afterAll, expect, test } from 'vitest'
import { onlinePlayer, testServer } from '#pool/data/fixture.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { uiPushOpts } from './uiPushOpts.ts'

const server = await testServer()
afterAll(() => server.close())

test('switches show what the server has, and go back when saving fails', async () => {
  const { h, data } = await onlinePlayer(server)
  const { appEnv } = h.page
  h.tick(60)
  const open = () => {
    appEnv.closePmt()
    appEnv.showUI('ui', 'uiPushOpts', uiPadFrmStack)
    h.tick(60)
    return appEnv.getTopAppUI() as uiPushOpts
  }
  const chat = (screen: uiPushOpts) => screen.uiBox.requireItem<SwitchRow>('Chat')
  // Sets the switch and calls its handler by hand, then saves, which stands for a tap followed by
  // the save button.
  const toggle = (screen: uiPushOpts, on: 0 | 1) => {
    chat(screen).setChecked(on)
    chat(screen).OnSwitch!(on)
    screen.save()
  }
  const first = open()
  toggle(first, 0)
  await h.live(() => !appEnv.curPmt)
  // Options are stored the other way round: a switch that is off is saved as 1.
  expect(data.pushOpts.opts.Chat).toBe(1)

  // Falsifies the local value, so the wait below can end only when the server's 1 has arrived.
  data.pushOpts.opts.Chat = 0
  const second = open()
  await h.live(() => data.pushOpts.opts.Chat)
  expect(chat(second).hudBtn.getChecked()).toBe(0)
  h.net.down = 1
  h.net.drop()
  toggle(second, 1)
  h.until(() => appEnv.curPmt === appEnv.dlgInfo)
  // The failed change is dropped, and the stored 1 shows as off again.
  expect(chat(second).hudBtn.getChecked()).toBe(0)
})
