import { uiPadFrm } from './uiPadFrm.ts'
import type { uiPadUITabGrp } from './uiPadUITabGrp.ts'

/** Base for a frame that carries a group of tabs. It has no box and no movement of its own. */
export abstract class uiPadFrmTab extends uiPadFrm {
  tabGrpUI: uiPadUITabGrp | null = null
}
