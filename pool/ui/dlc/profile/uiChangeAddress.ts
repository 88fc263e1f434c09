/*
 * Edits the residence in one text field, with a row above it that offers the located address.
 * Tapping that row copies the address into the field, and nothing is stored until the player
 * saves. The save itself, with its busy dialog and the closing of the screen, is done by
 * FieldEditor.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { screen } from '../../app/screens.ts'
import { MID, onTap } from '../../css/layers.ts'
import { UI } from '../../css/style.ts'
import { NOTE, textLine } from '../../lists/rowParts.ts'
import { FieldEditor } from './fieldEditor.ts'

interface AddressEditorVO {
  txtlength: number
}

/** Changes the place of residence. It offers the place that the server has located at the login. */
class uiChangeAddress extends FieldEditor<AddressEditorVO> {
  protected _createUI() {
    const { uiChange } = this.txt
    // Without an address the row shows that locating failed, and the guard in its tap handler
    // leaves the field as it is.
    const addr = this.appEnv.data.main.loginRetVO?.addr
    const located: ItemDesc = {
      type: 'key',
      id: 'BtnGeo',
      w: 'FW',
      h: 90,
      children: [
        {
          type: 'icon',
          pos: [70, 45],
          w: 48,
          h: 48,
          ...MID,
          obj: { type: 'image', spl: UI, image: 'ui_icon_gps' },
        },
        textLine(
          '',
          [110, 45],
          'FW-150',
          addr ? uiChange.定位到的位置(addr) : uiChange.无法定位当前位置,
          NOTE,
        ),
      ],
      ...onTap(() => addr && this.setText('EdText', addr)),
    }
    // Begins with the stored residence, not with the located one, so the player's own entry is
    // kept unless he taps the row.
    const field = this.field('EdText', uiChange.字段提示.curResidence, {
      text: this.profile?.curResidence,
      limit: this.initVO.txtlength,
      counts: true,
    })
    return this.newEditor(uiChange.地区, [located, field])
  }
  protected submit() {
    const { tips, error } = this.txt
    this.save({ curResidence: this.textOf('EdText').trim() }, tips.更改现居住地中, error.网差更改现居住地失败)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiChangeAddress: AddressEditorVO
  }
}
export default screen('uiChangeAddress', uiChangeAddress)
