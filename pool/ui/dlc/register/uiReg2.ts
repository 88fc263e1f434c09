/*
 * Lets the player choose a head picture and a gender, both kept in dataReg. Each choice is written
 * there first, and #showChoices then draws the page from it. Going on requires a picture and the
 * player's agreement that the gender is final.
 */
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import type { UserBox } from '../../css/boxes.ts'
import { pickGender, pictureSources, showMenu } from '../../forms/pickers.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { avatarRow, RegistrationStep } from './steps.ts'

/** The second step of the registration: head picture and gender. */
class uiReg2 extends RegistrationStep {
  constructor(appEnv: AppEnv) {
    super(appEnv)
    // The gender button is created without a text and gets it here. Choices already in dataReg,
    // from an earlier visit for instance, appear as well.
    this.#showChoices()
  }
  protected _createUI() {
    return this.newPage({
      title: this.stepTitle(2),
      rows: [
        avatarRow(this.css, () => this.choosePic()),
        this.button('BtnGender', '', () => this.onGender(), 'plain'),
        this.submitButton('BtnNext', this.txt.uiReg.下一步),
      ],
    })
  }
  #showChoices() {
    const { picObj, gender } = this.dataReg
    // Without a picture the placeholder from avatarRow stays.
    if (picObj) this.uiBox.requireItem<UserBox>('Pic').setUserByUrl(picObj.getResURL())
    this.uiBox.requireItem('BtnGender').setText(this.txt.uiReg.性别x(gender))
  }

  choosePic() {
    const sources = pictureSources(this, picture => {
      this.dataReg.picObj = picture
      this.#showChoices()
    })
    showMenu(this, sources)
  }
  onGender() {
    pickGender(this, gender => {
      this.dataReg.gender = gender
      this.#showChoices()
    })
  }
  protected submit() {
    const { appEnv } = this
    const { tips } = this.txt
    // The third step opens from the confirmation alone; a player who declines remains here and can
    // still change the gender.
    if (this.dataReg.picObj)
      appEnv.ask(tips.性别不能修改是否, () => appEnv.showUI('ui', 'uiReg3', uiPadFrmStack))
    else appEnv.inform(tips.选择头像)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiReg2: NoRecord
  }
}
export default screen('uiReg2', uiReg2)
