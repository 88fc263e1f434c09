import { itemOf } from '../face.ts'
import { HudItem } from '../item.ts'
import type { Slide } from '../kinds.ts'
import type { Item, ItemDesc } from '../types.ts'
import type { World } from '../world.ts'
import { Glide } from './glide.ts'
import { ListFace } from './listface.ts'

interface ListFields {
  layout?: number
  top_space?: number
  bottom_space?: number
  side_space?: number
  gap?: number
  max_speed?: number
  audio?: string
  audio_gap?: number
  audio_vol?: number
  line_h?: number
}

/** Ticks of a glide to a row, and of rows that make room. */
const GLIDE = 10

/** "scrollbox" and "listbox": rows one after the other, that scroll. */
export class ListItem extends HudItem {
  static override readonly Face = ListFace
  static override readonly fields = new Set([
    ...HudItem.fields,
    ...'layout top_space bottom_space side_space gap max_speed audio audio_gap audio_vol line_h topItem'.split(
      ' ',
    ),
  ])
  readonly glide: Glide
  override readonly slide: Slide
  readonly triggers: { distance: number; tag: number }[] = []
  /** A row of height 0 above the others; in `children` the last one when it is none of the rows. */
  topRow: HudItem | null = null
  #topIsRow = false
  /** From the first slot to the end of the last, free space included. */
  length = 0

  #across: boolean
  readonly #spaces: { top: number; bottom: number }
  readonly #side: number
  #gap: number
  readonly #sound: { address: string; gap: number; volume: number } | null
  readonly #lineH: number | undefined
  #stale = true
  #settling = false
  #slots: number[] = []
  /** Rows on the way to their slots: how far they were from them. */
  #lags = new Map<HudItem, number>()
  #lagLeft = 0
  readonly #widening = new Map<'top' | 'bottom', { from: number; to: number; tick: number; ticks: number }>()
  readonly #icons: (HudItem | undefined)[] = []
  #raised: HudItem | null = null
  #seen = 0

  constructor(world: World, desc: ItemDesc) {
    super(world, {
      ...desc,
      w: desc.w ?? 0,
      h: desc.h ?? 0,
      clip: desc.clip ?? 1,
      ui_event: desc.ui_event ?? 1,
    })
    const list = desc as ListFields
    this.#across = list.layout === 1
    this.#spaces = { top: list.top_space ?? 0, bottom: list.bottom_space ?? 0 }
    this.#side = list.side_space ?? 0
    this.#gap = list.gap ?? 0
    this.#lineH = desc.type === 'listbox' ? list.line_h : undefined
    this.#sound = list.audio
      ? { address: list.audio, gap: list.audio_gap ?? 50, volume: list.audio_vol ?? 256 }
      : null
    const glide = new Glide(
      world.clock,
      () => this.#least(),
      () => this.#scrolled(),
      list.max_speed,
    )
    this.glide = glide
    const listing = this
    this.slide = {
      get across() {
        return listing.#across
      },
      canSlide: () => {
        this.settleAll()
        return this.#least() < 0 || this.triggers.length > 0
      },
      grab: () => glide.grab(),
      by: way => glide.by(way),
      letGo: speed => glide.letGo(speed),
    }
    world.unsettled.add(this)
  }
  override get handles() {
    return true
  }

  // ------------------------------------------------------------------------------------------------- rows

  get count() {
    return this.children.length - (this.#hangs ? 1 : 0)
  }
  get #hangs() {
    return this.topRow !== null && this.topRow === this.children.at(-1) && !this.#topIsRow
  }

  rowAt(index: number): HudItem | undefined {
    return index < this.count ? this.children[index] : undefined
  }
  insert(row: Item | ItemDesc, index: number): number {
    const at = Math.max(0, Math.min(this.count, Math.floor(index)))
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
    for (const row of this.children.slice(0, this.count)) this.remove(row)
  }
  /** Where to hang a row so that it ends up with this index. */
  placeOf(row: HudItem, index: number) {
    const at = Math.max(0, Math.min(this.count - 1, index))
    const from = this.children.indexOf(row)
    return from >= 0 && from < at ? at + 1 : at
  }
  hangTop(item: HudItem | null) {
    const old = this.topRow
    if (item === old) return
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
    child.far = false
    child.slotX = child.slotY = 0
    super.childGone(child)
  }

