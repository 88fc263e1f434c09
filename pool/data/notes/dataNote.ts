import type { Callback } from '#host/types.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { Note } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Question } from '../../nt/messages.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'
import { type Acted, NoteComments } from './comments.ts'
import type { NotePush } from './topics.ts'

/** Notes on a first page. A closed screen leaves as many in memory. */
const PAGE = 5
const USER_PAGE = 20
/** Number of notes that are stored on the device. */
const SAVED = 10
/** The feed is not fetched again within this time, ms. */
const FRESH = 3600

interface SavedNotes {
  feedTime: number
  loadTime: number
  newFeedTime: number
  openFeedTime: number
  feeds: Note[]
}

const newestFirst = (list: readonly Note[]) => list.toSorted((a, b) => b.time - a.time)

/** The feed of the player and his friends: notes with pictures, and rounds of their games. */
export class dataNote extends NoteComments {
  readonly appEnv: AppEnv
  readonly dataMain: dataMain
  db: dataStore | null = null
  loaded: 0 | 1 = 0

  /** Notes of the feed, without those in `newFeedItemArray`, which the last reload found unread. */
  feeds: Note[] = []
  newFeedItemArray: Note[] = []
  /** The newest unread note. */
  newFeedItem: Note | null = null
  /** Time of the oldest note in the feed, from which the next page continues. */
  feedTime = 0
  /** Time of the newest note that the player has seen. */
  newFeedTime = 0
  /** When the feed was last fetched, by the device's clock. */
  loadTime = 0
  /** Notes of the user whose page is open. */
  userNotes: Note[] = []
  /** Index of the first note on the user's next page. */
  startNote = 0
  /** Number of pages that are being fetched. */
  #loading = 0
  /** The feed has to be reloaded once the present request has ended. */
  #isDue = false

  constructor(data: AppData) {
    super(data)
    this.appEnv = data.appEnv
    this.dataMain = data.main
    this.dataMain.setMsgUnit('Note', this.NT_OnPushMsg, this)
    this.dataMain.addHubView('Login', this)
  }
  OnDataHubNotify(event: HubEvent<dataMain, 'Login'>) {
    if (event !== 'LoginDone') return
    if (this.loaded) this.reloadFeed()
    else this.load()
  }
  NT_OnPushMsg(push: NotePush) {
    if (push.msg !== 'Update') this.notifyHubedView('CmntList', push.msg, push)
    // A comment or a like changes the counts of its note.
    this.reloadFeed()
  }
  /** 1 while a page is being fetched. There is never more than one request at a time. */
  get isNTLoading(): 0 | 1 {
    return this.#loading ? 1 : 0
  }
  /** The feed as it is shown: unread and earlier notes together, the newest first. */
  get wholeFeed() {
    return newestFirst([...this.newFeedItemArray, ...this.feeds])
  }
  recordsOf(noteId: string) {
    return [...this.newFeedItemArray, ...this.feeds, ...this.userNotes].filter(({ _id }) => _id === noteId)
  }

  // ------------------------------------------------------------------------------------------------ on the device

  /** Reads the feed from the device. Called once it is known who the player is. */
  load<T extends object>(func?: Callback<T>, obj?: T) {
    const { dataMain, page, appEnv } = this
    if (!this.loaded && dataMain.userId && dataMain.isLogin()) {
      this.db = new dataStore(page, `AD${dataMain.userId}/note`)
      const {
        feeds = [],
        feedTime = 0,
        loadTime = 0,
        newFeedTime = 0,
      } = this.db.read<SavedNotes>('sys') ?? {}
      Object.assign(this, { feeds, feedTime, loadTime, newFeedTime })
      this.loaded = 1
      const age = page.tqz.now() - loadTime
      if (dataMain.loginOK && (age < 0 || age > FRESH)) this.reloadFeed()
    }
    if (func && obj) appEnv.form.setFrameout(0, func, obj)
  }
  save() {
    const { feedTime, loadTime, newFeedTime, feeds } = this
    this.db?.write('sys', { feedTime, loadTime, newFeedTime, openFeedTime: 0, feeds: feeds.slice(0, SAVED) })
  }

  // ------------------------------------------------------------------------------------------------------ the feed

