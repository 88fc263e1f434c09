import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import type { dataUserInfo } from '../users/dataUserInfo.ts'
import type { dataBdys } from './dataBdys.ts'

/** A new relation, marked as new until the player has looked at it. */
export interface RedStub {
  userId: string
  /** When the relation began, ms; 0 once the player has looked at it. */
  time: number
}
type BdyListName = 'Like' | 'Fans' | 'Bdys' | 'Block'

/** What a player may attach to a relation. No screen sets it. */
type Customisation = Record<'alias' | 'pswd' | 'orgin', string | null>

/** What the lists know of a user, beside his record. */
class dataBdyInfo implements Customisation {
  /** 1 for each list that has the user, by `listName`. */
  readonly inList: Partial<Record<string, 0 | 1>> = {}
  isNewLike?: RedStub
  isNewFans?: RedStub
  isNewBdys?: RedStub
  /** Blocked players are never marked as new. */
  isNewBlock?: undefined
  alias: string | null = null
  pswd: string | null = null
  orgin: string | null = null

  constructor(readonly userInfo: dataUserInfo) {}

  /** Uncalled. */
  get cstmData() {
    return this.alias || this.pswd || this.orgin ? 1 : 0
  }
  /** Uncalled. */
  get locked() {
    return this.pswd ? 1 : 0
  }
  /** Uncalled. */
  loadFmVO({ alias = null, pswd = null, orgin = null }: Partial<Customisation>) {
    Object.assign(this, { alias, pswd, orgin })
  }
  /** Uncalled. */
  saveToVO(): Customisation {
    const { alias, pswd, orgin } = this
    return { alias, pswd, orgin }
  }
}

export const bdyInfoOf = (userInfo: dataUserInfo) => (userInfo.bdyInfo ??= new dataBdyInfo(userInfo))

interface BdyListTopics {
  List: Events<'Add' | 'Remove' | 'UpdateFans', dataUserInfo> & Events<'Reloaded' | 'Clean', dataBdyList>
  NewRed: { num: dataBdyList }
}

/** The users who have one kind of relation to the player. */
export class dataBdyList extends dataViewHub<BdyListTopics> {
  readonly listName: string
  /** Number of relations that the player has not looked at. */
  newRedNum = 0
  list: dataBdyInfo[] = []

  constructor(
    readonly bdys: dataBdys,
    readonly codeName: BdyListName,
    /** The list's bit in a user's `relation`; 0 for none. */
    readonly relation: number,
    /** The list is stored on the device. */
    readonly useDB: 0 | 1,
  ) {
    super(bdys.page)
    this.listName = `List_${codeName}`
  }
  get #db() {
    return this.useDB ? this.bdys.db : null
  }

  /** Appends a user, unless the list has him. With `bLoad` the views are not notified. */
  addUser(userInfo: dataUserInfo, bLoad?: 0 | 1) {
    if (!this._addLoadUser(userInfo)) return
    this.#db?.appendToList(this.listName, userInfo.userId)
    if (!bLoad) this.notifyHubedView('List', 'Add', userInfo)
  }
  /** Adds a user without storing or notifying. False when the list has him already. */
  _addLoadUser(userInfo: dataUserInfo) {
    userInfo.setRelation(userInfo.relation | this.relation)
    const info = bdyInfoOf(userInfo)
    if (info.inList[this.listName]) return false
    info.inList[this.listName] = 1
    this.list.push(info)
    return true
  }
  removeUser(userInfo: dataUserInfo) {
    const index = this.findUser(userInfo) ? this.list.findIndex(info => info.userInfo === userInfo) : -1
    const info = this.list[index]
    if (!info) return
    this.list.splice(index, 1)
    this.#db?.removeFromList(this.listName, index)
    this.#release(info)
    this.notifyHubedView('List', 'Remove', userInfo)
    this.seen(info)
  }
  #release({ userInfo, inList }: dataBdyInfo) {
    inList[this.listName] = 0
    userInfo.setRelation(userInfo.relation & ~this.relation)
  }
  /** Called when the player has looked at a new relation, and when the relation is over. */
  seen(info: dataBdyInfo) {
    const stub = info[`isNew${this.codeName}`]
    if (!stub?.time) return
    stub.time = 0
    this.decNewRed(1)
  }

  /** Called when a user's relation in another list has changed: the rows of this list show that, too. */
  updateUserInfo(userInfo: dataUserInfo) {
    if (this.findUser(userInfo)) this.notifyHubedView('List', 'UpdateFans', userInfo)
  }
  findUser(userInfo: dataUserInfo): 0 | 1 {
    return userInfo.bdyInfo?.inList[this.listName] ?? 0
  }
  findUserById(userId: string | number): 0 | 1 {
    const userInfo = this.bdys.dataUsers.infoHash.get(String(userId))
    return userInfo ? this.findUser(userInfo) : 0
  }

  clean() {
    for (const info of this.list) this.#release(info)
    this.list = []
    this.#db?.removeList(this.listName)
    this.notifyHubedView('List', 'Clean', this)
  }
  /** Replaces all users, with one notification. */
  replace(users: readonly dataUserInfo[]) {
    const before = this.list
    this.holdHubViewNotify()
    this.clean()
    for (const userInfo of users) this.addUser(userInfo)
    this.resumeHubViewNotify()
    this.notifyHubedView('List', 'Reloaded', this)
    for (const info of before) if (!info.inList[this.listName]) this.seen(info)
  }
  applyServerList(userIds: readonly string[]) {
    this.replace(userIds.map(id => this.bdys.dataUsers.getUserInfo(id)))
  }
  loadFmDB() {
    for (const userId of this.#db?.readList(this.listName) ?? [])
      this._addLoadUser(this.bdys.dataUsers.getUserInfo(userId))
  }

  incNewRed(count: number) {
    this.setNewRedNum(this.newRedNum + Math.max(1, count))
    this.bdys.incNewRed(count)
  }
  decNewRed(count: number) {
    this.setNewRedNum(Math.max(0, this.newRedNum - Math.max(1, count)))
    this.bdys.decNewRed(count)
  }
  /** Sets the number for this list alone, and leaves the sum for all lists. */
  setNewRedNum(count: number) {
    this.newRedNum = count
    this.notifyHubedView('NewRed', 'num', this)
  }
}

declare module '../users/dataUserInfo.ts' {
  interface dataUserInfo {
    /** Set once the user has been in one of the player's lists. */
    bdyInfo?: dataBdyInfo
  }
}