  /** Lets the rows glide from where they are to where the change puts them. */
  gently(change: () => void) {
    this.settleAll()
    const from = this.glide.pos
    const before = new Map(this.children.map((row, i) => [row, from + this.#slots[i] + this.#lag(row)]))
    change()
    this.settleAll()
    const { pos } = this.glide
    this.#lags.clear()
    for (const [i, row] of this.children.entries()) {
      const was = before.get(row)
      const now = pos + this.#slots[i]
      if (was !== undefined && was !== now) this.#lags.set(row, was - now)
    }
    this.#lagLeft = GLIDE
    this.world.clock.start(this)
    this.#place()
  }
  #lag(row: HudItem) {
    const share = this.#lagLeft / GLIDE
    return (this.#lags.get(row) ?? 0) * share * share
  }

  // ----------------------------------------------------------------------------------------------- layout

  override contentChanged() {
    if (this.#settling || this.freed) return
    this.world.unsettled.add(this)
    this.#stale = true
  }
  protected override sized() {
    super.sized()
    this.contentChanged()
  }
  turn(across: boolean) {
    this.#across = across
    this.contentChanged()
  }
  setGap(gap: number) {
    this.#gap = gap
    this.contentChanged()
  }
  setSpace(end: 'top' | 'bottom', space: number, ticks = 0) {
    this.#widening.delete(end)
    if (ticks > 0) {
      this.#widening.set(end, { from: this.#spaces[end], to: space, tick: 0, ticks })
      this.world.clock.start(this)
    } else this.#spaces[end] = space
    this.contentChanged()
  }

  override settle() {
    if (!this.#stale || this.#settling) return
    this.#settling = true
    const slots: number[] = []
    let at = 0
    let shown = false
    for (const [i, row] of this.children.entries()) {
      const free = row.display && !(this.#hangs && i === this.children.length - 1)
      if (free) {
        row.settle()
        if (shown) at += this.#gap
        shown = true
      }
      slots.push(free || row !== this.topRow ? at : 0)
      if (free) at += this.roomOf(row)
    }
    this.#slots = slots
    this.length = this.#spaces.top + at + this.#spaces.bottom
    this.#stale = false
    this.glide.fit()
    this.#place()
    this.#settling = false
  }
  get #view() {
    return Math.abs(this.#across ? this.w : this.h)
  }
  #least() {
    return Math.min(0, this.#view - this.length)
  }

  /** Puts the rows where slots, scrolling and their own glides say. */
  #place() {
    const { pageH, pageW } = this.world
    const page = this.#across ? pageW : pageH
    const view = this.#view
    const { left, top } = this
    for (const [i, row] of this.children.entries()) {
      const along = this.#spaces.top + this.glide.pos + this.#slots[i] + this.#lag(row)
      const x = left + (this.#across ? along : this.#side)
      const y = top + (this.#across ? this.#side : along)
      row.far = along > view + page || along + Math.abs(this.#across ? row.w : row.h) < -page
      if (x === row.slotX && y === row.slotY) continue
      row.slotX = x
      row.slotY = y
      row.posed()
    }
    this.#icons[0]?.show(this.glide.pos < 0)
    this.#icons[1]?.show(this.glide.pos > this.#least())
  }

  /** Length of a row's slot. */
  roomOf(row: HudItem) {
    return this.#lineH ?? Math.abs(this.#across ? row.w : row.h)
  }
  slotOf(index: number) {
    return this.#slots[index] ?? 0
  }

  // -------------------------------------------------------------------------------------------- scrolling

  scrollTo(pos: number, now: boolean) {
    this.settleAll()
    const target = Math.min(0, Math.max(this.#least(), pos))
    if (now) this.glide.put(target)
    else if (target !== this.glide.pos) this.glide.glideTo(target, GLIDE)
  }
  showRow(index: number, now: boolean) {
    this.settleAll()
    const row = this.rowAt(index)
    if (!row) return
    const from = this.#slots[index] + this.#spaces.top
    const to = from + this.roomOf(row)
    const { pos } = this.glide
    // Rows at the ends bring the free space beside them into view.
    const first = index === 0 ? 0 : -from
    const last = this.#view - (index === this.count - 1 ? this.length : to)
    if (pos < first) this.scrollTo(first, now)
    else if (pos > last) this.scrollTo(Math.min(first, last), now)
  }
  #scrolled() {
    this.#place()
    const before = this.#seen
    const { pos } = this.glide
    this.#seen = pos
    const sound = this.#sound
    if (sound && Math.floor(before / sound.gap) !== Math.floor(pos / sound.gap)) {
      this.world.ports.playSound(sound.address, sound.volume)
    }
    for (const { distance, tag } of this.triggers) {
      const deeper = before < distance && pos >= distance
      if (!deeper && !(before >= distance && pos < distance)) continue
      const direction = deeper ? 0 : 1
      const touch = this.glide.held ? 1 : 0
      const run = () => this.world.call(this.face, 'OnDragTrigger', tag, direction, touch)
      this.world.clock.report(this.face, 'OnDragTrigger', run, true)
    }
  }

  /** Rows that make room, and spaces that widen. */
  step() {
    if (this.#lagLeft > 0 && --this.#lagLeft === 0) this.#lags.clear()
    for (const [end, run] of this.#widening) {
      const left = 1 - ++run.tick / run.ticks
      this.#spaces[end] = run.to + (run.from - run.to) * left * left
      if (left <= 0) this.#widening.delete(end)
      this.contentChanged()
    }
    if (this.#lagLeft === 0 && this.#widening.size === 0) this.world.clock.stop(this)
    this.#place()
  }

  // ------------------------------------------------------------------------------------------------ looks

  setSideIcon(side: number, item: HudItem) {
    this.#icons[side] = item
    this.contentChanged()
  }
  raise(index: number, scale: number, on: boolean) {
    const row = this.rowAt(index)
    if (!row) return
    row.squeeze = scale
    if (on) this.#raised = row
    else if (this.#raised === row) this.#raised = null
    row.posed()
  }
  /** Without rows that are further than a page from the view. */
  override drawOrder(): readonly HudItem[] {
    const raised = this.#raised
    const near = this.children.filter(row => !row.far && row !== raised)
    if (raised?.parent === this) near.push(raised)
    return near
  }

  override free() {
    this.glide.halt()
    this.world.clock.stop(this)
    this.world.unsettled.delete(this)
    super.free()
  }
}

/** "listbox": a tap on a row calls `OnItemClick` of the list. */
export class TapListItem extends ListItem {
  override clicked(x: number, y: number): number | null {
    for (let i = 0; i < this.count; i++) {
      const row = this.children[i]
      const along = this.slide.across ? x - row.slotX + this.left : y - row.slotY + this.top
      if (row.display && along >= 0 && along < this.roomOf(row)) {
        this.world.call(this.face, 'OnItemClick', i)
        return null
      }
    }
    return 0
  }
}
