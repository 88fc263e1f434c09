/*
 * Lays rows one after the other along one axis and shifts them by the position of a `Scroller`. A
 * change to rows, sizes or spaces only marks the layout stale and queues the list; `updateLayout`
 * then computes slots and length, lets the scroller fit the new limits and places the rows.
 * Scrolling and animation steps just place the rows again from the same slots. Code that needs
 * current slots or limits calls `flushLayout` first.
 */
import { HudItem } from '../item.ts'
import { itemOf } from '../itemApi.ts'
import type { Scrollable } from '../registry.ts'
import type { Item, ItemDesc } from '../types.ts'
import type { World } from '../world.ts'
import { ListApi } from './listApi.ts'
import { Scroller } from './scroller.ts'

/** Ticks of an animated scroll to a row, and of rows that make room. */
const SCROLL_TICKS = 10

/** "scrollbox" and "listbox": rows one after the other, that scroll. */
export class ListItem extends HudItem {
  static override readonly Api = ListApi
  static override readonly fields = new Set([
    ...HudItem.fields,
    ...'layout top_space bottom_space side_space gap max_speed audio audio_gap audio_vol line_h topItem'.split(
      ' ',
    ),
  ])
  readonly scroller: Scroller
  override readonly scrollable: Scrollable
  /**
   * Pull distances beyond the start of the content. A list that has some can be dragged even when
   * its content fits.
   */
  readonly triggers: { distance: number; tag: number }[] = []
  /** An item of height 0 above the rows. It is the last of `children`, unless it is one of the rows. */
  topRow: HudItem | null = null
  /**
   * True when the top item also counts as a row; then it stays in the list when `topRow` is
   * cleared.
   */
  #topIsRow = false
  /** Length of the content, from the first slot to the end of the last, free space included. */
  length = 0

  #horizontal: boolean
  readonly #spaces: { top: number; bottom: number }
  readonly #side: number
  #gap: number
  readonly #sound: { address: string; gap: number; volume: number } | null
  readonly #lineH: number | undefined
  #stale = true
  /**
   * While the list lays itself out, its rows may change size and tell it so; this flag keeps that
   * from queueing it again.
   */
  #inLayout = false
  /**
   * Start of each child along the list, without top space and scrolling. The indexes are those of
   * `children`, so they only match after a layout.
   */
  #slots: number[] = []
  /** Rows on the way to their slots, with their distance from them at the beginning. */
  #rowOffsets = new Map<HudItem, number>()
  #offsetTicksLeft = 0
  readonly #spaceTweens = new Map<
    'top' | 'bottom',
    { from: number; to: number; tick: number; ticks: number }
  >()
  /**
   * Index 0 is the icon for content hidden before the view, 1 the one for content after it.
   */
  readonly #icons: (HudItem | undefined)[] = []
  #raised: HudItem | null = null
  /**
   * The position at the last `#scrolled`, from which it tells which lines were crossed.
   */
  #lastPos = 0

  constructor(world: World, desc: ItemDesc) {
    super(world, {
      ...desc,
      w: desc.w ?? 0,
      h: desc.h ?? 0,
      clip: desc.clip ?? 1,
      ui_event: desc.ui_event ?? 1,
    })
    this.#horizontal = desc.layout === 1
    this.#spaces = { top: desc.top_space ?? 0, bottom: desc.bottom_space ?? 0 }
    this.#side = desc.side_space ?? 0
    this.#gap = desc.gap ?? 0
    // Only a listbox heeds `line_h`; a scrollbox measures its rows.
    this.#lineH = desc.type === 'listbox' ? desc.line_h : undefined
    this.#sound = desc.audio
      ? { address: desc.audio, gap: desc.audio_gap ?? 50, volume: desc.audio_vol ?? 256 }
      : null
    // The limit is passed as a function because it changes with the rows and with the size of the
    // list.
    const scroller = new Scroller(
      world.clock,
      () => this.#min(),
      () => this.#scrolled(),
      desc.max_speed,
    )
    this.scroller = scroller
    const self = this
    this.scrollable = {
      // A getter, since `turn` can change the direction after the list is made.
      get horizontal() {
        return self.#horizontal
      },
      canScroll: () => {
        this.flushLayout()
        return this.#min() < 0 || this.triggers.length > 0
      },
      grab: () => scroller.grab(),
      by: delta => scroller.by(delta),
      endGesture: speed => scroller.endGesture(speed),
    }
    world.layoutQueue.add(this)
  }
  override get handles() {
    return true
  }

