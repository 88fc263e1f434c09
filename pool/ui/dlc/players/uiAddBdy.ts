/*
 * Looks up a player by a typed id and opens his card. A record that has been loaded before opens
 * at once; otherwise a request runs behind a busy notice, and its first event leads to the card or
 * to an error message. The page also offers nearby players and, once shown, has recommended ones
 * added to its list.
 */
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import { screen } from '../../app/screens.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { rowGroup } from '../me/groups.ts'

const MIN_ID = 2
const MAX_ID = 64

/** Finds a player by his id, and leads to nearby and recommended ones. */
class uiAddBdy extends uiFormPage {
  protected _createUI() {
    const { uiAddBdy: txt, uiMainDock } = this.txt
    const near = rowGroup(this.css, 'Near', 30, [
      {
        id: 'BtnNearBy',
        text: uiMainDock.附近玩家,
        icon: 'ui_icon_near',
        onTap: () => this.openNearPlayer(),
      },
    ])
    return this.newPage({
      title: txt.查找添加好友,
      rows: [
        this.field('EdUserId', txt.输入帐号, { kind: 'search', limit: MAX_ID, clears: true }),
        this.submitButton('BtnNext', txt.查找),
        { w: 'FW', h: near.h + 10, children: [near] },
      ],
    })
  }
  override _OnFrmShowed() {
    this.appEnv.genShowUsersBox(this.listBox)
  }

  get #typedId() {
    // Trimmed here for both the length check and the lookup, so spaces alone can't be submitted.
    return this.textOf('EdUserId').trim()
  }
  protected override canSubmit() {
    return this.#typedId.length >= MIN_ID
  }
  protected submit() {
    this.findUser()
  }

  findUser() {
    const { appEnv } = this
    const user = appEnv.data.users.getUserInfo(this.#typedId)
    if (user.updateTime) appEnv.showUserCard(user)
    else this.#lookUp(user)
  }
  #lookUp(user: dataUserInfo) {
    const { appEnv } = this
    const { error, uiAddBdy: txt } = this.txt
    appEnv.busy(txt.正在查找)
    // The view is added before the request and removes itself at the first event, so later changes
    // of this record don't open the card again.
    user.addHubView('Item', this, event => {
      user.removeHubView('Item', this)
      appEnv.endBusy()
      if (event === 'Update') appEnv.showUserCard(user)
      else appEnv.inform(event === 'CantFind' ? error.没有用户 : error.检查网络)
    })
    user.NTUpdate()
  }
  openNearPlayer() {
    this.appEnv.showUI('ui', 'uiNearPlayer', uiPadFrmStack)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiAddBdy: NoRecord
  }
}
export default screen('uiAddBdy', uiAddBdy)
