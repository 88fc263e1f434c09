/*
 * Shows either the form for binding a phone or the number that is already bound, depending on
 * phoneId in the user's record. Taps go to dataBind, and its answers come back as events of the
 * Phone view to OnDataHubNotify. That method runs the countdown of the code button, shows
 * messages, and swaps the rows once the binding is done.
 */
import { dataBindPhone } from '#pool/data/account/dataBindPhone.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { screen } from '../../app/screens.ts'
import { UI } from '../../css/style.ts'
import { refusalText } from './refusals.ts'
import { SmsForm } from './smsForm.ts'

/** Binds a phone number by a code, or shows the one that is bound. */
class uiBindPhone extends SmsForm {
  readonly dataBind = new dataBindPhone(this.appEnv.data)

  protected _createUI() {
    this.dataBind.addHubView('Phone', this)
    const { uiSet } = this.txt
    return this.newPage({ title: uiSet.绑定手机, rows: this.#rows() })
  }
  /**
   * Reads phoneId anew at each call, so the same method serves the first build and the rebuild
   * after BindDone.
   */
  #rows() {
    const { uiBindingPhone: txt } = this.txt
    const phone = this.appEnv.data.editUserInfo.user?.phoneId
    return phone
      ? [
          this.emblem(UI, 'ui_bindphone'),
          this.heading(txt.已绑定手机号 + phone, 'TxtBound'),
          this.note(txt.已绑定, 1),
        ]
      : [...this.smsFields(), this.submitButton('BtnBind', txt.绑定), this.note(txt.绑定tip)]
  }

  protected sendCode() {
    this.dataBind.sendSMS(this.phone)
  }
  protected submit() {
    this.dataBind.bindPhone(this.phone, this.code)
  }
  OnDataHubNotify(...[event, record]: HubNotice<dataBindPhone, 'Phone'>) {
    const { appEnv, txt } = this
    const { error } = txt
    switch (event) {
      case 'SMSCodeTimeout':
        // Without an argument the countdown starts at its full 60 seconds.
        return this.countDown()
      case 'phoneBind':
        return appEnv.busy(txt.请稍等)
      case 'BindDone':
        appEnv.endBusy()
        // The old rows must go first, or the input fields would stay above the bound number.
        this.listBox.clearItems()
        return this.listBox.addItems(this.#rows())
      case 'NeedPhone':
        return appEnv.inform(error.输入手机号)
      case 'SMSCodeIncorrect':
        return appEnv.inform(error.验证码不正确)
      case 'NoLogin':
        return appEnv.inform(error.先登录)
      case 'SMSCodeError':
      case 'BindError':
      case 'NTError':
        this.countDown(0)
        // With a record, its code picks the text: -3 gives index 0 of the phone reasons, 帐号已绑定手机号.
        // Without one, the network is named as the cause.
        return appEnv.inform(record ? refusalText(txt, 'phone', record.code) : error.检查网络)
    }
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiBindPhone: NoRecord
  }
}
export default screen('uiBindPhone', uiBindPhone)
