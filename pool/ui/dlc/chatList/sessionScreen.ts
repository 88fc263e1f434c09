import type { ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { dataChatSsn } from '#pool/data/chats/dataChatSsn.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { boxChatSsnLine } from './rows.ts'

/** A row of the list that is not a chat. */
interface OtherLine {
  readonly hintTime: number
  row(): ItemDesc
}
type Line = dataChatSsn | OtherLine

/** A list of chats, the newest first, that follows what happens in them. */
export abstract class SessionScreen extends uiPadUIPage {
  #list: LazyList<Line> | null = null
  readonly #followed = new WeakSet<dataChatSsn>()
  #pending: Handle | null = null

  protected abstract lines(): Line[]

  /** Shows the lines anew in the next tick, once for all changes in this one. */
  refresh() {
    this.#pending ??= this.appEnv.form.setFrameout(0, this.showLines, this)
  }
  protected showLines() {
    this.#pending = null
    if (this.deadOut) return
    const lines = this.lines().sort((a, b) => b.hintTime - a.hintTime)
    this.#list ??= new LazyList(this.listBox, { height: this.css.rowChatH, row: line => this.#row(line) })
    for (const line of lines) this.#list.redraw(line)
    this.#list.setEntries(lines)
    for (const line of lines) {
      if ('row' in line || this.#followed.has(line)) continue
      this.#followed.add(line)
      line.addHubView('Entry', this, this.refresh)
    }
  }
  #row(line: Line) {
    if ('row' in line) return line.row()
    return boxChatSsnLine(this.appEnv, line, () => {
      this.appEnv.data.chats.removeSsn(line)
      this.refresh()
    })
  }
}
