/*
 * Shows an animated loading sprite and a line of text in the prompt slot. `init` builds the box
 * once and hidden; `enter` and `leave` then only switch it on and off. It has no button and no
 * timer of its own, so closing it is up to the code that opened it.
 */
import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { DialogState, PromptDialog } from '../app/prompt/prompt.ts'
import { UI, WHITE } from '../css/style.ts'
import { Dialog } from './dialog.ts'
import { FRAME } from './textBox.ts'

/** Says what the game is busy with. Who opened it closes it, whatever comes of the work. */
class dlgWait extends Dialog implements DialogState<{ info: string }> {
  readonly name = 'dlgWait'
  readonly layer = this.appEnv.pmtLayer
  uiBox!: Item

  init(appEnv: AppEnv) {
    const { cssLib: css, pmtLayer } = appEnv
    this.uiBox = pmtLayer.addHud({
      type: 'icon',
      pos: ['FW/2', 'FH/2'],
      w: 400,
      h: 300,
      anchor_h: 1,
      anchor_v: 1,
      display: 0,
      obj: FRAME,
      children: [
        {
          type: 'icon',
          pos: [0, -30],
          w: 92,
          h: 92,
          anchor_h: 1,
          anchor_v: 1,
          obj: { type: 'sprite', spl: UI, sprite: 'loading', frame_speed: 1 },
        },
        { css: css.txtBig([0, 80], 'Text', '', 340, 1, 1, WHITE, 1, 1), fit_scale: 1 },
      ],
    })
    // Replaces the font size that `txtBig` brought with the layout.
    this.uiBox.requireItem('Text').setFontSize(css.txtSize.mid)
  }
  enter(_previous: PromptDialog | null, { info }: { info: string }) {
    // Comes before the box is displayed, so that the words of the last showing don't appear.
    this.setInfo(info)
    this.uiBox.setDisplay(1)
  }
  leave() {
    this.uiBox.setDisplay(0)
  }
  /**
   * Can also be called while the dialog shows, to change the line without entering again.
   */
  setInfo(text: string) {
    this.uiBox.requireItem('Text').setText(text)
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgWait: dlgWait
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgWait = new dlgWait(appEnv.page)
  appEnv.addLiveState(appEnv.dlgWait)
}
