import type { Page } from '../../../host/types.ts'
import type { AppEnv } from '../app_env.ts'

/**
 * Every data object by its name. Each is handed this record when it is made, in the order of `DATA`, and says its
 * field beside its class:
 *
 * ```ts
 * declare module '../ui/app/data.ts' {
 *   interface AppData { users: dataUsers }
 * }
 * export default (page: Page) => { page.dataUsers = dataUsers }
 * ```
 */
export interface AppData {
  page: Page
  appEnv: AppEnv
}
