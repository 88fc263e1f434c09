/*
 * Shows a note above its likes and comments, and lets the player like, answer and delete. The
 * constructor draws the note at once from the record it was given, then subscribes and asks for
 * both lists. Taps only send requests; likes and comments change on the page when the data
 * announces a reloaded list. That notice rebuilds the rows and writes the new counts into the
 * records of the note, which the list screens share.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { type Acted, FIRST_PAGE } from '#pool/data/notes/comments.ts'
import type { dataNote } from '#pool/data/notes/dataNote.ts'
import type { Comment, Note } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { tableBackdrop } from '../../css/bars.ts'
import { MID } from '../../css/layers.ts'
import { BLACK, UI } from '../../css/style.ts'
import { showMenu } from '../../forms/pickers.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { appendRow, LazyList } from '../../lists/lazyList.ts'
import { CommentInput } from './commentInput.ts'
import { boxNoteCmtLine } from './commentLine.ts'
import { NoteLines } from './noteLine.ts'
import { userButton } from './userParts.ts'

interface CommentsVO {
  note: Note
  showsDistance: boolean
}

const LIKER = 64
const LIKER_PITCH = 78
const LIKERS_X = 148

/** The icon in the left margin of the likes or the comments. */
const marginIcon = (image: string, y: number): ItemDesc => ({
  type: 'icon',
  pos: [58, y],
  w: 36,
  h: 36,
  ...MID,
  obj: { type: 'image', spl: UI, image },
})

