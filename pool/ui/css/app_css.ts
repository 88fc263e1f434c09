import type { Page } from '#host/types.ts'
import { Boxes } from './boxes.ts'

/**
 * The widget library: sizes, colours and fonts, and one function for each widget, which returns a new description and
 * builds nothing. A screen adds what reacts to the player: `{ css: cssLib.stdBtnR(…), OnClick(msg) { … } }`.
 *
 * Widgets take all numbers from the record on which they are called, so a game module can lay a style of its own over
 * it: `Object.create(cssLib)`.
 */
export class CssLib extends Boxes {}

declare module '#host/types.ts' {
  interface Page {
    /** Holds only the texts until `initCSSLib` has run. */
    cssLib: CssLib
    initCSSLib(): void
  }
}
export default (page: Page) => {
  page.cssLib ??= new CssLib()
  page.initCSSLib = () => page.cssLib.init(page)
}
