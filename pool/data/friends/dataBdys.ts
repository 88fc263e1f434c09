import type { Callback } from '#host/types.ts'
import type { RelationOp, relations } from '#protocol/people.ts'
import type { Answer, Success } from '../../nt/messages.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'
import { RELATION } from '../users/dataUserInfo.ts'
import type { dataUsers } from '../users/dataUsers.ts'
import { bdyInfoOf, dataBdyList, type RedStub } from './dataBdyList.ts'
import { SocialFriends } from './social.ts'

type Request = 'AddLike' | 'DelLike' | 'DelFans' | 'AddBlock' | 'DelBlock'
type Log = Success<(typeof relations)['GetBdyOp']>
/** How a request ended: done, refused by the server, or without a reply. */
type Outcome = [result: 'Done' | 'Error' | 'NTError', reply: Answer<(typeof relations)['AddLike']> | null]

/** How long a relation is marked as new, ms. */
const NEW = 3 * 24 * 3600_000
/** An operation of the server's log ends with the name of its list: "addLike" belongs to "Like". */
const LOGGED = ['Like', 'Fans', 'Block'] as const

interface SavedBdys {
  dataTime: number
  newLike: RedStub[]
  newFans: RedStub[]
  newBdys: RedStub[]
}

interface BdysTopics {
  NewRed: { num: dataBdys }
  list: { Loaded: dataBdys }
}

/**
 * The player's relations: whom he follows and has blocked, who follows him, and who his friends are. The lists change
 * only by the server's log, so all devices of a player end up with the same ones.
 */
export class dataBdys extends dataViewHub<BdysTopics> {
  readonly appEnv: AppEnv
  readonly dataMain: dataMain
  readonly dataUsers: dataUsers
  /** Opened by the first `load`. */
  db: dataStore | null = null
  loaded: 0 | 1 = 0
  /** Time of the newest log entry that the lists contain, ms by the server's clock. */
  dataTime = 0
  readonly likeList = new dataBdyList(this, 'Like', RELATION.LIKE, 1)
  readonly fansList = new dataBdyList(this, 'Fans', RELATION.FANS, 1)
  /** Friends: they follow the player, and he follows them. */
  readonly bdysList = new dataBdyList(this, 'Bdys', 0, 0)
  readonly blockList = new dataBdyList(this, 'Block', RELATION.BLOCK, 1)
  /** Number of new relations in all lists. */
  newRedNum = 0
  newLike: RedStub[] = []
  newFans: RedStub[] = []
  newBdys: RedStub[] = []
  readonly #social = new SocialFriends(this)

