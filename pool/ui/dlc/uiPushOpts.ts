/*
 * Shows a switch for each kind of notice and saves the player's choice through the shared data
 * object. Switched rows collect in a local set of edits, which is laid over the stored options
 * whenever the rows are drawn. Saving hands over that set and leaves the busy dialog up until a
 * notice comes back. The rows are looked up once, while the box is built, so drawing has to come
 * after that.
 */
import type { Key } from '../../../host/hud/types.ts'
import type { Page } from '../../../host/types.ts'
import type { dataPushOpts, PushOption, PushOpts } from '../../data/dataPushOpts.ts'
import type { SwitchRow } from '../css/edits.ts'
import { WHITE } from '../css/style.ts'
import { uiPadUIStd } from '../uiPadUIStd.ts'

/** Rows from the top, with their pictures. The last two stand a little apart. */
const ROWS = [
  ['Chat', '聊天提醒', 'text'],
  ['Invite', '邀请提醒', 'game'],
  ['Like', '被关注提醒', 'ui_icon_fansinfo'],
  ['Sound', '声音', 'audio'],
  ['Vibration', '振动', 'live'],
] as const satisfies readonly (readonly [PushOption, string, string])[]
/**
 * Index of the first row below the extra gap: rows 0 to 2 start at top + 40 + i * rowH, rows 3 and
 * 4 another 40 lower.
 */
const APART = 3
const GAP = 40
/** Room for a key of the title bar. */
const KEY_W = 214

/** Which notices the player gets. */
export class uiPushOpts extends uiPadUIStd {
  readonly dataPushOpts: dataPushOpts = this.appEnv.data.pushOpts
  /** Not saved yet. */
  #changes: Partial<PushOpts> = {}
  readonly #rows = new Map<PushOption, SwitchRow>()

  protected _createUI() {
    const css = this.appEnv.cssLib
    const { uiSet, uiMineTab, uiChange, uiMessageRmd } = css.txt
    const top = css.titleH + css.uiTopGap
    const middle = top - (css.titleH - css.topGap) / 2
    const box = this.newBox({
      id: 'PushOpts',
      children: [
        ...ROWS.map(([key, text, icon], i) =>
          css.rowImgSwitch(
            [0, top + GAP + i * css.rowH + (i < APART ? 0 : GAP)],
            key,
            uiMessageRmd[text],
            icon,
          ),
        ),
        css.boxUITitle([0, 0], 'TitleBar', null, ''),
        // Between the two keys, however long it is.
        css.txtSHuge(
          [css.scrW / 2, middle],
          'Title',
          uiSet.消息通知,
          css.scrW - 2 * KEY_W,
          1,
          WHITE,
          1,
          1,
          1,
        ),
        css.btnMixUITitle([0, middle - css.titleH / 2], 'BtnBack', uiMineTab.设置, WHITE, 0, 'ui_tbtn_back'),
        css.btnTxtUITitle([css.scrW, css.uiTopGap], 'BtnSave', uiChange.保存, WHITE, 1),
      ],
    })
    box.findItemById<Key>('BtnBack')!.OnClick = () => this.closeUI(1)
    box.findItemById<Key>('BtnSave')!.OnClick = () => this.save()
    for (const [key] of ROWS) {
      const row = box.findItemById<SwitchRow>(key)!
      row.OnSwitch = checked => {
        // The stored value is the reverse of the switch: 0 is on, 1 is off. #showOpts reverses it
        // again, so both places must change together.
        this.#changes[key] = checked ? 0 : 1
      }
      this.#rows.set(key, row)
    }
    return box
  }

  override _OnFrmShowed() {
    // Registered before the request, so that its notice finds this screen. Until then the rows
    // show what the data object already holds.
    this.dataPushOpts.addHubView('Opts', this)
    this.#showOpts()
    this.dataPushOpts.getPushOpts()
  }
  override _OnFrmClosed() {
    this.dataPushOpts.removeHubView('Opts', this)
    super._OnFrmClosed()
  }

  #showOpts() {
    // Edits are spread last and so win: a stored 0 with an edit of 1 shows as off. A missing
    // option shows as on.
    const opts = { ...this.dataPushOpts.opts, ...this.#changes }
    for (const [key, row] of this.#rows) row.setChecked(opts[key] ? 0 : 1)
  }
  save() {
    this.appEnv.busy(this.appEnv.cssLib.txt.tips.正在保存)
    this.dataPushOpts.setPushOpts(this.#changes)
  }

  OnDataHubNotify(event: string) {
    const { appEnv } = this
    const { error } = appEnv.cssLib.txt
    // GetOpts leaves unsaved edits alone. Other events end the wait and drop them, so the rows
    // return to the data object's options.
    if (event !== 'GetOpts') {
      appEnv.endBusy()
      this.#changes = {}
    }
    this.#showOpts()
    if (event === 'NTError') appEnv.tell(error.提示, error.检查网络)
    else if (event === 'CantOpts') appEnv.tell(error.提示, error.网络错误)
  }
}

declare module '../../../host/types.ts' {
  interface Page {
    uiPushOpts: typeof uiPushOpts
  }
}
export default (page: Page) => {
  page.uiPushOpts = uiPushOpts
}
