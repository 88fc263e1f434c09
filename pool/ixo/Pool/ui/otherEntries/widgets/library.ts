import type { Page } from '#host/types.ts'
import { type EntryCss, entryCss } from '../../entry/cssPoolEntry.ts'
import { ballButtons } from './ballButtons.ts'
import { keys } from './keys.ts'
import { loginButtons } from './loginButtons.ts'
import { menuButtons } from './menuButtons.ts'

type BallButtons = typeof ballButtons
type LoginButtons = typeof loginButtons
type MenuButtons = typeof menuButtons
type Keys = typeof keys

/** The widgets of the usual entry screen, and further ones that only the other entry screens need. */
export interface WidgetCss extends EntryCss, BallButtons, LoginButtons, MenuButtons, Keys {
  /** Sprite sheets with captions in the player's language: for menu buttons, and for challenge buttons. */
  txtCrSpl: string
  txtCxSpl: string
}

/** Creates the widgets. The scripts of "entryPoolUI" must be loaded before, since they contain the texts. */
export function widgetCss(page: Page): WidgetCss {
  const css = entryCss(page, page.uiPoolStart.txtLib)
  const words = css.lan === 'CN' || css.lan === 'TW' ? css.lan.toLowerCase() : 'en'
  const sheets = {
    txtCrSpl: `ixo/Pool/images/crui_${words}.spl`,
    txtCxSpl: `ixo/Pool/images/cxui_${words}.spl`,
  }
  return Object.assign(css, sheets, { ...ballButtons, ...loginButtons, ...menuButtons, ...keys })
}
