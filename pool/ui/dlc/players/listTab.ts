import type { ScrollBox } from '#host/hud/types.ts'
import { BAR_H } from '../dock/bar.ts'
import { uiMainTab } from '../dock/tab.ts'

/** A page of the players tab: one list between the tab strip and the dock's bar. */
export abstract class ListTab extends uiMainTab {
  get listBox() {
    return this.uiBox.requireItem<ScrollBox>('ListBox')
  }

  protected _createUI() {
    const { titleH, tabH, uiTopGap, uiBottomGap, scrH } = this.appEnv.cssLib
    return this.newTabBox({
      children: [
        {
          type: 'scrollbox',
          id: 'ListBox',
          w: 'FW',
          h: scrH - BAR_H - uiBottomGap,
          top_space: titleH + tabH + uiTopGap + 34,
          bottom_space: 30,
        },
      ],
    })
  }
}