/** One note with its likes and its newest comments. */
class uiComments extends uiPadUIPage {
  readonly note: Note
  isLaud = false
  /** Id of the player to whom the next comment replies. */
  toId: string | undefined
  readonly #dataNote = this.appEnv.data.note
  readonly #lines: NoteLines
  /**
   * These fields append to the list as they are initialised, so their order is the order on the
   * page: note, likes, then comments.
   */
  readonly #noteRow = appendRow(this.listBox, { w: 'FW', h: 0 })
  /** The likes. Each entry of the list is one row of pictures. */
  readonly #likers = new LazyList<readonly string[]>(this.listBox, {
    height: LIKER_PITCH + 10,
    row: ids => this.#likerRow(ids),
  })
  /**
   * Taken once, as the number of rows above the comments. Nothing may be inserted above later, or
   * `updateList` would remove the wrong rows.
   */
  readonly #firstComment = this.listBox.getItemNum()
  readonly #input = new CommentInput(this.css, this.uiBox, this.listBox, text => this.sendText(text))

  constructor(appEnv: AppEnv, { note, showsDistance }: CommentsVO) {
    super(appEnv)
    const data = this.#dataNote
    this.note = note
    this.#lines = new NoteLines(appEnv, { showsDistance })
    // On this page the button opens the menu for deleting the note, so it is displayed for the
    // note's author alone.
    this.uiBox.requireItem('BtnAdd').setDisplay(this.#isMine(note))
    this.#showNote()
    data.addHubView('CmntList', this, this.OnComments)
    data.addHubView('LaudList', this, (event, reply) => event === 'ReloadLaud' && this.updateLaudList(reply))
    // Neither reload call takes an id, so the data must be told the note beforehand.
    data.noteId = note._id
    data.reloadLaud()
    data.reloadCmnt()
  }
  protected _createUI() {
    const box = this.newPage({ title: this.txt.note.评论, onAdd: () => this.showMenu() })
    // This frame is opaque, so it shows its own copy of the table.
    const table: ItemDesc = {
      type: 'icon',
      w: 'FW',
      h: 'FH',
      obj: {
        type: 'smart',
        layers: [
          { type: 'box', color: BLACK },
          { ...tableBackdrop(1), color: [0.5, 0.5, 0.5, 1] },
        ],
      },
    }
    // The table goes in as the first child so that it lies behind the rest of the page.
    if (box.firstChild) box.insertBefore(table, box.firstChild)
    return box
  }
  /**
   * The data outlives the screen. Emptying the comments keeps them from turning up under the next
   * note, and removing the two views stops later notices from redrawing a closed page.
   */
  override _OnFrmClosed() {
    const data = this.#dataNote
    data.cmnts = []
    data.removeHubView('CmntList', this)
    data.removeHubView('LaudList', this)
    super._OnFrmClosed()
  }
  #isMine({ userId }: Note | Comment) {
    return userId === this.appEnv.data.main.userId
  }
  /**
   * Stays silent on success, since the reloaded list then shows the result, and also once the
   * screen has been closed.
   */
  readonly #tellFailure: Acted = (_, reply) => {
    if (reply.code !== 0 && !this.deadOut) this.appEnv.inform(reply.info)
  }

  /**
   * Builds the row anew each time. `isLaud` is copied into the actions here, so it must be up to
   * date before the call.
   */
  #showNote() {
    const actions = { isLaud: this.isLaud, onLaud: () => this.onLaud(), onCmt: () => this.#input.open() }
    this.#noteRow.clearChildren()
    this.#noteRow.setH(this.#lines.height(this.note))
    this.#noteRow.appendNewChild(this.#lines.row(this.note, actions))
  }
  #setCounts(counts: Partial<Pick<Note, 'cmnt' | 'laudnum'>>) {
    // The same note may be held as separate objects by the feeds. Updating them all lets a list
    // show the right counts when it redraws the note after this page closes.
    for (const record of [this.note, ...this.#dataNote.recordsOf(this.note._id)])
      Object.assign(record, counts)
    this.#showNote()
  }
  showMenu() {
    showMenu(this, [[this.txt.note.删除情报, () => this.#deleteNote()]])
  }
  #deleteNote() {
    const { appEnv } = this
    const { tips, error } = this.txt
    appEnv.busy(tips.正在删除情报)
    this.#dataNote.NT_DelFeed(
      this.note,
      reply => {
        // The busy dialog ends before either outcome. The page closes only after a successful
        // deletion; otherwise the note stays open beneath the message.
        appEnv.endBusy()
        if (reply.code === 0) this.closeUI()
        else appEnv.tell(error.删除情报失败, error.删除情报错误(reply.code, reply.info))
      },
      this,
    )
  }

  // --------------------------------------------------------------------------------------------------------- likes

  onLaud() {
    // `isLaud` changes only when the reloaded likes arrive, so a second tap before that repeats
    // the same request.
    if (this.isLaud) this.#dataNote.NT_DelLaud(this.#tellFailure, this)
    else this.#dataNote.NT_Laud(this.#tellFailure, this)
  }
  updateLaudList({ laud }: { laud: readonly string[] }) {
    // On a screen 750 wide, (750 - 148 + 32) / 78 gives 8 per row, the last at x = 148 + 7 * 78 =
    // 694. Twenty likes then make three rows of 8, 8 and 4; no likes make no row.
    const perRow = Math.floor((this.css.scrW - LIKERS_X + LIKER / 2) / LIKER_PITCH)
    const rows = Math.ceil(laud.length / perRow)
    // Must precede `#setCounts`, which redraws the like button from this value.
    this.isLaud = laud.some(id => id === this.appEnv.data.main.userId)
    this.#setCounts({ laudnum: laud.length })
    this.#likers.setEntries(Array.from({ length: rows }, (_, i) => laud.slice(i * perRow, (i + 1) * perRow)))
  }
  #likerRow(ids: readonly string[]): ItemDesc {
    const { appEnv } = this
    const y = LIKER_PITCH / 2 + 10
    const pictures = ids.map((id, i) =>
      userButton(appEnv, [LIKERS_X + i * LIKER_PITCH, y], LIKER, appEnv.data.users.getUserInfo(id)),
    )
    // Compares the arrays by identity, not by content, so the list must hand back the very slices
    // it was given. Only the first row carries the icon.
    const isFirst = ids === this.#likers.entries[0]
    return { w: 'FW', h: 'FH', children: isFirst ? [marginIcon('ui_icon_sof_g1', y), ...pictures] : pictures }
  }

  // ------------------------------------------------------------------------------------------------------ comments

  OnComments(...[event]: HubNotice<dataNote, 'CmntList'>) {
    // Other notices, such as 'NewComment', leave the rows as they are.
    if (event === 'Reload') this.updateList()
  }
  updateList() {
    const { listBox, note } = this
    const { cmnts } = this.#dataNote
    // The index stays the same because the rows below move up after each removal.
    while (listBox.getItemNum() > this.#firstComment) listBox.removeItem(this.#firstComment)
    for (const comment of cmnts) {
      // The author of the note may delete any comment on it, other players just their own. Without
      // `remove` the row does not slide.
      const mayDelete = this.#isMine(note) || this.#isMine(comment)
      const remove = mayDelete ? () => this.#delete(comment) : undefined
      listBox.addItem(boxNoteCmtLine(this.appEnv, comment, () => this.onCmntLine(comment), remove))
    }
    // Marks the topmost comment only, level with its author's picture at y 52. With no comments
    // there is no row, and nothing is added.
    listBox.itemAt(this.#firstComment)?.firstChild?.appendNewChild(marginIcon('ui_icon_sof_c1', 52))
    // Others may have commented since the note was fetched.
    const { cmnt } = this.#dataNote.recordsOf(note._id)[0] ?? note
    // A list shorter than a page is complete, so its length is exact, even if the record says
    // more. A full page may be just the beginning: if it held 20 comments, a recorded 35 would
    // stay 35, but a recorded 12 would become 20.
    this.#setCounts({ cmnt: cmnts.length < FIRST_PAGE ? cmnts.length : Math.max(cmnt, cmnts.length) })
  }
  #delete(comment: Comment) {
    this.#dataNote.delCmnt(comment, this.#tellFailure, this)
  }
  /** Begins a reply to this comment, or ends the one that was begun. */
  onCmntLine(comment: Comment) {
    const { note } = this.txt
    const { edit } = this.#input
    const { userName } = this.appEnv.data.users.getUserInfo(comment.userId)
    // While a reply is open, a tap on any comment ends it, so switching to another player takes
    // two taps. The player's own comment never starts a reply.
    this.toId = this.toId || this.#isMine(comment) ? undefined : comment.userId
    edit.setHint(this.toId ? note.回复x(userName) : note.评论_)
    edit.setText('')
    this.#input.open()
  }
  sendText(text: string) {
    const sent: Acted = (event, reply) => {
      // The input has already emptied its field by the time the answer comes, so this closure
      // holds the text to put back.
      if (reply.code !== 0 && !this.deadOut) this.#input.restore(text)
      this.#tellFailure.call(this, event, reply)
    }
    this.#dataNote.NT_Comment({ text, to: this.toId }, sent, this)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiComments: CommentsVO
  }
}
export default screen('uiComments', uiComments)