  /** Fetches the newest notes, or does so once the present request has ended. */
  reloadFeed() {
    this.#isDue = true
    if (this.isNTLoading) return
    this.#isDue = false
    this.notifyHubedView('FeedList', 'ReloadStart', {})
    this.#getPage('GetFeed', { num: PAGE, maxTime: 0, time: 0 }, reply => {
      if (reply.code !== 0) {
        this.notifyHubedView('FeedList', 'ReloadError', {})
        return
      }
      this.#takeFeed(newestFirst(reply.feeds))
      this.notifyHubedView('FeedList', 'Reload', {})
      this.loadTime = this.page.tqz.now()
      this.save()
    })
  }
  #takeFeed(list: Note[]) {
    const { userId } = this.dataMain
    const isUnread = (note: Note) => note.userId !== userId && note.time > this.newFeedTime
    const oldest = list.at(-1)?.time ?? 0
    // Older notes that the player has loaded stay in the list, as long as the new page reaches down to them.
    const held = this.wholeFeed
    const joins = held.length > PAGE && list.length === PAGE && held.some(({ time }) => time >= oldest)
    const older = joins ? held.filter(({ time }) => time < oldest) : []
    this.newFeedItemArray = list.filter(isUnread)
    this.newFeedItem = this.newFeedItemArray[0] ?? null
    this.feeds = [...list.filter(note => !isUnread(note)), ...older]
    this.feedTime = older.at(-1)?.time ?? oldest
    if (this.newFeedItem) this.notifyHubedView('FeedEntry', 'NewFeed', this.newFeedItem.userId)
  }
  loadMoreFeed(num: number) {
    if (this.isNTLoading) return
    this.#getPage('GetFeed', { num, maxTime: this.feedTime, time: 0 }, reply => {
      if (reply.code !== 0) {
        this.notifyHubedView('FeedList', 'ReloadError', {})
        return
      }
      const list = newestFirst(reply.feeds)
      const oldest = list.at(-1)
      if (!oldest) return
      this.feeds.push(...list)
      this.feedTime = oldest.time
      this.notifyHubedView('FeedList', 'Append', { list })
    })
  }
  /** Called when the feed's screen has closed: keeps one page in memory. */
  uiCloseFeeds() {
    const lastKept = this.feeds[PAGE - 1]
    if (!lastKept || this.feeds.length <= PAGE) return
    this.feeds.length = PAGE
    this.feedTime = lastKept.time
  }
  /** Called when the player looks at the feed. */
  openNoteList() {
    if (this.newFeedItem) this.newFeedTime = this.newFeedItem.time
    this.notifyHubedView('FeedEntry', 'OpenNoteList', {})
    this.save()
  }

  /** Fetches a page of notes. `then` is always called, with a refusal when no reply has come. */
  #getPage<N extends 'GetFeed' | 'GetUserNotes'>(
    msg: N,
    fields: Question<N>,
    then: (reply: Answer<UserMessages[N]>) => void,
  ) {
    this.#loading++
    this.dataMain.ask(
      msg,
      fields,
      20,
      reply => {
        this.#loading--
        then(reply ?? this.offlineReply)
        if (this.#isDue) this.reloadFeed()
      },
      this,
    )
  }

  // ---------------------------------------------------------------------------------------------- notes of one user

  reloadUserNotes(userId: string) {
    this.startNote = 0
    this.#getUserNotes(userId, USER_PAGE, notes => {
      this.userNotes = notes
      this.notifyHubedView(`Notes_${userId}`, 'Reload', { list: notes })
    })
  }
  loadUserMoreNotes(userId: string, num: number) {
    if (this.isNTLoading) return
    this.#getUserNotes(userId, num, notes => {
      // New notes may have shifted the pages, so that some notes come twice.
      const oldest = this.userNotes.at(-1)?.time ?? Number.POSITIVE_INFINITY
      const list = notes.filter(({ time }) => time < oldest)
      if (!notes.length) return
      this.userNotes.push(...list)
      this.notifyHubedView(`Notes_${userId}`, 'Append', { list })
    })
  }
  #getUserNotes(targetId: string, num: number, then: (notes: Note[]) => void) {
    this.#getPage('GetUserNotes', { targetId, start: this.startNote, num }, reply => {
      if (reply.code !== 0) {
        this.notifyHubedView(`Notes_${targetId}`, 'ReloadError', { info: reply.info })
        return
      }
      const list = newestFirst(reply.notes)
      this.startNote += list.length
      then(list)
    })
  }

  // -------------------------------------------------------------------------------------------- writing and deleting

  NT_PostNote(note: { text: string; pic?: string[] }, func: Acted, obj: object) {
    this.#post({ ...note, type: 'note' }, func, obj)
  }
  /** Shares a round of a game. */
  NT_PostGameNote(note: Omit<RequestOf<UserMessages['PostNote']>, 'type' | 'pic'>, func: Acted, obj: object) {
    this.#post({ ...note, type: 'game' }, func, obj)
  }
  #post(note: RequestOf<UserMessages['PostNote']>, func: Acted, obj: object) {
    this.act('PostNote', note, 10, func.bind(obj), () => this.reloadFeed())
  }
  NT_DelFeed<T extends object>(
    { _id: feedId }: Note,
    func: Callback<T, [reply: Answer<UserMessages['DelNote']>]>,
    obj: T,
  ) {
    this.dataMain.ask(
      'DelNote',
      { feedId },
      5,
      reply => {
        func.call(obj, reply ?? this.offlineReply)
        if (!reply) return
        if (reply.code === 0) this.#drop(feedId)
        this.notifyHubedView('FeedList', 'Del', { feedId })
        this.notifyHubedView(`Notes_${this.dataMain.userId}`, 'Del', { feedId })
        this.reloadFeed()
      },
      this,
    )
  }
  #drop(noteId: string) {
    const others = (list: Note[]) => list.filter(({ _id }) => _id !== noteId)
    const userNotes = others(this.userNotes)
    this.startNote -= this.userNotes.length - userNotes.length
    this.userNotes = userNotes
    this.feeds = others(this.feeds)
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    note: dataNote
  }
}
export const atStart = dataObject('note', {
  after: ['chats'],
  create: data => new dataNote(data),
})
