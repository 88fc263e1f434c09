import type { AppEnv } from '../app_env.ts'

const ESCAPE = 27

/**
 * The key event: the browser's back key and Escape do what the page's back button does. 0 where there is nothing to
 * go back to, so that a second press leaves the game.
 */
export function backKey(this: AppEnv, message: number, key: number): 0 | 1 {
  if (message !== 0 || key !== ESCAPE) return 0
  const { curPmt, dlgInfo, dlgAsk, dlgMenu, dlgGiftInfo, dlgTalk, stack, uiPoolStart } = this
  if (curPmt) {
    // The others close by themselves.
    if (curPmt === dlgInfo) dlgInfo.closeDlg()
    else if (curPmt === dlgAsk) dlgAsk.closeDlg(0)
    else if (curPmt === dlgMenu) dlgMenu.OnBtnClick()
    else if (curPmt === dlgGiftInfo) dlgGiftInfo.closeDlgInfo()
    else if (curPmt === dlgTalk && dlgTalk.dlgVO.btn2 === '取消') dlgTalk.closeDlg(0)
    return 1
  }
  const { top } = stack
  if (top && stack.under(top)) {
    if (top.phase === 'settled') top.padUI?.goBack()
    return 1
  }
  if (!uiPoolStart?.curSubUI) return 0
  if (uiPoolStart.curSubUI.goBack) uiPoolStart.curSubUI.goBack()
  else uiPoolStart.closeSubUI()
  return 1
}
