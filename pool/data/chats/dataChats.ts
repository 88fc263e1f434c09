import type { Callback } from '#host/types.ts'
import type { ChatEntry } from '#protocol/records.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { Events, HubEvent } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'
import { BulletinRequests } from './bulletins.ts'
import type { dataChatLine } from './dataChatLine.ts'
import { dataChatSsn, keyOfSsn, keyOfUser, type SsnVO } from './dataChatSsn.ts'
import { ChatLogs } from './logs.ts'
import { sendLine } from './sending.ts'

/** Most chats that a list names. An older one is found again when somebody writes. */
const LISTED = 200
/** Chats that are loaded at the start. */
const LOADED = 100

/** The fields of a log entry that tell to which chat it belongs. */
type Addressed = Pick<ChatEntry, 'fm' | 'to' | 'ssnId' | 'topic'>

/** What the device stores: how far it has read the server's logs, and its lists of chats. */
interface ChatSysVO {
  sysTime: number
  acstTime: number
  sendSeq: number
  acstNum: number
  acstVsn: number
  newAcstNum: number
  acstHintTime: number
  acstSnap: string[] | null
  grpChatTime: number
  readBulletinTime: number
  curSsnTags: string[]
  curAcstTags: string[]
}

interface ChatsTopics {
  SsnList: Events<'NewSsn' | 'Read' | 'DelSsn', { ssn: dataChatSsn }>
  AcstList: { NewAcstSsn: { ssn: dataChatSsn }; DelAcst: { acst: dataChatSsn } }
  AcstEntry: Events<'LoadNewAcst' | 'NewAcst', { num: number }> & { RemoveAcst: undefined; Read: object }
  /** The count of unread chats has changed. */
  NewRed: { num: dataChatSys }
  /** Sent for each entry that comes from the server's log. */
  ChatMsg: { ChatMsg: ChatEntry }
}

/**
 * All chats of the player. Each has one session, which is in one of two lists: those with players whom he knows, and
 * "accosts", those that strangers have begun.
 */
export class dataChatSys extends BulletinRequests<ChatsTopics> implements ChatSysVO {
  readonly appEnv: AppEnv
  readonly dataMain: dataMain
  /** Opened by the first `load`. */
  db: dataStore | null = null
  loaded: 0 | 1 = 0

  /** Chats in memory, the newest first. */
  readonly liveSsns: dataChatSsn[] = []
  readonly curSsnTags: string[] = []
  readonly liveAcsts: dataChatSsn[] = []
  readonly curAcstTags: string[] = []

  /** Chats with lines that the player has not seen. */
  newRedNum = 0
  /** Strangers who have written since the player last looked at them, as the server counts. */
  acstNum = 0
  acstVsn = 0
  newAcstNum = 0
  /** Time of the newest entry that this device has read in the log, ms by the server's clock. */
  sysTime = 0
  acstTime = 0
  grpChatTime = 0
  /** When a stranger last wrote. */
  acstHintTime = 0
  /** The strangers who wrote last, the newest at the end. */
  acstSnap: string[] | null = null
  readBulletinTime = 0
  /** Counter for the ids of new lines. */
  sendSeq = 0
  readonly #logs = new ChatLogs(this)
  /** Writes that wait for the end of `batchWrites`. */
  #unsaved: Set<{ writeDB(): void }> | null = null

