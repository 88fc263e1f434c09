import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { ArrowRow } from './groups.ts'
import { uiMainHome } from './uiMainHome.ts'

/** The player's own page in mainland China, where players broadcast their screen and have no social account. */
class uiMainHomeCN extends uiMainHome {
  protected override accountRows(): ArrowRow[] {
    const { uiMineTab } = this.appEnv.cssLib.txt
    const live = {
      id: 'BtnLiveCast',
      text: uiMineTab.开始直播,
      icon: 'live',
      onTap: () => this.OnLiveCastClick(),
    }
    const isAndroid = this.page.tqz.System.getProperty('DeviceType') === 'ANDROID'
    return [...(isAndroid ? [] : [live]), ...this.commonRows()]
  }

  /** Starts or ends the broadcast. The row says what a tap will do. */
  OnLiveCastClick() {
    const { appEnv, page } = this
    const { uiMineTab } = appEnv.cssLib.txt
    const row = this.uiBox.requireItem<Item>('BtnLiveCast')
    const service = page.tqz.ReplayBroadcast
    if (!service) appEnv.tellUnsupported()
    else if (service.isOnLive) {
      row.setText(uiMineTab.开始直播)
      appEnv.stopReplayKit()
    } else {
      row.setText(uiMineTab.停止直播)
      appEnv.startReplayKit(() => row.setText(uiMineTab.开始直播), this)
    }
  }
}

export default (page: Page) => {
  page.uiMainHome = uiMainHomeCN
}
