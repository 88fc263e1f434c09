import type { ItemDesc } from '#host/hud/types.ts'
import type { TabBar } from '../css/tabs.ts'
import { VEIL } from './uiPadUIPage.ts'
import { uiPadUITabGrp } from './uiPadUITabGrp.ts'

/** Space between the strip of tabs and each side of the page. */
const MARGIN = 15

/** Tab pages under a title and a strip of tabs, whose highlight follows the current one. */
export abstract class TitledTabs<V extends object = object> extends uiPadUITabGrp<V> {
  #tabW = 0

  /** Builds the root box, for `_createUI`. `corners` are the buttons beside the title. */
  protected newTabs(title: string, captions: readonly string[], corners: readonly ItemDesc[]) {
    const { cssLib: css } = this.appEnv
    const { titleH, tabH, uiTopGap, scrW } = css
    const w = (scrW - 2 * MARGIN) / captions.length
    this.#tabW = w
    const tabs = captions.map((text, i) =>
      css.btnUITab([MARGIN + w * (i + 0.5), 'FH/2'], `btnTab${i + 1}`, w, i, text),
    )
    return this.newBox({
      children: [
        VEIL,
        { id: 'TabUIBox' },
        { css: css.boxUITab([0, 0], 'TitleBox', title, tabs.length), ui_event: 1, OnClick() {} },
        // The title of a tab bar stands 20 higher than a plain one.
        { pos: [0, -20], w: 'FW', h: titleH + uiTopGap, children: corners },
        { pos: [0, titleH + uiTopGap + 8], w: 'FW', h: tabH, children: tabs },
      ],
    })
  }
  override setCurTab(index: number) {
    super.setCurTab(index)
    const { boxHot } = this.uiBox.requireItem<TabBar>('TitleBox')
    boxHot.adMove.startAniEx([this.#tabW * index, 0], 1, 1, 10)
  }
}
