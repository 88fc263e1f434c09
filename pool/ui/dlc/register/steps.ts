import type { ItemDesc } from '#host/hud/types.ts'
import { registrationOf } from '#pool/data/account/dataReg.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { CssLib } from '../../css/app_css.ts'
import { centredButton, MID, onTap } from '../../css/layers.ts'
import { IXOUI } from '../../css/style.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { NOTE, portrait, textLine } from '../../lists/rowParts.ts'

const STEPS = 3

/** A screen of the registration. */
export abstract class RegistrationStep extends uiFormPage {
  readonly dataReg = registrationOf(this.appEnv.data)

  protected stepTitle(step: number) {
    return this.txt.uiReg.完善帐号title(step, STEPS)
  }
  /** Registers behind the busy dialog and shows the final screen, or runs `failed`. */
  protected register(failed: () => void) {
    const { appEnv } = this
    appEnv.busy(this.txt.tips.正在注册帐号)
    this.dataReg.NTStartReg(result => {
      appEnv.endBusy()
      if (result === 'DONE') appEnv.showUI('ui', 'uiRegFin', uiPadFrmStack)
      else failed()
    })
  }
}

/** Tells the player when a nickname is empty or too long. */
export function checkNickname(appEnv: AppEnv, name: string) {
  const { nickname_length: limit } = appEnv.config
  const isValid = name.length > 0 && name.length <= limit
  if (!isValid) appEnv.inform(appEnv.cssLib.txt.error.输入正确用户名长度(limit))
  return isValid
}

/** A large head picture with a camera at its rim. The item "Pic" in it shows the chosen picture. */
export const avatarRow = (css: CssLib, tap: () => void): ItemDesc => ({
  w: 'FW',
  h: 370,
  children: [
    {
      ...centredButton(['FW/2', 160], 'BtnPic', 280, 280),
      down_scale: 0.95,
      children: [
        portrait(css, [0, 0], 250, null),
        {
          type: 'icon',
          pos: [96, 96],
          w: 96,
          h: 96,
          ...MID,
          obj: { type: 'image', spl: IXOUI, image: 'icon_100_btncam' },
        },
      ],
      ...onTap(tap),
    },
    textLine('', [0, 336], 'FW', css.txt.uiLogin.选择头像, { ...NOTE, align: 1 }),
  ],
})