  constructor(readonly data: AppData) {
    super(data.page)
    this.appEnv = data.appEnv
    this.dataMain = data.main
    this.dataMain.setMsgUnit('Chat', this.#logs.pushed, this.#logs)
    this.dataMain.addHubView('Login', this)
  }
  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event !== 'LoginDone') return
    if (this.loaded) this.NT_GetChatLog()
    else this.load()
  }

  // ------------------------------------------------------------------------------------------------ on the device

  /** Reads what the device has stored. Called once it is known who the player is. */
  load<T extends object>(func?: Callback<T>, obj?: T) {
    const { dataMain, page, appEnv } = this
    if (!dataMain.userId) return
    if (!this.loaded && dataMain.isLogin()) {
      this.db = new dataStore(page, `AD${dataMain.userId}/chats`)
      this.#takeSaved(this.db.read<ChatSysVO>('sys') ?? {})
      this.loadSsnList(LOADED)
      this.loaded = 1
      if (dataMain.loginOK) this.NT_GetChatLog()
    }
    if (func && obj) appEnv.form.setFrameout(0, func, obj)
  }
  #takeSaved({ curSsnTags = [], curAcstTags = [], ...saved }: Partial<ChatSysVO>) {
    Object.assign(this, saved)
    this.curSsnTags.push(...curSsnTags)
    this.curAcstTags.push(...curAcstTags)
    if (this.newAcstNum <= 0) return
    this.notifyHubedView('AcstEntry', 'LoadNewAcst', { num: this.newAcstNum })
    this.notifyHubedView('NewRed', 'num', this)
  }
  save() {
    this.store(this)
  }
  writeDB() {
    const { sysTime, acstTime, sendSeq, acstNum, acstVsn, newAcstNum, acstHintTime, acstSnap } = this
    const { grpChatTime, readBulletinTime, curSsnTags, curAcstTags } = this
    const strangers = { acstTime, acstNum, acstVsn, newAcstNum, acstHintTime, acstSnap }
    const lists = { curSsnTags, curAcstTags }
    this.db?.write('sys', { sysTime, sendSeq, grpChatTime, readBulletinTime, ...strangers, ...lists })
  }
  /**
   * Stores a part at once, so that related data reaches the disk in the same tick and a crash never leaves half
   * of it.
   */
  store(part: { writeDB(): void }) {
    if (this.#unsaved) this.#unsaved.add(part)
    else part.writeDB()
  }
  /** Runs `work`, then stores each changed part once. */
  batchWrites(work: () => void) {
    const unsaved = new Set<{ writeDB(): void }>()
    this.#unsaved = unsaved
    try {
      work()
    } finally {
      this.#unsaved = null
      for (const part of unsaved) part.writeDB()
      for (const ssn of [...this.liveSsns, ...this.liveAcsts]) ssn.unloadOldLines()
    }
  }

  /** Brings the first sessions of the list into memory. */
  loadSsnList(count: number) {
    this.#loadList(this.liveSsns, this.curSsnTags, count, 0)
  }
  loadAcstList(count: number) {
    this.#loadList(this.liveAcsts, this.curAcstTags, count, 1)
  }
  #loadList(live: dataChatSsn[], tags: readonly string[], count: number, isAcst: 0 | 1) {
    const known = new Set(live.map(({ dbListName }) => dbListName))
    const loaded = tags
      .slice(0, count)
      .filter(key => !known.has(key))
      .flatMap(key => this.#stored(key, isAcst) ?? [])
    live.push(...loaded)
    live.sort((a, b) => b.hintTime - a.hintTime)
    const unread = loaded.filter(ssn => ssn.unread).length
    if (unread) this.incNewRed(unread)
  }
  #stored(key: string, isAcst: 0 | 1) {
    const vo = this.db?.read<SsnVO>(key)
    if (!vo || (vo.isAcst ?? 0) !== isAcst) return null
    const ssn = new dataChatSsn(this)
    ssn._loadFmBfVO(vo)
    return ssn
  }

  // -------------------------------------------------------------------------------------------- finding a session

  #listsOf(isAcst: 0 | 1) {
    return isAcst
      ? { live: this.liveAcsts, tags: this.curAcstTags }
      : { live: this.liveSsns, tags: this.curSsnTags }
  }
  /** Finds a chat in memory or in the store. One from the store moves to the top of its list. */
  #find(key: string, isAcst: 0 | 1) {
    if (!this.loaded) this.load()
    const live = this.#listsOf(isAcst).live.find(({ dbListName }) => dbListName === key)
    if (live) return live
    const ssn = this.#stored(key, isAcst)
    if (ssn) this.#add(ssn)
    if (ssn?.unread) this.incNewRed(1)
    return ssn
  }
  #add(ssn: dataChatSsn) {
    this.moveTop(ssn)
    if (ssn.isAcst) this.notifyHubedView('AcstList', 'NewAcstSsn', { ssn })
    else this.notifyHubedView('SsnList', 'NewSsn', { ssn })
  }
  #create(isAcst: 0 | 1, userIds: readonly string[], ssnId?: string, topic?: string) {
    const ssn = new dataChatSsn(this)
    ssn.isAcst = isAcst
    if (ssnId) ssn.setSsnId(ssnId)
    ssn.addUser(...userIds)
    if (topic) ssn.setTopic(topic)
    ssn.updateBfDB()
    this.#add(ssn)
    return ssn
  }

  /** The chat with a player, also one that he has begun as a stranger; a new one unless `noCreate`. */
  getSsnByUser(userId: string): dataChatSsn
  getSsnByUser(userId: string, noCreate?: 0 | 1): dataChatSsn | null
  getSsnByUser(userId: string, noCreate?: 0 | 1) {
    const ssn = this.#find(keyOfUser(userId), 0)
    if (ssn || noCreate) return ssn
    return this.#find(keyOfUser(userId), 1) ?? this.#create(0, [userId])
  }
  getSsnBySsnId(ssnId: string) {
    return this.#find(keyOfSsn(ssnId), 0)
  }
  getAcstByUser(userId: string): dataChatSsn {
    return this.#find(keyOfUser(userId), 1) ?? this.#create(1, [userId])
  }
  /** The session that an entry of a log belongs to. */
  getSsnByLineVO(entry: Addressed) {
    const { fm, to, ssnId, topic } = entry
    if (ssnId) return this.getSsnBySsnId(ssnId) ?? this.newGrpChat(ssnId, [fm, to].flat(), topic)
    return this.getSsnByUser(this.otherOf(entry))
  }
  /** The other player of an entry. */
  otherOf({ fm, to }: Addressed) {
    return [fm, to].flat().find(id => id !== this.dataMain.userId) ?? fm
  }
  /** Makes a group chat on this device. The server learns of it with the first line. */
  newGrpChat(ssnId: string, members: readonly string[], topic = '') {
    return this.#create(0, members, ssnId, topic)
  }

  // ----------------------------------------------------------------------------------------------------- the lists

  moveTop(ssn: dataChatSsn) {
    const { live, tags } = this.#listsOf(ssn.isAcst)
    putFirst(live, ssn)
    putFirst(tags, ssn.dbListName)
    tags.splice(LISTED)
    this.save()
  }
  /** Moves a stranger's chat to the player's other chats, after he has answered or got to know him. */
  cvtAcst2Chat(acst: dataChatSsn) {
    this.#leave(acst)
    this.acstSnap = this.acstSnap?.filter(id => id !== acst.users[1]) ?? null
    acst.isAcst = 0
    acst.updateBfDB()
    this.notifyHubedView('AcstList', 'DelAcst', { acst })
    this.#add(acst)
    this.notifyHubedView('AcstEntry', 'RemoveAcst')
    this.notifyHubedView('NewRed', 'num', this)
    return acst
  }
  #leave(ssn: dataChatSsn) {
    const { live, tags } = this.#listsOf(ssn.isAcst)
    take(live, ssn)
    take(tags, ssn.dbListName)
    this.save()
  }
  /** Forgets a session with all its lines. The caller notifies the lists. */
  removeSsn(ssn: dataChatSsn) {
    this.#leave(ssn)
    if (ssn.unread) this.decNewRed(1)
    ssn._removeSsn()
  }
  /** Uncalled. */
  removeAcst(acst: dataChatSsn) {
    this.removeSsn(acst)
  }

  /** A view of the chat has opened. */
  openSsn(ssn: dataChatSsn) {
    ssn._uiOpenSsn(50)
    this.notifyHubedView('SsnList', 'Read', { ssn })
  }
  /** A view of the chat has closed. A chat without lines is removed. */
  closeSsn(ssn: dataChatSsn) {
    ssn._uiCloseSsn()
    if (ssn.chatNum || ssn.openNum > 0) return
    this.removeSsn(ssn)
    if (ssn.isAcst) this.notifyHubedView('AcstList', 'DelAcst', { acst: ssn })
    else this.notifyHubedView('SsnList', 'DelSsn', { ssn })
  }
  /** Uncalled. */
  openAcst(acst: dataChatSsn) {
    acst._uiOpenSsn(20)
  }
  /** Uncalled. */
  closeAcst(acst: dataChatSsn) {
    this.closeSsn(acst)
  }
  /** Called when the player opens the list of strangers and when he leaves it: he has seen them all. */
  openAcstList() {
    this.acstNum = this.acstVsn = this.newAcstNum = 0
    this.notifyHubedView('AcstEntry', 'Read', {})
    this.notifyHubedView('NewRed', 'num', this)
    this.save()
  }
  closeAcstList() {
    this.openAcstList()
  }

  incNewRed(count: number) {
    this.setNewRedNum(this.newRedNum + Math.max(1, count))
  }
  decNewRed(count: number) {
    this.setNewRedNum(this.newRedNum - Math.max(1, count))
  }
  setNewRedNum(count: number) {
    this.newRedNum = Math.max(0, count)
    this.notifyHubedView('NewRed', 'num', this)
  }

  // ---------------------------------------------------------------------------------------------------- the server

  /** 1 while lines that the server has announced are still to come. */
  get isPushUpdate() {
    return this.#logs.isPushed
  }
  /** Fetches what was written since the last call. */
  NT_GetChatLog() {
    this.#logs.getChat()
  }
  /** Fetches what strangers have written since the last call. */
  NT_GetAccostLog<T extends object>(
    func?: Callback<T, [result: 'DONE' | 'NTError', reply: { code: 0 | -1 }]>,
    obj?: T,
  ) {
    this.#logs.getAccosts(
      reply => func && obj && func.call(obj, reply.code === 0 ? 'DONE' : 'NTError', reply),
    )
  }
  NT_SendChat(ssn: dataChatSsn, line: dataChatLine) {
    sendLine(ssn, line)
  }
  /**
   * Id of a line: the device's log time, a counter, and a random number, since two devices of a player may count
   * alike.
   */
  nextSeqId() {
    const chance = Math.floor(this.page.tqz.random() * 1e9)
    return `${this.sysTime}-${this.sendSeq++}-${chance}`
  }
}

function take<T>(list: T[], item: T) {
  const at = list.indexOf(item)
  if (at >= 0) list.splice(at, 1)
}
function putFirst<T>(list: T[], item: T) {
  take(list, item)
  list.unshift(item)
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    chats: dataChatSys
  }
}
export const atStart = dataObject('chats', {
  after: ['bdys'],
  create: data => new dataChatSys(data),
  init: ({ appEnv }) => appEnv.dlgChat.initDlg(appEnv),
})
