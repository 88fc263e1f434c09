import type { Page } from '../../host/types.ts'
import { uiPadFrm } from './uiPadFrm.ts'

/** Slides up from below the page and back down. */
export class uiPadFrmFloat extends uiPadFrm {
  readonly far = { pos: [0, this.appEnv.scrSize[1], 0], alpha: 1 }
}

declare module '../../host/types.ts' {
  interface Page {
    uiPadFrmFloat: typeof uiPadFrmFloat
  }
}
export default (page: Page) => {
  page.uiPadFrmFloat = uiPadFrmFloat
}
