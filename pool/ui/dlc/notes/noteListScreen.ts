import type { Item } from '#host/hud/types.ts'
import type { Note } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { GOLD } from '../../css/style.ts'
import { uiPadFrmNode } from '../../frames/uiPadFrmNode.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { appendRow, LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { sceneRow, textLine } from '../../lists/rowParts.ts'
import { NoteLines } from './noteLine.ts'
import { PullHeader } from './pullHeader.ts'

/** Number of notes that "Load more" asks for. */
const MORE = 5
const MORE_H = 96

/** A list of notes with pull to refresh and "Load more". Subclasses say where the notes come from. */
export abstract class NoteListScreen extends uiPadUIPage {
  /** What the player is waiting for. Lists are also reloaded without him, and then a failure shows no message. */
  #waitsFor: 'reload' | 'more' | null = null
  #isBusy = false
  /** The note whose comments were opened last. */
  #openedId = ''
  readonly #showsDistance: boolean
  readonly #header: PullHeader
  readonly #rows: LazyList<Note>
  readonly #more: Item
  protected readonly state: ListState

  constructor(appEnv: AppEnv, showsDistance: boolean) {
    super(appEnv)
    const { css, listBox } = this
    const lines = new NoteLines(appEnv, { showsDistance, maxHeight: 800 })
    this.#showsDistance = showsDistance
    this.#header = new PullHeader(css, listBox, () => this.#pulled())
    this.state = new ListState(css, listBox)
    this.#rows = new LazyList(listBox, {
      height: note => lines.height(note),
      row: note => lines.row(note, { open: () => this.onComment(note) }),
    })
    const text = textLine('', [0, MORE_H / 2], 'FW', this.txt.点击加载更多, {
      size: 30,
      color: GOLD,
      align: 1,
    })
    const more = sceneRow(MORE_H, [text], () => this.loadMore())
    this.#more = appendRow(listBox, { ...more, id: 'BtnMore', display: 0 })
  }
  protected abstract notes(): readonly Note[]
  protected abstract askReload(): void
  protected abstract askMore(count: number): void

  protected _createUI() {
    return this.newPage({ title: this.txt.uiMainDock.好友情报, onAdd: () => this.newNote() })
  }
  protected get dataNote() {
    return this.appEnv.data.note
  }
  override _OnFrmUnhide() {
    // The counts of this note may have changed.
    for (const note of this.#rows.entries) if (note._id === this.#openedId) this.#rows.redraw(note)
  }
  override _OnFrmClosed() {
    this.#endWait()
    this.dataNote.uiCloseFeeds()
    super._OnFrmClosed()
  }

  updateList() {
    const notes = this.notes()
    if (notes.length) this.state.hide()
    else this.state.empty(this.txt.note.还没有情报, 'feeds')
    this.#more.setDisplay(notes.length >= MORE)
    this.#rows.setEntries(notes)
  }
  protected refresh() {
    this.#waitsFor = 'reload'
    this.#header.setState('refreshing')
    this.askReload()
  }
  #pulled() {
    this.refresh()
    // Without a connection the reload has failed by now.
    if (this.#waitsFor) this.showWait()
  }
  /** Shows the busy dialog until the list has news. */
  protected showWait() {
    this.#isBusy = true
    this.appEnv.busy(this.txt.正在加载)
  }
  #endWait() {
    if (this.#isBusy) this.appEnv.endBusy()
    this.#isBusy = false
  }
  /** Asks for older notes. The button is hidden meanwhile, and stays so when there are no more. */
  loadMore() {
    if (this.dataNote.isNTLoading) return
    this.#waitsFor = 'more'
    this.#more.setDisplay(0)
    this.askMore(MORE)
  }
  /** Called when a request has ended. `failure` is the message for one that has failed. */
  protected loaded(failure?: string) {
    this.#endWait()
    if (failure && this.#waitsFor && this.isUIOnTop()) this.appEnv.inform(failure)
    this.#waitsFor = null
    this.#header.setState('resting')
    this.updateList()
  }

  newNote() {
    this.appEnv.showUI('ui', 'uiPostNote', uiPadFrmStack)
  }
  onComment(note: Note) {
    this.#openedId = note._id
    this.appEnv.showUI('ui', 'uiComments', uiPadFrmNode, { note, showsDistance: this.#showsDistance })
  }
}
