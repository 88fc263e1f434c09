import { uiPadFrm } from './uiPadFrm.ts'

/** A frame that slides up from below the page and back down. */
export class uiPadFrmFloat extends uiPadFrm {
  readonly offscreen = { pos: [0, this.appEnv.scrSize[1], 0], alpha: 1 }
}
