import type { Page } from '../host/types.ts'

/** Entry page of the store edition. */
export default (page: Page) => {
  page.init = () => {
    page.form.setDisplay(1)
    page.tqz.System.hideSplashScreen()
  }
}
