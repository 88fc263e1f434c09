/*
 * Lets the player pick a birthday and shows the star sign for it. The picker opens as soon as the
 * screen is shown, and again from either row. A pick changes the private field and both texts; the
 * profile is changed only by submit, through FieldEditor.
 */
import { screen } from '../../app/screens.ts'
import { pickBirthday } from '../../forms/pickers.ts'
import { labelGroup, labelRow, valueText } from '../../lists/labelRows.ts'
import { FieldEditor } from './fieldEditor.ts'

/** Changes the birthday, and shows the star sign that follows from it. */
class uiChangeAge extends FieldEditor {
  /**
   * Set after the base constructor has returned. _createUI reads it, so the page must not be built
   * earlier: access to a private field before that throws.
   */
  #birthday = this.profile?.birthday ?? ''

  protected _createUI() {
    const { uiMineTab } = this.txt
    const row = (id: string, label: string, text: string) =>
      labelRow(`Row${id}`, label, [valueText(id, text)], () => this.onBirthday())
    const rows = [
      row('Birthday', uiMineTab.生日, this.#birthday || '--'),
      row('Zodiac', uiMineTab.星座, this.appEnv.getZodiacByBirthday(this.#birthday)),
    ]
    return this.newEditor(uiMineTab.年龄, [labelGroup('Rows', rows)])
  }
  override _OnFrmShowed() {
    this.onBirthday()
  }
  onBirthday() {
    // The picker gets the latest pick, so reopening it continues from there and not from the
    // stored date.
    pickBirthday(this, this.#birthday, birthday => {
      this.#birthday = birthday
      this.uiBox.requireItem('Birthday').setText(birthday)
      this.uiBox.requireItem('Zodiac').setText(this.appEnv.getZodiacByBirthday(birthday))
    })
  }
  protected submit() {
    this.save({ birthday: this.#birthday }, this.txt.tips.更改年龄中, this.txt.error.网差更改年龄失败)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiChangeAge: NoRecord
  }
}
export default screen('uiChangeAge', uiChangeAge)
