import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { CssLib } from '../css/app_css.ts'
import { label, onTap, slices, smart } from '../css/layers.ts'
import { UI, WHITE } from '../css/style.ts'
import { uiPadUIStd } from './uiPadUIStd.ts'

interface BarAction {
  id: string
  text: string
  onTap(): void
}
interface PageLayout {
  title: string
  /** A text button in place of the back button; null for a screen without a way back. */
  left?: BarAction | null
  right?: BarAction
  /** Adds a round plus button in place of `right`, which calls this. */
  onAdd?: () => void
  /** First rows of the list. */
  rows?: readonly ItemDesc[]
  /** A bar over the foot of the list. The list keeps its height free below the last row. */
  footer?: ItemDesc & { h: number }
}
const ACTION_W = 150
const ADD_W = 128
/** A dark layer that calms the table behind small print. */
export const VEIL: ItemDesc = {
  type: 'icon',
  w: 'FW',
  h: 'FH',
  obj: { type: 'box', color: [0.03, 0.02, 0.015, 0.5] },
}

/** A text button at the left (0) or right (1) end of a title bar. */
export function barAction(css: CssLib, side: 0 | 1, { id, text, onTap: tap }: BarAction): ItemDesc {
  const { titleH, topGap, uiTopGap } = css
  const h = titleH - topGap
  const pill = { smty: (h - 68) / 2, smth: 68 }
  return {
    type: 'key',
    id,
    pos: [side ? `FW-${ACTION_W / 2 + 12}` : ACTION_W / 2 + 12, topGap + uiTopGap + h / 2],
    w: ACTION_W,
    h,
    anchor_h: 1,
    anchor_v: 1,
    down_scale: 0.95,
    audio_down: 'audio/button4.wav',
    state_up: smart(
      slices(UI, 'btn_ask_cancel', [42, 0, 42, 0], pill),
      label(css, 'mid', text, WHITE, { smtx: 20, smtw: 'FW-40', smty: -2, style: 'b' }),
    ),
    ...onTap(tap),
  }
}

/** A pushed screen that is a title bar over one scrolling list. */
export abstract class uiPadUIPage<V extends object = object> extends uiPadUIStd<V> {
  protected get css() {
    return this.appEnv.cssLib
  }
  protected get txt() {
    return this.appEnv.cssLib.txt
  }
  get listBox() {
    return this.uiBox.requireItem<ScrollBox>('ListBox')
  }
  /** Height of the free space below the last row. */
  protected get footSpace() {
    return this.css.uiBottomGap + 40
  }

  /** Builds the root box, for `_createUI`. */
  protected newPage({ title, left, right, onAdd, rows = [], footer }: PageLayout) {
    const { css } = this
    const { titleH, topGap, uiTopGap } = css
    const titleY = (titleH + topGap) / 2 + uiTopGap
    const back = {
      css: css.btnImgUITitle([8, uiTopGap], 'BtnBack', 0, 'back'),
      ...onTap(() => this.goBack()),
    }
    const add = css.btnImgUITitle([css.scrW - ADD_W, uiTopGap], 'BtnAdd', 1, 'add')
    const titleW = `FW-${left || right ? 2 * ACTION_W + 90 : 290}`
    const box = this.newBox({
      children: [
        VEIL,
        {
          type: 'scrollbox',
          id: 'ListBox',
          w: 'FW',
          h: 'FH',
          top_space: titleH + uiTopGap + 10,
          bottom_space: this.footSpace + (footer?.h ?? 0),
        },
        ...(footer ? [footer] : []),
        // Rows that have scrolled under the bar take no taps.
        { css: css.boxUITitle([0, 0], 'TitleBar', null, ''), ui_event: 1, OnClick() {} },
        css.txtSHuge(['FW/2', titleY], 'Title', title, titleW, 1, WHITE, 1, 1, 1),
        ...(left === null ? [] : [left ? barAction(css, 0, left) : back]),
        ...(right ? [barAction(css, 1, right)] : []),
        ...(onAdd ? [{ css: add, ...onTap(onAdd) }] : []),
      ],
    })
    box.requireItem<ScrollBox>('ListBox').addItems(rows)
    return box
  }
}
