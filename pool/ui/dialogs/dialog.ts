import type { Form, Page } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'

/** Base of the dialogs that live as long as the page. They build their items in `init`, when the app starts. */
export abstract class Dialog {
  readonly form: Form
  readonly appEnv: AppEnv

  constructor(readonly page: Page) {
    this.form = page.form
    this.appEnv = page.appEnv
  }
}
