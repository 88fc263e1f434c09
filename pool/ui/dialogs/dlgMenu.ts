/*
 * Builds a menu at the bottom of the page anew for each showing and reports the row that was
 * tapped. `enter` makes the frames, the rows and the cancel row from the record, and `leave`
 * removes them; `menuVO` keeps the record for the answer. Rows, cancel row, the dimmed backdrop
 * and the back key all end in `OnBtnClick`, which closes the menu and calls back only if the row
 * had a `msg`.
 */
import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { Answered, DialogState, PromptDialog } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { label, slices, smart } from '../css/layers.ts'
import { UI } from '../css/style.ts'
import type { Place } from '../css/texts.ts'
import { Dialog } from './dialog.ts'
import { answer } from './popup.ts'
import { FRAME } from './textBox.ts'

interface MenuVO extends Answered<[msg: string]> {
  /** The rows from top to bottom. One without `msg` only closes the menu. */
  btns: readonly { text: string; color: Color; msg?: string }[]
}

/** Places of a row in its block of the menu, which decide the corners that are rounded. */
const FIRST = 0
const MIDDLE = 1
const LAST = 2
const CANCEL = 3
type RowStyle = 0 | 1 | 2 | 3
/**
 * Corner masks, indexed by `RowStyle`: the order must match FIRST, MIDDLE, LAST and CANCEL.
 */
const CORNERS = [3, 16, 12, 0]
const CANCEL_COLOR: Color = [0.5, 0, 0, 1]
const ROW_STEP = 81
const ROW_H = 80
const CLEAR: Color = [0, 0, 0, 0]
const PRESSED: Color = [0.91, 0.76, 0.48, 0.16]

/** Adapts a caller's colour to the dark glass: black becomes white, and any other its own light tint. */
function onGlass([r = 0, g = 0, b = 0]: Color): Color {
  const brightest = Math.max(r, g, b)
  // Scales each part by the brightest into 0.55 to 1, which keeps the hue: CANCEL_COLOR [0.5, 0,
  // 0, 1] becomes [1, 0.55, 0.55, 1]. Black has its own case because it would divide by zero. The
  // caller's alpha is dropped, and the result is opaque.
  return [...[r, g, b].map(part => (brightest ? 0.55 + (0.45 * part) / brightest : 1)), 1]
}

/** A menu at the bottom of the page, with "Cancel" below its rows. */
class dlgMenu extends Dialog implements DialogState<MenuVO> {
  readonly name = 'dlgMenu'
  /**
   * Read while the object is constructed, so the base constructor must already have set `appEnv`.
   */
  readonly layer = this.appEnv.pmtLayer
  uiBox!: Item
  menuVO!: MenuVO
  btns: Item[] = []

  init() {
    this.uiBox = this.layer.addHud({
      type: 'icon',
      w: 'FW',
      h: 'FH',
      display: 0,
      ui_event: 1,
      obj: { type: 'box', color: [0, 0, 0, 0.6] },
      OnClick: msg => msg === 1 && this.OnBtnClick(),
    })
  }
  enter(_previous: PromptDialog | null, vo: MenuVO) {
    const { cssLib: css } = this.appEnv
    const { scrW, scrH, uiBottomGap, txt } = css
    this.menuVO = vo
    const last = vo.btns.length - 1
    const add = (y: number, text: string, color: Color, style: RowStyle, msg?: string) => {
      const row = this.menuItem(css, [scrW / 2, y - uiBottomGap], text, color, style)
      const OnClick = (message: number) => message === 1 && this.OnBtnClick(msg)
      this.btns.push(this.uiBox.appendNewChild({ css: row, OnClick }))
    }
    // Centre of the first row. With `scrH` 1000 and three rows it is 677, the rows follow at 758
    // and 839, and "Cancel" has its centre at 950. The frame then runs from 637 to 879, the lower
    // edge of the last row. `uiBottomGap` is taken off later, for rows and frames alike.
    const top = scrH - 80 - vo.btns.length * ROW_STEP
    const frame = (y: number, rows: number) =>
      this.uiBox.appendNewChild({
        type: 'icon',
        pos: [20, y - ROW_H / 2 - uiBottomGap],
        w: scrW - 40,
        h: rows * ROW_STEP - 1,
        ui_event: 0,
        obj: FRAME,
      })
    frame(top, vo.btns.length)
    frame(scrH - 50, 1)
    vo.btns.forEach(({ text, color, msg }, i) => {
      const style = i === 0 ? FIRST : i === last ? LAST : MIDDLE
      add(top + i * ROW_STEP, text, color, style, msg)
    })
    add(scrH - 50, txt.取消, CANCEL_COLOR, CANCEL)
    this.uiBox.setDisplay(1)
  }
  leave() {
    this.uiBox.setDisplay(0)
    // `enter` appends to the same root each time, so rows left here would show up again beneath
    // the next menu's.
    this.uiBox.clearChildren()
    this.btns = []
  }

  /** Answers and closes the menu. A dialog that the callback has opened stays. */
  OnBtnClick(msg?: string) {
    // An empty `msg` counts as a missing one: the menu closes without calling back.
    if (msg) answer(this.menuVO, msg)
    this.appEnv.closePmt(this)
  }
  goBack() {
    this.OnBtnClick()
  }

  menuItem(css: CssLib, pos: Place, text: string, color: Color, style: RowStyle): ItemDesc {
    const { scrW, lineH } = css
    // The two states differ only in the background and in the label's offset, which moves by 2
    // under a press.
    const stateOf = (background: Color, smty: number) =>
      smart(
        { type: 'box', color: background, coner: 32, coner_msk: CORNERS[style] },
        label(css, 'big', text, onGlass(color), { smtx: 20, smty, smtw: 'FW-40' }),
        slices(UI, 'img_line_mid', [3, 6, 3, 0], {
          display: style === FIRST || style === MIDDLE,
          smty: `FH-${lineH / 2}`,
          smth: lineH,
        }),
      )
    return {
      type: 'key',
      pos,
      w: scrW - 40,
      h: ROW_H,
      anchor_h: 1,
      anchor_v: 1,
      state_up: stateOf(CLEAR, 0),
      state_down: stateOf(PRESSED, 2),
    }
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgMenu: dlgMenu
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgMenu = new dlgMenu(appEnv.page)
  appEnv.addLiveState(appEnv.dlgMenu)
}