  constructor(readonly data: AppData) {
    super(data.page)
    this.appEnv = data.appEnv
    this.dataMain = data.main
    this.dataUsers = data.users
    this.dataMain.setMsgUnit('Bdys', this.NT_GetOpLog, this)
    this.dataMain.addHubView('Login', this)
  }
  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event !== 'LoginDone') return
    if (this.loaded) this.NT_GetOpLog()
    else this.load()
  }

  // ------------------------------------------------------------------------------------------------ on the device

  /** Reads the lists from the device. Called once it is known who the player is. */
  load() {
    const { userId, loginOK } = this.dataMain
    if (!userId || this.loaded) return
    this.db = new dataStore(this.page, `AD${userId}/bdys`)
    this.#takeSaved(this.db.read<SavedBdys>('sys') ?? {})
    for (const list of [this.likeList, this.fansList, this.blockList]) list.loadFmDB()
    for (const userInfo of this.#friends()) this.bdysList._addLoadUser(userInfo)
    this.#attachStubs(this.likeList, 'Like')
    this.#attachStubs(this.fansList, 'Fans')
    this.#attachStubs(this.bdysList, 'Bdys')
    this.setNewRedNum(this.likeList.newRedNum + this.fansList.newRedNum + this.bdysList.newRedNum)
    this.loaded = 1
    if (loginOK) this.NT_GetOpLog()
    this.notifyHubedView('list', 'Loaded', this)
  }
  #takeSaved({ dataTime, newLike, newFans, newBdys }: Partial<SavedBdys>) {
    this.dataTime = dataTime ?? 0
    this.newLike = this.#fresh(newLike)
    this.newFans = this.#fresh(newFans)
    this.newBdys = this.#fresh(newBdys)
  }
  #fresh(stubs: RedStub[] = []) {
    const since = this.page.tqz.now() - NEW
    return stubs.filter(({ time }) => time > since)
  }
  #attachStubs(list: dataBdyList, name: 'Like' | 'Fans' | 'Bdys') {
    const stubs = this[`new${name}`]
    for (const stub of stubs) {
      const info = this.dataUsers.getUserInfo(stub.userId).bdyInfo
      if (info) info[`isNew${name}`] = stub
    }
    list.setNewRedNum(stubs.length)
  }
  save() {
    const { dataTime } = this
    const [newLike, newFans, newBdys] = [this.newLike, this.newFans, this.newBdys].map(one =>
      this.#fresh(one),
    )
    this.db?.write('sys', { dataTime, newLike, newFans, newBdys })
  }

  #friends() {
    return this.likeList.list
      .map(({ userInfo }) => userInfo)
      .filter(({ relation }) => (relation & RELATION.FRIENDS) === RELATION.FRIENDS)
  }

  // -------------------------------------------------------------------------------------------- the server's log

  /** Fetches what has changed since the last call. */
  NT_GetOpLog() {
    if (!this.loaded) return
    this.dataMain.ask(
      'GetBdyOp',
      { time: this.dataTime },
      10,
      reply => {
        if (reply?.code !== 0) return
        this.execOpLogs(reply)
        this.#social.check()
      },
      this,
    )
  }
  /** Reloads all lists. */
  NT_GetFullList() {
    this.dataMain.ask(
      'GetBdyList',
      {},
      20,
      reply => {
        if (reply?.code !== 0) return
        this.likeList.applyServerList(reply.like)
        this.fansList.applyServerList(reply.fans)
        this.blockList.applyServerList(reply.block)
        this.bdysList.replace(this.#friends())
        this.dataTime = reply.time
        this.save()
        this.#social.check()
      },
      this,
    )
  }

  /**
   * Answers may overlap, so an entry can come twice: only the last entry for each user counts, and what holds already
   * changes nothing.
   */
  execOpLogs({ fullLoad, time, ops = [] }: Pick<Log, 'fullLoad' | 'time' | 'ops'>) {
    if (fullLoad) {
      this.NT_GetFullList()
      return
    }
    for (const name of LOGGED) {
      const last = new Map(ops.filter(({ op }) => op.endsWith(name)).map(one => [one.uid, one]))
      for (const one of last.values()) this.#exec(one)
    }
    if (!time || time === this.dataTime) return
    this.dataTime = time
    this.save()
  }
  #exec({ op, uid }: RelationOp) {
    const { likeList, fansList, bdysList, blockList } = this
    const userInfo = this.dataUsers.getUserInfo(uid)
    const befriend = (other: dataBdyList) => {
      if ((userInfo.relation & RELATION.FRIENDS) !== RELATION.FRIENDS) return
      bdysList.addUser(userInfo)
      other.updateUserInfo(userInfo)
    }
    switch (op) {
      case 'addLike':
        likeList.addUser(userInfo)
        befriend(fansList)
        break
      case 'addFans':
        if (fansList.findUser(userInfo)) break
        this.#markNew(uid)
        fansList.addUser(userInfo)
        befriend(likeList)
        break
      case 'delLike':
      case 'delFans': {
        const [list, other] = op === 'delLike' ? [likeList, fansList] : [fansList, likeList]
        list.removeUser(userInfo)
        bdysList.removeUser(userInfo)
        other.updateUserInfo(userInfo)
        break
      }
      case 'addBlock':
        blockList.addUser(userInfo)
        break
      case 'delBlock':
        blockList.removeUser(userInfo)
    }
  }
  /** Marks a new fan as new: among the friends if the player follows him, else among the fans. */
  #markNew(userId: string) {
    const userInfo = this.dataUsers.getUserInfo(userId)
    const isFriend = userInfo.relation & RELATION.LIKE
    const stub = { userId, time: this.page.tqz.now() }
    bdyInfoOf(userInfo)[isFriend ? 'isNewBdys' : 'isNewFans'] = stub
    if (isFriend) this.newBdys.push(stub)
    else this.newFans.push(stub)
    const list = isFriend ? this.bdysList : this.fansList
    list.incNewRed(1)
    this.appEnv.createUserFBLogVO('AddFans', { target: userId })
  }

  // ----------------------------------------------------------------------------------------------------- requests

  // Each request calls `func` once, with the result. The lists change when the server's log has the change.

  NT_AddLike<T extends object>(targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.#request('AddLike', targetId, func, obj)
  }
  NT_DelLike<T extends object>(targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.#request('DelLike', targetId, func, obj)
  }
  NT_DelFans<T extends object>(targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.#request('DelFans', targetId, func, obj)
  }
  NT_AddBlock<T extends object>(targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.#request('AddBlock', targetId, func, obj)
  }
  NT_DelBlock<T extends object>(targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.#request('DelBlock', targetId, func, obj)
  }
  #request<T extends object>(msg: Request, targetId: string, func: Callback<T, Outcome>, obj: T) {
    this.dataMain.ask(
      msg,
      { targetId, time: this.dataTime },
      10,
      reply => {
        if (reply?.code !== 0) {
          func.call(obj, reply ? 'Error' : 'NTError', reply)
          return
        }
        this.appEnv.createUserFBLogVO(msg, { target: targetId })
        // For a block the lists change before the callback, for other requests after it.
        const isBlock = msg.endsWith('Block')
        if (isBlock) this.execOpLogs(reply)
        func.call(obj, 'Done', reply)
        if (!isBlock) this.execOpLogs(reply)
      },
      this,
    )
  }

  // ------------------------------------------------------------------------------------------------- new relations

  incNewRed(count: number) {
    this.setNewRedNum(this.newRedNum + Math.max(1, count))
    this.save()
  }
  decNewRed(count: number) {
    this.setNewRedNum(Math.max(0, this.newRedNum - Math.max(1, count)))
    this.save()
  }
  setNewRedNum(count: number) {
    this.newRedNum = count
    this.notifyHubedView('NewRed', 'num', this)
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    bdys: dataBdys
  }
}
export const atStart = dataObject('bdys', {
  after: ['users'],
  create: data => new dataBdys(data),
})
