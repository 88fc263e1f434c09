/*
 * Narrow interfaces for the parts of the session, user data, offline game and dialogs that the
 * shell relies on, with typed access to them from an `AppEnv`. `sessionOf` goes through `dataOf`
 * to reach `main`, while `dialogsOf` looks at the `AppEnv` itself. All of this rests on casts, so
 * nothing is checked at run time, and the compiler does not notice when the real objects stop
 * matching these shapes.
 */
import type { Callback } from '../../../host/types.ts'
import type { AppEnv } from '../app_env.ts'
import type { ShownUser } from '../css/boxes.ts'
import type { Answered, DialogState } from './prompt.ts'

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
/**
 * Each field is optional, so a caller has to handle undefined before it uses one.
 */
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
/** Parts of the app that other scripts bring; one that is not there yet is left out. */
export const dataOf = ({ data }: AppEnv) => data as object as Data
export const sessionOf = (appEnv: AppEnv) => dataOf(appEnv).main
export const dialogsOf = (appEnv: AppEnv) => appEnv as object as Dialogs
