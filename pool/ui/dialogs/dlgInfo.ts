/*
 * Shows a title and a text above a single confirm button, built on the shared text popup. The
 * button, a tap on the root item and the back key all go through `closeDlg`, which calls the
 * inherited `close` without a result.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { Answered } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { onTap } from '../css/layers.ts'
import { dialogButton, TextPopup } from './textBox.ts'

interface MessageVO extends Answered {
  title: string
  info: string
}

/** A message with one button. A tap beside it closes it too. */
class dlgInfo extends TextPopup<[], MessageVO> {
  readonly name = 'dlgInfo'

  protected buttons(css: CssLib) {
    return [dialogButton(css, [0, 0], 'Btn1', 182, '', () => this.closeDlg())]
  }
  protected override fill(vo: MessageVO) {
    super.fill(vo)
    this.uiBox.requireItem('Btn1').setText(this.appEnv.cssLib.txt.确定)
  }
  protected override layout(css: CssLib): ItemDesc {
    // Spread over the inherited layout, so that the handler belongs to the root item.
    return { css: super.layout(css), ...onTap(() => this.closeDlg()) }
  }
  closeDlg() {
    this.close()
  }
  goBack() {
    this.closeDlg()
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgInfo: dlgInfo
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgInfo = new dlgInfo(appEnv.page)
  appEnv.addLiveState(appEnv.dlgInfo)
}
