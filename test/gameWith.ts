import type { Page } from '#host/types.ts'
import entry from '#pool/qev_kestrom.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'

/** A test page that starts the game and runs `open` after the first login. */
export const gameWith = (open: (appEnv: AppEnv) => void) => (page: Page) => {
  entry(page)
  const { appEnv, init } = page
  page.init = () => {
    init?.call(page)
    const { main } = appEnv.data
    main.addHubView('Login', page, event => {
      if (event !== 'LoginDone') return
      main.removeHubView('Login', page)
      open(appEnv)
    })
  }
}