  // ------------------------------------------------------------------------------------------------- rows

  get count() {
    return this.children.length - (this.#hasFloatingTop ? 1 : 0)
  }
  /**
   * A floating top item sits behind the rows in `children`, so `count` and the layout leave out
   * that last child.
   */
  get #hasFloatingTop() {
    return this.topRow !== null && this.topRow === this.children.at(-1) && !this.#topIsRow
  }

  rowAt(index: number): HudItem | undefined {
    return index < this.count ? this.children[index] : undefined
  }
  insert(row: Item | ItemDesc, index: number): number {
    // Clamped to `count` and not to the number of children, which keeps a floating top item last.
    const at = Math.max(0, Math.min(this.count, Math.floor(index)))
    // Only an existing item has this method; anything else is a description that is still to be
    // built.
    if ('appendNewChild' in row) {
      const item = itemOf(row as Item)
      if (item === this.topRow) this.#topIsRow = true
      this.append(item, at)
    } else this.world.build(row, this, at)
    return at
  }
  take(index: number) {
    const row = this.rowAt(index)
    if (row) this.remove(row)
  }
  clear() {
    // `slice` gives a copy, because removing rows changes `children` during the loop. A floating
    // top item stays.
    for (const row of this.children.slice(0, this.count)) this.remove(row)
  }
  /** Where to insert a row so that it ends up with this index. */
  placeOf(row: HudItem, index: number) {
    // The place is counted with the row still in its old position. In a, b, c, moving a to index 2
    // gives 3, behind c; moving c to 0 gives 0.
    const at = Math.max(0, Math.min(this.count - 1, index))
    const from = this.children.indexOf(row)
    return from >= 0 && from < at ? at + 1 : at
  }
  setTopRow(item: HudItem | null) {
    const old = this.topRow
    if (item === old) return
    // Cleared before the old item is removed and the new one appended, so that neither counts as a
    // floating top item in between.
    this.topRow = null
    if (old && !this.#topIsRow) this.remove(old)
    if (!item) return
    this.#topIsRow = item.parent === this
    if (!this.#topIsRow) this.append(item)
    this.topRow = item
    this.contentChanged()
  }

  protected override childGone(child: HudItem) {
    if (child === this.topRow) this.topRow = null
    if (child === this.#raised) this.#raised = null
    // The slot belongs to this list; left in place, it would shift the item under its next parent.
    child.far = false
    child.slotX = child.slotY = 0
    super.childGone(child)
  }

  /** Animates the rows from where they are to where the change puts them. */
  animateChange(change: () => void) {
    // Positions are read from the slots, which must match the children both before and after the
    // change.
    this.flushLayout()
    const from = this.scroller.pos
    // Running offsets are included, so a change in the middle of an animation goes on from where
    // the rows are seen.
    const before = new Map(this.children.map((row, i) => [row, from + this.#slots[i] + this.#rowOffset(row)]))
    change()
    this.flushLayout()
    const { pos } = this.scroller
    this.#rowOffsets.clear()
    for (const [i, row] of this.children.entries()) {
      const was = before.get(row)
      const now = pos + this.#slots[i]
      // A row at -50 that now belongs at 0 gets an offset of -50. New rows have no earlier
      // position and appear in their slots at once.
      if (was !== undefined && was !== now) this.#rowOffsets.set(row, was - now)
    }
    this.#offsetTicksLeft = SCROLL_TICKS
    this.world.clock.start(this)
    this.#place()
  }
  /**
   * The square makes rows start fast and slow down: with 5 of 10 ticks left, an offset of 20 has
   * shrunk to 20 * 0.25 = 5.
   */
  #rowOffset(row: HudItem) {
    const share = this.#offsetTicksLeft / SCROLL_TICKS
    return (this.#rowOffsets.get(row) ?? 0) * share * share
  }

  // ----------------------------------------------------------------------------------------------- layout

  override contentChanged() {
    if (this.#inLayout || this.freed) return
    this.world.layoutQueue.add(this)
    this.#stale = true
  }
  protected override sized() {
    super.sized()
    this.contentChanged()
  }
  turn(horizontal: boolean) {
    this.#horizontal = horizontal
    this.contentChanged()
  }
  setGap(gap: number) {
    this.#gap = gap
    this.contentChanged()
  }
  setSpace(end: 'top' | 'bottom', space: number, ticks = 0) {
    // A new value replaces a running tween and starts from the space as it is now, so nothing
    // jumps.
    this.#spaceTweens.delete(end)
    if (ticks > 0) {
      this.#spaceTweens.set(end, { from: this.#spaces[end], to: space, tick: 0, ticks })
      this.world.clock.start(this)
    } else this.#spaces[end] = space
    this.contentChanged()
  }

  override updateLayout() {
    if (!this.#stale || this.#inLayout) return
    this.#inLayout = true
    const slots: number[] = []
    let at = 0
    let shown = false
    for (const [i, row] of this.children.entries()) {
      const free = row.display && !(this.#hasFloatingTop && i === this.children.length - 1)
      if (free) {
        // Rows that fit their content must settle first, or the list would measure an old size.
        row.updateLayout()
        // A gap goes only between rows that are shown; hidden ones take neither room nor a gap.
        if (shown) at += this.#gap
        shown = true
      }
      // A floating top item gets slot 0, so it starts right after the top space together with the
      // first row.
      slots.push(free || row !== this.topRow ? at : 0)
      if (free) at += this.slotLength(row)
    }
    this.#slots = slots
    this.length = this.#spaces.top + at + this.#spaces.bottom
    this.#stale = false
    // Comes after the new `length`, from which the scroller's limit is computed, and before the
    // rows are placed by the position it leaves.
    this.scroller.fit()
    this.#place()
    this.#inLayout = false
  }
  get #view() {
    return Math.abs(this.#horizontal ? this.w : this.h)
  }
  #min() {
    // The furthest position: 100 - 180 = -80 for content of 180 in a view of 100, and 0 when
    // everything fits.
    return Math.min(0, this.#view - this.length)
  }

  /** Puts the rows where slots, scrolling and their own animations say. */
  #place() {
    const { pageH, pageW } = this.world
    const page = this.#horizontal ? pageW : pageH
    const view = this.#view
    const { left, top } = this
    for (const [i, row] of this.children.entries()) {
      const along = this.#spaces.top + this.scroller.pos + this.#slots[i] + this.#rowOffset(row)
      const x = left + (this.#horizontal ? along : this.#side)
      const y = top + (this.#horizontal ? this.#side : along)
      // Rows more than a page outside the view are left out by `drawOrder`, which also puts off
      // loading their pictures.
      row.far = along > view + page || along + Math.abs(this.#horizontal ? row.w : row.h) < -page
      // Rows that haven't moved are skipped, so their poses aren't computed again for nothing.
      if (x === row.slotX && y === row.slotY) continue
      row.slotX = x
      row.slotY = y
      row.poseChanged()
    }
    this.#icons[0]?.show(this.scroller.pos < 0)
    this.#icons[1]?.show(this.scroller.pos > this.#min())
  }

  slotLength(row: HudItem) {
    return this.#lineH ?? Math.abs(this.#horizontal ? row.w : row.h)
  }
  slotOf(index: number) {
    return this.#slots[index] ?? 0
  }

  // -------------------------------------------------------------------------------------------- scrolling

  scrollTo(pos: number, now: boolean) {
    this.flushLayout()
    // Scripts may ask for any offset; the target is kept between the end of the content and 0.
    const target = Math.min(0, Math.max(this.#min(), pos))
    if (now) this.scroller.put(target)
    else if (target !== this.scroller.pos) this.scroller.animateTo(target, SCROLL_TICKS)
  }
  showRow(index: number, now: boolean) {
    this.flushLayout()
    const row = this.rowAt(index)
    if (!row) return
    // Slots don't contain the top space, but scroll positions count from before it.
    const from = this.#slots[index] + this.#spaces.top
    const to = from + this.slotLength(row)
    const { pos } = this.scroller
    // Rows at the ends bring the free space beside them into view.
    const first = index === 0 ? 0 : -from
    const last = this.#view - (index === this.count - 1 ? this.length : to)
    if (pos < first) this.scrollTo(first, now)
    else if (pos > last) this.scrollTo(Math.min(first, last), now)
  }
  #scrolled() {
    this.#place()
    const before = this.#lastPos
    const { pos } = this.scroller
    this.#lastPos = pos
    if (this.api.OnScroll)
      this.world.clock.report(this.api, 'OnScroll', () => this.world.call(this.api, 'OnScroll'), true)
    const sound = this.#sound
    // The scroll range is cut into stretches of `gap`, and a sound plays when the position enters
    // another one: with 50, from -40 to -60 it does, from -10 to -40 it doesn't. A leap over
    // several stretches plays one.
    if (sound && Math.floor(before / sound.gap) !== Math.floor(pos / sound.gap)) {
      this.world.ports.playSound(sound.address, sound.volume)
    }
    for (const { distance, tag } of this.triggers) {
      // With a distance of 20, a move from 15 to 25 is deeper, one from 25 to 15 comes back, and
      // one from 25 to 30 reports nothing.
      const deeper = before < distance && pos >= distance
      if (!deeper && !(before >= distance && pos < distance)) continue
      const direction = deeper ? 0 : 1
      // Read here and not inside `run`, so the report tells whether a finger held the list at the
      // moment of crossing.
      const touch = this.scroller.held ? 1 : 0
      const run = () => this.world.call(this.api, 'OnDragTrigger', tag, direction, touch)
      this.world.clock.report(this.api, 'OnDragTrigger', run, true)
    }
  }

  /** Animates rows that make room for others, and free spaces that change. */
  step() {
    if (this.#offsetTicksLeft > 0 && --this.#offsetTicksLeft === 0) this.#rowOffsets.clear()
    for (const [end, run] of this.#spaceTweens) {
      // The rest of the way shrinks with the square: from 0 to 40 in 10 ticks, the space is 40 -
      // 40 * 0.25 = 30 after 5. At the last tick `left` is 0 and the space is exactly `to`.
      const left = 1 - ++run.tick / run.ticks
      this.#spaces[end] = run.to + (run.from - run.to) * left * left
      if (left <= 0) this.#spaceTweens.delete(end)
      this.contentChanged()
    }
    // Row offsets and space tweens share one clock entry, so it may only go when both have
    // finished.
    if (this.#offsetTicksLeft === 0 && this.#spaceTweens.size === 0) this.world.clock.stop(this)
    // `#place` reads the top space directly, so rows follow it in this tick, while `length` waits
    // for the queued layout.
    this.#place()
  }

  // -------------------------------------------------------------------------------------------- drawables

  setSideIcon(side: number, item: HudItem) {
    this.#icons[side] = item
    // The layout ends in `#place`, which shows or hides the new icon.
    this.contentChanged()
  }
  raise(index: number, scale: number, on: boolean) {
    const row = this.rowAt(index)
    if (!row) return
    row.pressScale = scale
    if (on) this.#raised = row
    else if (this.#raised === row) this.#raised = null
    row.poseChanged()
  }
  /** Rows from back to front, without those that are more than a page away from the view. */
  override drawOrder(): readonly HudItem[] {
    const raised = this.#raised
    const near = this.children.filter(row => !row.far && row !== raised)
    // Drawn last, so the enlarged row lies over its neighbours.
    if (raised?.parent === this) near.push(raised)
    return near
  }

  override free() {
    // The scroller, the clock and the layout queue all hold on to the list; they let go first, so
    // none of them calls it once it is freed.
    this.scroller.halt()
    this.world.clock.stop(this)
    this.world.layoutQueue.delete(this)
    super.free()
  }
}

/** "listbox": a tap on a row calls `OnItemClick` of the list. */
export class TapListItem extends ListItem {
  /**
   * Finds the row by its position along the list only. `null` keeps the tap from also being
   * reported as a click of the list; 0 lets it through when no row was hit.
   */
  override clicked(x: number, y: number): number | null {
    for (let i = 0; i < this.count; i++) {
      const row = this.children[i]
      // `slotX` and `slotY` contain the list's own `left` and `top`, which are added back. They
      // also contain running animations, so a tap hits the row that is seen there.
      const along = this.scrollable.horizontal ? x - row.slotX + this.left : y - row.slotY + this.top
      if (row.display && along >= 0 && along < this.slotLength(row)) {
        this.world.call(this.api, 'OnItemClick', i)
        return null
      }
    }
    return 0
  }
}
