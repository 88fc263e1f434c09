import type { Page } from '#host/types.ts'
import type { Answered } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { dialogButton, TextPopup } from './textBox.ts'

/** The answer to a question. From left to right, its buttons give 1, 2 and 0. */
type Choice = 0 | 1 | 2
interface AskVO extends Answered<[choice: Choice]> {
  title: string
  info: string
  btn1?: string
  btn2?: string
  /** Caption of the button in the middle, if there is a third one. */
  btn3?: string
}

/** A question. Only its buttons close it. */
class dlgAsk extends TextPopup<[choice: Choice], AskVO> {
  readonly name = 'dlgAsk'

  protected buttons(css: CssLib) {
    return [
      dialogButton(css, [0, 0], 'Btn1', 182, '', () => this.closeDlg(1)),
      dialogButton(css, [0, 0], 'Btn2', 182, '', () => this.closeDlg(0), 'cancel'),
      dialogButton(css, [0, 0], 'Btn3', 182, '', () => this.closeDlg(2)),
    ]
  }
  protected override fill(vo: AskVO) {
    super.fill(vo)
    const { txt } = this.appEnv.cssLib
    const button = (id: string, text: string | undefined, x: number) => {
      const item = this.uiBox.requireItem(id)
      item.setText(text)
      item.setPos([x, 0])
      return item
    }
    const aside = vo.btn3 ? 200 : 140
    button('Btn1', vo.btn1 || txt.确定, -aside)
    button('Btn2', vo.btn2 || txt.取消, aside)
    button('Btn3', vo.btn3, 0).setDisplay(vo.btn3 ? 1 : 0)
  }
  closeDlg(choice: Choice) {
    this.close(choice)
  }
  goBack() {
    this.closeDlg(0)
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgAsk: dlgAsk
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgAsk = new dlgAsk(appEnv.page)
  appEnv.addLiveState(appEnv.dlgAsk)
}
