import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'

/** Opens the player's own card. A guest is asked to register instead. */
export function openOwnCard(appEnv: AppEnv) {
  const { main, users } = appEnv.data
  if (!main.isLogin() || main.isGuest) appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
  else appEnv.showUserCard(users.getUserInfo(main.userId))
}
