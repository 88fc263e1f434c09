/** The game with the screen that completes a profile, which no menu opens. */

import type { Page } from '#host/types.ts'
import entry from '#pool/qev_kestrom.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'

export { imports } from '#pool/qev_kestrom.ts'

export default (page: Page) => {
  entry(page)
  const { appEnv, init } = page
  page.init = () => {
    init?.call(page)
    const { main } = appEnv.data
    main.addHubView('Login', page, event => {
      if (event !== 'LoginDone') return
      main.removeHubView('Login', page)
      appEnv.showUI('ui', 'uiFill', uiPadFrmStack)
    })
  }
}
