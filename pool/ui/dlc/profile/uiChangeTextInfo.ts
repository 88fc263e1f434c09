/*
 * Edits one of three text fields of the profile, chosen by the attribute in initVO. That attribute
 * selects the hint, the starting text, the error message and the property that is saved.
 */
import { screen } from '../../app/screens.ts'
import { checkNickname } from '../register/steps.ts'
import { FieldEditor } from './fieldEditor.ts'

/**
 * The keys define which attributes the editor accepts, and the values are names of texts in
 * txt.error.
 */
const LOST = {
  userName: '网差更改姓名失败',
  intro: '网差更改个人签名失败',
  hobby: '网差更改兴趣爱好失败',
} as const
export interface TextEditorVO {
  title: string
  attribute: keyof typeof LOST
  txtlength: number
}

/** Changes the name, the signature or the hobby. */
class uiChangeTextInfo extends FieldEditor<TextEditorVO> {
  protected _createUI() {
    const { title, attribute, txtlength: limit } = this.initVO
    const hint = this.txt.uiChange.字段提示[attribute]
    const text = this.profile?.[attribute]
    return this.newEditor(title, [this.field('EdText', hint, { text, limit, counts: true })])
  }
  override _OnFrmShowed() {
    this.edit('EdText').startEdit(0, 1)
  }
  protected submit() {
    const { attribute } = this.initVO
    const text = this.textOf('EdText').trim()
    // Only the name has to pass a check, which informs the player itself. A name of spaces is
    // empty after the trim and stops here, while the signature and the hobby may be empty.
    if (attribute === 'userName' && !checkNickname(this.appEnv, text)) return
    this.save({ [attribute]: text }, this.txt.tips.更改中, this.txt.error[LOST[attribute]])
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiChangeTextInfo: TextEditorVO
  }
}
export default screen('uiChangeTextInfo', uiChangeTextInfo)
