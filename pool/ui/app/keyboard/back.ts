import type { AppEnv } from '../app_env.ts'

const ESCAPE = 27

/**
 * Handles the key event: the browser's back key and Escape do what the page's back button does. Returns 0 where there
 * is nothing to go back to, so that a second press leaves the game.
 */
export function backKey(this: AppEnv, message: number, key: number): 0 | 1 {
  if (message !== 0 || key !== ESCAPE) return 0
  const { curPmt, dlgNewMark, stack, mainUIDock, uiPoolStart } = this
  const dialog = dlgNewMark.isOpen ? dlgNewMark : curPmt
  if (dialog) {
    dialog.goBack?.()
    return 1
  }
  const { top } = stack
  if (top && stack.under(top)) {
    if (top.phase === 'settled') top.padUI?.goBack()
    return 1
  }
  if (!uiPoolStart?.curSubUI) {
    const menu = mainUIDock?.curTabIdx === 0 ? uiPoolStart?.curModUI : null
    return menu?.closeList?.() ? 1 : 0
  }
  if (uiPoolStart.curSubUI.goBack) uiPoolStart.curSubUI.goBack()
  else uiPoolStart.closeSubUI()
  return 1
}
