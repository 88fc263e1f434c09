import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'

/** Distance beyond the edges of the view within which rows are built, so that a fast flick shows no gap. */
const OVERSCAN = 200
/** Ticks in which rows make room for a new one or close a gap. */
const SHIFT_TICKS = 10

interface RowSource<T> {
  /** Height of a row. It must be known without building the row. */
  height: number | ((entry: T) => number)
  /** Describes a row, by its entry alone: it is freed and built again when it scrolls out of view and back. */
  row(entry: T): ItemDesc
}

/**
 * A list of any length that builds only the rows in view. It takes one slot of a vertical scroll box, so ordinary rows
 * may stand before and after it. Entries are told apart by identity.
 */
export class LazyList<T> {
  #entries: readonly T[] = []
  /** Top of each row, and at the end the bottom of the last one. */
  #tops = [0]
  /** For each built row, the item that holds and moves it. */
  readonly #slots = new Map<T, Item>()
  readonly #body: Item

  constructor(
    readonly box: ScrollBox,
    readonly source: RowSource<T>,
  ) {
    this.#body = appendRow(box, { w: 'FW', h: 0 })
    const before = box.OnScroll
    box.OnScroll = () => {
      before?.call(box)
      this.update()
    }
  }

  get entries() {
    return this.#entries
  }
  /** Replaces the entries. Rows that stay are kept, and slide to their new places. A single removed row slides off. */
  setEntries(entries: readonly T[]) {
    const at = removedIndex(this.#entries, entries)
    const gap = at < 0 ? 0 : this.#top(at + 1) - this.#top(at)
    if (at >= 0) this.#slideOff(this.#entries[at])
    this.#measure(entries)
    const built = new Set(this.#slots.values())
    this.update()
    entries.forEach((entry, i) => {
      const slot = this.#slots.get(entry)
      if (!slot) return
      // A row that the gap brings into view comes from where it would have been.
      if (!built.has(slot)) {
        if (!gap || i < at) return
        slot.setPos([0, this.#top(i) + gap])
      }
      slot.requireAni(0).startAniEx([0, this.#top(i)], 1, 1, SHIFT_TICKS)
    })
  }
  #slideOff(entry: T) {
    const slot = this.#slots.get(entry)
    if (!slot) return
    this.#slots.delete(entry)
    slot.setUIEvent(0)
    const ani = slot.requireAni(0)
    ani.OnAniDone = () => this.#body.removeChild(slot)
    ani.startAniEx([-this.box.getW(), slot.getPos()[1] ?? 0], 1, 0, SHIFT_TICKS)
  }
  /**
   * Replaces the entries when rows were added at the top or have changed their height. The list's end stays in its
   * place.
   */
  growUpwards(entries: readonly T[]) {
    const { box } = this
    const fromEnd = box.getContentH() + box.pos
    this.#measure(entries)
    box.pos = Math.min(0, Math.max(fromEnd, box.getH()) - box.getContentH())
    entries.forEach((entry, i) => {
      const slot = this.#slots.get(entry)
      slot?.requireAni(0).stop()
      slot?.setPos([0, this.#top(i)])
      slot?.setH(this.#top(i + 1) - this.#top(i))
    })
    this.update()
  }
  #measure(entries: readonly T[]) {
    const { height } = this.source
    this.#entries = [...entries]
    let y = 0
    this.#tops = [0, ...entries.map(entry => (y += typeof height === 'number' ? height : height(entry)))]
    this.#body.setH(y)
  }
  /** The row of an entry, while it is built. */
  rowOf<R extends Item = Item>(entry: T): R | null {
    return (this.#slots.get(entry)?.firstChild as R | undefined) ?? null
  }
  /** Builds the entry's row anew, if it is in view. */
  redraw(entry: T) {
    const slot = this.#slots.get(entry)
    slot?.clearChildren()
    slot?.appendNewChild(this.source.row(entry))
  }

  /** Builds the rows that have come into view and frees the others. Call it when rows above the list have changed. */
  update() {
    const { box } = this
    if (this.#body.deadOut) return
    // Lays the box out, so that the body is in its place.
    box.getContentH()
    const [, boxY = 0] = box.local2Scr([0, 0])
    const [, bodyY = 0] = this.#body.local2Scr([0, 0])
    const first = this.#indexAt(boxY - bodyY - OVERSCAN)
    const shown = this.#entries.slice(first, this.#indexAt(boxY - bodyY + box.getH() + OVERSCAN) + 1)
    for (const [entry, slot] of this.#slots) {
      if (shown.includes(entry)) continue
      this.#body.removeChild(slot)
      this.#slots.delete(entry)
    }
    shown.forEach((entry, i) => {
      if (!this.#slots.has(entry)) this.#build(entry, first + i)
    })
  }
  #build(entry: T, index: number) {
    const y = this.#top(index)
    const slot = this.#body.appendNewChild({
      pos: [0, y],
      w: 'FW',
      h: this.#top(index + 1) - y,
      anis: [{ type: 'std' }],
      children: [this.source.row(entry)],
    })
    this.#slots.set(entry, slot)
  }
  #top(index: number) {
    return this.#tops[index] ?? 0
  }
  /** The last row that begins at or above `y`. */
  #indexAt(y: number) {
    let low = 0
    let high = this.#entries.length - 1
    while (low < high) {
      const middle = Math.ceil((low + high) / 2)
      if (this.#top(middle) <= y) low = middle
      else high = middle - 1
    }
    return low
  }
}

/** The index of the one entry that `now` lacks, or -1 when the lists differ in any other way. */
function removedIndex<T>(before: readonly T[], now: readonly T[]) {
  if (before.length !== now.length + 1) return -1
  const at = before.findIndex((entry, i) => entry !== now[i])
  return now.every((entry, i) => i < at || entry === before[i + 1]) ? at : -1
}

/** Adds a row to the end of a scroll box and returns it. */
export function appendRow<R extends Item = Item>(box: ScrollBox, desc: ItemDesc): R {
  const row = box.itemAt<R>(box.addItem(desc))
  if (!row) throw new Error('the list has not taken the row')
  return row
}
