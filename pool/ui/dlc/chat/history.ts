import type { ScrollBox } from '#host/hud/types.ts'
import type { dataChatLine } from '#pool/data/chats/dataChatLine.ts'
import { MINUTE } from '#pool/data/time.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { PullHeader } from '../notes/pullHeader.ts'
import { type Content, lineRow, noticeRow, type Row, textContent } from './bubble.ts'
import { gameInfoContent, giftContent, inviteContent } from './gameLines.ts'
import { pictureContent, voiceContent } from './mediaLines.ts'
import type { uiChat } from './uiChat.ts'

/** Number of lines that are shown at first, and that each pull adds. */
const PAGE = 20
/** Lines further apart than this get a time tag. */
const TAG_GAP = 5 * MINUTE
/** Height of the older lines that comes into view after a pull. */
const REVEAL = 200

/** The lines of a chat with their time tags, the newest last. Only those in view are built. */
export class ChatHistory {
  readonly #list: LazyList<Row>
  readonly #header: PullHeader
  #rows: Row[] = []
  readonly #rowOf = new Map<dataChatLine, Row>()
  /** Rows that tell why the server has refused a line. They go when the line is sent again. */
  readonly #refusals = new Map<dataChatLine, Row>()
  /** Width over height of the pictures that have loaded. */
  readonly #aspects = new Map<dataChatLine, number>()
  /** Time of the newest time tag; `#curOldTime` is that of the oldest. */
  #curTime = 0
  #curOldTime = 0

  constructor(
    readonly ui: uiChat,
    readonly box: ScrollBox,
  ) {
    const { appEnv, chatSsn } = ui
    const texts = { release: '松开开始加载', resting: '下拉加载更多' } as const
    this.#header = new PullHeader(appEnv.cssLib, box, () => this.loadMoreLines(), texts)
    this.#list = new LazyList(box, { height: row => row.h, row: row => row.build() })
    for (const line of chatSsn.lines.slice(-PAGE)) this.#append(line)
    this.#header.isOn = this.#rowOf.size < chatSsn.chatNum
    this.#list.setEntries(this.#rows)
    this.showLast(1)
  }

  /** Uncalled. */
  get lines() {
    return [...this.#rowOf.keys()]
  }
  /** The row of a line, while it is in view. Uncalled. */
  itemOf(line: dataChatLine) {
    const row = this.#rowOf.get(line)
    return row ? this.#list.rowOf(row) : null
  }
  showLast(now: 0 | 1) {
    this.box.setShowPos(-this.box.getContentH(), now)
    this.#list.update()
  }

  addChatLine(line: dataChatLine) {
    this.#append(line)
    this.#showAppended()
  }
  addRefusal(line: dataChatLine, text: string) {
    const row = noticeRow(this.ui.appEnv, 'Info', text)
    this.#refusals.set(line, row)
    this.#rows.push(row)
    this.#showAppended()
  }
  delOneChat(line: dataChatLine) {
    this.#remove(this.#rowOf, line)
    this.#remove(this.#refusals, line)
  }
  #remove(rows: Map<dataChatLine, Row>, line: dataChatLine) {
    const gone = rows.get(line)
    if (!gone) return
    rows.delete(line)
    this.#rows = this.#rows.filter(row => row !== gone)
    this.#list.setEntries(this.#rows)
  }
  /** Measures and builds a line anew. The rows below it stay where they are. */
  redraw(line: dataChatLine) {
    const row = this.#rowOf.get(line)
    if (!row || this.ui.deadOut) return
    if (!line.sendError) this.#remove(this.#refusals, line)
    const { h } = row
    Object.assign(row, this.#measure(line))
    if (row.h !== h) this.#list.growUpwards(this.#rows)
    this.#list.redraw(row)
    if (row.h !== h && row === this.#rows.at(-1)) this.showLast(0)
  }

  loadMoreLines() {
    const { chatSsn } = this.ui
    const unshown = () => chatSsn.lines.filter(line => !this.#rowOf.has(line))
    let older = unshown()
    if (older.length > PAGE) older = older.slice(-PAGE)
    else {
      chatSsn.loadChatsFmDB(chatSsn.lines.length + PAGE)
      older = unshown()
    }
    for (const line of older.reverse()) {
      if (this.#curOldTime - line.time > TAG_GAP) {
        this.#curOldTime = line.time
        this.#rows.unshift(this.#timeTag(line))
      }
      this.#rows.unshift(this.#add(line))
    }
    this.#header.setState('resting')
    this.#header.isOn = older.length > 0 && this.#rowOf.size < chatSsn.chatNum
    this.#list.growUpwards(this.#rows)
    this.box.setShowPos(this.box.pos + REVEAL, 0)
  }

  #append(line: dataChatLine) {
    if (line.time - this.#curTime > TAG_GAP) {
      this.#curTime = line.time
      this.#curOldTime ||= line.time
      this.#rows.push(this.#timeTag(line))
    }
    this.#rows.push(this.#add(line))
  }
  #showAppended() {
    this.#list.setEntries(this.#rows)
    this.showLast(0)
  }
  #timeTag({ time }: dataChatLine) {
    const { appEnv } = this.ui
    return noticeRow(appEnv, 'TimeTag', appEnv.getTimeText(time))
  }
  #add(line: dataChatLine) {
    const row = this.#measure(line)
    this.#rowOf.set(line, row)
    if (line.sending || line.sendError) line.addHubView('Line', this.ui, () => this.redraw(line))
    return row
  }
  #measure(line: dataChatLine) {
    const { ui } = this
    const said = { ui, line, isOwn: line.fmUserId === ui.appEnv.data.main.userId }
    const measured = (aspect: number) => {
      if (this.#aspects.has(line)) return
      this.#aspects.set(line, aspect)
      // Waits for the next tick, as the redraw frees the picture that calls this.
      ui.appEnv.form.setFrameout(0, () => this.redraw(line), ui)
    }
    const contents: Record<dataChatLine['type'], () => Content> = {
      text: () => textContent(said),
      photo: () => pictureContent(said, this.#aspects.get(line) ?? 1, measured),
      voice: () => voiceContent(said),
      game: () => (line.gameMsg === 'Invite' ? inviteContent(said) : gameInfoContent(said)),
      gift: () => giftContent(said),
    }
    return lineRow(said, contents[line.type]())
  }
}
