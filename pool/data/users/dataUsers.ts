import type { Page } from '#host/types.ts'
import type { UserRecord } from '#protocol/records.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'
import { DAY } from '../time.ts'
import { dataUserInfo, type UserVO } from './dataUserInfo.ts'

/** How long a cached user record is valid, ms. */
const FRESH = DAY

/** The cache of user records. */
export class dataUsers {
  readonly appEnv: AppEnv
  readonly page: Page
  readonly dataMain: dataMain
  db!: dataStore
  readonly infoHash = new Map<string, dataUserInfo>()

  constructor(readonly data: AppData) {
    this.appEnv = data.appEnv
    this.page = data.page
    this.dataMain = data.main
  }
  init() {
    this.db = new dataStore(this.page, 'QEVUsers')
  }

  /** The user with that id; null for an empty one. His fields may be filled in or refreshed later. */
  getUserInfo(userId: string): dataUserInfo
  getUserInfo(userId: string | null | undefined): dataUserInfo | null
  getUserInfo(userId: string | null | undefined) {
    if (!userId) return null
    const known = this.infoHash.get(userId)
    if (!known) {
      const user = new dataUserInfo(this, userId, true)
      this.infoHash.set(userId, user)
      return user
    }
    if (known.updateTime !== undefined && !this.#isFresh(known.updateTime)) known.NTUpdate()
    return known
  }
  /** Takes a user's record that came as part of a list. */
  receive(record: UserRecord) {
    const { userId } = record
    const user = this.infoHash.get(userId) ?? new dataUserInfo(this, userId, false)
    this.infoHash.set(userId, user)
    user.OnNTInfo('Update', record)
  }
  /** Not subscribed to the topic "Login": records are refreshed as they are asked for. Uncalled. */
  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event === 'LoginDone') this.updateInfos()
  }
  /** Refreshes all stale records. */
  updateInfos() {
    for (const userId of this.infoHash.keys()) this.getUserInfo(userId)
  }
  /** A time in the future comes from a clock that was wrong. */
  #isFresh(time: number) {
    const age = this.page.tqz.now() - time
    return age >= 0 && age <= FRESH
  }
  /** Registers a player without an account, such as the computer. He is never fetched and never stored. */
  regUserInfo(vo: UserVO): dataUserInfo {
    const user = new dataUserInfo(this, vo.userId, false)
    user.loadFmVO(vo)
    this.infoHash.set(vo.userId, user)
    return user
  }

  /** Asks the server for one user. */
  NTGetUserInfo(user: dataUserInfo) {
    this.dataMain.ask(
      'FindUser',
      { targetId: user.userId },
      10,
      reply => {
        if (!reply) user.OnNTInfo('NTError')
        else if (reply.code === 0) user.OnNTInfo('Found', reply)
        else user.OnNTInfo('CantFind')
      },
      this,
    )
  }

  /** A record was stored under the wrong id: fetches all users again. */
  alertDBBroken() {
    this.page.tqz.DBOut('Error: UserInfo DB Broken!!! Will recover from server.')
    for (const user of this.infoHash.values()) user.NTUpdate()
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    users: dataUsers
  }
}
export const atStart = dataObject('users', {
  after: ['main'],
  create: data => new dataUsers(data),
  init: ({ users }) => users.init(),
})
