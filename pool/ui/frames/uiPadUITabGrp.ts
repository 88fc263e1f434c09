import type { Item } from '#host/hud/types.ts'
import { uiPadUI } from './uiPadUI.ts'
import type { uiPadUITab } from './uiPadUITab.ts'

/** A tab button of the widget library, as its group uses it. */
export interface GroupButton extends Item {
  tabIdx: number
  ui: uiPadUITabGrp
  tabDown(on: 1): void
  tabUp(on: 0): void
  setMark(count: number): void
  hideMark(): void
}
const MAX_TABS = 10

/** A screen with tabs: buttons "btnTab1" to "btnTab10" and the box "TabUIBox" for the pages. */
export abstract class uiPadUITabGrp<V extends object = object> extends uiPadUI<V> {
  readonly tabUIs: (uiPadUITab | undefined)[] = []
  readonly tabBtns: (GroupButton | undefined)[] = []
  curTabUI: uiPadUITab | null = null
  curTabIdx = -1
  isHiding = false

  protected override _OnUICreated(box: Item) {
    for (let i = 0; i < MAX_TABS; i++) {
      const button = box.findItemById<GroupButton>(`btnTab${i + 1}`)
      if (button) this.tabBtns[i] = Object.assign(button, { tabIdx: i, ui: this })
    }
  }
  override _releaseUI() {
    for (const page of this.tabUIs) page?._releaseUI()
    super._releaseUI()
  }

  setTabUI(index: number, page: uiPadUITab) {
    this.uiBox.requireItem('TabUIBox').appendChild(page.uiBox)
    page.uiBox.setDisplay(0)
    this.tabUIs[index] = page
    page.grpUI = this
    page.tabIdx = index
  }

  /** Called when a tab's button is tapped. */
  OnTabCheck(button: GroupButton) {
    if (button.tabIdx !== this.curTabIdx) this.setCurTab(button.tabIdx)
  }

  setCurTab(index: number) {
    this.tabBtns.forEach((button, i) => {
      if (i === index) button?.tabDown(1)
      else button?.tabUp(0)
    })
    const before = this.curTabUI
    const next = this.tabUIs[index] ?? null
    const from = this.curTabIdx
    before?._onTabSwitchOut(next, from, index)
    if (!this.isHiding) before?._OnFrmHide()
    this.curTabUI = next
    next?._onTabSwitchIn(before, from, index)
    if (!this.isHiding) next?._OnFrmUnhide()
    this.curTabIdx = index
  }

  /** Called before and after the slide of a `SlideTab`. */
  OnTabSlideStart() {}
  OnTabSlideDone() {}

  /** Shows a red count on a tab; 0 hides it. */
  setTabMark(index: number, count: number) {
    const button = this.tabBtns[index]
    if (count > 0) button?.setMark(count)
    else button?.hideMark()
  }

  override _OnFrmHide() {
    if (this.isHiding) return
    this.isHiding = true
    this.curTabUI?._OnFrmHide()
  }
  override _OnFrmUnhide() {
    if (!this.isHiding) return
    this.isHiding = false
    this.curTabUI?._OnFrmUnhide()
  }
}
