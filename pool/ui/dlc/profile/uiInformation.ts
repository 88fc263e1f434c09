/*
 * Shows the player's profile as rows that open the editors. _createUI lays out the rows with empty
 * values, and initInformation fills them from the profile, once in the constructor and again on
 * its 'Item' events. The texts are changed in other screens, whereas the head picture is uploaded
 * from here. A picture from the player's own sources is shown at once and taken back if the upload
 * fails.
 */
import type { TQZFileObjImage } from '#host/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import type { UserBox } from '../../css/boxes.ts'
import { pickGender, pictureSources, showMenu } from '../../forms/pickers.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { labelGroup, labelRow, VALUE_X, valueText } from '../../lists/labelRows.ts'
import { portrait } from '../../lists/rowParts.ts'
import { saveProfile } from './fieldEditor.ts'
import type { TextEditorVO } from './uiChangeTextInfo.ts'

const PICTURE = 140
const PICTURE_ROW_H = 200

/** The player's own profile; each row leads to its editor. */
class uiInformation extends uiPadUIPage {
  /**
   * May be missing, so its readers use optional access. _createUI needs it as well and must run
   * after this initialiser.
   */
  readonly myUserInfo = this.appEnv.data.editUserInfo.myUserInfo

  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.myUserInfo?.addHubView('Item', this, this.initInformation)
    // The value texts are still empty at this point; without this call they would stay so until
    // the first event.
    this.initInformation()
  }
  protected _createUI() {
    const { appEnv, css } = this
    const { uiMineTab: txt } = this.txt
    const { nickname_length, intro_length, hobby_length } = appEnv.config
    // The value carries the bare id and the row the prefix 'Row'. initInformation finds the values
    // by these ids, so they must equal the profile's property names.
    const row = (id: string, label: string, tap: () => void) =>
      labelRow(`Row${id}`, label, [valueText(id, '')], tap)
    // The attribute serves both as the id of the row's value and as the choice of what the editor
    // changes.
    const textRow = (attribute: TextEditorVO['attribute'], title: string, txtlength: number) =>
      row(attribute, title, () =>
        appEnv.showUI('ui', 'uiChangeTextInfo', uiPadFrmStack, { title, attribute, txtlength }),
      )
    // The position is the picture's centre: 70 to the right of VALUE_X and 100 down, which leaves
    // 30 free above and below in the row of 200.
    const picture = portrait(css, [VALUE_X + PICTURE / 2, PICTURE_ROW_H / 2], PICTURE, this.myUserInfo)
    const rows = [
      labelRow('RowPhoto', txt.头像, [picture], () => this.onUserPhoto(), PICTURE_ROW_H),
      textRow('userName', txt.姓名, nickname_length),
      row('age', txt.年龄, () => appEnv.showUI('ui', 'uiChangeAge', uiPadFrmStack)),
      row('curResidence', txt.来自, () =>
        appEnv.showUI('ui', 'uiChangeAddress', uiPadFrmStack, { txtlength: intro_length }),
      ),
      textRow('intro', txt.个性签名, intro_length),
      textRow('hobby', txt.兴趣爱好, hobby_length),
    ]
    return this.newPage({ title: txt.个人信息, rows: [labelGroup('Rows', rows)] })
  }
  initInformation() {
    // The names must match the ids given in _createUI. A missing profile and an empty value both
    // show '--'.
    for (const field of ['userName', 'age', 'curResidence', 'intro', 'hobby'] as const)
      this.uiBox.requireItem(field).setText(this.myUserInfo?.[field] || '--')
  }

  /** Changes the gender. No row leads here, as it is chosen for good at the registration. Uncalled. */
  onGender() {
    const { tips, error } = this.txt
    pickGender(this, gender => saveProfile(this.appEnv, { gender }, tips.更改性别中, error.网差更改性别失败))
  }

  onUserPhoto() {
    showMenu(this, [
      [this.txt.选择, () => this.appEnv.showUI('ui', 'uiChooseAvatar', uiPadFrmStack)],
      ...pictureSources(this, picture => this.OnPicObj(picture)),
    ])
  }
  OnPicObj(picture: TQZFileObjImage) {
    const { appEnv } = this
    const { editUserInfo } = appEnv.data
    const shown = this.uiBox.requireItem<UserBox>('Pic')
    // Shown before the upload starts, so a successful result has nothing left to draw.
    shown.setUserByUrl(picture.getResURL())
    appEnv.busy(this.txt.tips.设置头像中)
    // NTSetUserPhoto is not given the picture as an argument, so it has to be set here first.
    editUserInfo.picObj = picture
    editUserInfo.NTSetUserPhoto(result => {
      appEnv.endBusy()
      if (result === 'Done') return
      // The reply may come after the screen is gone. Its items are then left alone, but the player
      // is still told of the failure.
      if (!this.deadOut) shown.setUser(this.myUserInfo)
      appEnv.inform(this.txt.error.网差设置头像失败)
    }, appEnv)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiInformation: NoRecord
  }
}
export default screen('uiInformation', uiInformation)
