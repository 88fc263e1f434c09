import type { ItemDesc } from '#host/hud/types.ts'
import { smart } from '../css/layers.ts'
import { DIM_COLOR } from '../css/style.ts'
import { type FrameOrder, uiPadFrm } from './uiPadFrm.ts'

/** A pushed screen: comes in from the right, and a swipe from the left edge takes it back. */
export class uiPadFrmStack extends uiPadFrm {
  /** So far that the shadow is out too. */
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
          // Takes what the screen leaves: a game may be waiting for a stroke below it.
          ui_event: 1,
          obj: smart(table, { type: 'box', color: DIM_COLOR }),
        },
      ],
    }
  }
  /** The frame below follows at half the rate. */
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
