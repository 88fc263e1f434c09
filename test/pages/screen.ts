/** Any screen of "ui/dlc" over the started game, by `&name=uiPushOpts`. */
import type { Page } from '../../host/types.ts'
import entry, { imports } from '../../pool/qev_kestrom.ts'
import { uiPadFrmStack } from '../../pool/ui/uiPadFrmStack.ts'

export { imports }
export default (page: Page) => {
  entry(page)
  const start = page.init!
  page.init = () => {
    start()
    const name = new URLSearchParams(location.search).get('name') ?? ''
    page.form.setTimeout(500, () => page.appEnv.showUI('ui', name, uiPadFrmStack), page)
  }
}
