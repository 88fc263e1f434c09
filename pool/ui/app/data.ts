import type { Page } from '#host/types.ts'
import type { AppEnv } from './app_env.ts'
import { classOf } from './modules.ts'

/**
 * Every data object by its name. Each is handed this record when it is made, and finds there those that were made
 * before it. Its script says its field beside the class:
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

type DataClass = new (...args: unknown[]) => object

/** Field and class of each data object, in the order in which they rely on each other. */
const ORDER = [
  ['main', 'dataMain'],
  ['users', 'dataUsers'],
  ['bdys', 'dataBdys'],
  ['chats', 'dataChatSys'],
  ['note', 'dataNote'],
  ['gifts', 'dataGifts'],
  ['dailySignGifts', 'dataDailySignGifts'],
  ['geo', 'dataGeoPos'],
  ['pushOpts', 'dataPushOpts'],
  ['offlineGame', 'dataOfflineGames'],
  ['dataShowUsers', 'dataShowUsers'],
] as const

/** Makes all data objects. One whose class is not on the page is left out. */
export function makeData(appEnv: AppEnv) {
  const { data, config } = appEnv
  const make = (target: object, field: string, name: string, ...args: unknown[]) => {
    const Class = classOf<DataClass>(appEnv.page, name)
    if (Class) Object.assign(target, { [field]: new Class(...args) })
  }
  const { image, sound } = config.network
  make(data, 'tcpImage', 'tcpImage', appEnv, 'QEVImage', image.addr, image.info)
  make(data, 'tcpFile', 'tcpFile', appEnv, 'QEVFile', sound.addr, sound.info)
  for (const [field, name] of ORDER) {
    make(data, field, name, data)
    if (field === 'main') data.main.addHubView('Login', appEnv)
    else if (field === 'users') data.users.init()
    else if (field === 'chats') appEnv.dlgChat.initDlg(appEnv)
  }
  const ixos = {}
  Object.assign(data, { ixos })
  make(ixos, 'Pool', 'dataIXOGameSys', data, 'Pool')
  // Last of those that hear the push "UserInfo": it keeps the last one.
  if (!('editUserInfo' in data)) make(data, 'editUserInfo', 'dataEditUserInfo', data)
  data.main.setMsgUnit('SysMsg', appEnv.NT_OnSysMsg, appEnv)
}
