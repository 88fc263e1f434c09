/*
 * Collects picture, name, gender and birthday in a dataFill object and sends them together. When
 * the screen is shown, it takes over what the social platform's profile offers, first requesting
 * that profile if necessary. The picture is downloaded separately, and both its arrival and the
 * result of saving come back as 'Fill' events. The player's own picks go through the same #set and
 * #setPicture, so the data and the display change together.
 */
import type { TQZFileObjImage } from '#host/types.ts'
import { dataFill } from '#pool/data/account/dataFill.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { screen } from '../../app/screens.ts'
import type { UserBox } from '../../css/boxes.ts'
import { MID } from '../../css/layers.ts'
import { pickBirthday, pickGender, pictureSources, showMenu } from '../../forms/pickers.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'
import { SPINNER } from '../../lists/listState.ts'
import { avatarRow, checkNickname } from './steps.ts'

/**
 * The download's name and the path read back in OnDataHubNotify both use this constant and have to
 * agree.
 */
const PICTURE = 'userPic.jpg'

/** Completes a profile. It begins with what the social platform knows, which the player checks before saving. */
class uiFill extends uiFormPage {
  /**
   * Holds the choices while the screen is open; the name joins them only at submit.
   */
  readonly dataFill = new dataFill(this.appEnv.data)

  protected _createUI() {
    const { uiReg, uiChange } = this.txt
    const { dataFill: fill } = this
    const choosePic = () =>
      showMenu(
        this,
        pictureSources(this, picture => this.#setPicture(picture)),
      )
    const chooseGender = () => pickGender(this, gender => this.#set({ gender }))
    const chooseBirthday = () => pickBirthday(this, fill.birthday, birthday => this.#set({ birthday }))
    fill.addHubView('Fill', this)
    const box = this.newPage({
      title: uiChange.完善个人信息,
      left: null,
      rows: [
        avatarRow(this.css, choosePic),
        this.field('EdName', uiReg.请输入您的称呼),
        this.button('BtnGender', uiReg.性别女, chooseGender, 'plain'),
        this.button('BtnBirthday', uiReg.生日, chooseBirthday, 'plain'),
        this.submitButton('BtnSave', uiChange.保存),
      ],
    })
    // The spinner lies inside the picture button, so it can be added only after the page exists.
    // It starts hidden.
    box
      .requireItem('BtnPic')
      .appendNewChild({ type: 'icon', id: 'Loading', w: 92, h: 92, ...MID, display: 0, obj: SPINNER })
    return box
  }
  override _OnFrmShowed() {
    const { CHANNEL } = this.page
    // With a known profile, or without a platform to ask, there is nothing to wait for.
    if (CHANNEL.getProfile() || !CHANNEL.platform) return this.#takeProfile()
    this.appEnv.busy(this.txt.请稍等)
    // The method is passed unbound, with its object as the second argument. It needs that object
    // as `this` to reach its private members.
    CHANNEL.requestProfileCallBack(this.#takeProfile, this)
  }
  #takeProfile() {
    // Comes before the checks, so that the wait ends even when no profile came or the screen has
    // been closed.
    this.appEnv.endBusy()
    const profile = this.page.CHANNEL.getProfile()
    if (!profile || this.deadOut) return
    this.setText('EdName', profile.name ?? '')
    // 'female' gives 'F' and any other non-empty value 'M'; without a value the present choice
    // stays.
    if (profile.gender) this.#set({ gender: profile.gender === 'female' ? 'F' : 'M' })
    if (!profile.picurl) return
    this.#showLoading(true)
    this.dataFill.downloadPic(profile.picurl, PICTURE)
  }

  #set(change: Partial<Pick<dataFill, 'gender' | 'birthday'>>) {
    const { uiReg } = this.txt
    // Object.assign returns the dataFill itself, so both buttons are redrawn from the full state
    // even if just one value has changed.
    const { gender, birthday } = Object.assign(this.dataFill, change)
    this.uiBox.requireItem('BtnGender').setText(uiReg.性别x(gender))
    this.uiBox.requireItem('BtnBirthday').setText(birthday ? uiReg.生日x(birthday) : uiReg.生日)
  }
  #setPicture(picture: TQZFileObjImage) {
    this.dataFill.picObj = picture
    this.uiBox.requireItem<UserBox>('Pic').setUserByUrl(picture.getResURL())
    // Also stops the spinner when the player picks a picture while the download is still running.
    this.#showLoading(false)
  }
  #showLoading(on: boolean) {
    this.uiBox.requireItem('Loading').setDisplay(on)
  }

  protected submit() {
    const { appEnv, dataFill: fill } = this
    const { tips } = this.txt
    // The picture is checked first, then the name, so the player gets one message at a time. The
    // confirmation appears only when both are present.
    if (!fill.picObj) return appEnv.inform(tips.选择头像)
    fill.userName = this.textOf('EdName').trim()
    if (!checkNickname(appEnv, fill.userName)) return
    appEnv.ask(tips.性别不能修改是否, () => {
      appEnv.busy(tips.正在完善信息)
      // The outcome is not returned here; it arrives as an event in OnDataHubNotify.
      fill.fillUserInfo()
    })
  }
  OnDataHubNotify(...[event, record]: HubNotice<dataFill, 'Fill'>) {
    const { appEnv } = this
    const { error, tips } = this.txt
    const { System, TQZFileObjImage } = this.page.tqz
    if (event === 'DownloadFailed') this.#showLoading(false)
    else if (event === 'DownloadDone') {
      // Points to the downloaded file in the temp folder. It is used only if picObj is still
      // empty.
      const file = { value: System.getAbsolutePath(`temp://${PICTURE}`), filename: PICTURE }
      // The platform's picture comes late: one that the player has chosen meanwhile stays.
      this.#setPicture(this.dataFill.picObj ?? new TQZFileObjImage(file))
    } else if (event === 'DONE') {
      appEnv.endBusy()
      appEnv.dlgNotify.showNotify(tips.完善信息成功)
      this.closeUI()
    } else if (event === 'Error') appEnv.inform(record)
    else appEnv.inform(event === 'PicError' ? error.头像上传失败 : error.检查网络)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiFill: NoRecord
  }
}
export default screen('uiFill', uiFill)
