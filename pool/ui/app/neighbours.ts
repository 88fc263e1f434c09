import type { Callback } from '../../../host/types.ts'
import type { AppEnv } from '../app_env.ts'
import type { ShownUser } from '../css/boxes.ts'
import type { Answered, DialogState } from './prompt.ts'
import type { TimeTexts } from './times.ts'

/** What the shell uses of the session. */
export interface Session {
  userId: string | null
  retryFullLogin: 0 | 1
  needPmtManInfo: 0 | 1
  retryNT(): void
  startHotSvn(): void
  logout<T extends object>(func: Callback<T>, obj: T, now?: 0 | 1): void
  NTSendLog(key: string, record: object): void
  setMsgUnit<T extends object>(unit: string, func: Callback<T, [record: never]>, obj: T): void
  addHubView(topic: string, view: object): void
}
interface Stage {
  gameInfo?: { mode: string } | null
  loadGameInfo<T extends object>(func: Callback<T>, obj: T): void
}
interface OfflineGame {
  readDef<T extends object>(
    story: string,
    func: Callback<T, [story: { subGames: readonly Stage[] } | null]>,
    obj: T,
  ): void
}
export type Shown = string | { userId: string }
interface ShownUsers {
  readonly curUsers: readonly Shown[]
  NTGetUsers(renew: 0 | 1): void
  addHubView(topic: string, view: object, func: (event: string, users: never) => unknown): void
  removeHubView(topic: string, view: object): void
}
interface Data {
  main?: Session
  users?: { init(): void; getUserInfo(userId: string): ShownUser | null }
  offlineGame?: OfflineGame
  dataShowUsers?: ShownUsers
}
interface Dialogs {
  dlgWait?: DialogState<{ info: string }>
  dlgInfo?: DialogState<{ title: string; info: string } & Answered>
  dlgChat?: { initDlg(appEnv: AppEnv): void }
}
interface ShellTexts extends TimeTexts {
  readonly 确定: string
  readonly 正在加载: string
  readonly uiAddBdy: { readonly 推荐玩家: string }
  readonly tips: {
    readonly 正在进入游戏: string
    readonly 正连接: string
    readonly 需要立刻更新: string
    readonly 需要马上下载: string
    readonly 是否更新: string
    正在更新x(share: number): string
    另外x设备登录(device: string): string
  }
  readonly loginError: {
    readonly 别的地方被登录: string
    readonly 登录失败: string
    用户x不存在(userId: string): string
  }
  readonly error: { readonly 提示: string; readonly 网络错误: string; readonly 下载失败网络: string }
  readonly timeNotify: { readonly 每日提醒: readonly string[]; readonly 现金自增: string }
}

/** Parts of the app that other scripts bring; one that is not there yet is left out. */
export const dataOf = ({ data }: AppEnv) => data as object as Data
export const sessionOf = (appEnv: AppEnv) => dataOf(appEnv).main
export const dialogsOf = (appEnv: AppEnv) => appEnv as object as Dialogs
export const wordsOf = ({ cssLib }: AppEnv) => cssLib.txt as object as ShellTexts
