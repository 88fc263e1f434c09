import type { TQZFileObj, TQZFileObjImage } from '#host/types.ts'
import type { GroupEvent } from '#protocol/chat.ts'
import type { ChatEntry } from '#protocol/records.ts'
import type { UploadReport } from '../../nt/nt_upload.ts'
import { dataViewHub, type Notices } from '../hub/data_viewhub.ts'
import { dataChatLine, type LineVO } from './dataChatLine.ts'
import type { dataChatSys } from './dataChats.ts'
import { Pages } from './pages.ts'

type ChatUsers = [player: string, ...others: string[]]

/** A session as it is stored, without its lines. */
export interface SsnVO {
  ssnId: string | null
  topic: string
  /** The player first. */
  users: ChatUsers
  hide: 0
  hint: string
  time: number
  hintTime: number
  unread: number
  chatNum: number
  curLinePageIdx: number
  isAcst: 0 | 1
}

/** Text keys of what the list of chats shows for a line that is no text. */
const KINDS = { photo: '图片', voice: '语音', game: '游戏互动', gift: '钻石礼包' } as const
/** Shorter side of the small copy of a picture that a chat shows, in pixels. */
const SMALL = 256

export const keyOfUser = (userId: string) => `Chat_${userId}`
export const keyOfSsn = (ssnId: string) => `ChatID_${ssnId}`

interface SsnEvents {
  /** The user's id. */
  AddUser: string
  /** The group's topic or its members have changed. */
  Group: undefined
  newChat: { chat: dataChatLine }
  delChat: { ssn: dataChatSsn; chat: dataChatLine }
}
interface ChatSsnTopics {
  /** Events for the screen of the open chat. */
  List: SsnEvents & {
    /** An older line was loaded. */
    loadDBChat: { chat: dataChatLine }
    /** The server has refused a line. */
    SendError: { chat: dataChatLine; code: number; info: string }
  }
  /** Events for the chat's row in the list of chats. */
  Entry: SsnEvents & { Read: object }
}

/** One conversation, with one player or a group. */
export class dataChatSsn extends dataViewHub<ChatSsnTopics> {
  /** 1 for a chat that a stranger has begun. */
  isAcst: 0 | 1 = 0
  /** The player first, then the other one or the group. */
  users: ChatUsers
  /** Id of a group chat; null for a chat with one player. */
  ssnId: string | null = null
  topic = ''
  showTopic = ''
  hint = ''
  /** When something last happened in the chat, ms. */
  hintTime = 0
  /** Time of the newest line that the server's log has, ms. */
  time = 0
  /** Number of lines from others that the player has not seen. */
  unread = 0
  /** Number of open views. */
  openNum = 0
  readonly #pages = new Pages(this)

  constructor(readonly chatSys: dataChatSys) {
    super(chatSys.page)
    this.users = [chatSys.dataMain.userId ?? '']
  }

  /** Loaded lines, oldest first. */
  get lines() {
    return this.#pages.lines
  }
  /** Uncalled. */
  get chatLoadNum() {
    return this.lines.length
  }
  /** Number of lines, including those that are only in the store. */
  get chatNum() {
    return this.#pages.chatNum
  }
  /** The chat's name in the store and in the lists. */
  get dbListName() {
    return this.ssnId ? keyOfSsn(this.ssnId) : keyOfUser(this.users[1] ?? '')
  }

  // ---------------------------------------------------------------------------------------------------- members

