/*
 * Lists the account's id, its binding and its password, and opens the pages that change them. The
 * language decides whether the binding means a phone or Facebook, and the caption, the bound state
 * and the tap all follow that one choice. A phone is bound on a page of its own, while Facebook is
 * bound from here through dataBind, whose events arrive in OnDataHubNotify.
 */
import { dataBindPhone } from '#pool/data/account/dataBindPhone.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { labelGroup, labelRow, valueText } from '../../lists/labelRows.ts'
import { groupRow, rowGroup } from '../me/groups.ts'
import { refusalText } from './refusals.ts'

/** What protects an account: a bound phone or social account, and its password. */
class uiSafe extends uiPadUIPage {
  readonly dataBind = new dataBindPhone(this.appEnv.data)

  protected _createUI() {
    const { appEnv } = this
    const { uiSet } = this.txt
    this.dataBind.addHubView('Phone', this)
    const actions = rowGroup(this.css, 'Actions', 0, [
      { id: 'BtnBind', text: this.#bindingText, icon: 'fb', onTap: () => this.onBindPhone() },
      {
        id: 'BtnPassword',
        text: uiSet.修改密码,
        icon: 'key',
        onTap: () => appEnv.showUI('ui', 'uiResetPSWD', uiPadFrmStack),
      },
    ])
    const account = labelRow('Account', uiSet.账号, [valueText('TxtAccount', appEnv.data.main.userId ?? '')])
    return this.newPage({
      title: uiSet.账号安全,
      rows: [labelGroup('Who', [account]), groupRow(actions)],
    })
  }
  /**
   * The phone may have been bound on the page that covered this one, so the caption is computed
   * again. BindDone uses the same method for a binding made here.
   */
  override _OnFrmUnhide() {
    this.uiBox.requireItem('BtnBind').setText(this.#bindingText)
  }

  get #bindsPhone() {
    return this.css.lan === 'CN'
  }
  /**
   * Only the kind of binding that fits the language counts: with CN, a bound Facebook account
   * alone leaves this false.
   */
  get #isBound() {
    const { user } = this.appEnv.data.editUserInfo
    return !!(this.#bindsPhone ? user?.phoneId : user?.facebookId)
  }
  get #bindingText() {
    const { uiSet } = this.txt
    return (this.#bindsPhone ? uiSet.绑定手机 : uiSet.绑定Facebook) + (this.#isBound ? uiSet.已绑定 : '')
  }

  /**
   * The phone page opens even when a number is bound, as it then shows that number. A bound
   * Facebook account leaves the tap without effect.
   */
  onBindPhone() {
    if (this.#bindsPhone) this.appEnv.showUI('ui', 'uiBindPhone', uiPadFrmStack)
    else if (!this.#isBound) this.onBindFacebook()
  }
  /**
   * The channel has to be initialised for Facebook before the login. The last callback binds only
   * if the platform reports a login and this page is still alive, since the player may have left
   * in the meantime.
   */
  onBindFacebook() {
    const { CHANNEL } = this.page
    CHANNEL.init('Facebook')
    CHANNEL.login(
      () => this.appEnv.tellUnsupported(),
      this,
      () => CHANNEL.platform?.isLogined?.() && !this.deadOut && this.dataBind.bindFacebook(),
    )
  }
  OnDataHubNotify(...[event, record]: HubNotice<dataBindPhone, 'Phone'>) {
    const { appEnv, txt } = this
    switch (event) {
      case 'facebookBind':
        return appEnv.busy(txt.请稍等)
      case 'BindDone':
        appEnv.endBusy()
        return this._OnFrmUnhide()
      case 'BindError':
        // The channel's login is ended together with the refusal. The code -4, for example, gives
        // index 1 of the social reasons, Facebook号已绑定.
        this.page.CHANNEL.logout()
        return appEnv.inform(refusalText(txt, 'social', record.code))
      case 'NeedToken':
        return appEnv.inform(txt.error.Facebook登录失败)
      case 'NoLogin':
        return appEnv.inform(txt.error.先登录)
      case 'NTError':
        return appEnv.inform(txt.error.检查网络)
    }
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiSafe: NoRecord
  }
}
export default screen('uiSafe', uiSafe)
