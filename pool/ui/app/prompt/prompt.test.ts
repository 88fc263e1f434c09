/*
 * Checks the prompt slot with two dialogs that log their calls into `told`, and counts the taps
 * that reach a screen underneath.
 */
import { expect, test } from 'vitest'
import { dialog, startTestApp } from '../fixture.ts'

test('one dialog at a time, and no screen is touched meanwhile', async () => {
  const told: string[] = []
  const a = dialog('a', told)
  const b = dialog('b', told)
  const { h, appEnv } = await startTestApp({}, page => {
    page.appEnv.addLiveState(a)
    page.appEnv.addLiveState(b)
  })
  expect(told.splice(0)).toEqual(['a init', 'b init', 'a postInit', 'b postInit'])
  h.tick(20)
  let taps = 0
  const screen = appEnv.getTopAppUI()!.uiBox
  screen.appendNewChild({ type: 'key', pos: [300, 600], w: 100, h: 100, OnClick: msg => msg === 1 && taps++ })
  const tapped = () => {
    h.tap(350, 650)
    return taps
  }
  expect(tapped()).toBe(1)

  appEnv.showPmt(a, {})
  appEnv.showPmt(b, {})
  // `a` has already been replaced by `b`, so closing it must leave `b` in the slot.
  appEnv.closePmt(a)
  expect(appEnv.curPmt).toBe(b)
  expect(tapped()).toBe(1)
  // Showing the current dialog again is no special case: it leaves for itself and enters anew.
  appEnv.showPmt(b, {})
  appEnv.closePmt()
  expect(told).toEqual([
    'a enter after undefined',
    'a leave for b',
    'b enter after a',
    'b leave for b',
    'b enter after b',
    'b leave for undefined',
  ])
  expect(tapped()).toBe(2)
})
