import type { DrawableDesc, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { CssLib } from '../css/app_css.ts'
import { MID, onTap } from '../css/layers.ts'
import { IXOUI, SAND, UI } from '../css/style.ts'
import { appendRow } from './lazyList.ts'
import { textBlock } from './rowParts.ts'

interface Action {
  text: string
  onTap(): void
}
const SYMBOL = 110
const TEXT_END = 305
const BUTTON_H = 110

export const SPINNER: DrawableDesc = { type: 'sprite', spl: UI, sprite: 'loading', frame_speed: 1 }

/** What a list shows in place of rows: that it loads, is empty or has failed. It takes one slot of a scroll box. */
export class ListState {
  readonly #row: Item

  constructor(
    readonly css: CssLib,
    box: ScrollBox,
  ) {
    this.#row = appendRow(box, { id: 'ListState', w: 'FW', h: 0, display: 0 })
  }

  loading(text = this.css.txt.正在加载) {
    this.#show(SPINNER, text)
  }
  /** Says that the list is empty. `icon` is the name of an "icon_80_" sprite. */
  empty(text: string, icon = 'fb', action?: Action) {
    this.#show({ type: 'image', spl: IXOUI, image: `icon_80_${icon}` }, text, action)
  }
  failed(retry: () => void, text = this.css.txt.error.检查网络) {
    const action = { text: this.css.txt.uiReg.重试, onTap: retry }
    this.#show({ type: 'image', spl: UI, image: 'ui_icon_err' }, text, action)
  }
  hide() {
    this.#row.clearChildren()
    this.#row.setDisplay(0)
  }

  #show(symbol: DrawableDesc, text: string, action?: Action) {
    const children: ItemDesc[] = [
      { type: 'icon', pos: ['FW/2', 130], w: SYMBOL, h: SYMBOL, ...MID, alpha: 0.8, obj: symbol },
      textBlock('StateText', [50, 205], 'FW-100', TEXT_END - 205, text, { size: 30, color: SAND, align: 1 }),
    ]
    if (action)
      children.push({
        css: this.css.stdBtnSure(['FW/2', TEXT_END + 44], 'StateButton', 380, action.text),
        ...onTap(action.onTap),
      })
    const row = this.#row
    row.clearChildren()
    row.setH(TEXT_END + (action ? BUTTON_H : 0))
    for (const child of children) row.appendNewChild(child)
    row.setDisplay(1)
  }
}
