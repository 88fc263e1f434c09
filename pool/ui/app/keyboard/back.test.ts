import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import { scripts } from '#pool/scripts.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'

test('the back key closes what is on top, asks in a match, and leaves only from the first menu', async () => {
  const h = await createHeadless({ scripts })
  const { appEnv } = h.page
  const back = () => {
    let taken = false
    h.input({ kind: 'key', message: 0, key: 27, done: was => (taken = was) })
    h.tick(40)
    return [taken, appEnv.curPmt?.name ?? appEnv.getTopAppUI()?.constructor.name]
  }
  h.until(() => appEnv.uiPoolStart?.curMode, 5000)
  h.tick(20)
  expect(back()).toEqual([false, 'uiMainDock'])
  appEnv.showUI('ui', 'uiSet', uiPadFrmStack, {})
  h.until(() => appEnv.stack.top?.phase === 'settled' && appEnv.stack.frames.length === 2, 5000)
  expect(back()).toEqual([true, 'uiMainDock'])
  appEnv.openGame('8Ball_Offline', { rule: { ai: 0 } })
  h.until(() => appEnv.stack.frames.length === 2 && !appEnv.curPmt, 5000)
  expect([back(), back()]).toEqual([
    [true, 'dlgAsk'],
    [true, 'uiPoolGame'],
  ])
  expect(h.traps).toEqual([])
})
