import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'

/** The player's own card; a guest is asked to register. */
export function openOwnCard(appEnv: AppEnv) {
  const { main, users } = appEnv.data
  if (!main.isLogin() || main.isGuest) appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
  else appEnv.showUserCard(users.getUserInfo(main.userId))
}
