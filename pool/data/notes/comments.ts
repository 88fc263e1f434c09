import type { Callback } from '#host/types.ts'
import { CODE } from '#protocol/message.ts'
import type { notes } from '#protocol/notes.ts'
import type { Comment, Note } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Question, Refusal } from '../../nt/messages.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import type { NoteTopics } from './topics.ts'

/** How an action ended: with the server's reply, or with a refusal when none has come. */
export type Acted = Callback<object, [event: 'DONE' | 'NTError', reply: Answer<UserMessages['PostNote']>]>
type Fetched<N extends keyof typeof notes> = Callback<object, [reply: Answer<UserMessages[N]>]>

/** Number of comments that a reload fetches. */
export const FIRST_PAGE = 5

/** The half of `dataNote` that keeps the comments and likes of one note, the current one. */
export abstract class NoteComments extends dataViewHub<NoteTopics> {
  noteId = ''
  /** Comments on the current note, the newest first. */
  cmnts: Comment[] = []
  /** Time of the oldest loaded comment, from which the next page continues. */
  cmntTime = 0
  /** Time of the newest comment by another user, as of the last reload. */
  newCmntTime = 0
  isLaudNTLoading: 0 | 1 = 0
  #isCmntLoading = false
  /** Lists that were asked for again while they were being fetched. */
  readonly #due = new Set<'comments' | 'likes'>()

  constructor(readonly data: AppData) {
    super(data.page)
  }
  /** All records of a note: it may be in several lists, and each reload brings a new record. */
  abstract recordsOf(noteId: string): Note[]

  /** What callers get as a refusal when no reply has come. */
  get offlineReply(): Refusal {
    return { code: CODE.serverError, info: this.data.appEnv.cssLib.txt.error.没有连接 }
  }
  /** Sends a change. `ended` gets the outcome, and `replied` is called afterwards if the server has replied. */
  protected act<N extends keyof typeof notes>(
    msg: N,
    fields: Question<N>,
    seconds: number,
    ended: (event: 'DONE' | 'NTError', reply: Answer<UserMessages[N]>) => unknown,
    replied?: () => void,
  ) {
    const then = (reply: Answer<UserMessages[N]> | null) => {
      ended(reply ? 'DONE' : 'NTError', reply ?? this.offlineReply)
      if (reply) replied?.()
    }
    this.data.main.ask(msg, fields, seconds, then, this)
  }

  // ------------------------------------------------------------------------------------------------------ comments

  /** Fetches the newest comments, or does so once the present request has ended. */
  reloadCmnt() {
    this.#due.add('comments')
    if (this.#isCmntLoading) return
    this.#due.delete('comments')
    this.notifyHubedView('CmntList', 'ReloadStart', {})
    this.#getComments(FIRST_PAGE, 0, list => {
      if (!list) {
        this.notifyHubedView('CmntList', 'ReloadError', {})
        return
      }
      const fresh = list.find(
        ({ userId, time }) => userId !== this.data.main.userId && time > this.newCmntTime,
      )
      this.cmnts = list
      this.newCmntTime = fresh?.time ?? this.newCmntTime
      this.notifyHubedView('CmntList', 'Reload', (fresh ?? list.at(-1))?.userId)
    })
  }
  /** Uncalled. */
  loadMoreCmnt(num: number) {
    if (this.#isCmntLoading) return
    this.#getComments(num, this.cmntTime, list => {
      this.cmnts.push(...(list ?? []))
      if (!list) this.notifyHubedView('CmntList', 'NTError', undefined)
      else if (list.length) this.notifyHubedView('CmntList', 'Append', { list })
    })
  }
  /** `then` gets null for a failure. It is not called when another note has become the current one. */
  #getComments(num: number, maxTime: number, then: (list: Comment[] | null) => void) {
    const { noteId } = this
    this.#isCmntLoading = true
    const got: Fetched<'GetComment'> = reply => {
      const list = reply.code === 0 ? [...reply.comments] : null
      this.#isCmntLoading = false
      if (noteId === this.noteId) {
        this.cmntTime = list?.at(-1)?.time ?? this.cmntTime
        then(list)
      }
      if (this.#due.has('comments')) this.reloadCmnt()
    }
    this.NT_GetComment(num, maxTime, got, this)
  }
  NT_GetComment(num: number, maxTime: number, func: Fetched<'GetComment'>, obj: object) {
    const fields = { num, maxTime, time: 0, noteId: this.noteId }
    this.act('GetComment', fields, 10, (_, reply) => func.call(obj, reply))
  }

  NT_Comment(comment: { text: string; to?: string }, func: Acted, obj: object) {
    const { noteId } = this
    const ended = this.#counting(noteId, 1, func, obj)
    this.act('Comment', { ...comment, noteId }, 10, ended, () => this.reloadCmnt())
  }
  delCmnt(comment: Comment, func: Acted = () => {}, obj: object = this) {
    this.notifyHubedView('CmntList', 'DelStart', {})
    this.NT_DelComment(comment, func, obj)
  }
  NT_DelComment(cmntvo: Comment, func: Acted, obj: object) {
    const { noteId } = this
    const ended = this.#counting(noteId, -1, func, obj)
    this.act('DelComment', { cmntvo, noteId }, 5, ended, () => this.reloadCmnt())
  }
  #counting(noteId: string, step: 1 | -1, func: Acted, obj: object) {
    return (...[event, reply]: Parameters<Acted>) => {
      if (reply.code === 0) this.resetNoteCmntNum(noteId, step)
      func.call(obj, event, reply)
    }
  }
  resetNoteCmntNum(noteId: string, step: 1 | -1) {
    for (const note of this.recordsOf(noteId)) note.cmnt = Math.max(0, note.cmnt + step)
  }

  // --------------------------------------------------------------------------------------------------------- likes

  reloadLaud() {
    const { noteId } = this
    this.#due.add('likes')
    if (this.isLaudNTLoading) return
    this.#due.delete('likes')
    this.isLaudNTLoading = 1
    this.notifyHubedView('LaudList', 'ReloadLaudStart', {})
    this.NT_GetLaud(reply => {
      this.isLaudNTLoading = 0
      if (this.#due.has('likes')) this.reloadLaud()
      else if (reply.code !== 0) this.notifyHubedView('LaudList', 'ReloadLaudError', {})
      else if (noteId === this.noteId) this.notifyHubedView('LaudList', 'ReloadLaud', reply)
    }, this)
  }
  NT_GetLaud(func: Fetched<'GetLaud'>, obj: object) {
    this.act('GetLaud', { noteId: this.noteId }, 10, (_, reply) => func.call(obj, reply))
  }
  NT_Laud(func: Acted, obj: object) {
    this.act('Laud', { noteId: this.noteId }, 5, func.bind(obj), () => this.reloadLaud())
  }
  NT_DelLaud(func: Acted, obj: object) {
    this.act('DelLaud', { noteId: this.noteId }, 5, func.bind(obj), () => this.reloadLaud())
  }
}
