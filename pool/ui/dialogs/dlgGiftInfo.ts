/*
 * Shows one gift in a text box over a backdrop. `layout` describes the items, and `fill` writes
 * the texts of the current gift into them. There are two ways out: the button goes through
 * `closeDlg` and answers, while a tap beside the box or `goBack` goes through `closeDlgInfo` and
 * gives no answer.
 */
import type { ItemDesc, TextRun } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { Answered } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { onTap } from '../css/layers.ts'
import { Popup } from './popup.ts'
import { BOX_W, backdrop, dialogButton, pop, textBox } from './textBox.ts'

interface GiftVO extends Answered<[msg: 1, code: 1, id: unknown]> {
  title?: string
  info?: string
  /** Text in several styles, which is shown in place of `info`. */
  infoEx?: readonly TextRun[]
  btnTxt?: string
  /** True when the gift cannot be taken. */
  isNotGet?: 0 | 1 | boolean
  /** Passed on with the answer. */
  id?: unknown
}

/** What a gift holds, and a button that takes it. A tap beside it leaves the gift. */
class dlgGiftInfo extends Popup<[msg: 1, code: 1, id: unknown], GiftVO> {
  readonly name = 'dlgGiftInfo'

  protected layout(css: CssLib) {
    const place: ItemDesc = {
      pos: [-BOX_W / 2, -150],
      auto_dh: 110,
      // The box grows with its text, so it is centred again for each new height: 400 puts its top
      // at -200 in place of the first -150.
      OnAutoSized(_w, h) {
        this.setPos([-BOX_W / 2, -h / 2])
      },
    }
    const ok = dialogButton(css, ['FW/2', 'FH-50'], 'BtnOk', 180, '', () => this.closeDlg())
    const fade = { fade_pos: [0, -100, 0], fade_scale: 0.7 }
    return {
      css: backdrop(pop(fade, textBox(css, css.txtSize.big, place, ok))),
      ...onTap(() => this.closeDlgInfo()),
    }
  }
  protected fill(vo: GiftVO) {
    const { txt } = this.appEnv.cssLib
    this.setTitle(vo.title ?? txt.gift.礼包详情)
    if (vo.infoEx) this.uiBox.requireItem('TxtInfo').setTextEx(vo.infoEx)
    else this.setInfo(vo.info ?? '')
    const ok = this.uiBox.requireItem('BtnOk')
    ok.setText(vo.btnTxt ?? txt.确定)
    // The button stays visible but disabled when the gift cannot be taken, which leaves the ways
    // out without an answer.
    ok.setEnable(vo.isNotGet ? 0 : 1)
  }
  setTitle(text: string) {
    this.uiBox.requireItem('TxtTitle').setText(text)
  }
  setInfo(text: string) {
    this.uiBox.requireItem('TxtInfo').setText(text)
  }
  closeDlg() {
    // The two numbers are the same for every gift; `id` tells the receiver which one was accepted.
    this.close(1, 1, this.dlgVO.id)
  }
  closeDlgInfo() {
    // Does nothing once the dialog is closing, so a late tap beside the box does not interfere
    // with an answer under way.
    if (!this.closing) this.appEnv.closePmt(this)
  }
  goBack() {
    this.closeDlgInfo()
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgGiftInfo: dlgGiftInfo
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgGiftInfo = new dlgGiftInfo(appEnv.page)
  appEnv.addLiveState(appEnv.dlgGiftInfo)
}
