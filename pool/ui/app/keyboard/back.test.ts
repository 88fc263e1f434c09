/*
 * Presses the back key through one long session and checks after each press whether the page took
 * it and what is then on top. The steps build on each other: the first menu, a settings screen, a
 * mark dialog, a puzzle list and finally a match. Each part has to leave the stack as the next one
 * expects it.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import type { muPuzzles } from '#pool/ixo/Pool/dlc/stageMap/muPuzzles.ts'
import type { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import type { Aiming } from '#pool/ixo/Pool/ui/aim/aiming.ts'
import { scripts } from '#pool/scripts.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'

test('the back key closes what is on top, asks in a match, and leaves only from the first menu', async () => {
  const h = await createHeadless({ scripts })
  const { appEnv } = h.page
  const back = () => {
    let taken = false
    h.input({ kind: 'key', message: 0, key: 27, done: was => (taken = was) })
    h.tick(40)
    // An open dialog hides the screen's name, so "uiPoolGame" also proves that no dialog is left.
    return [taken, appEnv.curPmt?.name ?? appEnv.getTopAppUI()?.constructor.name]
  }
  h.until(() => appEnv.uiPoolStart?.curMode, 5000)
  h.tick(20)
  expect(back()).toEqual([false, 'uiMainDock'])
  appEnv.showUI('ui', 'uiSet', uiPadFrmStack, {})
  // Until the top frame has settled, a press is taken but closes nothing, so the test has to wait
  // here.
  h.until(() => appEnv.stack.top?.phase === 'settled' && appEnv.stack.frames.length === 2, 5000)
  expect(back()).toEqual([true, 'uiMainDock'])
  appEnv.dlgNewMark.show('PveStar3')
  expect([back()[0], appEnv.dlgNewMark.isOpen]).toEqual([true, false])
  appEnv.closePmt()
  appEnv.uiPoolStart?.showMode('Puzzle', 0)
  h.until(() => appEnv.uiPoolStart?.curModUI?.name === 'muPuzzles', 5000)
  const map = appEnv.uiPoolStart?.curModUI as muPuzzles
  map.showGroups()
  // The first press closes the list; the second finds nothing to close and is left to the browser.
  expect([back()[0], back()[0]]).toEqual([true, false])

  appEnv.openGame('8Ball_Offline', { rule: { ai: 0 } })
  h.until(() => appEnv.stack.frames.length === 2 && !appEnv.curPmt, 5000)
  // The first press asks whether to leave, and the second dismisses that question, so the match
  // goes on.
  expect([back(), back()]).toEqual([
    [true, 'dlgAsk'],
    [true, 'uiPoolGame'],
  ])
  const screen = appEnv.getTopAppUI() as GameUI
  const aim = screen.ixo.stAim as Aiming
  aim.showCuePosDlg()
  expect(back()).toEqual([true, 'uiPoolGame'])
  screen.showOverState({ winner: 'WIN' })
  h.tick(20)
  back()
  // The game is closing.
  back()
  h.until(() => appEnv.stack.frames.length === 1, 5000)
  expect([appEnv.curPmt, h.traps]).toEqual([null, []])
})
