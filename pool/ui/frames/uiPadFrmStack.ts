import type { ItemDesc } from '#host/hud/types.ts'
import { smart } from '../css/layers.ts'
import { DIM_COLOR } from '../css/style.ts'
import { type FrameOrder, uiPadFrm } from './uiPadFrm.ts'

/** The frame of a pushed screen: comes in from the right, and a swipe from the left edge takes it back. */
export class uiPadFrmStack extends uiPadFrm {
  /** Place beside the page, far enough away that the shadow is out of sight, too. */
  readonly offscreen = { pos: [this.appEnv.scrSize[0] + 20, 0, 0], alpha: 1 }
  override readonly pushesBelow = true
  override readonly swipesBack = true

  protected override _initUI(): ItemDesc {
    const shadow = { type: 'image', spl: 'images/ui.spl', image: 'img_stck_shdw' } as const
    // The dark table goes with the screen, so that nothing of the one below shows through.
    const table = { type: 'image', tex_url: 'snap://dock_video', tex_v: 1, tex_vh: -1 } as const
    return {
      ...super._initUI(),
      children: [
        { type: 'icon', pos: [-10, 0], w: 10, h: 'FH', obj: shadow },
        {
          type: 'icon',
          id: 'Backdrop',
          w: 'FW',
          h: 'FH',
          // Takes the touches that the screen leaves, as a game below may be waiting for a stroke.
          ui_event: 1,
          obj: smart(table, { type: 'box', color: DIM_COLOR }),
        },
      ],
    }
  }
  /** Makes the frame below follow at half the speed. */
  override dragged() {
    const { stack, scrSize } = this.appEnv
    const [x = 0] = this.uiBox.getPos()
    stack.under(this)?.uiBox.setPos([(x - scrSize[0]) / 2, 0, 0])
  }
  override setOrder(order: FrameOrder) {
    super.setOrder(order)
    if (this.padUI) this.uiBox.requireItem('Backdrop').setDisplay(this.dims(this.padUI))
  }
}
