import type { ItemDesc } from '#host/hud/types.ts'
import { uiPadFrm } from './uiPadFrm.ts'
import type { uiPadUI } from './uiPadUI.ts'

/** The frame of a running game's screen: fades in place, and leaves the table behind it lit. */
export class uiPadFrmIxo extends uiPadFrm {
  readonly offscreen = { pos: [0, 0, 0], alpha: 0 }

  protected override _initUI(): ItemDesc {
    return { ...super._initUI(), id: 'IxoUIFrameBox' }
  }
  protected override dims(screen: uiPadUI) {
    return !!screen.isDimBG
  }
}
