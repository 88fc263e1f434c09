import type { ItemDesc } from '#host/hud/types.ts'
import type { ProfileChange } from '#pool/data/account/dataEditUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'

/** A screen that changes one part of the profile. It closes once that is stored; after a failure it keeps what was typed. */
export abstract class FieldEditor<V extends object = object> extends uiFormPage<V> {
  constructor(appEnv: AppEnv, vo: V) {
    super(appEnv)
    this.initVO = vo
  }
  protected get profile() {
    return this.appEnv.data.editUserInfo.myUserInfo
  }
  protected newEditor(title: string, rows: readonly ItemDesc[]) {
    const { uiChange } = this.txt
    return this.newPage({
      title,
      left: { id: 'BtnCancel', text: uiChange.取消, onTap: () => this.closeUI() },
      right: { id: 'BtnSave', text: uiChange.保存, onTap: () => this.trySubmit() },
      rows,
    })
  }

  protected save(change: ProfileChange, waitText: string, lostText: string) {
    saveProfile(this.appEnv, change, waitText, lostText, () => this.closeUI())
  }
}

/** Stores a change behind the busy dialog. `lostText` is the message for when no reply comes. */
export function saveProfile(
  appEnv: AppEnv,
  change: ProfileChange,
  waitText: string,
  lostText: string,
  stored?: () => void,
) {
  const { editUserInfo } = appEnv.data
  const profile = editUserInfo.myUserInfo
  let isRefused = false
  const watcher = {}
  profile?.addHubView('Item', watcher, event => {
    isRefused ||= event === 'CantSet'
  })
  appEnv.busy(waitText)
  editUserInfo.NTSetUserInfo(
    change,
    result => {
      profile?.removeHubView('Item', watcher)
      appEnv.endBusy()
      if (result === 'Done') stored?.()
      else appEnv.inform(isRefused ? appEnv.cssLib.txt.error.操作失败请重试 : lostText)
    },
    appEnv,
  )
}
