/** Any screen of "ui/dlc" over the started game, by `&name=uiPushOpts`. */
import type { Page } from '#host/types.ts'
import entry, { imports } from '#pool/qev_kestrom.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'

export { imports }
export default (page: Page) => {
  entry(page)
  // Kept so that the game still starts as usual. `entry` must have set `init` by now.
  const start = page.init!
  page.init = () => {
    start()
    const name = new URLSearchParams(location.search).get('name') ?? ''
    // Tries again after 100 until the top frame has settled, then opens the screen once and stops.
    const open = () => {
      if (page.appEnv.getTopUIFrm()?.phase === 'settled')
        page.appEnv.screens.open('ui', name, uiPadFrmStack, {})
      else page.form.setTimeout(100, open, page)
    }
    open()
  }
}