  /** Uncalled. */
  hasUser(...userIds: string[]): 0 | 1 {
    return userIds.every(id => this.users.includes(id)) ? 1 : 0
  }
  addUser(...userIds: string[]) {
    const added = [...new Set(userIds)].filter(id => id && !this.users.includes(id))
    this.users.push(...added)
    this.#updateTitle()
    for (const id of added) this.#notify('AddUser', id)
  }
  setSsnId(ssnId: string) {
    this.ssnId = ssnId
  }
  genSsnId() {
    const { tqz } = this.chatSys.page
    this.setSsnId(tqz.md5(`${this.users[0]}-${tqz.now()}`).slice(0, 8))
  }
  setTopic(topic: string) {
    if (!this.ssnId) this.genSsnId()
    this.topic = topic
    this.#updateTitle()
  }
  changeGroup({ type, time, topic = '', members = [] }: GroupEvent) {
    const [player, ...others] = this.users
    if (type === 'topic') this.setTopic(topic)
    else if (type === 'addMember') this.addUser(...members)
    else this.users = [player, ...others.filter(id => !members.includes(id))]
    this.time = Math.max(this.time, time)
    this.updateBfDB()
    this.#notify('Group', undefined)
  }
  #updateTitle() {
    const { data, appEnv } = this.chatSys
    const other = this.users[1] ?? ''
    this.showTopic = this.topic || appEnv.cssLib.txt.chat.与x的互动(other)
    // The records of chat partners are stored on the device.
    data.users.getUserInfo(other)?.setInSsn()
  }
  #notify(...notice: Notices<SsnEvents>) {
    this.notifyHubedView('List', ...notice)
    this.notifyHubedView('Entry', ...notice)
  }

  // ---------------------------------------------------------------------------------------------------- storing

  _loadFmBfVO(vo: Partial<SsnVO>) {
    this.ssnId = vo.ssnId ?? null
    this.topic = vo.topic ?? ''
    this.users = vo.users ?? this.users
    this.hint = vo.hint ?? ''
    this.time = vo.time ?? 0
    this.hintTime = vo.hintTime ?? 0
    this.unread = vo.unread ?? 0
    this.isAcst = vo.isAcst ?? 0
    this.#pages.open(vo.curLinePageIdx ?? 0, vo.chatNum ?? 0)
    this.#updateTitle()
  }
  #saveToVO(): SsnVO {
    const { ssnId, topic, users, hint, time, hintTime, unread, chatNum, isAcst } = this
    const { curLinePageIdx } = this.#pages
    return { ssnId, topic, users, hide: 0, hint, time, hintTime, unread, chatNum, curLinePageIdx, isAcst }
  }
  /** Stores the chat, with the lines that have changed. */
  updateBfDB() {
    this.chatSys.store(this)
  }
  writeDB() {
    if (!this.users[1] && !this.ssnId) return
    this.#pages.write()
    this.chatSys.db?.write(this.dbListName, this.#saveToVO())
  }
  saveChat(line: dataChatLine) {
    this.#pages.change(line)
    this.updateBfDB()
  }
  /** Loads older lines until `count` of them are in memory, or no more are stored. */
  loadChatsFmDB(count: number) {
    this.#pages.load(count)
  }
  /** Shows a line among the loaded ones without storing it. Uncalled. */
  addSavedChat(vo: LineVO) {
    const line = new dataChatLine(this, vo)
    line.saveDBSeg = -1
    this.lines.push(line)
    this.time = Math.max(this.time, vo.time)
    this.hintTime = Math.max(this.hintTime, vo.time)
  }
  removeChat(line: dataChatLine) {
    if (!this.#pages.remove(line)) return
    this.updateBfDB()
    this.#notify('delChat', { ssn: this, chat: line })
  }
  /** Forgets all lines. */
  _removeSsn() {
    this.#pages.clear()
    this.hint = ''
    this.unread = 0
    this.updateBfDB()
  }

  _uiOpenSsn(count: number) {
    this.openNum++
    this.loadChatsFmDB(Math.max(20, count))
    if (this.unread) {
      this.chatSys.decNewRed(1)
      // Tells the server how far the player has read, for his other devices.
      this.chatSys.NT_GetChatLog()
    }
    this.markRead()
  }
  markRead() {
    if (this.unread) {
      this.unread = 0
      this.updateBfDB()
    }
    this.notifyHubedView('Entry', 'Read', {})
  }
  _uiCloseSsn() {
    this.openNum--
    this.unloadOldLines()
  }
  /** Keeps only the newest lines in memory, unless a view of the chat is open. */
  unloadOldLines() {
    if (this.openNum <= 0) this.#pages.trim()
  }

  // ------------------------------------------------------------------------------------------- what others write

  /** Takes an entry of the server's log; the echo of an own line makes no second one. */
  addNTChat(entry: ChatEntry) {
    const { chatSys } = this
    const isOwn = entry.fm === chatSys.dataMain.userId
    const own = isOwn && entry.seqId ? this.#pages.findSent(entry.seqId) : undefined
    this.time = Math.max(this.time, entry.time)
    if (own) {
      own.attachVO(entry)
      this.#pages.sortIn(own)
      this.updateBfDB()
      return
    }
    const line = new dataChatLine(this, entry)
    this.#pages.append(line)
    this.#pages.sortIn(line)
    this.setHintByChat(this.lines.at(-1) ?? line)
    this.hintTime = Math.max(this.hintTime, entry.time)
    const before = this.unread
    if (!isOwn && entry.isNew) this.unread++
    this.#notify('newChat', { chat: line })
    // The screen of an open chat has marked the line as read by now.
    if (!before && this.unread) chatSys.incNewRed(1)
    if (this.lines.at(-1) === line) chatSys.moveTop(this)
    this.updateBfDB()
  }
  /** Sets what the list of chats shows of the last line. */
  setHintByChat({ type, text = '', fmUserId }: dataChatLine) {
    const { dataMain, appEnv } = this.chatSys
    const what = type === 'text' ? text : appEnv.cssLib.txt.chat[KINDS[type]]
    this.hint = fmUserId === dataMain.userId ? what : `${fmUserId}: ${what}`
  }

  // ------------------------------------------------------------------------------------------ what the player says

  sendText(text: string) {
    return this.resendTextChat(this.#addOwnLine({ type: 'text', text }))
  }
  /** A line keeps its `seqId`, so the server stores it once however often it is sent. */
  resendTextChat(line: dataChatLine) {
    this.chatSys.NT_SendChat(this, line)
    this.chatSys.moveTop(this)
    return line
  }
  /** `seconds` is the length of the clip. */
  sendFile(type: 'voice', file: TQZFileObj, seconds: number) {
    const _fileObj = this.chatSys.page.tqz.toJSON(file)
    return this.resendFileChat(
      this.#addOwnLine({ type, local: file.getFilePath(), _fileObj, voice_time: Math.floor(seconds) }),
    )
  }
  sendImage(type: 'photo', file: TQZFileObjImage) {
    const _fileObj = this.chatSys.page.tqz.toJSON(file)
    return this.resendImageChat(this.#addOwnLine({ type, local: file.makeThumb(SMALL, SMALL), _fileObj }))
  }
  #addOwnLine(what: Partial<LineVO> & Pick<LineVO, 'type'>) {
    const { chatSys } = this
    const time = chatSys.page.tqz.now()
    const vo = { ...what, time, sendTime: time, fm: this.users[0], seqId: chatSys.nextSeqId() }
    const line = new dataChatLine(this, vo)
    line.sending = 1
    this.#pages.append(line)
    this.setHintByChat(line)
    this.hintTime = time
    this.updateBfDB()
    this.#notify('newChat', { chat: line })
    return line
  }

  /** Uploads the clip, then sends the line. */
  resendFileChat(line: dataChatLine) {
    const { page, data, appEnv } = this.chatSys
    const file = new page.tqz.TQZFileObj(line._fileObj ?? '')
    const upload = { kind: 'wav', ...this.#uploaded(line, 'FileDone', appEnv.soundPrefix, '.wav') } as const
    this.#start(line)
    data.tcpFile.sendFile(Object.assign(file, upload))
    return line
  }
  /** Uploads the picture, then sends the line. */
  resendImageChat(line: dataChatLine) {
    const { page, data, appEnv } = this.chatSys
    const file = new page.tqz.TQZFileObjImage(line._fileObj ?? '')
    const scale = SMALL / Math.max(1, Math.min(file.getW(), file.getH()))
    const [w, h] = [Math.floor(file.getW() * scale), Math.floor(file.getH() * scale)]
    const upload = {
      kind: 'cht',
      sizes: [{ tag: '_128', w, h }],
      ...this.#uploaded(line, 'ResizeDone', appEnv.photoPrefix, '_128.jpg'),
    } as const
    this.#start(line)
    data.tcpImage.sendImage(Object.assign(file, upload))
    return line
  }
  #start(line: dataChatLine) {
    line.start(this.chatSys.page.tqz.now())
    this.chatSys.moveTop(this)
  }
  #uploaded(line: dataChatLine, done: UploadReport[0], prefix: string, ending: string) {
    const func = (...[result, name]: UploadReport) => {
      // An earlier try may have got through meanwhile.
      if (!line.sending) return
      if (result === 'NTError') line.end(1)
      if (result !== done) return
      // The sender's chat bubble uses the local file and need not download it.
      this.chatSys.page.tqz.FileCache.put(line.local ?? '', `${prefix}${name}${ending}`)
      line.obj = String(name)
      line.save()
      this.chatSys.NT_SendChat(this, line)
    }
    return { func, funcObj: this }
  }
}
