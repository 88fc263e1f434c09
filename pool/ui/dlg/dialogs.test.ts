/*
 * Checks the question dialog in a headless run: when it answers, how often, and what holds the
 * dialog slot afterwards. Time moves only by ticks, so each step waits long enough for a dialog to
 * open or close.
 */
import { expect, test } from 'vitest'
import { startTrial } from '../app/trial.ts'

const keyOf = (
  h: Awaited<ReturnType<typeof startTrial>>['h'],
  box: { findItemById(id: string): unknown },
) => ({
  tap(id: string) {
    const item = box.findItemById(id) as { local2Scr(at: number[]): number[] }
    // Taps the item's own origin, converted at the moment of the tap, so the position is current
    // even if the box has moved.
    const [x = 0, y = 0] = item.local2Scr([0, 0])
    h.tap(x, y)
  },
})

test('a question answers once, with the last key, and leaves the slot to the next dialog', async () => {
  const { h, appEnv } = await startTrial()
  const answers: unknown[] = []
  const ask = () =>
    appEnv.showPmt(appEnv.dlgAsk, {
      title: 'a',
      info: 'b',
      btn3: 'c',
      func: choice => {
        answers.push(choice)
        // Opens the next dialog from inside the answer, which shows that the closing one doesn't
        // clear the slot after it.
        appEnv.showPmt(appEnv.dlgWait, { info: 'next' })
      },
      funcObj: appEnv,
    })
  ask()
  h.tick(25)
  h.tap(20, 20)
  h.tick(30)
  expect(appEnv.curPmt).toBe(appEnv.dlgAsk)
  const keys = keyOf(h, appEnv.dlgAsk.uiBox)
  keys.tap('Btn1')
  keys.tap('Btn3')
  // Two keys were tapped, but the answer waits until the dialog has closed. Then only the last key
  // counts: Btn3 gives 2.
  expect(answers).toEqual([])
  h.tick(30)
  expect([answers, appEnv.curPmt]).toEqual([[2], appEnv.dlgWait])

  // Replaced while it closes, also by itself: it still answers, and takes nobody's place.
  ask()
  h.tick(25)
  keys.tap('Btn2')
  appEnv.showPmt(appEnv.dlgAsk, { title: 'second', info: '' })
  h.tick(30)
  expect(answers).toEqual([2, 0])
})
