/*
 * Builds a hidden picture in the base layer, which `enter` shows and `leave` hides.
 */
import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { DialogState } from '../app/prompt/prompt.ts'

/** A picture over the whole page. */
export class dlgCover implements DialogState {
  readonly name = 'dlgCover'
  uiBox!: Item

  /**
   * The height keeps the ratio 1386 to 640 to the width. The picture is centred, so whatever
   * exceeds the page sticks out equally above and below.
   */
  init({ baseLayer, cssLib }: AppEnv) {
    this.uiBox = baseLayer.addHud({
      type: 'icon',
      pos: ['FW/2', 'FH/2'],
      w: cssLib.scrW,
      h: (cssLib.scrW * 1386) / 640,
      anchor_h: 1,
      anchor_v: 1,
      display: 0,
      obj: { type: 'image', tex_url: 'images/cover.png' },
    })
  }
  enter() {
    this.uiBox.setDisplay(1)
  }
  leave() {
    this.uiBox.setDisplay(0)
  }
}

export default (page: Page) => page.appEnv.addLiveState(new dlgCover())
