import type { AppEnv } from '../../app/app_env.ts'

export const hasUpdate = ({ data, clientInfo }: AppEnv) => data.main.newVersion > clientInfo.jsVsn

/** Offers the update that the server has announced, or says that there is none. */
export function checkUpdate(appEnv: AppEnv) {
  const { tips } = appEnv.cssLib.txt
  if (appEnv.bDevTest) {
    appEnv.page.tqz.System.clearCache('*')
    appEnv.restart()
  } else if (hasUpdate(appEnv)) appEnv.ask(tips.有新的更新继续, () => appEnv.data.main.startHotSvn())
  else appEnv.inform(tips.没有任何更新)
}
