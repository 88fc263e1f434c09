import type { ItemDesc, TextureBox } from '#host/hud/types.ts'
import { uiPadFrm } from './uiPadFrm.ts'

/** A frame that slides up from below the page. Its picture is frozen while another frame moves above it. */
export class uiPadFrmNode extends uiPadFrm {
  readonly offscreen = { pos: [0, this.appEnv.scrSize[1], 0], alpha: 1 }
  override r2tBox = this.uiBox as TextureBox

  protected override _initUI(): ItemDesc {
    return { ...super._initUI(), type: 'r2tex', use_r2tex: 1, clear_color: [0.9, 0.9, 0.9, 1] }
  }
}
