/*
 * Checks how a tab group passes visibility on to its pages. The test classes record each
 * notification and button state in arrays, and the tests drive a group on a fixture app whose
 * clock moves only by `h.tick`. Changes of tab, covering and closing are then read back from those
 * arrays, the pages' display state and `deadOut`.
 */
import { expect, test } from 'vitest'
import type { AppEnv } from '../app/app_env.ts'
import { openScreen, startTestApp } from '../app/fixture.ts'
import { FadeTab } from './fadeTab.ts'
import { uiPadFrmStack } from './uiPadFrmStack.ts'
import { uiPadUITab } from './uiPadUITab.ts'
import { uiPadUITabGrp } from './uiPadUITabGrp.ts'

class TabPage extends uiPadUITab {
  readonly told: string[] = []
  protected _createUI() {
    return this.newBox({ id: 'Leaf' })
  }
  override _OnFrmHide() {
    this.told.push('hide')
  }
  override _OnFrmUnhide() {
    this.told.push('unhide')
  }
}
class TabGroup extends uiPadUITabGrp {
  readonly downs: string[] = []
  readonly leaves: readonly [TabPage, TabPage]
  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.leaves = [new TabPage(appEnv), new TabPage(appEnv)]
    // Pages take indices 1 and 2, leaving 0 empty. Button ids run one higher than the index, so
    // index 1 lights `btnTab2`; hence the expected "2 down" and "3 up".
    for (const [i, leaf] of this.leaves.entries()) this.setTabUI(i + 1, leaf)
    this.setCurTab(1)
  }
  protected _createUI() {
    const button = (n: number) => ({
      id: `btnTab${n}`,
      tabDown: () => this.downs.push(`${n} down`),
      tabUp: () => this.downs.push(`${n} up`),
    })
    return this.newBox({ children: [button(2), button(3), { id: 'TabUIBox' }] })
  }
}

test('a page of a screen with tabs knows when it is seen', async () => {
  const { h, appEnv } = await startTestApp()
  h.tick(20)
  const group = new TabGroup(appEnv)
  const [first, second] = group.leaves
  expect([first.told, group.downs]).toEqual([['unhide'], ['2 down', '3 up']])
  openScreen(appEnv, group, uiPadFrmStack, {})
  // A frame slides for 10 ticks, so 12 let it settle.
  h.tick(12)

  // Page 1 is current already, so this tap must tell it nothing; the count of 2 checked further
  // down depends on that.
  group.OnTabCheck(group.tabBtns[1]!)
  group.OnTabCheck(group.tabBtns[2]!)
  expect([first.told.at(-1), second.told.at(-1), first.uiBox.getDisplay()]).toEqual(['hide', 'unhide', 0])
  // Covered, the group changes pages without notifying them.
  group._OnFrmHide()
  group.setCurTab(1)
  expect([first.told.length, second.told]).toEqual([2, ['unhide', 'hide']])
  // Uncovering notifies the page that is current now, not the one that was current when the group
  // was covered.
  group._OnFrmUnhide()
  expect(first.told.at(-1)).toBe('unhide')
  group.closeUI()
  h.tick(12)
  // Closing releases both pages, including the one not on display.
  expect([first.deadOut, second.deadOut]).toEqual([1, 1])
})

test('a fading page leaves its group when it has faded out, and comes back with its tab', async () => {
  class Fading extends FadeTab {
    protected _createUI() {
      return this.newFadeBox({ id: 'Fading' })
    }
  }
  const { h, appEnv } = await startTestApp()
  const group = new TabGroup(appEnv)
  // Replaces the plain page that the constructor put at index 2.
  group.setTabUI(2, new Fading(appEnv))
  openScreen(appEnv, group, uiPadFrmStack, {})
  const shownAt = (index: number) => {
    group.setCurTab(index)
    h.tick(20)
    return group.uiBox.findItemById('Fading')?.getDisplay()
  }
  // `undefined` means the faded page is no longer found under the group's box; a page merely
  // hidden would give 0.
  expect([2, 1, 2].map(shownAt)).toEqual([1, undefined, 1])
})
