import type { AppEnv } from '../app/app_env.ts'

/** Puts a decal on the player's tables, behind the busy dialog. A failure ends in a message and changes nothing. */
export function useDecal(appEnv: AppEnv, tabDecal: string, done?: () => void) {
  const { main, editUserInfo } = appEnv.data
  const { tips, error } = appEnv.cssLib.txt
  const stored = (result: 'Done' | 'NTError') => {
    appEnv.endBusy()
    if (result !== 'Done') return appEnv.tell(error.网络错误, error.检查网络)
    main.tabDecal = tabDecal
    main.saveLoginInfo()
    if (main.userInfo) main.userInfo.tabDecal = tabDecal
    appEnv.mainHomeUI?.OnTabDecalChange()
    main.notifyHubedView('UserMark', 'Changed')
    done?.()
  }
  appEnv.busy(tips.设置桌面图案中)
  editUserInfo.NTSetUserInfo({ tabDecal }, stored, appEnv)
}
