/*
 * Turns the calls of scripts into operations on the `ListItem` behind the object and keeps no
 * state of its own. Rows go in and out as api objects or descriptions and are unwrapped with
 * `itemOf` on the way. Methods that read or move the scroll position flush the layout, here or in
 * the list, because a script may have changed rows just before and expects the result to include
 * them.
 */
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Flag, Item, ItemDesc, ScrollBox } from '../types.ts'
import type { ListItem } from './list.ts'

type Row = Item | ItemDesc

/** What scripts hold of a list. */
export class ListApi extends ItemApi implements ScrollBox {
  get #list() {
    return itemOf(this) as ListItem
  }
  get pos() {
    return this.#list.scroller.pos
  }
  set pos(pos: number) {
    // The limits must be those of the current rows before the new position is put.
    this.#list.flushLayout()
    this.#list.scroller.put(pos)
  }
  get topItem(): Item | null {
    return this.#list.topRow?.api ?? null
  }
  set topItem(item: Item | null) {
    this.#list.setTopRow(item && itemOf(item))
  }
  setLayoutMode(mode: number) {
    this.#list.turn(mode === 1)
  }

  /**
   * Returns the index of the added row, or of the last one when given an array.
   */
  addItem(item: Row | readonly Row[]): number {
    if (!Array.isArray(item)) return this.#list.insert(item as Row, this.#list.count)
    this.addItems(item)
    return this.#list.count - 1
  }
  addItems(items: readonly Row[]) {
    for (const item of items) this.#list.insert(item, this.#list.count)
  }
  insertItemAt(item: Row, index: number) {
    this.#list.insert(item, index)
  }
  fxInsertItemAt(item: Row, index: number) {
    // The insertion runs inside `animateChange`, which has to see the rows before and after it.
    this.#list.animateChange(() => this.#list.insert(item, index))
  }
  removeItem(index: number) {
    this.#list.take(index)
  }
  fxRemoveItem(index: number, _flag?: number) {
    this.#list.animateChange(() => this.#list.take(index))
  }
  clearItems() {
    this.#list.clear()
  }
  moveItem(item: Item, index: number) {
    // `placeOf` is evaluated before `append` runs, while the row is still in its old place.
    this.#list.append(itemOf(item), this.#list.placeOf(itemOf(item), index))
  }

  getItemNum() {
    return this.#list.count
  }
  itemAt<T extends Item = Item>(index: number): T | null {
    return (this.#list.rowAt(index)?.api as T) ?? null
  }
  indexOf(item: Item) {
    const at = this.#list.children.indexOf(itemOf(item))
    // A floating top item is found right at `count`, behind the rows, and gives -1 like an item
    // that isn't in the list.
    return at < this.#list.count ? at : -1
  }

  showItem(index: number, now: Flag) {
    this.#list.showRow(index, !!now)
  }
  setShowPos(pos: number, now: Flag) {
    this.#list.scrollTo(pos, !!now)
  }
  getContentH() {
    this.#list.flushLayout()
    return this.#list.length
  }
  getItemPos(index: number) {
    // The result leaves the top space out, and an index without a slot gives 0.
    this.#list.flushLayout()
    return this.#list.slotOf(index)
  }
  moveItems(shift: number) {
    this.#list.flushLayout()
    // A positive shift goes towards the end: from -20, a shift of 30 leads to -50.
    this.#list.scroller.put(this.#list.scroller.pos - shift)
  }

  setTopSpace(space: number, ticks: number) {
    this.#list.setSpace('top', space, ticks)
  }
  setBottomSpace(space: number, ticks: number) {
    this.#list.setSpace('bottom', space, ticks)
  }
  setGap(gap: number) {
    this.#list.setGap(gap)
  }
  setSideIcon(side: number, item: Item) {
    this.#list.setSideIcon(side, itemOf(item))
  }
  setItemHover(index: number, on: Flag, scale: number) {
    // Switching it off ignores the given scale and goes back to 1.
    this.#list.raise(index, on ? scale : 1, !!on)
  }
  addDragTrigger(distance: number, tag: number) {
    this.#list.triggers.push({ distance, tag })
  }
}
