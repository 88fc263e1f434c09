/*
 * Shows the push options as switches and saves them together on demand. A switch only notes its
 * change in #changes; save sends these, and any answer other than GetOpts clears them. What is
 * shown is the stored options overlaid with the pending changes. Stored values are inverted: 1
 * means that the option is off.
 */
import type { dataPushOpts, PushOption, PushOpts } from '#pool/data/account/dataPushOpts.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import { screen } from '../../app/screens.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { groupRow, switchGroup } from '../me/groups.ts'

/** The kinds of notification, then the ways to announce them. Each row has an option, a caption and an icon. */
const ROWS = [
  ['Chat', '聊天提醒', 'appstore'],
  ['Invite', '邀请提醒', 'game'],
  ['Like', '被关注提醒', 'ui_icon_fansinfo'],
  ['Sound', '声音', 'audio'],
  ['Vibration', '振动', 'live'],
] as const satisfies readonly (readonly [PushOption, string, string])[]
/**
 * Splits ROWS into its two groups: the first three rows are the kinds, and Sound and Vibration are
 * the ways. A new kind must go before this border and raise the number.
 */
const NEWS = 3

/** Which push notifications the player gets. */
export class uiPushOpts extends uiPadUIPage {
  readonly dataPushOpts: dataPushOpts = this.appEnv.data.pushOpts
  /** Changes that are not saved yet. */
  #changes: Partial<PushOpts> = {}
  readonly #rows = new Map<PushOption, SwitchRow>()

  protected _createUI() {
    const { css } = this
    const { uiSet, uiChange, uiMessageRmd } = this.txt
    const rows = ROWS.map(([id, text, icon]) => ({ id, text: uiMessageRmd[text], icon }))
    const groups = [
      switchGroup(css, 'News', 0, rows.slice(0, NEWS)),
      switchGroup(css, 'Ways', 0, rows.slice(NEWS)),
    ]
    const box = this.newPage({
      title: uiSet.消息通知,
      right: { id: 'BtnSave', text: uiChange.保存, onTap: () => this.save() },
      rows: groups.map(groupRow),
    })
    for (const [key] of ROWS) {
      const row = box.requireItem<SwitchRow>(key)
      row.OnSwitch = checked => {
        // The inversion happens here and again in #showOpts; both places must agree.
        this.#changes[key] = checked ? 0 : 1
      }
      this.#rows.set(key, row)
    }
    return box
  }

  override _OnFrmShowed() {
    // The view is added before the request so that the answer finds it. Until then the options
    // already known are shown.
    this.dataPushOpts.addHubView('Opts', this)
    this.#showOpts()
    this.dataPushOpts.getPushOpts()
  }
  override _OnFrmClosed() {
    // The data object belongs to the app and outlives this page, so the page has to take itself
    // off its list of views.
    this.dataPushOpts.removeHubView('Opts', this)
    super._OnFrmClosed()
  }

  #showOpts() {
    // The changes come last and win. With Chat stored as 0 and changed to 1, the switch shows off,
    // even if GetOpts arrives in between. An option that has no value shows as on.
    const opts = { ...this.dataPushOpts.opts, ...this.#changes }
    for (const [key, row] of this.#rows) row.setChecked(opts[key] ? 0 : 1)
  }
  save() {
    this.appEnv.busy(this.txt.tips.正在保存)
    // Sends just the options that were touched.
    this.dataPushOpts.setPushOpts(this.#changes)
  }

  OnDataHubNotify(event: HubEvent<dataPushOpts, 'Opts'>) {
    const { appEnv } = this
    const { error } = this.txt
    // GetOpts only brings the stored values, so pending changes survive it. The other events end
    // the wait, and clearing the changes makes the switches return to the stored state after a
    // failure.
    if (event !== 'GetOpts') {
      appEnv.endBusy()
      this.#changes = {}
    }
    this.#showOpts()
    if (event === 'NTError') appEnv.inform(error.检查网络)
    else if (event === 'CantOpts') appEnv.inform(error.网络错误)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiPushOpts: NoRecord
  }
}
export default screen('uiPushOpts', uiPushOpts)
