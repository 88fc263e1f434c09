import { dataChatLine, type LineVO } from './dataChatLine.ts'
import type { dataChatSsn } from './dataChatSsn.ts'

/** Lines on a page of the store. */
const PAGE = 10

/**
 * The lines of a session. They are stored in pages, of which the newest ones are in memory, each as a whole.
 * Lines are sorted by server time; those without one stay where they were written.
 */
export class Pages {
  readonly lines: dataChatLine[] = []
  chatNum = 0
  /** Number of the newest page. */
  curLinePageIdx = 0
  /** The newest page that is not in memory; -1 when there is none. */
  #next = -1
  readonly #changed = new Set<number>()

  constructor(readonly ssn: dataChatSsn) {}

  open(page: number, chatNum: number) {
    this.curLinePageIdx = this.#next = Math.max(0, page)
    this.chatNum = chatNum
  }
  clear() {
    this.lines.length = 0
    this.chatNum = this.curLinePageIdx = 0
    this.#next = -1
    this.#changed.clear()
    this.#changed.add(0)
  }

  load(count: number) {
    while (this.#next >= 0 && this.lines.length < count) this.#loadPage()
  }
  #loadPage() {
    const page = this.#next
    const list = this.ssn.chatSys.db?.read<{ list: LineVO[] }>(this.#keyOf(page))?.list
    this.#next = list ? page - 1 : -1
    const lines = (list ?? []).map(vo => new dataChatLine(this.ssn, vo))
    for (const line of lines) line.saveDBSeg = page
    this.lines.unshift(...lines)
    for (const chat of lines) this.ssn.notifyHubedView('List', 'loadDBChat', { chat })
  }
  #keyOf(page: number) {
    return `${this.ssn.dbListName}_${page}`
  }

  append(line: dataChatLine) {
    this.load(1)
    const { lines } = this
    if (lines.at(-PAGE)?.saveDBSeg === this.curLinePageIdx) this.curLinePageIdx++
    line.saveDBSeg = this.curLinePageIdx
    lines.push(line)
    this.chatNum++
    this.change(line)
  }
  change(line: dataChatLine) {
    if (this.lines.includes(line)) this.#changed.add(line.saveDBSeg)
  }
  remove(line: dataChatLine) {
    const index = this.lines.indexOf(line)
    if (index < 0) return false
    this.change(line)
    this.lines.splice(index, 1)
    this.chatNum--
    return true
  }
  write() {
    for (const page of this.#changed) {
      const list = this.lines.filter(line => line.saveDBSeg === page).map(line => line.getLineVO())
      this.ssn.chatSys.db?.write(this.#keyOf(page), { list })
    }
    this.#changed.clear()
  }
  /** Drops older pages from memory, except those with lines that are being sent. */
  trim() {
    const first = Math.min(
      this.curLinePageIdx,
      ...this.lines.filter(({ sending }) => sending).map(({ saveDBSeg }) => saveDBSeg),
    )
    if (first - 1 <= this.#next) return
    const kept = this.lines.findIndex(({ saveDBSeg }) => saveDBSeg >= first)
    this.write()
    this.lines.splice(0, kept < 0 ? this.lines.length : kept)
    this.#next = first - 1
  }

  /**
   * Finds the player's line with that id, loading older pages if needed. The id begins with the time of its device's
   * log, so the search stops at lines of that time.
   */
  findSent(seqId: string): dataChatLine | undefined {
    const since = Number.parseInt(seqId, 10)
    const isBefore = (line?: dataChatLine) => line && !line.sendTime && line.time <= since
    for (;;) {
      const found = this.lines.findLast(line => line.seqId === seqId)
      if (found || this.#next < 0 || isBefore(this.lines[0])) return found
      this.#loadPage()
    }
  }

  /** Moves a line that has just got its server time to its sorted position. */
  sortIn(line: dataChatLine) {
    const isLater = (other?: dataChatLine) => other && !other.sendTime && other.time > line.time
    while (this.#next >= 0 && isLater(this.lines[0])) this.#loadPage()
    const { lines } = this
    const from = lines.indexOf(line)
    const earlier = lines.findLastIndex(other => !other.sendTime && other.time < line.time)
    const later = lines.findIndex(isLater)
    const to = earlier > from ? earlier : later >= 0 && later < from ? later : from
    if (to === from) return
    const [first, last] = from < to ? [from, to] : [to, from]
    const places = lines.slice(first, last + 1).map(({ saveDBSeg }) => saveDBSeg)
    lines.splice(from, 1)
    lines.splice(to, 0, line)
    places.forEach((page, i) => {
      lines[first + i]!.saveDBSeg = page
      this.#changed.add(page)
    })
  }
}
