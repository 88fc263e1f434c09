/*
 * Lists the settings, opens their pages, and handles updates and leaving the account itself. The
 * state of a guest changes what the first and the last row say or do. A newer version is looked
 * for whenever the page is shown and when HotSvn arrives on the Login view, and either one can
 * mark the update row.
 */
import { screen } from '../../app/screens.ts'
import type { RowButton } from '../../css/rows.ts'
import { SAND } from '../../css/style.ts'
import { uiPadFrmNode } from '../../frames/uiPadFrmNode.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { type ArrowRow, groupRow, rowGroup } from '../me/groups.ts'
import { checkUpdate, hasUpdate } from './update.ts'

/** Everything about the account and the game that can be set. */
export class uiSet extends uiPadUIPage {
  protected _createUI() {
    const { appEnv } = this
    const { data, cssLib: css, clientInfo } = appEnv
    const { uiSet: txt, uiMineTab } = css.txt
    const { isGuest } = data.main
    // The union limits the names to screens that need no record, as none is passed.
    const open = (name: 'uiReg1' | 'uiSafe' | 'uiPushOpts' | 'uiGameOpts') =>
      appEnv.showUI('ui', name, uiPadFrmStack)
    const rows: ArrowRow[] = [
      {
        id: 'BtnSafe',
        text: txt.账号与安全,
        icon: 'key',
        // A guest is sent to the registration instead of the page about account safety.
        onTap: () => open(isGuest ? 'uiReg1' : 'uiSafe'),
      },
      { id: 'BtnPush', text: txt.消息通知, icon: 'ui_icon_gameinfo', onTap: () => open('uiPushOpts') },
      { id: 'BtnUpdate', text: txt.最新版本, icon: 'update', onTap: () => this.checkUpdate() },
      { id: 'BtnGame', text: txt.游戏设置, icon: 'set', onTap: () => open('uiGameOpts') },
      {
        id: 'BtnLogout',
        text: isGuest ? txt.切换账号 : txt.退出登录,
        icon: isGuest ? 'fb' : 'logout',
        onTap: () => this.leaveAccount(),
      },
    ]
    const version = txt.版本xx(clientInfo.appVsn, String(clientInfo.jsVsn))
    const box = this.newPage({
      title: uiMineTab.设置,
      rows: [
        groupRow(rowGroup(css, 'Rows', 0, rows)),
        {
          w: 'FW',
          h: 50,
          children: [css.txtSmall(['FW/2', 10], 'TxtVersion', version, 'FW-40', 1, SAND, 0, 1)],
        },
      ],
    })
    // This view has its own callback, which ignores every event of Login except HotSvn.
    data.main.addHubView('Login', this, event => event === 'HotSvn' && this.#showUpdate())
    return box
  }
  /**
   * The event may have come before this page existed, so the version is compared here too.
   */
  override _OnFrmShowed() {
    this.#showUpdate()
  }

  #showUpdate() {
    // The mark is only set, not removed. With jsVsn 12, an announced 13 marks the row and 12 does
    // not.
    if (hasUpdate(this.appEnv)) this.uiBox.requireItem<RowButton>('BtnUpdate').setMark(1)
  }
  checkUpdate() {
    // The bare name is the imported function, not this method, so this is no recursion.
    checkUpdate(this.appEnv)
  }

  /** Leaves the account: a guest logs in to another one and loses his own, and others log out. */
  leaveAccount() {
    const { appEnv } = this
    const { main } = appEnv.data
    const { uiSet: txt, tips, 请稍等 } = appEnv.cssLib.txt
    // isGuest is read again at the tap and not taken from the time when the page was built.
    if (main.isGuest) {
      const vo = { from: 'uiMainDock', isSwitch: 1 } as const
      appEnv.ask(txt.是否切换账号, () => appEnv.showUI('ui', 'uiLogin', uiPadFrmNode, vo))
      return
    }
    appEnv.ask(tips.是否退出登录, () => {
      appEnv.busy(请稍等)
      // The restart waits in the callback of logout, so that the app does not start afresh before
      // the logout has reported back.
      main.logout(() => appEnv.restart(), appEnv)
    })
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiSet: NoRecord
  }
}
export default screen('uiSet', uiSet)
